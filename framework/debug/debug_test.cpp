#include <gtest/gtest.h>

#include <cmath>

#include "engine/storage/files.h"
#include "framework/controllers/base_view_controller.h"
#include "framework/core/debugger.h"
#include "framework/debug/back_office_users_service.h"
#include "framework/debug/components.h"
#include "framework/debug/debug_panel_service.h"
#include "framework/debug/email_service.h"
#include "framework/debug/text_collect_service.h"
#include "framework/debug/udp_logger_service.h"
#include "test_support/log_recorder.h"
#include "test_support/screen_services.h"
#include "test_support/temp_folder.h"

namespace vantrel {
namespace {

TEST(CircleDetectorTest, OnlyACircleOpens) {
    constexpr Vec2i Screen{550, 1200};
    const auto draw = [&](auto place, int points, int wanted) {
        CircleDetector detector;
        detector.numOfCircleToShow = wanted;
        int opened = 0;
        for (int i = 0; i <= points; ++i) opened += detector.IsGestureDone(place(i), Screen) ? 1 : 0;
        return opened;
    };
    const auto circle = [](int i) {
        const float angle = static_cast<float>(i) / 20 * 6.2832f;
        return Vec2{300 + 120 * std::cos(angle), 600 + 120 * std::sin(angle)};
    };
    EXPECT_EQ(draw(circle, 21, 1), 1);
    EXPECT_EQ(draw(circle, 21, 2), 0);
    EXPECT_GT(draw(circle, 45, 2), 0);
    EXPECT_EQ(draw(circle, 8, 1), 0) << "too few points";
    EXPECT_EQ(draw([](int i) { return Vec2{static_cast<float>(20 * i), 300}; }, 60, 1), 0) << "a line";
    EXPECT_EQ(draw([](int i) { return Vec2{i % 2 ? 400.0f : 100.0f, 300}; }, 60, 1), 0) << "a zigzag";
}

TEST(DebugSliderTest, TellsItsShareOfTheSlidersOwnRange) {
    ScreenServices game{{{"Volume", R"({"Slider":{"_minimum":2,"_maximum":10,"_value":5}, "Label":{},
                                        "DebugSlider":{"_slider":".","_valueText":".","_roundValue":0.5}})"}},
                        {AddDebugComponents}};
    SceneObject& volume = *game.views.Create(game.scene, "Volume", nullptr);
    std::vector<float> told;
    volume.Get<DebugSlider>()->Init([&](float value) { told.push_back(value); });
    volume.Get<Slider>()->SetValue(8.25f);
    EXPECT_EQ(volume.Get<Label>()->Text(), "8") << "a half goes to the even neighbour";
    volume.Get<DebugSlider>()->SetStartingValue(3);
    EXPECT_EQ(told, (std::vector{0.5f, 0.825f}));
}

TEST(EmailServiceTest, FilesGoTogetherBelowTheLimit) {
    const TempFolder folder;
    const auto file = [&](const char* name, int megabytes) {
        WriteFile(folder.path / name, "");
        std::filesystem::resize_file(folder.path / name, static_cast<uintmax_t>(megabytes) << 20);
        return folder.path / name;
    };
    const LogRecorder log;
    Debugger::IsEnableLogs = true;
    const auto groups =
        EmailService::SplitAttachmentsToMaxEmailSize({file("a", 10), file("b", 10), folder.path / "none",
                                                      file("large", 30), file("c", 10), file("d", 14)});
    ASSERT_EQ(groups.size(), 3u);
    EXPECT_EQ(groups[0].size(), 2u);
    EXPECT_EQ(groups[1], std::vector{folder.path / "c"}) << "24 MB in all would be too much";
    EXPECT_EQ(log.Count(LogType::Error, "Add attachment failed"), 2);
}

TEST(TextCollectTest, ATextCountsOnceForAllNumbers) {
    ScreenServices game{{}};
    game.assets.data["config/production/TextCollectServiceConfig"] = "{}";
    auto& texts =
        game.services.Inject<TextCollectService>(std::make_shared<TextCollectService>(game.folder.path));
    SceneObject& popup = game.scene.Create("#Popup Id:5 Shop(Clone)");
    auto& label = popup.AddChild("title").Add<Label>();
    for (const char* text : {"Level 12", "Level 13", "12:30", "x3", "+100", "50%", "10k", "(5)", "A", "é",
                             "<size=120%>Say \"7\"</size>\nand go"})
        label.SetText(text);
    popup.AddChild("Name").Add<Label>().SetText("Somebody");
    EXPECT_EQ(texts.ToCSV(),
              "Shop, , title, \"<size=120%>Say \"\"{0}\"\"</size>\\nand go\"\n"
              "Shop, , title, \"Level {0}\"\n");
}

class PageView : public BaseView {
    BOOST_DESCRIBE_CLASS(PageView, (BaseView), (), (), ())
};

class PageController : public BaseViewController<PageView> {
protected:
    void OnViewLoaded() override {}
};

/// A view sets its texts before a controller has taken it, and again afterwards.
TEST(TextCollectTest, EachTextKnowsItsControllerAndStandsThereOnce) {
    ScreenServices game{{{"Page", R"({"PageView": {}, "Label": {}})"}},
                        {[](auto& classes) { classes.push_back(&ClassOf<PageView>()); }}};
    game.assets.data["config/production/TextCollectServiceConfig"] = "{}";
    auto& texts =
        game.services.Inject<TextCollectService>(std::make_shared<TextCollectService>(game.folder.path));
    auto& view = *game.views.Create(game.scene, "Page", nullptr)->Get<PageView>();
    view.Object().Get<Label>()->SetText("Cancel");
    const auto page = game.Factory().Create<PageController>();
    page->Initialize(view, true);
    view.Object().Get<Label>()->SetText("Stop");
    view.Object().Get<Label>()->SetText("Cancel");
    EXPECT_EQ(texts.ToCSV(),
              "Page, PageController, Page, \"Cancel\"\n"
              "Page, PageController, Page, \"Stop\"\n");
    page->Dispose();
}

TEST(BackOfficeUsersTest, TheLogGoesToTheChosenUser) {
    CoreServices core;
    core.assets.data["config/production/LoggerConfig"] =
        core.assets.data["config/production/UDPServiceConfig"] = "{}";
    core.assets.data["config/Common/BackOfficeUsersServiceConfig"] =
        R"({"BOUsersList":[{"Id":1,"Name":"A"},{"Id":2,"Name":"B","IPAddress":"127.0.0.9","Port":7}]})";
    ThreadInjector mainThread;
    core.services.Inject<LoggerService>(std::make_shared<LoggerService>(mainThread));
    auto& users = core.services.Inject<BackOfficeUsersService>(
        std::make_shared<BackOfficeUsersService>(core.preferences));
    auto& udp = core.services.Inject<UDPLoggerService>(std::make_shared<UDPLoggerService>());
    for (const auto& [address, port] : {std::pair("nonsense", 9000), std::pair("127.0.0.1", 70000)}) {
        udp.SetSettings(address, port);
        udp.StartConnection();
        EXPECT_FALSE(udp.IsActive()) << address << ":" << port;
    }
    udp.SetSettings("127.0.0.1", 9000);
    udp.StartConnection();
    EXPECT_TRUE(udp.IsActive());
    users.SelectUser(2);
    users.SelectUser(2);
    EXPECT_FALSE(udp.IsActive());
    EXPECT_EQ(udp.IPAddress() + ":" + std::to_string(udp.Port()), "127.0.0.9:7");
    users.SelectUser(1);
    users.UnSelectUser(2);
    EXPECT_EQ(core.preferences.GetText("_selectedBOUsers"), R"({"Users":[1]})");
    EXPECT_EQ(UDPLoggerService::FormatLogData({"grün", "", "m", "", LogType::Warning}),
              "Warning\n~\ngr?n\nm\n");
    core.services.DisposeAllServices();
}

}  // namespace
}  // namespace vantrel
