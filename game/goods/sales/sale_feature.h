#pragma once

#include <memory>
#include <optional>

#include "engine/base/event.h"
#include "framework/core/config_resolver.h"
#include "framework/core/feature_resolver.h"
#include "game/goods/occasions/lobby_popup_source.h"
#include "game/goods/sales/sale_config.h"
#include "game/goods/sales/sale_records.h"
#include "game/ground/clock/stored_time.h"
#include "game/ground/debug/tester_commands.h"
#include "game/player/user/user_state_feature.h"

namespace vantrel {

class Timer;

/// Offers one of the shop's products in a popup of its own, for a limited time.
///
/// A sale with a duration comes once in a player's life. One without lasts as long as its window is open, and
/// begins anew with the next one.
class BaseSaleFeature : public BaseFeature, public ILobbyPopupSource, public IKeepsTimes {
public:
    /// Raised when the sale has begun or ended, or was bought from.
    Event<> OnStateUpdated;
    /// Raised just before the purchase is saved, for those who give something with it.
    Event<const BaseSaleConfig&> OnPurchased;

    /// What is for sale, none when there is nothing.
    virtual const BaseSaleConfig* Config() const = 0;

    bool IsAvailable() const { return _window && PurchasesLeft() > 0; }
    int PurchasesLeft() const;
    /// How long the sale still lasts, none for one that never ends.
    std::optional<int64_t> GetExpiresAtTime() const;

    /// Begins and ends the sale, whenever the player comes into the lobby.
    void CheckEventSchedule() override;
    /// Shows the sale, once in a run of the game.
    void CheckAndShowPopup() override;
    LobbyTurn Turn() const override { return LobbyTurn::Sales; }
    void ShowSalePopup();
    /// Lets a sale that comes once come again.
    void Reset();

    std::vector<StoredTime> StoredTimes() override;
    void Dispose() override;

protected:
    void Initialize() override;
    virtual SaleData& Data() const = 0;

private:
    struct Window {
        UtcTime end;
        bool isAllWeek = false;
    };
    std::optional<Window> FindWindow() const;
    void RestartEvent(const Window& window);
    void SetPurchased();

    std::optional<Window> _window;  ///< while the sale runs
    std::shared_ptr<Timer> _timer;
    bool _shown = false;
};

template <class TConfig, SaleData SaleRecord::*Place>
class SaleFeatureOf : public BaseSaleFeature {
public:
    const BaseSaleConfig* Config() const override { return Configs()->template GetConfig<TConfig>(); }

protected:
    SaleData& Data() const override {
        return GetFeature<UserStateFeature>()->template Part<SaleRecord>().*Place;
    }
};

class StarterSaleFeature : public SaleFeatureOf<StarterSaleConfig, &SaleRecord::firstTimeSaleData>,
                           public ITesterCommands {
public:
    std::vector<TesterCommand> Commands() override {
        return {{"reset_onetimesale", "the starter's sale may come again",
                 [this](const std::string&) { Reset(); }}};
    }
};
class LunarSaleFeature : public SaleFeatureOf<LunarSaleConfig, &SaleRecord::lunarSaleData> {
public:
    LobbyTurn Turn() const override { return LobbyTurn::LunarSale; }
};
class BlossomSaleFeature : public SaleFeatureOf<BlossomSaleConfig, &SaleRecord::blossomData> {};

/// All sales, in the order of their turns.
std::vector<BaseSaleFeature*> AllSales(const FeatureResolver& features);

}  // namespace vantrel
