#include "engine/base/ref.h"

namespace vantrel {

void Tracked::Life::Delete(Life* life) { delete life; }

}  // namespace vantrel
