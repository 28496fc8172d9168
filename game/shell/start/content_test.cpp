#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <set>

#include "engine/records/json.h"
#include "engine/runtime/runtime.h"
#include "engine/storage/files.h"
#include "framework/core/enum_names.h"
#include "framework/platform/vibration_service.h"
#include "framework/platform/vibration_target_names.h"
#include "framework/ui/context_fields.h"
#include "framework/ui/localized_text.h"
#include "game/level/levels/level_data.h"
#include "game/lobby/garden/scene_configs.h"
#include "game/lobby/garden/scene_view.h"
#include "game/player/content/game_content.h"
#include "game/player/user/user_state_data.h"
#include "game/shell/start/vantrel_client.h"
#include "test_support/log_recorder.h"

namespace vantrel {
namespace {

/// The real content, as it ships.
class ContentTest : public testing::Test {
protected:
    ContentTest()
        : runtime({.data = testing::TempDir() + "content_test",
                   .content = "packed",
                   .arguments = {},
                   .isVisible = false,
                   .isStepped = true}) {
        VantrelClient::AddComponents(runtime);
    }

    std::map<std::string, std::string> Vocabulary(const std::string& language) {
        Value data;
        const std::string* text = runtime.assets.FindData("texts", language);
        std::map<std::string, std::string> texts;
        if (!text || !FromJson(*text, data)) return texts;
        for (const Value& entry : *data.Find("LocalizedStrings")->As<Value::List>()) {
            texts.emplace(entry.Find("Key")->Text(), entry.Find("Value")->Text());
        }
        return texts;
    }

    Runtime runtime;
};

TEST_F(ContentTest, EachViewCanBeShownByItself) {
    runtime.views.ShowSamples();
    const LogRecorder log;
    for (const std::string& name : runtime.assets.Names("views")) {
        const SceneObject* object = runtime.views.Create(runtime.scene, name, nullptr);
        for (const BaseView* view : object ? object->GetAllBelow<BaseView>() : std::vector<BaseView*>()) {
            if (view->EnableContext()) ValidateContextFields(*view);
        }
        for (int frame = 0; frame < 3; ++frame) runtime.Step(1 / 60.0, 1 / 60.0);
        runtime.scene.Clear();
    }
    for (const auto& line : log.lines) ADD_FAILURE() << line.message;
}

TEST_F(ContentTest, LanguagesKnowWhatViewsSay) {
    const auto english = Vocabulary("EN");
    std::set<std::string> unknown;  // many views use the same pieces
    for (const std::string& name : runtime.assets.Names("views")) {
        if (name == "Effects" || name == "Pieces" || name == "LevelEditor") continue;  // no player sees them
        const Ref<SceneObject> view(runtime.views.Create(runtime.scene, name, nullptr));
        for (const Label* label : view ? view->GetAllBelow<ExtendedText>() : std::vector<ExtendedText*>()) {
            const std::string& text = label->Text();
            if (!text.empty() && !english.contains(text) && unknown.insert(text).second)
                ADD_FAILURE() << name << ": no language has \"" << text << '"';
        }
        runtime.scene.Clear();
    }
}

/// The texts in the first argument of each call: both of a choice, but none that is only compared.
std::vector<std::string> TextsOfCalls(std::string_view code, const std::string& function) {
    std::vector<std::string> texts;
    for (size_t at = code.find(function + "("); at != code.npos; at = code.find(function + "(", at + 1)) {
        size_t textEnd = 0;  // a long text goes on in the next line
        int depth = 0;
        for (size_t i = at + function.size(); i < code.size(); ++i) {
            if (code[i] == '(' || code[i] == '{') ++depth;
            if (code[i] == ')' || code[i] == '}') --depth;
            if (depth == 0 || (depth == 1 && code[i] == ',')) break;
            if (code[i] != '"') continue;
            const size_t start = i++;
            while (code[i] != '"') i += code[i] == '\\' ? 2 : 1;
            Value text;
            EXPECT_TRUE(FromJson(code.substr(start, i + 1 - start), text));
            const std::string_view before = code.substr(0, start);
            if (textEnd && before.find_first_not_of(" \n", textEnd) == before.npos)
                texts.back() += text.Text();
            else if (!text.Text().empty() && !before.ends_with("== "))
                texts.emplace_back(text.Text());
            textEnd = i + 1;
        }
    }
    return texts;
}

TEST_F(ContentTest, LanguagesKnowWhatTheCodeSays) {
    const auto english = Vocabulary("EN");
    size_t count = 0;
    for (const char* area : {"framework", "game"}) {
        for (const auto& file : std::filesystem::recursive_directory_iterator("../../" + std::string(area))) {
            const std::string path = file.path();
            if (!path.ends_with(".h") && (!path.ends_with(".cpp") || path.ends_with("_test.cpp"))) continue;
            const std::string code = ReadFile(path).value_or("");
            for (const char* function : {"Localized", "Translate", "ShowAlertMessage"}) {
                for (const std::string& text : TextsOfCalls(code, function)) {
                    ++count;
                    EXPECT_TRUE(english.contains(text)) << path << ": no language has \"" << text << '"';
                }
            }
        }
    }
    EXPECT_GT(count, 50u);
}

TEST_F(ContentTest, WordsFitTheirPlacesInEachLanguage) {
    runtime.views.ShowSamples();
    const auto german = Vocabulary("DE");
    const FieldInfo& minFontSize = *RecordOf<Label>().Find("_minFontSize");
    for (const std::string& name : runtime.assets.Names("views")) {
        const Ref<SceneObject> view(runtime.views.Create(runtime.scene, name, nullptr));
        for (int frame = 0; frame < 3; ++frame) runtime.Step(1 / 60.0, 1 / 60.0);
        if (!view) continue;  // some end by themselves
        for (Label* label : view->GetAllBelow<ExtendedText>()) {
            if (!label->Object().Rect()) continue;
            const Vec2 room = label->Object().Rect()->Size();
            const float smallest =
                *static_cast<const float*>(minFontSize.In(static_cast<const void*>(label)));
            if (smallest > 0) label->SetFontSize(smallest);
            const auto translated = german.find(label->Text());
            for (const std::string& text :
                 {label->Text(), translated == german.end() ? std::string() : translated->second}) {
                label->SetText(text);
                const Vec2 size = label->SizeWithin(room.x);
                // A line may be a little higher than its place, since few letters take all of it.
                EXPECT_TRUE(size.x <= room.x + 2 && size.y <= room.y * 1.2f)
                    << name << ", " << label->Object().Name() << ": " << text;
            }
        }
        runtime.scene.Clear();
    }
}

TEST_F(ContentTest, EachKindOfTileIsDrawn) {
    for (const TileKind& kind : TileKinds()) {
        if (!kind.IsOffered || MakeTile(kind.Type).SpecialTileType == SpecialTileType::Undefined) continue;
        const bool lies = kind.Effect != SpecialTileEffect::Undefined;
        const std::string view = std::string(EnumName(kind.Type)) + (lies ? "TileEffect" : "TileView");
        EXPECT_TRUE(runtime.assets.FindData("views", view)) << view;
    }
}

TEST_F(ContentTest, EachThingOfAGardenCanBeBought) {
    SceneConfigurations gardens;
    ASSERT_TRUE(FromJson(*runtime.assets.FindData("config", "FeatureConfigs/SceneConfigurations"), gardens));
    for (const SceneConfig& garden : gardens._sceneConfigs) {
        SCOPED_TRACE(garden.name);
        SceneObject* view =
            runtime.views.Create(runtime.scene, "scene_view_" + std::to_string(garden.sceneId), nullptr);
        ASSERT_TRUE(view);
        for (int frame = 0; frame < 3; ++frame) runtime.Step(1 / 60.0, 1 / 60.0);
        // A thing comes after all that it needs, so what is on sale together are those without a way between.
        std::map<int, std::set<int>> needs;
        std::map<int, Vec2> places;
        for (const SceneItemConfiguration& item : garden.itemConfigs) {
            const SceneItemView* thing = view->Get<SceneView>()->Find(item.id);
            ASSERT_TRUE(thing) << item.description;
            if (item.price == 0) continue;
            for (const int id : item.dependencies) {
                ASSERT_TRUE(places.contains(id)) << item.description << " stands before what it needs";
                needs[item.id].insert(id);
                needs[item.id].insert(needs[id].begin(), needs[id].end());
            }
            const Vec2 place = thing->Object().Rect()->WorldCenter();
            for (const auto& [id, other] : places) {
                if (needs[item.id].contains(id)) continue;
                EXPECT_TRUE(std::abs(place.x - other.x) > 1.5f || std::abs(place.y - other.y) > 1.8f)
                    << item.description << ": its price lies on that of " << id;
            }
            places[item.id] = place;
        }
        runtime.scene.Clear();
    }
}

TEST_F(ContentTest, EachMomentIsFelt) {
    VibrationServiceConfig config;
    ASSERT_TRUE(
        FromJson(*runtime.assets.FindData("config", "FeatureConfigs/VibrationServiceConfig"), config));
    for (const std::string_view name : VibrationTargetNames()) {
        const auto isFelt = [&](const VibrationTargetConfig& entry) {
            return entry.Target == VibrationTargetFromName(name) && entry.VibrateMs > 0;
        };
        EXPECT_TRUE(std::ranges::any_of(config.VibrationConfigs, isFelt)) << name;
    }
}

template <class TRecord>
std::vector<std::string> KeysOf() {
    Value record;
    EXPECT_TRUE(FromJson(ToJson(TRecord()), record));
    std::vector<std::string> keys;
    for (const auto& [key, part] : *record.As<Value::Map>()) keys.push_back(key);
    std::ranges::sort(keys);
    return keys;
}

TEST(RecordPartsTest, NoTwoFeaturesUseOneKey) {
    for (const auto& keys : {KeysOf<UserStateData>(), KeysOf<GameContentData>()}) {
        EXPECT_GT(keys.size(), 25u) << "each feature brings some";
        const auto twice = std::ranges::adjacent_find(keys);
        EXPECT_EQ(twice, keys.end()) << *twice;
    }
}

}  // namespace
}  // namespace vantrel
