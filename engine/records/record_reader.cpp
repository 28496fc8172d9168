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

/// The largest number that can still be added up, and more entries and letters than anybody has use for.
int64_t UsualMost(const TypeInfo& type) {
    constexpr int64_t count = 1'000'000'000, longCount = count * count, entries = 1000, letters = 100'000;
    switch (type.kind) {
        case TypeKind::Int:
        case TypeKind::Float:
            return static_cast<const NumberInfo&>(type).size == sizeof(int64_t) ? longCount : count;
        case TypeKind::List:
            return entries;
        default:
            return letters;
    }
}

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
    LogError("[Records] invalid entry skipped", what);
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

/// The numbers that a type can hold.
RecordReader::Limits RecordReader::RangeOf(const NumberInfo& type) {
    const int spareBits = 64 - 8 * type.size;
    const int64_t most = INT64_MAX >> spareBits;
    if (type.isSigned) return {-most - 1, most};
    return {0, spareBits > 0 ? 2 * most + 1 : most};
}

RecordReader::Limits RecordReader::LimitsOf(const Place& place) const {
    const FieldInfo* field = place.field;
    const bool isWhole = place.type->kind == TypeKind::Int,
               isNumber = isWhole || place.type->kind == TypeKind::Float;
    const Limits widest = isWhole ? RangeOf(static_cast<const NumberInfo&>(*place.type)) : Limits();
    if (_links || (isNumber && place.isAnyNumber)) return widest;
    const int64_t most = field && field->most > 0 ? field->most : UsualMost(*place.type);
    return {field ? field->least : 0, std::min(most, widest.most)};
}

bool RecordReader::MayClamp() {
    if (_clampsValues && !std::exchange(_hasTold, true))
        LogWarning("[Records] value over its limit, clamped: " + _path);
    return _clampsValues;
}

template <class Number>
bool RecordReader::Store(const Place& place, Number value) {
    const auto [least, most] = LimitsOf(place);
    const auto& type = static_cast<const NumberInfo&>(*place.type);
    // The largest number of all says "never", or that there is no end, unless the field has a limit of its
    // own.
    const bool mayBeEndless = type.kind == TypeKind::Int && !(place.field && place.field->most > 0);
    if (mayBeEndless && value == static_cast<Number>(RangeOf(type).most))
        return StoreWhole(type, place.value, most);
    const Number nearest = std::clamp(value, static_cast<Number>(least), static_cast<Number>(most));
    if (nearest != value && !MayClamp())
        return Fail("expected " + (value < nearest ? std::to_string(least) + " or more"
                                                   : std::to_string(most) + " at most"));
    if (type.kind == TypeKind::Int && nearest == static_cast<Number>(most))
        return StoreWhole(type, place.value, most);  // which a floating number may only come near
    if (std::is_same_v<Number, int64_t> && type.kind == TypeKind::Int)
        return StoreWhole(type, place.value, static_cast<int64_t>(nearest));
    return StoreNumber(type, place.value, static_cast<double>(nearest)) || Fail("expected a whole number");
}

bool RecordReader::StoreText(const Place& place, std::string_view text) {
    size_t end = std::min(text.size(), static_cast<size_t>(LimitsOf(place).most));
    if (end < text.size()) {
        if (!MayClamp()) return Fail("expected " + std::to_string(end) + " letters at most");
        while (end > 0 && (text[end] & 0xc0) == 0x80) --end;  // no half of a letter
    }
    return static_cast<const TextInfo&>(*place.type).read(place.value, text.substr(0, end)) ||
           Fail("invalid value: \"" + std::string(text) + "\"");
}

RecordReader::Place RecordReader::FieldIn(const Place& container, const FieldInfo& field, void* record) {
    return {&field.type(), field.In(record), &field, container.isAnyNumber || field.Is(AnyNumber)};
}

RecordReader::Place RecordReader::InList(const Place& container, size_t index) {
    const auto& list = static_cast<const ListInfo&>(*container.type);
    const auto most = static_cast<size_t>(LimitsOf(container).most);
    if (index >= most) {
        // What stands behind the last one is skipped where each entry counts by itself.
        if (index == most && !list.dropLast && !MayClamp())
            Fail("expected " + std::to_string(most) + " entries at most");
        return {};
    }
    if (!Claim(list.elementSize)) return {};
    void* element = list.append(container.value);
    if (!element && index < list.count(container.value))
        element = const_cast<void*>(list.at(container.value, index));
    if (!element) return {};
    return {&list.element(), element, nullptr, container.isAnyNumber};
}

RecordReader::Place RecordReader::Next() {
    Place place = _root;
    if (!_levels.empty()) {
        Level& level = _levels.back();
        const size_t index = level.count++;
        if (!level.container.type) return {};
        if (level.container.type->kind == TypeKind::List) {
            place = InList(level.container, index);
        } else if (level.container.type->kind == TypeKind::Record && level.isList) {
            const auto& fields = static_cast<const RecordInfo&>(*level.container.type).fields;
            if (index < fields.size())
                place = FieldIn(level.container, fields[index], level.container.value);
            else
                place = {};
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
        place = {&optional.value(), optional.emplace(place.value), place.field, place.isAnyNumber};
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
        case TypeKind::Float:
            return Store(place, value);
        case TypeKind::Enum:
            return StoreWhole(static_cast<const NumberInfo&>(*place.type), place.value, value) ||
                   Fail("there is no such member: " + std::to_string(value));
        default:
            return WrongKind(place, "a number");
    }
}

bool RecordReader::number_unsigned(number_unsigned_t value) {
    return std::in_range<int64_t>(value) ? number_integer(static_cast<int64_t>(value))
                                         : number_float(static_cast<double>(value), {});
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
    if (!std::isfinite(value)) return Fail("this is no number");
    const auto& type = static_cast<const NumberInfo&>(*place.type);
    // A time in ms that another machine has calculated may have a fraction. In what people write it is a
    // slip.
    const bool isTime = written.empty() && type.size == sizeof(int64_t);
    if (type.kind == TypeKind::Int && (isTime || _clampsValues)) value = std::trunc(value);
    // Some servers only have unsigned numbers. Their largest one means the same as that with a sign.
    if (type.kind == TypeKind::Int && value == 0x1p64) value = 0x1p63;
    return Store(place, value);
}

bool RecordReader::string(string_t& value) {
    const Place place = WithinOptional(Next());
    if (!place.type) return IsSound();
    switch (place.type->kind) {
        case TypeKind::Value:
            *static_cast<Value*>(place.value) = std::move(value);
            return true;
        case TypeKind::Text:
            return StoreText(place, value);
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

bool RecordReader::CheckLeftOut(const RecordInfo& type, void* record) {
    if (_links || _clampsValues) return true;
    for (const FieldInfo& field : type.fields) {
        if (field.least <= 0) continue;
        const Place place{&field.type(), field.In(record), &field};
        int64_t held = field.least;
        if (place.type->kind == TypeKind::Int) {
            held = static_cast<const NumberInfo*>(place.type)->WithOwnType([&](auto number) {
                std::memcpy(&number, place.value, sizeof number);
                return static_cast<int64_t>(number);
            });
        } else if (place.type->kind == TypeKind::List) {
            held = static_cast<int64_t>(static_cast<const ListInfo*>(place.type)->count(place.value));
        }
        if (held >= field.least) continue;
        _path = field.name;
        return Fail("expected " + std::to_string(field.least) + " or more");
    }
    return true;
}

bool RecordReader::Close() {
    const Place container = _levels.back().container;
    _levels.pop_back();
    if (!container.type || container.type->kind != TypeKind::Record) return true;
    const auto& record = static_cast<const RecordInfo&>(*container.type);
    std::string fault = record.fault ? record.fault(container.value) : std::string();
    return fault.empty() ? CheckLeftOut(record, container.value) : Fail(std::move(fault));
}

bool RecordReader::start_object(size_t) { return Open(TypeKind::Map); }
bool RecordReader::end_object() { return Close(); }
bool RecordReader::start_array(size_t) { return Open(TypeKind::List); }
bool RecordReader::end_array() { return Close(); }

RecordReader::Place RecordReader::InRecord(const Place& container, const std::string& name) {
    const auto& type = static_cast<const RecordInfo&>(*container.type);
    if (const auto [field, owner] = FindField(type, container.value, name); field)
        return FieldIn(container, *field, owner);
    if (!type.parts || !Claim(sizeof(Value::Map::value_type))) return {};
    return {&ValueType(), &type.parts(container.value).unknown.emplace_back(name, Value()).second};
}

bool RecordReader::key(string_t& name) {
    Level& level = _levels.back();
    level.next = {};
    if (!level.container.type) return true;
    _path = name;
    switch (level.container.type->kind) {
        case TypeKind::Record:
            level.next = InRecord(level.container, name);
            if (_unknownKeys && !level.next.type) _unknownKeys->push_back(name);
            return IsSound();
        case TypeKind::Map: {
            const auto& map = static_cast<const MapInfo&>(*level.container.type);
            if (!Claim(map.entrySize)) return false;
            void* value = InsertKey(map, level.container.value, name);
            if (!value) return Fail("this is no key: \"" + name + "\"");
            level.next = {&map.value(), value, nullptr, level.container.isAnyNumber};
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
