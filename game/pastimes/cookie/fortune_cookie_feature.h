#pragma once

#include "framework/core/config.h"
#include "framework/core/feature_resolver.h"
#include "game/goods/notices/pastime_icon.h"
#include "game/goods/occasions/feature_unlock.h"
#include "game/goods/occasions/lobby_popup_source.h"
#include "game/ground/clock/stored_time.h"
#include "game/ground/debug/tester_commands.h"
#include "game/pastimes/cookie/fortune_cookie_records.h"
#include "game/player/content/content_cycle.h"

namespace vantrel {

struct FortuneCookieConfig : BaseFeatureConfig {
    int CookiesPerRound = 4;
};
BOOST_DESCRIBE_STRUCT(FortuneCookieConfig, (BaseFeatureConfig), (CookiesPerRound))

/// The fortune cookies: one game a day is free, each further one costs coins.
class FortuneCookieFeature : public BaseFeature,
                             public IPastime,
                             public ILobbyPopupSource,
                             public IFeatureUnlock,
                             public IKeepsTimes,
                             public ITesterCommands {
public:
    /// Whether there are games: the server has rounds with prizes, and their time is not over.
    bool IsEnabled() const;
    const FortuneCookieGameContentV2* FortuneCookieGameContent() const;
    int CookiesPerRound() const;
    /// How long the player waits for the next free game; 0 or less when it is there.
    int64_t GetNextFreeTimeLeft() const;
    /// How many seconds are left until the server has new rules.
    int64_t GetFeatureExpiresAtTime() const;

    /// Pays for a game. False when there are too few coins. Until its first cookie is broken nothing is lost:
    /// a free game is still there when this one ends before, and coins come back.
    bool TryPlay();
    /// The number under which the game that was paid last is counted.
    int64_t GameId() const { return Data().gameId; }
    /// Pays the cat, which gives back what it has taken.
    bool TryContinue(int price, const Items& basket);

    /// Keeps what the player has won with one more cookie: a game that ends in between pays it at the next
    /// start. None once the cat has come.
    void KeepBasket(const Items& basket);
    /// Pays the basket and reports it, whenever that is.
    void ClaimBasket();

    /// Offer to pay a game or the cat with an advertisement, so many times in a cycle, or in a game. Calls
    /// back when that was done; for a game, also when it was not.
    bool IsAdPlayAllowed() const;
    void PlayOnWatchAd(Done onWatched);
    bool IsAdContinueAllowed() const;
    void ContinueOnWatchAd(const Items& basket, std::function<void()> onContinue);

    /// Looks what the server says now, whenever the player comes into the lobby. A new cycle begins with a
    /// free game, and with new numbers.
    void CheckEventSchedule() override;
    /// Invites to the free game, once in a run of the game.
    void CheckAndShowPopupIfReady();
    void CheckAndShowPopup() override { CheckAndShowPopupIfReady(); }
    LobbyTurn Turn() const override { return LobbyTurn::FortuneCookie; }
    bool WillBeUnlocked(int& levelsLeft, int& unlockThreshold) const override;
    std::string UnlockIcon() const override { return "icon_fortune"; }
    void ShowFortuneCookiePopup();
    PastimeSign Sign() const override;
    void OnLobbyIconClick() override { ShowFortuneCookiePopup(); }
    /// Shows how it goes.
    void ShowInfoPopup();
    /// Shows how it goes over a first game, unasked.
    void ShowFirstTimeInfo();

    /// Makes the next game free, and lets all advertisements be watched again.
    void Reset();
    std::vector<StoredTime> StoredTimes() override;
    std::vector<TesterCommand> Commands() override;
    /// Whether testers play, who may look into whole cookies.
    bool IsForTesters() const;

protected:
    void Initialize() override;

private:
    FortuneCookieData& Data() const;
    /// What a game costs, and which free one comes after it, is agreed on when the player presses the button.
    int AgreeOnGame();
    void ReplaceBasket(const Items& basket);
    void BeginGame(int playPrice, int price, bool watchedAd);

    ContentCycle _cycle;
    int64_t _freeTimeAfterGame = 0;
    bool _showed = false;  ///< whether the free game was offered in this run
};

}  // namespace vantrel
