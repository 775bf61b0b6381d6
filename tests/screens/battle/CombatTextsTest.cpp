/*
 * Tests the texts that pop up over heroes during a battle and the small displays that show a
 * hero's life or a chest's countdown. The fixture enters the in-game template once; Enter adds
 * further pieces of scene to it when a test needs them. Popups are found among the root objects by
 * their name, and Risen lists those that are active, so a test makes some texts, lets frames pass
 * and compares the list. The displays are tested by changing a hero or card and then calling
 * UpdateStats, which brings the change onto the screen.
 */
#include "PanelTest.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Screen.h"
#include "engine/scene/Camera.h"
#include "screens/battle/texts/HeroHudChest.h"
#include "screens/battle/texts/HeroHudHero.h"
#include "screens/battle/texts/InGameGUI.h"

#include <algorithm>

namespace {

class CombatTextsTest : public PanelTest {
  protected:
    void SetUp() override {
        PanelTest::SetUp();
        Enter("<use template=\"screens/battle/texts/InGameGUI\"/>");
    }
    static engine::Object& Enter(const std::string& content) {
        auto objects = engine::Build(engine::ParseNode("<scene>" + content + "</scene>", "test.xml"));
        // The reference is taken before the list is moved away. It stays valid because the move
        // hands over the pointers and not the objects themselves.
        engine::Object& first = *objects.front();
        engine::Prototype::Enter(std::move(objects), nullptr, true);
        Frames(1, 0.01);
        return first;
    }
    // The texts that are rising now, sorted.
    static std::vector<std::string> Risen() {
        std::vector<std::string> texts;
        for (const engine::Object* root : engine::Object::Roots())
            if (root->Name().starts_with("Popup") && root->IsActive())
                texts.push_back(root->GetBelow<engine::Label>()->Text());
        // Sorting makes the comparison independent of the order of the root objects, so expected
        // lists must be written in sorted order too.
        std::ranges::sort(texts);
        return texts;
    }
    using Texts = std::vector<std::string>;
};

TEST_F(CombatTextsTest, TextsOfOneHeroComeOneAfterAnother) {
    // The last argument is the key of a queue: texts with the same key wait for each other, while
    // another key starts at once. So "4" rises together with "1", whereas "2" and "3" follow some
    // frames later, before "1" has gone.
    const auto tell = [](const char* text, const char* key) {
        CombatTexts::Instance().PopupText({0, 0, 0}, text, engine::Color::White(), key);
    };
    tell("1", "H12");
    tell("2", "H12");
    tell("3", "H12");
    tell("4", "H13");
    EXPECT_EQ(Risen(), (Texts{"1", "4"}));
    Frames(5);
    EXPECT_EQ(Risen(), (Texts{"1", "2", "4"}));
    Frames(4);
    EXPECT_EQ(Risen(), (Texts{"1", "2", "3", "4"}));
    Frames(30);
    EXPECT_EQ(Risen(), Texts());

    tell("5", "H12");
    EXPECT_EQ(Risen(), Texts{"5"}) << "nothing of its last use is left";
    const auto roots = engine::Object::Roots();
    const auto text = std::ranges::find_if(
        roots, [](const auto* root) { return root->Name() == "PopupText" && root->IsActive(); });
    // A label that has been used before must be fully opaque again when it shows a new text.
    EXPECT_EQ((*text)->GetBelow<engine::Label>()->Alpha(), 1);
}

TEST_F(CombatTextsTest, AHitShowsItsEffectsWithoutChangingTheHerosLife) {
    GameHero& hero = AddHero(7, 900, {1, 1});
    Frames(30);  // until the text "+10" has gone, which showed the life that AddHero gave him
    AttackRecord::TargetAttack hit;
    hit.FinalDamage = 4;
    hit.Deflect = hit.Critical = true;
    hit.ElementCode = "ew";
    hit.Element = ElementType::Unholy;
    hit.ElementDamage = 4;
    // ShowHit is display only: the hero keeps his 10 life although the hit carries 4 damage. The
    // element's damage and its word share one text, and the critical hit and the deflection get a
    // text each.
    CombatTexts::Instance().ShowHit(hero, hit);
    EXPECT_EQ(Risen(), (Texts{"+4\n<size=-2>vile", "Critical!", "Deflected"}));
    EXPECT_EQ(hero.Life(), 10);
    Frames(30);
    // With "ep" the text is the bare word "Resist"; the amount 3 is not shown.
    CombatTexts::Instance().PopupElement({0, 0, 0}, ElementType::Ice, "ep", 3);
    EXPECT_EQ(Risen(), Texts{"Resist"});
}

TEST_F(CombatTextsTest, ATextAtTheUpperEdgeDoesNotRiseOutOfTheScreen) {
    const auto& camera =
        *Enter("<object name=\"Eye\"><Camera IsMain=\"true\"/></object>").Get<engine::Camera>();
    const glm::vec2 screen = engine::Screen::Size();
    const glm::vec3 edge = camera.ScreenToWorld({screen.x / 2, screen.y, 10});
    // The starting point lies 0.7 above the middle of the upper edge, so without a correction the
    // text would begin outside the screen. Its middle must stay more than 10 pixels below the edge
    // in each of the five frames.
    CombatTexts::Instance().PopupText(edge + glm::vec3(0, 0.7F, 0), "12", engine::Color::White(), "H1");
    const auto roots = engine::Object::Roots();
    const auto text = std::ranges::find_if(
        roots, [](const auto* root) { return root->Name() == "PopupText" && root->IsActive(); });
    // The search gives the end of the list if no text has risen, and that must not be dereferenced
    // below.
    ASSERT_NE(text, roots.end());
    for (int frame = 0; frame < 5; ++frame) {
        Frames(1);
        const glm::vec3 middle = (*text)->GetBelow<engine::Label>()->Host().Transform().Position();
        EXPECT_LT(camera.WorldToScreen(middle).y, screen.y - 10) << frame;
    }
}

TEST_F(CombatTextsTest, TheNumberOfAHerosLifeTurnsRedWhenLittleIsLeft) {
    GameHero& hero = AddHero(1, 55, {1, 1});
    hero.UpdateStat(Stat::Power, 0);
    auto& hud = *Enter("<use template=\"screens/battle/texts/HeroHudHero\"/>").Get<HeroHudHero>();
    hud.Init(hero);
    const engine::Color white(1, 1, 1), light(1, 0.5F, 0.5F), red(1, 0, 0);
    struct Case {
        int32_t Most, Life;
        engine::Color Color;
        const char* State;
    };
    // Half the life is the first limit: 16 of 30 is white, 15 of 30 is light. Red goes by the
    // number and not by the share: 8 of 30 is red, but 20 of 100, a smaller share, is still light.
    // The last case shows that a hero with full life stays white even if that is just 5.
    for (const Case& one :
         {Case{30, 16, white, "Resting"}, Case{30, 15, light, "Resting"}, Case{30, 9, light, "Beating"},
          Case{30, 8, red, "Beating"}, Case{100, 20, light, "Beating"}, Case{40, 5, red, "Racing"},
          Case{5, 5, white, "Resting"}}) {
        hero.UpdateStat(Stat::LifeMax, one.Most);
        hero.UpdateStat(Stat::Life, one.Life);
        hud.UpdateStats();
        Frames(2, 0.02);
        EXPECT_EQ(hud.Life->Color(), one.Color) << one.Life << " of " << one.Most;
        EXPECT_TRUE(hud.Animator->IsIn(one.State)) << one.Life << " of " << one.Most;
    }
    EXPECT_TRUE(hud.Power->Host().IsActive()) << "an ally's power shows even if it is 0";
    // The same power of 0 disappears once the hero belongs to user 900.
    hero.UserID = 900;
    hud.UpdateStats();
    EXPECT_FALSE(hud.Power->Host().IsActive());
    // At 0 life the skull takes the place of the number.
    hero.UpdateStat(Stat::Life, 0);
    hud.UpdateStats();
    EXPECT_TRUE(hud.Skull->IsActive());
    EXPECT_FALSE(hud.Life->Host().IsActive());
}

TEST_F(CombatTextsTest, AChestCountsItsLastTurns) {
    GameHero& chest = AddHero(9, 900, {1, 1});
    auto& hud = *Enter("<use template=\"screens/battle/texts/HeroHudChest\"/>").Get<HeroHudChest>();
    hud.Init(chest);
    const auto innate = MakeCard(3, 9);
    innate->Type = ServerCard::CardType::Innate;
    Board->Table.AddCardToPlay(innate);
    // The countdown is read from the Markers of the innate card on the chest. 2 shows "2" without
    // a warning, 1 shows "1" with it, and 0 leaves the text empty but keeps the warning on.
    for (const int32_t turns : {2, 1, 0}) {
        innate->Markers = turns;
        hud.UpdateStats();
        EXPECT_EQ(Text(hud.Time), turns > 0 ? std::to_string(turns) : "");
        EXPECT_EQ(hud.WarningEffect->IsActive(), turns < 2);
    }
}

}  // namespace
