#pragma once

#include <memory>

#include "engine/text/text_layout.h"

namespace vantrel {

/// The pictures of a chat, shared by all its texts. Without them the texts show letters only.
using EmojiAsset = std::shared_ptr<const SpriteSet>;

}  // namespace vantrel
