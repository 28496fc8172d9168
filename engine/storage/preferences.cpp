#include "engine/storage/preferences.h"

#include <algorithm>

#include <nlohmann/json.hpp>

namespace vantrel {

Preferences::Preferences(std::filesystem::path file) : _file(std::move(file)) {
    const KeptFile::Found found = _file.Read([this](const std::string& text) { return Read(text); });
    _isChanged = found == KeptFile::Found::Previous;
    _wereLost = found == KeptFile::Found::OnlyUnreadable;
}

bool Preferences::Read(const std::string& text) {
    const auto json = nlohmann::json::parse(text, nullptr, /*allow_exceptions=*/false);
    if (!json.is_object() || json.empty()) return false;  // with nothing in it, there is no file
    for (const auto& [key, value] : json.items()) {
        if (value.is_string()) {
            _values[key] = value.get<std::string>();
        } else if (value.is_number_integer()) {
            _values[key] = value.get<int64_t>();
        } else if (value.is_number()) {
            _values[key] = value.get<double>();
        }
    }
    return true;
}

void Preferences::DeleteAll() {
    _isChanged = _isChanged || !_values.empty();
    _values.clear();
}

void Preferences::Save() { _isSaveAsked = true; }

bool Preferences::SaveNow() {
    _isSaveAsked = false;
    if (!_isChanged) return true;
    if (_values.empty()) return !(_isChanged = !_file.Delete());
    nlohmann::json json = nlohmann::json::object();
    for (const auto& [key, value] : _values) {
        std::visit([&, &name = key](const auto& v) { json[name] = v; }, value);
    }
    // Texts may come from other players: broken characters are replaced, not refused.
    const bool hasFailed = !_file.Write(json.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace));
    if (hasFailed && !_isFailing) _hasBegunToFail = true;
    _isFailing = _isChanged = hasFailed;
    return !hasFailed;
}

int Preferences::GetInt(std::string_view key, int otherwise) const {
    const auto found = _values.find(key);
    const auto* value = found == _values.end() ? nullptr : std::get_if<int64_t>(&found->second);
    constexpr int64_t most = 1'000'000'000;  // whoever counts on must not run over
    return value ? static_cast<int>(std::clamp(*value, -most, most)) : otherwise;
}

float Preferences::GetFloat(std::string_view key, float otherwise) const {
    const auto found = _values.find(key);
    const auto* value = found == _values.end() ? nullptr : std::get_if<double>(&found->second);
    return value ? static_cast<float>(*value) : otherwise;
}

std::string Preferences::GetText(std::string_view key, std::string otherwise) const {
    const auto found = _values.find(key);
    const auto* value = found == _values.end() ? nullptr : std::get_if<std::string>(&found->second);
    return value ? *value : std::move(otherwise);
}

void Preferences::Set(std::string_view key, Value value) {
    const auto found = _values.find(key);
    if (found == _values.end()) {
        _values.emplace(key, std::move(value));
    } else if (found->second != value) {
        found->second = std::move(value);
    } else {
        return;
    }
    _isChanged = true;
}

void Preferences::Delete(std::string_view key) {
    const auto found = _values.find(key);
    if (found == _values.end()) return;
    _values.erase(found);
    _isChanged = true;
}

}  // namespace vantrel
