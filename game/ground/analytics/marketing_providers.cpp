/*
 * Translates the game's events for two outside services. Both treat a purchase apart: `PriceIn`
 * takes revenue and currency from the parameters, and what else they hold is dropped. Other events
 * keep their name and parameters. They differ in the names they use, in the type of the revenue,
 * and in that Firebase has to be ready first.
 */
#include "game/ground/analytics/marketing_providers.h"

#include <algorithm>
#include <charconv>

namespace vantrel {

namespace {

constexpr char Purchase[] = "purchase";

/// What was paid, and in which currency; none when the store has told no price.
struct Price {
    std::string revenue, currency;
};
std::optional<Price> PriceIn(const IMarketingAnalyticsProvider::Parameters& parameters) {
    const auto revenue = parameters.find("revenue"), iso = parameters.find("iso");
    // The revenue decides whether there is a price; a missing currency only leaves an empty text.
    if (revenue == parameters.end()) return std::nullopt;
    Price price{revenue->second, iso == parameters.end() ? "" : iso->second};
    // "usd" becomes "USD". The letter is taken as unsigned because `std::toupper` is undefined for
    // negative values.
    std::ranges::transform(price.currency, price.currency.begin(),
                           [](unsigned char letter) { return static_cast<char>(std::toupper(letter)); });
    return price;
}

/// 0 for what is no number.
double NumberOf(const std::string& text) {
    double number = 0;
    const char* end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, number);
    // The whole text must be a number: "4.99" gives 4.99, while "4.99 USD" stops at the space and
    // "4,99" at the comma, and both give 0. An empty text is an error and gives 0 too.
    return error == std::errc() && stop == end ? number : 0;
}

// Turns each text into a `Value`, the type that the SDK takes.
Value::Map TextsOf(const IMarketingAnalyticsProvider::Parameters& parameters) {
    return {parameters.begin(), parameters.end()};
}

}  // namespace

void AppsFlyerAnalyticsProvider::SendEvent(const std::string& eventName, const Parameters& parameters) {
    if (eventName != Purchase) return _sdk->SendEvent(eventName, TextsOf(parameters));
    const auto price = PriceIn(parameters);
    _sdk->SendEvent(
        "af_purchase",
        price ? Value::Map{{"af_revenue", price->revenue}, {"af_currency", price->currency}} : Value::Map());
}

void FirebaseAnalyticsProvider::SendEvent(const std::string& eventName, const Parameters& parameters) {
    // Asked anew for each event, so reports begin as soon as the SDK is ready. Nothing is queued
    // until then.
    if (!_sdk->IsReady()) return;
    if (eventName != Purchase) return _sdk->SendEvent(eventName, TextsOf(parameters));
    const auto price = PriceIn(parameters);
    _sdk->SendEvent(Purchase,
                    price ? Value::Map{{"value", NumberOf(price->revenue)}, {"currency", price->currency}}
                          : Value::Map());
}

void FirebaseAnalyticsProvider::SendAdImpression(const Value::Map& parameters) {
    if (_sdk->IsReady()) _sdk->SendEvent("ad_impression", parameters);
}

}  // namespace vantrel
