#include "engine/records/message_pack.h"

#include <bit>

#include "engine/records/record_reader.h"
#include "engine/records/record_writer.h"

namespace vantrel {

namespace {

class PackWriter : public RecordWriter {
public:
    std::string bytes;

protected:
    void Null() override { bytes += '\xc0'; }
    void Flag(bool value) override { bytes += value ? '\xc3' : '\xc2'; }
    void Signed(int64_t value) override;
    void Unsigned(uint64_t value) override;
    void Single(float value) override {
        bytes += '\xca';
        BigEndian(std::bit_cast<uint32_t>(value));
    }
    void Real(double value) override {
        bytes += '\xcb';
        BigEndian(std::bit_cast<uint64_t>(value));
    }
    void Text(std::string_view text) override {
        if (text.size() > 31 && text.size() <= 0xff) {
            bytes += '\xd9';
            bytes += static_cast<char>(text.size());
        } else {
            Head(text.size(), 0xa0, 31, 0xda);
        }
        bytes += text;
    }
    void Bytes(const std::vector<uint8_t>& value) override {
        if (value.size() <= 0xff) {
            bytes += '\xc4';
            bytes += static_cast<char>(value.size());
        } else {
            Head(value.size(), 0, 0, 0xc5);
        }
        bytes.append(value.begin(), value.end());
    }
    void OpenList(size_t count) override { Head(count, 0x90, 15, 0xdc); }
    void OpenMap(size_t count) override { Head(count, 0x80, 15, 0xde); }
    void Key(std::string_view name) override { Text(name); }
    bool Has(const FieldInfo& field, const void*) const override { return !field.Is(NotSent); }

private:
    template <class T>
    void BigEndian(T value) {
        for (int shift = static_cast<int>(sizeof(T)) * 8 - 8; shift >= 0; shift -= 8) {
            bytes += static_cast<char>(value >> shift);
        }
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
