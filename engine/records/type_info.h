#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace vantrel {

// What is known of a type at run time. Every format (JSON, MessagePack, view files, logs) is written once
// against these tables; `TypeOf<T>()` in type_of.h makes them from the list of fields beside each record.

enum class TypeKind : uint8_t {
    Bool,
    Int,
    Float,
    Text,
    Bytes,
    Enum,
    List,
    Map,
    Optional,
    Record,
    Link,
    Value
};

struct TypeInfo {
    TypeKind kind;
    void (*copy)(void* to, const void* from);
};

using TypeGetter = const TypeInfo& (*)();  ///< asked for late, since records may hold lists of themselves

struct NumberInfo : TypeInfo {  // Int and Float
    uint8_t size;
    bool isSigned;

    /// Calls with a 0 of the number's own type, `int8_t` to `uint64_t`. Only for whole numbers.
    template <class F>
    auto WithOwnType(F&& call) const {
        switch (isSigned ? size : -size) {
            case 1:
                return call(int8_t{});
            case 2:
                return call(int16_t{});
            case 4:
                return call(int32_t{});
            case -1:
                return call(uint8_t{});
            case -2:
                return call(uint16_t{});
            case -4:
                return call(uint32_t{});
            case -8:
                return call(uint64_t{});
            default:
                return call(int64_t{});
        }
    }
};

/// `std::string`, and types that travel as a text, such as a colour.
struct TextInfo : TypeInfo {
    std::string (*write)(const void* value);
    bool (*read)(void* value,
                 std::string_view text);  ///< false, and nothing changed, when the text is invalid
};

struct EnumInfo : NumberInfo {
    struct Name {
        int64_t value;
        std::string_view name;
    };
    std::span<const Name> names;  ///< ascending; empty for an enumeration whose names nobody needs
};

struct ListInfo : TypeInfo {
    TypeGetter element;
    size_t elementSize;
    size_t (*count)(const void* list);
    const void* (*at)(const void* list, size_t index);
    void* (*append)(void* list);  ///< a new element at the end; none when a fixed-size list is full
    void (*clear)(void* list);
    void (*dropLast)(void* list);  ///< only of a list whose entries are read each by itself
};

/// Keys are texts, whole numbers or enumerations.
struct MapInfo : TypeInfo {
    TypeGetter key, value;
    size_t entrySize;
    size_t (*count)(const void* map);
    void (*forEach)(const void* map, void* context,
                    void (*)(void* context, const void* key, const void* value));
    void* (*insert)(void* map, const void* key);  ///< the value under the key, new or not
    void (*clear)(void* map);
};

struct OptionalInfo : TypeInfo {
    TypeGetter value;
    const void* (*get)(const void* optional);  ///< none when absent
    void* (*emplace)(void* optional);
    void (*reset)(void* optional);
};

/// What differs for one field in one of the formats, and what it may hold.
enum FieldTrait : uint8_t {
    NotStored = 1,   ///< left out of the saved record
    NotSent = 2,     ///< left out of what goes to a server
    Secret = 4,      ///< masked in logs
    MayBeUnset = 8,  ///< a reference of a view that works without it
    AnyNumber = 16   ///< no number in it has limits: it may be below 0, or mean that there is no end
};

/// Written in the public part of the record as `static constexpr FieldNote fieldNotes[] = {{"token",
/// Secret}};`.
///
/// It also says what a field may hold, so that whoever uses the value needs no check of their own. Most need
/// no note: a number counts something, so it is 0 or more, and two of them can be added up; a list and a text
/// end somewhere. `RecordReader` holds to that, whoever has written the text. Only views may say what they
/// like.
struct FieldNote {
    std::string_view field;
    uint8_t traits = 0;
    int64_t least = 0;  ///< the smallest number, or the fewest entries of a list
    int64_t most = 0;   ///< the largest number, the most entries, or the longest text; 0 for what is usual
};

struct FieldInfo {
    std::string_view name;
    size_t offset;
    TypeGetter type;
    uint8_t traits;
    int64_t least, most;

    bool Is(FieldTrait trait) const { return (traits & trait) != 0; }
    void* In(void* record) const { return static_cast<std::byte*>(record) + offset; }
    const void* In(const void* record) const { return static_cast<const std::byte*>(record) + offset; }
};

class RecordParts;

struct RecordInfo : TypeInfo {
    std::string_view name;
    /// What is wrong with a record that was read, empty when it is sound: its own `std::string Fault()
    /// const`.
    std::string (*fault)(const void* record);
    RecordParts& (*parts)(void* record);  ///< none unless it is an open record
    std::vector<const RecordInfo*> (*partTypes)();
    std::vector<FieldInfo> fields;  ///< those of the base first, then in the order of their list

    const FieldInfo* Find(std::string_view field) const {
        for (const FieldInfo& info : fields) {
            if (info.name == field) return &info;
        }
        return nullptr;
    }
};

class LinkSource;
class SceneObject;
class CopiedObjects;

/// A field that points at something else: another object of the same view, a sprite, a sound. Files contain
/// the target's path or name, and a `LinkSource` looks it up.
struct LinkInfo : TypeInfo {
    std::string_view targetType;
    bool (*read)(void* field, LinkSource& source,
                 std::string_view text);  ///< false when there is no such target
    bool (*isSet)(const void* field);
    SceneObject* (*object)(const void* field);  ///< that it leads to; none for one that leads to no object
    void (*redirect)(void* field,
                     const CopiedObjects& copies);  ///< none for what copies share, such as sprites
};

}  // namespace vantrel
