#include "engine/records/json.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/records/record_reader.h"
#include "engine/records/record_writer.h"
#include "engine/records/tracking_iterator.h"

namespace vantrel {

namespace {

class JsonWriter : public RecordWriter {
public:
    JsonWriter(Purpose purpose, bool isIndented) : _purpose(purpose), _isIndented(isIndented) {}

    std::string text;

protected:
    void Null() override { text += "null"; }
    void Flag(bool value) override { text += value ? "true" : "false"; }
    void Signed(int64_t value) override { Plain(value); }
    void Unsigned(uint64_t value) override { Plain(value); }
    void Single(float value) override { std::isfinite(value) ? Plain(value) : Null(); }
    void Real(double value) override { std::isfinite(value) ? Plain(value) : Null(); }
    void Text(std::string_view value) override;
    void Bytes(const std::vector<uint8_t>& value) override {
        Open('[');
        for (const uint8_t byte : value) {
            Element();
            Plain(int{byte});
        }
        Close(']');
    }

    void OpenList(size_t) override { Open('['); }
    void Element() override {
        if (!_isFirst) text += ',';
        _isFirst = false;
        NewLine();
    }
    void CloseList() override { Close(']'); }
    void OpenMap(size_t) override { Open('{'); }
    void Key(std::string_view name) override {
        Element();
        Text(name);
        text += _isIndented ? ": " : ":";
    }
    void CloseMap() override { Close('}'); }

    bool Has(const FieldInfo& field, const void* value) const override {
        if (_purpose != Purpose::Log && field.Is(_purpose == Purpose::Store ? NotStored : NotSent))
            return false;
        // An empty optional is left out, rather than written as null.
        const TypeInfo& type = field.type();
        return type.kind != TypeKind::Optional || static_cast<const OptionalInfo&>(type).get(value);
    }
    bool IsMasked(const FieldInfo& field) const override {
        return _purpose == Purpose::Log && field.Is(Secret);
    }

private:
    template <class Number>
    void Plain(Number number) {
        char digits[32];
        text.append(digits, std::to_chars(digits, digits + sizeof digits, number).ptr);
    }
    void Open(char bracket) {
        text += bracket;
        ++_depth;
        _isFirst = true;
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

}  // namespace

std::string ToJson(const TypeInfo& type, const void* value, Purpose purpose, bool isIndented) {
    JsonWriter writer(purpose, isIndented);
    writer.Write(type, value);
    return std::move(writer.text);
}

/// The line in which the record can't read this text any further.
static int64_t FaultyLine(std::string_view text, RecordReader reader) {
    const char *begin = text.data(), *end = begin + text.size(), *furthest = begin;
    nlohmann::json::sax_parse(TrackingIterator{begin, &furthest}, TrackingIterator{end, &furthest}, &reader);
    // Behind a number it has read one character too many.
    return 1 + std::count(begin, furthest > begin ? furthest - 1 : begin, '\n');
}

static bool Read(std::string_view text, const RecordReader& unread, std::string* error) {
    RecordReader reader = unread;
    if (nlohmann::json::sax_parse(text.begin(), text.end(), &reader)) return true;
    if (error) *error = reader.Error() + ", line " + std::to_string(FaultyLine(text, unread));
    return false;
}

bool FromJson(std::string_view text, const TypeInfo& type, void* value, std::string* error) {
    return Read(text, RecordReader(type, value), error);
}

bool FromSaved(std::string_view text, const TypeInfo& type, void* value, std::string* error) {
    RecordReader reader(type, value);
    reader.ClampValues();
    return Read(text, reader, error);
}

}  // namespace vantrel
