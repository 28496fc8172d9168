#pragma once

#include <string>
#include <vector>

#include "framework/core/base_service.h"
#include "game/ground/analytics/event_names.h"
#include "game/ground/analytics/marketing_providers.h"

namespace vantrel {

/// The names of the events that tell where players come from and where they leave.
VANTREL_EVENT_NAMES(MarketingAnalyticsEvent, purchase, level1_play, playlevel, gamestart, pu_activate,
                    pu_purchase, paid_extra_time, first_tap, first_triple, egs, egs_home, egs_continue,
                    lvl15complete, lvl20complete, lvl30complete, lvl35complete, lvl40complete, lvl45complete,
                    lvl50complete, lvl55complete, lvl60complete, lvl90complete, lvl100complete,
                    lvl110complete, lvl150complete, lvl230complete, lvl400complete, lvl1000complete,
                    ad_started, early_init_ads, init_date_utils, load_user_data, login, fetch_gc,
                    init_mailbox, check_for_new_version, init_ads_sdk, load_dd_config, upd_initial_inventory,
                    fetch_shop_data, fetch_decor_scenes, fetch_quest_data, fetch_tiles_data, fetch_yy_data,
                    fetch_gameplay_data, fetch_ftue_data, load_avatar_frames, fetch_tapii_challenge_data,
                    fetch_zenboost_data, fetch_chest_data, fetch_puzzle_data, show_accept_policy,
                    login_complete, lobby_state_start, lobby_state_initialized, lobby_controller_start,
                    lobby_controller_initialized, lobby_scene_start, lobby_scene_completed,
                    lobby_screen_start, lobby_screen_completed, lobby_currency_widget_start,
                    lobby_currency_widget_completed, samurai_fetch_start)

/// Sends these events to the services that count installations and purchases, to each in its own words.
class MarketingAnalyticsService : public BaseService {
public:
    using Providers = std::vector<std::unique_ptr<IMarketingAnalyticsProvider>>;

    /// `providers` hear of each event in this order.
    explicit MarketingAnalyticsService(Providers providers = {}) : _providers(std::move(providers)) {}

    void SendEvent(MarketingAnalyticsEvent name, IMarketingAnalyticsProvider::Parameters parameters = {}) {
        SendEvent(std::string(NameOf(name)), std::move(parameters));
    }
    void SendEvent(const std::string& name, IMarketingAnalyticsProvider::Parameters parameters = {});
    /// Reports what an advertisement has earned.
    void SendAdImpression(const Value::Map& parameters);
    /// Says who has signed in.
    void SetUserId(const std::string& userId);

private:
    const Providers _providers;
};

/// Reports an event. Where nobody wants to know, nothing happens.
void TrackEvent(MarketingAnalyticsEvent name, IMarketingAnalyticsProvider::Parameters parameters = {});

}  // namespace vantrel
