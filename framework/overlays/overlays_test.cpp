/*
 * Checks tooltips, alerts and scene changes by running the services in a small scene made for the
 * test. The fixture supplies view files and component classes; a test injects a service, calls it,
 * lets frames or seconds pass, and then looks at the scene's roots, the shown texts or the
 * recorded answers. Where a service has a config here, its text is set before the service is
 * injected. Several tests go through a chain of steps, so a later expectation builds on what the
 * earlier steps left behind.
 */
#include <gtest/gtest.h>

#include "engine/render/draw_groups.h"
#include "framework/overlays/components.h"
#include "framework/overlays/scene_transition_service.h"
#include "framework/overlays/system_alerts_service.h"
#include "framework/overlays/tooltip_service.h"
#include "framework/platform/localization_service.h"
#include "test_support/screen_services.h"

namespace vantrel {
namespace {

class OverlaysTest : public testing::Test {
protected:
    // The callback keeps a reference, so the string has to outlive whatever holds the callback.
    // Two successes and a failure read as "yyn".
    static Done Note(std::string& results) {
        return [&results](const Result& result) { results += result.Success() ? "y" : "n"; };
    }

    // Declared before `game` and so destroyed after it: a callback that runs while `game` is torn
    // down still has its string.
    std::string closed;
    // First the view files under the names that configs use, then the functions that add component
    // classes. A path such as "ok/label" leads to a child, and "." means the object itself.
    ScreenServices game{
        {{"Alert",
          R"({"Canvas": {"_layer": "System", "_order": 10}, "ScaleTransition": {"_animateTime": 0.2}, "children": [
                                        {"name": "title", "ExtendedText": {"_localizationKey": "Oops"}}, {"name": "text", "ExtendedText": {}},
                                        {"name": "ok", "ExtendedButton": {}, "children": [{"name": "label", "ExtendedText": {}}]}],
                                       "SystemAlertView": {"_title": "title", "_message": "text", "_buttonText": "ok/label",
                                                           "_closeButton": "ok"}})"},
         {"TooltipView", R"({"at": "fill", "Canvas": {"_layer": "System"}, "children": [
                                {"name": "bubble", "at": "center", "children": [{"name": "text", "Label": {}}]}],
                             "TooltipView": {"_tooltipRectTransform": "bubble", "_tooltipText": "text"}})"},
         {"Cover", R"({"BaseView": {}, "CanvasGroup": {}, "FadeTransition": {"_animateTime": 0.2}})"},
         {"Waiting", R"({"CanvasGroup": {}, "LoadingScreenTransition": {},
                         "LoadingScreenView": {"_canvasGroup": ".", "_cancel": "cancel", "_loadingImg": "sign",
                                               "_blockerImage": "shade", "_showDelay": 0.1},
                         "children": [{"name": "cancel", "ExtendedButton": {}}, {"name": "sign"},
                                      {"name": "shade", "Image": {}}]})"},
         {"Hills", R"({"BaseView": {}})"},
         {"Sea", R"({"BaseView": {}})"},
         {"PopupUiBlocker",
          R"({"at": "fill", "Canvas": {}, "CanvasGroup": {}, "FadeTransition": {"_animateTime": 0.2},
                                                "UiBlockerView": {"_closeButton": "shade", "_canvasGroup": "."},
                                                "children": [{"name": "shade", "at": "fill", "TouchArea": {}, "Button": {}}]})"}},
        {AddOverlayComponents}};
};

TEST_F(OverlaysTest, ATooltipGoesWithTheThingThatItPointsAt) {
    auto& tooltips = game.services.Inject<TooltipService>(std::make_shared<TooltipService>());
    // The destroyed round goes first because it leaves the scene empty. The other round leaves its
    // inactive thing behind, which would make a third root where 2 are expected.
    for (const bool isDestroyed : {true, false}) {
        SceneObject& thing = game.scene.Create("thing");
        tooltips.ShowTooltip("Touch me", thing);
        game.Frames(5);
        EXPECT_EQ(game.scene.Roots().size(), 2u);
        isDestroyed ? thing.Destroy() : thing.SetActive(false);
        game.Frames(1);
        // A thing that was only switched off is still a root itself, so 1 remains although the
        // tooltip has gone.
        EXPECT_EQ(game.scene.Roots().size(), isDestroyed ? 0u : 1u);
    }
}

TEST_F(OverlaysTest, ATooltipStaysBesideItsThingInAnotherWindowAndGoesWithTheWheel) {
    auto& tooltips = game.services.Inject<TooltipService>(std::make_shared<TooltipService>());
    SceneObject& thing = game.scene.Create("thing");
    const Ref tooltip = tooltips.ShowTooltip("Touch me", thing);
    game.Frames(2);
    const SceneObject& bubble = *tooltip->View()->Object().Find("bubble");
    // A copy, because `bubble` moves on and the later checks measure against this first place.
    const Vec3 before = bubble.WorldPosition();
    thing.SetWorldPosition({9, 3, 0});
    game.Frames(2);
    EXPECT_EQ(bubble.WorldPosition().y, before.y) << "it may just be jumping";
    game.camera.SetPixels({1200, 1200});
    game.Frames(2);
    EXPECT_NEAR(bubble.WorldPosition().x, 9, 0.001f) << "a wide window has room for it beside the canvas";
    // Two frames after the move the height was still the old one; by now it has risen by the
    // thing's 3.
    EXPECT_NEAR(bubble.WorldPosition().y, before.y + 3, 0.001f);
    game.input.WheelTurned(game.scene, 1);
    game.Frames(5);
    // A `Ref` turns false once its object has gone, so this asks without touching a dead tooltip.
    EXPECT_FALSE(tooltip);
}

TEST_F(OverlaysTest, ATooltipGoesWhenSomethingElseCoversItsThing) {
    auto& tooltips = game.services.Inject<TooltipService>(std::make_shared<TooltipService>());
    SceneObject& popup = game.scene.Create("popup");
    const Ref below = tooltips.ShowTooltip("Locked", game.scene.Create("lock"));
    // This thing is a child of the popup, while the lock is a root of its own. `HideBehind` spares
    // the tooltip whose thing lies within the object it is given.
    const Ref inside = tooltips.ShowTooltip("Sent", popup.AddChild("button"));
    tooltips.HideBehind(popup);
    game.Frames(5);
    EXPECT_FALSE(below) << "whoever has shown it sees that it has gone";
    EXPECT_TRUE(inside);
}

TEST_F(OverlaysTest, AnAlertIsAnsweredOnce) {
    game.assets.data["config/Common/SystemAlertConfig"] = R"({"ResourceRelativePath": "Alert"})";
    game.services.Inject<BackHandleService>(std::make_shared<BackHandleService>(game.input));
    auto& alerts = game.services.Inject<SystemAlertsService>(std::make_shared<SystemAlertsService>());
    alerts.ShowAlertMessage({"Oops", "", "", ""}, Note(closed));
    alerts.ShowAlertMessage({"Oops", "", "", ""}, Note(closed));
    // Answers the first alert by its button. The second is still open, so just one "y" is noted.
    game.scene.Roots()[0]->GetBelow<ExtendedButton>()->OnPointerClick({});
    EXPECT_EQ(closed, "y");
    game.scene.Clear();  // another one is loaded
    game.Frames(1);
    // Clearing the scene answers nobody, and a frame later an alert stands there again.
    EXPECT_EQ(closed, "y");
    EXPECT_EQ(game.scene.Roots().size(), 1u);
    // The first press comes too early and changes nothing, so "y" stays. The second comes half a
    // second later, counts, and gives "yy".
    for (const char* answers : {"y", "yy"}) {
        game.input.BackPressed();
        game.Frames(1);
        EXPECT_EQ(closed, answers) << "not before it can be read";
        game.Seconds(0.5f);
    }
    alerts.ShowAlertMessage({"Oops", "", "", ""}, Note(closed));
    // An alert that is still open is answered with success here, so its caller isn't left waiting.
    alerts.Dispose();
    EXPECT_EQ(closed, "yyy");
    alerts.ShowInternetDisconnectionAlert(Note(closed));  // nobody can show it any more
    // The refusal arrives within the call itself, before another frame has run.
    EXPECT_EQ(closed, "yyyn");
    game.Frames(1);
    EXPECT_TRUE(game.scene.Roots().empty());
}

TEST_F(OverlaysTest, ScenesChangeBehindACover) {
    game.assets.data["config/Common/SceneServiceConfig"] =
        R"({"DefaultTransition": "Cover", "Scenes": ["Hills", "Sea"]})";
    auto& scenes = game.services.Inject<SceneTransitionService>(std::make_shared<SceneTransitionService>());
    std::string told;
    // Writes the state's number, with "!" for a failure: a call refused during `TransitionStarted`
    // reads "1!".
    const auto note = [&told](const ResultOf<TransitionState>& state) {
        told += std::to_string(static_cast<int>(state.Data)) + (state.Success() ? " " : "! ");
    };
    const auto standing = [this] {
        std::string names;
        for (const auto& root : game.scene.Roots()) names += root->Name() + " ";
        return names;
    };
    scenes.LoadScene(0, note, {});
    game.Frames(2);
    // After two frames the cover is still fading in, so the state is `TransitionStarted` and this
    // call is refused.
    scenes.LoadScene(1, note, {});
    game.Seconds(1);
    EXPECT_EQ(told, "1 1! 2 3 4 ") << "the second one is refused, and the first goes on";
    EXPECT_EQ(standing(), "Hills ");

    told.clear();
    scenes.LoadScene(1, note, {.autoStartExitTransition = false});
    game.Seconds(1);
    EXPECT_EQ(standing(), "Cover Sea ");
    scenes.RevertTransition(0, note);
    game.Seconds(1);
    EXPECT_EQ(standing(), "Cover Hills ");
    scenes.StartExitTransition();
    game.Seconds(1);
    // The cover already stands when the scene is reverted, so the second load begins at 2, not 1.
    // The 4 comes from `StartExitTransition`.
    EXPECT_EQ(told, "1 2 3 2 3 4 ");
    EXPECT_EQ(standing(), "Hills ");

    told.clear();
    std::string loaded;
    const Subscription loads =
        scenes.OnSceneLoadingCompleted.Add([&](int scene) { loaded += std::to_string(scene); });
    // `kept` is read after `RevertTransition` has replaced the service's stored callback, which
    // works because `Tell` runs a copy. With 99 characters the text is too long for the storage
    // that common libraries keep inside a string, so a destroyed one would mean reading freed
    // memory.
    const auto changeMind = [&, kept = std::string(99, ' ')](const ResultOf<TransitionState>& state) {
        if (state.Data == TransitionState::LoadingCompleted) scenes.RevertTransition(0, note);
        told += kept.substr(98);
    };
    scenes.LoadScene(1, changeMind, {.autoStartExitTransition = false});
    game.Seconds(1);
    scenes.StartExitTransition();
    game.Seconds(1);
    // `Tell` notes scene 1 before the callback reverts to 0, so the first event still says 1 and
    // the next says 0.
    EXPECT_EQ(loaded, "10");
    // Two spaces stand for states 1 and 2. At state 3 the revert writes its own "2 " before the
    // third space follows; "3 4 " then comes from the new load.
    EXPECT_EQ(told, "  2  3 4 ");

    told.clear();
    scenes.LoadScene(7, note, {});
    game.Seconds(1);
    // The list has scenes 0 and 1, so 7 fails at state 3, and `Complete` passes the same failure
    // on with 4.
    EXPECT_EQ(told, "1 2 3! 4! ");
}

TEST_F(OverlaysTest, TheSignForThoseWhoWaitCanCoverTheChangeOfScenes) {
    game.assets.data["config/Common/SceneServiceConfig"] =
        R"({"DefaultTransition": "Waiting", "Scenes": ["Hills"]})";
    auto& scenes = game.services.Inject<SceneTransitionService>(std::make_shared<SceneTransitionService>());
    scenes.LoadScene(0, {}, {.autoStartExitTransition = false});
    // No frame has run, so the cover is the only root. The reference stays good through the revert
    // below, which reuses this cover.
    const SceneObject& cover = *game.scene.Roots()[0];
    const CanvasGroup& group = *cover.Get<CanvasGroup>();
    EXPECT_EQ(group.Alpha(), 0) << "a short wait shows nothing";
    EXPECT_FALSE(cover.Children()[0]->IsActive()) << "there is nothing to cancel";
    game.Seconds(1);
    EXPECT_EQ(group.Alpha(), 1);
    scenes.StartExitTransition();
    game.Seconds(0.15f);
    // Leaving doesn't change the state until the cover is out, which is why a revert is still
    // allowed halfway through the fade.
    EXPECT_EQ(scenes.State(), TransitionState::LoadingCompleted);
    EXPECT_GT(group.Alpha(), 0) << "it fades away";
    EXPECT_LT(group.Alpha(), 1);
    scenes.RevertTransition(0, {});
    game.Seconds(1);
    ASSERT_EQ(scenes.State(), TransitionState::LoadingCompleted) << "it comes back for another scene";
    // The cover and the new "Hills".
    ASSERT_EQ(game.scene.Roots().size(), 2u);
    EXPECT_EQ(group.Alpha(), 1);
    scenes.StartExitTransition();
    game.Seconds(0.5f);
    EXPECT_EQ(scenes.State(), TransitionState::Idle);
    ASSERT_EQ(game.scene.Roots().size(), 1u);
    EXPECT_EQ(game.scene.Roots()[0]->Name(), "Hills");
}

TEST_F(OverlaysTest, AlertsSpeakThePlayersLanguage) {
    BundleWriter words;
    words.AddData(
        "texts", "German",
        R"({"LocalizedStrings":[{"Key":"Oops","Value":"Hoppla"},{"Key":"No pond","Value":"Kein Teich"},
                                 {"Key":"Ok","Value":"Gut"}]})");
    // The config pairs "DE" with "German", the name of the entry in this bundle. The file has to
    // be written and opened before the words are loaded.
    WriteFile(game.folder.path / "texts", words.Finish());
    game.content.Open(game.folder.path / "texts");
    game.assets.data["config/Common/SystemAlertConfig"] = R"({"ResourceRelativePath": "Alert"})";
    game.assets.data["config/Common/LocalizationConfig"] =
        R"({"DefaultLanguage":"DE","VocabularyInfos":[["DE","German"]]})";
    auto& texts =
        game.services.Inject<LocalizationService>(std::make_shared<LocalizationService>(game.preferences));
    auto& alerts = game.services.Inject<SystemAlertsService>(std::make_shared<SystemAlertsService>());
    // The empty title leaves the view file's own key, "Oops", in place.
    alerts.ShowAlertMessage({"", "No pond", "Ok", ""});
    const auto said = [&] {
        const auto& view = *game.scene.Roots()[0]->Get<SystemAlertView>();
        return view._title->Text() + ". " + view._message->Text() + ". " + view._buttonText->Text();
    };
    // No words are loaded yet, so the keys themselves are shown.
    EXPECT_EQ(said(), "Oops. No pond. Ok");
    texts.LoadSelectedOrDefaultLanguage({});  // the words come while it stands there
    game.Frames(2);
    EXPECT_EQ(said(), "Hoppla. Kein Teich. Gut");
    alerts.Dispose();
}

}  // namespace
}  // namespace vantrel
