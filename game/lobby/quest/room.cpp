#include "game/lobby/wing.h"

#include "framework/client/parts.h"
#include "game/lobby/quest/meta_quest_feature.h"
#include "game/lobby/quest/meta_quest_view.h"

namespace vantrel {

void OpenQuest(Parts& parts) {
    parts.AddFeature<MetaQuestFeature>(13);
    parts.AddComponents<MetaQuestView>();
}

}  // namespace vantrel
