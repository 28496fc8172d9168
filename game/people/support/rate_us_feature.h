#pragma once

#include <string>

#include "framework/core/config.h"
#include "framework/core/feature_resolver.h"
#include "framework/core/result.h"
#include "game/goods/occasions/lobby_popup_source.h"

namespace vantrel {

struct RateUsConfig : BaseFeatureConfig {
    int MinStarsForRating = 5;
    int ShowAtLevel = 20, EveryNLevels = 50;  ///< unless the server says otherwise
};
BOOST_DESCRIBE_STRUCT(RateUsConfig, (BaseFeatureConfig), (MinStarsForRating, ShowAtLevel, EveryNLevels))

/// Asks now and then how the player likes the game, until there is an answer. Who is happy is led to the
/// store, and everybody else may say what is wrong.
class RateUsFeature : public BaseFeature, public ILobbyPopupSource {
public:
    /// Asks in the lobby, at most once in each run of the game.
    void CheckAndShowPopupIfReady();
    void CheckAndShowPopup() override { CheckAndShowPopupIfReady(); }
    LobbyTurn Turn() const override { return LobbyTurn::Rating; }
    bool WaitsForBetterMoment() const override { return true; }
    /// Plans the next question, now that the player sees this one.
    void SetSeen();
    /// Whether the player is happy.
    bool OnStarsGiven(int stars);
    void SubmitFeedback(const std::string& feedback, Done onComplete);

private:
    void ShowPopup();
    RateUsConfig Config() const;

    bool _shown = false;
};

}  // namespace vantrel
