#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/records/value.h"
#include "standin/small_http_server.h"

namespace vantrel {

/// A player's game that subscribes to realtime channels. It shows a token first, and then names the channels
/// to attach or to detach.
class ChannelSubscriber : public SmallHttpServer::Peer {
public:
    /// All that a channel has now, as a list of `{"name", "data"}`. What was there before is not told again.
    using Look = std::function<Value::List(const std::string& channel)>;
    /// Gives the holder of a token what they may see, none when it is no token.
    using Admit = std::function<Look(const Value& token)>;

    explicit ChannelSubscriber(Admit admit) : _admit(std::move(admit)) {}

    bool Receive(const SmallHttpServer::Message& message) override;
    std::vector<SmallHttpServer::Message> TakeMessages() override;

private:
    const Admit _admit;
    Look _look;
    std::map<std::string, Value::List> _known;  ///< by channel
};

}  // namespace vantrel
