#pragma once

#include "framework/ui/localized_text.h"

namespace vantrel {

/// Gives a plain label a text in the player's language. The label is its own object's, unless it names
/// another.
class TextLocalizationProxy : public Component, public LocalizedKey {
public:
    void OnEnable() override;
    void OnDisable() override { LeaveLanguage(); }

    static constexpr FieldNote fieldNotes[] = {{"_target", MayBeUnset}};

private:
    void Show(std::string text) override;

    Ref<Label> _target;

    BOOST_DESCRIBE_CLASS(TextLocalizationProxy, (Component, LocalizedKey), (), (), (_target))
};

}  // namespace vantrel
