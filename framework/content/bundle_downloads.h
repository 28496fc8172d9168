#pragma once

#include <deque>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "framework/content/content_store.h"
#include "framework/core/result.h"
#include "framework/flow/time_utils.h"

namespace vantrel {

class ServiceResolver;
struct HTTPRequestConfig;
enum class EventCategory;
enum class EventName;

/// Tells what becomes of a bundle, for who asks why content comes late: only while its flag is on.
struct BundleEvent {
    EventName name;
    EventCategory category;
    bool isCached = false;
    std::string failure;

    void Track(ServiceResolver& services, const std::string& bundle) const;
};

/// Brings bundles from the server, a few at a time. Each is checked and written on another thread, and only
/// then it is here.
class BundleDownloads : public std::enable_shared_from_this<BundleDownloads> {
public:
    struct Options {
        std::string storage;  ///< address of the folder with the bundles
        int maxParallel = 3, timeoutMs = 120'000;
    };
    BundleDownloads(ServiceResolver& services, ContentStore& store, Options options)
        : _services(services), _store(store), _options(std::move(options)) {}

    /// Brings a bundle. Whoever asks for one that is on its way waits for the same. Never calls back within
    /// the call.
    void Fetch(const std::string& bundle, Done onEnd);
    /// Brings several bundles; the first failure is told once all have ended.
    void FetchAll(const std::vector<std::string>& bundles, Done onEnd);
    /// How a large file is asked for: it may take its time as long as something of it arrives.
    HTTPRequestConfig GetRequestConfig() const;
    /// Ends all downloads. Nobody is called any more.
    void Cancel();

    /// The share of bundles that fail, for developers.
    float DebugAssetBundleFailRate = 0;

private:
    void StartNextBundleRequest();
    void Request(const std::string& bundle);
    void OnHttpBytesCompleted(const std::string& bundle, const Result& result, const std::string& body);
    void OnBundleLoadingComplete(const std::string& bundle, const Result& result);

    ServiceResolver& _services;
    ContentStore& _store;
    const Options _options;
    std::deque<std::string> _queuedBundleRequests;
    struct Download {
        int request = -1;
        Stopwatch since;
        bool wasDamaged = false;
    };
    std::map<std::string, Download> _pendingBundleRequests;  ///< on their way
    std::map<std::string, std::vector<Done>> _waiting;
    bool _isCancelled = false;
};

}  // namespace vantrel
