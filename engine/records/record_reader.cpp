#include "engine/records/record_reader.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <limits>

#include "engine/base/log.h"
#include "engine/records/open_record.h"

namespace vantrel {

namespace {

const TypeInfo& ValueType() { return TypeOf<Value>(); }

/// False when the number does not fit.
bool StoreWhole(const NumberInfo& type, void* target, int64_t value) {
    return type.WithOwnType([&]<class T>(T) {
        if (std::in_range<T>(value) == false) return false;
        const T fitting = static_cast<T>(value);
        std::memcpy(target, &fitting, sizeof fitting);
        return true;
    });
}

bool StoreNumber(const NumberInfo& type, void* target, double value) {
    if (type.kind == TypeKind::Float) {
        if (type.size == sizeof(float)) {
            const float single = static_cast<float>(value);
            std::memcpy(target, &single, sizeof single);
        } else {
            std::memcpy(target, &value, sizeof value);
        }
        return true;
    }
    return value == std::floor(value) && std::abs(value) < 0x1p63 &&
           StoreWhole(type, target, static_cast<int64_t>(value));
}

bool StoreEnumName(const EnumInfo& type, void* target, std::string_view text) {
    for (const EnumInfo::Name& name : type.names) {
        if (name.name == text) return StoreWhole(type, target, name.value);
    }
    return false;
}

/// A map's key, which is always a text in JSON, into the key type.
void* InsertKey(const MapInfo& map, void* target, const std::string& text) {
    const TypeInfo& keyType = map.key();
    if (keyType.kind == TypeKind::Text) return map.insert(target, &text);
    int64_t number = 0;
    const auto [end, failure] = std::from_chars(text.data(), text.data() + text.size(), number);
    alignas(8) std::byte key[8] = {};
    const auto& numberType = static_cast<const NumberInfo&>(keyType);
    const bool isNumber = failure == std::errc() && end == text.data() + text.size();
    if (isNumber ? !StoreWhole(numberType, key, number)
                 : keyType.kind != TypeKind::Enum ||
                       !StoreEnumName(static_cast<const EnumInfo&>(keyType), key, text)) {
        return nullptr;
    }
    return map.insert(target, key);
}

}  // namespace

bool RecordReader::GiveUp(std::string what) {
    if (_error.empty()) _error = std::move(what);
    return false;
}

bool RecordReader::Fail(std::string what) {
    if (!_path.empty()) what += " in " + _path;
    const auto dropOf = [](const Level& level) {
        const TypeInfo* type = level.container.type;
        return type && type->kind == TypeKind::List ? static_cast<const ListInfo*>(type)->dropLast : nullptr;
    };
    const auto list = std::find_if(_levels.rbegin(), _levels.rend(), dropOf);
    if (list == _levels.rend()) return GiveUp(std::move(what));
    LogError("[Records] an entry makes no sense and is left out", what);
    const auto drop = dropOf(*list);
    drop(list->container.value);
    for (auto inEntry = list.base(); inEntry != _levels.end(); ++inEntry)  // the rest of it is skipped
        inEntry->container = inEntry->next = {};
    return true;
}

bool RecordReader::WrongKind(const Place& place, std::string_view given) {
    static constexpr std::string_view names[] = {
        "true or false", "a whole number", "a number", "a text",    "bytes",  "a member",
        "a list",        "a map",          "",         "an object", "a link", "anything"};
    return Fail("expected " + std::string(names[static_cast<size_t>(place.type->kind)]) + ", not " +
                std::string(given));
}

bool RecordReader::Claim(size_t bytes) {
    _elementBytes += bytes;
    return _elementBytes <= MaxElementBytes || GiveUp("too much");
}

RecordReader::Place RecordReader::Next() {
    Place place = _root;
    if (!_levels.empty()) {
        Level& level = _levels.back();
        const size_t index = level.count++;
        if (!level.container.type) return {};
        if (level.container.type->kind == TypeKind::List) {
            const auto& list = static_cast<const ListInfo&>(*level.container.type);
            if (!Claim(list.elementSize)) return {};
            void* element = list.append(level.container.value);
            if (!element && index < list.count(level.container.value)) {
                element = const_cast<void*>(list.at(level.container.value, index));
            }
            if (!element) return {};
            place = {&list.element(), element};
        } else if (level.container.type->kind == TypeKind::Record && level.isList) {
            const auto& fields = static_cast<const RecordInfo&>(*level.container.type).fields;
            place = index < fields.size()
                        ? Place{&fields[index].type(), fields[index].In(level.container.value)}
                        : Place{};
        } else if (level.container.type->kind == TypeKind::Bytes) {
            place = {&TypeOf<uint8_t>(),
                     &static_cast<std::vector<uint8_t>*>(level.container.value)->emplace_back()};
        } else if (level.container.type->kind == TypeKind::Value && level.isList) {
            if (!Claim(sizeof(Value))) return {};
            auto* list = static_cast<Value*>(level.container.value)->As<Value::List>();
            place = {&ValueType(), &list->emplace_back()};
        } else {
            place = std::exchange(level.next, {});
        }
    }
    return place;
}

bool RecordReader::null() {
    const Place place = Next();
    if (place.type && place.type->kind == TypeKind::Optional) {
        static_cast<const OptionalInfo*>(place.type)->reset(place.value);
    }
    return IsSound();  // everything else keeps its default
}

namespace {

template <class Place>
Place WithinOptional(Place place) {
    while (place.type && place.type->kind == TypeKind::Optional) {
        const auto& optional = static_cast<const OptionalInfo&>(*place.type);
        place = {&optional.value(), optional.emplace(place.value)};
    }
    return place;
}

}  // namespace

bool RecordReader::boolean(bool value) {
    const Place place = WithinOptional(Next());
    if (!place.type) return IsSound();
    if (place.type->kind == TypeKind::Value) {
        *static_cast<Value*>(place.value) = value;
    } else if (place.type->kind == TypeKind::Bool) {
        *static_cast<bool*>(place.value) = value;
    } else {
        return WrongKind(place, value ? "true" : "false");
    }
    return true;
}

bool RecordReader::number_integer(number_integer_t value) {
    const Place place = WithinOptional(Next());
    if (!place.type) return IsSound();
    switch (place.type->kind) {
        case TypeKind::Value:
            *static_cast<Value*>(place.value) = value;
            return true;
        case TypeKind::Bool:
            *static_cast<bool*>(place.value) = value != 0;
            return true;
        case TypeKind::Int:
        case TypeKind::Enum:
            return StoreWhole(static_cast<const NumberInfo&>(*place.type), place.value, value) ||
                   Fail("the number does not fit: " + std::to_string(value));
        case TypeKind::Float:
            return StoreNumber(static_cast<const NumberInfo&>(*place.type), place.value,
                               static_cast<double>(value));
        default:
            return WrongKind(place, "a number");
    }
}

bool RecordReader::number_unsigned(number_unsigned_t value) {
    if (value <= static_cast<uint64_t>(std::numeric_limits<int64_t>::max())) {
        return number_integer(static_cast<int64_t>(value));
    }
    const Place place = WithinOptional(Next());
    if (!place.type) return IsSound();
    switch (place.type->kind) {
        case TypeKind::Value:
            *static_cast<Value*>(place.value) = static_cast<double>(value);
            return true;
        case TypeKind::Float:
            return StoreNumber(static_cast<const NumberInfo&>(*place.type), place.value,
                               static_cast<double>(value));
        case TypeKind::Int: {
            const auto& number = static_cast<const NumberInfo&>(*place.type);
            if (number.isSigned || number.size < sizeof value) return Fail("the number does not fit");
            std::memcpy(place.value, &value, sizeof value);
            return true;
        }
        default:
            return WrongKind(place, "a number");
    }
}

bool RecordReader::number_float(number_float_t value, const string_t& written) {
    const Place place = WithinOptional(Next());
    if (!place.type) return IsSound();
    if (place.type->kind == TypeKind::Value) {
        *static_cast<Value*>(place.value) = value;
        return true;
    }
    if (place.type->kind != TypeKind::Float && place.type->kind != TypeKind::Int)
        return WrongKind(place, "a number");
    const auto& type = static_cast<const NumberInfo&>(*place.type);
    // A time in ms that another machine has calculated may have a fraction. In what people write it is a
    // slip.
    if (written.empty() && type.kind == TypeKind::Int && type.size == sizeof(int64_t))
        value = std::trunc(value);
    return StoreNumber(type, place.value, value) || Fail("expected a whole number");
}

bool RecordReader::string(string_t& value) {
    const Place place = WithinOptional(Next());
    if (!place.type) return IsSound();
    switch (place.type->kind) {
        case TypeKind::Value:
            *static_cast<Value*>(place.value) = std::move(value);
            return true;
        case TypeKind::Text:
            return static_cast<const TextInfo&>(*place.type).read(place.value, value) ||
                   Fail("this makes no sense: \"" + value + "\"");
        case TypeKind::Enum:
            return StoreEnumName(static_cast<const EnumInfo&>(*place.type), place.value, value) ||
                   Fail("there is no such member: \"" + value + "\"");
        case TypeKind::Link:
            return !_links || value.empty() ||
                   static_cast<const LinkInfo&>(*place.type).read(place.value, *_links, value) ||
                   Fail("there is no " + std::string(static_cast<const LinkInfo&>(*place.type).targetType) +
                        " \"" + value + "\"");
        case TypeKind::Bytes:
            static_cast<std::vector<uint8_t>*>(place.value)->assign(value.begin(), value.end());
            return true;
        default:
            return WrongKind(place, "a text");
    }
}

bool RecordReader::binary(binary_t& value) {
    const Place place = WithinOptional(Next());
    if (!place.type) return IsSound();
    if (place.type->kind == TypeKind::Value) {
        *static_cast<Value*>(place.value) = std::string(value.begin(), value.end());
        return true;
    }
    if (place.type->kind != TypeKind::Bytes) return WrongKind(place, "bytes");
    *static_cast<std::vector<uint8_t>*>(place.value) = std::move(value);
    return true;
}

bool RecordReader::Begin(const Place& place, bool isList) {
    switch (place.type->kind) {
        case TypeKind::Value:
            *static_cast<Value*>(place.value) = isList ? Value(Value::List()) : Value(Value::Map());
            return true;
        case TypeKind::List:
            if (isList) static_cast<const ListInfo&>(*place.type).clear(place.value);
            return isList;
        case TypeKind::Bytes:
            if (isList) static_cast<std::vector<uint8_t>*>(place.value)->clear();
            return isList;
        case TypeKind::Map:
            if (!isList) static_cast<const MapInfo&>(*place.type).clear(place.value);
            return !isList;
        case TypeKind::Record:
            if (const auto parts = static_cast<const RecordInfo&>(*place.type).parts)
                parts(place.value).unknown.clear();
            return true;
        default:
            return false;
    }
}

bool RecordReader::Open(TypeKind kind) {
    if (_levels.size() >= MaxDepth) return GiveUp("nested too deep");
    const bool isList = kind == TypeKind::List;
    Place place = WithinOptional(Next());
    if (!IsSound()) return false;
    if (place.type && !Begin(place, isList)) {
        if (!WrongKind(place, isList ? "a list" : "an object")) return false;
        place = {};
    }
    _levels.push_back({place, {}, 0, isList});
    return true;
}

bool RecordReader::Close() {
    const Place container = _levels.back().container;
    _levels.pop_back();
    if (!container.type || container.type->kind != TypeKind::Record) return true;
    const auto& record = static_cast<const RecordInfo&>(*container.type);
    std::string fault = record.fault ? record.fault(container.value) : std::string();
    return fault.empty() || Fail(std::move(fault));
}

bool RecordReader::start_object(size_t) { return Open(TypeKind::Map); }
bool RecordReader::end_object() { return Close(); }
bool RecordReader::start_array(size_t) { return Open(TypeKind::List); }
bool RecordReader::end_array() { return Close(); }

RecordReader::Place RecordReader::InRecord(const RecordInfo& type, void* record, const std::string& name) {
    const auto find = [&name](const RecordInfo& fields, void* owner) {
        const FieldInfo* field = fields.Find(name);
        return field ? Place{&field->type(), field->In(owner)} : Place();
    };
    const Place own = find(type, record);
    if (own.type || !type.parts) return own;
    RecordParts& parts = type.parts(record);
    for (const RecordParts::Part& part : parts.All()) {
        if (const Place place = find(part.type(), part.value.get()); place.type) return place;
    }
    if (!Claim(sizeof(Value::Map::value_type))) return {};
    return {&ValueType(), &parts.unknown.emplace_back(name, Value()).second};
}

bool RecordReader::key(string_t& name) {
    Level& level = _levels.back();
    level.next = {};
    if (!level.container.type) return true;
    _path = name;
    switch (level.container.type->kind) {
        case TypeKind::Record:
            level.next =
                InRecord(static_cast<const RecordInfo&>(*level.container.type), level.container.value, name);
            if (_unknownKeys && !level.next.type) _unknownKeys->push_back(name);
            return IsSound();
        case TypeKind::Map: {
            const auto& map = static_cast<const MapInfo&>(*level.container.type);
            if (!Claim(map.entrySize)) return false;
            void* value = InsertKey(map, level.container.value, name);
            if (!value) return Fail("this is no key: \"" + name + "\"");
            level.next = {&map.value(), value};
            return true;
        }
        default: {
            using Entry = Value::Map::value_type;
            if (!Claim(sizeof(Entry))) return false;
            // Does not look for the same key, which would take for ever in a large map.
            auto& map = *static_cast<Value*>(level.container.value)->As<Value::Map>();
            level.next = {&ValueType(), &map.emplace_back(name, Value()).second};
            return true;
        }
    }
}

bool RecordReader::Replay(const Value& value) {
    if (const auto* flag = value.As<bool>()) return boolean(*flag);
    if (const auto* whole = value.As<int64_t>()) return number_integer(*whole);
    if (const auto* number = value.As<double>()) return number_float(*number, {});
    if (const auto* text = value.As<std::string>()) {
        std::string copy = *text;
        return string(copy);
    }
    if (const auto* list = value.As<Value::List>()) {
        if (!start_array(list->size())) return false;
        for (const Value& element : *list) {
            if (!Replay(element)) return false;
        }
        return end_array();
    }
    if (const auto* map = value.As<Value::Map>()) {
        if (!start_object(map->size())) return false;
        for (const auto& [name, entry] : *map) {
            std::string copy = name;
            if (!key(copy) || !Replay(entry)) return false;
        }
        return end_object();
    }
    return null();
}

bool RecordReader::parse_error(size_t position, const std::string&, const nlohmann::detail::exception&) {
    return GiveUp("broken at byte " + std::to_string(position));
}

}  // namespace vantrel
