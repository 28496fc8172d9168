#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <map>
#include <string>

#include "engine/bundles/bundle.h"
#include "engine/device/link_value.h"
#include "engine/net/web_socket_talk.h"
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

void Hear(WebSocketTalk::Side side, const std::string& bytes) {
    WebSocketTalk talk(side);
    const size_t half = bytes.size() / 2;
    talk.Receive(bytes.substr(0, half));
    talk.Receive(bytes.substr(half));
    talk.TakeMessages();
    talk.TakeBytesToSend();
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
         Hear(WebSocketTalk::Side::Client, bytes);
         Hear(WebSocketTalk::Side::Server, bytes);
     }},
    {"link", [](const std::string& bytes) { LinkValue(bytes, "deep_link_value"); }},
    {"bundle", OpenBundle}};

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
