#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/base/listener.h"
#include "engine/base/ref.h"
#include "framework/core/config_resolver.h"
#include "framework/core/running_services.h"
#include "framework/core/service_resolver.h"

namespace vantrel {

class AssetBundlesService;
class Runtime;

/// The root of everything above the engine: it makes the services in their order, starts them, and hands over
/// to the game.
///
/// There is one at a time. A restart ends it as a quit does; then whoever owns it makes the next one.
class Client : public Tracked, public Listener {
public:
    struct Options {
        std::optional<Environment> environment;  ///< in place of the build's, for this run
        std::string contentStorage;              ///< address of newer content, in place of the configured one
        bool takesOlderContent = false;          ///< for who wants to see what was published, whenever it was
        std::string probeAddress;         ///< says whether there is a network, in place of the configured one
        std::function<void()> onRestart;  ///< outside of all callbacks; the client has quit by then
    };

    Client(Runtime& runtime, Options options);
    ~Client() override;

    /// Starts the framework, then the game.
    void Start();

    /// Raised when the game ends: the moment to write what must last.
    Event<> OnClientQuit;
    void QuitApplication();
    void RestartApp(const std::string& reason);
    static void RestartApplication(const std::string& reason) {
        if (_baseInstance) _baseInstance->RestartApp(reason);
    }

    ServiceResolver& Services() { return _services; }

protected:
    virtual void InitializeGame() = 0;
    /// Called when the core stands and the other services do not yet.
    virtual void InitializeAnalyticsProvider() {}

    Runtime& _runtime;

private:
    void InitializeCoreServices();
    void InitializeServices();
    void InitializeDebugServices();
    void StartServices();

    inline static Client* _baseInstance = nullptr;

    Options _options;
    const std::string _appSeed;
    const std::shared_ptr<AssetBundlesService> _content;  ///< before the configurations, which lie in it
    ConfigResolver _configs;
    ServiceResolver _services;
    std::optional<RunningServices> _running;
    bool _isQuitting = false, _isRestarting = false;
};

}  // namespace vantrel
