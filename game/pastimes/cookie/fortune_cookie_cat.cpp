#include "game/pastimes/cookie/fortune_cookie_cat.h"

#include "framework/core/enum_names.h"
#include "framework/platform/feedback.h"

namespace vantrel {

void FortuneCookieCat::Say(const std::vector<std::string>& callouts, CatAnimations mood) {
    _animator->Play(EnumName(mood));
    if (mood == CatAnimations::Win) PlaySound("sfx_cookies_cat_voice_win");
    if (mood == CatAnimations::WinBig) PlaySound("sfx_cookies_cat_voice_superwin");
    if (mood == CatAnimations::Lose) PlaySound("sfx_cookies_cat_voice_lose");
    _bubble->Say(callouts);
}

}  // namespace vantrel
