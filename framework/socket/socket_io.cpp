#include "framework/socket/socket_io.h"

#include "engine/records/json.h"
#include "engine/records/value.h"
#include "framework/net/http_service.h"

namespace vantrel {

namespace {

// Kinds of packets: the first digit belongs to Engine.IO, the second one to Socket.IO.
constexpr char Open = '0', Ping = '2', Pong[] = "3", Connect[] = "40", Disconnect[] = "41",
               ConnectError[] = "44", BinaryEvent[] = "45";

std::string AddressOf(const std::string& url, std::map<std::string, std::string> query) {
    query["EIO"] = "4";
    query["transport"] = "websocket";
    return WithQuery(url + "/socket.io/", query);
}

}  // namespace

SocketIo::SocketIo(const std::string& url, std::map<std::string, std::string> query)
    : _socket(AddressOf(url, std::move(query))) {}

std::vector<SocketIo::Event> SocketIo::Receive() {
    std::vector<Event> events;
    for (WebSocket::Message& message : _socket.Receive()) {
        if (!message.isBinary) {
            Read(message.data);
        } else if (!_announced.empty()) {
            events.push_back({std::exchange(_announced, {}), std::move(message.data)});
        }
    }
    return events;
}

void SocketIo::Read(const std::string& packet) {
    if (packet.starts_with(Open)) {
        _socket.Send(Connect);
    } else if (packet.starts_with(Ping)) {
        _socket.Send(Pong);
    } else if (packet.starts_with(Connect)) {
        Value answer;
        if (FromJson(packet.substr(2), answer) && answer.Find("sid")) _id = answer.Find("sid")->Text();
    } else if (packet.starts_with(Disconnect)) {
        _hasLeft = true;
    } else if (packet.starts_with(ConnectError)) {
        // 44{"message":"..."}
        Value reason;
        const bool hasMessage = FromJson(packet.substr(2), reason) && reason.Find("message");
        _refusal = hasMessage ? reason.Find("message")->Text() : "no reason given";
        _hasLeft = true;
    } else if (packet.starts_with(BinaryEvent)) {
        // 451-["push",{"_placeholder":true,"num":0}]
        Value event;
        const size_t json = packet.find('[');
        const bool isEvent = json != std::string::npos && FromJson(packet.substr(json), event) &&
                             !event.As<Value::List>()->empty();
        _announced = isEvent ? event.As<Value::List>()->front().Text() : "";
    }
}

void SocketIo::Emit(const std::string& name, std::string attachment) {
    const Value event(Value::List{name, Value::Map{{"_placeholder", true}, {"num", 0}}});
    _socket.Send(std::string(BinaryEvent) + "1-" + ToJson(event));
    _socket.Send(std::move(attachment), true);
}

}  // namespace vantrel
