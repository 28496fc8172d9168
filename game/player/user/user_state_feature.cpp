#include "game/player/user/user_state_feature.h"

#include <algorithm>

#include "engine/base/clock.h"
#include "engine/records/json.h"
#include "engine/storage/preferences.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/core/debugger.h"
#include "framework/flow/mono_service.h"
#include "framework/overlays/system_alerts_service.h"
#include "game/ground/analytics/bi_analytics_events.h"
#include "game/ground/items/item_kinds.h"
#include "game/player/user/unreadable_save.h"

namespace vantrel {

namespace {

constexpr char UserStatePrefsKey[] = "Vantrel_UserSate";
constexpr char PreviousPrefsKey[] = "Vantrel_UserSate_previous",
               UnreadablePrefsKey[] = "Vantrel_UserSate_unread";

}  // namespace

void BackUpUnreadableSave(Preferences& preferences) {
    if (!preferences.Has(UserStatePrefsKey)) return;
    preferences.SetText(UnreadablePrefsKey, preferences.GetText(UserStatePrefsKey));
    preferences.Delete(UserStatePrefsKey);
    preferences.Save();
}

void UserStateFeature::Initialize() {
    _isNew = !_preferences.Has("is_new");
    if (_isNew) _preferences.SetInt("is_new", 1);
    if (auto* mono = GetService<MonoService>()) {
        Listen(mono->OnApplicationPauseEvent, [this](bool isPaused) {
            if (isPaused) SaveUserData(SaveUsrStateReason::AppPaused);
        });
        Listen(mono->OnUpdate, [this](float) {
            if (_preferences.TakeFailure()) TellOfFailure();
        });
    }
}

void UserStateFeature::LoadUserData(Done onComplete) {
    const bool hasRecord = _preferences.Has(UserStatePrefsKey);
    if (hasRecord && ReadStoredRecord()) return Loaded(onComplete);
    // The old record is lost, and the player is told before a new one begins.
    _isLost = hasRecord || _preferences.TakeLoss();
    if (_isLost) return Loaded(onComplete, Result::Failure("failed to parse save data"));
    GetService<AssetBundlesService>()->LoadRecord<UserStateConfig>(
        "config", "UserStateConfig", "", [this, onComplete](const ResultOf<UserStateConfig>& config) {
            if (config.Failed()) {
                Debugger::LogError("Failed to load user state config!", config.ToString());
                return Loaded(onComplete, config);
            }
            _data = config.Data._defaultUserStateData;
            _data.isInitialInventoryPending = true;
            _isLoaded = true;
            SaveUserData();
            Loaded(onComplete);
        });
}

bool UserStateFeature::ReadStoredRecord() {
    std::string text = _preferences.GetText(UserStatePrefsKey), error;
    if (FromSaved(text, _data, &error)) return true;
    Debugger::LogError("failed to parse save data", error);
    std::string previous = _preferences.GetText(PreviousPrefsKey);
    if (!FromSaved(previous, _data)) return false;
    _preferences.SetText(UnreadablePrefsKey, std::move(text));
    _preferences.SetText(UserStatePrefsKey, std::move(previous));
    return true;
}

void UserStateFeature::Loaded(const Done& onComplete, const Result& result) {
    _isLoaded = result.Success();
    if (_isLoaded) OnUserStateFetched.Raise(_data);
    TrackEvent(BIAnalyticsEvent::load_user_data,
               _isLoaded ? EventCategory::completed : EventCategory::failed);
    Report(onComplete, result);
}

bool UserStateFeature::PutIntoPreferences(SaveUsrStateReason reason) {
    if (!_isLoaded || _changesUnderWay > 0) return false;
    ++_changesUnderWay;  // a listener may ask for the save that is under way
    OnSaveUserState.Raise(reason);
    --_changesUnderWay;
    if (_preferences.Has(UserStatePrefsKey)) {
        _preferences.SetText(PreviousPrefsKey, _preferences.GetText(UserStatePrefsKey));
    }
    _preferences.SetText(UserStatePrefsKey, ToJson(_data));
    return true;
}

void UserStateFeature::TellOfFailure() const {
    if (auto* alerts = Services()->Find<SystemAlertsService>())
        alerts->ShowAlertMessage(
            {"Your progress isn’t saved", "The disk may be full. Please make some room.", "Continue", ""});
}

void UserStateFeature::SaveUserData(SaveUsrStateReason reason) {
    if (PutIntoPreferences(reason)) _preferences.Save();
}

bool UserStateFeature::SaveOrTell() {
    const bool isSaved = PutIntoPreferences(SaveUsrStateReason::Regular) && _preferences.SaveNow();
    _preferences.TakeFailure();
    if (!isSaved) TellOfFailure();
    return isSaved;
}

bool UserStateFeature::IsOnDisk() { return _isLoaded && _changesUnderWay == 0 && _preferences.SaveNow(); }

void UserStateFeature::SaveTogether(const std::function<void()>& change) {
    ++_changesUnderWay;
    Guard("change of the player's record", change);
    --_changesUnderWay;
    SaveUserData();
}

/// A scene in which the player has been before begins anew.
void UserStateFeature::UpgradeSceneTo(int sceneId) {
    std::erase_if(_data.scenes, [sceneId](const UserScene& scene) { return scene.sceneId == sceneId; });
    _data.scenes.push_back({sceneId, {}});
    OnSceneUpdate.Raise(sceneId);
}

/// The server does not set the jokers at the start: their number in the default record stays.
void UserStateFeature::UpdateInitialInventory(const std::vector<ItemGameContent>& items) {
    if (!_isLoaded || !_data.isInitialInventoryPending) return;
    for (const ItemGameContent& item : items) {
        const ItemKind* kind = KindSentAs(item.type, item.variant);
        if (kind && kind->stock && kind->type != ItemType::JokerPowerUp)
            _data.currencyData.*kind->stock = item.amount;
    }
    // Goes out with the balances, so that they come once, whatever happens.
    _data.isInitialInventoryPending = false;
    SaveUserData();
}

void UserStateFeature::SetLastLogin() {
    if (!_isLoaded) return;
    SaveTogether([this] {
        OnLogin.Raise(_data.lastLoginTime);
        if (auto* mono = GetService<MonoService>())
            _data.lastLoginTime = mono->GetClock().UtcNow().time_since_epoch().count();
    });
}

void UserStateFeature::AddPendingGrant(std::string id, Items items) {
    _data.pendingGrants.push_back({std::move(id), std::move(items)});
}

bool UserStateFeature::HasPendingGrant(const std::string& id) const {
    return std::ranges::find(_data.pendingGrants, id, &PendingGrant::id) != _data.pendingGrants.end();
}

std::optional<Items> UserStateFeature::TakePendingGrant(const std::string& id) {
    const auto found = std::ranges::find(_data.pendingGrants, id, &PendingGrant::id);
    if (found == _data.pendingGrants.end()) return std::nullopt;
    Items items = std::move(found->items);
    _data.pendingGrants.erase(found);
    return items;
}

bool UserStateFeature::DoublePendingGrant(const std::string& id) {
    const auto found = std::ranges::find(_data.pendingGrants, id, &PendingGrant::id);
    if (found == _data.pendingGrants.end()) return false;
    found->items = found->items * 2;
    return true;
}

}  // namespace vantrel
