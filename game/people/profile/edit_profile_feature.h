#pragma once

#include <deque>
#include <functional>
#include <map>

#include "engine/base/event.h"
#include "engine/base/ref.h"
#include "framework/core/feature_resolver.h"
#include "framework/core/result.h"
#include "game/people/profile/profile_records.h"

namespace vantrel {

class Preferences;
class ProfileTutorialController;
class SceneObject;

/// How the player appears to others: a name, an avatar and a frame. They lie in the player's record, and the
/// server hears of every change. It also knows the profiles of others, once somebody has asked for them.
class EditProfileFeature : public BaseFeature {
public:
    explicit EditProfileFeature(Preferences& preferences) : _preferences(preferences) {}

    Event<const std::string&> OnUserNameChanged;
    Event<> OnAvatarChanged, OnFrameChanged, OnManyProfilesFetched;
    Event<> OnEditProfilePopupShown;
    /// Raised before the tutorial is shown, to find the button that it is about: the listener who has that
    /// puts it in.
    Event<Ref<SceneObject>&> OnProfileTutorialShown;

    /// Loads the avatars and frames. A step of the sign-in, after the gardens and the tiles.
    void LoadProfileConfig(Done onComplete);

    std::string GetUserName() const;
    /// A name for players without one; always the same for the same player.
    static std::string GetGuestName(const std::string& userId);
    /// The name of another player, also of one without a profile.
    std::string GetPlayerName(const std::string& userId) const;
    /// Gets the server's answer, which has the last word. None when it did not answer.
    using NameAnswer = std::function<void(const UpdateOwnProfileResponse*)>;
    void SetUserName(const std::string& name, NameAnswer onComplete);
    std::string GetUserEmail() const;
    void SetUserEmail(const std::string& email);

    /// The name of a picture that is there, whatever was asked for. Nothing stands for the first one.
    std::string GetAvatarByName(const std::string& name) const;
    /// The name of a frame that is there; one that this game does not have is none.
    std::string GetFrameByName(const std::string& name) const;
    std::string GetUserAvatar() const;
    std::string GetAvatarFrame() const;
    void SetAvatarName(const std::string& name);
    void SetFrameName(const std::string& name);

    /// Something to choose from, and what to do for it while it is locked.
    struct Choice {
        std::string name;
        bool isLocked = false;
        std::string hint;
    };
    /// The avatars, and first those that can be chosen.
    std::vector<Choice> Avatars() const;
    std::vector<Choice> Frames() const;

    /// Counts that the player has done once more what a kind of avatar, or that very avatar, asks for.
    void UpdateLockedAvatarProgress(AvatarRuleKind kind);
    void UpdateLockedAvatarProgress(const std::string& avatarName);
    void UpdateLockedFrameProgress(const std::string& frameName);

    void FetchUserProfile(const std::string& userId,
                          std::function<void(const ResultOf<FetchProfileResponse>&)> onComplete);
    void FetchManyProfiles(const std::vector<std::string>& userIds, Done onComplete);
    bool TryGetPlayerProfileData(const std::string& userId, PlayerProfileData& profile) const;
    bool IsProfileLoaded(const std::string& userId) const { return _playerProfiles.contains(userId); }

    /// Shows the profile. Players who come for the first time are asked for a name.
    void ShowProfilePopup();
    void ShowEditNamePopup();
    void ShowEditProfilePopup();
    /// Whether the profile was changed on this device.
    bool HasEditedProfile() const;

    static constexpr char EditNamePopupShown[] = "edit_name_popup_shown",
                          EditProfilePopupShown[] = "edit_profile_popup_shown",
                          TutorialShown[] = "tutorial_shown";
    /// Whether this key is asked for the first time, counting earlier runs of the game.
    bool IsFirstTime(const std::string& key);

    void Dispose() override;

private:
    void OfferTutorial();
    void ShowTutorialOnceCalm();
    void UpdateProfileData(const std::string& userName, NameAnswer onComplete = {});
    void PostNextUpdate();

    struct Update {
        std::string userName;  ///< a new one, none for the same as before
        NameAnswer onComplete;
    };

    Preferences& _preferences;
    ProfileConfig _config;
    std::vector<UnlockAvatarRule> _lockedAvatarRules;
    std::map<int, std::vector<std::string>> _avatarByScene;
    std::map<std::string, PlayerProfileData> _playerProfiles;  ///< by player
    std::deque<Update> _updates;                               ///< of the profile; the first is on its way
    std::shared_ptr<ProfileTutorialController> _profileTutorial;
};

}  // namespace vantrel
