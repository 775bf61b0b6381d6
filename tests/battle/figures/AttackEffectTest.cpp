/*
 * Plays attack and card effects, built from short XML templates, on four heroes in a row, and
 * checks when they hit and that they call back once. The fixture is itself the board and the
 * receiver of hit texts, so effects find their heroes through it and report hits to it. Begin sets
 * up a fresh world for each case, Play starts an effect and Pass moves time on in small frames.
 * Hits and Ends then hold the times since Begin. The tests go from disturbances of any effect to
 * exact delays, the flight of an arrow and the reuse of pooled effects.
 */
#include "battle/board/BattleBoard.h"
#include "battle/board/CombatTexts.h"
#include "battle/figures/effects/BaseEffectPlay.h"
#include "battle/figures/effects/attack/CombinedEffect.h"
#include "battle/figures/units/GameHero.h"
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Clock.h"
#include "engine/core/Surely.h"
#include "engine/core/World.h"

#include <gtest/gtest.h>

#include <functional>

namespace {

constexpr double Frame = 0.01;
constexpr int32_t Life = 20, Damage = 3;

// Owns the end callbacks. It sits on an object of its own, so destroying a hero or an effect in a
// test leaves it alone.
struct Waiting : engine::Component {};

// Heroes in a row, hit by effects of any template. Records when each hit and the end came.
class AttackEffectTest : public testing::Test, public BattleBoard, public CombatTexts {
  public:
    engine::Object* EffectPlace() const override { return Place.Get(); }
    // Gives null for an ID beyond the row and for a hero that was destroyed, since the Ref is
    // empty then. The tests use both for units that are gone.
    GameHero* GetHero(int32_t id) const override {
        return id < static_cast<int32_t>(Heroes.size()) ? Heroes[static_cast<size_t>(id)].Get() : nullptr;
    }
    glm::vec3 TilePosition(const Coordinate& tile) const override {
        return {static_cast<float>(tile.X), 0, static_cast<float>(tile.Y)};
    }
    void MakeVisible(glm::vec3 point, Callback) override { Seen.push_back(point); }
    void ShowHit(GameHero&, const AttackRecord::TargetAttack&) override { Hits.push_back(Now()); }

  protected:
    void SetUp() override {
        engine::StartEngine();
        BattleBoard::Use(this);
        CombatTexts::Use(this);
        Begin();
    }
    void TearDown() override {
        BattleBoard::Forget(*this);
        CombatTexts::Forget(*this);
        engine::ResetEngine();
    }

    // Called by SetUp and again before each case of a table. The reset comes first because it
    // clears the old world, and the start time is taken last, so that the recorded times count
    // from the finished setup.
    void Begin() {
        engine::World::Instance().Reset();
        Place = engine::Object::Create("Effects");
        Waits = engine::Object::Create("Action").Add<Waiting>();
        Heroes.clear();
        for (int i = 0; i < 4; ++i) {
            auto& hero = engine::Object::Create("Hero").Add<GameHero>();
            hero.HeroID = i;
            hero.UpdateStat(Stat::Life, Life);
            // The heroes stand at z = 0, 4, 8 and 12, so an arrow with speed 8 needs about half a
            // second to the first target.
            hero.Host().Transform().SetPosition({0, 0, 4.0F * static_cast<float>(i)});
            Heroes.emplace_back(hero);
        }
        Hits.clear();
        Seen.clear();
        Ends.clear();
        Start = engine::Clock::Time();
    }

    // The text goes inside the one object, so it may hold child objects as well as components, and
    // an empty text gives an object without an effect. The caller owns the template and must keep
    // it while effects made from it run.
    static std::unique_ptr<engine::Object> Template(const std::string& component) {
        auto objects = engine::Build(engine::ParseNode(
            "<scene><object name=\"Effect\">" + component + "</object></scene>", "test.xml"));
        return std::move(objects[0]);
    }
    // An attack of the first hero on the next ones.
    static AttackPointer Attack(int targets) {
        auto attack = std::make_shared<AttackRecord>();
        for (int i = 1; i <= targets; ++i) {
            const auto& entry =
                attack->TargetAttacks.emplace_back(std::make_shared<AttackRecord::TargetAttack>());
            entry->TargetID = i;
            entry->FinalDamage = Damage;
        }
        return attack;
    }
    BaseEffectAttack* Play(const engine::Object& source, const AttackPointer& attack) {
        return BaseEffectAttack::Instantiate(source, *Heroes[0], attack, End());
    }
    std::function<void()> End() {
        // Surely makes the callback run once even if an effect drops it without a call, so an end
        // is recorded in either case.
        return engine::Surely(*Waits, [this] { Ends.push_back(Now()); });
    }
    double Now() const { return engine::Clock::Time() - Start; }
    static void Pass(double seconds) {
        // The sum of 0.01 steps is rounded, so the loop may run one frame more than expected.
        // Times are therefore compared with a tolerance.
        for (double passed = 0; passed < seconds; passed += Frame) engine::World::Instance().Frame(Frame);
    }

    engine::Ref<engine::Object> Place{};
    engine::Ref<Waiting> Waits{};
    std::vector<engine::Ref<GameHero>> Heroes{};
    std::vector<double> Hits{}, Ends{};
    std::vector<glm::vec3> Seen{};
    double Start = 0;
};

const char* const Arrow = "<AttackProjectile Speed=\"8\" SoundFadeOut=\"0.1\"/><AudioSource/>";

// One row of the table for the disturbance test. Part is the template for the smaller effects that
// a combined effect starts; the others leave it empty.
struct Kind {
    const char* Effect;
    const char* Part;
    int Hits;  // hits that the effect itself makes with three targets
};
const Kind Kinds[]{
    {"<AttackImpact/>", "", 0},
    {"<AttackLine DamageDelay=\"0.3\" FadeDuration=\"0.2\"/>", "", 3},
    {"<AttackMelee FireInterval=\"0.2\"/>", "", 0},
    {"<AttackMeleeAll/>", "", 0},
    {"<AttackPoint DamageDelay=\"0.3\" TotalDuration=\"0.5\"/>", "", 3},
    {Arrow, "", 3},
    {"<AttackRay Duration=\"0.6\"/>", "", 0},
    {"<ChainEffect FireInterval=\"0.1\"/>", Arrow, 3},
    {"<MultiProjectile StartPoints=\"Hand; Hand\" InitialDelay=\"0.2\"/><object name=\"Hand\"/>", Arrow, 3},
    {"<MultiTargetProjectile FireInterval=\"0.1\" MaxMainTargets=\"2\" ExtraTargetsDamageTime=\"1\"/>",
     "<AttackImpact/>", 3},
};

// Whatever happens to the effect, its callback is called once, and each target is damaged once.
TEST_F(AttackEffectTest, EachEffectEndsOnceAndEachEntryHitsOnce) {
    struct Case {
        const char* Name;
        // Runs 0.15 s after the start, when a DamageDelay of 0.3 is still running and an arrow of
        // speed 8 has flown 1.2 of the 4 to its first target.
        std::function<void(BaseEffectAttack&)> HalfWay = [](auto&) {};
        int Targets = 3;
        bool Hidden = false, Pooled = false, NoPart = false, Undisturbed = false;
    };
    // The table is built once, before the loops, but its functions look up Heroes and Place when
    // they are called, so they reach the objects of the latest Begin.
    const Case cases[]{
        {.Name = "nothing special", .Undisturbed = true},
        {.Name = "a target goes", .HalfWay = [&](auto&) { engine::Destroy(Heroes[2]->Host()); }},
        {.Name = "the attacker goes", .HalfWay = [&](auto&) { engine::Destroy(Heroes[0]->Host()); }},
        {.Name = "hidden", .HalfWay = [&](auto&) { Place->SetActive(false); }},
        {.Name = "hidden from the start", .Hidden = true},
        {.Name = "destroyed", .HalfWay = [](auto& effect) { engine::Destroy(effect.Host()); }},
        {.Name = "given back",
         .HalfWay = [](auto& effect) { effect.Host().SetActive(false); },
         .Pooled = true},
        {.Name = "from the pool again", .Pooled = true, .Undisturbed = true},
        {.Name = "no entries", .Targets = 0},
        {.Name = "no template of its parts", .NoPart = true},
    };
    for (const Kind& kind : Kinds)
        for (const Case& test : cases) {
            SCOPED_TRACE(std::string(kind.Effect) + ": " + test.Name);
            Begin();
            const auto source = Template(kind.Effect);
            const auto part = Template(kind.Part);
            // Effects that do not combine others give null here and are played as they are. With
            // NoPart a combined effect has nothing to start, and must still end.
            if (auto* combined = source->Get<CombinedEffect>(); combined && !test.NoPart)
                combined->EffectTemplate = *part;
            if (test.Pooled)
                engine::Object::Create("Pool").Add<engine::Pool>().Lists = {{"Effect", *source, 0},
                                                                            {"Part", *part, 0}};
            Place->SetActive(!test.Hidden);
            // With a pool the effect is played twice, so that the second run gets an object that
            // has been used before and must not carry over its old state.
            for (size_t use = 1; use <= (test.Pooled ? 2U : 1U); ++use) {
                Hits.clear();
                const AttackPointer attack = Attack(test.Targets);
                // A Ref, because the effect may have ended and gone before the 0.15 s are over.
                engine::Ref<BaseEffectAttack> effect(Play(*source, attack));
                Pass(0.15);
                if (effect) test.HalfWay(*effect);
                Pass(6);
                // Ends is not cleared between the two uses, so it must grow by exactly one with
                // each.
                EXPECT_EQ(Ends.size(), use);
                if (test.Undisturbed) {
                    // Checked before Strike is called below, so that this counts just the hits of
                    // the effect itself. Disturbed effects may make fewer.
                    EXPECT_EQ(Hits.size(), static_cast<size_t>(kind.Hits));
                }
                // Strikes each entry again. One that the effect has already struck must do no more
                // damage, and one that it left out does its damage now, so both come to a single
                // hit. After two uses a hero has 20 - 2 * 3 = 14 life.
                for (const auto& entry : attack->TargetAttacks) GameHero::Strike(*entry);
                for (int i = 1; i <= test.Targets; ++i)
                    if (const GameHero* hero = GetHero(i)) {
                        EXPECT_EQ(hero->GetStat(Stat::Life), Life - Damage * static_cast<int32_t>(use));
                    }
            }
            // Effects are placed under this object. None may remain there, whether it was
            // destroyed or went back to the pool.
            EXPECT_EQ(Place->ChildCount(), 0);
        }
}

// The expected times follow from the attributes. The lone arrow flies 4 - 2 = 2 at speed 4, which
// takes 0.5 s, and hits 0.2 s later, at about 0.7. The chain starts its parts at 0, 0.2 and 0.4,
// and the last one runs for 0.5, which gives 0.9. For the three hands, 0.5 + 3 * 0.2 + 0.3 makes
// 1.4.
TEST_F(AttackEffectTest, EachEffectHitsAndEndsAfterItsDelays) {
    const struct {
        const char* Effect;
        const char* Part;
        int Targets;
        std::vector<double> Hits;
        double End;
    } cases[]{
        {"<AttackLine DamageDelay=\"0.5\" FadeDelay=\"0.3\"/>", "", 2, {0.5, 0.6}, 0.9},
        {"<AttackMelee FireInterval=\"0.2\"/>", "", 3, {}, 0.6},
        {"<AttackPoint DamageDelay=\"0.4\" TotalDuration=\"1\"/>", "", 1, {0.4}, 1},
        {"<AttackPoint DamageDelay=\"0.4\" TotalDuration=\"1\"/>", "", 3, {0.4, 0.5, 0.6}, 1.2},
        {"<AttackProjectile Speed=\"4\" ImpactDistance=\"2\" DamageDelay=\"0.2\"/>", "", 1, {0.71}, 0.72},
        {"<ChainEffect FireInterval=\"0.2\"/>",
         "<AttackPoint TotalDuration=\"0.5\"/>",
         3,
         {0, 0.2, 0.4},
         0.9},
        {"<MultiProjectile StartPoints=\"Hand; Hand; Hand\" InitialDelay=\"0.5\" FireInterval=\"0.2\"/>"
         "<object name=\"Hand\"/>",
         "<AttackRay Duration=\"0.3\"/>",
         2,
         {1.4, 1.4},
         1.4},
        {"<MultiTargetProjectile FireInterval=\"0.1\" MaxMainTargets=\"1\" ExtraTargetsDamageTime=\"1\"/>",
         "<AttackImpact/>",
         3,
         {0.1, 1, 1.2},
         1.4},
        {"<MultiTargetProjectile MaxMainTargets=\"0\" ExtraTargetsDamageTime=\"1\"/>", "", 2, {1, 1.2}, 1.4},
        {"<MultiTargetProjectile MaxMainTargets=\"2\" MainHitOnPositions=\"true\" "
         "ExtraTargetsDamageTime=\"1\"/>",
         "<AttackImpact/>",
         1,
         {1},
         1.2},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.Effect);
        Begin();
        const auto source = Template(test.Effect);
        const auto part = Template(test.Part);
        if (auto* combined = source->Get<CombinedEffect>()) combined->EffectTemplate = *part;
        Play(*source, Attack(test.Targets));
        Pass(4);
        // Stops the test if the counts differ, as the loop below uses the same index for both
        // lists.
        ASSERT_EQ(Hits.size(), test.Hits.size());
        // The tolerance covers a few frames of 0.01 s but stays below the 0.1 s that lie between
        // neighbouring hits.
        for (size_t i = 0; i < Hits.size(); ++i) EXPECT_NEAR(Hits[i], test.Hits[i], 0.06);
        ASSERT_EQ(Ends.size(), 1U);
        EXPECT_NEAR(Ends[0], test.End, 0.08);
    }
}

// An arrow flies in an arc that ends ImpactDistance before the target, and the camera shows that point. As
// the effect of a card, an arrow does no damage.
TEST_F(AttackEffectTest, AnArrowFliesFromTheHandToTheTarget) {
    // The target stands at z = 4 and the flight ends 1 before it, so the arrow covers 3 at speed 4
    // in 0.75 s.
    const auto source = Template(
        "<AttackProjectile Speed=\"4\" ImpactDistance=\"1\" DestroyDelayAfterComplete=\"1\" "
        "PositionOnAttacker=\"true\"/>"
        "<object name=\"Part\"><CurveHeight Multiplier=\"2\" Curve=\"0 0, 0.5 1, 1 0\"/></object>");
    GameHero& archer = *Heroes[0];
    archer.RangeOrigin = engine::Object::Create("Hand", &archer.Host());
    archer.RangeOrigin->Transform().SetPosition({0, 1.5F, 0});
    engine::Ref<BaseEffectAttack> arrow(
        BaseEffectAttack::InstantiateNonAttack(*source, archer, *Heroes[1], End()));
    EXPECT_EQ(arrow->Host().Transform().Position(), glm::vec3(0, 1.5F, 0));
    // Half of the flight: z is 1.5, and the curve has its peak of 1, which the Multiplier raises
    // to a height of 2.
    Pass(0.375);
    EXPECT_NEAR(arrow->Host().Transform().Position().z, 1.5F, 0.1F);
    EXPECT_NEAR(arrow->Host().Child(0)->Transform().LocalPosition().y, 2, 0.05F);
    // Now at 0.875 s, after the arrival but within the second that the arrow stays before it is
    // destroyed.
    Pass(0.5);
    EXPECT_NEAR(arrow->Host().Transform().Position().z, 3, 1e-4F);
    EXPECT_NEAR(arrow->Host().Child(0)->Transform().LocalPosition().y, 0, 1e-4F);
    EXPECT_EQ(Ends.size(), 1U);
    EXPECT_TRUE(Hits.empty());
    ASSERT_EQ(Seen.size(), 1U);
    EXPECT_NEAR(Seen[0].z, 3, 1e-4F);
    // The time is now 1.975 s, past the 0.75 + 1 s at which the arrow goes.
    Pass(1.1);
    EXPECT_FALSE(arrow);

    arrow = Play(*source, Attack(1));  // starts above the hero, as the template has PositionOnAttacker
    EXPECT_EQ(arrow->Host().Transform().Position(), glm::vec3(0, 1, 0));
}

TEST_F(AttackEffectTest, AShotAtAUnitThatHasLeftTheBoardEndsAtOnce) {
    const auto source = Template(Arrow);
    // From here a flight to the origin would take 90 / 8 = 11.25 s, so an end within half a second
    // shows that nothing was flown.
    Heroes[0]->Host().Transform().SetPosition({0, 0, 90});
    const AttackPointer attack = Attack(1);
    // No hero has this ID, so GetHero gives null for the target.
    attack->TargetAttacks[0]->TargetID = 77;
    Play(*source, attack);
    Pass(0.5);
    EXPECT_EQ(Ends.size(), 1U);
}

TEST_F(AttackEffectTest, TheEffectOfAPlayedCardCallsBackBeforeItHasFaded) {
    const auto source = Template("<BaseEffectPlay CompletionTime=\"0.5\" DestroyTime=\"2\"/>");
    // Its DestroyTime is shorter than its CompletionTime, so it would be gone before the moment of
    // its callback. It is not in the pool either.
    const auto brief = Template("<BaseEffectPlay CompletionTime=\"0.5\" DestroyTime=\"0.2\"/>");
    engine::Object::Create("Pool").Add<engine::Pool>().Lists = {{"Heal", *source, 0}};
    engine::Ref<engine::Object> first(
        BaseEffectPlay::InstantiatePlayEffect(*source, *Heroes[1], End())->Host());
    EXPECT_EQ(first->Transform().Position().z, 4);
    // Long after the callback at 0.5 s, but just before the DestroyTime of 2 s.
    Pass(1.9);
    ASSERT_EQ(Ends.size(), 1U);
    EXPECT_NEAR(Ends[0], 0.5, 0.03);
    EXPECT_TRUE(first->IsActive());
    Pass(0.15);
    // The object is switched off but still exists, as it went back to the pool. That is why the
    // next effect gets the same one.
    EXPECT_FALSE(first->IsActive());
    auto* again = BaseEffectPlay::InstantiatePlayEffect(*source, *Heroes[1], End());
    EXPECT_EQ(&again->Host(), first.Get());
    Pass(0.1);
    Place->SetActive(false);  // in the middle of the effect
    Pass(0.1);
    // Only 0.2 s of the second run have passed, so this end comes from the hiding and not from the
    // CompletionTime.
    EXPECT_EQ(Ends.size(), 2U);
    BaseEffectPlay::InstantiatePlayEffect(*source, *Heroes[1], End());  // hidden from the start
    Place->SetActive(true);
    BaseEffectPlay::InstantiatePlayEffect(*brief, *Heroes[1], End());
    // The third end is that of the hidden effect and came without a frame. The brief one has just
    // started.
    EXPECT_EQ(Ends.size(), 3U);
    Pass(0.6);
    EXPECT_EQ(Ends.size(), 4U);
    EXPECT_EQ(Place->ChildCount(), 0);
}

}  // namespace
