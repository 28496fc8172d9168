#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "framework/content/content_store.h"
#include "framework/net/http_service.h"

namespace vantrel {

class BundleDownloads;

/// Brings newer content from the server, so that new levels reach players without a new game.
///
/// It counts once all of it is on the device but the deferred bundles: nobody ever plays with half of it.
/// Only bundles that need nothing of the others are handed over at once.
class ContentUpdater : public std::enable_shared_from_this<ContentUpdater> {
public:
    struct Addresses {
        std::string version;  ///< of the file that names the newest manifest
        std::string storage;  ///< of the folder with manifests and bundles
    };
    ContentUpdater(HTTPService& http, ContentStore& store, std::shared_ptr<BundleDownloads> bundles,
                   Addresses addresses)
        : _httpService(http), _store(store), _bundles(std::move(bundles)), _addresses(std::move(addresses)) {}

    /// Called back once: with newer content than the current one when it is here, with none when there is
    /// none to be had.
    using OnEnd = std::function<void(std::optional<Content>)>;
    using OnIndependent = std::function<void(const std::string& bundle)>;
    void Update(OnEnd onEnd);
    /// Asks for the newer ones of these bundles, named without their hashes, as soon as they are here.
    void TellOf(std::vector<std::string> independent, OnIndependent onIndependent) {
        _independent = std::move(independent);
        _onIndependent = std::move(onIndependent);
    }
    /// Ends the update. Nobody is called any more.
    void Cancel() { _onEnd = {}; }

private:
    using Step = void (ContentUpdater::*)(const std::string& body);

    void Fetch(const std::string& address, Step next, HTTPRequestConfig config);
    void GotVersion(const std::string& body);
    void GotManifest(const std::string& body);
    void FetchIndependent();
    void Keep();
    void End(std::optional<Content> newer = {});

    HTTPService& _httpService;
    ContentStore& _store;
    const std::shared_ptr<BundleDownloads> _bundles;
    const Addresses _addresses;
    Content _newer;
    OnEnd _onEnd;
    std::vector<std::string> _independent;
    OnIndependent _onIndependent;
};

}  // namespace vantrel
