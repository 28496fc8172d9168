/*
 * Gives the families of special tiles their shared means: sound and vibration, skipped when the
 * service isn't running, and the freeing of a tile.
 */
#include "game/special/tile_family.h"

#include "framework/core/running_services.h"
#include "framework/platform/sound_service.h"
#include "framework/platform/vibration_service.h"

namespace vantrel {

void TileFamily::PlaySound(const std::string& name) {
    if (auto* sound = RunningServices::Find<SoundService>()) sound->LoadAndPlaySound(name);
}

void TileFamily::Vibrate(VibrationTarget target) {
    if (auto* vibration = RunningServices::Find<VibrationService>()) vibration->Vibrate(target);
}

void TileFamily::Free(TileItemView& tile, SpecialTileEffect effect) {
    // The effect's look goes first, then the board hears of it, and onChange comes last, when both
    // are done.
    if (SceneObject* look = tile.Look(effect)) look->Destroy();
    _field.board.TellFreed(tile);
    _field.onChange();
}

}  // namespace vantrel
