/*
 * Fills a list of avatars and one of frames through the same routine, and hands each choice to the
 * feature as soon as it is tapped. Each list works on a snapshot taken when the view loads. Its
 * cell filler and its click listener share that snapshot, so a tap changes the chosen name there
 * and a refresh redraws the marks from it. By the time the save button is pressed, the feature
 * already has the choices: the button only reports them and closes the popup.
 */
#include "game/people/profile/edit_profile_popup.h"

#include <algorithm>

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
    ShowChoices(*view._avatarGrid,
                std::make_shared<Choices>(Choices{profile->Avatars(), profile->GetUserAvatar()}),
                [profile](const std::string& name) { profile->SetAvatarName(name); });
    // Held in a variable because the row below is centred by the same choices.
    const auto frames = std::make_shared<Choices>(Choices{profile->Frames(), profile->GetAvatarFrame()});
    ShowChoices(*view._framesGrid, frames,
                [profile](const std::string& name) { profile->SetFrameName(name); });
    view._frameRow->SetToCenter(frames->CurrentIndex());
}

// Gives 0 when the current name is not in the list, so an unknown name counts as the first entry.
// With "bamboo" and "gold" to choose from and "gold" current, it gives 1.
int EditProfilePopupController::Choices::CurrentIndex() const {
    const auto found =
        std::ranges::find_if(all, [this](const auto& choice) { return choice.name == current; });
    return found == all.end() ? 0 : static_cast<int>(found - all.begin());
}

void EditProfilePopupController::ShowChoices(PooledScrollRect& list, std::shared_ptr<Choices> choices,
                                             std::function<void(const std::string&)> choose) {
    // Elements of a pooled list can come back for another index, so every property is set for both
    // cases, also back to unlocked and not chosen.
    list.SetFill([choices](SceneObject& element, int index) {
        const EditProfileFeature::Choice& choice = choices->all[static_cast<size_t>(index)];
        auto& item = *element.Get<ProfileChoiceView>();
        element.SetName(choice.name);
        item._icon->SetSprite(item.Engine().assets->FindSprite(choice.name));
        item._icon->GetMaterial().SetFloat("_Grey", choice.isLocked ? 1 : 0);
        item._icon->SetAlpha(choice.isLocked ? 0.55f : 1);
        item._lockIcon->SetActive(choice.isLocked);
        item._activeIcon->SetActive(choice.name == choices->current);
    });
    const int count = static_cast<int>(choices->all.size());
    Listen(list.OnClick, [this, &list, choices, choose, count](int index) {
        const EditProfileFeature::Choice& choice = choices->all[static_cast<size_t>(index)];
        // A locked choice only explains itself: returning here leaves both the snapshot and the
        // feature as they were.
        if (choice.isLocked) {
            GetService<TooltipService>()->ShowTooltip({.Message = choice.hint,
                                                       .ItemToAttach = list.ElementOf(index),
                                                       .CloseFlag = TooltipCloseFlag::ClickOrDelay,
                                                       .CloseDelay = 3});
            return;
        }
        // Must be changed before the refresh, since the filler compares each name with it to place
        // the mark.
        choices->current = choice.name;
        choose(choice.name);
        list.Refresh(count);
    });
    list.Refresh(count);
}

void EditProfilePopupController::OnSaveBtnClick() {
    const auto* profile = GetFeature<EditProfileFeature>();
    TrackEvent(BIAnalyticsEvent::edit_profile, {{"player_avatar", Value(profile->GetUserAvatar())},
                                                {"player_frame", Value(profile->GetAvatarFrame())}});
    View()->Close();
}

}  // namespace vantrel
