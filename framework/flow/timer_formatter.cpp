/*
 * Turns seconds into countdown text, from up to four units or from a template. FormatTime clamps
 * negative input to zero, picks one of the two ways and adds the general prefix and suffix. Units
 * writes from the largest unit down until PreferredUnitsAmount is reached; if the time has fewer
 * units, PadMissingUnits puts zeros in front.
 */
#include "framework/flow/timer_formatter.h"

#include <algorithm>

#include "engine/text/number_format.h"

namespace vantrel {

namespace {

// Pads with zeros on the left and never cuts: 7 with two digits gives "07", 123 stays "123".
std::string Digits(int64_t value, int atLeast) {
    std::string digits = std::to_string(value);
    if (static_cast<int>(digits.size()) < atLeast)
        digits.insert(0, static_cast<size_t>(atLeast) - digits.size(), '0');
    return digits;
}

}  // namespace

std::string TimerFormatter::FormatSuffixSize(const std::string& suffix) const {
    return EditSuffixSize ? "<size=" + std::to_string(SuffixSize) + "%>" + suffix + "</size>" : suffix;
}

std::string TimerFormatter::GetSuffix(TimeUnit unit) const {
    if (!UseSuffix) return "";
    // Both arrays are indexed by TimeUnit, so their order must stay that of the enum, from Seconds
    // to Days.
    const std::string* custom[] = {&DelimiterSeconds, &DelimiterMinutes, &DelimiterHours, &DelimiterDays};
    static const std::string letters[] = {"s", "m", "h", "d"};
    return FormatSuffixSize(UseCustomSuffix ? *custom[unit] : letters[unit]);
}

std::string TimerFormatter::FormatTime(int64_t seconds) const {
    seconds = std::max<int64_t>(seconds, 0);
    if (!UseSimpleFormat) return GeneralPrefixText + Units(seconds) + GeneralSuffixText;
    // Fractions of an hour count, the limit itself does not: with a limit of 1, 3600 seconds use
    // the primary template and 5400 the secondary.
    const bool isSecondary = UseSeperateFormats && static_cast<float>(seconds) / 3600 > AboveHoursSepration;
    const int digits = isSecondary ? NumberOfDigitsSecondary : NumberOfDigitsPrimary;
    const std::string text = FillPlaces(isSecondary ? SecondaryTextFormater : PrimaryTextFormater,
                                        {Digits(seconds / 86400, digits), Digits(seconds / 3600 % 24, digits),
                                         Digits(seconds / 60 % 60, digits), Digits(seconds % 60, digits)});
    return GeneralPrefixText + text + GeneralSuffixText;
}

std::string TimerFormatter::Units(int64_t seconds) const {
    const int64_t days = seconds / 86400, hours = seconds / 3600 % 24;
    std::string text;
    int units = 0;
    if (days > 0) {
        // Three days and more always say so.
        const std::string letter = UseCustomSuffix && !DelimiterDays.empty() ? DelimiterDays : "d";
        text = std::to_string(days) + (days > 2 ? FormatSuffixSize(letter) : GetSuffix(Days));
        if (PreferredUnitsAmount == 1) return text;
        text += " ";
        if (AutoTrim && days > 2 && MinUnitsAmount == 1) return text;
        units = 1;
    }
    const auto add = [&](int64_t value, int digits, TimeUnit unit) {
        ++units;
        text += Digits(value, digits) + GetSuffix(unit);
        if (units != PreferredUnitsAmount && unit != Seconds) text += DelimiterTime;
        return units == PreferredUnitsAmount;
    };
    if (seconds >= 3600) {
        // Without a letter of their own, minutes right behind the days would pass for hours.
        if (AutoTrim && hours == 0 && !GetSuffix(Minutes).empty()) {
            // The skipped hours still use up a unit: 86700 seconds with three units and suffixes
            // give "1d 05m", not "1d 05m:00s".
            if (++units == PreferredUnitsAmount) return text;
        } else if (add(hours, HrsTrim ? 1 : 2, Hours)) {
            return text;
        }
    }
    if (seconds >= 60 && add(seconds / 60 % 60, 2, Minutes)) return text;
    if (seconds >= 1 && add(seconds % 60, 2, Seconds)) return text;
    return PadMissingUnits(std::move(text), units, units > 0);
}

std::string TimerFormatter::PadMissingUnits(std::string text, int units, bool hasUnits) const {
    const int target = AutoTrim ? MinUnitsAmount : PreferredUnitsAmount;
    // `units` is also the next TimeUnit to fill, because the text so far ends with the seconds:
    // with a target of three, 45 seconds have one unit, so minutes and hours follow and "45"
    // becomes "00:00:45".
    for (int unit = units; unit < std::min(target, 4); ++unit) {
        const bool isLast = !hasUnits && unit == Seconds;
        text = (unit == Days ? "0" : "00") + GetSuffix(static_cast<TimeUnit>(unit)) +
               (isLast         ? ""
                : unit == Days ? " "
                               : DelimiterTime) +
               text;
    }
    return text;
}

}  // namespace vantrel
