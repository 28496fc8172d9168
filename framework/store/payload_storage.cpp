#include "framework/store/payload_storage.h"

#include <algorithm>

#include "engine/records/json.h"
#include "engine/storage/preferences.h"

namespace vantrel {

namespace {

constexpr const char* PayloadsKey = "IAPPayloadStorage";

/// Side by side: the payload of the first key is the first value.
struct Payloads {
    std::vector<std::string> keys, values;

    size_t Find(const std::string& key) const {
        return static_cast<size_t>(std::ranges::find(keys, key) - keys.begin());
    }
};
BOOST_DESCRIBE_STRUCT(Payloads, (), (keys, values))

Payloads Read(const Preferences& preferences) {
    Payloads payloads;
    FromSaved(preferences.GetText(PayloadsKey, "{}"), payloads);
    payloads.values.resize(payloads.keys.size());
    return payloads;
}

void Write(Preferences& preferences, const Payloads& payloads) {
    preferences.SetText(PayloadsKey, ToJson(payloads));
    preferences.SaveNow();
}

}  // namespace

std::string PayloadStorage::GetPayload(const std::string& productId) const {
    const Payloads payloads = Read(_preferences);
    const size_t place = payloads.Find(productId);
    return place < payloads.keys.size() ? payloads.values[place] : "";
}

void PayloadStorage::SavePayload(const std::string& productId, const std::string& payload) {
    Payloads payloads = Read(_preferences);
    const size_t place = payloads.Find(productId);
    if (place == payloads.keys.size()) {
        payloads.keys.push_back(productId);
        payloads.values.emplace_back();
    }
    payloads.values[place] = payload;
    Write(_preferences, payloads);
}

void PayloadStorage::DeletePayload(const std::string& productId) {
    Payloads payloads = Read(_preferences);
    const auto place = static_cast<std::ptrdiff_t>(payloads.Find(productId));
    if (place == std::ssize(payloads.keys)) return;
    payloads.keys.erase(payloads.keys.begin() + place);
    payloads.values.erase(payloads.values.begin() + place);
    Write(_preferences, payloads);
}

}  // namespace vantrel
