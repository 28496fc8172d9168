#include "framework/messages/proto_serializer.h"

#include <memory>

#include <google/protobuf/util/json_util.h>

#include "framework/core/debugger.h"

namespace vantrel {

namespace util = google::protobuf::util;

std::string ProtoSerializer::EncodeJson(const google::protobuf::Message& message) {
    std::string text;
    if (!util::MessageToJsonString(message, &text).ok())
        Debugger::LogError("a message can't be written as JSON", message.GetTypeName());
    return text;
}

bool ProtoSerializer::DecodeJson(std::string_view text, google::protobuf::Message& message) {
    const std::unique_ptr<google::protobuf::Message> read(message.New());
    util::JsonParseOptions options;
    options.ignore_unknown_fields = true;
    const bool isRead = util::JsonStringToMessage({text.data(), text.size()}, read.get(), options).ok();
    if (isRead) {
        message.MergeFrom(*read);
    } else {
        Debugger::LogError("a message can't be read from JSON", message.GetTypeName());
    }
    return isRead;
}

bool ProtoSerializer::DecodeBytes(std::string_view bytes, google::protobuf::MessageLite& message) {
    const std::unique_ptr<google::protobuf::MessageLite> read(message.New());
    const bool isRead = read->ParseFromArray(bytes.data(), static_cast<int>(bytes.size()));
    if (isRead) {
        message.CheckTypeAndMergeFrom(*read);
    } else {
        Debugger::LogError("a message can't be read", message.GetTypeName());
    }
    return isRead;
}

}  // namespace vantrel
