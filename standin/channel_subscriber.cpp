/*
 * Turns a client's attach and detach requests into a stream of news. The first message must win a
 * look from `_admit`; later ones change `_known`, and TakeMessages compares each attached channel
 * with what it held the last time.
 */
#include "standin/channel_subscriber.h"

#include "engine/base/contains.h"
#include "engine/records/json.h"

namespace vantrel {

bool ChannelSubscriber::Receive(const SmallHttpServer::Message& message) {
    constexpr size_t mostChannels = 100;
    Value said;
    if (!FromJson(message.data, said)) return false;
    if (!_look) {
        _look = _admit(said);
        return _look != nullptr;
    }
    // A channel that is already attached keeps its stored state, so attaching twice loses no news.
    if (const Value* channel = said.Find("attach"); channel && _known.size() < mostChannels)
        _known.try_emplace(std::string(channel->Text()), _look(std::string(channel->Text())));
    if (const Value* channel = said.Find("detach")) _known.erase(std::string(channel->Text()));
    return true;
}

std::vector<SmallHttpServer::Message> ChannelSubscriber::TakeMessages() {
    std::vector<SmallHttpServer::Message> news;
    for (auto& [channel, known] : _known) {
        Value::List now = _look(channel);
        for (const Value& item : now) {
            if (Contains(known, item)) continue;
            const Value message(
                Value::Map{{"channel", channel}, {"name", *item.Find("name")}, {"data", *item.Find("data")}});
            news.push_back({ToJson(message)});
        }
        // The new list replaces the old one whole, so an item that went away and comes back is
        // told again.
        known = std::move(now);
    }
    return news;
}

}  // namespace vantrel
