#include "content/checker/game_rules.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <set>

#include "engine/base/contains.h"
#include "engine/base/math.h"
#include "engine/records/json.h"
#include "engine/runtime/runtime.h"
#include "engine/views/view_words.h"
#include "framework/core/enum_names.h"
#include "framework/platform/vibration_service.h"
#include "framework/platform/vibration_target_names.h"
#include "game/goods/shop/offer_popup.h"
#include "game/goods/shop/shop_view.h"
#include "game/level/difficulty/difficulty_records.h"
#include "game/level/levels/level_data.h"
#include "game/lobby/garden/scene_view.h"
#include "game/pastimes/fortune/tiles_of_fortune_popup.h"
#include "game/player/content/game_content_feature.h"

namespace vantrel {

/// The server's settings of one feature; no value without any.
static const Value& SettingsOf(const Value& features, std::string_view name) {
    static const Value none;
    const Value* feature = features.Find(name);
    const Value* settings = feature ? feature->Find("data") : nullptr;
    return settings ? *settings : none;
}

static void CheckCycle(const Value& cycle, const Complain& complain) {
    for (const auto& [key, value] : Entries(&cycle)) {
        const auto refuse = [&, &key = key](const std::string& what) { complain(cycle, key, what); };
        const int64_t *number = value.As<int64_t>(), days = NumberIn(cycle, "days");
        const bool isDay = key == "startDay";
        if (key != "days" && !isDay && key != "pauseHours")
            refuse("unknown key \"" + key + "\"");
        else if (!number)
            refuse("\"" + key + "\" needs a whole number");
        else if (key == "days" && days < 1)
            refuse("\"days\" is how long it takes, one day at least");
        else if (isDay && (*number < 0 || *number > 6))
            refuse("\"startDay\" is a day from 0 for Monday to 6 for Sunday");
        else if (days == 0)
            refuse("\"" + key + "\" needs \"days\" beside it");
        else if (isDay && days % 7 != 0)
            refuse("only whole weeks begin on the same day: \"days\" is 7 beside \"startDay\"");
        else if (key == "pauseHours" && (*number < 0 || *number >= days * 24))
            refuse("\"pauseHours\" are the last ones of the \"days\", and leave none to play");
    }
}

void CheckCycles(const Value& features, const Complain& complain) {
    for (const auto& [name, feature] : Entries(&features)) {
        const Value* cycle = feature.Find("cycle");
        if (!cycle) continue;
        CheckCycle(*cycle, complain);
        // A pause only switches a feature off, but a streak is on as long as it has settings.
        const bool isStreak = name == "winStreak" || name == "dragonStreak";
        const bool hasPause = NumberIn(*cycle, "pauseHours") != 0;
        if (isStreak && hasPause) complain(features, name, "\"" + name + "\" can't have a pause");
        const bool isWeek = NumberIn(*cycle, "days") == 7 && NumberIn(*cycle, "startDay") == 0 && !hasPause;
        if (name == "weeklyLeaderboard" && !isWeek)
            complain(features, name, "the weekly contest always goes from Monday to Monday: {\"days\": 7}");
    }
}

void CheckPrices(const Value& features, const Complain& complain) {
    for (const auto& path : std::vector<std::vector<std::string>>{
             {"gameplayPricing", "data", "livesRefillPrice"},
             {"powerups", "data", "undo", "price"},
             {"powerups", "data", "shuffle", "price"},
             {"powerups", "data", "threeOut", "price"},
             {"powerups", "data", "joker", "price"},
         }) {
        const Value* value = &features;
        std::string name;
        for (const std::string& key : path) {
            value = value ? value->Find(key) : nullptr;
            name += (name.empty() ? "" : "/") + key;
        }
        if (!value) complain(features, path.front(), "there is no \"" + name + "\"");
    }
}

/// Checks the number that players read on a pack, if it has a text for that: "1,000". What says more, such as
/// "2 hours" or "+50%", can be about anything.
static void CheckValueText(const Value& pack, const Value::List& items, const Complain& complain) {
    const std::string text(TextIn(pack, "valueText"));
    std::string number = text;
    std::erase(number, ',');
    if (number.empty() || number.find_first_not_of("0123456789") != number.npos) return;
    int64_t sum = 0;
    bool isMeant = false;
    for (const Value& item : items) {
        const int64_t amount = NumberIn(item, "amount");
        isMeant |= std::to_string(amount) == number;
        sum += amount;
    }
    if (!isMeant && std::to_string(sum) != number)
        complain(pack, "valueText",
                 "\"valueText\" promises " + text + ", but no \"amount\" in \"items\" does");
}

void CheckProducts(const Value& features, const Complain& complain) {
    std::set<std::string_view> ids;
    for (const Value& product : ListIn(features, "shopProducts")) {
        if (!ids.insert(TextIn(product, "id")).second) complain(product, "id", "another product has this id");
        const std::string_view type = TextIn(product, "priceType");
        if (type != "coins" && type != "store")
            complain(product, "priceType", "a product needs the \"priceType\" \"coins\" or \"store\"");
        else if (type == "coins" && NumberIn(product, "price") < 1)
            complain(product, "price", "what costs coins needs a \"price\"");
        else if (type == "store" && TextIn(product, "googlePlaySku").empty())
            complain(product, "priceType", "what the store sells needs its \"googlePlaySku\"");
        const Value::List& items = ListIn(product, "items");
        CheckValueText(product, items, complain);
        if (const Value* first = product.Find("firstPurchase"))
            CheckValueText(*first, first->Find("items") ? ListIn(*first, "items") : items, complain);
    }
}

template <class TView>
static void CheckViewOf(const Value& pack, const char* key, Runtime& runtime, const Complain& complain) {
    const std::string name(TextIn(pack, key));
    const SceneObject* object = runtime.views.Create(runtime.scene, name, nullptr);
    if (object && !object->Get<TView>()) complain(pack, key, name + " shows something else");
    runtime.scene.Clear();
}

static void CheckPacks(const Value::List& packs, Runtime& runtime, const Complain& complain) {
    for (const Value& pack : packs) {
        if (TextIn(pack, "packPrefab").empty())
            complain(pack, "shopProduct", "a pack needs a view, its \"packPrefab\"");
        else
            CheckViewOf<ShopPackView>(pack, "packPrefab", runtime, complain);
        if (pack.Find("popupPrefab")) CheckViewOf<OfferPopupView>(pack, "popupPrefab", runtime, complain);
    }
}

void CheckShop(const Value& features, Runtime& runtime, const Complain& complain) {
    const Value& shop = SettingsOf(features, "shop");
    for (const Value& category : ListIn(shop, "categories")) {
        const std::string_view name = TextIn(category, "name");
        if (name != "Coins" && name != "Powerups")
            complain(category, "name", "the shop's groups are \"Coins\" and \"Powerups\"");
        CheckPacks(ListIn(category, "packs"), runtime, complain);
    }
    const Value::List& bundles = ListIn(shop, "bundles");
    CheckPacks(bundles, runtime, complain);
    for (const Value& bundle : bundles) {
        if (TextIn(bundle, "bulletPrefab").empty())
            complain(bundle, "shopProduct", "a bundle's page needs a dot, its \"bulletPrefab\"");
    }
}

void CheckCookies(const Value& features, const Complain& complain) {
    const Value& cookies = SettingsOf(features, "fortuneCookiesV2");
    const auto hasPrizes = [](const Value& pool) {
        return std::ranges::any_of(ListIn(pool, "items"), [](const Value& prize) {
            const Value* chance = prize.Find("chance");
            return chance && chance->Number() > 0;
        });
    };
    for (int64_t round = 1; round <= std::ssize(ListIn(cookies, "levels")); ++round) {
        const Value::List& pools = ListIn(cookies, "listOfRewards");
        const auto pool = std::ranges::find_if(pools, [round](const Value& some) {
            return NumberIn(some, "from") <= round && round <= NumberIn(some, "to");
        });
        if (pool == pools.end() || !hasPrizes(*pool))
            complain(cookies, "listOfRewards", "there are no prizes in round " + std::to_string(round));
    }
}

void CheckTriggers(const Value& features, const Complain& complain) {
    for (const Value& trigger : ListIn(SettingsOf(features, "uiTriggers"), "triggers")) {
        const std::string type(TextIn(trigger, "type"));
        if (!EnumFromName<UiTriggerType>(type))
            complain(trigger, "type", "there is no trigger called \"" + type + "\"");
        if (type == "rateUs" && NumberIn(trigger, "levelInterval") < 1)
            complain(trigger, "levelInterval", "players would be asked for stars at each start");
    }
}

void CheckLevelRewards(const Value& features, const Complain& complain) {
    struct Range {
        int64_t from, to;
        const Value* reward;
    };
    std::vector<Range> ranges;
    for (const Value& reward : ListIn(SettingsOf(features, "levelRewards"), "levels")) {
        if (const Value* range = reward.Find("range"))
            ranges.push_back({NumberIn(*range, "from"), NumberIn(*range, "to"), &reward});
    }
    std::ranges::sort(ranges, {}, &Range::from);
    int64_t next = 1;
    for (const Range& range : ranges) {
        if (range.from > next)
            complain(*range.reward, "range", "level " + std::to_string(next) + " pays nothing");
        next = std::max(next, range.to + 1);
    }
    constexpr int64_t end = std::numeric_limits<int32_t>::max();
    const auto last = std::ranges::max_element(ranges, {}, &Range::to);
    if (last != ranges.end() && last->to < end)
        complain(*last->reward, "range",
                 "levels from " + std::to_string(next) + " on pay nothing: without an end, \"to\" is " +
                     std::to_string(end));
}

/// Checks a letter's translations. It is written in English, and its words in another language stand below
/// the name of that one.
static void CheckWordsOf(const Value& letter, const Languages& languages, const Complain& complain) {
    for (const auto& [language, texts] : languages) {
        if (language == "EN") continue;
        const Value* translation = letter.Find(language);
        for (const char* words : {"title", "description"}) {
            if (letter.Find(words) && (!translation || TextIn(*translation, words).empty()))
                complain(letter, words, "the letter's " + std::string(words) + " is missing in " + language);
        }
    }
}

void CheckLetters(const Value& letters, const Languages& languages, const Complain& complain) {
    std::set<std::string_view> ids;
    for (const Value& letter : ListIn(letters, "messages")) {
        const std::string_view id = TextIn(letter, "id");
        if (id.empty() || !ids.insert(id).second)
            complain(letter, "id", "a letter needs an \"id\" of its own");
        if (TextIn(letter, "type").empty())
            complain(letter, "id", "a letter needs a \"type\", such as \"freebie\" for one with a gift");
        CheckWordsOf(letter, languages, complain);
    }
    for (const auto& [key, letter] : Entries(letters.Find("engagementKeys")))
        CheckWordsOf(letter, languages, complain);
}

static Box AreaOf(const TileData& tile) {
    const Vec2i size = tile.TileSize == Vec2i{} ? TileSize : tile.TileSize, end = tile.Position + size;
    return {{static_cast<float>(tile.Position.x), static_cast<float>(tile.Position.y)},
            {static_cast<float>(end.x), static_cast<float>(end.y)}};
}

/// Whether the straight way between two tiles leads over a third one.
static bool LeadsOver(const TileData& from, const TileData& to, const TileData& other) {
    const Vec2 begin = AreaOf(from).Center(), way = AreaOf(to).Center() - begin;
    constexpr int steps = 100;
    for (int i = 1; i < steps; ++i) {
        const Vec2 place = begin + way * (static_cast<float>(i) / steps);
        if (AreaOf(other).Overlaps({place, place})) return true;
    }
    return false;
}

bool HasRopeOverOthers(const SingleBoard& board) {
    for (const TileData& from : board.TilesList) {
        for (const TileData& to : board.TilesList) {
            if (!Contains(from.Connections, to.Id)) continue;
            const auto isBetween = [&](const TileData& other) {
                const bool hangsThere = other.Id == from.Id || other.Id == to.Id ||
                                        Contains(other.Connections, from.Id) ||
                                        Contains(other.Connections, to.Id);
                return other.Layer == from.Layer && !hangsThere && LeadsOver(from, to, other);
            };
            if (std::ranges::any_of(board.TilesList, isBetween)) return true;
        }
    }
    return false;
}

void CheckQuests(const Value& quests, const Complain& complain) {
    const Value::List& all = ListIn(quests, "_quests");
    std::set<int64_t> ids;
    for (const Value& quest : all) {
        const int64_t id = NumberIn(quest, "_id");
        if (id < 1 || id > static_cast<int64_t>(all.size()) || !ids.insert(id).second)
            complain(quest, "_id", "quests are numbered from 1 to " + std::to_string(all.size()));
        if (NumberIn(quest, "_tilesNeeded") < 1)
            complain(quest, "_tilesNeeded", "a quest asks for one tile at least");
        const Value* timer = quest.Find("_timer");
        if (!timer || NumberIn(*timer, "days") + NumberIn(*timer, "hours") + NumberIn(*timer, "minutes") < 1)
            complain(quest, "_timer", "a quest needs some time, or it is over as it begins");
    }
}

void CheckDifficulty(const Value& difficulty, const Complain& complain) {
    for (const Value& modifier : ListIn(difficulty, "modifiers")) {
        const std::string type(TextIn(modifier, "type"));
        if (!type.empty() && !EnumFromName<DynamicDifficultyModifierType>(type))
            complain(modifier, "type", "there is no condition called \"" + type + "\"");
    }
}

void CheckRequests(const Value& settings, const Complain& complain) {
    struct Bounds {
        std::string_view name;  ///< or how it ends
        int least, most;
        const char* unit = "";
    };
    constexpr int minute = 60'000;
    constexpr Bounds all[] = {{"ConnectionRetryCount", 0, 50},
                              {"EmitRetryCount", 0, 50},
                              {"RetryCount", 0, 10},
                              {"Backoff", 1, 5},
                              {"MaxConnectionPerServer", 1, 6},
                              {"RetryDelay", 20, 10'000, " milliseconds"},
                              {"ReplayHistoryDelay", 5, 1000, " milliseconds"},
                              {"ReplayHistoryTimeout", 1000, minute, " milliseconds"},
                              {"TimeoutMS", 200, minute, " milliseconds"},
                              {"Timeout", 20, minute, " milliseconds"}};
    for (const auto& [key, value] : Entries(&settings)) {
        if (key == "RequestConfig") CheckRequests(value, complain);
        const auto* bounds =
            std::ranges::find_if(all, [&](const Bounds& b) { return key.ends_with(b.name); });
        if (bounds != std::end(all) && (value.Number() < bounds->least || value.Number() > bounds->most))
            complain(settings, key,
                     "\"" + key + "\" goes from " + std::to_string(bounds->least) + " to " +
                         std::to_string(bounds->most) + bounds->unit);
    }
}

void CheckMoments(const Value& vibrations, const Complain& complain) {
    VibrationServiceConfig config;
    FromJson(ToJson(vibrations), config);
    for (const std::string_view name : VibrationTargetNames()) {
        const auto isMeant = [&](const VibrationTargetConfig& entry) {
            return entry.Target == VibrationTargetFromName(name);
        };
        if (std::ranges::none_of(config.VibrationConfigs, isMeant))
            complain(vibrations, "VibrationConfigs", "it says nothing of " + std::string(name));
    }
}

static void CheckGarden(const Value& garden, Runtime& runtime, const Complain& complain) {
    const std::string name = "scene_view_" + std::to_string(NumberIn(garden, "sceneId"));
    const SceneObject* object = runtime.views.Create(runtime.scene, name, nullptr);
    const SceneView* view = object ? object->Get<SceneView>() : nullptr;
    if (!view) return complain(garden, "sceneId", "there is no view called " + name);
    for (int frame = 0; frame < 3; ++frame) runtime.Step(1 / 60.0, 1 / 60.0);

    std::set<int64_t> ids;
    std::map<int64_t, Vec2> places;              // of what is for sale
    std::map<int64_t, std::set<int64_t>> needs;  // also by way of others
    for (const Value& item : ListIn(garden, "itemConfigs")) {
        const int64_t id = NumberIn(item, "id");
        const std::string number = "number " + std::to_string(id);
        const SceneItemView* thing = view->Find(static_cast<int>(id));
        if (!ids.insert(id).second) complain(item, "id", "two things have the " + number);
        if (!thing) complain(item, "id", name + ".json has no place for " + number);
        if (!thing || NumberIn(item, "price") == 0) continue;
        for (const Value& other : ListIn(item, "dependencies")) {
            const int64_t before = static_cast<int64_t>(other.Number());
            if (!places.contains(before))
                complain(
                    item, "dependencies",
                    number + " needs number " + std::to_string(before) + ", which is not for sale before it");
            needs[id].insert(before);
            needs[id].insert(needs[before].begin(), needs[before].end());
        }
        // Two things are for sale at the same time unless one needs the other. Their prices must not overlap.
        const Vec2 place = thing->Object().Rect()->WorldCenter();
        if (!runtime.camera.Visible().Contains(place))
            complain(item, "id", number + " lies outside of the screen, where nobody can buy it");
        for (const auto& [other, there] : places) {
            if (needs[id].contains(other)) continue;
            if (std::abs(place.x - there.x) <= 1.5f && std::abs(place.y - there.y) <= 1.8f)
                complain(item, "id",
                         "the price of " + number + " lies on that of number " + std::to_string(other));
        }
        places[id] = place;
    }
    for (const Value& item : ListIn(garden, "itemConfigs")) {
        for (const Value& other : ListIn(item, "removedItems")) {
            const int64_t id = static_cast<int64_t>(other.Number());
            if (!ids.contains(id))
                complain(item, "removedItems", "there is no number " + std::to_string(id) + " to make room");
        }
    }
    runtime.scene.Clear();
}

void CheckGardens(const Value& gardens, Runtime& runtime, const Complain& complain) {
    int64_t next = 1;
    for (const Value& garden : ListIn(gardens, "_sceneConfigs")) {
        if (NumberIn(garden, "sceneId") != next++)
            complain(garden, "sceneId", "gardens follow each other as 1, 2, 3 …");
        CheckGarden(garden, runtime, complain);
    }
}

void CheckFortune(const Value& settings, Runtime& runtime, const Complain& complain) {
    const SceneObject* popup = runtime.views.Create(runtime.scene, "TilesOfFortunePopup", nullptr);
    const auto* view = popup ? popup->Get<TilesOfFortunePopupView>() : nullptr;
    const int64_t shown = view ? static_cast<int64_t>(view->_tiles.size()) : 0;
    runtime.scene.Clear();
    int64_t count = 0;
    for (const Value& set : ListIn(settings, "TileSets")) count += NumberIn(set, "AppearCount");
    if (count < shown)
        complain(settings, "TileSets",
                 "the popup shows " + std::to_string(shown) + " tiles, and here are only " +
                     std::to_string(count));
}

}  // namespace vantrel
