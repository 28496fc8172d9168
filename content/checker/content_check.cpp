/*
 * Checks the written content by reading it as the game does and comparing what comes back.
 * `FindFaults` runs the checks on one `ContentCheck`, whose fault list grows from one to the next.
 * `Check` sends a JSON text through a record and back, `FindLost` walks both versions side by
 * side, and a look chosen for the file searches for values that make no sense. While that runs,
 * `_file` and `_text` tell the `Fault` methods which line to name. The constructor loads the
 * languages first, since later checks look up words there. The checks that need the runtime come
 * last.
 */
#include "content/checker/content_check.h"

#include <algorithm>
#include <map>
#include <set>

#include "content/checker/code_texts.h"
#include "content/checker/file_in_hand.h"
#include "content/checker/game_rules.h"
#include "content/checker/view_check.h"
#include "engine/animation/clip.h"
#include "engine/audio/score.h"
#include "engine/base/contains.h"
#include "engine/base/log.h"
#include "engine/records/color.h"
#include "engine/records/lined_text.h"
#include "engine/runtime/runtime.h"
#include "engine/storage/files.h"
#include "engine/views/view_words.h"
#include "framework/core/config_resolver.h"
#include "framework/platform/vocabulary.h"
#include "game/events/jigsaw/puzzle_event_feature.h"
#include "game/goods/mailbox/mailbox_feature.h"
#include "game/goods/mailbox/mailbox_records.h"
#include "game/goods/shop/shop_feature.h"
#include "game/ground/items/item_kinds.h"
#include "game/ground/language/localization_feature.h"
#include "game/level/boost/zen_boost_records.h"
#include "game/level/deal/tile_icons.h"
#include "game/level/difficulty/difficulty_records.h"
#include "game/level/levels/level_drawing.h"
#include "game/level/outcome/summary_records.h"
#include "game/level/progress/level_feature.h"
#include "game/level/special/ftue_config.h"
#include "game/lobby/quest/meta_quest_feature.h"
#include "game/pastimes/daily/daily_challenge.h"
#include "game/pastimes/taps/tap_into_it_challenge_feature.h"
#include "game/player/content/game_content.h"
#include "game/player/user/user_state_feature.h"
#include "game/shell/start/pre_loader_feature.h"
#include "game/shell/start/vantrel_client.h"

namespace vantrel {

namespace fs = std::filesystem;

namespace {

/// These are written beside the settings, but the game asks for them separately.
struct SoldProducts {
    std::vector<ShopProductData> shopProducts;
};
BOOST_DESCRIBE_STRUCT(SoldProducts, (), (shopProducts))

template <class T>
std::string ReadAndWrite(const std::string& text, std::string* error) {
    T record;
    if (!FromJson(text, record, error)) return {};
    // What stays in `unknown` would be written out again, and a misspelt key would then look as if
    // the record had it. Without it, `FindLost` can tell that the key is gone.
    if constexpr (std::is_same_v<T, UserStateConfig>) record._defaultUserStateData.Parts().unknown.clear();
    return ToJson(record);
}

/// Reads what the server hands out, which two records share.
std::string ReadServed(const std::string& text, std::string* error) {
    // Both records read the same text, and either one alone would make the other's keys look
    // unknown. So both are written out and joined. Where both have a key, the one of the products
    // wins.
    GameContentData settings;
    SoldProducts products;
    if (!FromJson(text, settings, error) || !FromJson(text, products, error)) return {};
    settings.Parts().unknown.clear();
    Value known, sold;
    FromJson(ToJson(settings), known);
    FromJson(ToJson(products), sold);
    for (auto& entry : *sold.As<Value::Map>()) known[entry.first] = std::move(entry.second);
    return ToJson(known);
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

/// What a clip may say. It is read without a record.
struct ClipWords {
    // A `Value` holds whatever stands there, so `FindLost` finds only wrong names at the top of a
    // clip, such as "lop" for "loop". What lies below these four is left to `Clip::Parse`.
    Value length, loop, tracks, calls;
};
BOOST_DESCRIBE_STRUCT(ClipWords, (), (length, loop, tracks, calls))

std::string ReadClip(const std::string& text, std::string* error) {
    // An empty result stands for failure: `Check` can't read it as JSON and reports `error`
    // instead. The parsed clip itself is dropped, since parsing only serves to find its faults.
    return Clip::Parse(text, error) ? ReadAndWrite<ClipWords>(text, error) : std::string();
}

/// Keys that are no English words for players: they were agreed with others, who name texts by them.
constexpr std::string_view KeysOfTheirOwn[] = {
    "Claim the first place in Zerivir Ivizo to unlock.",
    "Complete a Full Month of Daily Puzzles to Unlock",
    "Complete more Gardens to unlock",
    "Complete {0} Zen Zone levels to Unlock",
    "Complete {0} milestones in The Collector to Unlock",
    "Complete {0} milestones in Yin Yang to Unlock",
    "Complete {0} puzzles in Fragment of Clarity to Unlock",
    "Home page",
    "Lvl. {0}",
    "Min",
    "No enough coins",
    "Purchase the First Time Offer to Unlock",
    "Reach the final Fortune Cookie to Unlock",
    "Reach the top of the Dragon Streak tower to Unlock",
    "Reach the top of the Pagoda Streak tower to Unlock",
};

/// Whether players read the settings of this name, in their language.
bool IsForPlayers(std::string_view key) {
    constexpr std::string_view names[] = {
        "ButtonText",      "Description", "Message",     "PopupText", "Text",
        "Title",           "title",       "TooltipText", "_quotes",   "_motivationalTexts",
        "unlockKeyTooltip"};
    return Contains(names, key);
}

}  // namespace

// `_names` is built from the member and not from the parameter, which has been moved from by then.
// This works because `_content` is declared before `_names`, and members are set up in that order.
ContentCheck::ContentCheck(fs::path content) : _content(std::move(content)), _names(_content) {
    for (const fs::path& file : FilesIn(_content / "texts")) {
        VocabularyData data;
        // A vocabulary that can't be read is passed over in silence here, because `CheckTexts`
        // reads the same files again and asks for the error. Its language has no entry in
        // `_languages` then.
        if (!ReadVocabulary(ReadFile(file).value_or(""), data, nullptr)) continue;
        for (LocalizedString& text : data.LocalizedStrings)
            _languages[file.stem()].emplace(std::move(text.Key), std::move(text.Value));
    }
}

// `content` holds the files as people write them, and `packed` is what the runtime loads. Both
// have to come from the same state, or views would be judged by older content. All checks share
// one instance, so the faults come back in the order of the calls below.
std::vector<std::string> ContentCheck::FindFaults(const fs::path& content, const fs::path& packed) {
    SetConsole(ConsoleLog::Nothing);  // whatever views complain of comes back as a fault, with its file
    Runtime runtime({.data = {}, .content = packed, .arguments = {}, .isVisible = false, .isStepped = true});
    VantrelClient::AddComponents(runtime);
    ContentCheck check(content);
    check.CheckTexts();
    check.CheckLookAndSound();
    check.CheckConfigurations();
    check.CheckServer();
    check.CheckLevels();
    check.CheckCode();
    check.CheckViews(runtime);
    if (!check.Faults().empty()) return check.Faults();  // the next checks need content without faults
    check.CheckLanguages(runtime);
    check.CheckWhatViewsShow(runtime);
    return check.Faults();
}

// Goes through `Check` so that each note gets its line. A key "Play" with the value "Start" gives
// a note, unless the key is one of `KeysOfTheirOwn`. If the file has real faults, such as unknown
// keys, they come back in the same list.
std::vector<std::string> ContentCheck::FindRewordedTexts(const fs::path& content) {
    ContentCheck check(content);
    const auto compare = [&check](const Value& vocabulary) {
        for (const Value& text : ListIn(vocabulary, "LocalizedStrings")) {
            const std::string key(TextIn(text, "Key")), words(TextIn(text, "Value"));
            if (key != words && !Contains(KeysOfTheirOwn, key))
                check.Fault(text, "Value", "note: the key \"" + key + "\" reads \"" + words + "\" by now");
        }
    };
    check.Check(content / "texts/EN.json", ReadAndWrite<VocabularyData>, compare);
    return check.Faults();
}

// Works only while `Check` runs, because `_text` is null at other times. The entry has to belong
// to that text, where its line is looked up. Checks outside of `Check` add to `_faults`
// themselves.
void ContentCheck::Fault(const Value::Map::value_type& entry, const std::string& what) {
    _faults.push_back(_file.string() + ":" + std::to_string(_text->LineOf(entry)) + ": " + what);
}

// The key may be one that is missing, which is often the very fault. Then the first entry of the
// object lends its line. An object without entries has no line to offer, so only the file is
// named.
void ContentCheck::Fault(const Value& object, std::string_view key, const std::string& what) {
    const Value::Map& entries = Entries(&object);
    if (entries.empty()) return _faults.push_back(_file.string() + ": " + what);
    const auto place = std::ranges::find(entries, key, [](const auto& entry) { return entry.first; });
    Fault(place == entries.end() ? entries.front() : *place, what);
}

/// Finds the place of a fault: readers of texts name the line at the end, or begin with the name of what is
/// wrong.
void ContentCheck::Fault(const std::string& error) {
    constexpr std::string_view end = ", line ";
    if (const size_t line = error.rfind(end); line != error.npos)
        return _faults.push_back(_file.string() + ":" + error.substr(line + end.size()) + ": " +
                                 error.substr(0, line));
    const Value::Map::value_type* place = nullptr;
    // The walk can't be stopped, so `!place` keeps the first entry with that name. If the name
    // occurs more than once, the line may be that of another entry than the one meant.
    ForEachEntry(_text->Content(), [&](const auto& entry) {
        if (!place && error.starts_with("\"" + entry.first + "\"")) place = &entry;
    });
    place ? Fault(*place, error) : _faults.push_back(_file.string() + ": " + error);
}

// `written` is the file and `kept` is what its record wrote back. If someone writes "pirce" for
// "price", the record has no such field, `kept` lacks the key, and it is reported as unknown. Once
// below "initialInventory", `isStart` stays true for everything deeper.
void ContentCheck::FindLost(const Value& written, const Value& kept, bool isStart) {
    if (const auto* entries = written.As<Value::Map>()) {
        // A gift is recognised by the fields of its record and not by what is written, since a
        // written gift may leave out its variant or contents and has to be checked all the same.
        if (kept.Find("variant") && kept.Find("contents")) CheckGift(written, isStart);
        for (const auto& entry : *entries) {
            if (entry.second.IsNone()) continue;
            if (entry.first == "cycle") continue;  // only the server reads it; see `CheckCycles`
            // A letter repeats its words in other languages, below the name of each.
            const Value* value = _languages.contains(entry.first) ? &kept : kept.Find(entry.first);
            if (value)
                FindLost(entry.second, *value, isStart || entry.first == "initialInventory");
            else
                Fault(entry, "unknown key \"" + entry.first + "\"");
        }
    } else if (const auto* list = written.As<Value::List>(), *others = kept.As<Value::List>();
               list && others) {
        // Elements are paired by their place, up to the end of the shorter list. This relies on
        // records keeping the order of their lists.
        for (size_t i = 0; i < std::min(list->size(), others->size()); ++i) {
            FindLost((*list)[i], (*others)[i], isStart);
            CheckStep((*list)[i], (*others)[i]);
        }
    }
}

/// Checks an element of a list, which may be a step, a prize or a product. `kept` says which fields it can
/// have: a gift must give something.
void ContentCheck::CheckStep(const Value& written, const Value& kept) {
    for (const char* gift : {"reward", "items", "item"}) {
        // For example, a written step {"day": 3} whose record has a "reward" is a fault. A record
        // without such a field gives no fault, because `kept` doesn't have it either.
        if (kept.Find(gift) && !written.Find(gift))
            Fault(written, gift, "this gives nothing: there is no \"" + std::string(gift) + "\"");
    }
}

/// Checks that every language has the texts that players read.
void ContentCheck::CheckWords(const Value& value) {
    if (const auto* list = value.As<Value::List>()) {
        for (const Value& element : *list) CheckWords(element);
    }
    // The "name" of a garden is shown to players, while "name" in other settings may be an
    // internal one. An object counts as a garden if it has "itemConfigs".
    const bool isGarden = value.Find("itemConfigs");
    for (const auto& entry : Entries(&value)) {
        CheckWords(entry.second);
        if (!IsForPlayers(entry.first) && !(isGarden && entry.first == "name")) continue;
        for (const std::string_view text : TextsIn(entry.second)) {
            if (!IsKnown(_languages, text)) Fault(entry, "no language has \"" + std::string(text) + "\"");
        }
    }
}

/// Checks the texts of one language: each has the variables of its key, and a counterpart in all others.
void ContentCheck::CheckVocabulary(const Value& vocabulary) {
    const Value* texts = vocabulary.Find("LocalizedStrings");
    if (!texts || !texts->As<Value::List>()) return _faults.push_back(_file.string() + ": it has no texts");
    std::set<std::string_view> keys;
    for (const Value& text : *texts->As<Value::List>()) {
        const auto* entries = text.As<Value::Map>();
        if (!entries || entries->empty()) continue;
        // All faults of a text name the line of its first entry, whichever of its entries is
        // wrong.
        const auto& place = entries->front();
        const Value *key = text.Find("Key"), *value = text.Find("Value");
        const std::string asked(key ? key->Text() : ""), said(value ? value->Text() : "");
        if (asked.empty() || said.empty()) {
            Fault(place, "a text needs a \"Key\" and a \"Value\"");
            continue;
        }
        // Variables are compared only if the braces are in order, so one slip isn't reported
        // twice. For the key "Lvl. {0}", a value without "{0}" is a fault, as players would never
        // see the number.
        if (const std::string_view fault = FaultOfBraces(said); !fault.empty())
            Fault(place, "\"" + said + "\" has " + std::string(fault));
        else if (VariablesOf(asked) != VariablesOf(said))
            Fault(place, "\"" + said + "\" needs the same places for values as its key");
        // The set holds views into the vocabulary, which outlives it. Views of `asked` would
        // dangle, as that string ends with each round of the loop.
        if (!keys.insert(key->Text()).second) Fault(place, "\"" + asked + "\" stands here twice");
        // Since every language file is checked against all languages, a key that only one file has
        // is reported at its line there, once for each language that lacks it.
        for (const auto& [language, known] : _languages) {
            if (!known.contains(asked)) Fault(place, "\"" + asked + "\" is missing in " + language + ".json");
        }
    }
}

/// Finds values that are readable but can't be meant. An empty list, for example, would take away prices or
/// prizes.
void ContentCheck::CheckSense(const Value& value) {
    if (const auto* list = value.As<Value::List>()) {
        for (const Value& element : *list) CheckSense(element);
    }
    for (const auto& entry : Entries(&value)) {
        const auto& [key, inner] = entry;
        CheckSense(inner);
        const auto* list = inner.As<Value::List>();
        if (list && list->empty()) Fault(entry, "\"" + key + "\" is empty: fill it, or leave it out");
        if (key == "_amount" && inner.Number() == 0) Fault(entry, "\"_amount\" is one at least");
        for (const std::string& missing : _names.Missing(entry)) Fault(entry, missing);
    }
    // For advertisements, -1 means that there is no end.
    const bool isEndless = value.Find("frequency") && NumberIn(value, "to") == -1;
    // A missing "to" counts as 0. So "from": 5 alone is a fault, because 0 < 5, while "from": 0
    // alone passes.
    const Value *from = value.Find("from"), *to = value.Find("to");
    if (from && !isEndless && (to ? to->Number() : 0) < from->Number())
        Fault(value, "to", "this ends before it begins");
}

// Called by `FindLost` for whatever has the fields of a gift. Checking goes on after an unknown
// type, but stops without an amount, as the other rules build on it. A chest with the amount 0
// that isn't part of the start gets two faults: one for the 0, and one because a chest needs
// exactly 1.
void ContentCheck::CheckGift(const Value& gift, bool isStart) {
    const std::string type(TextIn(gift, "type")), variant(TextIn(gift, "variant"));
    if (!KindSentAs(type, variant)) {
        // The quotes are open at both ends because the message below closes them. "coins" with the
        // variant "gold" reads: there is nothing called "coins" with the variant "gold" to give.
        const std::string form = variant.empty() ? "" : "\" with the variant \"" + variant;
        Fault(gift, "type", "there is nothing called \"" + type + form + "\" to give");
    }
    if (!gift.Find("amount")) return Fault(gift, "type", "how much of it? There is no \"amount\"");
    if (NumberIn(gift, "amount") == 0 && !isStart) Fault(gift, "amount", "\"amount\" is one at least");
    if (type != "chest") return;
    if (NumberIn(gift, "amount") != 1)
        Fault(gift, "amount", "each chest needs an entry of its own, with the amount 1");
    if (!gift.Find("contents")) Fault(gift, "type", "this chest is empty: it needs \"contents\"");
}

// Sets up `_file` and `_text`, runs the reader and then the comparisons. `look` gets the text as
// written, not as kept, so that its faults can be traced to lines. It runs only if the file was
// readable, and may rely on that.
void ContentCheck::Check(const fs::path& file, const Reader& reader, const Look& look) {
    _file = file;
    const FileInHand inHand(file);
    const std::string source = ReadFile(file).value_or("");
    // `_text` points to this local object, so it has to be reset before the method returns.
    // Neither a look nor a reader may keep anything from it.
    const LinedText text(source);
    _text = &text;
    std::string error;
    Value kept;
    if (FromJson(reader(source, &error), kept)) {
        FindLost(text.Content(), kept);
        // A record can't show that a key was written twice, since the key is there in `kept`
        // either way. That needs a search of its own in the text.
        FindRepeated(text.Content(), [this](const auto& entry, const auto& what) { Fault(entry, what); });
        if (look) look(text.Content());
    } else {
        Fault(error);
    }
    _text = nullptr;
}

void ContentCheck::CheckTexts() {
    for (const fs::path& file : FilesIn(_content / "texts"))
        Check(file, ReadAndWrite<VocabularyData>, [this](const Value& texts) { CheckVocabulary(texts); });
}

void ContentCheck::CheckLookAndSound() {
    // The names of colours are keys of a map, so any name is kept and none can be unknown. Only a
    // colour that can't be read is a fault here.
    for (const fs::path& file : FilesIn(_content / "look"))
        Check(file, ReadAndWrite<std::map<std::string, Color>>);
    for (const fs::path& file : FilesIn(_content / "clips")) Check(file, ReadClip);
    for (const char* folder : {"sounds", "music"}) {
        for (const fs::path& file : FilesIn(_content / folder)) Check(file, ReadAndWrite<Score>);
    }
}

void ContentCheck::CheckConfigurations() {
    const auto askForLevel = [this](const Value& settings, const char* key, int64_t number, GameType type) {
        const std::string level = GetLevelName(std::to_string(number), type);
        if (!_names.Has("level", level)) Fault(settings, key, "there is no level called \"" + level + "\"");
    };
    const auto checkRuns = [&](GameType type) {
        // `type` is copied because it is a parameter of `checkRuns` and gone when the rule is
        // called. `askForLevel` may be a reference, as it lives until the end of the method.
        return [&askForLevel, type](const Value& settings, const Complain&) {
            const int64_t amount = NumberIn(settings, "_levelsAmount");
            // Only the level with the highest number is looked for: with an amount of 40, that is
            // level 40. Gaps below it aren't noticed. An amount of 0 or none at all asks for no
            // level.
            if (amount > 0) askForLevel(settings, "_levelsAmount", amount, type);
        };
    };
    const auto checkRoad = [&](const Value& settings, const Complain&) {
        constexpr char key[] = "RealLevelsRange";
        // Without a range, both ends are read from an empty value instead of being skipped, so the
        // level for that number is asked for too.
        const Value none, *range = settings.Find(key);
        for (const char* end : {"x", "y"})
            askForLevel(settings, key, NumberIn(range ? *range : none, end), GameType::Default);
    };
    // These go by the bare file name, so a rule holds for the file in whatever folder it lies.
    // They run after `CheckSense` and `CheckWords`.
    const std::map<std::string, std::function<void(const Value&, const Complain&)>> rules{
        {"CoinRushFeatureConfig", checkRuns(GameType::CoinRush)},
        {"SamuraiBlitzFeatureConfig", checkRuns(GameType::SamuraiBlitz)},
        {"LevelFeatureConfig", checkRoad},
        {"DynamicDifficultyConfig", CheckDifficulty},
        {"MetaQuestConfig", CheckQuests},
        {"VibrationServiceConfig", CheckMoments},
        {"HTTPServiceConfig", CheckRequests},
        {"SocketConfig", CheckRequests},
    };
    std::map<std::string, const ConfigKind*> kinds;
    // Only pointers are kept, so the rows of `ConfigKinds` have to outlive this method. The folder
    // of a row ends with a slash, as in "Common/", and so the key equals the path of the file
    // without its extension.
    for (const ConfigKind& kind : ConfigKinds()) kinds[kind.folder + kind.name] = &kind;

    const fs::path folder = _content / "config";
    for (const fs::path& file : FilesIn(folder)) {
        const std::string name = file.stem(), path = fs::relative(file, folder).replace_extension();
        const Look look = [&, rule = rules.find(name)](const Value& settings) {
            CheckSense(settings);
            CheckWords(settings);
            if (rule != rules.end()) rule->second(settings, _complain);
        };
        // "LevelConfig7" is for one level.
        const bool isForLevel = path.starts_with("LevelConfig");
        const auto ofFeature = FilesOfFeatures.find(isForLevel ? "DefaultLevelConfig" : path);
        auto kind = kinds.find(path);
        // "production/HTTPServiceConfig" has no row of its own, so it is looked up as
        // "HTTPServiceConfig". The full path goes first, so that a row with a folder wins over one
        // without.
        if (kind == kinds.end() && path != name) kind = kinds.find(name);  // in the folder of an environment
        if (ofFeature != FilesOfFeatures.end())
            Check(file, ofFeature->second, look);
        else if (kind != kinds.end())
            Check(file, kind->second->readAndWrite, look);
        else
            _faults.push_back(file.string() + ": unknown file name, as far as content_check.cpp knows");
    }
    for (const fs::path& file : FilesIn(_content / "challenges"))
        Check(file, ReadAndWrite<DailyChallengeLevelConfig>, [this](const Value& day) { CheckSense(day); });
    // A service without its file is off.
    for (const auto& [name, kind] : kinds) {
        // Only services are missed when they have no file: those with a row without a folder, and
        // those in "Common/". Rows for other folders may go without one.
        if (!kind->folder.empty() && kind->folder != "Common/") continue;
        const auto exists = [&, file = name + ".json"](const char* place) {
            return fs::exists(folder / place / file);
        };
        // A service without a folder needs one file for all environments, or one for each of the
        // two. With a file in "development" alone it would be off in production, so that is a
        // fault. For "Common/" the name already holds the folder, and the place is empty.
        const bool isThere = kind->folder.empty() ? exists("AllEnvironments") ||
                                                        (exists("development") && exists("production"))
                                                  : exists("");
        if (!isThere)
            _faults.push_back((folder / name).string() +
                              ".json: there is no such file, so its service is off");
    }
}

void ContentCheck::CheckServer() {
    // `ReadServed` joins the two records that share this file. The rules each get the whole of it
    // and pick out their own part.
    Check(_content / "server/features.json", ReadServed, [this](const Value& features) {
        CheckSense(features);
        CheckWords(features);
        CheckCycles(features, _complain);
        CheckPrices(features, _complain);
        CheckProducts(features, _complain);
        CheckCookies(features, _complain);
        CheckTriggers(features, _complain);
        CheckLevelRewards(features, _complain);
    });
    Check(_content / "server/letters.json", ReadAndWrite<WrittenLetters>, [this](const Value& letters) {
        CheckSense(letters);
        CheckLetters(letters, _languages, _complain);
    });
}

void ContentCheck::CheckLevels() {
    for (const fs::path& file : FilesIn(_content / "levels")) {
        // Levels have a reader of their own and don't go through `Check`, so there is no line to
        // name. The fault gives the number of the board instead, counted from 1: index 0 is board
        // 1.
        const LevelData level = ReadLevelFile(ReadFile(file).value_or(""));
        for (size_t i = 0; i < level.BoardsList.size(); ++i) {
            if (HasRopeOverOthers(level.BoardsList[i]))
                _faults.push_back(file.string() + ": on board " + std::to_string(i + 1) +
                                  " a rope runs over a picture that doesn't hang on it");
        }
    }
}

void ContentCheck::CheckCode() {
    for (const char* area : {"framework", "game"}) {
        for (const char* kind : {".h", ".cpp"}) {
            // The code lies beside the content, so the search starts from its parent. `_content`
            // must not end with a slash: the parent of "x/content/" is "x/content" itself, and no
            // code would be found there.
            for (const fs::path& file : FilesIn(_content.parent_path() / area, kind)) {
                // What tests hand to these functions is never shown to players, so no language
                // needs it.
                if (file.string().ends_with("_test.cpp")) continue;
                for (const auto& [place, text] : TextsInCode(file)) {
                    if (!IsKnown(_languages, text))
                        _faults.push_back(place + ": no language has \"" + text + "\"");
                }
            }
        }
    }
}

void ContentCheck::CheckLanguages(Runtime& runtime) {
    const FileInHand inHand("LocalizationPopup.json");
    std::set<std::string> offered;
    // If the popup can't be created, `offered` stays empty, and each language that the game can
    // keep is reported as one that nobody can choose.
    if (const SceneObject* popup = runtime.views.Create(runtime.scene, "LocalizationPopup", nullptr)) {
        for (const auto& row : popup->Get<LocalizationPopupView>()->_languages)
            offered.insert(row->_language);
    }
    // The languages were copied as strings, so the scene with the popup can go before they are
    // compared.
    runtime.scene.Clear();
    // Read as a plain `Value`, the file loses nothing, so unknown keys don't show up here.
    // `CheckConfigurations` has looked for them with the right record.
    Check(_content / "config/Common/LocalizationConfig.json", ReadAndWrite<Value>,
          [&](const Value& settings) {
              std::set<std::string_view> loaded;
              for (const Value& info : ListIn(settings, "VocabularyInfos"))
                  loaded.insert(TextIn(info, "Language"));
              std::string known;
              for (int i = 0; !LocalizationFeature::LanguageOf(i).empty(); ++i)
                  known += " " + LocalizationFeature::LanguageOf(i);
              // Starts from the languages that have texts, and each needs three things: a number
              // that the game can store, an entry in the settings, and a row in the popup. Without
              // the number the other two would be of no use, so only that is reported.
              for (const auto& [language, texts] : _languages) {
                  if (LocalizationFeature::NumberOf(language) < 0)
                      _faults.push_back((_content / "texts" / language).string() +
                                        ".json: the game can't keep \"" + language +
                                        "\" as a player's choice, but only these:" + known);
                  else if (!loaded.contains(language) || !offered.contains(language))
                      Fault(settings, "VocabularyInfos",
                            "nobody can choose " + language +
                                ": it needs an entry here, and in LocalizationPopup.json a row, its name in "
                                "\"_languages\", and room in \"frameSize\"");
              }
          });
}

void ContentCheck::CheckViews(Runtime& runtime) {
    // `ViewCheck` collects its faults in a list of its own. They join the others at the end, and
    // until then both lists have to be asked.
    ViewCheck views(_content, _names, _languages, runtime);
    views.CheckWords();
    // Each check only makes sense without faults so far: it would find the same ones again, without their
    // line.
    for (const auto check : {&ViewCheck::CheckLinks, &ViewCheck::CheckLife}) {
        // The condition is tested again before each check, so a fault in the links also keeps
        // `CheckLife` from running.
        if (_faults.empty() && views.Faults().empty()) (views.*check)();
    }
    _faults.insert(_faults.end(), views.Faults().begin(), views.Faults().end());
}

// These files have been read with their records before. Here they are plain values, and only the
// looks matter, which compare the settings with views that the runtime provides. `FindFaults`
// comes here only if the earlier checks of content, code and views found nothing, though
// `CheckLanguages` may have added faults since.
void ContentCheck::CheckWhatViewsShow(Runtime& runtime) {
    const fs::path folder = _content / "config/FeatureConfigs";
    Check(folder / "SceneConfigurations.json", ReadAndWrite<Value>,
          [&](const Value& gardens) { CheckGardens(gardens, runtime, _complain); });
    Check(folder / "TilesOfFortuneConfig.json", ReadAndWrite<Value>,
          [&](const Value& settings) { CheckFortune(settings, runtime, _complain); });
    Check(_content / "server/features.json", ReadAndWrite<Value>,
          [&](const Value& features) { CheckShop(features, runtime, _complain); });
}

}  // namespace vantrel
