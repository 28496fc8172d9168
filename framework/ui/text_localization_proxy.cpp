/*
 * Finds its label before it follows the language, so that a text shown at once has a target.
 */
#include "framework/ui/text_localization_proxy.h"

#include "engine/scene/scene_object.h"

namespace vantrel {

void TextLocalizationProxy::OnEnable() {
    if (!_target) _target = Object().Get<Label>();
    FollowLanguage();
}

void TextLocalizationProxy::Show(std::string text) {
    if (_target) _target->SetText(std::move(text));
}

}  // namespace vantrel
