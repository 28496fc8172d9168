#include "game/people/ranks/leaderboard_score_view.h"

#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "framework/core/running_services.h"
#include "game/people/profile/edit_profile_feature.h"
#include "game/people/ranks/leaderboard_feature.h"

namespace vantrel {

void LeaderboardScoreView::Show(size_t place, const PlayerScore& player, const std::string& score) {
    constexpr const char* medals[] = {"icon_medal_gold", "icon_medal_silver", "icon_medal_bronze"};
    AssetSource& assets = *Engine().assets;
    const auto* features = RunningServices::Find<FeatureResolver>();
    const bool isMe = features && features->Resolve<LeaderboardFeature>()->IsMe(player);
    const auto* profile = isMe ? features->Resolve<EditProfileFeature>() : nullptr;
    const Sprite* avatar = assets.FindSprite(profile ? profile->GetUserAvatar() : player.avatarName);
    const bool hasMedal = place <= std::size(medals);
    if (hasMedal) _medal->SetSprite(assets.FindSprite(medals[place - 1]));
    _medal->Object().SetActive(hasMedal);
    _place->Object().SetActive(!hasMedal);
    _place->SetText(std::to_string(place));
    _name->SetText(profile ? profile->GetUserName() : player.name);
    _score->SetText(score);
    _avatar->SetSprite(avatar ? avatar : assets.FindSprite("garden_blossom"));
    _mine->SetActive(isMe);
}

}  // namespace vantrel
