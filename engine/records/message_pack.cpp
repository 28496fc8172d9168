#include "engine/records/message_pack.h"

#include <bit>
#include <cstring>

#include "engine/records/json.h"
#include "engine/records/record_reader.h"
#include "engine/records/value.h"

namespace vantrel {

namespace {

class PackWriter {
public:
    void Write(const TypeInfo& type, const void* value);
    std::string bytes;

private:
    template <class T>
    void BigEndian(T value) {
        for (int shift = static_cast<int>(sizeof(T)) * 8 - 8; shift >= 0; shift -= 8) {
            bytes += static_cast<char>(value >> shift);
        }
    }
    void Signed(int64_t value);
    void Unsigned(uint64_t value);
    void Real(double value) {
        bytes += '\xcb';
        BigEndian(std::bit_cast<uint64_t>(value));
    }
    /// `small` is the code for up to `limit`; `wide` the one for 16 bits, followed by the one for 32.
    void Head(size_t count, int small, size_t limit, int wide) {
        if (count <= limit) {
            bytes += static_cast<char>(small | static_cast<int>(count));
        } else if (count <= 0xffff) {
            bytes += static_cast<char>(wide);
            BigEndian(static_cast<uint16_t>(count));
        } else {
            bytes += static_cast<char>(wide + 1);
            BigEndian(static_cast<uint32_t>(count));
        }
    }
    void MapHead(size_t count) { Head(count, 0x80, 15, 0xde); }
    void ListHead(size_t count) { Head(count, 0x90, 15, 0xdc); }
    void Text(std::string_view text) {
        if (text.size() > 31 && text.size() <= 0xff) {
            bytes += '\xd9';
            bytes += static_cast<char>(text.size());
        } else {
            Head(text.size(), 0xa0, 31, 0xda);
        }
        bytes += text;
    }
    void Whole(const NumberInfo& type, const void* value);
    void Free(const Value& value);
};

void PackWriter::Unsigned(uint64_t value) {
    if (value < 0x80) {
        bytes += static_cast<char>(value);
    } else if (value <= 0xff) {
        bytes += '\xcc';
        bytes += static_cast<char>(value);
    } else if (value <= 0xffff) {
        bytes += '\xcd';
        BigEndian(static_cast<uint16_t>(value));
    } else if (value <= 0xffffffff) {
        bytes += '\xce';
        BigEndian(static_cast<uint32_t>(value));
    } else {
        bytes += '\xcf';
        BigEndian(value);
    }
}

void PackWriter::Signed(int64_t value) {
    if (value >= 0) return Unsigned(static_cast<uint64_t>(value));
    if (value >= -32) {
        bytes += static_cast<char>(value);
    } else if (value >= INT8_MIN) {
        bytes += '\xd0';
        bytes += static_cast<char>(value);
    } else if (value >= INT16_MIN) {
        bytes += '\xd1';
        BigEndian(static_cast<uint16_t>(value));
    } else if (value >= INT32_MIN) {
        bytes += '\xd2';
        BigEndian(static_cast<uint32_t>(value));
    } else {
        bytes += '\xd3';
        BigEndian(static_cast<uint64_t>(value));
    }
}

void PackWriter::Whole(const NumberInfo& type, const void* value) {
    type.WithOwnType([&]<class T>(T number) {
        std::memcpy(&number, value, sizeof number);
        if constexpr (std::is_signed_v<T>) {
            Signed(number);
        } else {
            Unsigned(number);
        }
    });
}

void PackWriter::Free(const Value& value) {
    if (const auto* flag = value.As<bool>()) {
        bytes += *flag ? '\xc3' : '\xc2';
    } else if (const auto* whole = value.As<int64_t>()) {
        Signed(*whole);
    } else if (const auto* number = value.As<double>()) {
        Real(*number);
    } else if (const auto* text = value.As<std::string>()) {
        Text(*text);
    } else if (const auto* list = value.As<Value::List>()) {
        ListHead(list->size());
        for (const Value& element : *list) Free(element);
    } else if (const auto* map = value.As<Value::Map>()) {
        MapHead(map->size());
        for (const auto& [key, entry] : *map) {
            Text(key);
            Free(entry);
        }
    } else {
        bytes += '\xc0';
    }
}

void PackWriter::Write(const TypeInfo& type, const void* value) {
    switch (type.kind) {
        case TypeKind::Bool:
            bytes += *static_cast<const bool*>(value) ? '\xc3' : '\xc2';
            break;
        case TypeKind::Int:
        case TypeKind::Enum:
            Whole(static_cast<const NumberInfo&>(type), value);
            break;
        case TypeKind::Float:
            if (static_cast<const NumberInfo&>(type).size == sizeof(float)) {
                bytes += '\xca';
                BigEndian(std::bit_cast<uint32_t>(*static_cast<const float*>(value)));
            } else {
                Real(*static_cast<const double*>(value));
            }
            break;
        case TypeKind::Text:
            Text(static_cast<const TextInfo&>(type).write(value));
            break;
        case TypeKind::Bytes: {
            const auto& data = *static_cast<const std::vector<uint8_t>*>(value);
            if (data.size() <= 0xff) {
                bytes += '\xc4';
                bytes += static_cast<char>(data.size());
            } else {
                Head(data.size(), 0, 0, 0xc5);
            }
            bytes.append(data.begin(), data.end());
            break;
        }
        case TypeKind::List: {
            const auto& list = static_cast<const ListInfo&>(type);
            ListHead(list.count(value));
            for (size_t i = 0; i < list.count(value); ++i) Write(list.element(), list.at(value, i));
            break;
        }
        case TypeKind::Map: {
            const auto& map = static_cast<const MapInfo&>(type);
            MapHead(map.count(value));
            struct Context {
                PackWriter& writer;
                const MapInfo& map;
            } context{*this, map};
            map.forEach(value, &context, [](void* c, const void* key, const void* entry) {
                auto& [writer, info] = *static_cast<Context*>(c);
                // Keys are always texts, as in JSON: that is what the reader takes.
                if (info.key().kind == TypeKind::Text) {
                    writer.Write(info.key(), key);
                } else {
                    writer.Text(ToJson(info.key(), key));
                }
                writer.Write(info.value(), entry);
            });
            break;
        }
        case TypeKind::Optional: {
            const auto& optional = static_cast<const OptionalInfo&>(type);
            const void* inner = optional.get(value);
            if (inner) {
                Write(optional.value(), inner);
            } else {
                bytes += '\xc0';
            }
            break;
        }
        case TypeKind::Record: {
            const auto& fields = static_cast<const RecordInfo&>(type).fields;
            size_t count = 0;
            for (const FieldInfo& field : fields) count += !field.Is(NotSent);
            MapHead(count);
            for (const FieldInfo& field : fields) {
                if (field.Is(NotSent)) continue;
                Text(field.name);
                Write(field.type(), field.In(value));
            }
            break;
        }
        case TypeKind::Link:
            bytes += '\xc0';
            break;
        case TypeKind::Value:
            Free(*static_cast<const Value*>(value));
            break;
    }
}

}  // namespace

std::string ToMessagePack(const TypeInfo& type, const void* value) {
    PackWriter writer;
    writer.Write(type, value);
    return std::move(writer.bytes);
}

bool FromMessagePack(std::string_view bytes, const TypeInfo& type, void* value, std::string* error) {
    RecordReader reader(type, value);
    if (nlohmann::json::sax_parse(bytes.begin(), bytes.end(), &reader,
                                  nlohmann::json::input_format_t::msgpack)) {
        return true;
    }
    if (error) *error = reader.Error();
    return false;
}

}  // namespace vantrel
