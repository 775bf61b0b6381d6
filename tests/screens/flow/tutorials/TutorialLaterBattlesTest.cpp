/*
 * Checks which hints a battle with the tag tut2B, tut3B or tut4B shows as its state changes. Begin
 * sets up the hero, the enemy and the panel. A test then changes stats, cards or the selection and
 * compares Shown(), which runs three frames and joins the names of the hints with a space after
 * each, so an empty string means that there is none. The steps of a test build on each other,
 * since a note that was followed or read stays away later. Tests that call AddCamera also look at
 * what the camera does.
 */
#include "battle/scene/tiles/HoverGUI.h"
#include "cards/hand/GUICardListDisplay.h"
#include "engine/ui/Canvas.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "gui/follow/GUIFollowTarget.h"
#include "screens/flow/tutorials/TutorialHint.h"
#include "screens/flow/tutorials/TutorialTest.h"
#include "screens/shared/BoardRoom.h"

namespace {

class TutorialSecondBattleTest : public TutorialTest {};

TEST_F(TutorialSecondBattleTest, LeadsToTheHeroWhileHeCanAct) {
    Begin("tut2B");
    Hero->UpdateStat(Stat::MovesLeft, 2);
    Hero->Select();
    EXPECT_EQ(Shown(), "TextNoteMovement ");
    Foe->Select();
    EXPECT_EQ(Shown(), "HintSelectHero ");
    SetLeft(0, 0);
    Hero->Select();
    EXPECT_EQ(Shown(), "");
    Foe->Select();
    EXPECT_EQ(Shown(), "") << "there is nothing that he could do";
    // With an attack left, SetLeft also lists the enemy among the melee targets. The hero can
    // strike without a move, and that is enough to point to him again.
    SetLeft(0, 1);
    Hero->Select();
    Foe->Select();
    EXPECT_EQ(Shown(), "HintSelectHero ") << "he can strike";
    // The same two moves brought up the movement note at the start of the test. Now it must stay
    // away.
    Hero->UpdateStat(Stat::MovesLeft, 2);
    Hero->Select();
    EXPECT_EQ(Shown(), "") << "he has followed the note";
}

TEST_F(TutorialSecondBattleTest, TheViewStaysWithAnEnemyWhomThePlayerLooksAt) {
    Begin("tut2B");
    AddCamera();
    Hero->UpdateStat(Stat::MovesLeft, 2);
    Hero->SpeechPosition().Transform().SetPosition({40, 0, 0});
    Hero->Select();
    Shown();
    Foe->Select();
    EXPECT_EQ(Shown(), "HintSelectHero ");
    EXPECT_EQ(Board->CameraTarget->TargetPosition.x, 0);
    Hero->Select();
    Shown();
    // With the enemy selected, the view stayed at 0 although the hint pointed to the hero at x 40.
    // Once nobody is selected, nothing holds the view back and it may go to the hero.
    GameUnit::ClearSelection();
    ThePanel->UpdateSelectInfo(true);
    EXPECT_EQ(Shown(), "HintSelectHero ");
    EXPECT_GT(Board->CameraTarget->TargetPosition.x, 10);
}

// The enemy stands right in front of the hero, while the camera shows both at many places of the screen.
TEST_F(TutorialSecondBattleTest, APointerToTheHeroDoesNotPointAtAnEnemy) {
    engine::Screen::Set({1440, 1080}, 160);
    Begin("tut2B");
    AddCamera();
    Play(R"({"t":"obj","txt":"Beat Brannoc and his band."})");
    Hero->Name = "Ysolde Marsh";
    Hero->UpdateStat(Stat::MovesLeft, 2);
    Foe->Host().Transform().SetPosition(Hero->Host().Transform().Position() - glm::vec3(0, 0, 2));
    Hero->Select();
    Shown();
    Foe->Select();
    ASSERT_EQ(Shown(), "HintSelectHero ");
    const auto* hint = ThePanel->TutorialIngameContainer->GetBelow<TutorialHint>();
    const engine::Object& canvas = engine::Canvas::Above(hint->Host())->Host();
    // World positions are turned into the canvas's own coordinates, so that they can be compared
    // with the rectangles from BoardRoom.
    const auto placeOf = [&](const engine::Object& part) {
        const glm::vec2 middle(canvas.Transform().ToLocal(part.Transform().Position()));
        return engine::Rect{middle - part.Rect()->Size() / 2.F, part.Rect()->Size()};
    };
    int seen = 0;
    // Moves the camera through 13 by 19 places around the hero, 247 in all. The two units keep
    // their places in the world and only shift on the screen.
    for (int x = -12; x <= 12; x += 2)
        for (int z = -14; z <= 4; z += 1) {
            Board->CameraTarget->SetPosition(Hero->Host().Transform().Position() + glm::vec3(x, 0, z));
            Frames(2);
            const std::vector<BoardRoom::Figure> figures = BoardRoom::Figures(canvas);
            const auto hero = std::ranges::find(figures, Hero.Get(), &BoardRoom::Figure::Hero);
            const auto foe = std::ranges::find(figures, Foe.Get(), &BoardRoom::Figure::Hero);
            const glm::vec2 head = hero->Place.Center();
            const BoardRoom::Places taken = BoardRoom::Taken(canvas);
            // Places where the hero's head is near or beyond the edge, or where something hides
            // him, prove nothing about the pointer and are skipped.
            if (std::abs(head.x) > 600 || std::abs(head.y) > 450 || BoardRoom::Hidden(taken, hero->Place) > 0)
                continue;
            ++seen;
            const engine::Rect arrow = placeOf(*hint->Arrow), body = foe->Body();
            // The hero stands behind the enemy. An arrow below the enemy's middle that also
            // overlaps him sideways would seem to mean the enemy.
            const bool isBehindFoe = arrow.Center().y < body.Center().y && arrow.Max().x > body.Min.x &&
                                     arrow.Min.x < body.Max().x;
            EXPECT_FALSE(isBehindFoe) << x << ", " << z;
            for (const engine::Rect& part : taken)
                EXPECT_FALSE(BoardRoom::Overlap(placeOf(*hint->Words), part)) << x << ", " << z;
        }
    // Guards against a loop that skips nearly all places and so passes without checking much.
    EXPECT_GT(seen, 20);
}

// ---- the third battle -------------------------------------------------------------------------------------

class TutorialThirdBattleTest : public TutorialTest {
  protected:
    void SetUp() override {
        TutorialTest::SetUp();
        const auto wound = MakeCard(27, 2);
        wound->Name = "Wounded";
        Board->Table.AddCardToPlay(wound);
    }
    // The hero has lost so much life, and the player may use so many potions in this battle.
    void Hurt(int32_t lost, int32_t potions = 3) {
        // The loss is made by raising the maximum, not by lowering the life: Hurt(8) sets it to
        // 18. The potions are given before the hero is selected, and GivePotions puts a new card
        // 77 into the campaign with each call.
        Hero->UpdateStat(Stat::LifeMax, 10 + lost);
        GivePotions(potions);
        Hero->Select();
    }
};

TEST_F(TutorialThirdBattleTest, TheWoundedEnemyIsInspectedOnce) {
    Begin("tut3B");
    Hero->UpdateStat(Stat::MovesLeft, 2);
    EXPECT_EQ(Shown(), "HintSelectEnemy TextNoteInspecting ");
    const auto aimed = MakeCard(8);
    aimed->Target = ServerCard::TargetType::Ally;
    Hero->Select();
    Board->Table.PlayCard(aimed);
    EXPECT_EQ(Shown(), "") << "a tap on him would mean the card";
    Board->Choice.PutCardsAway();
    EXPECT_EQ(Shown(), "HintSelectEnemy TextNoteInspecting ");
    Foe->Select();
    EXPECT_EQ(Shown(), "HintInspectEnemy TextNoteInspecting ");
    ThePanel->ClickHeroInfo();
    EXPECT_EQ(Shown(), "");
    EXPECT_EQ(VQPlayerPrefs::GetInt("tut3b_41_insp"), 1);
    ThePanel->PanelHeroInfo->ClickBack();
    Frames(9);
    EXPECT_EQ(Shown(), "HintSelectHero ");
    Hero->Select();
    EXPECT_EQ(Shown(), "");

    // Hiding and showing the panel starts the hints afresh. What keeps the inspection from being
    // asked for again is the stored preference that was checked above.
    ThePanel->Hide();
    Frames(30);
    Show();
    EndBatch();
    Foe->Select();
    EXPECT_EQ(Shown(), "") << "he remembers";
}

TEST_F(TutorialThirdBattleTest, ABadlyHurtHeroIsPointedToThePotions) {
    // Marks the enemy as already inspected before the battle begins, or the hints for that would
    // mix with those for the potions.
    VQPlayerPrefs::SetInt("tut3b_41_insp", 1);
    Begin("tut3B");
    Hurt(7);
    EXPECT_EQ(Shown(), "");
    // The hint needs both conditions: 7 lost with three potions is too little harm, and 8 lost
    // with two potions means that one has been used. Only 8 with three brings it up.
    Hurt(8, 2);
    EXPECT_EQ(Shown(), "") << "he has drunk one";
    Hurt(8);
    EXPECT_EQ(Shown(), "HintClickPotion TextNotePotion01 ");
    ThePanel->DisplayCards({Campaign->Cards.Get(77)});
    EXPECT_EQ(Shown(), "HintClickToPlayCard TextNotePotion02 ");
    ThePanel->DisplayCard->Hide();
    Campaign->Cards.Get(77)->Target = ServerCard::TargetType::Ally;
    Board->Table.PlayCard(Campaign->Cards.Get(77));
    EXPECT_EQ(Shown(), "HintSelectHero ") << "he chooses who drinks it";
    Board->Choice.PutCardsAway();
    EXPECT_EQ(Shown(), "HintClickPotion TextNotePotion01 ");
    ThePanel->DisplayDiscardCards([](const auto&) {}, 1, {Campaign->Cards.Get(77)});
    EXPECT_EQ(Shown(), "") << "he discards, and the potions have made room";
    Board->Choice.PutCardsAway();
    EXPECT_EQ(Shown(), "HintClickPotion TextNotePotion01 ");
    // Two turns later the hero is as hurt as before and the potions are still there, but the hint
    // does not return.
    Board->Game()->Turn += 2;
    Foe->Select();
    Hero->Select();
    EXPECT_EQ(Shown(), "") << "he has read it, and wants none";
}

TEST_F(TutorialThirdBattleTest, NoHintShowsWhenAllHeroesAreGone) {
    Begin("tut3B");
    // The unit with ID 1 is the player's only hero, so no one is left whom a hint could point to.
    Board->DestroyGameHero(1, true, {});
    Frames(2);
    Foe->Select();
    EXPECT_EQ(Shown(), "");
}

// ---- the fourth battle ------------------------------------------------------------------------------------

class TutorialFourthBattleTest : public TutorialTest {
  protected:
    void SetUp() override {
        TutorialTest::SetUp();
        // Begin has to come before the loop, because it creates Hero. Archer gets the ID 3, as 1
        // and 2 are taken.
        Begin("tut4B");
        Archer = AddHero(3, 55, {1, 3});
        for (GameHero* hero : {Hero.Get(), Archer.Get()}) {
            hero->IsPlayerCharacter = true;
            hero->UpdateStat(Stat::Move, 3);
        }
        CanAct(true, true);
    }
    void CanAct(bool hero, bool archer) {
        Hero->UpdateStat(Stat::MovesLeft, hero ? 2 : 0);
        Archer->UpdateStat(Stat::MovesLeft, archer ? 2 : 0);
        // The button is refreshed after both stats are set, so that it reflects the new moves of
        // both heroes.
        ThePanel->RefreshEndTurnButton(true);
    }
    engine::Ref<GameHero> Archer{};
};

TEST_F(TutorialFourthBattleTest, HintsLeadFromHeroToHeroAndToTheEndOfTheTurn) {
    Foe->Select();
    EXPECT_EQ(Shown(), "HintSelectNextHero ");
    Hero->Select();
    EXPECT_EQ(Shown(), "");
    CanAct(false, true);
    Hero->Select();
    EXPECT_EQ(Shown(), "HintSelectNextHero ");
    // The name alone does not tell whom the pointer means. Hero has no moves left, so it has to
    // follow the archer.
    EXPECT_EQ(ThePanel->TutorialIngameContainer->GetBelow<GUIFollowTarget>()->Target.Get(),
              &Archer->SpeechPosition());
    CanAct(false, false);
    Hero->Select();
    EXPECT_EQ(Shown(), "HintEndTurn ");
    const auto aimed = MakeCard(8);
    aimed->Target = ServerCard::TargetType::Ally;
    Board->Table.PlayCard(aimed);
    EXPECT_EQ(Shown(), "") << "he chooses whom it is for";
    Board->Choice.PutCardsAway();
    EXPECT_EQ(Shown(), "HintEndTurn ");
    ThePanel->DisplayCards({MakeCard(7)});
    EXPECT_EQ(Shown(), "HintCardColor ") << "a card goes before all else";
    ThePanel->DisplayCard->Hide();
    EXPECT_EQ(Shown(), "HintEndTurn ");
    ThePanel->DisplayDiscardCards([](const auto&) {}, 1, {MakeCard(7)});
    Hero->Select();
    EXPECT_EQ(Shown(), "") << "he discards";
}

TEST_F(TutorialFourthBattleTest, PointsAlsoToAHeroWhoHasJoined) {
    GameHero& guest = AddHero(4, 55, {2, 3});
    // Unlike the other two heroes, the guest is not marked as a player character. He gets his
    // moves before CanAct, which refreshes the button for the end of the turn.
    guest.UpdateStat(Stat::Move, 3);
    guest.UpdateStat(Stat::MovesLeft, 2);
    CanAct(false, false);
    Hero->Select();
    EXPECT_EQ(Shown(), "HintSelectNextHero ");
    guest.Select();
    EXPECT_EQ(Shown(), "");
    guest.UpdateStat(Stat::MovesLeft, 0);
    guest.Select();
    EXPECT_EQ(Shown(), "HintEndTurn ");
}

TEST_F(TutorialFourthBattleTest, TheCameraGoesToTheNextHeroOnlyAfterActions) {
    AddCamera();
    Archer->SetPosition(20, 0);
    Archer->SpeechPosition().Transform().SetPosition(Board->TilePosition(Archer->Pos()));
    CanAct(false, true);
    Hero->Select();
    // Three seconds pass without any action, and the view stays. The same time after a played
    // batch takes it to the archer.
    Frames(30, 0.1);
    EXPECT_EQ(Board->CameraTarget->TargetPosition.x, 0);
    Play(R"({"t":"a","s":0.1})");
    Frames(30, 0.1);
    EXPECT_GT(Board->CameraTarget->TargetPosition.x, 20);
    EXPECT_TRUE(Archer->IsSelected()) << "whom the view goes to takes the orders";
}

TEST_F(TutorialFourthBattleTest, ATapJustAfterTheNextHeroWasSelectedDoesNothing) {
    CanAct(false, true);
    Hero->Select();
    Play(R"({"t":"a"})");
    // Waits at most 100 frames of 0.02 seconds and stops in the frame in which the game itself
    // selects the archer. The first tap therefore falls right after the change and must not close
    // the card. After another 0.8 seconds the same tap closes it.
    for (int frames = 0; frames < 100 && !Archer->IsSelected(); ++frames) Frames(1, 0.02);
    ThePanel->DisplayCards({MakeCard(3)});
    const glm::vec2 grass{300, 700};
    Poke(grass);
    EXPECT_TRUE(ThePanel->DisplayCard->Visible());
    Frames(2, 0.4);
    Poke(grass);
    EXPECT_FALSE(ThePanel->DisplayCard->Visible());
}

TEST_F(TutorialFourthBattleTest, RedMarksAreExplainedWhileAMarkedEnemyIsInSight) {
    AddCamera();
    auto tile = engine::MakeTemplate(engine::ParseNode(
        "<template><object><OverlayTile/><SpriteRenderer/></object></template>", "test.xml"));
    auto preview = engine::MakeTemplate(
        engine::ParseNode("<template><object><HoverGUI/></object></template>", "test.xml"));
    TileManager& grid = *Board->TileManager;
    grid.TileTemplate = *tile;
    grid.HoverGUITemplate = *preview;
    // Begin passes 0 and 0 where this passes 9 and 9. The tiles that look() asks for need this
    // second Init, with the templates set before it.
    grid.Init({{0, 0}, {9, 9}}, 9, 9, Board->_gameUnitsMap, Board->_obstacles);
    Archer->UpdateStat(Stat::Range, 3);
    Archer->UpdateStat(Stat::AttacksLeft, 1);
    Archer->Select();
    const auto look = [&](const Coordinate& from) {
        OverlayTile& there = *grid.GetTile(from);
        there.Action2 = OverlayTile::ClickAction::Move;
        // The preview is cleared first because the same tile is looked at twice, and the second
        // look has to be worked out anew.
        grid.HoverGUI->ClearTargeting();
        grid.HoverGUI->ShowTargetingForTile(there, *Archer);
        return Shown();
    };
    EXPECT_EQ(look({8, 8}), "") << "nobody is in range";
    // The archer's range is 3 and the enemy stands at 2, 1. From 2, 3 he is two tiles away, from
    // 8, 8 far out of reach.
    EXPECT_EQ(look({2, 3}), "TextNoteMoveRanged ");
    Foe->SpeechPosition().Transform().SetPosition({900, 0, 0});
    EXPECT_EQ(look({2, 3}), "") << "he stands beyond the rim";
}

TEST_F(TutorialFourthBattleTest, TheHintToEndTheTurnWaitsUntilAllActionsHavePlayed) {
    CanAct(false, false);
    Play(R"({"t":"a","s":1})");
    ThePanel->RefreshEndTurnButton(true);
    Hero->Select();
    EXPECT_EQ(Shown(), "");
    Frames(10, 0.2);
    EXPECT_EQ(Shown(), "HintEndTurn ");
}

TEST_F(TutorialFourthBattleTest, TheViewShowsTheTargetsOfTheNextHero) {
    AddCamera();
    GameHero& next = AddHero(4, 55, {1, 30});
    // This enemy stands one tile beyond the next hero, so a view that shows his targets has to
    // reach that far.
    AddHero(5, 900, {1, 31});
    next.IsPlayerCharacter = true;
    for (const Stat left : {Stat::Move, Stat::MovesLeft, Stat::AttacksLeft}) next.UpdateStat(left, 2);
    CanAct(false, false);
    Hero->Select();
    EXPECT_EQ(Shown(), "HintSelectNextHero ");
    EXPECT_EQ(Board->CameraTarget->TargetPosition.z, 0);
    next.Select();
    EXPECT_EQ(Shown(), "");
    EXPECT_GT(Board->CameraTarget->TargetPosition.z, 30);
}

TEST_F(TutorialFourthBattleTest, AHeroWhoCanStillPlayACardStaysSelected) {
    AddCamera();
    CanAct(false, true);
    Hero->Select();
    // Without this card, the same batch and the same wait would select the archer, as in the test
    // of the camera above. A card that can still be played keeps the hero selected.
    AddCard(7, "Basic Block", ServerCard::AttackType::No);
    Play(R"({"t":"a","s":0.1})");
    Frames(30, 0.1);
    EXPECT_EQ(Shown(), "HintSelectNextHero ");
    EXPECT_TRUE(Hero->IsSelected());
}

}  // namespace
