#include <gtest/gtest.h>

#include "framework/overlays/components.h"
#include "framework/overlays/toaster_service.h"
#include "test_support/log_recorder.h"
#include "test_support/screen_services.h"

namespace vantrel {
namespace {

enum class Screen { Lobby = 1, Level = 2 };

class ToasterTest : public testing::Test {
protected:
    ToasterTest() {
        game.assets.data["config/Common/ToasterServiceConfig"] =
            R"({"CanvasSettings": {"SortingLayerName": "System", "SortingOrder": 8}})";
        toasters = &game.services.Inject<ToasterService>(std::make_shared<ToasterService>(game.preferences));
        game.Frames(1);
        toasters->InitToasterCanvas();
        toasters->OnStateChange(static_cast<int>(Screen::Level), false);
    }
    void Show(const std::string& message, ToasterConfig config = {}, int outDelay = -1,
              const std::string& file = "Toaster") {
        toasters->ShowToaster(
            file, message,
            [this](BaseToasterView& view) { texts += view.Object().Get<Label>()->Text() + ";"; },
            [this](const Result& result) { told += result.Success() ? "y" : "n"; }, std::move(config),
            outDelay);
    }
    /// What can be read now.
    std::string Seen() {
        std::string texts;
        for (const auto& root : game.scene.Roots()) {
            if (const Label* label = root->GetBelow<Label>()) texts += label->Text();
        }
        return texts;
    }

    std::string told, texts;  ///< the latter: what their views said when they were loaded
    ScreenServices game{
        {{"Toaster", R"({"Label": {"_text": "as it is"}, "BaseToasterView": {"_messageText": "."}})"},
         {"NoToaster", R"({"BaseView": {}})"}},
        {AddOverlayComponents}};
    ToasterService* toasters = nullptr;
};

TEST_F(ToasterTest, OneAfterTheOtherForItsTime) {
    const LogRecorder log;
    Show("first");
    Show("broken", {}, -1, "NoToaster");
    Show("missing", {}, -1, "Missing");
    Show("", {}, 5);
    game.Seconds(2.5f);
    game.scene.Clear();  // it outlives a scene
    game.Frames(1);
    EXPECT_EQ(Seen(), "first");
    EXPECT_EQ(told, "y");
    const SceneObject& canvas = *game.scene.Find("Toaster Service Canvas");
    EXPECT_EQ(canvas.Get<Canvas>()->Order(), 8);
    const SceneObject& room = *canvas.Children().front();
    EXPECT_EQ(room.Rect()->Size().x, 2048) << "it is drawn for another resolution";
    EXPECT_FLOAT_EQ(room.Rect()->Size().x * room.LocalScale().x, Canvas::Width);
    game.Seconds(1);
    EXPECT_EQ(Seen(), "as it is");
    EXPECT_EQ(told, "ynny");
    game.Seconds(4);
    EXPECT_EQ(Seen(), "as it is");
    game.Seconds(1.5f);
    EXPECT_EQ(Seen(), "");
    EXPECT_EQ(texts, "as it is;as it is;");
}

TEST_F(ToasterTest, WaitsForItsStateAndForThePlayersSwitch) {
    Show("level", ToasterConfig().AllowOnState(Screen::Level), 1);
    toasters->OnStateChange(static_cast<int>(Screen::Lobby), true);
    Show("lobby", ToasterConfig().AllowOnState(Screen::Lobby), 1);
    Show("anywhere", {}, 1);
    game.Seconds(2);
    EXPECT_EQ(told, "y") << "the one on its way came, the others wait while popups are blocked";
    toasters->OnStateChange(static_cast<int>(Screen::Level), false);
    game.Seconds(0.5f);
    EXPECT_EQ(Seen(), "anywhere");
    game.Seconds(2);
    EXPECT_EQ(Seen(), "");
    toasters->Block();
    Show("too late");
    toasters->SetEnableNotification(false);
    toasters->UnBlock();
    Show("unwanted");
    game.Seconds(1);
    EXPECT_EQ(told, "yy");
    EXPECT_EQ(game.preferences.GetInt("enable_notifications"), 0);
}

}  // namespace
}  // namespace vantrel
