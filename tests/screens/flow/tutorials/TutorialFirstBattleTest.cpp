/*
 * Follows the lesson of the first battle and compares the hints on the screen with what helps the
 * player next. The tests change the selection, the open or aimed card, the hero's values or the
 * turn, and then call Shown, which lists the visible hints by name. Where a value is set directly,
 * they select a unit, raise OnHeroSelectionChanged or end the batch before they look. TextOf reads
 * a hint's words, since one hint can serve several situations.
 */
#include "TutorialTest.h"
#include "battle/scene/tiles/HoverGUI.h"
#include "cards/hand/GUICardListDisplay.h"
#include "engine/scene/Camera.h"

using Attack = ServerCard::AttackType;

class TutorialFirstBattleTest : public TutorialTest {
  protected:
    void SetUp() override {
        TutorialTest::SetUp();
        Begin("tut1B");
        // The hero still has his blow. Tests that call SetLeft(1, 0) later on expect the lesson to
        // turn to the end of the turn instead.
        SetLeft(1, 1);
    }
    std::string TextOf(const char* hint) {
        // The first child of the container is taken for the lesson. The name has to be one of its
        // hints, as the result is used at once.
        const engine::Object* pointer = ThePanel->TutorialIngameContainer->Children().front()->Find(hint);
        return pointer->GetBelow<engine::Label>()->Text();
    }
};

TEST_F(TutorialFirstBattleTest, PointsToTheNextBlowWhateverThePlayerDoes) {
    Foe->Select();
    EXPECT_EQ(Shown(), "HintSelectHero ");
    Hero->Select();
    EXPECT_EQ(Shown(), "HintSelectTarget HintHeroBaseDamage TextNoteAttacks ");
    AddCard(7, "Basic Strike", Attack::Melee);
    // The card came into the hand after the hero was selected, so the event makes the lesson look
    // again.
    ThePanel->OnHeroSelectionChanged.Raise();
    EXPECT_EQ(Shown(), "HintClickCardAttack ");

    ThePanel->DisplayCards({MakeCard(8)});
    EXPECT_EQ(Shown(), "HintCardMana ") << "no attack";
    ThePanel->DisplayCards(Board->Table.PlayerHand());
    EXPECT_EQ(Shown(), "HintClickToPlayCard HintHeroBaseDamage HintCardMana HintCardAttackDamage ");
    Board->Choice.PutCardsAway();
    Foe->Select();
    EXPECT_EQ(Shown(), "HintSelectHero ");

    Hero->Select();
    Play(R"({"t":"a","s":1})");
    EXPECT_EQ(Shown(), "") << "while the board moves";
    ThePanel->DisplayCard->Hide();
    // The blow is spent now, and the frames give the board time to come to rest before the lesson
    // speaks again.
    SetLeft(1, 0);
    Frames(15);
    EXPECT_EQ(Shown(), "HintEndTurn ");
    ThePanel->DisplayCards({MakeCard(8)});
    EXPECT_EQ(Shown(), "HintClickToPlayCard ") << "whoever opens a card learns how it is played";
    ThePanel->DisplayCard->Hide();
    EXPECT_EQ(Shown(), "HintEndTurn ");
}

TEST_F(TutorialFirstBattleTest, WithATileChosenTheHintSaysHowToAttackFromHere) {
    auto& tile = engine::Object::Create("Tile").Add<OverlayTile>();
    tile.Action2 = OverlayTile::ClickAction::Move;
    Board->TileManager->HoverGUI = engine::Object::Create("Preview").Add<HoverGUI>();
    Board->TileManager->HoverGUI->CurrentTile = tile;
    Hero->Select();
    // Set once more after the selection, so that the tile counts as chosen when the event is
    // raised, whatever the selection did to it.
    Board->TileManager->HoverGUI->CurrentTile = tile;
    ThePanel->OnHeroSelectionChanged.Raise();
    EXPECT_EQ(Shown(), "HintSelectHero ") << "there is no crosshair to tap";
    EXPECT_EQ(TextOf("HintSelectHero"), "Tap your hero to\nattack from here");
    Board->TileManager->HoverGUI->CurrentTile = nullptr;
    ThePanel->OnHeroSelectionChanged.Raise();
    EXPECT_EQ(Shown(), "HintSelectTarget HintHeroBaseDamage TextNoteAttacks ");
}

TEST_F(TutorialFirstBattleTest, ASignLeavesTheTileThatWaitsForItsSecondTapFree) {
    AddCamera();
    Board->CameraTarget->SetPosition(Hero->Host().Transform().Position());
    auto& tile = engine::Object::Create("Tile").Add<OverlayTile>();
    // Puts the tile four units from the hero, with the camera aimed at him, so that a sign near
    // him could cover it.
    tile.Host().Transform().SetPosition(Hero->Host().Transform().Position() + glm::vec3(0, 0, 4));
    tile.Action2 = OverlayTile::ClickAction::Move;
    Board->TileManager->HoverGUI = engine::Object::Create("Preview").Add<HoverGUI>();
    Hero->Select();
    Board->TileManager->HoverGUI->CurrentTile = tile;
    ThePanel->OnHeroSelectionChanged.Raise();
    EXPECT_EQ(Shown(), "HintSelectHero ");
    const auto* sign = ThePanel->TutorialIngameContainer->GetBelow<TutorialHint>();
    const glm::vec2 middle(Board->CameraTarget->GameCam->WorldToScreen(tile.Host().Transform().Position()));
    // No place means that the sign does not claim this point and a tap there is left to the tile.
    // The next check makes sure that the sign does claim the spot where its words stand.
    EXPECT_EQ(sign->PlaceMeant(middle), std::nullopt);
    EXPECT_NE(sign->PlaceMeant(glm::vec2(sign->Words->Transform().Position())), std::nullopt);
}

TEST_F(TutorialFirstBattleTest, ATapOnANotePutsItAwayAndReachesNothingBelow) {
    Hero->Select();
    EXPECT_EQ(Shown(), "HintSelectTarget HintHeroBaseDamage TextNoteAttacks ");
    const auto* note = ThePanel->TutorialIngameContainer->Children().front()->Find("TextNoteAttacks");
    Tap(glm::vec2(note->Get<TutorialHint>()->Words->Transform().Position()));
    // The hero is still selected, so the tap has not gone through to the board.
    EXPECT_EQ(GameUnit::SelectedHero(), Hero.Get());
    // Twice away from the hero and back: the note stays away for good, not just until the next
    // selection.
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(Shown(), "HintSelectTarget HintHeroBaseDamage ");
        Foe->Select();
        // Called only so that the hints take in the foe's selection before the hero is selected
        // again.
        Shown();
        Hero->Select();
    }
}

TEST_F(TutorialFirstBattleTest, PointsToNoTileThatUnbalancesTheHero) {
    Foe->SetPosition(5, 1);  // three tiles beyond his neighbours
    // Both rounds are alike except for Move. With 2, the three tiles are further than his plain
    // move, and the rest would come from his Sprint and unbalance him, so no tile is shown. With 3
    // he gets there without it.
    for (const auto& [move, hint] : {std::pair(2, ""), std::pair(3, "HintMoveClickTile ")}) {
        Hero->UpdateStat(Stat::Move, move);
        Hero->UpdateStat(Stat::Sprint, 2);
        Hero->UpdateStat(Stat::MovesLeft, 2);
        EndBatch();
        Foe->Select();
        Shown();
        Hero->Select();
        EXPECT_EQ(Shown(), hint) << move;
    }
    ThePanel->DisplayCards({MakeCard(8)});
    EXPECT_EQ(Shown(), "HintClickToPlayCard ") << "a tap on the ground would play it";
}

TEST_F(TutorialFirstBattleTest, AdvisesTheBestCardAndNoneIfAPlainAttackIsEnough) {
    // He has Power for each of these cards. The second and the third both strike with 3, but the
    // third costs 1 instead of 2, so the pointer has to choose hand[2]. This rules out the first
    // card, the last one and the dearest.
    const struct { int32_t Cost, Value; } cards[]{{1, 1}, {2, 3}, {1, 3}, {1, 2}};
    std::vector<GUICard*> hand;
    for (const auto& [cost, value] : cards) {
        GUICard& card = AddCard(static_cast<int32_t>(7 + hand.size()), "Blow", Attack::Melee);
        card.Card->Power = cost;
        card.Card->AttackValue = value;
        hand.push_back(&card);
    }
    Hero->UpdateStat(Stat::Power, 3);
    Hero->Select();
    EXPECT_EQ(Shown(), "HintClickCardAttack ");
    const auto* pointer = ThePanel->TutorialIngameContainer->GetBelow<GUIFollowTarget>();
    EXPECT_EQ(pointer->TargetRect, hand[2]->AnchorTop);
    // With one life and no armor left, a plain attack is enough, and the lesson saves him the
    // card.
    Foe->UpdateStat(Stat::Life, 1);
    Foe->UpdateStat(Stat::ArmorMelee, 0);
    ThePanel->OnHeroSelectionChanged.Raise();
    EXPECT_EQ(Shown(), "HintSelectTarget HintHeroBaseDamage TextNoteAttacks ");
}

TEST_F(TutorialFirstBattleTest, HintsShowTheTargetOfAnAimedCardOnlyIfItAttacks) {
    // Aims a new card and returns the hints. The card stays aimed afterwards, so a test that wants
    // the plain hints back has to put it away first.
    const auto shownWith = [this](Attack attack, ServerCard::TargetType target) {
        const auto card = MakeCard(8);
        card->Attack = attack;
        card->Target = target;
        Board->Table.PlayCard(card);
        ThePanel->OnHeroSelectionChanged.Raise();
        return Shown();
    };
    Hero->Select();
    EXPECT_EQ(shownWith(Attack::Melee, ServerCard::TargetType::Enemy),
              "HintSelectTarget TextNoteAttackMode ");
    Board->Choice.PutCardsAway();
    ThePanel->OnHeroSelectionChanged.Raise();
    EXPECT_EQ(Shown(), "HintSelectTarget HintHeroBaseDamage TextNoteAttacks ") << "he has taken it back";
    EXPECT_EQ(shownWith(Attack::No, ServerCard::TargetType::Ally), "") << "a potion strikes nobody";
    // Without an aimed card this would bring up HintEndTurn. It stays away here as long as the
    // potion waits for its target.
    SetLeft(1, 0);
    EXPECT_EQ(shownWith(Attack::No, ServerCard::TargetType::Ally), "") << "the end of the turn takes it back";
}

TEST_F(TutorialFirstBattleTest, TeachesToDefendFromTheThirdRoundOn) {
    SetLeft(1, 0);
    Hero->Select();
    EXPECT_EQ(Shown(), "HintEndTurn ");
    EXPECT_EQ(TextOf("HintEndTurn"), "End your turn");
    // The hint stays the same and only its words change, as there is now something better to do
    // than to end the turn.
    AddCard(3, "Basic Block", Attack::No);
    EndBatch();
    EXPECT_EQ(Shown(), "HintEndTurn ");
    EXPECT_EQ(TextOf("HintEndTurn"), "Play a defense card,\nor end your turn");
    Game->Turn = 4;
    // The turn was changed while the hero was selected, so the selection goes to the foe and back
    // to let the lesson start afresh.
    Foe->Select();
    EXPECT_EQ(Shown(), "HintSelectHero ");
    Hero->Select();
    EXPECT_EQ(Shown(), "HintClickCardAttack HintHeroBaseArmor TextNoteArmor ");
    // The hint for attack cards serves for defense cards too, with other words.
    EXPECT_EQ(TextOf("HintClickCardAttack"), "Tap defense card");
    ThePanel->DisplayCards(Board->Table.PlayerHand());
    EXPECT_EQ(Shown(), "HintClickToPlayCard TextNoteNonAttackCards HintCardMana ");
}

TEST_F(TutorialFirstBattleTest, NamesTheGestureOfTheOptions) {
    const auto card = AddCard(7, "Basic Strike", Attack::Melee).Card;
    // With an enemy as its target, the card waits for one to be chosen when it is played, and that
    // is when the gesture matters.
    card->Target = ServerCard::TargetType::Enemy;
    struct Words {
        LongpressOption Option{};
        const char* Pointer = "";
    };
    for (const auto& [option, pointer] :
         {Words{LongpressOption::Attack, "<smallcaps><b>Long Press</b></smallcaps>\nto attack target!"},
          Words{LongpressOption::Inspect, "Tap crosshair\nto attack target!"}}) {
        // The option has to be set before the card is aimed, as the words are checked right after
        // it.
        GameOptions::Instance->Longpress = option;
        Hero->Select();
        Board->Table.PlayCard(card);
        EXPECT_EQ(Shown(), "HintSelectTarget TextNoteAttackMode ");
        EXPECT_EQ(TextOf("HintSelectTarget"), pointer);
        // Clears the aimed card and the selection, so that the second option starts from the same
        // state as the first.
        Board->Choice.PutCardsAway();
        Foe->Select();
        Shown();
    }
}
