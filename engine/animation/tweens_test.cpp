#include "engine/animation/tweens.h"

#include <boost/describe/enumerators.hpp>
#include <boost/mp11/algorithm.hpp>

#include "engine/animation/animation_fixture.h"

namespace vantrel {
namespace {

class TweensTest : public AnimationFixture {};

TEST_F(TweensTest, ATweenReachesItsEndAndSaysSoOnce) {
    tweens.MoveLocal(object, {2, 4}, 1)->SetEase(Ease::Linear)->SetDelay(0.5f)->OnComplete(Note("end "));
    Step(0.25f, 4);
    EXPECT_NEAR(object.LocalPosition().x, 1, 1e-5);
    Step(0.25f, 4);
    EXPECT_EQ(object.LocalPosition(), Vec3(2, 4));
    EXPECT_EQ(calls, "end ");
    EXPECT_TRUE(tweens.IsEmpty());
    tweens.Rotate(object, 90, 0)->OnComplete(Note("now "));
    Step(0.1f);
    EXPECT_EQ(object.LocalRotation(), 90);
    EXPECT_EQ(calls, "end now ");
}

TEST_F(TweensTest, EveryEaseArrivesExactly) {
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<Ease>>([&](auto ease) {
        object.SetLocalScale(0.3f);
        tweens.Scale(object, 0.7f, 0.3f)->SetEase(ease.value);
        Step(0.1f, 3);
        EXPECT_EQ(object.LocalScale(), (Vec2{0.7f, 0.7f})) << ease.name;
    });
}

TEST_F(TweensTest, LoopsStartAgainOrTurnBack) {
    const TweenPtr again = tweens.RotateBy(object, 100, 1)->SetEase(Ease::Linear)->SetLoops(-1);
    tweens.MoveLocalX(object, 4, 1)->SetEase(Ease::Linear)->SetLoops(2, true)->OnComplete(Note("back"));
    Step(0.25f, 5);
    EXPECT_NEAR(object.LocalRotation(), 25, 1e-3);
    EXPECT_NEAR(object.LocalPosition().x, 3, 1e-3);
    Step(0.25f, 3);
    EXPECT_EQ(object.LocalPosition().x, 0);
    EXPECT_EQ(calls, "back");
    EXPECT_TRUE(again->IsActive());
}

TEST_F(TweensTest, ThreeWaysToStop) {
    const TweenPtr killed = tweens.MoveLocalX(object, 10, 1)->OnComplete(Note("killed "));
    Step(0.5f);
    killed->Kill();
    const float stopped = object.LocalPosition().x;
    Step(1);
    EXPECT_EQ(object.LocalPosition().x, stopped);
    tweens.MoveLocalX(object, 20, 1)->OnComplete(Note("completed "))->Complete();
    EXPECT_EQ(object.LocalPosition().x, 20);
    tweens.MoveLocalX(object, 30, 1)->OnComplete(Note("silent "))->Complete(false);
    EXPECT_EQ(object.LocalPosition().x, 30);

    const auto sequence = tweens.NewSequence(&object);
    sequence->Append(tweens.MoveLocalX(object, 40, 1)->OnComplete(Note("part ")))
        ->AppendCallback(Note("call "));
    sequence->Complete(false);
    EXPECT_EQ(object.LocalPosition().x, 40);

    const TweenPtr endless = tweens.MoveLocalX(object, 50, 1)->SetLoops(-1)->OnComplete(Note("endless "));
    endless->Complete();  // there is no end to jump to
    EXPECT_FALSE(endless->IsActive());
    EXPECT_EQ(object.LocalPosition().x, 40);
    EXPECT_EQ(calls, "completed ");
}

TEST_F(TweensTest, ATweenEndsSilentlyWithItsTargetOrOwner) {
    SceneObject &target = scene.Create("target"), &owner = scene.Create("owner");
    tweens.MoveLocalX(object, 1, 1)->SetOwner(owner)->OnComplete(Note("owned "));
    tweens.DelayedCall(&owner, 1, Note("delayed "));
    tweens.MoveLocalX(target, 1, 1)->OnComplete(Note("target "));
    const auto sequence = tweens.NewSequence(&object);
    sequence->Append(tweens.MoveLocalX(target, 1, 1)->OnComplete(Note("part ")))
        ->AppendCallback(Note("goes on"));
    Step(0.25f);
    owner.Destroy();
    target.Destroy();
    Step(0.25f, 8);
    EXPECT_EQ(calls, "goes on");
    EXPECT_LT(object.LocalPosition().x, 1);
}

TEST_F(TweensTest, AllOfATargetOrAnOwnerStop) {
    SceneObject &target = scene.Create("target"), &owner = scene.Create("owner");
    const auto sequence = tweens.NewSequence(&object);
    sequence->Append(tweens.MoveLocalX(target, 9, 1))->Join(tweens.MoveLocalX(object, 9, 1));
    tweens.DelayedCall(&owner, 0.5f, Note("call"));
    Step(0.25f);
    tweens.KillTarget(target);
    tweens.KillTarget(owner);
    Step(0.25f, 4);
    EXPECT_LT(target.LocalPosition().x, 9);
    EXPECT_EQ(object.LocalPosition().x, 9);
    EXPECT_EQ(calls, "");
}

TEST_F(TweensTest, OnEndIsCalledOnceHoweverATweenEnds) {
    SceneObject &target = scene.Create("target"), &owner = scene.Create("owner");
    const auto move = [&](SceneObject& moved, const char* name) {
        return tweens.MoveLocalX(moved, 1, 1)->SetOwner(owner)->OnEnd(Note(name));
    };
    move(object, "whole ");
    Step(1, 3);
    EXPECT_EQ(std::exchange(calls, {}), "whole ");
    move(object, "by another ");
    const TweenPtr own = move(object, "by its holder ");
    own->Kill();
    tweens.KillTarget(object);
    own->Kill();
    EXPECT_EQ(calls, "");
    Step(0.25f, 8);
    EXPECT_EQ(std::exchange(calls, {}), "by another ");
    move(target, "target gone ");
    target.Destroy();
    Step(0.25f, 8);
    EXPECT_EQ(std::exchange(calls, {}), "target gone ");
    move(object, "nobody there ");
    owner.Destroy();
    Step(0.25f, 8);
    EXPECT_EQ(calls, "");
}

TEST_F(TweensTest, CallbacksMayStopAndStartTweens) {
    const TweenPtr other = tweens.MoveLocalY(object, 1, 1)->OnComplete(Note("other "));
    tweens.MoveLocalX(object, 1, 0.25f)->OnComplete([&] {
        calls += "first ";
        other->Kill();
        for (int i = 0; i < 100; ++i) tweens.DelayedCall(&object, 0.25f, i ? nullptr : Note("second "));
    });
    Step(0.25f, 8);
    EXPECT_EQ(calls, "first second ");

    auto killed = tweens.NewSequence(&object);
    killed->AppendCallback([&] {
        killed = nullptr;
        tweens.KillTarget(object);
    });
    killed->AppendCallback(Note("killed "))->OnComplete(Note("killed "));
    auto skipped = tweens.NewSequence(nullptr);
    skipped->AppendCallback([&] { skipped->Complete(); })->AppendInterval(5);
    skipped->AppendCallback(Note("last "))->OnComplete(Note("end"));
    Step(0.25f, 2);
    EXPECT_EQ(calls, "first second last end");
    skipped = nullptr;
}

TEST_F(TweensTest, SequencesKeepTheirOrder) {
    for (const float step : {0.5f, 10.0f}) {
        calls.clear();
        const auto sequence = tweens.NewSequence(&object);
        sequence->AppendInterval(1)->AppendCallback(Note("a"));
        sequence->Append(tweens.MoveLocalX(object, 1, 1)->OnComplete(Note("b")));
        sequence->Join(tweens.MoveLocalY(object, 1, 3)->OnComplete(Note("d")));
        sequence->InsertCallback(3.5f, Note("c"))->AppendCallback(Note("e"))->OnComplete(Note("f"));
        EXPECT_NEAR(sequence->Length(), 4, 1e-5);
        Step(step, 2);
        EXPECT_EQ(calls, step < 1 ? "a" : "abcdef");
        Step(step, 7);
        EXPECT_EQ(calls, "abcdef");
        EXPECT_EQ(object.LocalPosition(), Vec3(1, 1));
    }
}

TEST_F(TweensTest, SequencesRunAgain) {
    const auto inner = tweens.NewSequence(&object);
    inner->AppendCallback(Note("a"))->Append(tweens.MoveLocalX(object, 8, 0.5f)->SetEase(Ease::Linear));
    const auto sequence = tweens.NewSequence(&object);
    sequence->Append(inner)
        ->Append(tweens.MoveLocalX(object, 0, 0.5f))
        ->AppendCallback(Note("b "))
        ->SetLoops(3);
    Step(0.25f, 5);
    EXPECT_EQ(calls, "ab a");
    EXPECT_NEAR(object.LocalPosition().x, 4, 1e-3);
    Step(0.3f, 8);
    EXPECT_EQ(calls, "ab ab ab ");
    EXPECT_FALSE(inner->IsActive());

    const auto there = tweens.NewSequence(&object);
    there->Append(tweens.MoveLocalX(object, 8, 1))
        ->Append(tweens.MoveLocalY(object, 8, 1))
        ->SetLoops(2, true);
    Step(0.25f, 8);
    EXPECT_EQ(object.LocalPosition(), Vec3(8, 8));
    Step(0.25f, 8);
    EXPECT_EQ(object.LocalPosition(), Vec3(0, 0));
}

TEST_F(TweensTest, PartsBehindAnEndlessOneNeverBegin) {
    const TweenPtr wobble = tweens.RotateBy(object, 10, 0.5f)->SetLoops(-1);
    const auto sequence = tweens.NewSequence(&object);
    sequence->Append(tweens.MoveLocalX(object, 1, 0.5f))->InsertCallback(wobble->Length() / 2, Note("never"));
    Step(0.25f, 3);
    EXPECT_EQ(object.LocalPosition().x, 1);
    sequence->Complete();
    EXPECT_EQ(calls, "");
}

TEST_F(TweensTest, ShakesAndPunchesComeToRest) {
    object.SetLocalPosition({3, 4});
    tweens.ShakeLocal(object, 0.5f, 1);
    tweens.PunchScale(object, {-0.2f, -0.2f}, 0.2f);
    Step(0.05f);
    EXPECT_NE(object.LocalPosition(), Vec3(3, 4));
    EXPECT_NE(object.LocalScale(), (Vec2{1, 1}));
    Step(0.05f, 12);
    EXPECT_EQ(object.LocalPosition(), Vec3(3, 4));
    EXPECT_EQ(object.LocalScale(), (Vec2{1, 1}));
}

}  // namespace
}  // namespace vantrel
