/*
 * Frees the block that a target and its references share.
 */
#include "engine/base/ref.h"

namespace vantrel {

void Tracked::ControlBlock::Delete(ControlBlock* block) { delete block; }

}  // namespace vantrel
