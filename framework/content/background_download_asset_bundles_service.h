#pragma once

#include <deque>
#include <string>
#include <vector>

#include "framework/core/base_service.h"
#include "framework/core/result.h"

namespace vantrel {

enum class DataType { Asset = 0, Bundle = 1 };

struct BackgroundBundle {
    std::string Name;  ///< of a bundle, without its hash, or of an asset
    vantrel::DataType DataType = vantrel::DataType::Bundle;
};
BOOST_DESCRIBE_STRUCT(BackgroundBundle, (), (Name, DataType))

struct BackgroundDownloadBundles : BaseCommonServiceConfig {
    int MaxParallelDownloads = 2;
    std::vector<BackgroundBundle> Bundles;
};
BOOST_DESCRIBE_STRUCT(BackgroundDownloadBundles, (BaseCommonServiceConfig), (MaxParallelDownloads, Bundles))

/// Fetches content while the player plays, before anybody needs it: what is listed, and all bundles on
/// demand, so that no start waits for them.
class BackgroundDownloadAssetBundlesService : public ConfiguredService<BackgroundDownloadBundles> {
public:
    /// Puts the list into the queue, once. The content must be ready by then.
    void StartBackgroundDownload();
    void AddBackgroundDownload(const std::string& bundleName, DataType dataType);

private:
    void StartNext();

    std::deque<BackgroundBundle> _queuedBackgroundDownloads;
    int _pendingBackgroundDownloads = 0;
    bool _bundlesLoaded = false;
};

}  // namespace vantrel
