#include "framework/content/background_download_asset_bundles_service.h"

#include "framework/content/asset_bundles_service.h"
#include "framework/core/debugger.h"

namespace vantrel {

void BackgroundDownloadAssetBundlesService::StartBackgroundDownload() {
    if (!IsInitialized() || std::exchange(_bundlesLoaded, true)) return;
    const auto& bundles = Config().Bundles;
    _queuedBackgroundDownloads.insert(_queuedBackgroundDownloads.end(), bundles.begin(), bundles.end());
    // Newer content may have more bundles for later than this game's own. Those that are here by then are not
    // fetched again.
    for (std::string& name : GetService<AssetBundlesService>()->BundlesToCome())
        _queuedBackgroundDownloads.push_back({std::move(name), DataType::Bundle});
    StartNext();
}

void BackgroundDownloadAssetBundlesService::AddBackgroundDownload(const std::string& bundleName,
                                                                  DataType dataType) {
    if (!IsInitialized()) return;
    _queuedBackgroundDownloads.push_back({bundleName, dataType});
    // If others are waiting or running, it starts when one of those has ended.
    if (_queuedBackgroundDownloads.size() == 1 && _pendingBackgroundDownloads == 0) StartNext();
}

void BackgroundDownloadAssetBundlesService::StartNext() {
    while (!IsDisposed() && !_queuedBackgroundDownloads.empty() &&
           _pendingBackgroundDownloads < Config().MaxParallelDownloads) {
        const BackgroundBundle next = _queuedBackgroundDownloads.front();
        _queuedBackgroundDownloads.pop_front();
        ++_pendingBackgroundDownloads;
        const auto ended = [this, name = next.Name](const Result& result) {
            if (result.Failed()) Debugger::Log("Failed to download " + name, result.ToString());
            --_pendingBackgroundDownloads;
            StartNext();
        };
        auto* content = GetService<AssetBundlesService>();
        next.DataType == DataType::Bundle ? content->DownloadBundle(next.Name, ended)
                                          : content->DownloadAssetBundle(next.Name, "", ended);
    }
}

}  // namespace vantrel
