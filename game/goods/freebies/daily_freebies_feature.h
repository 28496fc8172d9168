#pragma once

#include <memory>

#include "framework/core/config.h"
#include "game/goods/freebies/freebies_records.h"
#include "game/goods/notices/pastime_icon.h"
#include "game/goods/occasions/lobby_popup_source.h"
#include "game/ground/clock/stored_time.h"
#include "game/ground/items/items.h"

namespace vantrel {

class Timer;

/// Players don't see the freebies while this is switched off.
struct DailyFreebiesConfig : BaseFeatureConfig {};
BOOST_DESCRIBE_STRUCT(DailyFreebiesConfig, (BaseFeatureConfig), ())

/// The freebies: packs that cost nothing but an advertisement. The first one taken begins a period of six
/// hours; after it, all of them are there again.
class DailyFreebiesFeature : public BaseFeature,
                             public IPastime,
                             public ILobbyPopupSource,
                             public IKeepsTimes {
public:
    Event<> OnFreebiesReset, OnFreebieClaimed;

    bool IsAvailable() const;
    /// How long the period still lasts; 0 or less when none is running.
    int64_t GetTimeLeftSeconds() const;
    int ClaimedFreebiesCount() const { return static_cast<int>(Data().claimedPackIds.size()); }
    bool HasClaimedFreebie(int id) const;
    /// Marks the pack and pays what is in it, in one save. Each pack is paid once in a period.
    void ClaimFreebie(int id, const Items& reward);
    /// For testers: ends the period.
    void ResetTimer();

    void CheckAndShowPopupIfReady();
    void CheckAndShowPopup() override { CheckAndShowPopupIfReady(); }
    LobbyTurn Turn() const override { return LobbyTurn::Freebies; }
    void ShowPopup();
    PastimeSign Sign() const override;
    void OnLobbyIconClick() override { ShowPopup(); }

    std::vector<StoredTime> StoredTimes() override;
    void Dispose() override;

protected:
    void Initialize() override;

private:
    FreebiesData& Data() const;
    void WaitForReset();
    void ResetFreebies();

    std::shared_ptr<Timer> _timer;
    bool _popupShown = false;
};

}  // namespace vantrel
