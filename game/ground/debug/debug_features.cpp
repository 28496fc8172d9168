/*
 * Keeps the testers' switches and asks for the kind of build at each question, not when a switch
 * is set. `AreFeaturesActive` rests on a flag in memory, while the skips are read by `LoadData`
 * and stored by `SetSkip`.
 */
#include "game/ground/debug/debug_features.h"

#include "engine/storage/preferences.h"
#include "framework/core/config_resolver.h"

namespace vantrel {

namespace {

// In the order of `DebugSkip`, whose value is the index here and in `_skips`; all three must
// change together.
constexpr const char* Keys[] = {"Debug_SkipLobbyPopups", "Debug_GameplayLobbyAnimation", "Debug_SkipAd"};

}  // namespace

bool DebugActivateFeature::AreFeaturesActive() const {
    return _areFeaturesActive && Configs()->IsForTesters();
}

void DebugSkipAnimationFeature::LoadData() {
    // Only a stored 1 switches a skip on.
    for (size_t i = 0; i < _skips.size(); ++i) _skips[i] = _preferences.GetInt(Keys[i]) == 1;
}

bool DebugSkipAnimationFeature::Skips(DebugSkip what) const {
    return _skips[static_cast<size_t>(what)] && Configs()->IsForTesters();
}

void DebugSkipAnimationFeature::SetSkip(DebugSkip what, bool skips) {
    _skips[static_cast<size_t>(what)] = skips;
    // A bool is stored as 1 or 0, which is what `LoadData` compares with.
    _preferences.SetInt(Keys[static_cast<size_t>(what)], skips);
    _preferences.Save();
}

}  // namespace vantrel
