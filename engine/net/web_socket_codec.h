#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace vantrel {

/// The frames of a WebSocket after its handshake, without the connection itself: bytes that arrive become
/// messages, and messages become bytes to send.
class WebSocketCodec {
public:
    struct Message {
        std::string data;
        bool isBinary = false;
    };
    enum class Side { Client, Server };
    static constexpr size_t MaxMessageBytes = 4u << 20;

    explicit WebSocketCodec(Side side) : _side(side) {}

    void Receive(std::string_view bytes);
    std::vector<Message> TakeMessages() { return std::exchange(_messages, {}); }

    void Send(const Message& message) { WriteFrame(message.isBinary ? Binary : Text, message.data); }
    void Ping() { WriteFrame(PingFrame, {}); }
    void Close(uint16_t statusCode);
    /// The bytes to send now, pongs among them.
    std::string TakeBytesToSend() { return std::exchange(_toSend, {}); }

    /// Whether one side has sent a close frame, or the peer an invalid one.
    bool IsOver() const { return !_fault.empty(); }
    const std::string& Fault() const { return _fault; }

    /// The "Sec-WebSocket-Accept" that belongs to a client's "Sec-WebSocket-Key".
    static std::string AcceptKey(const std::string& key);

private:
    enum Opcode : uint8_t {
        Continuation = 0,
        Text = 1,
        Binary = 2,
        CloseFrame = 8,
        PingFrame = 9,
        PongFrame = 10
    };

    /// Reads the next frame. False while it has not arrived whole.
    bool ReadFrame();
    void HandleFrame(Opcode opcode, bool isFin, std::string data);
    void WriteFrame(Opcode opcode, std::string_view data);

    const Side _side;
    std::string _received, _toSend, _fault;
    Message _unfinished;
    bool _isUnfinished = false;
    std::vector<Message> _messages;
};

}  // namespace vantrel
