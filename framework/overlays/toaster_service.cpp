#include "framework/overlays/toaster_service.h"

#include <algorithm>

#include "engine/base/contains.h"
#include "engine/storage/preferences.h"
#include "framework/content/asset_bundles_service.h"
#include "framework/controllers/controller_factory.h"
#include "framework/core/debugger.h"
#include "framework/flow/timer_service.h"

namespace vantrel {

static constexpr std::string_view SwitchKey = "enable_notifications";

void ToasterService::Initialize() {
    if (!_preferences.Has(SwitchKey)) SetEnableNotification(true);
}

void ToasterService::InitToasterCanvas() {
    if (!IsInitialized()) return;
    const ToasterServiceConfig& config = Config();
    SceneObject& object = GetService<ControllerFactory>()->GetScene().Create("Toaster Service Canvas");
    object.KeepAcrossScenes();
    auto& canvas = object.Add<Canvas>();
    canvas.SetTouchable(false);
    config.CanvasSettings.InjectSettings(canvas);
    _canvas = object.AddChild("toasters");
    _canvas->AddRect();
    _canvas->Add<CanvasScaler>().Set(config.ScaleMode, config.ScreenMatchMode, config.TargetResolution);
    ProcessPendingToasters();
}

bool ToasterService::EnableNotification() const { return _preferences.GetInt(SwitchKey, 1) == 1; }

void ToasterService::SetEnableNotification(bool isEnabled) {
    if (!isEnabled) _allPending.clear();
    _preferences.SetInt(SwitchKey, isEnabled ? 1 : 0);
    _preferences.Save();
    OnEnableNotification.Raise();
}

void ToasterService::ShowToaster(std::string toasterAssetName, std::string message, OnLoaded onToasterLoaded,
                                 Done onToasterShown, ToasterConfig config, int outDelay) {
    if (!IsInitialized() || IsDisposed() || !EnableNotification()) return;
    _allPending.push_back({std::move(toasterAssetName), std::move(message), std::move(onToasterLoaded),
                           std::move(onToasterShown), std::move(config), outDelay});
    ProcessPendingToasters();
}

void ToasterService::UnBlock() {
    _isBlocked = false;
    ProcessPendingToasters();
}

void ToasterService::OnStateChange(int stateId, bool isBlockingPopups) {
    _stateId = stateId;
    isBlockingPopups ? Block() : UnBlock();
}

std::deque<ToasterService::ToasterItemModel>::iterator ToasterService::FindNext() {
    return std::ranges::find_if(_allPending, [this](const ToasterItemModel& toaster) {
        const std::vector<int>& allowed = toaster.config.AllowedStates;
        return allowed.empty() || Contains(allowed, _stateId);
    });
}

void ToasterService::ProcessPendingToasters() {
    if (!_canvas || _isBlocked || IsDisposed() || FindNext() == _allPending.end()) return;
    _turn.Ask(Services()->Find<StageService>(), StageRole::Hint, [this] { LoadNext(); });
}

void ToasterService::LoadNext() {
    const auto next = FindNext();
    auto* assets = next == _allPending.end() || _isBlocked ? nullptr : GetService<AssetBundlesService>();
    if (!assets) return _turn.End();
    const ToasterItemModel toaster = std::move(*next);
    _allPending.erase(next);
    assets->LoadView(toaster.asset, toaster.asset, _canvas.Get(),
                     [this, toaster](const ResultOf<SceneObject*>& loaded) {
                         if (IsDisposed()) return;
                         Result result = loaded;
                         if (result.Success()) result = Display(*loaded.Data, toaster);
                         if (result.Success()) return;
                         Debugger::LogError("Error occured when trying to display a toaster " +
                                            toaster.asset + ". Error: " + result.ToString());
                         Report(toaster.onShown, result);
                         Next();
                     });
}

Result ToasterService::Display(SceneObject& object, const ToasterItemModel& toaster) {
    _shown = object.Get<BaseToasterView>();
    if (!_shown) {
        object.Destroy();
        return Result::Failure("the view is no toaster");
    }
    if (toaster.onLoaded) toaster.onLoaded(*_shown);
    if (!toaster.message.empty()) _shown->SetText(toaster.message);
    const float seconds =
        toaster.outDelay < 0 ? Config().DisplayDuration : static_cast<float>(toaster.outDelay);
    const auto leave = [this] {
        if (!_shown) return Next();
        _shown->Out([this] {
            if (IsDisposed()) return;
            if (_shown) _shown->DestroyView();
            Next();
        });
    };
    _shown->In([this, onShown = toaster.onShown, seconds, leave] {
        if (IsDisposed()) return;
        Report(onShown);
        _timer = GetService<TimerService>()->StartTimer(seconds, leave,
                                                        {.timeMode = TimerService::TimeMode::RealTime});
    });
    return {};
}

void ToasterService::Next() {
    _turn.End();
    ProcessPendingToasters();
}

void ToasterService::Dispose() {
    ConfiguredService::Dispose();
    _allPending.clear();
    TimerService::StopTimer(std::exchange(_timer, nullptr));
    if (_canvas) _canvas->Parent()->Destroy();
}

}  // namespace vantrel
