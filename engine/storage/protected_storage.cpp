#include "engine/storage/protected_storage.h"

#include <utility>

#include <nlohmann/json.hpp>

namespace vantrel {

ProtectedStorage::ProtectedStorage(std::filesystem::path file) : _file(std::move(file)) {
    _file.Read([this](const std::string& text) {
        const auto json = nlohmann::json::parse(text, nullptr, /*allow_exceptions=*/false);
        if (!json.is_object()) return false;
        for (const auto& [key, secret] : json.items()) {
            if (secret.is_string()) _secrets[key] = secret.get<std::string>();
        }
        return true;
    });
}

std::string ProtectedStorage::Read(std::string_view key) const {
    const auto found = _secrets.find(key);
    return found == _secrets.end() ? std::string() : found->second;
}

bool ProtectedStorage::Keep(const std::string& key, std::string secret) {
    _secrets[key] = std::move(secret);
    return Write();
}

void ProtectedStorage::Forget(std::string_view key) {
    const auto found = _secrets.find(key);
    if (found == _secrets.end()) return;
    _secrets.erase(found);
    _isForgotten = false;
    Write();
}

bool ProtectedStorage::Write() {
    const nlohmann::json json(_secrets);
    _isWritten = _file.Write(json.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace));
    if (_isWritten && !std::exchange(_isForgotten, true)) _file.ForgetPrevious();
    return _isWritten;
}

}  // namespace vantrel
