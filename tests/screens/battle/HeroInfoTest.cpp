/*
 * Tests the panel that tells about one hero in battle: his class, the cards on him and those on
 * his side. The fixture adds an archer of user 55 and shows the battle panel; Open then clicks on
 * a hero's info and waits until the panel has come up. The tests close it by its back button, by a
 * tap beside it or by the battle going on, and check which screen is active afterwards.
 */
#include "PanelTest.h"
#include "cards/lists/GUICardList.h"
#include "cards/widget/GUICard.h"
#include "engine/ui/Image.h"
#include "foundation/look/CardConfig.h"
#include "screens/battle/panel/PanelInGameHeroInfo.h"
#include "screens/shared/HeroStatsPanel.h"

namespace {

class HeroInfoTest : public PanelTest {
  protected:
    void SetUp() override {
        PanelTest::SetUp();
        Archer = AddHero(1, 55, {1, 1});
        Archer->IHeroBaseInfo::Name = "Ann<s> the Bold</s>";
        Archer->Class = HeroClass::Archer;
        Archer->Level = 3;
        Archer->IsPlayerCharacter = true;
        Show();
    }
    static PanelInGameHeroInfo& Info() {
        return dynamic_cast<PanelInGameHeroInfo&>(*ThePanel->PanelHeroInfo);
    }
    void Open(GameHero& hero) {
        ThePanel->ClickHeroInfo(&hero);
        Frames(9);
    }
    engine::Ref<GameHero> Archer{};
};

TEST_F(HeroInfoTest, ShowsTheCardsOnAHeroAndOnHisSide) {
    Open(*Archer);
    EXPECT_EQ(Text(Info().SubTitle), "Level 3 Archer");
    EXPECT_TRUE(Info().NoEffectsMessage->IsActive());
    EXPECT_FALSE(Info().TeamCardList->Host().IsActiveInTree());
    Info().ClickBack();
    Frames(9);

    // Cards 1 and 2 lie on hero 1 and belong in the list of effects. Card 3 is aimed at user 55,
    // the owner of the hero, and so belongs in the team's list.
    Board->Table.AddCardToPlay(MakeCard(1, 1));
    const auto tired = MakeCard(2, 1), side = MakeCard(3);
    tired->Exhausted = true;
    side->InPlayTargetUserID = 55;
    Board->Table.AddCardToPlay(tired);
    Board->Table.AddCardToPlay(side);
    Open(*Archer);
    EXPECT_FALSE(Info().NoEffectsMessage->IsActive());
    EXPECT_EQ(Info().EffectCardList->GetCards().size(), 2u);
    for (const GUICard* card : Info().EffectCardList->GetCards())
        EXPECT_EQ(card->CardGlowStatic->Host().IsActive(), card->Card == tired);
    EXPECT_EQ(Info().TeamCardList->GetCards().size(), 1u);

    Info().ClickBack();
    Frames(9);
    GameHero& wolf = AddHero(7, 900, {2, 2});
    wolf.Class = HeroClass::Fighter;
    Open(wolf);
    // The wolf is not marked as a player's character here, and the subtitle is his class without a
    // level.
    EXPECT_EQ(Text(Info().SubTitle), "Fighter");
}

TEST_F(HeroInfoTest, OpensByATapOnTheNameAndLeavesTheBattleWaitingForItsTap) {
    Archer->Select();
    Frames(2);
    Tap(ThePanel->SelectInfoPanel->Name->Host());
    Frames(9);
    EXPECT_EQ(GUIScreen::CurrentActiveScreen(), &Info());
    // A tap beside the panel closes it, and the screen that catches such taps must then be off.
    Tap({30, 300});
    Frames(9);
    EXPECT_EQ(GUIScreen::CurrentActiveScreen(), ThePanel.Get());
    EXPECT_FALSE(ThePanel->ModalScreen->IsActive());

    Open(*Archer);
    int taps = 0;
    ThePanel->ModalEnable([&] { ++taps; }, 0);  // meanwhile the battle begins to wait for a tap
    // Going back must not switch off the wait that began while the panel was open, or the battle
    // would never get its tap.
    Info().ClickBack();
    Frames(9);
    EXPECT_TRUE(ThePanel->ModalScreen->IsActive());
    Tap({30, 300});
    EXPECT_EQ(taps, 1);
}

TEST_F(HeroInfoTest, ClosesWhenTheBattleGoesOn) {
    Open(*Archer);
    EXPECT_EQ(GUIScreen::CurrentActiveScreen(), &Info());
    Play(R"({"t":"a","s":9})");
    Frames(9);
    EXPECT_EQ(GUIScreen::CurrentActiveScreen(), ThePanel.Get()) << "no tap would close it";
}

}  // namespace
