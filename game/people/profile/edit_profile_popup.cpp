#include "game/people/profile/edit_profile_popup.h"

#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "framework/overlays/tooltip_service.h"
#include "game/ground/analytics/bi_analytics_events.h"

namespace vantrel {

void EditProfilePopupController::OnViewLoaded() {
    auto* profile = GetFeature<EditProfileFeature>();
    EditProfilePopupView& view = *View();
    view._nameTxt->SetText(profile->GetUserName());
    Listen(profile->OnUserNameChanged, [this](const std::string& name) { View()->_nameTxt->SetText(name); });
    Listen(view._editNameBtn, [profile] { profile->ShowEditNamePopup(); });
    Listen(view._saveButton, [this] { OnSaveBtnClick(); });
    ShowChoices(*view._avatarPrefab, profile->Avatars(), profile->GetUserAvatar(),
                [profile](const std::string& name) { profile->SetAvatarName(name); });
    ShowChoices(*view._avatarFramePrefab, profile->Frames(), profile->GetUserFrame(),
                [profile](const std::string& name) { profile->SetFrameName(name); });
}

void EditProfilePopupController::ShowChoices(ProfileChoiceView& first,
                                             const std::vector<EditProfileFeature::Choice>& choices,
                                             const std::string& current,
                                             std::function<void(const std::string&)> choose) {
    const auto chosen = std::make_shared<Ref<ProfileChoiceView>>();
    for (const EditProfileFeature::Choice& choice : choices) {
        auto& item = *first.Object().Copy(first.Object().Parent()).Get<ProfileChoiceView>();
        item.Object().SetName(choice.name);
        item._icon->SetSprite(View()->Engine().assets->FindSprite(choice.name));
        item._icon->GetMaterial().SetFloat("_Grey", choice.isLocked ? 1 : 0);
        item._icon->SetAlpha(choice.isLocked ? 0.55f : 1);
        item._lockIcon->SetActive(choice.isLocked);
        item._activeIcon->SetActive(choice.name == current);
        if (choice.name == current) *chosen = item;
        Listen(item._button, [this, &item, choice, choose, chosen] {
            if (choice.isLocked) {
                GetService<TooltipService>()->ShowTooltip({.Message = choice.hint,
                                                           .ItemToAttach = item.Object(),
                                                           .CloseFlag = TooltipCloseFlag::ClickOrDelay,
                                                           .CloseDelay = 3});
                return;
            }
            if (*chosen) (*chosen)->_activeIcon->SetActive(false);
            item._activeIcon->SetActive(true);
            *chosen = item;
            choose(choice.name);
        });
    }
    first.Object().SetActive(false);
}

void EditProfilePopupController::OnSaveBtnClick() {
    const auto* profile = GetFeature<EditProfileFeature>();
    if (auto* analytics = GetService<IBIAnalyticsService>()) {
        analytics->Emit(BIAnalyticsEvent::edit_profile, EventCategory::completed,
                        {{"player_avatar", Value(profile->GetUserAvatar())},
                         {"player_frame", Value(profile->GetUserFrame())}});
    }
    View()->Close();
}

}  // namespace vantrel
