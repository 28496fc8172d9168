#pragma once

#include "engine/base/event.h"

namespace vantrel {

class Label;

/// Raised after each change of any label's text. Only developers' tools listen.
inline Event<const Label&> OnAnyLabelChanged;

}  // namespace vantrel
