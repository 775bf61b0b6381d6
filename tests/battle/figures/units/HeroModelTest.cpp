/*
 * Builds a figure for display and selects two heroes in turn, checking which components the figure
 * carries and what a recording panel hears.
 */
#include "HeroTest.h"
#include "battle/board/BattlePanel.h"
#include "battle/figures/looks/BlinkEyes.h"
#include "engine/scene/Collider.h"
#include "engine/scene/SpriteRenderer.h"

using HeroModelTest = HeroTest;

TEST_F(HeroModelTest, AFigureOnAScreenIsNoGameHeroAndHasNoShadow) {
    // The name is unknown, yet a figure comes back: the failure is logged, and the figure still
    // blinks and has an animator.
    const engine::Object& figure = *GameHero::MakeDisplayModel("nobody:helmet=horned");
    EXPECT_TRUE(ExpectedLog::Has("HERO MODEL NOT FOUND: nobody:helmet=horned"));
    EXPECT_EQ(figure.Get<GameHero>(), nullptr);
    EXPECT_EQ(figure.GetBelow<engine::SpriteRenderer>(engine::Parts::All), nullptr) << "his shadow";
    EXPECT_TRUE(figure.GetBelow<BlinkEyes>()->IsOn());
    EXPECT_NE(figure.Get<HeroAnimator>(), nullptr);
}

TEST_F(HeroModelTest, ThePanelIsToldOfEachSelection) {
    struct Panel : BattlePanel {
        std::string Heard{};
        void UpdateSelectInfo(bool isNew, GameHero*) override { Heard += isNew ? "new " : "same "; }
    } panel;
    BattlePanel::Use(&panel);
    GameUnit::ClearSelection();
    GameHero &first = Make(), &second = Make({.ID = 2});
    first.Select();
    // Selecting the hero who is already selected passes isNew as false, so Heard gains "same ";
    // ClearSelection adds nothing to it.
    first.Select();
    second.Select();
    EXPECT_EQ(GameUnit::SelectedHero(), &second);
    GameUnit::ClearSelection();
    EXPECT_EQ(panel.Heard, "new same new same ");
    EXPECT_EQ(GameUnit::SelectedHero(), nullptr);
    BattlePanel::Forget(panel);
}
