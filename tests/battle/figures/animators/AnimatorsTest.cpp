/*
 * Checks that animators carry out orders and report back when they should, even if the unit dies,
 * vanishes or is interrupted halfway. The first test crosses a table of orders with a table of
 * animators and a list of fates; the typed tests run once for clips and once for states; the rest
 * look at single kinds such as tentacles, chests and banners. Most follow one pattern: give an
 * order, let a little less time pass than it needs and expect nothing, then let a little more pass
 * and expect the result.
 */
#include "battle/board/BattleStory.h"
#include "battle/figures/animators/AnimatorTest.h"
#include "battle/figures/animators/BannerAnimator.h"
#include "battle/figures/animators/ChestAnimator.h"
#include "battle/figures/animators/EmptyAnimator.h"
#include "battle/figures/animators/SimpleAnimator.h"
#include "battle/figures/animators/StateMachineAnimator.h"
#include "battle/figures/animators/StaticAnimator.h"
#include "battle/figures/animators/TentacleAnimator.h"
#include "state/upward/GameView.h"

#include <deque>
#include <functional>

namespace {

using Clips = std::vector<std::string>;
// Near is where blows are aimed; Far is where the orders marked Leads end.
const glm::vec3 Near{2, 0, 0}, Far{6, 0, 0};

// Gives every order to every animator, whatever happens to the unit meanwhile.
TEST_F(AnimatorTest, EachOrderCallsBackOnce) {
    using Call = HeroAnimator::Callback;
    // The orders "hit" and "swing" use the two callbacks of MeleeAttack one at a time, so that
    // each is counted alone. The last argument, which asks whether the blow is confirmed, stays
    // empty here.
    const struct {
        const char* Name;
        std::function<void(HeroAnimator&, Call)> Give;
        bool Leads = false;   // the order moves the unit
        bool IsPush = false;  // a push moves units that can't walk, too
    } orders[]{
        {"hit", [](auto& unit, Call done) { unit.MeleeAttack(Near, true, done, {}, {}); }},
        {"swing", [](auto& unit, Call done) { unit.MeleeAttack(Near, true, {}, done, {}); }},
        {"walk",
         [](auto& unit, Call done) {
             unit.Move({Near, Far}, done);
         },
         true},
        {"no way", [](auto& unit, Call done) { unit.Move({}, done); }},
        {"knockback", [](auto& unit, Call done) { unit.Knockback(Far, done); }, true, true},
        {"teleport", [](auto& unit, Call done) { unit.Teleport(Far, done); }, true},
        {"die", [](auto& unit, Call done) { unit.Die(done, false); }},
        {"lie dead", [](auto& unit, Call done) { unit.Die(done, true); }},
        {"rise", [](auto& unit, Call done) { unit.Rise(done, false); }},
        {"rise from death",
         [](auto& unit, Call done) {
             // Puts the unit in its dead state at once, so that Rise has something to rise from;
             // "rise" above covers a unit that never died.
             unit.Die({}, true);
             unit.Rise(done, false);
         }},
        {"stand", [](auto& unit, Call done) { unit.Rise(done, true); }},
        {"win", [](auto& unit, Call done) { unit.AnimWin(done); }},
        {"lose", [](auto& unit, Call done) { unit.AnimLose(done); }},
        {"go", [](auto& unit, Call done) { unit.Destroy(false, done); }},
        {"be gone", [](auto& unit, Call done) { unit.Destroy(true, done); }},
    };
    // The two "missing" kinds lack the clips or states that an order would play. Their callbacks
    // must come all the same, or the battle would wait forever.
    const struct {
        const char* Name;
        std::function<HeroAnimator*()> Make;
        bool Walks = false;
    } kinds[]{
        {"clips", [] { return &MakeUnit<SimpleAnimator>(); }, true},
        {"missing clips", [] { return &MakeUnit<SimpleAnimator>(Clips{"idle"}); }, true},
        {"states", [] { return &MakeUnit<StateMachineAnimator>(); }, true},
        {"missing states", [] { return &MakeUnit<StateMachineAnimator>(Clips{}, false); }, true},
        {"tentacles", [] { return &MakeUnit<TentacleAnimator>(); }, true},
        {"static", [] { return &MakeUnit<StaticAnimator>(); }},
        {"empty", [] { return &MakeUnit<EmptyAnimator>(); }},
        {"chest", [] { return &MakeUnit<ChestAnimator>(); }},
        {"banner", [] { return &MakeUnit<BannerAnimator>(); }},
    };
    // What happens to the unit: HiddenFromTheStart strikes before the order is given, the others
    // two frames after it.
    enum Fate { Nothing, Dies, Hidden, HiddenFromTheStart, Destroyed, Paused };
    for (const Fate fate : {Nothing, Dies, Hidden, HiddenFromTheStart, Destroyed, Paused}) {
        struct Case {
            std::string Name;
            engine::Ref<HeroAnimator> Unit;
            bool Arrives;
            int Calls = 0;
        };
        // The callbacks keep references to Calls. A deque leaves its elements in place when it
        // grows at the end, while a vector would move them and leave those references dangling.
        std::deque<Case> cases;
        for (const auto& kind : kinds)
            for (const auto& order : orders) {
                HeroAnimator& unit = *kind.Make();
                // A static unit given "walk" isn't expected to arrive, but given "knockback" it
                // is, because a push moves it too.
                Case& now = cases.emplace_back(Case{std::string(kind.Name) + ", " + order.Name, unit,
                                                    order.Leads && (kind.Walks || order.IsPush)});
                // Puts the blow at 0.6 seconds, well after the fates strike at 0.1, so that they
                // catch the swing before its hit.
                if (auto* fighter = dynamic_cast<FighterAnimator*>(&unit)) fighter->AttackHitTime = 0.6F;
                if (fate == HiddenFromTheStart) unit.Host().SetActive(false);
                order.Give(unit, Count(now.Calls));
                // A hidden unit can't play anything, so its callback must have come before the
                // order returned.
                if (fate == HiddenFromTheStart) {
                    EXPECT_EQ(now.Calls, 1) << now.Name;
                }
            }
        Frames(2);
        for (const Case& now : cases) {
            // An order such as "be gone" may have removed the unit by now; its Ref then tests
            // false.
            if (!now.Unit) continue;
            if (fate == Dies) now.Unit->Die({}, false);
            if (fate == Hidden) now.Unit->Host().SetActive(false);
            if (fate == Destroyed) engine::Destroy(now.Unit->Host());
            if (fate == Paused) now.Unit->SetEnabled(false);
        }
        // Long enough for the slowest order, the death of tentacles, which takes more than 7
        // seconds.
        Seconds(15);
        for (const Case& now : cases) {
            SCOPED_TRACE(now.Name + ", fate " + std::to_string(fate));
            EXPECT_EQ(now.Calls, 1);
            // A unit that still exists must be at its goal even if it was hidden, paused or killed
            // on the way.
            if (now.Unit && now.Arrives) {
                EXPECT_EQ(Place(*now.Unit), Far);
            }
            // Clears the units away so that those of one fate don't live on into the next.
            if (now.Unit) engine::Destroy(now.Unit->Host());
        }
        Frames(1);
    }
}

template <class T>
class FighterTest : public AnimatorTest {};
using Fighters = testing::Types<SimpleAnimator, StateMachineAnimator>;
// Runs each test below once per type. Fixture members need "this->" there, because the base class
// depends on the type.
TYPED_TEST_SUITE(FighterTest, Fighters);

// When the confirmation comes, the blow still needs about 0.4 of its 0.8 seconds, however late it
// is: no hit after 0.3 more seconds, one after 0.55. The time spent waiting therefore doesn't
// count towards the swing.
TYPED_TEST(FighterTest, ASwingWaitsForTheServerBeforeItHits) {
    for (const double late : {0.0, 0.1, 0.5}) {
        SCOPED_TRACE(late);
        auto& unit = this->template MakeUnit<TypeParam>();
        unit.AttackHitTime = 0.8F;
        // The board is shared by the three rounds, so its count starts again in each.
        this->TheBoard.Loadings = 0;
        bool confirmed = late == 0;
        int hits = 0;
        unit.MeleeAttack(Near, false, this->Count(hits), {}, [&] { return confirmed; });
        this->Seconds(0.4 + late);
        confirmed = true;
        this->Seconds(0.3);
        EXPECT_EQ(hits, 0);
        this->Seconds(0.25);
        EXPECT_EQ(hits, 1);
        // A delay of 0.1 seconds passes unnoticed, while one of 0.5 shows the loading sign once.
        EXPECT_EQ(this->TheBoard.Loadings, late > 0.2 ? 1 : 0);
    }
}

TYPED_TEST(FighterTest, ARefusedSwingNeverHitsAndTheNextOneDoes) {
    auto& unit = this->template MakeUnit<TypeParam>();
    unit.AttackHitTime = 0.4F;
    bool confirmed = false;
    int hits = 0;
    const auto swing = [&] {
        // A plain lambda instead of Count, because Count also counts a callback that is dropped
        // without a call, and a refused swing drops its own.
        unit.MeleeAttack(
            Near, false, [&] { ++hits; }, {}, [&] { return confirmed; });
    };
    // A waiting swing is held by stopping either the clip or the Animator, depending on the type
    // of unit, so either one counts.
    const auto stands = [&] {
        return unit.Host().template Get<engine::ClipPlayer>()->Speed("attack_03") == 0 ||
               unit.Host().template Get<engine::Animator>()->Speed == 0;
    };
    swing();
    this->Seconds(0.5);
    EXPECT_TRUE(stands());
    unit.InterruptAndIdle();
    EXPECT_FALSE(stands());
    // A confirmation that arrives after the interruption must not bring the old swing back.
    confirmed = true;
    this->Seconds(1);
    EXPECT_EQ(hits, 0);
    swing();
    this->Seconds(0.6);
    EXPECT_EQ(hits, 1);
}

TYPED_TEST(FighterTest, AWalkEndsOnceAtItsLastPointOrWhereItIsInterrupted) {
    auto& unit = this->template MakeUnit<TypeParam>();
    int ends = 0;
    // Not made with Count, since an interrupted walk must drop this callback and that would be
    // counted as well.
    const auto end = [&] { ++ends; };
    unit.Move({{2, 0, 0}, {2, 0, 2}, {0, 0, 2}}, end);
    this->Frames(2);
    EXPECT_NEAR(unit.Host().Transform().Forward().x, 1, 1e-4F);
    // Two frames at 4 * 1.2 = 4.8 units a second make 0.48 units.
    EXPECT_NEAR(this->Place(unit).x, 2 * 0.05F * 4 * 1.2F, 1e-4F);
    // The way is 2 + 2 + 2 = 6 units long and takes 1.25 seconds, so two seconds are enough.
    this->Seconds(2);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(this->Place(unit), glm::vec3(0, 0, 2));
    EXPECT_EQ(unit.CurrentState, HeroAnimator::AnimationState::None);

    unit.Move({Far}, end);
    // After a quarter of a second the unit has covered about 1.2 of more than 6 units, so it is
    // interrupted well short of Far.
    this->Frames(5);
    unit.InterruptAndIdle();
    const glm::vec3 there = this->Place(unit);
    // InterruptAndIdle also ends a push and a teleport: the unit stays where it is put afterwards.
    unit.Knockback(Far, {});
    this->Frames(1);
    unit.InterruptAndIdle();
    unit.Teleport(Far, {});
    this->Frames(1);
    unit.InterruptAndIdle();
    unit.Host().Transform().SetPosition(there);
    // A movement that was still running would carry the unit away from its place in this time.
    this->Seconds(3);
    EXPECT_EQ(this->Place(unit), there);
    EXPECT_EQ(ends, 1);
}

TYPED_TEST(FighterTest, ADeadUnitLiesUntilItRises) {
    auto& unit = this->template MakeUnit<TypeParam>();
    const auto lies = [&] {
        // The two types show death differently: one stays on its last clip, the other in a state.
        // Only the branch for the current type is compiled, so each may use that type's own
        // members.
        if constexpr (std::is_same_v<TypeParam, SimpleAnimator>)
            return unit.Player->Current() == "death_1";
        else
            return unit.Animator->IsIn("Dead");
    };
    // Death comes in the middle of a walk, which must not go on and replace the death clip.
    unit.Move({Near}, {});
    this->Frames(2);
    unit.Die({}, false);
    this->Seconds(2);
    EXPECT_TRUE(lies());
    // None of these may wake the dead: neither a return to idle, nor a change of mood, nor being
    // hidden and shown again. Only Rise does.
    unit.InterruptAndIdle();
    unit.SetIdleToCasual(true);
    unit.Host().SetActive(false);
    this->Frames(1);
    unit.Host().SetActive(true);
    this->Seconds(2);
    EXPECT_TRUE(lies());
    unit.Rise({}, false);
    this->Seconds(2);
    EXPECT_FALSE(lies());
}

TEST_F(AnimatorTest, DeathAndRisingOfAModelWithStatesEndWithTheirState) {
    auto& unit = MakeUnit<StateMachineAnimator>();
    auto& banner = MakeUnit<BannerAnimator>();
    Frames(1);
    int deaths = 0, falls = 0, rises = 0;
    unit.Die(Count(deaths), false);
    banner.Die(Count(falls), false);
    // Dying lasts one second: at 0.9 neither callback may have come, at 1.15 both must have.
    Seconds(0.9);
    EXPECT_EQ(deaths + falls, 0);
    Seconds(0.25);
    EXPECT_EQ(deaths, 1);
    EXPECT_EQ(falls, 1);
    // A unit that is already dead has nothing left to play, so the second call is answered before
    // Die returns.
    unit.Die(Count(deaths), false);
    EXPECT_EQ(deaths, 2);
    unit.Rise(Count(rises), false);
    Seconds(0.9);
    EXPECT_EQ(rises, 0);
    Seconds(0.25);
    EXPECT_EQ(rises, 1);
}

TEST_F(AnimatorTest, TheIdleClipFollowsMoodShieldAndHits) {
    auto& unit = MakeUnit<SimpleAnimator>({"idle", "idle_boring", "shield", "hit"});
    const engine::ClipPlayer& player = *unit.Player;
    Frames(1);
    EXPECT_EQ(player.Current(), "idle");
    // The idle speed is only known to lie between 0.95 and 1.11, so the next checks use the value
    // actually found.
    EXPECT_NEAR(player.Speed("idle"), 1.03F, 0.08F);
    const float speed = player.Speed("idle");
    unit.ModifySpeed_Idle(2);
    EXPECT_FLOAT_EQ(player.Speed("idle"), 2 * speed);
    // A factor of 0 doesn't freeze the clip but brings back the usual speed.
    unit.ModifySpeed_Idle(0);
    EXPECT_NEAR(player.Speed("idle"), 1.03F, 0.08F);

    unit.SetIdleToCasual(true);
    EXPECT_EQ(player.Current(), "idle_boring");
    // The casual mood is still on, but without a clip for it the normal idle clip takes over.
    unit.IdleNonCombatAnimation.clear();
    EXPECT_EQ(unit.CurrentIdleAnimation(), "idle");
    unit.SetIdleToCasual(false);
    unit.ChangeIdleAnimation("shield");
    EXPECT_EQ(player.Current(), "shield");
    unit.TakeHit();
    // A new idle clip doesn't cut off the hit. It starts once that has played for its one second.
    unit.ChangeIdleAnimation("idle");
    EXPECT_EQ(player.Current(), "hit");
    Seconds(1.2);
    EXPECT_EQ(player.Current(), "idle");
}

TEST_F(AnimatorTest, TheBattleWaitsForTheDeathOfTentacles) {
    // DeathSpeed divides the time: the end comes between 7.2 and 7.7 seconds at speed 1, and
    // between 2.4 and 2.9 at speed 3.
    for (const float speed : {1.0F, 3.0F}) {
        auto& unit = MakeUnit<TentacleAnimator>();
        engine::Object& arms = engine::Object::Create("Arms", &unit.Host());
        unit.ShrinkTransforms = {arms};
        unit.DeathSpeed = speed;
        int deaths = 0;
        unit.Die(Count(deaths), false);
        Seconds(7.2F / speed);
        // The arms have already shrunk to nothing here, yet the queue is held a little longer.
        EXPECT_TRUE(TheBoard.Holds);
        EXPECT_EQ(deaths, 0);
        EXPECT_EQ(arms.Transform().LocalScale(), glm::vec3(0));
        Seconds(0.5);
        EXPECT_FALSE(TheBoard.Holds);
        EXPECT_EQ(deaths, 1);
    }
}

TEST_F(AnimatorTest, OnlyAnOpponentsChestTriggersHelp) {
    // Stands in for the game's view as long as it exists. Shown is a copy of the triggers known
    // when help was asked for, so it also proves that ChestOpen was registered before that.
    struct View : GameView {
        View() { Use(this); }
        ~View() override { Forget(*this); }
        void RegisterHelpTrigger(HelpTrigger trigger) override { Helps.push_back(trigger); }
        void ShowNextHelp(const std::function<void()>&) override { Shown = Helps; }
        std::vector<HelpTrigger> Helps{}, Shown{};
    } view;
    MakeUnit<ChestAnimator>();
    Frames(2);
    EXPECT_TRUE(view.Helps.empty()) << "nobody's";
    auto& chest = MakeUnit<ChestAnimator>();
    // The owner is set before the first frame, because the chest looks for an opponent once frames
    // run.
    chest.Host().Get<GameHero>()->UserID = 900;
    Frames(2);
    EXPECT_EQ(view.Helps, std::vector{HelpTrigger::ChestFound});
    chest.Die({}, false);
    Seconds(2);
    EXPECT_EQ(view.Shown, (std::vector{HelpTrigger::ChestFound, HelpTrigger::ChestOpen})) << "at once";
}

TEST_F(AnimatorTest, AUnitThatSpeaksIsRemovedAfterItsWords) {
    struct Story : BattleStory {
        const engine::Object* Speaker = nullptr;
        bool IsSpeaking(const engine::Object& speaker) const override { return &speaker == Speaker; }
    } story;
    BattleStory::Use(&story);
    // A Ref turns false when its unit is removed, so both can still be tested afterwards.
    const engine::Ref<HeroAnimator> speaker = MakeUnit<EmptyAnimator>(), other = MakeUnit<EmptyAnimator>();
    // Speakers are told apart by the object their speech hangs on, so the story has to point to
    // that one and not to the unit.
    story.Speaker = &speaker->Host().Get<GameHero>()->SpeechPosition();
    int gone = 0;
    speaker->Destroy(false, Count(gone));
    other->Destroy(false, Count(gone));
    Seconds(3);
    // The callback and the removal are separate: the battle goes on although the speaker stays
    // until it has finished.
    EXPECT_EQ(gone, 2) << "nobody waits for them";
    EXPECT_TRUE(speaker);
    EXPECT_FALSE(other);
    story.Speaker = nullptr;
    Seconds(0.2);
    EXPECT_FALSE(speaker);
    // The story is a local object, so it must be signed off before the test returns.
    BattleStory::Forget(story);
}

TEST_F(AnimatorTest, AChestOpensWhenItIsKilled) {
    auto& chest = MakeUnit<ChestAnimator>();
    // The two marks hold the rotations the lid takes when open and when closed. The closed one
    // keeps its default, which is no rotation.
    chest.lid = engine::Object::Create("Lid", &chest.Host());
    chest.lidOpen = engine::Object::Create("Open", &chest.Host());
    chest.lidClose = engine::Object::Create("Closed", &chest.Host());
    chest.lidOpen->Transform().SetLocalAngles({-90, 0, 0});
    chest.openSparkDelay = 0.5F;
    int looted = 0;
    chest.Die(Count(looted), false);
    Seconds(0.2);
    EXPECT_EQ(chest.State(), ChestAnimator::OpenState::Closed);
    Seconds(3.4);
    EXPECT_EQ(chest.State(), ChestAnimator::OpenState::Open);
    EXPECT_TRUE(engine::IsSame(chest.lid->Transform().Rotation(), chest.lidOpen->Transform().Rotation()));
    // At 3.6 seconds the lid is open but the loot is still to come; at 4.0 the callback has been
    // made.
    EXPECT_EQ(looted, 0);
    Seconds(0.4);
    EXPECT_EQ(looted, 1);
    // Closing takes no time: the lid is back before any frame passes.
    chest.Close();
    EXPECT_TRUE(engine::IsSame(chest.lid->Transform().Rotation(), glm::quat(1, 0, 0, 0)));

    chest.ImplodeHideDelay = 0.3F;
    // The plain reference is unusable once the chest is gone, so a Ref checks for that.
    const engine::Ref<ChestAnimator> there = chest;
    int gone = 0;
    chest.Destroy(false, Count(gone));
    Seconds(0.2);
    EXPECT_EQ(gone, 0);
    Seconds(0.2);
    EXPECT_EQ(gone, 1);
    EXPECT_FALSE(there);
}

}  // namespace
