/*
 * Plays short clips on a two-node model built in memory and checks how high the nodes stand after
 * frames of chosen length. "idle" lifts the body and loops, while "hit" and "death" move the arm
 * up and down and do not loop. Heights are local, so the motion of the body does not show in that
 * of its child, the arm.
 */
#include "engine/animation/ClipPlayer.h"
#include "engine/scene/ModelInstance.h"
#include "support/ExpectedLog.h"
#include "support/UiTest.h"

namespace {

using namespace engine;

class ClipPlayerTest : public UiTest {
  protected:
    void SetUp() override {
        UiTest::SetUp();
        auto model = std::make_shared<Model>();
        model->Nodes = {{.Name = "body"}, {.Name = "arm", .Parent = 0}};
        const auto clip = [](std::string name, int node, float to, bool loops) {
            // Two keys, at 0 and 1 second, move the node evenly: "hit" has lifted the arm to 4 of
            // 8 after half a second.
            ModelTrack track{.Node = node, .Times = {0, 1}, .Values = {{0, 0, 0, 0}, {0, to, 0, 0}}};
            return ModelClip{std::move(name), 1, {track}, {{"loops", loops ? 1.f : 0.f}}};
        };
        model->Clips = {clip("idle", 0, 4, true), clip("hit", 1, 8, false), clip("death", 1, -8, false)};
        Object& unit = AddModel(model);
        Player = &unit.Add<ClipPlayer>();
        Instance = unit.Get<ModelInstance>();
        Frame(0);
    }
    float Height(const char* part) const { return Instance->Part(part)->Transform().LocalPosition().y; }
    ClipPlayer* Player = nullptr;
    ModelInstance* Instance = nullptr;
};

TEST_F(ClipPlayerTest, AClipWithoutALoopHoldsItsLastPoseUntilTheNextClip) {
    EXPECT_TRUE(Player->Play("hit"));
    Frame(0.5);
    EXPECT_FLOAT_EQ(Height("arm"), 4);
    Frame(1);
    EXPECT_FLOAT_EQ(Height("arm"), 8);
    EXPECT_FALSE(Player->IsPlaying("hit"));
    EXPECT_FALSE(Player->Play("wave"));
    EXPECT_TRUE(ExpectedLog::Has("has no clip wave"));
    Player->Play("idle");
    // The loop wraps 1.25 seconds to 0.25, which gives the body 0.25 * 4 = 1. "idle" has no track
    // for the arm, which returns to 0.
    Frame(1.25);
    EXPECT_TRUE(Player->IsPlaying("idle"));
    EXPECT_FLOAT_EQ(Height("body"), 1);
    EXPECT_FLOAT_EQ(Height("arm"), 0);
}

TEST_F(ClipPlayerTest, TheQueueWaitsAtSpeedZeroAndIsDroppedByAnImmediateClip) {
    // At speed 0 "hit" never reaches its end, so the queued clip cannot begin.
    Player->SetSpeed("hit", 0);
    Player->Play("hit");
    Player->Queue("idle");
    Frames(5, 1);
    EXPECT_TRUE(Player->IsPlaying("hit"));
    Player->SetSpeed("hit", 1);
    Frame(1);
    EXPECT_TRUE(Player->IsPlaying("idle"));
    Player->Play("hit");
    Player->Queue("idle");
    Player->CrossFade("death", 0.5f);
    Frames(5, 1);
    EXPECT_FALSE(Player->IsPlaying());
    EXPECT_FLOAT_EQ(Height("arm"), -8);
}

TEST_F(ClipPlayerTest, ACrossFadeBeginsAtTheCurrentPose) {
    Player->Play("hit");
    Frame(1);
    Player->CrossFade("idle", 1);
    // Half faded, the arm is midway from 8 to 0. The body has half of the height 2 that "idle" has
    // at this time.
    Frame(0.5);
    EXPECT_FLOAT_EQ(Height("arm"), 4);
    EXPECT_FLOAT_EQ(Height("body"), 1);
}

}  // namespace
