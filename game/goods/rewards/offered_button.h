#pragma once

#include "framework/ui/extended_button.h"

namespace vantrel {

/// For as long as a button may not be pressed it is grey; `face` is how it looks else.
void SetOffered(ExtendedButton& button, bool isOffered, const char* face = "btn_go");

}  // namespace vantrel
