#pragma once

#include <string>
#include <string_view>
#include <vector>

#include <nlohmann/json.hpp>

#include "engine/records/type_info.h"

namespace vantrel {

class Value;

/// Fills any described value from the events of a parser, whatever the format. `Next` finds the place for the
/// value that comes; what nobody asked for is skipped.
class RecordReader : public nlohmann::json_sax<nlohmann::json> {
public:
    static constexpr size_t MaxDepth = 64;
    /// What all elements of a text may take together: a few bytes can ask for a large record, again and
    /// again.
    static constexpr size_t MaxElementBytes = 64u << 20;

    /// Without `links` a link stays as it is. With them a view is read, where a number may be anything.
    RecordReader(const TypeInfo& type, void* value, LinkSource* links = nullptr)
        : _root{&type, value}, _links(links) {}

    const std::string& Error() const { return _error; }

    /// Clamps what is beyond a field's limits, which is an error otherwise.
    void ClampValues() { _clampsValues = true; }
    /// Lists the names of fields that records do not know, from now on.
    void NoteUnknownKeys(std::vector<std::string>& keys) { _unknownKeys = &keys; }
    /// Reads a value as if it came as a text.
    bool Replay(const Value& value);

    bool null() override;
    bool boolean(bool value) override;
    bool number_integer(number_integer_t value) override;
    bool number_unsigned(number_unsigned_t value) override;
    bool number_float(number_float_t value, const string_t&) override;
    bool string(string_t& value) override;
    bool binary(binary_t& value) override;
    bool start_object(size_t) override;
    bool key(string_t& name) override;
    bool end_object() override;
    bool start_array(size_t) override;
    bool end_array() override;
    bool parse_error(size_t position, const std::string&,
                     const nlohmann::detail::exception& failure) override;

private:
    struct Place {
        const TypeInfo* type = nullptr;  ///< none for a value that is skipped
        void* value = nullptr;
        const FieldInfo* field = nullptr;  ///< whose notes count for it
        bool isAnyNumber = false;          ///< as a note says of it, or of what it lies in
    };
    struct Limits {
        int64_t least = INT64_MIN, most = INT64_MAX;
    };
    struct Level {
        Place container;
        Place next;        ///< for the value of the key that has just come
        size_t count = 0;  ///< elements so far
        bool isList = false;
    };

    /// The place for the value that comes. No type for a value that is skipped, or when the text has asked
    /// for too much, which is an error then.
    Place Next();
    static Place FieldIn(const Place& container, const FieldInfo& field, void* record);
    Place InList(const Place& container, size_t index);
    Place InRecord(const Place& container, const std::string& name);
    bool Claim(size_t bytes);
    bool IsSound() const { return _error.empty(); }
    static Limits RangeOf(const NumberInfo& type);
    /// What a number may be, how many entries a list may have, and how many bytes a text.
    Limits LimitsOf(const Place& place) const;
    /// Whether to clamp what is beyond a field's limits, which the log says once.
    bool MayClamp();
    template <class Number>
    bool Store(const Place& place, Number value);
    bool StoreText(const Place& place, std::string_view text);
    /// Tells of a field that the text has left out, though it can't hold what it begins with.
    bool CheckLeftOut(const RecordInfo& type, void* record);
    /// Makes room for a list or a map. False where something else belongs.
    static bool Begin(const Place& place, bool isList);
    bool Open(TypeKind kind);
    bool Close();
    /// Ends the reading.
    bool GiveUp(std::string what);
    /// Gives up, or goes on without the entry in which this was, when that is read by itself.
    bool Fail(std::string what);
    bool WrongKind(const Place& place, std::string_view given);

    Place _root;
    LinkSource* _links;
    std::vector<Level> _levels;
    size_t _elementBytes = 0;
    std::string _path;
    std::string _error;
    std::vector<std::string>* _unknownKeys = nullptr;
    bool _clampsValues = false, _hasTold = false;
};

}  // namespace vantrel
