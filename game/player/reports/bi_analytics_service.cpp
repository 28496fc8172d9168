#include "game/player/reports/bi_analytics_service.h"

#include "engine/base/clock.h"
#include "engine/scene/scene_object.h"
#include "engine/storage/preferences.h"
#include "framework/core/client_version_utils.h"
#include "framework/flow/mono_service.h"
#include "framework/platform/device_service.h"
#include "framework/ui/extended_button.h"
#include "game/ground/items/item_kinds.h"
#include "game/player/reports/bi_analytics_provider.h"

namespace vantrel {

namespace {

void AddFlows(std::string_view ItemKind::*name, const Items& items, Value::Map& properties) {
    for (const ItemKind& kind : ItemKinds()) {
        const int64_t total = kind.AmountIn(items);
        if (total != 0 && !(kind.*name).empty()) properties.emplace_back(kind.*name, total);
    }
}

}  // namespace

void BIAnalyticsService::Initialize() {
    if (!_preferences.Has("install_timestamp")) {
        const UtcTime now = GetService<MonoService>()->GetClock().UtcNow();
        _preferences.SetText("install_timestamp", std::to_string(now.time_since_epoch().count()));
        _preferences.SetInt(
            "install_app_version",
            ClientVersionUtils::GetVersionCode(GetService<DeviceService>()->ClientVersion()).Data);
    }
    auto* analytics = GetService<IAnalyticsService>();
    analytics->SetProvider(std::make_shared<BIAnalyticsProvider>(*Services(), _preferences));
    Listen(ExtendedButton::OnPressed, [analytics](const ExtendedButton& button) {
        if (!button.EmitsAnalytics()) return;
        const SceneObject& object = button.Object();
        const SceneObject* root = object.GetTopParent();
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
    if (flow == CurrencyFlowType::Out) return AddFlows(&ItemKind::reportedOut, items, properties);
    if (items._chests.empty()) return AddFlows(&ItemKind::reportedIn, items, properties);
    const ChestItem& chest = items._chests.front();
    properties.emplace_back("is_chest", "true");
    properties.emplace_back("chest_skin", chest._skin);
    AddFlows(&ItemKind::reportedIn, chest._items, properties);
}

}  // namespace vantrel
