#include "content/checker/content_check.h"

#include <algorithm>
#include <map>
#include <memory>
#include <set>

#include "engine/animation/clip.h"
#include "engine/audio/score.h"
#include "engine/base/contains.h"
#include "engine/records/lined_text.h"
#include "engine/runtime/runtime.h"
#include "engine/storage/files.h"
#include "engine/views/view_words.h"
#include "framework/core/config_resolver.h"
#include "framework/platform/vocabulary.h"
#include "game/events/jigsaw/puzzle_event_feature.h"
#include "game/goods/shop/shop_feature.h"
#include "game/ground/items/item_kinds.h"
#include "game/level/boost/zen_boost_records.h"
#include "game/level/deal/tile_icons.h"
#include "game/level/difficulty/difficulty_records.h"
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

/// The names of a text's variables: "0" for "Level {0}" and "Level { 0 }".
std::multiset<std::string> VariablesOf(const std::string& text) {
    std::multiset<std::string> variables;
    for (size_t at = text.find('{'); at != text.npos; at = text.find('{', at + 1)) {
        std::string name = text.substr(at + 1, text.find('}', at) - at - 1);
        std::erase(name, ' ');
        variables.insert(std::move(name));
    }
    return variables;
}

std::vector<fs::path> FilesIn(const fs::path& folder) {
    std::vector<fs::path> files;
    std::error_code none;
    for (const auto& entry : fs::recursive_directory_iterator(folder, none)) {
        if (entry.path().extension() == ".json") files.push_back(entry.path());
    }
    std::ranges::sort(files);
    return files;
}

/// Whether a complaint such as "…: expected a link, not a number" can be about the value, or what is in it.
bool CanBeAbout(std::string_view complaint, const Value& value) {
    const auto says = [complaint](const char* given) {
        return complaint.find(std::string(", not a ") + given) != std::string_view::npos;
    };
    if (value.As<std::string>()) return !says("number") && !says("list");
    if (value.As<int64_t>() || value.As<double>()) return !says("text") && !says("list");
    const auto* list = value.As<Value::List>();
    return !list || says("list") ||
           std::ranges::any_of(*list, [=](const Value& element) { return CanBeAbout(complaint, element); });
}

/// The lines in which a view's text gives the field that a complaint names: "…: Label._text: …".
std::vector<int> LinesOfField(const LinedText& text, const Value& value, std::string_view complaint) {
    std::vector<int> lines;
    const auto add = [&](const Value& inner) {
        const std::vector<int> more = LinesOfField(text, inner, complaint);
        lines.insert(lines.end(), more.begin(), more.end());
    };
    if (const auto* list = value.As<Value::List>()) std::ranges::for_each(*list, add);
    for (const auto& [key, inner] : Entries(&value)) {
        for (const auto& field : Entries(IsClassName(key) ? &inner : nullptr)) {
            if (complaint.find(": " + key + "." + field.first + ":") != std::string_view::npos &&
                CanBeAbout(complaint, field.second))
                lines.push_back(text.LineOf(field));
        }
        add(inner);
    }
    return lines;
}

}  // namespace

ContentCheck::ContentCheck(fs::path content) : _content(std::move(content)) {
    for (const fs::path& file : FilesIn(_content / "texts")) {
        VocabularyData data;
        if (!ReadVocabulary(ReadFile(file).value_or(""), data, nullptr)) continue;
        for (LocalizedString& text : data.LocalizedStrings)
            _languages[file.filename()].insert(std::move(text.Key));
    }
}

std::vector<std::string> ContentCheck::FindFaults(const fs::path& content, const fs::path& packed) {
    Runtime runtime({.data = {}, .content = packed, .arguments = {}, .isVisible = false, .isStepped = true});
    VantrelClient::AddComponents(runtime);
    ContentCheck check(content);
    check.CheckTexts();
    check.CheckMotionAndSound();
    check.CheckConfigurations();
    check.CheckServer();
    check.CheckViews(runtime);
    return check.Faults();
}

void ContentCheck::Fault(const Value::Map::value_type& entry, const std::string& what) {
    _faults.push_back(_file.string() + ":" + std::to_string(_text->LineOf(entry)) + ": " + what);
}

void ContentCheck::FindLost(const Value& written, const Value& kept) {
    if (const auto* entries = written.As<Value::Map>()) {
        for (const auto& entry : *entries) {
            if (entry.second.IsNone()) continue;
            if (entry.first == "cycle") {
                CheckCycle(entry.second);
                continue;
            }
            const Value* value = kept.Find(entry.first);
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
    const auto check = [this](const auto& entry, const Value& text) {
        const auto isKnown = [&](const auto& language) {
            return language.second.contains(std::string(text.Text()));
        };
        if (!text.Text().empty() && std::ranges::none_of(_languages, isKnown))
            Fault(entry, "no language has \"" + std::string(text.Text()) + "\"");
    };
    if (const auto* list = value.As<Value::List>()) {
        for (const Value& element : *list) CheckWords(element);
    }
    const bool isGarden = value.Find("itemConfigs");
    for (const auto& entry : Entries(&value)) {
        CheckWords(entry.second);
        if (!IsForPlayers(entry.first) && !(isGarden && entry.first == "name")) continue;
        check(entry, entry.second);
        if (const auto* texts = entry.second.As<Value::List>()) {
            for (const Value& text : *texts) check(entry, text);
        }
    }
}

/// A language says something for each key, with the same variables, and knows what the others know.
void ContentCheck::CheckVocabulary(const Value& vocabulary) {
    const Value* texts = vocabulary.Find("LocalizedStrings");
    if (!texts || !texts->As<Value::List>()) return _faults.push_back(_file.string() + ": it has no texts");
    std::set<std::string_view> known;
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
        if (!known.insert(key->Text()).second) Fault(place, "\"" + asked + "\" stands here twice");
        for (const auto& [file, keys] : _languages) {
            if (!keys.contains(asked)) Fault(place, "\"" + asked + "\" is missing in " + file);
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
        // A pause only says that a feature is off, and a streak is on as long as it has settings.
        const Value* cycle = key == "winStreak" || key == "dragonStreak" ? inner.Find("cycle") : nullptr;
        if (cycle && cycle->Find("pauseHours")) Fault(entry, "\"" + key + "\" can't have a pause");
        if (key != "type" || !value.Find("amount")) continue;
        const Value* variant = value.Find("variant");
        const std::string_view form = variant ? variant->Text() : "";
        if (!KindSentAs(inner.Text(), form)) {
            Fault(entry, "there is nothing called \"" + std::string(inner.Text()) +
                             (form.empty() ? "" : "\" with the variant \"" + std::string(form)) +
                             "\" to give");
        } else if (inner.Text() == "chest" && value.Find("amount")->Number() != 1) {
            Fault(entry, "each chest needs an entry of its own, with the amount 1");
        }
    }
}

void ContentCheck::Check(const fs::path& file, const Reader& reader, std::initializer_list<Look> looks) {
    _file = file;
    const std::string source = ReadFile(file).value_or("");
    const LinedText text(source);
    _text = &text;
    std::string error;
    Value kept;
    if (FromJson(reader(source, &error), kept)) {
        FindLost(text.Content(), kept);
        for (const Look look : looks) (this->*look)(text.Content());
    } else {
        _faults.push_back(file.string() + ": " + error);
    }
    _text = nullptr;
}

void ContentCheck::CheckTexts() {
    for (const fs::path& file : FilesIn(_content / "texts"))
        Check(file, ReadAndWrite<VocabularyData>, {&ContentCheck::CheckVocabulary});
}

void ContentCheck::CheckMotionAndSound() {
    for (const fs::path& file : FilesIn(_content / "clips")) Check(file, ReadClip);
    for (const char* folder : {"sounds", "music"}) {
        for (const fs::path& file : FilesIn(_content / folder)) Check(file, ReadAndWrite<Score>);
    }
}

void ContentCheck::CheckConfigurations() {
    const std::initializer_list<Look> looks{&ContentCheck::CheckSense, &ContentCheck::CheckWords};
    std::map<std::string, const ConfigKind*> kinds;
    for (const ConfigKind& kind : ConfigKinds()) kinds[kind.folder + kind.name] = &kind;

    const fs::path folder = _content / "config";
    for (const fs::path& file : FilesIn(folder)) {
        const std::string name = file.stem(), path = fs::relative(file, folder).replace_extension();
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
        Check(file, ReadAndWrite<DailyChallengeLevelConfig>, looks);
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

void ContentCheck::CheckServer() {
    Check(_content / "server/features.json", ReadAndWrite<GameContentData>,
          {&ContentCheck::CheckSense, &ContentCheck::CheckWords, &ContentCheck::CheckPrices});
    // Letters come in each language, as players read them.
    Check(_content / "server/letters.json", ReadAndWrite<Value>, {&ContentCheck::CheckSense});
}

void ContentCheck::CheckViews(Runtime& runtime) {
    struct View {
        fs::path file;
        std::unique_ptr<LinedText> text;
    };
    std::map<std::string, View, std::less<>> views;
    for (const fs::path& file : FilesIn(_content / "views"))
        views[file.stem()] = {file, std::make_unique<LinedText>(ReadFile(file).value_or(""))};

    const auto textOf = [&views](std::string_view name) -> const Value* {
        const auto found = views.find(name);
        return found == views.end() ? nullptr : &found->second.text->Content();
    };
    for (const auto& [name, view] : views) {
        _file = view.file;
        _text = view.text.get();
        for (const ViewSlip& slip : FindViewSlips(view.text->Content(), runtime.components, textOf))
            Fault(*slip.entry, slip.what);
    }
    _text = nullptr;
    if (!_faults.empty()) return;  // the same slips again, without their lines

    std::set<std::string> told;  // a mistake in a file comes again with each view that uses it
    for (const std::string& fault : runtime.views.ValidateViews(runtime.scene).faults) {
        // "the view Shop: Shop/title: Label._text: …", or "Shop/title: Label._text" for a link that is unset
        const size_t start = fault.starts_with("the view ") ? 9 : 0;
        const std::string built = fault.substr(start, fault.find_first_of("/:", start) - start);
        std::vector<std::string> own, used;
        for (const auto& [name, view] : views) {
            for (const int line : LinesOfField(*view.text, view.text->Content(), fault + ":"))
                (name == built ? own : used).push_back(view.file.string() + ":" + std::to_string(line));
        }
        const std::vector<std::string>& places = own.empty() ? used : own;
        if (places.size() != 1)
            _faults.push_back((views.contains(built) ? views[built].file : _content / "views").string() +
                              ": " + fault);
        else if (told.insert(places[0]).second)
            _faults.push_back(places[0] + ": " + fault);
    }
}

}  // namespace vantrel
