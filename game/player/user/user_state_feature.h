#pragma once

#include <functional>
#include <string>

#include "engine/base/event.h"
#include "framework/core/feature_resolver.h"
#include "framework/core/result.h"
#include "game/player/user/user_state_data.h"

namespace vantrel {

class Preferences;

/// The record that a new player begins with.
struct UserStateConfig {
    UserStateData _defaultUserStateData;
};
BOOST_DESCRIBE_STRUCT(UserStateConfig, (), (_defaultUserStateData))

enum class SaveUsrStateReason { Regular = 0, AppPaused = 1 };

/// Keeps the player's record, which is the save data: loads it, and writes it whenever something in it must
/// not be lost. All features change their parts of it in place.
class UserStateFeature : public BaseFeature {
public:
    explicit UserStateFeature(Preferences& preferences) : _preferences(preferences) {}

    Event<vantrel::UserStateData&> OnUserStateFetched;
    /// Raised before each write: the time to put into the record what is kept elsewhere.
    Event<SaveUsrStateReason> OnSaveUserState;
    Event<int> OnSceneUpdate;
    /// Raised with the time of the login before, in the save that forgets it.
    Event<int64_t> OnLogin;

    /// Loads the record. One that cannot be read is never written over: the one before it serves, and without
    /// that it is a failure.
    void LoadUserData(Done onComplete);
    /// Saves the record: it goes to the disk before the next frame, and before any request to the server.
    void SaveUserData(SaveUsrStateReason reason = SaveUsrStateReason::Regular);
    /// Saves at once, for what may only begin if it can be written down: the player hears each time that it
    /// can't.
    bool SaveOrTell();
    /// Writes at once what was saved, for what may only follow then.
    bool IsOnDisk();
    /// Saves once, after the whole change, as a transaction. What asks for a save in the middle of it waits
    /// until then, so that no crash can leave half of it.
    void SaveTogether(const std::function<void()>& change);
    /// The record, none until it is loaded.
    vantrel::UserStateData* UserStateData() { return _isLoaded ? &_data : nullptr; }
    /// Whether there was a record that could not be parsed. Nobody knows before it is loaded.
    bool IsRecordLost() const { return _isLost; }
    /// A feature's own part of the record: `Part<ZenBoostRecord>()`. Until the record is loaded it is that of
    /// a new one.
    template <class T>
    T& Part() {
        return _data.Part<T>();
    }

    /// Whether the player has come so far. Nobody has while there is no record.
    bool HasReached(int level) const { return _isLoaded && _data.currentLevel >= level; }
    /// Whether this is the first run of the installation.
    bool IsNewUser() const { return _isNew; }
    /// Whether the player is in the first levels, which lead into each other without the lobby.
    bool IsFirstLogin() const { return _data.currentLevel < 3; }

    void UpgradeSceneTo(int sceneId);
    /// Takes over what the server gives to new players, once.
    void UpdateInitialInventory(const std::vector<ItemGameContent>& items);
    void SetLastLogin();

    // Rewards that are on their way to the player. Each is added in the same save as the progress that earned
    // it, and taken out in the same save as its deposit.
    void AddPendingGrant(std::string id, Items items);
    bool HasPendingGrant(const std::string& id) const;
    /// Takes a reward out of the record. None once it has been taken. The caller deposits it, which saves.
    std::optional<Items> TakePendingGrant(const std::string& id);
    /// Makes a reward that waits twice as large. False when it has been taken.
    bool DoublePendingGrant(const std::string& id);

protected:
    void Initialize() override;

private:
    bool ReadStoredRecord();
    /// Puts the record among the preferences. False while nothing may be saved.
    bool PutIntoPreferences(SaveUsrStateReason reason);
    void TellOfFailure() const;
    void Loaded(const Done& onComplete, const Result& result = {});

    Preferences& _preferences;
    vantrel::UserStateData _data;
    bool _isLoaded = false, _isLost = false, _isNew = false;
    int _changesUnderWay = 0;  ///< nothing is written while there are any
};

}  // namespace vantrel
