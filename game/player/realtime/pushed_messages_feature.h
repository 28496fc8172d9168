#pragma once

#include <boost/describe/class.hpp>
#include <string>

#include "framework/core/feature_resolver.h"
#include "game/ground/debug/tester_commands.h"

namespace vantrel {

struct PushedMessage {
    std::string title, text;
};
BOOST_DESCRIBE_STRUCT(PushedMessage, (), (title, text))

/// Shows what the server has to say to those who play at that moment. It waits until they are in the lobby.
class PushedMessagesFeature : public BaseFeature, public ITesterCommands {
public:
    std::vector<TesterCommand> Commands() override;

protected:
    void Initialize() override;

private:
    void Show(const PushedMessage& message) const;

    Subscription _messages;
};

}  // namespace vantrel
