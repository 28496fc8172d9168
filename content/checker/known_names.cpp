#include "content/checker/known_names.h"

#include "content/checker/sources.h"
#include "engine/records/json.h"
#include "engine/records/lined_text.h"
#include "engine/storage/files.h"
#include "engine/views/view_words.h"
#include "framework/flow/action_service.h"
#include "framework/platform/vibration_target_names.h"

namespace vantrel {

namespace fs = std::filesystem;

namespace {

/// An entry with this key names something of this kind.
struct Reference {
    std::string_view key, kind;
};
constexpr Reference References[] = {
    // in settings
    {"bulletPrefab", "view"},
    {"DebugPanelPrefab", "view"},
    {"_debugScreenPrefab", "view"},
    {"_defaultPrefab", "view"},
    {"_emojiLookupCacheAsset", "view"},
    {"ExtraItem", "view"},
    {"packPrefab", "view"},
    {"popupPrefab", "view"},
    {"PopupPrefabName", "view"},
    {"PreLoaderView", "view"},
    {"SalePopupPrefab", "view"},
    {"ArrowCursor", "picture"},
    {"avatarName", "picture"},
    {"BigIconClosed", "picture"},
    {"BigIconOpened", "picture"},
    {"HandCursor", "picture"},
    {"IconClosed", "picture"},
    {"IconOpened", "picture"},
    {"_lockedAvatars", "picture"},
    {"_profileFrames", "picture"},
    {"_puzzles", "picture"},
    {"puzzleName", "picture"},
    {"rewardImageName", "picture"},
    {"Sprite", "picture"},
    {"Sprites", "picture"},
    {"unlockFrameName", "picture"},
    {"DefaultButtonClickSound", "sound"},
    {"Asset", "language"},
    {"DefaultLanguage", "language"},
    {"Language", "language"},
    {"_emojiAssetName", "set of emoji"},
    {"_levelAsset", "level"},
    {"_levelAssets", "level"},
    {"LevelAssets", "level"},
    {"ProductId", "product"},
    {"RemoveAdsProductId", "product"},
    {"shopProduct", "product"},
    {"googlePlaySku", "offer of the store"},
    {"skin", "skin of a chest"},
    {"UnlockAvatarName", "avatar to unlock"},
    {"UnlockFrameName", "frame to unlock"},
    // in views
    {"_actionType", "action"},
    {"action", "action"},
    {"Clip", "sound"},
    {"_clickSound", "sound"},
    {"_font", "font"},
    {"_inSound", "sound"},
    {"language", "language"},
    {"_musicClip", "sound"},
    {"_outSound", "sound"},
    {"PopupMusic", "sound"},
    {"animationClip", "motion"},
    {"_clip", "motion"},
    {"_completedAnimName", "motion"},
    {"_transitionIn", "motion"},
    {"_transitionOut", "motion"},
    {"_preset", "moment at which a phone vibrates"},
};

Value Read(const fs::path& file) {
    Value value;
    FromJson(ReadFile(file).value_or(""), value);  // somebody else says what is wrong with it
    return value;
}

}  // namespace

KnownNames::KnownNames(const fs::path& content) {
    for (const auto& [folder, kind] :
         {std::pair("views", "view"), std::pair("levels", "level"), std::pair("clips", "motion"),
          std::pair("sounds", "sound"), std::pair("music", "sound"), std::pair("texts", "language"),
          std::pair("emoji", "set of emoji")}) {
        for (const fs::path& file : FilesIn(content / folder)) _names[kind].insert(file.stem());
    }
    for (const fs::path& file : FilesIn(content / "art", ".svg")) _names["picture"].insert(file.stem());
    for (const fs::path& file : FilesIn(content / "art")) {  // emoji by their names
        const Value pictures = Read(file);
        for (const auto& [name, emoji] : Entries(&pictures)) _names["picture"].insert(name);
    }
    const Value colours = Read(content / "look/colours.json");
    for (const auto& [name, code] : Entries(&colours)) _names["colour"].insert(name);
    // Some settings define names that others refer to.
    const auto take = [this](const Value& settings, std::string_view key, std::string_view kind) {
        ForEachEntry(settings, [&](const auto& entry) {
            if (entry.first != key) return;
            for (const std::string_view name : TextsIn(entry.second)) _names[kind].emplace(name);
        });
    };
    take(Read(content / "fonts.json"), "name", "font");
    const Value features = Read(content / "server/features.json");
    if (const Value* products = features.Find("shopProducts")) take(*products, "id", "product");
    take(Read(content / "config/FeatureConfigs/PlayMoneyStoreConfig.json"), "Key", "offer of the store");
    take(Read(content / "config/FeatureConfigs/ChestItemConfig.json"), "SkinName", "skin of a chest");
    const Value profiles = Read(content / "config/FeatureConfigs/ProfileConfig.json");
    take(profiles, "avatarName", "avatar to unlock");
    take(profiles, "unlockFrameName", "frame to unlock");
    for (const std::string_view name : ActionNames()) _names["action"].emplace(name);
    for (const std::string_view name : VibrationTargetNames())
        _names["moment at which a phone vibrates"].emplace(name);
}

bool KnownNames::Has(std::string_view kind, std::string_view name) const {
    const auto known = _names.find(kind);
    return known != _names.end() && known->second.contains(name);
}

std::vector<std::string> KnownNames::Missing(const Value::Map::value_type& entry) const {
    std::vector<std::string> missing;
    for (const auto& [key, kind] : References) {
        if (key != entry.first) continue;
        for (const std::string_view name : TextsIn(entry.second)) {
            const bool isOpen = name.starts_with('$');  // a view's parameter
            if (!isOpen && !Has(kind, name))
                missing.push_back("there is no " + std::string(kind) + " called \"" + std::string(name) +
                                  "\"");
        }
    }
    return missing;
}

}  // namespace vantrel
