#include "framework/content/content_updater.h"

#include "engine/records/json.h"
#include "framework/content/bundle_downloads.h"
#include "framework/core/debugger.h"

namespace vantrel {

void ContentUpdater::Update(OnEnd onEnd) {
    _onEnd = std::move(onEnd);
    HTTPRequestConfig config = _httpService.GetBasicConfig();
    config.HttpDataFormat = HTTPDataFormats::RawData;
    config.RetryCount = 0;      // the game waits for this answer
    config.PrintError = false;  // many a game has nothing newer
    Fetch(_addresses.version, &ContentUpdater::GotVersion, std::move(config));
}

void ContentUpdater::Fetch(const std::string& address, Step next, HTTPRequestConfig config) {
    const auto ended = [self = shared_from_this(), next, address](const APIResponse<std::string>& reply) {
        if (!self->_onEnd) return;
        if (reply.Success()) return (*self.*next)(reply.Data);
        self->_store.Note(address.substr(address.rfind('/') + 1) +
                          " has not come: " + reply.Messages().front());
        self->End();
    };
    _httpService.GetBytes(address, ended,
                          {.requestConfig = std::move(config),
                           .queryData = {},
                           .priority = RequestPriority::High,
                           .progressCallback = {}});
}

void ContentUpdater::GotVersion(const std::string& body) {
    std::string fault = "unsafe ManifestHash";
    if (!FromJson(body, _newer.version, &fault) || !IsSafeName(_newer.version.ManifestHash)) {
        Debugger::LogError("[Service][ABS] the newest version can't be read", fault);
        return End();
    }
    _store.Note("_manifestVersion decoded, BuildId " + std::to_string(_newer.version.BuildId));
    if (!_store.IsWanted(_newer.version)) {
        _store.DeleteOutdated(_store.Current());
        return End();
    }
    Fetch(_addresses.storage + _store.GetBundleManifestHashedFileName(_newer.version),
          &ContentUpdater::GotManifest, _bundles->GetRequestConfig());
}

void ContentUpdater::GotManifest(const std::string& body) {
    ResultOf<BundleManifest> manifest = BundleManifest::DeSerializeBundleManifest(body);
    if (manifest.Failed() || manifest.Data.Model().hash() != _newer.version.ManifestHash) {
        Debugger::LogError("[Service][ABS] the newer manifest can't be used", manifest.ToString());
        return End();
    }
    _newer.manifest = std::move(manifest.Data);
    _store.DeleteOutdated(_newer);
    FetchIndependent();
    std::vector<std::string> missing;
    for (const auto& [name, bundle] : _newer.manifest.Model().bundlesmap()) {
        if (!_newer.manifest.IsDeferred(name) && !_store.IsHere(name)) missing.push_back(name);
    }
    if (missing.empty()) return Keep();
    _bundles->FetchAll(missing, [self = shared_from_this()](const Result& result) {
        result.Success() ? self->Keep() : self->End();
    });
}

/// Fetches these bundles before all others, which may take long.
void ContentUpdater::FetchIndependent() {
    for (const std::string& name : _independent) {
        const std::string bundle = _newer.manifest.GetBundleName(name);
        if (bundle.empty() || _store.Current().manifest.GetBundleName(name) == bundle) continue;
        _bundles->Fetch(bundle, [self = shared_from_this(), bundle](const Result& result) {
            if (result.Success() && self->_onEnd) self->_onIndependent(bundle);
        });
    }
}

void ContentUpdater::Keep() {
    if (!_onEnd || !_store.CacheBundleManifest(_newer)) return End();
    _store.Note("build " + std::to_string(_newer.version.BuildId) +
                " counts from the next start at the latest");
    End(std::move(_newer));
}

void ContentUpdater::End(std::optional<Content> newer) {
    if (const OnEnd onEnd = std::exchange(_onEnd, {})) onEnd(std::move(newer));
}

}  // namespace vantrel
