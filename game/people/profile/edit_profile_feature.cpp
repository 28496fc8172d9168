#include "game/people/profile/edit_profile_feature.h"

#include <algorithm>

#include "engine/base/contains.h"
#include "engine/input/input.h"
#include "engine/storage/preferences.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/config_resolver.h"
#include "framework/core/enum_names.h"
#include "framework/flow/timer_service.h"
#include "framework/net/http_service.h"
#include "framework/overlays/tooltip_service.h"
#include "framework/popups/popup_service.h"
#include "framework/states/fsm.h"
#include "framework/ui/localized_text.h"
#include "game/goods/sales/sale_feature.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/level/play/gameplay_feature.h"
#include "game/lobby/garden/scene_feature.h"
#include "game/people/profile/edit_name_popup.h"
#include "game/people/profile/edit_profile_popup.h"
#include "game/people/profile/profile_records.h"
#include "game/people/profile/profile_tutorial.h"
#include "game/people/profile/user_profile_popup.h"
#include "game/player/login/login_service.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

namespace {

std::string KeyOf(const UnlockAvatarRule& rule) {
    return "locked_avatar_type_" + std::string(EnumName(rule.kind));
}

const std::string UsualFrame = "profile_frame_1";

bool IsOpen(const EditProfileFeature::Choice& choice) { return !choice.isLocked; }

}  // namespace

void EditProfileFeature::LoadProfileConfig(Done onComplete) {
    _config = Configs()->GetConfigOrUsual<ProfileConfig>();
    _lockedAvatarRules = _config._lockedAvatarRules;
    for (UnlockAvatarRule& rule : _lockedAvatarRules) rule.Deserialize(_preferences.GetText(KeyOf(rule)));
    Listen(GetFeature<UserStateFeature>()->OnSaveUserState, [this](SaveUsrStateReason) {
        for (const UnlockAvatarRule& rule : _lockedAvatarRules)
            _preferences.SetText(KeyOf(rule), rule.Serialize());
    });
    for (BaseSaleFeature* sale : Features()->All<BaseSaleFeature>()) {
        Listen(sale->OnPurchased, [this](const BaseSaleConfig& bought) {
            if (!bought.UnlockAvatarName.empty()) UpdateLockedAvatarProgress(bought.UnlockAvatarName);
            if (!bought.UnlockFrameName.empty()) UpdateLockedFrameProgress(bought.UnlockFrameName);
        });
    }
    if (const auto* gardens = Configs()->GetConfig<SceneConfigurations>()) {
        for (const SceneConfig& garden : gardens->_sceneConfigs) {
            for (const TileTypeImagePair& tile :
                 GetFeature<GameplayFeature>()->Icons().GetTilesForScene(garden.sceneId)) {
                _avatarByScene[garden.sceneId].push_back(tile.Sprite);
            }
        }
    }
    if (auto* states = Services()->Find<ClientFSM>())
        Listen(states->OnStateChange, [this](FSMState&) { OfferTutorial(); });
    Report(onComplete);
}

void EditProfileFeature::Dispose() {
    if (_profileTutorial) _profileTutorial->Dispose();
    BaseFeature::Dispose();
}

/// Shows players of an earlier version, which had no profiles, where theirs is. New players are led there
/// anyway.
void EditProfileFeature::OfferTutorial() {
    if (IsFirstTime(TutorialShown) && GetFeature<GameplayFeature>()->CurrentLevel() >= _config._unlockLevel)
        ShowTutorialOnceCalm();
}

void EditProfileFeature::ShowTutorialOnceCalm() {
    constexpr float timeToArrive = 5;
    GetService<TimerService>()->StartTimer(timeToArrive, [this] {
        Ref<SceneObject> button;
        OnProfileTutorialShown.Raise(button);
        Scene& scene = GetService<ControllerFactory>()->GetScene();
        const bool isToldSomething = std::ranges::any_of(
            scene.Roots(), [](const auto& root) { return root->template Get<TooltipView>(); });
        if (!button || !scene.Engine().input->CanTouch(scene, *button) || isToldSomething ||
            GetService<PopupService>()->IsLoadingAnyPopup())
            return ShowTutorialOnceCalm();
        _profileTutorial = GetService<ControllerFactory>()->Create<ProfileTutorialController>(*button);
        _profileTutorial->Initialize();
    });
}

std::string EditProfileFeature::GetUserName() const {
    const std::string& name = GetFeature<UserStateFeature>()->UserStateData()->userName;
    return name.empty() ? Localized("Guest") : name;
}

std::string EditProfileFeature::GetUserEmail() const {
    return GetFeature<UserStateFeature>()->Part<ProfileRecord>().userEmail;
}

void EditProfileFeature::SetUserEmail(const std::string& email) {
    if (email.empty()) return;
    GetFeature<UserStateFeature>()->Part<ProfileRecord>().userEmail = email;
    GetFeature<UserStateFeature>()->SaveUserData();
}

std::string EditProfileFeature::GetGuestName(const std::string& userId) {
    uint32_t hash = 2166136261;
    for (const char c : userId) hash = (hash ^ static_cast<unsigned char>(c)) * 16777619;
    return Localized("Guest") + std::to_string(hash).substr(0, 6);
}

std::string EditProfileFeature::GetPlayerName(const std::string& userId) const {
    if (userId == GetService<LoginService>()->LoginData().userId) return GetUserName();
    PlayerProfileData profile;
    TryGetPlayerProfileData(userId, profile);
    return profile.displayName.empty() ? GetGuestName(userId) : profile.displayName;
}

void EditProfileFeature::SetUserName(const std::string& name, NameAnswer onComplete) {
    if (name.empty()) return;
    UpdateProfileData(name, [this, name, onComplete](const UpdateOwnProfileResponse* response) {
        if (response && response->success) {
            GetFeature<UserStateFeature>()->UserStateData()->userName = name;
            GetFeature<UserStateFeature>()->SaveUserData();
            OnUserNameChanged.Raise(name);
            TrackEvent(BIAnalyticsEvent::edit_name, {{"username", Value(name)}});
        }
        onComplete(response);
    });
}

/// One request at a time: an older one that arrives late would bring back what the player has changed since.
void EditProfileFeature::UpdateProfileData(const std::string& userName, NameAnswer onComplete) {
    if (userName.empty() && _updates.size() > 1) return;  // the one that waits tells it, too
    _updates.push_back({userName, std::move(onComplete)});
    if (_updates.size() == 1) PostNextUpdate();
}

void EditProfileFeature::PostNextUpdate() {
    const std::string& newName = _updates.front().userName;
    const auto& user = *GetFeature<UserStateFeature>()->UserStateData();
    auto* login = GetService<LoginService>();
    GetService<HTTPService>()->Post<PlayerProfileData, UpdateOwnProfileResponse>(
        login->UsersUrl(),
        {newName.empty() ? user.userName : newName, user.Part<ProfileRecord>().avatarName,
         user.Part<ProfileRecord>().profileFrame},
        [this](const APIResponse<UpdateOwnProfileResponse>& response) {
            const NameAnswer onComplete = std::move(_updates.front().onComplete);
            if (onComplete) onComplete(response.Success() ? &response.Data : nullptr);
            _updates.pop_front();
            if (!_updates.empty()) PostNextUpdate();
        },
        login->SignedOptions());
}

std::string EditProfileFeature::GetAvatarByName(const std::string& name) const {
    const auto holds = [&name](const std::vector<std::string>& avatars) { return Contains(avatars, name); };
    const bool isKnown =
        holds(_config._lockedAvatars) ||
        std::ranges::any_of(_avatarByScene, [&](const auto& scene) { return holds(scene.second); });
    if (isKnown) return name;
    return _avatarByScene.empty() ? "" : _avatarByScene.begin()->second.front();
}

std::string EditProfileFeature::GetFrameByName(const std::string& name) const {
    const std::string& wanted = name.empty() ? UsualFrame : name;
    const auto& frames = _config._profileFrames;
    return Contains(frames, wanted) ? wanted : "";
}

std::string EditProfileFeature::GetUserAvatar() const {
    return GetAvatarByName(GetFeature<UserStateFeature>()->Part<ProfileRecord>().avatarName);
}

std::string EditProfileFeature::GetAvatarFrame() const {
    return GetFrameByName(GetFeature<UserStateFeature>()->Part<ProfileRecord>().profileFrame);
}

void EditProfileFeature::SetAvatarName(const std::string& name) {
    auto* user = GetFeature<UserStateFeature>();
    if (name.empty() || name == user->Part<ProfileRecord>().avatarName) return;
    user->Part<ProfileRecord>().avatarName = name;
    user->SaveUserData();
    OnAvatarChanged.Raise();
    UpdateProfileData("");
}

void EditProfileFeature::SetFrameName(const std::string& name) {
    auto* user = GetFeature<UserStateFeature>();
    if (name.empty() || name == user->Part<ProfileRecord>().profileFrame) return;
    user->Part<ProfileRecord>().profileFrame = name;
    user->SaveUserData();
    OnFrameChanged.Raise();
    UpdateProfileData("");
}

std::vector<EditProfileFeature::Choice> EditProfileFeature::Avatars() const {
    std::vector<Choice> avatars;
    for (const std::string& name : _config._lockedAvatars) {
        const auto rule = std::ranges::find(_lockedAvatarRules, name, &UnlockAvatarRule::avatarName);
        if (rule == _lockedAvatarRules.end()) continue;
        const bool isOpen = std::ranges::any_of(_lockedAvatarRules, [&name](const UnlockAvatarRule& other) {
            return other.avatarName == name && other.IsUnlocked();
        });
        avatars.push_back({name, !isOpen, rule->GetTooltipMessage()});
    }
    const int currentScene = GetFeature<SceneFeature>()->CurrentScene().sceneId;
    for (const auto& [sceneId, names] : _avatarByScene) {
        for (const std::string& name : names) {
            avatars.push_back({name, sceneId > currentScene, Localized("Complete more Gardens to unlock")});
        }
    }
    std::stable_partition(avatars.begin(), avatars.end(), IsOpen);
    return avatars;
}

std::vector<EditProfileFeature::Choice> EditProfileFeature::Frames() const {
    const int level = GetFeature<GameplayFeature>()->CurrentLevel();
    std::vector<Choice> frames;
    for (const std::string& name : _config._profileFrames) {
        Choice& frame = frames.emplace_back(Choice{name});
        for (const UnlockFrameRule& rule : _config._unlockFrameRules) {
            if (rule.unlockFrameName != name || !rule.IsLocked(level, _preferences)) continue;
            frame.isLocked = true;
            frame.hint = rule.GetTooltipMessage();
            break;
        }
    }
    std::stable_partition(frames.begin(), frames.end(), IsOpen);
    return frames;
}

void EditProfileFeature::UpdateLockedAvatarProgress(AvatarRuleKind kind) {
    for (UnlockAvatarRule& rule : _lockedAvatarRules) {
        if (rule.kind == kind) return rule.UpdateProgress();
    }
}

void EditProfileFeature::UpdateLockedAvatarProgress(const std::string& avatarName) {
    for (UnlockAvatarRule& rule : _lockedAvatarRules) {
        if (rule.avatarName == avatarName) return rule.UpdateProgress();
    }
}

void EditProfileFeature::UpdateLockedFrameProgress(const std::string& frameName) {
    for (const UnlockFrameRule& rule : _config._unlockFrameRules) {
        if (rule.unlockFrameName == frameName) return rule.SetUnlocked(_preferences);
    }
}

void EditProfileFeature::FetchUserProfile(
    const std::string& userId, std::function<void(const ResultOf<FetchProfileResponse>&)> onComplete) {
    auto* login = GetService<LoginService>();
    GetService<HTTPService>()->Get<FetchProfileResponse>(
        login->UsersUrl() + "/" + userId,
        [onComplete = std::move(onComplete)](const APIResponse<FetchProfileResponse>& response) {
            onComplete(response);
        },
        login->SignedOptions());
}

void EditProfileFeature::FetchManyProfiles(const std::vector<std::string>& userIds, Done onComplete) {
    auto* login = GetService<LoginService>();
    using Answer = std::optional<FetchManyProfilesResponse>;
    GetService<HTTPService>()->Post<FetchManyProfilesRequest, Answer>(
        login->UsersUrl() + "/fetch-many", {userIds},
        [this, userIds, onComplete](const APIResponse<Answer>& response) {
            if (response.Success() && response.Data) {
                for (const FetchProfileResponse& profile : response.Data->profiles)
                    _playerProfiles[profile.userId] = profile.data;
                // Who has none is a guest, and nobody asks for them again.
                for (const std::string& userId : userIds) _playerProfiles.try_emplace(userId);
                OnManyProfilesFetched.Raise();
            }
            Report(onComplete, response);
        },
        login->SignedOptions());
}

bool EditProfileFeature::TryGetPlayerProfileData(const std::string& userId,
                                                 PlayerProfileData& profile) const {
    if (userId.empty()) return false;
    if (userId == GetService<LoginService>()->LoginData().userId) {
        const auto& user = *GetFeature<UserStateFeature>()->UserStateData();
        profile = {user.userName, user.Part<ProfileRecord>().avatarName,
                   user.Part<ProfileRecord>().profileFrame};
        return true;
    }
    const auto known = _playerProfiles.find(userId);
    if (known == _playerProfiles.end()) return false;
    profile = known->second;
    return true;
}

bool EditProfileFeature::IsFirstTime(const std::string& key) {
    if (_preferences.Has(key)) return false;
    _preferences.SetInt(key, 1);
    _preferences.Save();
    return true;
}

void EditProfileFeature::ShowProfilePopup() {
    if (IsFirstTime(EditNamePopupShown)) return ShowEditNamePopup();
    GetService<PopupService>()->ShowNew<UserProfilePopupController>(PopupDisplayMode::Regular);
}

void EditProfileFeature::ShowEditNamePopup() {
    GetService<PopupService>()->ShowNew<EditNamePopupController>(PopupDisplayMode::OnTopShowPrevious);
}

void EditProfileFeature::ShowEditProfilePopup() {
    IsFirstTime(EditProfilePopupShown);
    GetService<PopupService>()->ShowNew<EditProfilePopupController>(PopupDisplayMode::OnTopShowPrevious);
    OnEditProfilePopupShown.Raise();
}

bool EditProfileFeature::HasEditedProfile() const { return _preferences.Has(EditProfilePopupShown); }

}  // namespace vantrel
