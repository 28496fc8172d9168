#pragma once

#include "framework/ui/extended_button.h"

namespace vantrel {

/// A green button may be pressed; for as long as it may not, it is grey.
void SetOffered(ExtendedButton& button, bool isOffered);

}  // namespace vantrel
