#include "game/player/login/facebook_login_provider.h"

#include "engine/storage/preferences.h"
#include "framework/core/debugger.h"
#include "framework/flow/time_utils.h"
#include "framework/social/facebook_service.h"

namespace vantrel {

static constexpr char StartWatch[] = "Facebook Initialized", LoginWatch[] = "Facebook API Login";

void FacebookLoginProvider::Login(Done onComplete) {
    StopwatchUtils::Start(StartWatch);
    if (_facebook.Initialized()) return Initialized(true, onComplete);
    _initialized = _facebook.OnFacebookSDKInitialized.Add([this, onComplete](bool hasWorked) {
        const Subscription once = std::move(_initialized);
        Initialized(hasWorked, onComplete);
    });
    _facebook.InitializeFacebookSDK();
}

void FacebookLoginProvider::Initialized(bool hasWorked, const Done& onComplete) {
    StopwatchUtils::StopAndPrint(StartWatch);
    if (!hasWorked) return Report(onComplete, Result::Failure("Facebook failed to initialize!"));
    if (_facebook.IsLoggedIn()) {
        Debugger::Log("Current user ID: " + _facebook.fbuid());
        return Report(onComplete);
    }
    StopwatchUtils::Start(LoginWatch);
    _facebook.Login([this, onComplete](const Result& result) {
        StopwatchUtils::StopAndPrint(LoginWatch);
        if (result.Canceled()) {
            Result refusal;
            refusal.SetCanceled("Sign in with Facebook was canceled by user");
            return Report(onComplete, refusal);
        }
        if (result.Failed()) {
            const std::string error = result.Messages().empty() ? "" : result.Messages().front();
            return Report(onComplete, Result::Failure("Sign in with Facebook failed FB error: " + error));
        }
        _preferences.SetText(FacebookUserId, _facebook.fbuid());
        Report(onComplete);
    });
}

}  // namespace vantrel
