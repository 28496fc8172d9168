#include "game/pastimes/cookie/fortune_cookie_cat.h"

#include "engine/animation/tweens.h"
#include "engine/base/random.h"
#include "engine/scene/scene.h"
#include "framework/core/enum_names.h"
#include "framework/platform/feedback.h"

namespace vantrel {

void FortuneCookieCat::Say(const std::vector<std::string>& callouts, CatMood mood) {
    _animator->Play(EnumName(mood));
    if (mood == CatMood::Win) PlaySound("sfx_cookies_cat_voice_win");
    if (mood == CatMood::WinBig) PlaySound("sfx_cookies_cat_voice_superwin");
    if (mood == CatMood::Lose) PlaySound("sfx_cookies_cat_voice_lose");
    std::vector<std::string> fresh = callouts;
    if (fresh.size() > 1) std::erase(fresh, _lastSaid);
    _bubble->SetActive(!fresh.empty());
    if (fresh.empty()) return;
    _lastSaid = fresh[static_cast<size_t>(Engine().decoration->Range(0, static_cast<int>(fresh.size())))];
    _callout->Translate(_lastSaid);
    Engine().tweens->KillTarget(*_bubble);
    _bubble->SetLocalScale(0.5f);
    Engine().tweens->Scale(*_bubble, 1, 0.3f)->SetEase(Ease::OutBack);
}

}  // namespace vantrel
