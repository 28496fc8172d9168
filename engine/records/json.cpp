#include "engine/records/json.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>

#include "engine/records/record_reader.h"
#include "engine/records/value.h"

namespace vantrel {

namespace {

class JsonWriter {
public:
    JsonWriter(Purpose purpose, bool isIndented) : _purpose(purpose), _isIndented(isIndented) {}

    void Write(const TypeInfo& type, const void* value);
    std::string text;

private:
    void Text(std::string_view value);
    template <class Number>
    void Plain(Number number) {
        char digits[32];
        text.append(digits, std::to_chars(digits, digits + sizeof digits, number).ptr);
    }
    template <class Number>
    void Real(Number number) {
        if (std::isfinite(number)) {
            Plain(number);
        } else {
            text += "null";
        }
    }
    void Whole(const NumberInfo& type, const void* value);
    void Free(const Value& value);
    void Open(char bracket) {
        text += bracket;
        ++_depth;
        _isFirst = true;
    }
    void Item() {
        if (!_isFirst) text += ',';
        _isFirst = false;
        NewLine();
    }
    void Key(std::string_view name) {
        Item();
        Text(name);
        text += _isIndented ? ": " : ":";
    }
    void Close(char bracket) {
        --_depth;
        if (!_isFirst) NewLine();
        _isFirst = false;
        text += bracket;
    }
    void NewLine() {
        if (_isIndented) text.append("\n").append(static_cast<size_t>(_depth) * 2, ' ');
    }

    const Purpose _purpose;
    const bool _isIndented;
    int _depth = 0;
    bool _isFirst = true;
};

/// How many bytes make the character of several bytes with which the text begins; 0 when it is broken.
size_t CharacterLength(std::string_view text) {
    const auto byte = [text](size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0; };
    const int first = byte(0), second = byte(1);
    if (first < 0xc2 || first > 0xf4) return 0;
    const size_t length = first < 0xe0 ? 2 : first < 0xf0 ? 3 : 4;
    for (size_t i = 1; i < length; ++i) {
        if ((byte(i) & 0xc0) != 0x80) return 0;
    }
    const bool isTooLong = (first == 0xe0 && second < 0xa0) || (first == 0xf0 && second < 0x90);
    const bool isNoCharacter = (first == 0xed && second >= 0xa0) || (first == 0xf4 && second >= 0x90);
    return isTooLong || isNoCharacter ? 0 : length;
}

void JsonWriter::Text(std::string_view value) {
    text += '"';
    for (size_t i = 0; i < value.size(); ++i) {
        const char c = value[i];
        if (static_cast<unsigned char>(c) >= 0x80) {
            // A single broken character, in a name from elsewhere, must not make the whole text unreadable.
            const size_t length = CharacterLength(value.substr(i));
            text += length > 0 ? value.substr(i, length) : "\uFFFD";
            i += std::max<size_t>(length, 1) - 1;
            continue;
        }
        switch (c) {
            case '"':
                text += "\\\"";
                break;
            case '\\':
                text += "\\\\";
                break;
            case '\n':
                text += "\\n";
                break;
            case '\t':
                text += "\\t";
                break;
            case '\r':
                text += "\\r";
                break;
            default:
                if (static_cast<unsigned char>(c) < 0x20) {
                    constexpr char hex[] = "0123456789abcdef";
                    text.append("\\u00") += hex[c >> 4];
                    text += hex[c & 15];
                } else {
                    text += c;
                }
        }
    }
    text += '"';
}

void JsonWriter::Whole(const NumberInfo& type, const void* value) {
    type.WithOwnType([&]<class T>(T number) {
        std::memcpy(&number, value, sizeof number);
        if constexpr (sizeof(T) < 4) {
            Plain(static_cast<int>(number));
        } else {
            Plain(number);
        }
    });
}

void JsonWriter::Free(const Value& value) {
    if (const auto* flag = value.As<bool>()) {
        text += *flag ? "true" : "false";
    } else if (const auto* whole = value.As<int64_t>()) {
        Plain(*whole);
    } else if (const auto* number = value.As<double>()) {
        Real(*number);
    } else if (const auto* words = value.As<std::string>()) {
        Text(*words);
    } else if (const auto* list = value.As<Value::List>()) {
        Open('[');
        for (const Value& element : *list) {
            Item();
            Free(element);
        }
        Close(']');
    } else if (const auto* map = value.As<Value::Map>()) {
        Open('{');
        for (const auto& [key, entry] : *map) {
            Key(key);
            Free(entry);
        }
        Close('}');
    } else {
        text += "null";
    }
}

void JsonWriter::Write(const TypeInfo& type, const void* value) {
    switch (type.kind) {
        case TypeKind::Bool:
            text += *static_cast<const bool*>(value) ? "true" : "false";
            break;
        case TypeKind::Int:
        case TypeKind::Enum:
            Whole(static_cast<const NumberInfo&>(type), value);
            break;
        case TypeKind::Float:
            if (static_cast<const NumberInfo&>(type).size == sizeof(float)) {
                Real(*static_cast<const float*>(value));
            } else {
                Real(*static_cast<const double*>(value));
            }
            break;
        case TypeKind::Text:
            Text(static_cast<const TextInfo&>(type).write(value));
            break;
        case TypeKind::Bytes: {
            const auto& bytes = *static_cast<const std::vector<uint8_t>*>(value);
            Open('[');
            for (const uint8_t byte : bytes) {
                Item();
                Plain(int{byte});
            }
            Close(']');
            break;
        }
        case TypeKind::List: {
            const auto& list = static_cast<const ListInfo&>(type);
            Open('[');
            for (size_t i = 0; i < list.count(value); ++i) {
                Item();
                Write(list.element(), list.at(value, i));
            }
            Close(']');
            break;
        }
        case TypeKind::Map: {
            const auto& map = static_cast<const MapInfo&>(type);
            Open('{');
            struct Context {
                JsonWriter& writer;
                const MapInfo& map;
            } context{*this, map};
            map.forEach(value, &context, [](void* c, const void* key, const void* entry) {
                auto& [writer, info] = *static_cast<Context*>(c);
                const TypeInfo& keyType = info.key();
                if (keyType.kind == TypeKind::Text) {
                    writer.Key(*static_cast<const std::string*>(key));
                } else {
                    JsonWriter number(writer._purpose, false);
                    number.Whole(static_cast<const NumberInfo&>(keyType), key);
                    writer.Key(number.text);
                }
                writer.Write(info.value(), entry);
            });
            Close('}');
            break;
        }
        case TypeKind::Optional: {
            const auto& optional = static_cast<const OptionalInfo&>(type);
            const void* inner = optional.get(value);
            if (inner) {
                Write(optional.value(), inner);
            } else {
                text += "null";
            }
            break;
        }
        case TypeKind::Record: {
            Open('{');
            for (const FieldInfo& field : static_cast<const RecordInfo&>(type).fields) {
                if (field.Is(_purpose == Purpose::Store ? NotStored : NotSent) && _purpose != Purpose::Log)
                    continue;
                const TypeInfo& fieldType = field.type();
                const void* fieldValue = field.In(value);
                // An absent key says more than a null one.
                if (fieldType.kind == TypeKind::Optional &&
                    !static_cast<const OptionalInfo&>(fieldType).get(fieldValue)) {
                    continue;
                }
                Key(field.name);
                if (_purpose == Purpose::Log && field.Is(Secret)) {
                    text += "\"***\"";
                } else {
                    Write(fieldType, fieldValue);
                }
            }
            Close('}');
            break;
        }
        case TypeKind::Link:
            text += "null";
            break;
        case TypeKind::Value:
            Free(*static_cast<const Value*>(value));
            break;
    }
}

}  // namespace

std::string ToJson(const TypeInfo& type, const void* value, Purpose purpose, bool isIndented) {
    JsonWriter writer(purpose, isIndented);
    writer.Write(type, value);
    return std::move(writer.text);
}

bool FromJson(std::string_view text, const TypeInfo& type, void* value, std::string* error) {
    RecordReader reader(type, value);
    if (nlohmann::json::sax_parse(text.begin(), text.end(), &reader)) return true;
    if (error) {
        *error = reader.Error();
        const std::string_view before = text.substr(0, reader.BrokenAt());
        if (!before.empty())
            *error += ", line " + std::to_string(1 + std::count(before.begin(), before.end(), '\n'));
    }
    return false;
}

}  // namespace vantrel
