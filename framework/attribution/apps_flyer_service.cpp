/*
 * Connects the attribution SDK with the game. Initialize listens to the SDK's events and then
 * starts it. The answers about the installation and about the opening link are kept in an `Answer`
 * each, which serves those who ask before or after the news arrives. Deep link data gathers in a
 * list whose growth is announced, and generated invite links are passed on by events.
 */
#include "framework/attribution/apps_flyer_service.h"

#include "engine/records/json.h"
#include "framework/core/debugger.h"
#include "framework/core/enum_names.h"

namespace vantrel {

namespace {

void LogAnswer(const std::string& success, const std::string& failure, const ResultOf<Value::Map>& data) {
    if (data.Success()) {
        Debugger::Log("[Service][AppsFlyer] " + success, ToJson(Value(data.Data)));
    } else {
        Debugger::LogError("[Service][AppsFlyer] " + failure, data.ToString());
    }
}

}  // namespace

void AppsFlyerService::Initialize() {
    Listen(_sdk->OnConversionData, [this](const ResultOf<Value::Map>& data) {
        LogAnswer("OnConversionDataSuccess", "OnConversionDataFail", data);
        _conversionData.Take(data);
    });
    Listen(_sdk->OnAppOpenAttribution, [this](const ResultOf<Value::Map>& data) {
        LogAnswer("OnAppOpenAttribution", "OnAppOpenAttributionFailure", data);
        _attributionData.Take(data);
    });
    Listen(_sdk->OnDeepLinkReceivedEvent, [this](const DeepLinkEventArgs& args) { AddDeepLink(args); });
    Listen(_sdk->OnInviteLinkGenerated, [this](const ResultOf<std::string>& link) {
        if (link.Success()) return OnLinkGenerated.Raise(link.Data);
        Debugger::LogError("[Service][AppsFlyer] OnInviteLinkGeneratedFailure", link.ToString());
        OnLinkGeneratedFailure.Raise(link.Messages().empty() ? std::string() : link.Messages().front());
    });
    // Comes last, so that the listeners are in place before the SDK can raise anything for this
    // start.
    _sdk->Start(Config());
}

void AppsFlyerService::GenerateInviteLink(const std::map<std::string, std::string>& parameters) {
    if (IsInitialized()) _sdk->GenerateInviteLink(parameters);
}

void AppsFlyerService::AddDeepLink(const DeepLinkEventArgs& args) {
    const std::string detail =
        "status " + std::string(EnumName(args.status)) + ", " + std::string(EnumName(args.error));
    if (args.status == DeepLinkStatus::ERROR) {
        Debugger::LogError("[Service][AppsFlyer] OnDeepLink, ERROR", detail);
    } else if (args.status == DeepLinkStatus::NOT_FOUND) {
        Debugger::Log("[Service][AppsFlyer] OnDeepLink, NOT_FOUND", detail);
    } else if (args.deepLink.IsNone()) {
        Debugger::LogError("[Service][AppsFlyer] OnDeepLink, deepLink == null", detail);
    } else {
        _deepLinkEventsArgsList.push_back(args.deepLink);
        OnDeepLinkListUpdated.Raise();
    }
}

// A failed result counts as known too, since Take stores whatever comes. With a known answer the
// callback runs before Ask returns and is not kept for later news.
void AppsFlyerService::Answer::Ask(Callback onAnswer) {
    if (data) return onAnswer(*data);
    callback = std::move(onAnswer);
}

void AppsFlyerService::Answer::Take(const ResultOf<Value::Map>& news) {
    data = news;
    // Runs a copy, because the callback may lead to Dispose, which replaces this Answer and would
    // destroy the function while it is still running.
    if (const Callback known = callback) known(news);
}

void AppsFlyerService::Dispose() {
    // Lets go of the callbacks with whatever they capture, and of the answers, so that a later Ask
    // waits for new ones.
    _conversionData = _attributionData = {};
    ConfiguredService::Dispose();
}

}  // namespace vantrel
