#pragma once

#include <cstdint>
#include <string>

#include "engine/records/type_of.h"

namespace vantrel {

/// Writes a duration as a countdown: "01:02:03", "2d 03h:04m" or a template of one's own.
struct TimerFormatter {
    bool UseSuffix = false;        ///< "d", "h", "m", "s" behind the units
    bool UseCustomSuffix = false;  ///< or these:
    std::string DelimiterDays, DelimiterHours, DelimiterMinutes, DelimiterSeconds;
    bool AutoTrim = false;  ///< no empty units in front
    bool HrsTrim = false;   ///< "2" hours instead of "02"
    bool EditSuffixSize = false;
    int SuffixSize = 80;  ///< percent
    int PreferredUnitsAmount = 3;
    int MinUnitsAmount = 1;  ///< with AutoTrim
    std::string DelimiterTime = ":";
    std::string GeneralPrefixText, GeneralSuffixText;
    /// In place of all this, templates: days, hours, minutes and seconds are {0} to {3} in them, and above so
    /// many hours the second one counts.
    bool UseSimpleFormat = false, UseSeperateFormats = false;
    std::string PrimaryTextFormater, SecondaryTextFormater;
    float AboveHoursSepration = 0;
    int NumberOfDigitsPrimary = 1, NumberOfDigitsSecondary = 1;

    std::string FormatTime(int64_t seconds) const;

private:
    enum TimeUnit { Seconds, Minutes, Hours, Days };

    std::string GetSuffix(TimeUnit unit) const;
    std::string FormatSuffixSize(const std::string& suffix) const;
    std::string Units(int64_t seconds) const;
    std::string PadMissingUnits(std::string text, int units, bool hasUnits) const;
};
BOOST_DESCRIBE_STRUCT(TimerFormatter, (),
                      (UseSuffix, UseCustomSuffix, DelimiterDays, DelimiterHours, DelimiterMinutes,
                       DelimiterSeconds, AutoTrim, HrsTrim, EditSuffixSize, SuffixSize, PreferredUnitsAmount,
                       MinUnitsAmount, DelimiterTime, GeneralPrefixText, GeneralSuffixText, UseSimpleFormat,
                       UseSeperateFormats, PrimaryTextFormater, SecondaryTextFormater, AboveHoursSepration,
                       NumberOfDigitsPrimary, NumberOfDigitsSecondary))

}  // namespace vantrel
