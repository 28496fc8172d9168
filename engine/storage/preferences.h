#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <variant>

#include "engine/storage/kept_file.h"

namespace vantrel {

/// The save file: small values that outlive the game, such as settings, marks and the player's record.
/// Numbers and texts share one set of keys.
///
/// They are kept in memory until somebody saves. Writing takes some milliseconds, and one frame may ask for
/// it many times: `Save` writes once, before the next frame and before any request to a server. A file that
/// was spoilt costs one save, not everything.
class Preferences {
public:
    /// Without a file they last as long as this object.
    explicit Preferences(std::filesystem::path file = {});
    ~Preferences() { WriteIfAsked(); }
    Preferences(const Preferences&) = delete;

    bool Has(std::string_view key) const { return _values.find(key) != _values.end(); }
    int GetInt(std::string_view key, int otherwise = 0) const;
    float GetFloat(std::string_view key, float otherwise = 0) const;
    std::string GetText(std::string_view key, std::string otherwise = {}) const;
    void SetInt(std::string_view key, int value) { Set(key, int64_t{value}); }
    void SetFloat(std::string_view key, float value) { Set(key, double{value}); }
    void SetText(std::string_view key, std::string value) { Set(key, std::move(value)); }
    void Delete(std::string_view key);
    void DeleteAll();

    /// Whether everything was lost: there was a file at the start, but neither it nor the one before could be
    /// read. True only once.
    bool TakeLoss() { return std::exchange(_wereLost, false); }
    /// Whether saving has begun to fail. True only once each time.
    bool TakeFailure() { return std::exchange(_hasBegunToFail, false); }
    void Save();
    /// Writes at once, for what may only go on once it is on the disk. False when that fails; the values stay
    /// and go out with the next save.
    bool SaveNow();
    /// Writes what `Save` was asked for. Once a frame.
    void WriteIfAsked() {
        if (_isSaveAsked) SaveNow();
    }

private:
    using Value = std::variant<int64_t, double, std::string>;

    void Set(std::string_view key, Value value);
    bool Read(const std::string& text);

    KeptFile _file;
    std::map<std::string, Value, std::less<>> _values;
    bool _isChanged = false, _wereLost = false;
    bool _isFailing = false, _hasBegunToFail = false;
    bool _isSaveAsked = false;
};

}  // namespace vantrel
