/*
 * Drives a hero through moves, attacks, played cards and story commands, and checks when an order
 * calls back and what the foe has lost by then. SetUp puts hero 1 and foe 2 on the board; Count
 * builds a callback that raises Done, so Done tells how many orders have ended. A swing goes on
 * when Hit calls the recorded OnHit, and a shot when the test calls Arrive on TestShot::Last.
 * Frames lets the time pass that timed effects and interrupted orders need.
 */
#include "HeroTest.h"
#include "battle/figures/effects/BaseEffectAttack.h"
#include "battle/figures/effects/BaseEffectPlay.h"
#include "battle/figures/looks/ModelElement.h"
#include "engine/authored/Registry.h"
#include "foundation/look/EffectConfig.h"
#include "foundation/look/EffectSource.h"
#include "state/cards/ServerCard.h"

// An effect that ends when the test wants it.
struct TestShot : BaseEffectAttack {
    // OnInit keeps the latest shot here, which is how a test reaches an effect that an order has
    // started.
    static inline engine::Ref<TestShot> Last;
    void OnInit() override { Last = *this; }
    void Arrive() { Completed(); }
};
AUTHORED(TestShot, BaseEffectAttack);

class HeroOrdersTest : public HeroTest {
  protected:
    void SetUp() override {
        HeroTest::SetUp();
        Hero = &Make();
        Foe = &Make({.ID = 2, .User = 900, .Pos = "6,2"});
    }
    // Lets the hero's swing hit.
    void Hit() { dynamic_cast<Animator&>(*Hero->Animator()).OnHit(); }
    GameHero::Callback Count() {
        return [this] { ++Done; };
    }

    GameHero *Hero = nullptr, *Foe = nullptr;
    int32_t Done = 0;
};

TEST_F(HeroOrdersTest, AHeroWithoutAnimationsWalksAndKills) {
    GameHero& hero = Make<HeroAnimator>({.ID = 3});
    // Three steps of 5 lead from 2,2 to 5,2: each adds one to X. The three orders of this test
    // must call back without a frame passing.
    hero.DoMove({5, 5, 5}, Count());
    EXPECT_EQ(hero.Pos(), Coordinate(5, 2));
    EXPECT_EQ(hero.Host().Transform().Position(), TheBoard.TilePosition({5, 2}));
    EXPECT_EQ(TheBoard.TilesHidden, 1);

    hero.DoForcedMove({1, 7}, ForcedMove::Teleport, Count());
    EXPECT_EQ(hero.Host().Transform().Position(), TheBoard.TilePosition({1, 7}));

    hero.DoAttack(Attack({{2, 20}}), {}, Count());
    EXPECT_EQ(Done, 3);
    EXPECT_EQ(Foe->Life(), 0);
    EXPECT_EQ(Ordered(*Foe), "die ");
    EXPECT_EQ(Shown(), "20 ");
}

TEST_F(HeroOrdersTest, AnAttackHitsOnceUnlessItIsRefused) {
    // Life and Done are what must hold after the interruption: 20 - 5 = 15 and one callback,
    // except after ResetToIdle, which drops both. The lambdas read Hero when they run, so they act
    // on the hero made for their row.
    const struct {
        const char* Name;
        std::function<void()> Meanwhile;
        int32_t Life, Done;
    } cases[]{{"nothing", [&] { Hit(); }, 15, 1},
              {"hidden",
               [&] {
                   Hero->Host().SetActive(false);
                   Hit();
               },
               15, 1},
              {"his swing is lost",
               [&] {
                   Hero->SkipMoveAndFace({1, 1}, 5);
               },
               15, 1},
              {"the next order comes", [&] { Hero->DoAttack(Attack({}), {}, {}); }, 15, 1},
              {"refused", [&] { Hero->ResetToIdle(); }, 20, 0},
              {"gone", [&] { engine::Destroy(Hero->Host()); }, 15, 1}};
    for (const auto& attack : cases) {
        SCOPED_TRACE(attack.Name);
        Foe->UpdateStat(Stat::Life, 20);
        Done = 0;
        Hero = &Make();
        // No unit 99 is on the board, so GetHero gives null for it; the blow at 2 must land all
        // the same.
        Hero->DoAttack(Attack({{2, 5}, {99, 3}}), {}, Count());
        EXPECT_EQ(Foe->Life(), 20);
        attack.Meanwhile();
        // A blow that landed twice would show after these frames as 10 instead of 15.
        Frames(4);
        EXPECT_EQ(Foe->Life(), attack.Life);
        EXPECT_EQ(Done, attack.Done);
    }
}

TEST_F(HeroOrdersTest, ABlowWaitsForTheServersAnswer) {
    bool confirmed = false;
    const AttackPointer attack = Attack({});
    Hero->DoAttack(
        attack, [&] { return confirmed; }, Count());
    Hit();
    Frames(5);
    EXPECT_EQ(Done, 0);
    // The targets arrive after the hit, so the order has to read TargetAttacks once it is
    // confirmed, not when the swing begins.
    attack->TargetAttacks = Attack({{2, 5}})->TargetAttacks;
    confirmed = true;
    Frames();
    EXPECT_EQ(Done, 1);
    EXPECT_EQ(Foe->Life(), 15);
}

TEST_F(HeroOrdersTest, AShotEndsWhenItArrivesAndASpecialBlowAtOnce) {
    engine::Object& arrow = engine::Object::Create("Arrow");
    arrow.Add<TestShot>();
    Hero->RangeAttackEffect = arrow;
    Hero->DoAttack(Attack({{2, 5}}, AttackType::Range), {}, Count());
    Hit();
    Frames(5);
    EXPECT_EQ(Done, 0);
    TestShot::Last->Arrive();
    EXPECT_EQ(Done, 1);
    EXPECT_EQ(Foe->Life(), 15) << "he strikes whom the effect has left out";

    Hero->DoAttack(Attack({{2, 5}}, AttackType::Range), {}, Count());
    Hit();
    // A shot that vanishes without arriving must still end the attack, or the callback would be
    // lost.
    engine::Destroy(TestShot::Last->Host());
    Frames(3);
    EXPECT_EQ(Done, 2);
    EXPECT_EQ(Foe->Life(), 10);

    engine::Object::Create("Effects").Add<EffectConfig>().Default = arrow;
    // With an EffectName the hit itself strikes and calls back; the effect plays on without
    // holding the order.
    const AttackPointer special = Attack({{2, 5}});
    special->EffectName = "lightning";
    Hero->DoAttack(special, {}, Count());
    Hit();
    EXPECT_EQ(Done, 3);
    EXPECT_EQ(Foe->Life(), 5);
    EXPECT_TRUE(TestShot::Last) << "it goes on";
}

TEST_F(HeroOrdersTest, APlayedCardCallsBackWhenItsEffectHasEnded) {
    engine::Object& arrow = engine::Object::Create("Arrow");
    arrow.Add<TestShot>();
    engine::Object& glow = engine::Object::Create("Glow");
    glow.Add<BaseEffectPlay>().CompletionTime = 0.3F;
    struct Source : EffectSource {
        engine::Object* Glow = nullptr;
        engine::Object* PlayEffect(std::string_view name) override { return name == "heal" ? Glow : nullptr; }
    } source;
    source.Glow = &glow;
    EffectSource::Use(&source);
    engine::Object::Create("Effects").Add<EffectConfig>().DefaultPlayCardOnTarget = arrow;
    // Swings marks a target other than the hero himself, Waits an order that has an effect to wait
    // for. Target 99 is not on the board, so its card ends at once although "heal" has an effect.
    const struct {
        int32_t Target;
        const char* Effect;
        bool Swings, Waits;
    } cases[]{{2, "heal", true, true},       {1, "heal", false, true}, {-1, "heal", false, true},
              {-1, "unknown", false, false}, {-1, "", false, false},   {99, "heal", false, false}};
    for (const auto& card : cases) {
        SCOPED_TRACE(card.Effect + std::to_string(card.Target));
        const auto play = std::make_shared<CardPlayRecord>();
        play->TargetHeroID = card.Target;
        play->Card = std::make_shared<ServerCard>();
        play->Card->Play0EffectName = card.Effect;
        Done = 0;
        Hero->DoPlayCard(play, Count());
        EXPECT_EQ(Ordered(*Hero), card.Swings ? "swing " : "");
        EXPECT_EQ(Done, card.Waits ? 0 : 1);
        if (card.Swings) {
            Hit();
            EXPECT_EQ(Done, 0);
            TestShot::Last->Arrive();
        }
        Frames(8);
        EXPECT_EQ(Done, 1);
    }
    EXPECT_EQ(Foe->Life(), 20);

    const auto refused = std::make_shared<CardPlayRecord>();
    refused->TargetHeroID = 2;
    // Cleared so that a shot left from the rows above isn't taken for one of this order. Unlike a
    // refused attack, a refused card calls back, yet it sends no arrow.
    TestShot::Last = nullptr;
    Done = 0;
    Hero->DoPlayCard(refused, Count());
    Hero->ResetToIdle();
    Frames(3);
    EXPECT_EQ(Done, 1);
    EXPECT_FALSE(TestShot::Last);
    EffectSource::Forget(source);
}

TEST_F(HeroOrdersTest, AStoryCommandAlwaysEnds) {
    engine::Object& sword = engine::Object::Create("Sword", &Hero->Host());
    sword.Add<ModelElement>().Tag = "weapon";
    const struct {
        const char *Command, *Value, *Orders;
        bool HasSword;
    } cases[]{{"state", "die", "die ", true}, {"state", "rise", "rise ", true}, {"state", "sleep", "", true},
              {"weapon", "0", "", false},     {"weapon", "1", "", true},        {"idle", "casual", "", true},
              {"dance", "1", "", true}};
    int32_t asked = 0;
    for (const auto& told : cases) {
        SCOPED_TRACE(told.Value);
        // Done is not reset between the rows, so a missing or doubled callback shows; unknown
        // words such as "sleep" and "dance" must call back too. The false asks for the played
        // form, "die " and not "dead ".
        Hero->Narrate(told.Command, told.Value, Count(), false);
        EXPECT_EQ(Done, ++asked);
        EXPECT_EQ(Ordered(*Hero), told.Orders);
        EXPECT_EQ(sword.IsActive(), told.HasSword);
    }
}
