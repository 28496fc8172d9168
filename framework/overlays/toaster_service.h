#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "engine/text/label.h"
#include "framework/core/base_service.h"
#include "framework/core/result.h"
#include "framework/stage/stage_service.h"
#include "framework/ui/base_view.h"
#include "framework/ui/canvas_scaler.h"
#include "framework/ui/canvas_settings.h"

namespace vantrel {

class Preferences;
class Timer;

struct ToasterServiceConfig : BaseCommonServiceConfig {
    vantrel::CanvasSettings CanvasSettings;
    float DisplayDuration = 3;  ///< seconds
    CanvasScaleMode ScaleMode = CanvasScaleMode::ScaleWithScreenSize;
    Vec2 TargetResolution{2048, 1024};  ///< for which the toasters are drawn
    CanvasMatchMode ScreenMatchMode = CanvasMatchMode::Expand;
};
BOOST_DESCRIBE_STRUCT(ToasterServiceConfig, (BaseCommonServiceConfig),
                      (CanvasSettings, DisplayDuration, ScaleMode, TargetResolution, ScreenMatchMode))

/// The application states in which a toaster may come; without any, in all of them.
struct ToasterConfig {
    std::vector<int> AllowedStates;

    template <class TState>
    ToasterConfig& AllowOnState(TState stateId) {
        AllowedStates.push_back(static_cast<int>(stateId));
        return *this;
    }
};

/// A short message that leaves by itself.
class BaseToasterView : public BaseView {
public:
    void SetText(const std::string& message) { _messageText->SetText(message); }

private:
    Ref<Label> _messageText;

    BOOST_DESCRIBE_CLASS(BaseToasterView, (BaseView), (), (), (_messageText))
};

/// Tells players news while they do something else, one after the other.
///
/// News waits for a state in which it may come, and until nothing else is to be seen. It never comes in a
/// state that blocks popups before that has let them in. The player can switch it off for good. It has a
/// canvas of its own, which outlives scenes and lets touches through.
class ToasterService : public ConfiguredService<ToasterServiceConfig> {
public:
    explicit ToasterService(Preferences& preferences) : _preferences(preferences) {}

    /// Makes the canvas in which all toasters come. Before, nothing is shown.
    void InitToasterCanvas();

    using OnLoaded = std::function<void(BaseToasterView&)>;

    /// Shows news. `onToasterLoaded` may fill the view before the message is written into it; an empty
    /// message keeps the view's own text. `onToasterShown` hears once the toaster has come in, or why it
    /// can't. It stays for `outDelay` seconds; -1 stands for the usual time.
    void ShowToaster(std::string toasterAssetName, std::string message, OnLoaded onToasterLoaded = {},
                     Done onToasterShown = {}, ToasterConfig config = {}, int outDelay = -1);

    /// Whether the player wants news of any kind. What waits when they switch it off is forgotten, and so is
    /// what is asked for while they don't.
    bool EnableNotification() const;
    Event<> OnEnableNotification;
    void SetEnableNotification(bool isEnabled);

    void Block() { _isBlocked = true; }
    void UnBlock();
    /// Takes note of another application state.
    void OnStateChange(int stateId, bool isBlockingPopups);

    void Dispose() override;

protected:
    void Initialize() override;

private:
    struct ToasterItemModel {
        std::string asset, message;
        OnLoaded onLoaded;
        Done onShown;
        ToasterConfig config;
        int outDelay;
    };

    std::deque<ToasterItemModel>::iterator FindNext();
    void ProcessPendingToasters();
    void LoadNext();
    Result Display(SceneObject& object, const ToasterItemModel& toaster);
    void Next();

    Preferences& _preferences;
    Ref<SceneObject> _canvas;  ///< what lies in it
    std::deque<ToasterItemModel> _allPending;
    Ref<BaseToasterView> _shown;
    std::shared_ptr<Timer> _timer;
    int _stateId = -1;
    StageTurn _turn;  ///< of one toaster
    bool _isBlocked = false;
};

}  // namespace vantrel
