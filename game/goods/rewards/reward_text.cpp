#include "game/goods/rewards/reward_text.h"

#include <algorithm>

#include "framework/ui/localized_text.h"

namespace vantrel {

std::string FormatCurrencyDefault(int64_t amount, int64_t firstShort) {
    if (amount < std::max<int64_t>(firstShort, 1000)) return std::to_string(amount);
    int64_t unit = 1000;
    const char* sign = "KMBTQ";
    for (; sign[1] && amount / unit >= 1000; ++sign) unit *= 1000;
    const int64_t hundredths = amount / (unit / 100) % 100;
    const int64_t shown = unit == 1000 ? hundredths / 10 * 10 : hundredths;  // thousands have one digit
    std::string text = std::to_string(amount / unit);
    if (shown > 0) text += (shown < 10 ? ".0" : ".") + std::to_string(shown % 10 ? shown : shown / 10);
    return text + *sign;
}

std::string RewardText(const ItemKind& kind, int64_t amount) {
    constexpr int64_t hour = 60, day = 24 * hour;
    if (kind.type == ItemType::Chest) return "";
    if (!kind.isTime) return "+" + FormatCurrencyDefault(amount);
    if (amount < 2 * hour) return std::to_string(amount) + Localized("m");
    if (amount < day || (kind.type == ItemType::NoAds && amount == day))
        return std::to_string(amount / hour) + Localized("h");
    return std::to_string(amount / day) + Localized("d");
}

}  // namespace vantrel
