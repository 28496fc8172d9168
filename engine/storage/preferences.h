#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <variant>

namespace vantrel {

/// Small values that outlive the game: settings, marks, the saved record. Numbers and texts share one set of
/// keys.
///
/// They are kept in memory until `Save`. The last good file stays beside the new one, so that a file that a
/// crash or a curious player has spoilt costs one save, not everything.
class Preferences {
public:
    /// Without a file they last as long as this object.
    explicit Preferences(std::filesystem::path file = {});

    bool Has(std::string_view key) const { return _values.find(key) != _values.end(); }
    int GetInt(std::string_view key, int otherwise = 0) const;
    float GetFloat(std::string_view key, float otherwise = 0) const;
    std::string GetText(std::string_view key, std::string otherwise = {}) const;
    void SetInt(std::string_view key, int value) { Set(key, int64_t{value}); }
    void SetFloat(std::string_view key, float value) { Set(key, double{value}); }
    void SetText(std::string_view key, std::string value) { Set(key, std::move(value)); }
    void Delete(std::string_view key);

    /// False when it could not be written; the values stay and go out with the next save.
    bool Save();

private:
    using Value = std::variant<int64_t, double, std::string>;

    void Set(std::string_view key, Value value);
    bool Load(const std::filesystem::path& file);

    const std::filesystem::path _file;
    std::map<std::string, Value, std::less<>> _values;
    bool _isChanged = false;
};

}  // namespace vantrel
