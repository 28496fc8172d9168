#include "engine/net/web_socket_codec.h"

#include <openssl/evp.h>
#include <openssl/rand.h>
#include <openssl/sha.h>

namespace vantrel {

namespace {

constexpr uint8_t Fin = 0x80, Masked = 0x80;
constexpr size_t MaxControlBytes = 125;  ///< of a ping, pong or close frame

uint64_t BigEndian(std::string_view bytes) {
    uint64_t value = 0;
    for (const char byte : bytes) value = value << 8 | static_cast<uint8_t>(byte);
    return value;
}

void AppendBigEndian(std::string& to, uint64_t value, int bytes) {
    for (int i = bytes - 1; i >= 0; --i) to += static_cast<char>(value >> (8 * i));
}

void Mask(std::string& data, std::string_view mask) {
    for (size_t i = 0; i < data.size(); ++i) data[i] = static_cast<char>(data[i] ^ mask[i % 4]);
}

}  // namespace

std::string WebSocketCodec::AcceptKey(const std::string& key) {
    const std::string text = key + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
    unsigned char hash[SHA_DIGEST_LENGTH], answer[32];
    SHA1(reinterpret_cast<const unsigned char*>(text.data()), text.size(), hash);
    const int length = EVP_EncodeBlock(answer, hash, sizeof hash);
    return {reinterpret_cast<const char*>(answer), static_cast<size_t>(length)};
}

void WebSocketCodec::Receive(std::string_view bytes) {
    _received += bytes;
    while (!IsOver() && ReadFrame()) {
    }
}

bool WebSocketCodec::ReadFrame() {
    if (_received.size() < 2) return false;
    const auto first = static_cast<uint8_t>(_received[0]), second = static_cast<uint8_t>(_received[1]);
    const bool isMasked = (second & Masked) != 0;
    size_t at = 2;
    uint64_t length = second & 0x7f;
    if (length > MaxControlBytes) {
        const size_t lengthBytes = length == 126 ? 2 : 8;
        if (_received.size() < at + lengthBytes) return false;
        length = BigEndian(std::string_view(_received).substr(at, lengthBytes));
        at += lengthBytes;
    }
    // Only clients mask their frames, and always do. No extension uses the reserved bits. Control frames are
    // short and never fragmented.
    const int opcode = first & 0x0f;
    const bool isKnown = opcode <= Binary || (opcode >= CloseFrame && opcode <= PongFrame &&
                                              length <= MaxControlBytes && (first & Fin) != 0);
    if (isMasked != (_side == Side::Server) || (first & 0x70) != 0 || !isKnown) {
        _fault = "invalid frame header";
        return false;
    }
    if (length > MaxMessageBytes || _unfinished.data.size() + length > MaxMessageBytes) {
        _fault = "message too long";
        return false;
    }
    const size_t maskBytes = isMasked ? 4 : 0;
    if (_received.size() < at + maskBytes + length) return false;
    std::string data = _received.substr(at + maskBytes, length);
    if (isMasked) Mask(data, std::string_view(_received).substr(at, maskBytes));
    _received.erase(0, at + maskBytes + length);
    HandleFrame(static_cast<Opcode>(opcode), (first & Fin) != 0, std::move(data));
    return true;
}

void WebSocketCodec::HandleFrame(Opcode opcode, bool isFin, std::string data) {
    if (opcode == CloseFrame) {
        WriteFrame(CloseFrame, data.substr(0, 2));
        _fault = "closed by peer";
        if (data.size() >= 2) _fault += ", status code " + std::to_string(BigEndian(data.substr(0, 2)));
    } else if (opcode == PingFrame) {
        WriteFrame(PongFrame, data);
    } else if (opcode != PongFrame) {
        if ((opcode == Continuation) != _isUnfinished) {
            _fault = _isUnfinished ? "continuation frame expected" : "unexpected continuation frame";
            return;
        }
        if (opcode != Continuation) _unfinished.isBinary = opcode == Binary;
        _unfinished.data += data;
        _isUnfinished = !isFin;
        if (isFin) _messages.push_back(std::exchange(_unfinished, {}));
    }
}

void WebSocketCodec::WriteFrame(Opcode opcode, std::string_view data) {
    const uint8_t mask = _side == Side::Client ? Masked : 0;
    _toSend += static_cast<char>(Fin | opcode);
    if (data.size() <= MaxControlBytes) {
        _toSend += static_cast<char>(mask | data.size());
    } else if (data.size() <= 0xffff) {
        _toSend += static_cast<char>(mask | 126);
        AppendBigEndian(_toSend, data.size(), 2);
    } else {
        _toSend += static_cast<char>(mask | 127);
        AppendBigEndian(_toSend, data.size(), 8);
    }
    if (!mask) {
        _toSend += data;
        return;
    }
    std::string key(4, '\0'), hidden(data);
    RAND_bytes(reinterpret_cast<unsigned char*>(key.data()), 4);
    Mask(hidden, key);
    _toSend += key + hidden;
}

void WebSocketCodec::Close(uint16_t statusCode) {
    std::string data;
    AppendBigEndian(data, statusCode, 2);
    WriteFrame(CloseFrame, data);
    _fault = "closed";
}

}  // namespace vantrel
