#pragma once

#include <string>

#include "engine/scene/links.h"
#include "engine/text/label.h"
#include "game/ground/items/item_kinds.h"

namespace vantrel {

/// An amount in a few characters: 9999, 10K, 12.3K, 1.23M. It is never more than there is. Amounts below
/// `firstShort` stand there in full.
std::string FormatCurrencyDefault(int64_t amount, int64_t firstShort = 10'000);

/// A label that shows an amount in this short form.
class TextCurrencyView : public Component {
public:
    void SetText(int64_t value) { _text->SetText(FormatCurrencyDefault(value, _limitToFormat)); }

private:
    Ref<Label> _text;
    int64_t _limitToFormat = 10'000;

    BOOST_DESCRIBE_CLASS(TextCurrencyView, (Component), (), (), (_text, _limitToFormat))
};

/// How much of a kind there is in a reward, the same wherever it is shown: "+50", "90m", "2h", "1d". Nothing
/// for a chest.
std::string RewardText(const ItemKind& kind, int64_t amount);

}  // namespace vantrel
