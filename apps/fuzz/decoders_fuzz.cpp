#include <ogg/ogg.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <map>
#include <numeric>
#include <string>
#include <vector>

#include "engine/audio/vorbis_reader.h"
#include "engine/bundles/bundle.h"
#include "engine/device/link_value.h"
#include "engine/net/web_socket_codec.h"
#include "engine/records/json.h"
#include "engine/records/message_pack.h"
#include "engine/records/value.h"
#include "engine/storage/files.h"

// Whatever comes from outside is first read by one of these. scripts/fuzz feeds one of them with bytes that a
// fuzzer makes up: it may refuse them, and must do nothing else.

namespace vantrel {
namespace {

struct Fruit {
    std::string name;
    int64_t weight = 0;
    double price = 0;
    bool isRipe = false;
    std::optional<int> stones;
    std::vector<Fruit> relatives;
    std::map<std::string, float> markets;
};
BOOST_DESCRIBE_STRUCT(Fruit, (), (name, weight, price, isRipe, stones, relatives, markets))

void Require(bool condition) {
    if (!condition) std::abort();
}

/// What was read once can be written and read again.
template <class T>
void ReadJson(const std::string& bytes) {
    T value, again;
    if (FromJson(bytes, value)) Require(FromJson(ToJson(value), again));
}

template <class T>
void ReadMessagePack(const std::string& bytes) {
    T value, again;
    if (FromMessagePack(bytes, value)) Require(FromMessagePack(ToMessagePack(value), again));
}

void Decode(WebSocketCodec::Side side, const std::string& bytes) {
    WebSocketCodec codec(side);
    const size_t half = bytes.size() / 2;
    codec.Receive(bytes.substr(0, half));
    codec.Receive(bytes.substr(half));
    codec.TakeMessages();
    codec.TakeBytesToSend();
}

void OpenBundle(const std::string& bytes) {
    static const std::string file =
        (std::filesystem::temp_directory_path() / ("fuzzed-bundle-" + std::to_string(getpid()))).string();
    WriteFile(file, bytes);
    if (const auto bundle = Bundle::Open(file)) {
        for (const BundlePicture& picture : bundle->Contents().pictures) bundle->Read(picture);
        for (const BundleData& data : bundle->Contents().data) bundle->Read(data);
    }
}

/// Pages with a wrong checksum are passed over, so that nothing in them would ever be read.
std::string WithChecksums(std::string bytes) {
    constexpr size_t HeadSize = 27;
    for (size_t at = bytes.find("OggS"); at != std::string::npos; at = bytes.find("OggS", at + 1)) {
        auto* head = reinterpret_cast<unsigned char*>(&bytes[at]);
        const size_t rest = bytes.size() - at;
        if (rest < HeadSize || rest < HeadSize + head[HeadSize - 1]) break;
        unsigned char* body = head + HeadSize + head[HeadSize - 1];
        ogg_page page{head, body - head, body, std::accumulate(head + HeadSize, body, 0L)};
        if (rest >= static_cast<size_t>(page.header_len + page.body_len)) ogg_page_checksum_set(&page);
    }
    return bytes;
}

void PlaySound(const std::string& made) {
    const std::string bytes = WithChecksums(made);
    VorbisReader sound(bytes);
    std::vector<int16_t> samples(1 << 14);
    sound.Read(samples);
    sound.Seek(sound.Length() / 2);
    sound.Read(samples);
}

const std::map<std::string, std::function<void(const std::string&)>> Decoders{
    {"json",
     [](const std::string& bytes) {
         ReadJson<Value>(bytes);
         ReadJson<Fruit>(bytes);
     }},
    {"message_pack",
     [](const std::string& bytes) {
         ReadMessagePack<Value>(bytes);
         ReadMessagePack<Fruit>(bytes);
     }},
    {"web_socket",
     [](const std::string& bytes) {
         Decode(WebSocketCodec::Side::Client, bytes);
         Decode(WebSocketCodec::Side::Server, bytes);
     }},
    {"link", [](const std::string& bytes) { LinkValue(bytes, "deep_link_value"); }},
    {"bundle", OpenBundle},
    {"sound", PlaySound}};

}  // namespace
}  // namespace vantrel

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
    static const auto& decode = [] {
        const char* name = std::getenv("DECODER");
        const auto found = vantrel::Decoders.find(name ? name : "");
        if (found == vantrel::Decoders.end()) {
            std::fputs("DECODER must name one of", stderr);
            for (const auto& [known, unused] : vantrel::Decoders) std::fprintf(stderr, " %s", known.c_str());
            std::fputs("\n", stderr);
            std::exit(2);
        }
        return found->second;
    }();
    decode(std::string(reinterpret_cast<const char*>(bytes), size));
    return 0;
}
