#include "game/people/ranks/leaderboard_score_view.h"

#include "engine/animation/tweens.h"
#include "engine/bundles/asset_source.h"
#include "engine/scene/scene.h"
#include "framework/core/running_services.h"
#include "framework/ui/localized_text.h"
#include "game/goods/rewards/package_view_v2.h"
#include "game/people/profile/edit_profile_feature.h"
#include "game/people/ranks/leaderboard_feature.h"

namespace vantrel {

void LeaderboardScoreView::Show(size_t place, const PlayerScore& player, const std::string& score,
                                const Items& prize) {
    constexpr const char* medals[] = {"icon_medal_gold", "icon_medal_silver", "icon_medal_bronze"};
    const bool hasMedal = place <= std::size(medals);
    if (hasMedal) _positionBackground->SetSprite(Engine().assets->FindSprite(medals[place - 1]));
    _positionBackground->Object().SetActive(hasMedal);
    _positionLabel->Object().SetActive(!hasMedal);
    _positionLabel->SetText(std::to_string(place));
    _scoreLabel->SetText(score);
    if (const SceneObject* cards = Object().Find("prize")) cards->Get<PackageViewV2>()->Show(prize);
    _userId = player.userId;
    auto* features = RunningServices::Find<FeatureResolver>();
    _currentPlayerBackground->SetActive(features->Resolve<LeaderboardFeature>()->IsMe(player));
    _profiles = features->Resolve<EditProfileFeature>()->OnManyProfilesFetched.Add([this] {
        if (!IsGone()) ShowProfile();  // until the frame ends, a row that is destroyed still listens
    });
    ShowProfile();
}

void LeaderboardScoreView::ShowProfile() {
    const auto* profiles = RunningServices::Find<FeatureResolver>()->Resolve<EditProfileFeature>();
    PlayerProfileData profile;
    const bool isKnown = _userId.empty() || profiles->TryGetPlayerProfileData(_userId, profile);
    _profileDataGroup->SetActive(isKnown);
    _skeletonGroup->SetActive(!isKnown);
    if (!isKnown) return;
    _playerNameLabel->SetText(_userId.empty() ? Localized("Guest") : profiles->GetPlayerName(_userId));
    _playerIcon->SetSprite(Engine().assets->FindSprite(profiles->GetAvatarByName(profile.profilePicture)));
    _frame->SetSprite(Engine().assets->FindSprite(profiles->GetFrameByName(profile.profileFrame)));
}

void LeaderboardScoreView::ShowResults(const std::vector<ResultPlayerScore>& results,
                                       const std::function<std::string(int score)>& scoreText) {
    constexpr float pitch = 134, fadeTime = 0.35f, interval = 0.22f;
    for (size_t i = 0; i < results.size(); ++i) {
        SceneObject& row = Object().Copy(Object().Parent());
        row.Get<LeaderboardScoreView>()->Show(results[i].place + 1, results[i].player,
                                              scoreText(results[i].player.score), results[i].prize);
        row.Rect()->SetAnchoredPosition({0, -pitch * static_cast<float>(i)});
        row.SetLocalScale(0);
        Engine()
            .tweens->Scale(row, 1, fadeTime)
            ->SetEase(Ease::OutBack)
            ->SetDelay(interval * static_cast<float>(results.size() - i));
    }
    Object().SetActive(false);
}

}  // namespace vantrel
