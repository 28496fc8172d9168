#pragma once

#include <functional>
#include <string>

#include "framework/chat/emoji_asset.h"
#include "framework/core/base_service.h"
#include "framework/core/result.h"

namespace vantrel {

struct ChatConfig : BaseServiceConfig {
    std::string _emojiAssetName;         ///< serves where a chat names another set, and that is missing
    std::string _emojiLookupCacheAsset;  ///< a view that is shown for a moment at the start; empty for none
    int _maxCachedMessaged = 0;

    int MaxCachedMessages() const { return _maxCachedMessaged; }
};
BOOST_DESCRIBE_STRUCT(ChatConfig, (BaseServiceConfig),
                      (_emojiAssetName, _emojiLookupCacheAsset, _maxCachedMessaged))

/// The service that chats ask, whatever room they are.
class IChatService : public ConfiguredService<ChatConfig> {
public:
    using ConfiguredService::Config;

    virtual void LoadEmojiAsset(const std::string& emojiAssetName,
                                std::function<void(const ResultOf<EmojiAsset>&)> callback) = 0;
};

/// Brings the emoji of chats out of the content. Their first use costs a moment, which it can take at the
/// start, while nobody looks.
class ChatService : public IChatService {
public:
    void LoadEmojiAsset(const std::string& emojiAssetName,
                        std::function<void(const ResultOf<EmojiAsset>&)> callback) override;

    void Dispose() override;

protected:
    void Initialize() override;

private:
    void WarmUp();

    Subscription _contentReady;
};

}  // namespace vantrel
