#pragma once

#include <string>

#include "engine/scene/links.h"
#include "engine/text/label.h"
#include "game/ground/items/item_kinds.h"

namespace vantrel {

/// An amount in a few characters: 9999, 10K, 12.3K, 1.23M. It is never more than there is. Amounts below
/// `firstShort` stand there in full.
std::string FormatCurrencyDefault(int64_t amount, int64_t firstShort = 10'000);

/// A price, as it is taken. Only what somebody owns or gets is shortened.
inline std::string PriceText(int64_t price) { return std::to_string(price); }

enum class RoundMode { Ceil = 0, Floor = 1 };
BOOST_DESCRIBE_ENUM(RoundMode, Ceil, Floor)

/// How many digits a short amount has behind its dot, by its size, and what the first one left out does.
struct CurrencyFormat {
    int MaxDigitsAfterDotKilo = 1, MaxDigitsAfterDotMega = 2, MaxDigitsAfterDotGiga = 2,
        MaxDigitsAfterDotTera = 2, MaxDigitsAfterDotPeta = 2;
    RoundMode roundMode = RoundMode::Floor;
};
BOOST_DESCRIBE_STRUCT(CurrencyFormat, (),
                      (MaxDigitsAfterDotKilo, MaxDigitsAfterDotMega, MaxDigitsAfterDotGiga,
                       MaxDigitsAfterDotTera, MaxDigitsAfterDotPeta, roundMode))

/// An amount counted in thousands for the multiplier 0.001, in millions for 0.000001, and so on. Those below
/// `limitToFormat`, and below one such unit, stand there in full.
std::string FormatCurrency(int64_t value, int64_t limitToFormat, double multiplier,
                           const CurrencyFormat& format);

/// A label that shows an amount in a short form: the usual one, or its own.
class TextCurrencyView : public Component {
public:
    void SetText(int64_t value) {
        _text->SetText(_defaultFormat ? FormatCurrencyDefault(value)
                                      : FormatCurrency(value, _limitToFormat, _multiplier, _format));
    }

private:
    Ref<Label> _text;
    bool _defaultFormat = true;
    CurrencyFormat _format;
    int64_t _limitToFormat = 10'000;
    double _multiplier = 0.001;

    BOOST_DESCRIBE_CLASS(TextCurrencyView, (Component), (), (),
                         (_text, _defaultFormat, _format, _limitToFormat, _multiplier))
};

/// How much of a kind there is in a reward, the same wherever it is shown: "+50", "90m", "2h", "1d". Nothing
/// for a chest.
std::string RewardText(const ItemKind& kind, int64_t amount);

}  // namespace vantrel
