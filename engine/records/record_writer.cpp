/*
 * Turns a value and its type description into calls to the virtual functions that a format
 * provides. Write chooses by kind and calls itself for what lies inside, while Free does the same
 * for a Value, which carries its own type and needs no description. Lists and maps announce their
 * size before their content, so a count has to agree exactly with the entries that follow it.
 */
#include "engine/records/record_writer.h"

#include <algorithm>
#include <cstring>
#include <string>

#include "engine/records/open_record.h"

namespace vantrel {

namespace {

/// Calls with the whole number, as its own type.
template <class F>
void WithNumber(const NumberInfo& type, const void* value, F&& call) {
    // Copying the bytes into a variable of the number's own type avoids reading an enum through a
    // pointer to a different type.
    type.WithOwnType([&](auto number) {
        std::memcpy(&number, value, sizeof number);
        call(number);
    });
}

}  // namespace

void RecordWriter::Free(const Value& value) {
    if (const auto* flag = value.As<bool>()) {
        Flag(*flag);
    } else if (const auto* whole = value.As<int64_t>()) {
        Signed(*whole);
    } else if (const auto* number = value.As<double>()) {
        Real(*number);
    } else if (const auto* text = value.As<std::string>()) {
        Text(*text);
    } else if (const auto* list = value.As<Value::List>()) {
        OpenList(list->size());
        for (const Value& element : *list) {
            Element();
            Free(element);
        }
        CloseList();
    } else if (const auto* map = value.As<Value::Map>()) {
        OpenMap(map->size());
        for (const auto& [key, entry] : *map) {
            Key(key);
            Free(entry);
        }
        CloseMap();
    } else {
        // A value that holds none of the types above, such as a default Value, still tells a
        // piece, so a list around it keeps the size it announced.
        Null();
    }
}

void RecordWriter::Map(const MapInfo& type, const void* map) {
    OpenMap(type.count(map));
    struct Context {
        RecordWriter& writer;
        const MapInfo& type;
    } context{*this, type};
    // The lambda captures nothing and gets its state through the context pointer. The context
    // lives on this stack frame, so it is valid only until Map returns.
    type.forEach(map, &context, [](void* c, const void* key, const void* entry) {
        auto& [writer, info] = *static_cast<Context*>(c);
        // Keys are texts in every format: that is what the reader takes.
        if (info.key().kind == TypeKind::Text) {
            // The key is cast directly and not asked through TextInfo, so a key of kind Text has
            // to be a std::string itself.
            writer.Key(*static_cast<const std::string*>(key));
        } else {
            // The key -2 becomes the text "-2".
            WithNumber(static_cast<const NumberInfo&>(info.key()), key,
                       [&writer = writer](auto number) { writer.Key(std::to_string(number)); });
        }
        writer.Write(info.value(), entry);
    });
    CloseMap();
}

// Has to ask the same question as Fields does, or the announced count and the written entries
// would differ.
size_t RecordWriter::CountFields(const RecordInfo& type, const void* record) const {
    return static_cast<size_t>(
        std::ranges::count_if(type.fields, [&](const FieldInfo& f) { return Has(f, f.In(record)); }));
}

void RecordWriter::Fields(const RecordInfo& type, const void* record) {
    for (const FieldInfo& field : type.fields) {
        if (!Has(field, field.In(record))) continue;
        Key(field.name);
        // A masked field has been counted, so its key and some text must still follow. The value
        // itself is not passed on.
        if (IsMasked(field)) {
            Text("***");
        } else {
            Write(field.type(), field.In(record));
        }
    }
}

void RecordWriter::Record(const RecordInfo& type, const void* record) {
    const RecordParts* parts = type.parts ? &type.parts(const_cast<void*>(record)) : nullptr;
    // The map is opened once for everything, so all counts are summed first. One own field, two
    // unknown keys and parts with two and one present fields announce 6.
    size_t count = CountFields(type, record);
    if (parts) {
        count += parts->unknown.size();
        for (const RecordParts::Part& part : parts->All())
            count += CountFields(part.type(), part.value.get());
    }
    OpenMap(count);
    Fields(type, record);
    if (parts) {
        for (const RecordParts::Part& part : parts->All()) Fields(part.type(), part.value.get());
        for (const auto& [key, value] : parts->unknown) {
            Key(key);
            Free(value);
        }
    }
    CloseMap();
}

void RecordWriter::Write(const TypeInfo& type, const void* value) {
    switch (type.kind) {
        case TypeKind::Bool:
            return Flag(*static_cast<const bool*>(value));
        case TypeKind::Int:
        case TypeKind::Enum:
            return WithNumber(static_cast<const NumberInfo&>(type), value, [this]<class T>(T number) {
                // The type decides and not the value: an int of 5 goes to Signed. An enum goes out
                // as its number, not its name.
                if constexpr (std::is_signed_v<T>) {
                    Signed(number);
                } else {
                    Unsigned(number);
                }
            });
        case TypeKind::Float:
            if (static_cast<const NumberInfo&>(type).size == sizeof(float))
                return Single(*static_cast<const float*>(value));
            return Real(*static_cast<const double*>(value));
        case TypeKind::Text:
            return Text(static_cast<const TextInfo&>(type).write(value));
        case TypeKind::Bytes:
            return Bytes(*static_cast<const std::vector<uint8_t>*>(value));
        case TypeKind::List: {
            const auto& list = static_cast<const ListInfo&>(type);
            const size_t count = list.count(value);
            OpenList(count);
            for (size_t i = 0; i < count; ++i) {
                Element();
                Write(list.element(), list.at(value, i));
            }
            return CloseList();
        }
        case TypeKind::Map:
            return Map(static_cast<const MapInfo&>(type), value);
        case TypeKind::Optional: {
            const auto& optional = static_cast<const OptionalInfo&>(type);
            // An empty optional gives no inner pointer and becomes null, which keeps its place in
            // a list.
            const void* inner = optional.get(value);
            return inner ? Write(optional.value(), inner) : Null();
        }
        case TypeKind::Record:
            return Record(static_cast<const RecordInfo&>(type), value);
        case TypeKind::Link:
            // What a link points at is not followed.
            return Null();
        case TypeKind::Value:
            return Free(*static_cast<const Value*>(value));
    }
}

}  // namespace vantrel
