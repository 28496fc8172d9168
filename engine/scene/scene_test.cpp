#include "engine/scene/scene.h"

#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/scene/links.h"

namespace vantrel {
namespace {

std::string calls;

class Speaker : public Component {
public:
    void OnCreate() override { calls += "create "; }
    void OnEnable() override { calls += "enable "; }
    void OnStart() override { calls += "start "; }
    void OnUpdate() override { calls += "update "; }
    void OnDisable() override { calls += "disable "; }
    void OnDestroy() override { calls += Object().FindBelow("part") ? "destroy " : "lost "; }
    void OnRectChanged() override { calls += "rect "; }

    Ref<SceneObject> _part;
    std::vector<Ref<Speaker>> _others;
    int _volume = 1;

private:
    BOOST_DESCRIBE_CLASS(Speaker, (Component), (_part, _others, _volume), (), ())
};

class SceneTest : public testing::Test {
protected:
    SceneTest() { calls.clear(); }
    void Frame() {
        _clock.Step(0.1);
        _scene.StartNew();
        _scene.Update();
        _scene.LateUpdate();
        _scene.EndFrame();
    }

    Clock _clock;
    Engine _engine{.clock = &_clock};
    Scene _scene{_engine};
};

TEST_F(SceneTest, ComponentsWakeStartAndEndInOrder) {
    SceneObject& object = _scene.Create("speaker");
    object.SetActive(false);
    const Ref<Speaker> speaker = object.Add<Speaker>();
    object.AddChild("part");
    Frame();
    EXPECT_EQ(calls, "");
    object.SetActive(true);
    EXPECT_EQ(calls, "create enable ");
    Frame();
    object.SetActive(false);
    object.SetActive(true);
    EXPECT_EQ(calls, "create enable start update disable enable ");
    calls.clear();
    object.Destroy();
    EXPECT_FALSE(speaker);
    EXPECT_EQ(calls, "");
    Frame();
    EXPECT_EQ(calls, "disable destroy ");
}

TEST_F(SceneTest, ADelayedEndWaitsForGameTime) {
    const Ref<SceneObject> object = _scene.Create("tile");
    object->Destroy(0.25f);
    Frame();
    Frame();
    EXPECT_TRUE(object);
    Frame();
    EXPECT_FALSE(object);
}

TEST_F(SceneTest, ACopyPointsIntoItself) {
    SceneObject& outside = _scene.Create("outside");
    Speaker& far = outside.Add<Speaker>();
    SceneObject& original = _scene.Create("card");
    SceneObject& part = original.AddChild("part");
    Speaker& speaker = original.Add<Speaker>();
    speaker._part = part;
    speaker._others = {part.Add<Speaker>(), far};
    speaker._volume = 7;
    part.SetLocalPosition({1, 2, 3});

    SceneObject& copy = original.Copy(&outside);
    const Speaker& copied = *copy.Get<Speaker>();
    EXPECT_EQ(copy.Name(), "card(Clone)");
    EXPECT_EQ(copied._part.Get(), copy.Find("part"));
    EXPECT_EQ(copied._others[0].Get(), copy.Find("part")->Get<Speaker>());
    EXPECT_EQ(copied._others[1].Get(), &far);
    EXPECT_EQ(copied._volume, 7);
    EXPECT_EQ(copy.Find("part")->LocalPosition(), Vec3(1, 2, 3));
}

TEST_F(SceneTest, PlacesFollowTheTree) {
    SceneObject& parent = _scene.Create("parent");
    SceneObject& child = parent.AddChild("child");
    child.SetLocalPosition({1, 0, 0.5f});
    EXPECT_EQ(child.WorldPosition(), Vec3(1, 0, 0.5f));
    parent.SetLocalPosition({10, 0, 1});
    parent.SetLocalRotation(90);
    parent.SetLocalScale(2);
    EXPECT_NEAR(child.WorldPosition().x, 10, 1e-5);
    EXPECT_NEAR(child.WorldPosition().y, 2, 1e-5);

    const Vec3 place = child.WorldPosition();
    child.SetParent(nullptr);
    EXPECT_NEAR((child.WorldPosition() - place).Length(), 0, 1e-5);
    EXPECT_EQ(child.WorldScale(), (Vec2{2, 2}));
    child.SetParent(&parent, KeepPlace::Local);
    EXPECT_NEAR(child.WorldRotation(), 180, 1e-4);

    parent.SetLocalScale(Vec2{1, 0});
    EXPECT_EQ(parent.ToLocal({10, 7}).Length(), 0);
}

TEST_F(SceneTest, RectanglesHangOnTheirAnchors) {
    SceneObject& panel = _scene.Create("panel");
    panel.AddRect().SetSizeDelta({400, 200});
    SceneObject& badge = panel.AddChild("badge");
    badge.AddRect().SetAnchors({1, 1}, {1, 1});
    badge.Rect()->SetAnchoredPosition({-10, -20});
    SceneObject& fill = panel.AddChild("fill");
    fill.AddRect().Fill();
    fill.Add<Speaker>();
    calls.clear();

    EXPECT_EQ(badge.LocalPosition(), Vec3(190, 80));
    panel.Rect()->SetSizeDelta({600, 200});
    EXPECT_EQ(badge.LocalPosition(), Vec3(290, 80));
    EXPECT_EQ(fill.Rect()->Size(), (Vec2{600, 200}));
    EXPECT_EQ(calls, "rect ");

    badge.SetLocalPosition({0, 0});
    EXPECT_EQ(badge.Rect()->AnchoredPosition(), (Vec2{-300, -100}));
    panel.Rect()->SetPivot({0, 0});
    EXPECT_EQ(badge.LocalPosition(), Vec3(300, 100));
}

}  // namespace
}  // namespace vantrel
