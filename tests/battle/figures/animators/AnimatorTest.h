/*
 * Sets up what tests of animators need: a running engine, a board that notes what it is told, and
 * units built from generated models. A test makes a unit with MakeUnit, gives it orders with
 * callbacks from Count, and moves time on with Frames or Seconds. Time passes in steps of 0.05
 * seconds unless a test says otherwise, so results are exact only to about a frame.
 */
#pragma once
#include "battle/board/BattleBoard.h"
#include "battle/figures/animators/HeroAnimator.h"
#include "battle/figures/units/GameHero.h"
#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/app/Engine.h"
#include "engine/authored/Registry.h"
#include "engine/core/Object.h"
#include "engine/core/Surely.h"
#include "engine/core/World.h"
#include "engine/render/Model.h"
#include "engine/scene/ModelInstance.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

// Units whose clips last one second each, on a board that records the calls.
class AnimatorTest : public testing::Test {
  protected:
    struct Board : BattleBoard {
        // Counts calls, while Holds keeps just the last state asked for, whichever unit asked.
        int Loadings = 0;
        bool Holds = false;
        void ShowLoading() override { ++Loadings; }
        void HoldQueue(GameUnit&, bool hold) override { Holds = hold; }
    };
    // An empty component that owns the callbacks. It sits on an object of its own, so destroying a
    // unit doesn't take the owner away.
    struct Action : engine::Component {};

    void SetUp() override {
        engine::StartEngine();
        BattleBoard::Use(&TheBoard);
        Caller = engine::Object::Create("Action").Add<Action>();
    }
    void TearDown() override {
        BattleBoard::Forget(TheBoard);
        engine::ResetEngine();
    }
    static void Frames(int count, double seconds = 0.05) {
        for (int i = 0; i < count; ++i) engine::World::Instance().Frame(seconds);
    }
    // Adding 0.5 rounds to the nearest frame: 0.3 / 0.05 comes out just below 6 and would
    // otherwise be cut to 5 frames.
    static void Seconds(double seconds) { Frames(static_cast<int>(seconds / 0.05 + 0.5)); }

    static std::shared_ptr<engine::Model> MakeModel(const std::vector<std::string>& clips) {
        auto model = std::make_shared<engine::Model>();
        model->Nodes = {{.Name = "body"}};
        for (const std::string& clip : clips) {
            // Clips that loop have no natural end; the others are over after their second.
            const bool loops = clip.starts_with("idle") || clip == "run";
            const engine::ModelTrack track{.Times = {0, 1}, .Values = {{0, 0, 0, 0}, {0, 1, 0, 0}}};
            model->Clips.push_back({clip, 1, {track}, {{"loops", loops ? 1.F : 0.F}}});
        }
        return model;
    }
    // States like those of fighters and banners: dying and rising take a second each.
    static std::shared_ptr<engine::Controller> MakeController() {
        // With State 2 and Instant both conditions hold, so the direct way to Dead is listed ahead
        // of the one through Dying; rising follows the same pattern. The clip Fall keeps the scale
        // at 1 and serves only to take up a second.
        return engine::Controller::Read(engine::ParseNode(R"xml(<controller>
            <parameter name="State" kind="int"/><parameter name="Instant" kind="bool"/>
            <parameter name="Attack" kind="trigger"/><parameter name="Idle" kind="trigger"/>
            <clip name="Fall"><track value="scale.x" keys="0 1, 1 1"/></clip>
            <layer><state name="Stand"><to state="Dead" when="State = 2; Instant"/><to state="Dying" when="State = 2"/></state>
                <state name="Dying" clip="Fall" tells="StateMachineStateDone"><to state="Dead" when="end"/></state>
                <state name="Dead"><to state="Stand" when="State = 0; Instant"/><to state="Rising" when="State = 0"/></state>
                <state name="Rising" clip="Fall" tells="StateMachineStateDone"><to state="Stand" when="end"/></state>
            </layer></controller>)xml",
                                                          "unit.xml"));
    }

    template <class T>
    static T& MakeUnit(const std::vector<std::string>& clips = {"idle", "idle_boring", "run", "hit",
                                                                "death_1", "win", "lose", "attack_03"},
                       bool withStates = true) {
        engine::Object& unit = engine::AddModel(MakeModel(clips));
        unit.Add<engine::ClipPlayer>();
        // Without states the unit has no Animator at all, which lets tests check that an animator
        // copes with that.
        if (withStates) unit.Add<engine::Animator>().SetController(MakeController());
        T& animator = unit.Add<T>();
        unit.Add<GameHero>();
        return animator;
    }

    // Makes a callback that adds 1 to `calls`: at its first call, or after it was dropped without a call.
    HeroAnimator::Callback Count(int& calls) {
        return engine::Surely(*Caller, [&calls] { ++calls; });
    }
    static glm::vec3 Place(const HeroAnimator& unit) { return unit.Host().Transform().Position(); }

    Board TheBoard{};
    engine::Ref<Action> Caller{};
};
