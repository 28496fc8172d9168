#include "game/shell/start/pre_loader_view.h"

#include <gtest/gtest.h>

#include "engine/runtime/runtime.h"
#include "game/shell/start/vantrel_client.h"

namespace vantrel {
namespace {

TEST(PreLoaderViewTest, AnotherLookGoesOnWhereTheFirstOneWas) {
    Runtime runtime({.data = testing::TempDir() + "pre_loader_view_test",
                     .content = "packed",
                     .arguments = {},
                     .isVisible = false,
                     .isStepped = true});
    VantrelClient::AddComponents(runtime);
    const auto make = [&](const std::string& name) -> PreLoaderView& {
        return *runtime.views.Create(runtime.scene, name, nullptr)->Get<PreLoaderView>();
    };
    const auto wait = [&](int frames) {
        while (frames-- > 0) runtime.Step(1 / 60.0, 1 / 60.0);
    };
    const auto fillOf = [](const PreLoaderView& view) {
        return view.Object().Find("bar/fill")->Get<Image>()->FillAmount();
    };
    PreLoaderView& first = make("PreLoader");
    first.DisplayRelativeLoadingProgress(40);
    wait(60);
    EXPECT_FLOAT_EQ(fillOf(first), 0.4f);
    PreLoaderView& skin = make("PreLoaderBlossom");
    skin.ContinueFrom(first);
    EXPECT_FLOAT_EQ(fillOf(skin), 0.4f);
    skin.DisplayRelativeLoadingProgress(20);
    wait(60);
    EXPECT_FLOAT_EQ(fillOf(skin), 0.6f);

    const Ref left(&skin);
    bool isGone = false;
    skin.Leave([&] { isGone = true; });
    wait(10);
    EXPECT_FALSE(isGone) << "the bar fills first, and it fades";
    wait(60);
    EXPECT_TRUE(isGone);
    EXPECT_FALSE(left);
}

}  // namespace
}  // namespace vantrel
