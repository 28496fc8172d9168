#pragma once

#include "framework/core/config.h"
#include "framework/core/feature_resolver.h"
#include "framework/flow/operations_queue.h"
#include "game/shell/start/pre_loader_view.h"

namespace vantrel {

struct PreLoaderFeatureConfig : BaseFeatureConfig {
    std::string _defaultAssetName = "PreLoader";  ///< the view file
    std::string _preLoaderEventsAssetName;        ///< where its looks for events stand; empty for none
    std::vector<std::string> _quotes;             ///< keys of texts
    std::string _noInternetMessage = "Please check your internet connection\nand try again";
};
BOOST_DESCRIBE_STRUCT(PreLoaderFeatureConfig, (BaseFeatureConfig),
                      (_defaultAssetName, _preLoaderEventsAssetName, _quotes, _noInternetMessage))

struct PreLoaderEventData {
    bool Enabled = false;
    std::string Name;
    std::string PreLoaderView;  ///< the view file
};
BOOST_DESCRIBE_STRUCT(PreLoaderEventData, (), (Enabled, Name, PreLoaderView))

/// Other looks of the pre-loader. The first one that is enabled counts.
struct PreLoaderEventsConfig {
    std::vector<PreLoaderEventData> _preloaderEventsDatas;
};
BOOST_DESCRIBE_STRUCT(PreLoaderEventsConfig, (), (_preloaderEventsDatas))

/// Covers the screen from the start until the first screen that can be played is open. Whoever has something
/// to get ready lets the bar follow their queue; how full it is decides nothing.
class PreLoaderFeature : public BaseFeature {
public:
    static constexpr int LoginStateProgressWeight = 50, LobbyStateProgressWeight = 50;
    static constexpr int LobbyStateFirstTimeProgressWeight = 25, GameplayFirstTimeProgressWeight = 25;

    /// Raised when a developer signs in: a build that is not for players waits for that.
    Event<> OnLoginClick;

    /// Lets the bar follow a queue. Nothing happens once the pre-loader has gone.
    void TrackOperationQueueProgress(const OperationsQueue::Ptr& queue, int weight);
    void ShowNoInternetMessage();
    /// Lets the pre-loader go, since the player can begin. Calls back when nothing covers the screen any
    /// more, at once if that is so already.
    void Leave(std::function<void()> onGone = {});

    void Dispose() override;

protected:
    void Initialize() override;

private:
    void ShowQuote();
    void DressForEvent();
    void ChangeTo(PreLoaderView& skin);
    void ShowServer();
    void ShowDebugPanel();
    void ShowDebugSwitches();

    Ref<PreLoaderView> _preLoaderView;
    const PreLoaderFeatureConfig* _config = nullptr;
    bool _hasFailed = false;
};

}  // namespace vantrel
