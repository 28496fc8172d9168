#pragma once

#include <string>
#include <string_view>

#include <google/protobuf/message.h>

namespace vantrel {

/// Messages of Protocol Buffers to and from bytes and JSON. What can't be read says so in the log, with the
/// message's name, and leaves the message as it was.
class ProtoSerializer {
public:
    static std::string EncodeJson(const google::protobuf::Message& message);
    /// Reads a message from JSON. Unknown fields are skipped.
    static bool DecodeJson(std::string_view text, google::protobuf::Message& message);
    /// Reads a message from bytes. What they lack stays in the message.
    static bool DecodeBytes(std::string_view bytes, google::protobuf::MessageLite& message);
};

}  // namespace vantrel
