#include "game/player/reports/bi_analytics_service.h"

#include "engine/base/clock.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/preferences.h"
#include "framework/flow/mono_service.h"
#include "framework/platform/device_service.h"
#include "framework/ui/extended_button.h"
#include "game/ground/items/items.h"
#include "game/player/reports/bi_analytics_provider.h"

namespace vantrel {

namespace {

struct Flow {
    std::vector<Currency> Items::*list;
    const char* key;
};

constexpr Flow outFlows[] = {{&Items::_coins, "coin_out"},
                             {&Items::_clovers, "clover_out"},
                             {&Items::_lives, "life_out"},
                             {&Items::_shufflePowerUps, "shuffle_out"},
                             {&Items::_threeOutPowerUps, "three_out_out"},
                             {&Items::_undoPowerUps, "undo_out"},
                             {&Items::_jokerPowerUps, "joker_out"},
                             {&Items::_crowns, "crowns_out"},
                             {&Items::_infiniteShufflePowerUps, "infinite_shuffle_pu_out"},
                             {&Items::_infiniteUndoPowerUps, "infinite_undo_pu_out"},
                             {&Items::_infiniteThreeOutPowerUps, "infinite_three_out_pu_out"}};
constexpr Flow inFlows[] = {{&Items::_coins, "coin_in"},
                            {&Items::_clovers, "clover_in"},
                            {&Items::_lives, "life_in"},
                            {&Items::_shufflePowerUps, "shuffle_in"},
                            {&Items::_threeOutPowerUps, "three_out_in"},
                            {&Items::_undoPowerUps, "undo_in"},
                            {&Items::_jokerPowerUps, "joker_in"},
                            {&Items::_crowns, "crowns_in"},
                            {&Items::_infiniteLives, "infinite_lives_time_in"},
                            {&Items::_infiniteShufflePowerUps, "infinite_shuffle_time_in"},
                            {&Items::_infiniteUndoPowerUps, "infinite_undo_time_in"},
                            {&Items::_infiniteThreeOutPowerUps, "infinite_three_out_time_in"}};

void AddFlows(std::span<const Flow> flows, const Items& items, Value::Map& properties) {
    for (const Flow& flow : flows) {
        if (const int64_t total = TotalOf(items.*flow.list)) properties.emplace_back(flow.key, total);
    }
}

}  // namespace

void BIAnalyticsService::Initialize() {
    if (!_preferences.Has("install_timestamp")) {
        const UtcTime now = GetService<MonoService>()->GetClock().UtcNow();
        _preferences.SetText("install_timestamp", std::to_string(now.time_since_epoch().count()));
        _preferences.SetInt("install_app_version", std::stoi(GetService<DeviceService>()->ClientVersion()));
        Emit(BIAnalyticsEvent::first_launch, EventCategory::completed);
    }
    auto* analytics = GetService<IAnalyticsService>();
    analytics->SetProvider(std::make_shared<BIAnalyticsProvider>(*Services(), _preferences));
    _presses = ExtendedButton::OnPressed.Add([analytics](const ExtendedButton& button) {
        if (!button.EmitsAnalytics()) return;
        const SceneObject& object = button.Object();
        const SceneObject* root = object.TopParent();
        analytics->Emit(EventName::btn_pressed, EventCategory::completed,
                        {{"name", object.Name()}, {"root", root ? root->Name() : object.Name()}});
    });
}

void BIAnalyticsService::Emit(BIAnalyticsEvent name, EventCategory category, Value::Map properties) {
    if (!Services()) return;
    GetService<IAnalyticsService>()->Emit(std::string(NameOf(name)), category, std::move(properties));
}

void BIAnalyticsService::AddCurrencyProperties(CurrencyFlowType flow, const Items& items,
                                               Value::Map& properties) const {
    if (flow == CurrencyFlowType::Out) return AddFlows(outFlows, items, properties);
    if (items._chests.empty()) return AddFlows(inFlows, items, properties);
    const ChestItem& chest = items._chests.front();
    properties.emplace_back("is_chest", "true");
    properties.emplace_back("chest_skin", chest._skin);
    AddFlows(inFlows, chest._items, properties);
}

void BIAnalyticsService::Dispose() {
    _presses.End();
    BaseService::Dispose();
}

}  // namespace vantrel
