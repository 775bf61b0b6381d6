/*
 * Checks what a hero shows about itself: the ring at its feet, the numbers over it and the
 * crosshair that marks it as a target. SetUp fills a GameConfig with patterns and colors, and each
 * hero made afterwards gets its own copies of them. The tests change the owner, selection, cards
 * or options and then read those copies. Colors differ only in their blue part, so a single digit
 * tells which setting was used.
 */
#include "HeroTest.h"
#include "battle/figures/effects/GameUnitEffectManager.h"
#include "battle/figures/looks/HeroCircleColor.h"
#include "battle/figures/units/HeroHud.h"
#include "battle/figures/units/TileIcon.h"
#include "engine/render/Sprite.h"
#include "engine/scene/SpriteRenderer.h"
#include "engine/ui/Label.h"
#include "foundation/look/GameConfig.h"
#include "state/cards/ServerCard.h"
#include "state/player/GameOptions.h"

// The rings below heroes and the numbers over them.
class HeroHudTest : public HeroTest {
  protected:
    // The config has to be complete before the first hero is made, because the heroes take their
    // ring and numbers from it.
    void SetUp() override {
        HeroTest::SetUp();
        Options = &engine::Object::Create("Options").Add<GameOptions>();
        Look = &engine::Object::Create("Look").Add<GameConfig>();
        Circle = &engine::Object::Create("Circle");
        Circle->Add<engine::SpriteRenderer>();
        // The glow is the ring's first child; Seen finds it by that position.
        engine::Object::Create("Glow", Circle).Add<engine::SpriteRenderer>();
        Look->HeroHUDCircle = *Circle;
        Look->HeroHUDNumbers = engine::Object::Create("Numbers").Add<HeroHud>().Host();
        // In a color such as "#003" blue is 3/15, so multiplying by 15 gives the digit back.
        Look->HudFriendly = *engine::Color::Parse("#001");
        Look->HudFriendlySelected = *engine::Color::Parse("#002");
        Look->HudEnemy = *engine::Color::Parse("#003");
        Look->HudEnemySelected = *engine::Color::Parse("#004");
        Look->HudNeutral = *engine::Color::Parse("#005");
        Look->HudNeutralSelected = *engine::Color::Parse("#006");
        // The two sprites are empty and told apart by their address alone.
        Look->Circle = std::make_shared<engine::Sprite>();
        Look->CircleBroken = std::make_shared<engine::Sprite>();
    }
    // Finds the hero's own copy by name, not the pattern that Circle points to.
    static engine::SpriteRenderer& CircleOf(const GameHero& hero) {
        return *hero.Host().Find("Circle")->Get<engine::SpriteRenderer>();
    }
    // The blue of the ring (1 to 15) if it shows, * if it glows, N if numbers show.
    static std::string Seen(const GameHero& hero) {
        const engine::SpriteRenderer& circle = CircleOf(hero);
        std::string seen;
        if (circle.Host().IsActive()) seen = std::to_string(std::lround(circle.Color.B * 15));
        if (circle.Host().IsActive() && circle.Host().Child(0)->IsActive()) seen += '*';
        if (hero.Host().Find("Numbers")->IsActive()) seen += 'N';
        return seen;
    }

    GameOptions* Options = nullptr;
    GameConfig* Look = nullptr;
    engine::Object* Circle = nullptr;
};

TEST_F(HeroHudTest, RingAndNumbersShowTheOwner) {
    // User 55 is the player, 900 an enemy and 0 nobody. An enemy shows "3" while the option is off
    // and "3N" while it is on, but once selected it shows its numbers either way. A neutral hero
    // never shows them here. With no life left, ring and numbers appear only on selection.
    const struct {
        int32_t User, Life;
        bool EnemyNumbers;
        std::string Plain, Selected;
    } cases[]{{55, 9, false, "1N", "2*N"}, {900, 9, false, "3", "4*N"}, {900, 9, true, "3N", "4*N"},
              {0, 9, true, "5", "6*"},     {55, 0, false, "", "2*N"},   {0, 0, true, "", "6*"}};
    int32_t id = 0;
    for (const auto& is : cases) {
        // Also raises the ID, so that each hero gets its own.
        SCOPED_TRACE(++id);
        Options->ShowEnemyHud = is.EnemyNumbers;
        GameHero& hero = Make({.ID = id, .User = is.User, .Life = is.Life});
        EXPECT_EQ(Seen(hero), is.Plain);
        hero.Select();
        EXPECT_EQ(Seen(hero), is.Selected);
        // Hides everything even though the hero is still selected.
        hero.SetShowHUD(false);
        EXPECT_EQ(Seen(hero), "");
        // The selection is shared by all units, so it must be cleared before the next hero is
        // checked unselected.
        GameUnit::ClearSelection();
    }
}

TEST_F(HeroHudTest, TheRingDependsOnSizeAttacksOwnerAndEffects) {
    GameHero& hero = Make({.Size = 2});
    // The size widens the ring in its plane only: 3.2 is 2 * 1.6, while the third axis stays at
    // 1.6.
    EXPECT_EQ(CircleOf(hero).Host().Transform().LocalScale(), glm::vec3(3.2F, 3.2F, 1.6F));
    EXPECT_EQ(CircleOf(hero).Sprite, Look->Circle);
    // With "al" at 0 the ring changes to the broken sprite.
    hero.UpdateFromShortJSON(engine::Json::Parse(R"({"al":0})"));
    EXPECT_EQ(CircleOf(hero).Sprite, Look->CircleBroken);
    hero.ChangeOwner(900);
    EXPECT_EQ(Seen(hero), "3");
    EXPECT_TRUE(ExpectedLog::Has("HERO OWNER: 900 ENEMY   RUSER: 55"));

    hero.EffectsManager = engine::Object::Create("Effects", &hero.Host()).Add<GameUnitEffectManager>();
    // The effect lies below the effects manager of the hero. Its color wins over that of the
    // owner, so the enemy's 3 gives way to 15.
    auto& effect = engine::Object::Create("Effect", &hero.EffectsManager->Host()).Add<HeroCircleColor>();
    effect.CircleColor = *engine::Color::Parse("#00F");
    hero.UpdateHudColor(false);
    EXPECT_EQ(Seen(hero), "15");
}

TEST_F(HeroHudTest, TheCrosshairShowsTheArmorThatCounts) {
    engine::Object& icon = engine::Object::Create("Icon");
    // The pattern for crosshairs. Each hero shows a copy, so changes to this one reach only copies
    // made later.
    auto& mark = icon.Add<TileIcon>();
    mark.ArmorLabel = engine::Object::Create("Armor", &icon, true).Add<engine::Label>();
    mark.Particles = engine::Object::Create("Sparks", &icon);
    mark.IconSprite = engine::Object::Create("Ring", &icon).Add<engine::SpriteRenderer>();
    Look->HeroHUDCrosshair = icon;
    Look->ColorStat = *engine::Color::Parse("#001");
    Look->ColorStatBuff = *engine::Color::Parse("#002");
    Look->ColorStatDebuff = *engine::Color::Parse("#003");
    // The armor shown depends on who attacks, so a hero has to be selected first.
    Make().Select();
    // The foe's place decides which of its two armor values counts: 2 at "3,3" and 1 at "4,2".
    // Raising the first to 5 gives the color for a better value (2), and lowering the other to 0
    // the one for a worse value (3).
    const struct {
        const char *Pos, *Changes;
        std::string Armor;
        int32_t Color;
    } cases[]{{"3,3", "{}", "2", 1},
              {"4,2", "{}", "1", 1},
              {"3,3", R"({"a":5})", "5", 2},
              {"4,2", R"({"am":0})", "0", 3}};
    int32_t id = 1;
    for (const auto& is : cases) {
        SCOPED_TRACE(is.Pos);
        GameHero& foe = Make({.ID = ++id, .User = 900, .Pos = is.Pos});
        foe.UpdateFromShortJSON(engine::Json::Parse(is.Changes));
        foe.ShowCrosshair(true);
        EXPECT_EQ(foe.Crosshair->Pos, foe.Pos());
        EXPECT_EQ(foe.Crosshair->ArmorLabel->Text(), is.Armor);
        EXPECT_EQ(std::lround(foe.Crosshair->ArmorLabel->Color().B * 15), is.Color);
        EXPECT_FALSE(foe.Crosshair->Particles->IsActive());
    }
    // The shield's "off=4" adds 4 to the armor of 2 and makes 6. Once exhausted it adds nothing.
    const auto shield = std::make_shared<ServerCard>();
    shield->UpdateFromJSON(engine::Json::Parse(
        R"(["7|116|Loud Shield|a|a|ab|0||0|1|2|f|No|0|Self||55|off=4|2|0|0|||||||0|0||0"])")[0]);
    TheBoard.InPlay = {shield};
    for (const char* armor : {"6", "2"}) {
        TheBoard.GetHero(2)->ShowCrosshair(true);
        EXPECT_EQ(TheBoard.GetHero(2)->Crosshair->ArmorLabel->Text(), armor);
        // Takes effect in the second round, which then expects the bare 2.
        shield->Exhausted = true;
    }
    ServerCard volley, piercing;
    // The card's kind of attack overrules the place: this foe stands at "3,3", where the selected
    // hero would meet armor 2.
    volley.Attack = ServerCard::AttackType::RangeAll;
    TheBoard.GetHero(2)->ShowAim(&volley);
    EXPECT_EQ(TheBoard.GetHero(2)->Crosshair->ArmorLabel->Text(), "1") << "as against any shot";
    piercing.UpdateFromJSON(engine::Json::Parse(
        R"(["7|119|Toll|a|a|ab|0||0|1|2|f|Melee|4|Enemy||55|pierce=1|2|0|0|||||||0|0||0"])")[0]);
    TheBoard.GetHero(2)->ShowAim(&piercing);
    EXPECT_FALSE(TheBoard.GetHero(2)->Crosshair->ArmorLabel->Host().IsActive()) << "it counts for nothing";
    GameHero& bare = Make({.ID = 8, .User = 900, .Pos = "3,3", .Armor = 0});
    bare.ShowCrosshair(true);
    EXPECT_FALSE(bare.Crosshair->ArmorLabel->Host().IsActive()) << "a mere 0 reads as the damage to come";
    // The sparks belong to a card being played; without one they stayed off in the cases above.
    TheBoard.Played = std::make_shared<ServerCard>();
    GameHero& large = Make({.ID = 9, .User = 900, .Size = 2});
    large.ShowCrosshair(true);
    EXPECT_EQ(large.Crosshair->Host().Transform().LocalScale(), glm::vec3(1.2F));
    EXPECT_TRUE(large.Crosshair->Particles->IsActive());
    large.ShowCrosshair(false);
    EXPECT_FALSE(large.Crosshair->Host().IsActive());

    // Set on the pattern before the friendly hero makes its copy, so that the copy has this color
    // too.
    mark.ColorHelp = *engine::Color::Parse("#0F0");
    auto& friendly = Make({.ID = 10});
    // The same crosshair is used twice, so the second round also proves that the help color goes
    // away and the armor comes back.
    for (const bool helps : {true, false}) {
        TheBoard.Played->ScopePos = helps;
        friendly.ShowCrosshair(true);
        EXPECT_EQ(friendly.Crosshair->IconSprite->Color == mark.ColorHelp, helps);
        EXPECT_EQ(friendly.Crosshair->ArmorLabel->Host().IsActive(), !helps);
    }
}
