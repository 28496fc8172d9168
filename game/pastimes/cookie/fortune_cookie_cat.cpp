#include "game/pastimes/cookie/fortune_cookie_cat.h"

#include "framework/core/enum_names.h"
#include "framework/platform/feedback.h"

namespace vantrel {

void FortuneCookieCat::Say(const std::vector<std::string>& callouts, CatMood mood) {
    _animator->Play(EnumName(mood));
    if (mood == CatMood::Win) PlaySound("sfx_cookies_cat_voice_win");
    if (mood == CatMood::WinBig) PlaySound("sfx_cookies_cat_voice_superwin");
    if (mood == CatMood::Lose) PlaySound("sfx_cookies_cat_voice_lose");
    _bubble->Say(callouts);
}

}  // namespace vantrel
