#include "engine/storage/preferences.h"

#include <nlohmann/json.hpp>

#include "engine/base/log.h"
#include "engine/storage/files.h"

namespace vantrel {

namespace {

std::filesystem::path PreviousOf(std::filesystem::path file) { return file += ".previous"; }

}  // namespace

Preferences::Preferences(std::filesystem::path file) : _file(std::move(file)) {
    if (_file.empty() || Load(_file)) return;
    if (Load(PreviousOf(_file))) {
        LogWarning("the preferences were unreadable; the ones before them serve instead");
        _isChanged = true;
    }
}

bool Preferences::Load(const std::filesystem::path& file) {
    const auto text = ReadFile(file);
    if (!text) return false;
    const auto json = nlohmann::json::parse(*text, nullptr, /*allow_exceptions=*/false);
    if (!json.is_object()) {
        LogError(file.filename().string() + " is no preference file");
        return false;
    }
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

bool Preferences::Save() {
    if (_file.empty() || !_isChanged) return true;
    nlohmann::json json = nlohmann::json::object();
    for (const auto& [key, value] : _values) {
        std::visit([&, &name = key](const auto& v) { json[name] = v; }, value);
    }
    std::error_code error;  // there is no file before the first save
    const std::filesystem::path previous = PreviousOf(_file);
    std::filesystem::remove(previous, error);
    std::filesystem::create_hard_link(_file, previous, error);
    // Texts may come from other players: broken characters are replaced, not refused.
    if (!WriteFile(_file, json.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace))) return false;
    _isChanged = false;
    return true;
}

int Preferences::GetInt(std::string_view key, int otherwise) const {
    const auto found = _values.find(key);
    const auto* value = found == _values.end() ? nullptr : std::get_if<int64_t>(&found->second);
    return value ? static_cast<int>(*value) : otherwise;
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
    _isChanged = true;
    const auto found = _values.find(key);
    if (found != _values.end()) {
        found->second = std::move(value);
    } else {
        _values.emplace(key, std::move(value));
    }
}

void Preferences::Delete(std::string_view key) {
    const auto found = _values.find(key);
    if (found == _values.end()) return;
    _values.erase(found);
    _isChanged = true;
}

}  // namespace vantrel
