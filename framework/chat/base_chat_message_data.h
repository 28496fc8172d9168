#pragma once

#include <cstdint>
#include <string>

#include <boost/describe/class.hpp>

namespace vantrel {

/// What somebody has said. Rooms that know more of it derive from it.
struct BaseChatMessageData {
    int32_t UserId = 0;
    std::string Message, UserName;
    std::string ProfilePictureId;
    std::string Fbuid;  ///< the sender's name in the social network
    int32_t Level = 0;
    bool IsUserOwnMessage = false;
};
BOOST_DESCRIBE_STRUCT(BaseChatMessageData, (),
                      (UserId, Message, UserName, ProfilePictureId, Fbuid, Level, IsUserOwnMessage))

}  // namespace vantrel
