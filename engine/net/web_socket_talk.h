#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace vantrel {

/// What both ends of a WebSocket say to each other once the line is open, without the line itself: bytes that
/// arrive become messages, and messages become bytes to send.
class WebSocketTalk {
public:
    struct Message {
        std::string data;
        bool isBinary = false;
    };
    enum class Side { Client, Server };
    static constexpr size_t MaxMessageBytes = 4u << 20;

    explicit WebSocketTalk(Side side) : _side(side) {}

    void Receive(std::string_view bytes);
    std::vector<Message> TakeMessages() { return std::exchange(_messages, {}); }

    void Send(const Message& message) { Say(message.isBinary ? Binary : Text, message.data); }
    /// Asks the other side for a sign of life.
    void Ping() { Say(PingSign, {}); }
    void Close(uint16_t reason);
    /// The bytes to send now, answers to the other side among them.
    std::string TakeBytesToSend() { return std::exchange(_toSend, {}); }

    /// Whether one side has said goodbye, or something that makes no sense.
    bool IsOver() const { return !_fault.empty(); }
    const std::string& Fault() const { return _fault; }

    /// The server's answer to the key with which a client has greeted it.
    static std::string AnswerTo(const std::string& key);

private:
    enum Sign : uint8_t { More = 0, Text = 1, Binary = 2, CloseSign = 8, PingSign = 9, PongSign = 10 };

    /// Reads the next piece of a message. False while it has not arrived whole.
    bool ReadPiece();
    void Hear(Sign sign, bool isLast, std::string data);
    void Say(Sign sign, std::string_view data);

    const Side _side;
    std::string _arrived, _toSend, _fault;
    Message _unfinished;
    bool _isUnfinished = false;
    std::vector<Message> _messages;
};

}  // namespace vantrel
