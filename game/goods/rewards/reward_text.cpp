/*
 * Shortens amounts with integer arithmetic, so that digits are cut and not rounded by a float.
 * FormatCurrencyDefault chooses the unit by size and passes it to FormatCurrency as a multiplier,
 * which finds it again in the table. RewardText builds on this for countable things and turns
 * minutes into hours or days for timed ones.
 */
#include "game/goods/rewards/reward_text.h"

#include <algorithm>
#include <cstdlib>

#include "framework/core/debugger.h"
#include "framework/ui/localized_text.h"

namespace vantrel {

namespace {

struct CurrencyUnit {
    int64_t size;
    char suffix;
    int CurrencyFormat::*digits;
};

// Must stay in ascending order, as UsualUnitOf climbs it step by step.
constexpr CurrencyUnit CurrencyUnits[] = {
    {1'000, 'K', &CurrencyFormat::MaxDigitsAfterDotKilo},
    {1'000'000, 'M', &CurrencyFormat::MaxDigitsAfterDotMega},
    {1'000'000'000, 'B', &CurrencyFormat::MaxDigitsAfterDotGiga},
    {1'000'000'000'000, 'T', &CurrencyFormat::MaxDigitsAfterDotTera},
    {1'000'000'000'000'000, 'Q', &CurrencyFormat::MaxDigitsAfterDotPeta}};

/// The largest unit of which there is at least one.
const CurrencyUnit& UsualUnitOf(int64_t magnitude) {
    // Amounts below 1'000 get the first unit too; FormatCurrency returns those in full before
    // using it.
    const CurrencyUnit* unit = CurrencyUnits;
    while (unit + 1 != std::end(CurrencyUnits) && magnitude >= unit[1].size) ++unit;
    return *unit;
}

}  // namespace

std::string FormatCurrency(int64_t value, int64_t limitToFormat, double multiplier,
                           const CurrencyFormat& format) {
    const int64_t magnitude = std::abs(value);
    if (magnitude < std::max<int64_t>(limitToFormat, 1000)) return std::to_string(value);
    const CurrencyUnit& usual = UsualUnitOf(magnitude);
    // A multiplier is the inverse of a unit's size, so their product is 1 up to floating-point
    // error.
    const auto* unit = std::ranges::find_if(CurrencyUnits, [multiplier](const CurrencyUnit& each) {
        return std::abs(multiplier * static_cast<double>(each.size) - 1) < 0.00001;
    });
    if (unit == std::end(CurrencyUnits)) {
        Debugger::LogError("incorrect multiplier:", std::to_string(multiplier));
        unit = &usual;
    }
    // 12'345 in thousands with one digit: `step` goes from 100 to 10 and `scale` to 10, `digits`
    // is 1234, `shown` is 123, and the text "12.3K". The number of digits follows the amount's
    // usual unit, not the one counted in.
    int64_t scale = 1, step = unit->size / 10;  // one digit more than is shown
    for (int digit = 0; digit < format.*usual.digits && step > 0; ++digit) {
        scale *= 10;
        step /= 10;
    }
    // `step` reaches 0 when more digits are asked for than the unit has.
    if (magnitude < unit->size || step == 0) return std::to_string(value);
    const int64_t digits = magnitude / step;
    const int64_t shown = digits / 10 + (format.roundMode == RoundMode::Ceil && digits % 10 > 0 ? 1 : 0);
    std::string text = (value < 0 ? "-" : "") + std::to_string(shown / scale);
    // A fraction of 5 with scale 100 becomes 105, then "05". As it is above 0, erasing zeros stops
    // before the dot.
    if (const int64_t fraction = shown % scale; fraction > 0) {
        text += "." + std::to_string(scale + fraction).substr(1);  // with its leading zeros
        text.erase(text.find_last_not_of('0') + 1);
    }
    return text + unit->suffix;
}

std::string FormatCurrencyDefault(int64_t amount, int64_t firstShort) {
    return FormatCurrency(amount, firstShort, 1.0 / static_cast<double>(UsualUnitOf(std::abs(amount)).size),
                          {});
}

std::string RewardText(const ItemKind& kind, int64_t amount) {
    constexpr int64_t hour = 60, day = 24 * hour;
    if (kind.type == ItemType::Chest) return "";
    if (!kind.isTime) return "+" + FormatCurrencyDefault(amount);
    if (amount < 2 * hour) return std::to_string(amount) + Localized("m");
    // One day without ads reads "24h", other kinds say "1d". Divisions drop the rest: 179 minutes
    // are "2h".
    if (amount < day || (kind.type == ItemType::NoAds && amount == day))
        return std::to_string(amount / hour) + Localized("h");
    return std::to_string(amount / day) + Localized("d");
}

}  // namespace vantrel
