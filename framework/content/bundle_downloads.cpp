#include "framework/content/bundle_downloads.h"

#include <algorithm>

#include "framework/analytics/analytics_events.h"
#include "framework/content/save_file_async_operation.h"
#include "framework/core/debugger.h"
#include "framework/core/service_resolver.h"
#include "framework/flow/ab_testing_service.h"
#include "framework/flow/mono_service.h"
#include "framework/net/http_service.h"
#include "framework/net/network_utils.h"

namespace vantrel {

void BundleEvent::Track(ServiceResolver& services, const std::string& bundle) const {
    const auto* flags = services.Find<ABTestingService>();
    auto* analytics = services.Find<IAnalyticsService>();
    if (!analytics || !flags || !flags->FlagEnabled("download_bundle_bi_event", false)) return;
    const std::string cleanName = GetNameWithoutHash(bundle);
    Value::Map properties = {{"bundle_name", cleanName},
                             {"hash", bundle.substr(std::min(bundle.size(), cleanName.size() + 1))},
                             {"is_cached", isCached ? "True" : "False"}};
    if (category == EventCategory::failed) properties.emplace_back("failure_reason", failure);
    analytics->Emit(name, category, std::move(properties));
}

void BundleDownloads::Fetch(const std::string& bundle, Done onEnd) {
    std::vector<Done>& waiting = _waiting[bundle];
    waiting.push_back(std::move(onEnd));
    if (waiting.size() > 1) return;
    _queuedBundleRequests.push_back(bundle);
    _services.Resolve<MonoService>()->WaitForUpdateFrames(
        1, [self = shared_from_this()] { self->StartNextBundleRequest(); });
}

void BundleDownloads::FetchAll(const std::vector<std::string>& bundles, Done onEnd) {
    struct Rest {
        size_t count;
        Result result;
    };
    const auto rest = std::make_shared<Rest>(Rest{bundles.size(), {}});
    for (const std::string& bundle : bundles) {
        Fetch(bundle, [rest, onEnd](const Result& result) {
            rest->result.AddResult(result);
            if (--rest->count == 0) Report(onEnd, rest->result);
        });
    }
}

void BundleDownloads::Cancel() {
    _isCancelled = true;
    _queuedBundleRequests.clear();
    _waiting.clear();
    if (auto* http = _services.Find<HTTPService>()) {
        for (const auto& [bundle, download] : _pendingBundleRequests) http->DisposeRequest(download.request);
    }
}

void BundleDownloads::StartNextBundleRequest() {
    // That many may run beside the one that starts now.
    while (!_isCancelled && !_queuedBundleRequests.empty() &&
           static_cast<int>(_pendingBundleRequests.size()) <= _options.maxParallel) {
        const std::string bundle = _queuedBundleRequests.front();
        _queuedBundleRequests.pop_front();
        _pendingBundleRequests[bundle] = {};
        if (_store.IsHere(bundle)) {
            OnBundleLoadingComplete(bundle, {});
            continue;
        }
        if (NetworkUtils::SimulatesFailure(DebugAssetBundleFailRate)) {
            Debugger::LogError("[Service][ABS][BundleRequest] Failed loading bundle (simulated fail): " +
                               bundle);
            OnBundleLoadingComplete(bundle, Result::Failure("Bundle could not be loaded: " + bundle));
            continue;
        }
        Request(bundle);
    }
}

HTTPRequestConfig BundleDownloads::GetRequestConfig() const {
    HTTPRequestConfig config = _services.Resolve<HTTPService>()->GetBasicConfig();
    config.HttpDataFormat = HTTPDataFormats::Bytes;
    config.TimeoutMS = _options.timeoutMs;
    return config;
}

void BundleDownloads::Request(const std::string& bundle) {
    BundleEvent{EventName::download_bundle, EventCategory::intent}.Track(_services, bundle);
    _pendingBundleRequests[bundle].request = _services.Resolve<HTTPService>()->GetBytes(
        _options.storage + bundle,
        [self = shared_from_this(), bundle](const APIResponse<std::string>& reply) {
            self->OnHttpBytesCompleted(bundle, reply, reply.Data);
        },
        {.requestConfig = GetRequestConfig(),
         .queryData = {},
         .priority = RequestPriority::High,
         .progressCallback = {}});
}

void BundleDownloads::OnHttpBytesCompleted(const std::string& bundle, const Result& result,
                                           const std::string& body) {
    const EventCategory end = result.Success() ? EventCategory::completed : EventCategory::failed;
    BundleEvent{EventName::download_bundle, end, false, result.ToString()}.Track(_services, bundle);
    if (result.Failed()) return OnBundleLoadingComplete(bundle, result);
    if (!_store.HasRoomFor(body.size())) {
        Debugger::LogError("[Service][ABS] disk or cache full: bundle not saved", bundle);
        return OnBundleLoadingComplete(bundle, Result::Failure("Bundle could not be loaded: " + bundle));
    }
    SaveFileAsyncOperation::SaveAsync(
        body, _store.PlaceFor(bundle), _services,
        [self = shared_from_this(), bundle, size = body.size()](const Result& saved) {
            if (self->_isCancelled) return;
            if (saved.Success()) {
                self->_store.Trust(bundle);
            } else {
                Debugger::LogError("[Service][ABS][BundleRequest] OnHttpBytesCompleted Failed loading bundle",
                                   bundle + " data length: " + std::to_string(size));
                // It may have been damaged on its way, so it is fetched once more.
                if (!std::exchange(self->_pendingBundleRequests[bundle].wasDamaged, true))
                    return self->Request(bundle);
            }
            self->OnBundleLoadingComplete(bundle, saved);
        },
        &ContentStore::IsGood);
}

void BundleDownloads::OnBundleLoadingComplete(const std::string& bundle, const Result& result) {
    if (_isCancelled) return;
    if (result.Failed()) _store.Note("Loading bundle failed\n" + bundle);
    if (const auto download = _pendingBundleRequests.extract(bundle))
        Debugger::Log("Stopwatch: Download bundle " + bundle +
                      ": Time MS: " + std::to_string(download.mapped().since.ElapsedMilliseconds()));
    const auto waiting = _waiting.extract(bundle);
    if (!waiting.empty()) {
        for (const Done& onEnd : waiting.mapped()) Report(onEnd, result);
    }
    StartNextBundleRequest();
}

}  // namespace vantrel
