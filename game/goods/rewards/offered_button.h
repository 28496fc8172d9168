#pragma once

#include "framework/ui/extended_button.h"

namespace vantrel {

/// Lets the player press a button, or makes it grey for as long as they may not; `face` is how it looks else.
void SetOffered(ExtendedButton& button, bool isOffered, const char* face = "btn_go");

/// Takes a button away while something else comes first, and lets it jump in afterwards. Grey, it would say
/// that the player can't go on.
void SetThere(ExtendedButton& button, bool isThere);

}  // namespace vantrel
