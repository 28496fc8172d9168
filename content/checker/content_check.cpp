#include "content/checker/content_check.h"

#include <algorithm>
#include <map>
#include <set>

#include "content/checker/code_texts.h"
#include "content/checker/view_check.h"
#include "engine/animation/clip.h"
#include "engine/audio/score.h"
#include "engine/base/contains.h"
#include "engine/records/color.h"
#include "engine/records/lined_text.h"
#include "engine/runtime/runtime.h"
#include "engine/storage/files.h"
#include "engine/views/view_words.h"
#include "framework/core/config_resolver.h"
#include "framework/platform/vibration_service.h"
#include "framework/platform/vibration_target_names.h"
#include "framework/platform/vocabulary.h"
#include "game/events/jigsaw/puzzle_event_feature.h"
#include "game/goods/mailbox/mailbox_feature.h"
#include "game/goods/mailbox/mailbox_records.h"
#include "game/goods/shop/shop_feature.h"
#include "game/ground/items/item_kinds.h"
#include "game/level/boost/zen_boost_records.h"
#include "game/level/deal/tile_icons.h"
#include "game/level/difficulty/difficulty_records.h"
#include "game/level/outcome/summary_records.h"
#include "game/level/progress/level_feature.h"
#include "game/level/special/ftue_config.h"
#include "game/lobby/garden/scene_view.h"
#include "game/lobby/quest/meta_quest_feature.h"
#include "game/pastimes/daily/daily_challenge.h"
#include "game/pastimes/fortune/tiles_of_fortune_popup.h"
#include "game/pastimes/taps/tap_into_it_challenge_feature.h"
#include "game/player/content/game_content.h"
#include "game/player/user/user_state_feature.h"
#include "game/shell/start/pre_loader_feature.h"
#include "game/shell/start/vantrel_client.h"

namespace vantrel {

namespace fs = std::filesystem;

namespace {

/// The game asks for them apart from the other settings, beside which they are written.
struct SoldProducts {
    std::vector<ShopProductData> shopProducts;
};
BOOST_DESCRIBE_STRUCT(SoldProducts, (), (shopProducts))

template <class T>
std::string ReadAndWrite(const std::string& text, std::string* error) {
    T record;
    if (!FromJson(text, record, error)) return {};
    if constexpr (std::is_same_v<T, GameContentData>) {
        record.template Part<SoldProducts>();  // which makes it known
        record.Parts().unknown.clear();
    }
    if constexpr (std::is_same_v<T, UserStateConfig>) record._defaultUserStateData.Parts().unknown.clear();
    return ToJson(record);
}

/// The files right below content/config, each of which its own feature loads. A new one needs its row here.
const std::map<std::string, std::string (*)(const std::string&, std::string*)> FilesOfFeatures{
    {"ClientConfig", ReadAndWrite<ClientConfig>},
    {"DefaultLevelConfig", ReadAndWrite<LevelConfig>},
    {"DynamicDifficultyConfig", ReadAndWrite<DynamicDifficultyConfig>},
    {"EndGameSummaryConfig", ReadAndWrite<EndGameSummaryConfig>},
    {"EnvironmentConfig", ReadAndWrite<EnvironmentConfig>},
    {"FTUEConfig", ReadAndWrite<FTUEConfig>},
    {"MetaQuestConfig", ReadAndWrite<MetaQuestConfig>},
    {"PreLoaderEvents", ReadAndWrite<PreLoaderEventsConfig>},
    {"PuzzleEventConfiguration", ReadAndWrite<PuzzleEventConfiguration>},
    {"SamuraiBlitzTileIconsConfig", ReadAndWrite<GameplayTileIconsConfig>},
    {"TapIntoItChallengeLevelConfig", ReadAndWrite<TapIntoItChallengeLevelConfig>},
    {"DefaultTileIconsConfig", ReadAndWrite<GameplayTileIconsConfig>},
    {"UserStateConfig", ReadAndWrite<UserStateConfig>},
    {"ZenBoostConfig", ReadAndWrite<ZenBoostConfig>},
};

/// A letter, as content/server/letters.json has it and the server hands it out.
struct WrittenLetter {
    std::string id;
    MailboxMessageType type{};
    std::string title, description;
    InboxArgs args;
    bool weekly = false;
    int afterLevel = 0;
};
BOOST_DESCRIBE_STRUCT(WrittenLetter, (), (id, type, title, description, args, weekly, afterLevel))

struct WrittenLetters {
    std::vector<WrittenLetter> messages;
    std::map<std::string, std::vector<std::string>> pages;
    std::map<std::string, WrittenLetter> engagementKeys;
};
BOOST_DESCRIBE_STRUCT(WrittenLetters, (), (messages, pages, engagementKeys))

/// All other numbers count something, or say how much or how long.
bool MayBeNegative(std::string_view key) {
    return key == "skill" || key == "effect" || key == "from" || key == "to";
}

/// What a clip may say. It is read without a record.
struct ClipWords {
    Value length, loop, tracks, calls;
};
BOOST_DESCRIBE_STRUCT(ClipWords, (), (length, loop, tracks, calls))

std::string ReadClip(const std::string& text, std::string* error) {
    return Clip::Parse(text, error) ? ReadAndWrite<ClipWords>(text, error) : std::string();
}

/// Settings by these names are said to players, in their language.
bool IsForPlayers(std::string_view key) {
    constexpr std::string_view names[] = {
        "ButtonText",      "Description", "Message",     "PopupText", "Text",
        "Title",           "title",       "TooltipText", "_quotes",   "_motivationalTexts",
        "unlockKeyTooltip"};
    return Contains(names, key);
}

/// The elements of a list below a key; none without one.
const Value::List& ListIn(const Value& value, std::string_view key) {
    static const Value::List none;
    const Value* found = value.Find(key);
    const auto* list = found ? found->As<Value::List>() : nullptr;
    return list ? *list : none;
}

int64_t NumberIn(const Value& value, std::string_view key) {
    const Value* found = value.Find(key);
    return found ? static_cast<int64_t>(found->Number()) : 0;
}

std::string_view TextIn(const Value& value, std::string_view key) {
    const Value* found = value.Find(key);
    return found ? found->Text() : std::string_view();
}

}  // namespace

ContentCheck::ContentCheck(fs::path content) : _content(std::move(content)), _names(_content) {
    for (const fs::path& file : FilesIn(_content / "texts")) {
        VocabularyData data;
        if (!ReadVocabulary(ReadFile(file).value_or(""), data, nullptr)) continue;
        for (LocalizedString& text : data.LocalizedStrings)
            _languages[file.stem()].emplace(std::move(text.Key), std::move(text.Value));
    }
}

std::vector<std::string> ContentCheck::FindFaults(const fs::path& content, const fs::path& packed) {
    Runtime runtime({.data = {}, .content = packed, .arguments = {}, .isVisible = false, .isStepped = true});
    VantrelClient::AddComponents(runtime);
    ContentCheck check(content);
    check.CheckTexts();
    check.CheckLookAndSound();
    check.CheckConfigurations();
    check.CheckServer();
    check.CheckCode();
    check.CheckViews(runtime);
    if (!check.Faults().empty()) return check.Faults();  // what follows would stumble over the same
    check.CheckGardens(runtime);
    check.CheckFortune(runtime);
    return check.Faults();
}

void ContentCheck::Fault(const Value::Map::value_type& entry, const std::string& what) {
    _faults.push_back(_file.string() + ":" + std::to_string(_text->LineOf(entry)) + ": " + what);
}

void ContentCheck::Fault(const Value& object, std::string_view key, const std::string& what) {
    const Value::Map& entries = Entries(&object);
    if (entries.empty()) return _faults.push_back(_file.string() + ": " + what);
    const auto place = std::ranges::find(entries, key, [](const auto& entry) { return entry.first; });
    Fault(place == entries.end() ? entries.front() : *place, what);
}

/// Whoever reads a text tells the line at the end, or begins with the name of what is wrong.
void ContentCheck::Fault(const std::string& error) {
    constexpr std::string_view end = ", line ";
    if (const size_t line = error.rfind(end); line != error.npos)
        return _faults.push_back(_file.string() + ":" + error.substr(line + end.size()) + ": " +
                                 error.substr(0, line));
    const Value::Map::value_type* place = nullptr;
    ForEachEntry(_text->Content(), [&](const auto& entry) {
        if (!place && error.starts_with("\"" + entry.first + "\"")) place = &entry;
    });
    place ? Fault(*place, error) : _faults.push_back(_file.string() + ": " + error);
}

void ContentCheck::FindLost(const Value& written, const Value& kept) {
    if (const auto* entries = written.As<Value::Map>()) {
        for (const auto& entry : *entries) {
            if (entry.second.IsNone()) continue;
            if (entry.first == "cycle") {
                CheckCycle(entry.second);
                continue;
            }
            // In another language, a letter says its words again.
            const Value* value = _languages.contains(entry.first) ? &kept : kept.Find(entry.first);
            value ? FindLost(entry.second, *value) : Fault(entry, "nobody reads \"" + entry.first + "\"");
        }
    } else if (const auto* list = written.As<Value::List>(), *others = kept.As<Value::List>();
               list && others) {
        for (size_t i = 0; i < std::min(list->size(), others->size()); ++i)
            FindLost((*list)[i], (*others)[i]);
    }
}

/// When an event comes again. Only the server reads that.
void ContentCheck::CheckCycle(const Value& cycle) {
    const Value* days = cycle.Find("days");
    for (const auto& word : Entries(&cycle)) {
        const auto& [key, value] = word;
        const int64_t* number = value.As<int64_t>();
        const bool isDay = key == "startDay";
        if (key != "days" && !isDay && key != "pauseHours")
            Fault(word, "nobody reads \"" + key + "\"");
        else if (!number)
            Fault(word, "\"" + key + "\" needs a whole number");
        else if (key == "days" && *number < 1)
            Fault(word, "\"days\" is how long it takes, one day at least");
        else if (isDay && (*number < 0 || *number > 6))
            Fault(word, "\"startDay\" is a day from 0 for Monday to 6 for Sunday");
        else if (!days)
            Fault(word, "\"" + key + "\" needs \"days\" beside it");
    }
}

/// Whatever players are told must stand in their language, too.
void ContentCheck::CheckWords(const Value& value) {
    if (const auto* list = value.As<Value::List>()) {
        for (const Value& element : *list) CheckWords(element);
    }
    const bool isGarden = value.Find("itemConfigs");
    for (const auto& entry : Entries(&value)) {
        CheckWords(entry.second);
        if (!IsForPlayers(entry.first) && !(isGarden && entry.first == "name")) continue;
        for (const std::string_view text : TextsIn(entry.second)) {
            if (!IsKnown(_languages, text)) Fault(entry, "no language has \"" + std::string(text) + "\"");
        }
    }
}

/// A language says something for each key, with the same variables, and knows what the others know.
void ContentCheck::CheckVocabulary(const Value& vocabulary) {
    const Value* texts = vocabulary.Find("LocalizedStrings");
    if (!texts || !texts->As<Value::List>()) return _faults.push_back(_file.string() + ": it has no texts");
    std::set<std::string_view> keys;
    for (const Value& text : *texts->As<Value::List>()) {
        const auto* entries = text.As<Value::Map>();
        if (!entries || entries->empty()) continue;
        const auto& place = entries->front();
        const Value *key = text.Find("Key"), *value = text.Find("Value");
        const std::string asked(key ? key->Text() : ""), said(value ? value->Text() : "");
        if (asked.empty() || said.empty()) {
            Fault(place, "a text needs a \"Key\" and a \"Value\"");
            continue;
        }
        if (const std::string_view fault = FaultOfBraces(said); !fault.empty())
            Fault(place, "\"" + said + "\" has " + std::string(fault));
        else if (VariablesOf(asked) != VariablesOf(said))
            Fault(place, "\"" + said + "\" needs the same places for values as its key");
        if (!keys.insert(key->Text()).second) Fault(place, "\"" + asked + "\" stands here twice");
        for (const auto& [language, known] : _languages) {
            if (!known.contains(asked)) Fault(place, "\"" + asked + "\" is missing in " + language + ".json");
        }
    }
}

/// What can be read and yet can't be meant. A list without anything would take away prices or prizes.
void ContentCheck::CheckSense(const Value& value) {
    if (const auto* list = value.As<Value::List>()) {
        for (const Value& element : *list) CheckSense(element);
    }
    for (const auto& entry : Entries(&value)) {
        const auto& [key, inner] = entry;
        CheckSense(inner);
        const auto isNegative = [](const Value& number) { return number.Number() < 0; };
        const auto* list = inner.As<Value::List>();
        if (list && list->empty()) Fault(entry, "\"" + key + "\" is empty: fill it, or leave it out");
        if (!MayBeNegative(key) && (isNegative(inner) || (list && std::ranges::any_of(*list, isNegative))))
            Fault(entry, "\"" + key + "\" can't be less than nothing");
        for (const std::string& missing : _names.Missing(entry)) Fault(entry, missing);
        // A pause only says that a feature is off, and a streak is on as long as it has settings.
        const Value* cycle = key == "winStreak" || key == "dragonStreak" ? inner.Find("cycle") : nullptr;
        if (cycle && cycle->Find("pauseHours")) Fault(entry, "\"" + key + "\" can't have a pause");
    }
    if (value.Find("type") && value.Find("amount")) CheckGift(value);
}

void ContentCheck::CheckGift(const Value& gift) {
    const std::string type(TextIn(gift, "type")), variant(TextIn(gift, "variant"));
    if (!KindSentAs(type, variant)) {
        const std::string form = variant.empty() ? "" : "\" with the variant \"" + variant;
        Fault(gift, "type", "there is nothing called \"" + type + form + "\" to give");
    }
    if (type == "chest" && NumberIn(gift, "amount") != 1)
        Fault(gift, "amount", "each chest needs an entry of its own, with the amount 1");
}

void ContentCheck::Check(const fs::path& file, const Reader& reader, const std::vector<Look>& looks) {
    _file = file;
    const std::string source = ReadFile(file).value_or("");
    const LinedText text(source);
    _text = &text;
    std::string error;
    Value kept;
    if (FromJson(reader(source, &error), kept)) {
        FindLost(text.Content(), kept);
        for (const Look& look : looks) look(*this, text.Content());
    } else {
        Fault(error);
    }
    _text = nullptr;
}

void ContentCheck::CheckTexts() {
    for (const fs::path& file : FilesIn(_content / "texts"))
        Check(file, ReadAndWrite<VocabularyData>, {&ContentCheck::CheckVocabulary});
}

void ContentCheck::CheckLookAndSound() {
    for (const fs::path& file : FilesIn(_content / "look"))
        Check(file, ReadAndWrite<std::map<std::string, Color>>);
    for (const fs::path& file : FilesIn(_content / "clips")) Check(file, ReadClip);
    for (const char* folder : {"sounds", "music"}) {
        for (const fs::path& file : FilesIn(_content / folder)) Check(file, ReadAndWrite<Score>);
    }
}

void ContentCheck::CheckConfigurations() {
    const std::map<std::string, Look> ownLooks{
        {"MetaQuestConfig", &ContentCheck::CheckQuests},
        {"FeatureConfigs/VibrationServiceConfig", &ContentCheck::CheckMoments},
    };
    std::map<std::string, const ConfigKind*> kinds;
    for (const ConfigKind& kind : ConfigKinds()) kinds[kind.folder + kind.name] = &kind;

    const fs::path folder = _content / "config";
    for (const fs::path& file : FilesIn(folder)) {
        const std::string name = file.stem(), path = fs::relative(file, folder).replace_extension();
        std::vector<Look> looks{&ContentCheck::CheckSense, &ContentCheck::CheckWords};
        if (const auto own = ownLooks.find(path); own != ownLooks.end()) looks.push_back(own->second);
        // "LevelConfig7" is for one level.
        const bool isForLevel = path.starts_with("LevelConfig");
        const auto ofFeature = FilesOfFeatures.find(isForLevel ? "DefaultLevelConfig" : path);
        auto kind = kinds.find(path);
        if (kind == kinds.end() && path != name) kind = kinds.find(name);  // in the folder of an environment
        if (ofFeature != FilesOfFeatures.end())
            Check(file, ofFeature->second, looks);
        else if (kind != kinds.end())
            Check(file, kind->second->readAndWrite, looks);
        else
            _faults.push_back(file.string() +
                              ": nobody reads a file of this name, as far as content_check.cpp knows");
    }
    for (const fs::path& file : FilesIn(_content / "challenges"))
        Check(file, ReadAndWrite<DailyChallengeLevelConfig>,
              {&ContentCheck::CheckSense, &ContentCheck::CheckWords});
    // A service without its file is off.
    for (const auto& [name, kind] : kinds) {
        if (!kind->folder.empty() && kind->folder != "Common/") continue;
        const auto exists = [&, file = name + ".json"](const char* place) {
            return fs::exists(folder / place / file);
        };
        const bool isThere = kind->folder.empty() ? exists("AllEnvironments") ||
                                                        (exists("development") && exists("production"))
                                                  : exists("");
        if (!isThere)
            _faults.push_back((folder / name).string() +
                              ".json: there is no such file, so its service is off");
    }
}

/// The game takes them from here when its server names none: without them, the goods cost nothing.
void ContentCheck::CheckPrices(const Value& features) {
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
        if (!value) _faults.push_back(_file.string() + ": there is no \"" + name + "\"");
    }
}

/// A pack without a price can't be bought, and of two products with one id the second never is.
void ContentCheck::CheckProducts(const Value& features) {
    std::set<std::string_view> ids;
    for (const Value& product : ListIn(features, "shopProducts")) {
        if (!ids.insert(TextIn(product, "id")).second) Fault(product, "id", "another product has this id");
        const std::string_view type = TextIn(product, "priceType");
        if (type != "coins" && type != "store")
            Fault(product, "priceType", "a product needs the \"priceType\" \"coins\" or \"store\"");
        else if (type == "coins" && NumberIn(product, "price") < 1)
            Fault(product, "price", "what costs coins needs a \"price\"");
        else if (type == "store" && TextIn(product, "googlePlaySku").empty())
            Fault(product, "priceType", "what the store sells needs its \"googlePlaySku\"");
    }
}

void ContentCheck::CheckLetters(const Value& letters) {
    std::set<std::string_view> ids;
    for (const Value& letter : ListIn(letters, "messages")) {
        const std::string_view id = TextIn(letter, "id");
        if (id.empty() || !ids.insert(id).second) Fault(letter, "id", "a letter needs an \"id\" of its own");
        CheckWordsOfLetter(letter);
    }
    for (const auto& [key, letter] : Entries(letters.Find("engagementKeys"))) CheckWordsOfLetter(letter);
}

/// It is written in English, with its words in each other language below that one's name.
void ContentCheck::CheckWordsOfLetter(const Value& letter) {
    for (const auto& [language, texts] : _languages) {
        if (language == "EN") continue;
        const Value* translation = letter.Find(language);
        for (const char* words : {"title", "description"}) {
            if (letter.Find(words) && (!translation || TextIn(*translation, words).empty()))
                Fault(letter, words, "the letter's " + std::string(words) + " is missing in " + language);
        }
    }
}

/// One quest follows the other by its number. Where one is missing, there is never a next one.
void ContentCheck::CheckQuests(const Value& quests) {
    const Value::List& all = ListIn(quests, "_quests");
    std::set<int64_t> ids;
    for (const Value& quest : all) {
        const int64_t id = NumberIn(quest, "_id");
        if (id < 1 || id > static_cast<int64_t>(all.size()) || !ids.insert(id).second)
            Fault(quest, "_id", "quests are numbered from 1 to " + std::to_string(all.size()));
        if (NumberIn(quest, "_tilesNeeded") < 1)
            Fault(quest, "_tilesNeeded", "a quest asks for one tile at least");
        const Value* timer = quest.Find("_timer");
        if (!timer || NumberIn(*timer, "days") + NumberIn(*timer, "hours") + NumberIn(*timer, "minutes") < 1)
            Fault(quest, "_timer", "a quest needs some time, or it is over as it begins");
    }
}

void ContentCheck::CheckMoments(const Value& vibrations) {
    VibrationServiceConfig config;
    FromJson(ToJson(vibrations), config);
    for (const std::string_view name : VibrationTargetNames()) {
        const auto isMeant = [&](const VibrationTargetConfig& entry) {
            return entry.Target == VibrationTargetFromName(name);
        };
        if (std::ranges::none_of(config.VibrationConfigs, isMeant))
            Fault(vibrations, "VibrationConfigs", "it says nothing of " + std::string(name));
    }
}

void ContentCheck::CheckServer() {
    Check(_content / "server/features.json", ReadAndWrite<GameContentData>,
          {&ContentCheck::CheckSense, &ContentCheck::CheckWords, &ContentCheck::CheckPrices,
           &ContentCheck::CheckProducts});
    Check(_content / "server/letters.json", ReadAndWrite<WrittenLetters>,
          {&ContentCheck::CheckSense, &ContentCheck::CheckLetters});
}

void ContentCheck::CheckCode() {
    for (const char* area : {"framework", "game"}) {
        for (const char* kind : {".h", ".cpp"}) {
            for (const fs::path& file : FilesIn(_content.parent_path() / area, kind)) {
                if (file.string().ends_with("_test.cpp")) continue;
                for (const auto& [place, text] : TextsInCode(file)) {
                    if (!IsKnown(_languages, text))
                        _faults.push_back(place + ": no language has \"" + text + "\"");
                }
            }
        }
    }
}

void ContentCheck::CheckViews(Runtime& runtime) {
    ViewCheck views(_content, _names, _languages, runtime);
    views.CheckWords();
    // What is wrong already would come again, without its line.
    for (const auto check : {&ViewCheck::CheckLinks, &ViewCheck::CheckLife}) {
        if (_faults.empty() && views.Faults().empty()) (views.*check)();
    }
    _faults.insert(_faults.end(), views.Faults().begin(), views.Faults().end());
}

void ContentCheck::CheckGardens(Runtime& runtime) {
    const Look look = [&runtime](ContentCheck& check, const Value& gardens) {
        int64_t next = 1;
        for (const Value& garden : ListIn(gardens, "_sceneConfigs")) {
            if (NumberIn(garden, "sceneId") != next++)
                check.Fault(garden, "sceneId", "gardens follow each other as 1, 2, 3 …");
            check.CheckGarden(garden, runtime);
        }
    };
    Check(_content / "config/FeatureConfigs/SceneConfigurations.json", ReadAndWrite<Value>, {look});
}

/// Each thing must come up for sale at some time, where players can find it: a garden is finished with the
/// last one, and only then comes the next garden.
void ContentCheck::CheckGarden(const Value& garden, Runtime& runtime) {
    const std::string name = "scene_view_" + std::to_string(NumberIn(garden, "sceneId"));
    const SceneObject* object = runtime.views.Create(runtime.scene, name, nullptr);
    const SceneView* view = object ? object->Get<SceneView>() : nullptr;
    if (!view) return Fault(garden, "sceneId", "there is no view called " + name);
    for (int frame = 0; frame < 3; ++frame) runtime.Step(1 / 60.0, 1 / 60.0);

    std::set<int64_t> ids;
    std::map<int64_t, Vec2> places;              // of what is for sale
    std::map<int64_t, std::set<int64_t>> needs;  // also by way of others
    for (const Value& item : ListIn(garden, "itemConfigs")) {
        const int64_t id = NumberIn(item, "id");
        const std::string number = "number " + std::to_string(id);
        const SceneItemView* thing = view->Find(static_cast<int>(id));
        if (!ids.insert(id).second) Fault(item, "id", "two things have the " + number);
        if (!thing) Fault(item, "id", name + ".json has no place for " + number);
        if (!thing || NumberIn(item, "price") == 0) continue;
        for (const Value& other : ListIn(item, "dependencies")) {
            const int64_t before = static_cast<int64_t>(other.Number());
            if (!places.contains(before))
                Fault(
                    item, "dependencies",
                    number + " needs number " + std::to_string(before) + ", which is not for sale before it");
            needs[id].insert(before);
            needs[id].insert(needs[before].begin(), needs[before].end());
        }
        // What does not wait for each other can be for sale together.
        const Vec2 place = thing->Object().Rect()->WorldCenter();
        for (const auto& [other, there] : places) {
            if (needs[id].contains(other)) continue;
            if (std::abs(place.x - there.x) <= 1.5f && std::abs(place.y - there.y) <= 1.8f)
                Fault(item, "id",
                      "the price of " + number + " lies on that of number " + std::to_string(other));
        }
        places[id] = place;
    }
    runtime.scene.Clear();
}

/// A game with fewer tiles than its popup shows can't be won, and nobody can leave it.
void ContentCheck::CheckFortune(Runtime& runtime) {
    const SceneObject* popup = runtime.views.Create(runtime.scene, "TilesOfFortunePopup", nullptr);
    const auto* view = popup ? popup->Get<TilesOfFortunePopupView>() : nullptr;
    const int64_t shown = view ? static_cast<int64_t>(view->_tiles.size()) : 0;
    runtime.scene.Clear();
    const Look look = [shown](ContentCheck& check, const Value& settings) {
        int64_t count = 0;
        for (const Value& set : ListIn(settings, "TileSets")) count += NumberIn(set, "AppearCount");
        if (count < shown)
            check.Fault(settings, "TileSets",
                        "the popup shows " + std::to_string(shown) + " tiles, and here are only " +
                            std::to_string(count));
    };
    Check(_content / "config/FeatureConfigs/TilesOfFortuneConfig.json", ReadAndWrite<Value>, {look});
}

}  // namespace vantrel
