/*
 * Tests what a unit shows besides its attacks: ongoing effects of cards in play, its entry, the
 * destruction of an obstacle and a lowered shield. The fixture serves as board and as source of
 * effects. A test writes templates into the world, adds cards with Play and calls Rebuild, upon
 * which the manager of the unit creates or ends effects to match the cards. Callbacks made by
 * Count add to Done, which shows whether something ended at once, later or twice.
 */
#include "battle/board/BattleBoard.h"
#include "battle/figures/LooksTest.h"
#include "battle/figures/animators/SimpleAnimator.h"
#include "battle/figures/effects/EffectOnGoingExplosion.h"
#include "battle/figures/effects/GameHeroSpawnOptions.h"
#include "battle/figures/effects/GameObstacleDestroyer.h"
#include "battle/figures/effects/GameUnitEffectManager.h"
#include "battle/figures/effects/ShieldDownAnimation.h"
#include "battle/figures/units/GameHero.h"
#include "engine/animation/Animator.h"
#include "engine/core/Surely.h"
#include "engine/scene/MeshRenderer.h"
#include "engine/scene/ParticlePlayer.h"
#include "engine/scene/SpriteRenderer.h"
#include "foundation/look/EffectConfig.h"
#include "foundation/look/EffectSource.h"
#include "state/cards/ServerCard.h"

namespace {

class IdleAnimator : public HeroAnimator {
  public:
    // Keeps the last factor it was given. The end of an effect passes -1, which is also the
    // starting value, so a test must see another value in between.
    void ModifySpeed_Idle(float factor) override { IdleSpeed = factor; }
    float IdleSpeed = -1;
};

// A hero on a board with cards in play, and effects that are found by name.
class OngoingEffectTest : public LooksTest, public BattleBoard, public EffectSource {
  protected:
    void SetUp() override {
        LooksTest::SetUp();
        BattleBoard::Use(this);
        EffectSource::Use(this);
        Load("<object><EffectConfig/></object>");
        // Loaded inactive, so that the animator and the material are in place before the unit is
        // switched on.
        engine::Object& unit = Load(R"(<object name="unit" active="false"><GameHero/>
            <object name="body"><MeshRenderer/></object><object name="effects"><GameUnitEffectManager/></object></object>)");
        Idle = unit.Add<IdleAnimator>();
        unit.Find("body")->Get<engine::MeshRenderer>()->SetMaterial(
            std::make_shared<engine::Material>("unlit"));
        unit.SetActive(true);
        Hero = unit.Get<GameHero>();
        // Play uses this number as its default target, which is how a card finds this hero.
        Hero->HeroID = 1;
        Manager = unit.GetBelow<GameUnitEffectManager>();
        Manager->Init(*Hero);
    }
    void TearDown() override {
        BattleBoard::Use(nullptr);
        EffectSource::Use(nullptr);
        LooksTest::TearDown();
    }

    bool IsLevelLoaded() const override { return Loaded; }
    const RecordList<ServerCard>& CardsInPlay() const override { return Cards; }
    glm::vec3 TilePosition(const Coordinate& tile) const override { return tile.ToVector3(0); }
    Coordinate LineEnd(const Coordinate&, int32_t) const override { return {0, 30}; }
    engine::Object* LevelObject(std::string_view name) const override {
        return name == "gate" ? engine::Object::FindActive("Gate") : nullptr;
    }
    engine::Object* OngoingEffect(std::string_view name) override {
        // Templates are ordinary active objects below one named "templates", which each test loads
        // for itself. The name "missing" stands for an effect without a template.
        return name == "missing" ? nullptr : engine::Object::FindActive("templates/" + std::string(name));
    }

    // Adds the card to the list but does not tell the manager. The effect appears after the next
    // Rebuild.
    std::shared_ptr<ServerCard> Play(const std::string& effect, int32_t power = 0, int32_t hero = 1) {
        auto card = std::make_shared<ServerCard>();
        card->OngoingEffectName = effect;
        card->Power = power;
        card->InPlayTargetID = hero;
        Cards.push_back(card);
        return card;
    }
    void Rebuild() {
        Manager->Refresh();
        Frames();
    }
    std::vector<BaseEffectOngoing*> Effects() const {
        return Manager->Host().GetAllBelow<BaseEffectOngoing>();
    }
    // Makes a callback that adds 1 to Done: at its first call, or after it was dropped without a call.
    std::function<void()> Count() {
        // Each callback gets an owner on a new object, so hiding the hero or destroying an effect
        // does not touch the owner.
        return engine::Surely(*Load("<object><BlinkEyes/></object>").Get<engine::Component>(),
                              [this] { ++Done; });
    }

    bool Loaded = true;
    RecordList<ServerCard> Cards{};
    engine::Ref<GameHero> Hero{};
    engine::Ref<GameUnitEffectManager> Manager{};
    engine::Ref<IdleAnimator> Idle{};
    int Done = 0;
};

TEST_F(OngoingEffectTest, AUnitShowsEachEffectOnceWhileACardHasIt) {
    Load(R"(<object name="templates"><object name="glow"><EffectOngoingStealth/></object></object>)");
    // Both cards name the same effect for the same unit, so one effect must stand for both.
    const auto strong = Play("glow", 5), weak = Play("glow", 2);
    Play("");
    Play("missing");
    // This card has the same effect but belongs to hero 2, so it must not count for hero 1.
    Play("glow", 0, 2);
    Loaded = false;
    Rebuild();
    EXPECT_EQ(Effects().size(), 0u) << "the board is not loaded yet";
    // No second Refresh is called: the first one has waited for the board to be loaded.
    Loaded = true;
    Frames();
    ASSERT_EQ(Effects().size(), 1u);
    EXPECT_EQ(Effects()[0]->Card(), weak);

    const engine::Ref shown = Effects()[0];
    std::erase(Cards, weak);
    Rebuild();
    // The same object as before, not a new one, because the other card still has the effect.
    EXPECT_EQ(Effects(), std::vector{shown.Get()}) << "it goes on";
    std::erase(Cards, strong);
    Rebuild();
    EXPECT_FALSE(shown);
}

TEST_F(OngoingEffectTest, EffectsChangeTheirUnitUntilTheyEnd) {
    Load(R"(<object name="templates"><object name="frozen"><EffectOngoingIdleSpeed Multipler="0.5"/></object>
        <object name="hidden"><EffectOngoingStealth Brightness="0.25"/></object></object>)");
    const auto brightness = [&] {
        return Hero->Host().Find("body")->Get<engine::Renderer>()->SharedMaterial()->Number("_Brightness");
    };
    Play("frozen");
    Play("hidden");
    // Both effects work at the same time, one on the animator and one on the material, and each
    // has to put back its own change when the cards go.
    Rebuild();
    Frames(2);
    EXPECT_EQ(Idle->IdleSpeed, 0.5f);
    EXPECT_EQ(brightness(), 0.25f);
    Cards.clear();
    Rebuild();
    EXPECT_EQ(Idle->IdleSpeed, -1);
    EXPECT_EQ(brightness(), 1);
}

TEST_F(OngoingEffectTest, TheRingHasTheColourOfTheEffect) {
    Load(
        R"(<object name="templates"><object name="dazed"><BaseEffectOngoing/><HeroCircleColor CircleColor="#FF0"/></object></object>)");
    Load(
        R"(<object><GameOptions/><GameConfig HeroHUDCircle="Ring" HudNeutral="#F00"/><object name="Ring"><SpriteRenderer/></object></object>)");
    const auto ring = [&] { return Hero->Host().GetBelow<engine::SpriteRenderer>()->Color; };
    Hero->EffectsManager = Manager;
    // Must come before the first call of ring, as the unit has no sprite until its circle has been
    // made.
    Hero->UpdateHudColor(false);
    const engine::Color own = ring();
    Play("dazed");
    Rebuild();
    Frames();
    EXPECT_EQ(ring(), *engine::Color::Parse("#FF0"));
    Cards.clear();
    Rebuild();
    EXPECT_EQ(ring(), own);
}

TEST_F(OngoingEffectTest, CopiesOfAnEffectMoveInStep) {
    Load(
        R"(<object name="templates"><object name="aura"><BaseEffectOngoing/><ParticlePlayer Duration="3" Seed="4"/></object></object>)");
    const auto make = [&] {
        return BaseEffectOngoing::Instantiate(*OngoingEffect("aura"), Manager->Host())
            ->Host()
            .Get<engine::ParticlePlayer>();
    };
    const engine::Ref first = make();
    // The first copy is 1.4 s ahead when the second is made. Unless the second joins at the time
    // of the first, the two would stay that far apart.
    Frames(14);
    const engine::Ref second = make();
    Frames(3);
    EXPECT_NEAR(first->Time(), second->Time(), 0.01f);
    EXPECT_EQ(first->ParticleCount(), second->ParticleCount());
}

// Triggers one effect under different disturbances and counts callbacks at three moments: in the
// call itself, after 1.2 s and after 4.2 s. The explosion alone would be done after 1 s, but its
// child needs 2 s, so an undisturbed trigger has not called back at the second moment. Hiding or
// destroying brings the callback forward, and a trigger that the effect does not react to calls
// back at once. In the end there is one call for each trigger.
TEST_F(OngoingEffectTest, EachTriggerCallsBackOnceWhateverHappensMeanwhile) {
    Load(R"xml(<object name="templates">
        <object name="blast"><EffectOnGoingExplosion DelayComplete="1" ExplosionTemplate="Boom" ChildEffects="part"/>
            <object name="part"><EffectOnGoingFlameline DelayComplete="2" FlameLine="flames"/><object name="flames"><ParticlePlayer/></object></object>
            <object name="Boom"/></object>
        <object name="marks"><EffectOnGoingAnimator OnMarkers="true"/></object></object>)xml");
    const auto blast = Play("blast");
    struct Case {
        const char *What, *Trigger;
        std::function<void()> Before, Meanwhile;
        int AtOnce, AfterOneSecond;
        int Triggers = 1;
    };
    const auto hide = [&] { Hero->Host().SetActive(false); };
    const auto destroyEffect = [&] { engine::Destroy(Effects()[0]->Host()); };
    for (const Case& is :
         {Case{"nothing", "damage", {}, {}, 0, 0}, Case{"another trigger", "turn", {}, {}, 1, 1},
          Case{"two at a time", "damage", {}, {}, 0, 0, 2}, Case{"hidden before", "damage", hide, {}, 1, 1},
          Case{"hidden", "damage", {}, hide, 0, 1}, Case{"destroyed", "damage", {}, destroyEffect, 0, 1}}) {
        SCOPED_TRACE(is.What);
        Done = 0;
        // Undoes what the case before may have hidden or destroyed; Rebuild creates the effect
        // anew if it is gone.
        Hero->Host().SetActive(true);
        Rebuild();
        if (is.Before) is.Before();
        for (int i = 0; i < is.Triggers; ++i) Manager->TriggerEffectFromCard(*blast, is.Trigger, Count());
        EXPECT_EQ(Done, is.AtOnce);
        Frames();
        // One frame after the trigger, so the effect is interrupted while it is running.
        if (is.Meanwhile) is.Meanwhile();
        Frames(11);
        EXPECT_EQ(Done, is.AfterOneSecond);
        Frames(30);
        EXPECT_EQ(Done, is.Triggers);
    }
    Done = 0;
    // Played without a Rebuild, so the manager has no effect for this card and calls back
    // immediately.
    Manager->TriggerEffectFromCard(*Play("marks"), "damage", Count());
    EXPECT_EQ(Done, 1) << "nothing is shown for it yet";
}

TEST_F(OngoingEffectTest, AUnitIsTurnedToItsTargetWhenItEnters) {
    Load(R"(<object name="Gate" at="5 3 0"/>)");
    auto& options = Hero->Host().Add<GameHeroSpawnOptions>();
    options.PointAtLevelObject = "gate";
    options.SpawnAnimation = true;
    options.PerformSpawn(Count());
    EXPECT_EQ(Done, 1) << "he has no such animation";
    // The gate lies at height 3, but the unit turns only sideways: its forward direction has no
    // upward part.
    EXPECT_TRUE(engine::IsSame(Hero->Host().Transform().Forward(), {1, 0, 0}));
}

TEST_F(OngoingEffectTest, AUnitGrowsToItsSizeWhileTheBattleGoesOn) {
    engine::Transform& place = Hero->Host().Transform();
    place.SetLocalScale(2);
    auto& options = Hero->Host().Add<GameHeroSpawnOptions>();
    options.GrowTime = 0.5F;
    options.PerformSpawn(Count());
    // The callback does not wait for the growth, which has only begun at this point.
    EXPECT_EQ(Done, 1);
    EXPECT_LT(place.LocalScale().y, 0.5F);
    // Six frames are 0.6 s, more than the GrowTime of 0.5, so the unit must be back at its scale
    // of 2 and not beyond.
    Frames(6);
    EXPECT_FLOAT_EQ(place.LocalScale().y, 2);
}

TEST_F(OngoingEffectTest, TheDestructionOfAnObstacleEndsWithItsAnimation) {
    engine::Object& wall =
        Load(R"(<object><Animator on="false"/><GameObstacleDestroyer Animator="."/></object>)");
    auto& destroyer = *wall.Get<GameObstacleDestroyer>();
    destroyer.PlayDestruction(Count());
    EXPECT_EQ(Done, 1) << "without a controller nothing can be played";
    wall.Get<engine::Animator>()->SetController(std::make_shared<engine::Controller>());
    destroyer.PlayDestruction(Count());
    EXPECT_TRUE(wall.Get<engine::Animator>()->IsOn());
    EXPECT_EQ(Done, 1);
    destroyer.AnimationDone();
    // A second signal for the same animation must not call back again.
    destroyer.AnimationDone();
    EXPECT_EQ(Done, 2);
    destroyer.PlayDestruction(Count());
    wall.SetActive(false);
    // Nobody calls AnimationDone this time; switching the object off has to bring the callback
    // instead.
    Frames(2);
    EXPECT_EQ(Done, 3) << "switched off in the middle";
}

TEST_F(OngoingEffectTest, AUsedShieldIsLowered) {
    engine::Object& model = Load(
        R"(<object><GameHero/><SimpleAnimator/><ShieldDownAnimation ShieldDownAnimationName="low"/></object>)");
    model.Get<GameHero>()->HeroID = 3;
    Frames();
    // A reference to the field of the animator, so it shows each later change without being read
    // again.
    const auto& idle = model.Get<SimpleAnimator>()->IdleAnimation;
    const auto card = Play("", 0, 3);
    const auto update = [&](const char* name, bool exhausted) {
        card->Name = name;
        card->Exhausted = exhausted;
        BattleBoard::CardInPlayUpdated.Raise(card);
        return idle;
    };
    // A shield counts as used if the name of the card has "shield" in it, in capitals or not, and
    // the card is exhausted. "Shell" fails the first condition, and the "Shield Wall" below fails
    // the second.
    EXPECT_EQ(update("Shell", true), "idle");
    EXPECT_EQ(update("Iron shielding", true), "low");
    EXPECT_EQ(update("Shield Wall", false), "idle");
    update("Shield Wall", true);
    // The card leaves the list before the event is raised, so the update concerns a card that is
    // no longer in play and must not change the animation.
    Cards.clear();
    BattleBoard::CardInPlayUpdated.Raise(card);
    EXPECT_EQ(idle, "low") << "as it was when the card went";
}

}  // namespace
