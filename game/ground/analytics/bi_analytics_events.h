#pragma once

#include "framework/analytics/analytics_events.h"
#include "game/ground/analytics/event_names.h"

namespace vantrel {

struct Items;

/// The names of the events that the game reports to its own server.
VANTREL_EVENT_NAMES(BIAnalyticsEvent, first_launch, signin, load_user_data, load_shop_data, load_scene_data,
                    load_quest_data, load_gameplay_data, login_state_completed, lobby_shown,
                    gameplay_state_start, play_level, restart_level, pu_activate, pu_purchase,
                    paid_extra_time, infinite_pu_bundle_purchase, refill_lives, purchase, first_match,
                    first_tap, tile_tapped, egs, egs_home, egs_continue, egs_total_reward, egs_level1,
                    paid_continue, scene_element_added, scene_completed, watertile_completed, lvl20complete,
                    lvl30complete, lvl35complete, lvl40complete, lvl45complete, lvl50complete, lvl55complete,
                    lvl60complete, clicked_dc_lobby_btn, play_daily_challenge, sublevel_passed,
                    dailychallenge_egs, dc_milestone_reward, tapintoit_lobbyplay, tapintoit_play,
                    tapintoitchallenge_egs, claim_daily_calendar, claim_daily_pack, play_samurai_blitz,
                    samurai_blitz_egs, samurai_blitz_enter_leaderboard, samurai_blitz_claim_reward,
                    samurai_blitz_leaderboard_over, appsflyer_conversion_data, surprise_challenge, freebie,
                    rate_us, like_us_btn_pressed, puzzle_complete, play_zen_zone, zen_zone_egs,
                    zen_zone_share, yy_milestone_complete, ws_milestone_completed, ws_lose_progress,
                    win_streak_keep_progress_popup, win_streak_keep_progress_purchase, ds_milestone_completed,
                    ds_lose_progress, dragon_streak_keep_progress_popup, dragon_streak_keep_progress_purchase,
                    tiles_of_fortune_invite, tiles_of_fortune_egs, egs_bomb_continue, fc_click_play,
                    fc_click_cookie, fc_keep_progress, egs_fc, message_claimed, edit_profile, edit_name,
                    clicked_notification, out_of_coins, the_collector_milestone, add_life,
                    leaderboard_claim_reward)

enum class CurrencyFlowType { In = 0, Out = 1 };

/// Reports what happens in the game to its own server. Whoever has something to report calls `TrackEvent`,
/// below.
class IBIAnalyticsService : public BaseService {
public:
    /// The number of the play that is on, or was the last. Many events carry it.
    int64_t GameId = 0;

    virtual void Emit(BIAnalyticsEvent name, EventCategory category, Value::Map properties = {}) = 0;
    /// What was given or paid, each kind under a key of its own. Of a reward with a chest, only the content
    /// of the first chest counts.
    virtual void AddCurrencyProperties(CurrencyFlowType flow, const Items& items,
                                       Value::Map& properties) const = 0;
};

// Where nobody wants to know, nothing happens.

/// Reports an event.
void TrackEvent(BIAnalyticsEvent name, EventCategory category, Value::Map properties = {});
/// Reports a completed event, as most are.
void TrackEvent(BIAnalyticsEvent name, Value::Map properties = {});
/// Reports a completed event, with what was paid or given in it.
void TrackFlow(BIAnalyticsEvent name, CurrencyFlowType flow, const Items& items, Value::Map properties = {});
/// Adds what was paid or given to the properties of a report, where `TrackFlow` would have to know both.
void AddFlow(CurrencyFlowType flow, const Items& items, Value::Map& properties);
/// The number of the play that is on, or was the last.
int64_t LastGameId();

}  // namespace vantrel
