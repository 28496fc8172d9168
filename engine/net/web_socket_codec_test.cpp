#include "engine/net/web_socket_codec.h"

#include <gtest/gtest.h>

#include <random>

namespace vantrel {
namespace {

using Side = WebSocketCodec::Side;

TEST(WebSocketCodecTest, MessagesArriveAsTheyWereSent) {
    WebSocketCodec client(Side::Client), server(Side::Server);
    for (const size_t length : {0u, 125u, 126u, 65535u, 65536u, 300000u}) {
        for (auto [from, to] : {std::pair(&client, &server), std::pair(&server, &client)}) {
            const std::string text(length, 'a');
            from->Ping();
            from->Send({text, length % 2 == 0});
            const std::string bytes = from->TakeBytesToSend();
            for (size_t at = 0; at < bytes.size(); at += 1000) to->Receive(bytes.substr(at, 1000));
            const auto heard = to->TakeMessages();
            ASSERT_EQ(heard.size(), 1u) << length << to->Fault();
            EXPECT_EQ(heard[0].data, text);
            EXPECT_EQ(heard[0].isBinary, length % 2 == 0);
            from->Receive(to->TakeBytesToSend());  // the answer to the ping
            EXPECT_FALSE(from->IsOver());
        }
    }
    client.Close(1000);
    server.Receive(client.TakeBytesToSend());
    EXPECT_EQ(server.Fault(), "closed by peer, status code 1000");
    EXPECT_EQ(WebSocketCodec::AcceptKey("dGhlIHNhbXBsZSBub25jZQ=="), "s3pPLMBiTxaQ9kYGzzhZRbK+xOo=");
}

TEST(WebSocketCodecTest, BytesThatBreakTheRulesEndTheConnection) {
    // Three megabytes, which the next frame continues.
    const std::string fragment = std::string("\x7f\0\0\0\0\0\x30\0\0", 9) + std::string(3u << 20, 'x');
    const struct {
        const char* name;
        std::string bytes;
        std::string heard;  ///< before the end
    } cases[] = {{"in two fragments", {"\x01\x01x\x80\x01y", 6}, "xy"},
                 {"a ping between the fragments", {"\x01\x01x\x89\x00\x80\x01y", 8}, "xy"},
                 {"masked by a server",
                  {"\x81\x81"
                   "abcdx",
                   7},
                  ""},
                 {"endless", {"\x82\x7f\x7f\xff\xff\xff\xff\xff\xff\xff", 10}, ""},
                 {"endless in fragments", '\x01' + fragment + '\0' + fragment, ""},
                 {"an unknown opcode", {"\x83\x01x", 3}, ""},
                 {"a fragmented ping", {"\x09\x01x", 3}, ""},
                 {"a ping that is too long", "\x89\x7e\x01\x01" + std::string(257, 'x'), ""},
                 {"a continuation of nothing", {"\x80\x01y", 3}, ""},
                 {"one message inside another", {"\x01\x01x\x81\x01y", 6}, ""}};
    for (const auto& [name, bytes, expected] : cases) {
        WebSocketCodec client(Side::Client);
        client.Receive(bytes);
        std::string heard;
        for (const auto& message : client.TakeMessages()) heard += message.data;
        EXPECT_EQ(heard, expected) << name;
        EXPECT_EQ(client.IsOver(), expected.empty()) << name;
    }
    std::mt19937 chance(1);
    for (int i = 0; i < 20000; ++i) {
        WebSocketCodec client(Side::Client);
        std::string bytes(chance() % 40, '\0');
        for (char& byte : bytes) byte = static_cast<char>(chance());
        client.Receive(bytes);
    }
}

}  // namespace
}  // namespace vantrel
