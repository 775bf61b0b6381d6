/*
 * Plays through whole tasks in the deck editor and checks the screen together with the deck being
 * edited or the request that was sent. Tests either call Open for ordinary editing or give Show a
 * battle, which puts the editor into its state after a battle; the IDs passed along are the heroes
 * who fought. Rules and cards are set before the editor opens, since they decide what it offers. A
 * test that opens the deck twice goes back first and lets frames pass.
 */
#include "battle/board/BattleExits.h"
#include "cards/filter/ModalCardFilterBox.h"
#include "gui/boxes/MessageBox.h"
#include "gui/lists/ScrollListSelector.h"
#include "screens/collection/EditorTest.h"
#include "screens/shared/HeroStatsPanel.h"
#include "screens/shared/PanelLoadLevel.h"
#include "state/battles/ServerGame.h"
#include "state/player/GameUserData.h"

namespace {

class PanelDeckManagerEditTest : public EditorTest {
  protected:
    // The tip is the first child of the card counter. It is active while the deck lacks cards, so
    // "" means that no cards are missing.
    std::string BasicCards() const {
        const engine::Object& tip = *Editor->CardCount->Host().Child(0);
        return tip.IsActive() ? tip.GetBelow<engine::Label>()->Text() : "";
    }
};

TEST_F(PanelDeckManagerEditTest, ARefusedCardSaysWhy) {
    AddCard(101, "Four", HeroClass::Fighter, 6);
    AddCard(102, "All Mine", HeroClass::Fighter, 2);
    AddCard(103, "Myth", HeroClass::Fighter, 2, 4);
    AddCard(104, "Other Myth", HeroClass::Fighter, 2, 4);
    AddCard(105, "One More", HeroClass::Fighter, 4);
    struct Case {
        const char *Deck, *Card, *Count;
        int32_t Most;
        const char* Refusal;
    };
    // Each case meets another limit. Four copies are in the deck although six are owned; both
    // owned copies are used, which needs no explanation; two cards of rarity 4 are in, so a
    // different one is refused as well; and 4 + 2 cards reach the maximum of 6.
    for (const Case& one : {Case{"101=4", "Four", "4", 50, "<b>4 copies of a card allowed."},
                            Case{"102=2", "All Mine", "2", 50, ""},
                            Case{"103=2", "Other Myth", "", 50, "<b>2 Mythic cards per class allowed."},
                            Case{"101=4;105=2", "One More", "2", 6, "<b>Max 6 cards allowed."}}) {
        Rules->DeckSizeMaximum = one.Most;
        Open(one.Deck);
        Tap(Card(one.Card).Host());
        EXPECT_EQ(Text(Editor->ButtonPanelCounter), one.Count);
        EXPECT_EQ(Text(Editor->ButtonPanelHelpText), one.Refusal);
        EXPECT_FALSE(Editor->ButtonAdd->Interactable());
        const int32_t before = Editor->CurrentDeck->CardCount;
        // The tap on the disabled button must leave the deck as it was.
        Tap(Editor->ButtonAdd->Host());
        EXPECT_EQ(Editor->CurrentDeck->CardCount, before) << one.Card;
        Editor->ClickBack();
        // Clears the edited state, so that nothing from this case is carried into the next Open.
        Campaign->Decks.Get(1)->Work = nullptr;
        Frames(30, 0.05);
    }
}

TEST_F(PanelDeckManagerEditTest, CopiesAreAddedAndRemovedOnTheCard) {
    AddCard(101, "Bolt", HeroClass::Fighter, 2);
    Open("");
    Tap(Card("Bolt").Host());
    Tap(Editor->ButtonAdd->Host());
    Tap(Editor->ButtonAdd->Host());
    EXPECT_EQ(Text(Editor->ButtonPanelCounter), "2");
    EXPECT_EQ(Editor->CardCount->Text(), "2");
    Tap(Card("Bolt").Host());  // deselects it
    EXPECT_EQ(Text(Card("Bolt").NumberDeck), "x 2");
    EXPECT_LT(Card("Bolt").NumberDeck->Color().R, 1) << "he has no more";
    EXPECT_FALSE(Editor->ButtonPanel->Host().IsActiveInTree());
    // The card was deselected above, so this tap selects it again and brings the buttons back.
    // Removing one of the two copies leaves one.
    Tap(Card("Bolt").Host());
    Tap(Editor->ButtonRemove->Host());
    EXPECT_EQ(Editor->CurrentDeck->GetCardNumber(101), 1);
}

// The buttons lie in an item of the list, which may get another card or be destroyed.
TEST_F(PanelDeckManagerEditTest, TheButtonsCanBeUsedAgainAfterTheirItemIsGone) {
    // These are 59 cards, the IDs 101 to 159, enough for index 40 to scroll Card 102 out of view.
    for (int32_t id = 101; id < 160; ++id) AddCard(id, "Card " + std::to_string(id), HeroClass::Fighter, 2);
    Open("");
    Tap(Card("Card 102").Host());
    ASSERT_TRUE(Editor->ButtonPanel->Host().IsActiveInTree());
    Editor->CardList2->GoToIndex(40);
    Frames(12, 0.05);
    EXPECT_FALSE(Editor->ButtonPanel->Host().IsActiveInTree());
    // Drops the items altogether, a harder case than scrolling. Sorting then fills the list again,
    // and since the cards are alike in power, Card 102 is still near the front.
    Editor->CardList2->ClearAndReset();
    Frames(2);
    Editor->ClickSort();
    Frames(20);
    Tap(Card("Card 102").Host());
    EXPECT_TRUE(Editor->ButtonPanel->Host().IsActiveInTree());
}

TEST_F(PanelDeckManagerEditTest, NewCardsComeFirstInEveryOrder) {
    AddCard(101, "Arrow", HeroClass::Fighter, 1, 1)->Power = 3;
    AddCard(102, "Bolt", HeroClass::Fighter, 1, 2)->Power = 3;
    AddCard(103, "Cleave", HeroClass::All, 1, 2)->Power = 1;
    AddCard(104, "Dart", HeroClass::Archer, 1);
    const auto news = AddCard(105, "Zeal", HeroClass::Fighter, 1);
    news->Power = 9;
    news->New = true;
    news->LastNew = engine::Clock::UtcNow();
    Open("102=1");
    // In order of name. Dart is missing because it belongs to the archer, while Cleave, a card for
    // all classes, is listed with the fighter's.
    EXPECT_EQ(Names(*Editor->CardList2), "Zeal, Arrow, Bolt, Cleave");
    EXPECT_TRUE(Slot(0).StarCards->IsActive());
    Editor->ClickSort();
    Frames(9);
    // In order of rising power: Cleave has 1, and Arrow and Bolt tie at 3 and follow by name. Zeal
    // has 9 and would be last if it were not new.
    EXPECT_EQ(Names(*Editor->CardList2), "Zeal, Cleave, Arrow, Bolt");
    Editor->ClickSort();
    Frames(9);
    // The highest rarity comes first: Bolt and Cleave have 2, Arrow has 1. Zeal has 0 and leads
    // just because it is new.
    EXPECT_EQ(Names(*Editor->CardList2), "Zeal, Bolt, Cleave, Arrow");
    EXPECT_EQ(Editor->LabelSort->Text(), "Rarity");
    Editor->ClickFilterOwn();
    Frames(9);
    EXPECT_EQ(Names(*Editor->CardList2), "Zeal, Bolt") << "those of the deck, and the new one";
    Editor->ClickFilterOwn();
    for (int i = 0; i < 3; ++i) Editor->ClickFilter();  // mage, rogue, all classes
    Frames(9);
    // Being new does not get a card past the class filter: Zeal is a fighter's card and is gone
    // here.
    EXPECT_EQ(Names(*Editor->CardList2), "Cleave");
    Editor->ClickSort();
}

TEST_F(PanelDeckManagerEditTest, AnEmptyListSaysWhy) {
    AddCard(101, "Arrow", HeroClass::Fighter, 1);
    Open("");
    EXPECT_EQ(Text(Editor->NoCards), "");
    // The deck is empty and Arrow is not new, so the filter for the deck's own cards leaves
    // nothing.
    Editor->ClickFilterOwn();
    EXPECT_EQ(Text(Editor->NoCards), "No cards match your filter.");
    ModalCardFilterBox::Instance->CurrentFilters = {CardFilterType::Poison};
    // This second click turns the filter for own cards off again and refreshes the list, so the
    // chosen tag alone is what empties it now.
    Editor->ClickFilterOwn();
    EXPECT_EQ(Text(Editor->NoCards), "No cards have the tags that you chose.");
}

TEST_F(PanelDeckManagerEditTest, AfterABattleOneNewCardLeadsToTheNextAlsoOfAnotherHero) {
    AddNews(101, "Bolt", HeroClass::Fighter, 2);
    AddNews(102, "Cleave", HeroClass::Fighter, 1);
    AddCard(103, "Drum", HeroClass::Fighter, 1);
    AddNews(201, "Flame", HeroClass::Mage, 1);
    Open("");
    Editor->ContinueFromGame = std::make_shared<ServerGame>();
    // Checks which card is selected before it adds a copy, so each call tests where the previous
    // one has led.
    const auto takes = [this](const char* card) {
        const auto* shown = dynamic_cast<GUICard*>(Editor->CardList2->Selector()->GetFirstSelectedItem());
        EXPECT_EQ(shown ? shown->Card->Name : "", card);
        Tap(Editor->ButtonAdd->Host());
    };
    Tap(Card("Bolt").Host());
    for (const char* card : {"Bolt", "Bolt"}) takes(card);
    Tap(Card("Cleave").Host());  // the editor has just selected Cleave, so this tap does not deselect it
    // Cleave has one copy, so adding it leads on to Flame, the mage's card; Drum is passed over
    // because it is not new. Flame stays selected after its one copy is added, and the second tap
    // adds nothing. The deck ends with 2 + 1 + 1 = 4 cards.
    for (const char* card : {"Cleave", "Flame", "Flame"}) takes(card);
    EXPECT_EQ(Editor->CardCount->Text(), "4");

    Editor->ClickBack();
    Frames(30, 0.05);
    AddNews(202, "Glow", HeroClass::Mage, 1);
    Editor->SetDeckID(1);
    Editor->Show(std::make_shared<ServerGame>(), {});
    Frames(30, 0.05);
    EXPECT_EQ(Names(*Editor->CardList2), "Glow, Flame") << "after a battle the hero with new cards is first";
}

TEST_F(PanelDeckManagerEditTest, AfterABattleAHeroWhoHasToRestCanBeReplaced) {
    Open("");
    ServerHero& tired = *Campaign->Heroes.Get(1);
    tired.Injuries = 3;
    tired.InjuryTimer->StartTimer(3600, 3600);
    // The same injured hero is shown under both values of the rule, so the button can depend on
    // nothing but the rule.
    for (const bool restsHere : {false, true}) {
        Rules->WoundedStayAtHome = restsHere;
        Editor->ClickBack();
        Frames(30, 0.05);
        Editor->SetDeckID(1);
        Editor->Show(std::make_shared<ServerGame>(), std::vector{1, 2});
        Frames(30, 0.05);
        EXPECT_EQ(Slot(0).ButtonSwitch->Host().IsActiveInTree(), restsHere);
    }
    Tap(Slot(0).ButtonSwitch->Host());
    // The entries stand in the order of the IDs, so place 3 is Wick with ID 4.
    Tap(Editor->HeroList->ListItems.at(3)->Host());
    EXPECT_EQ(Editor->CurrentDeck->HeroIDs[0], 4);
    // Wick was not among the heroes who fought, 1 and 2, but he takes over a slot that was
    // visible, and it must stay so.
    EXPECT_TRUE(Editor->CurrentDeck->IsSlotVisible(0));
    EXPECT_FALSE(Editor->CurrentDeck->IsSlotVisible(2)) << "he has not fought";
}

TEST_F(PanelDeckManagerEditTest, AfterABattleTheMapOpensIfAHeroHasToRest) {
    // Counts the calls and opens nothing, so the test can tell that the map was asked for exactly
    // once.
    struct Exits : BattleExits {
        int Maps = 0;
        void ShowMap(bool) override { ++Maps; }
    } exits;
    BattleExits::Use(&exits);
    Rules->WoundedStayAtHome = true;
    Open("");
    Editor->ClickBack();
    Frames(30, 0.05);
    Editor->SetDeckID(1);
    Editor->Show(std::make_shared<ServerGame>(), {});
    Frames(30, 0.05);
    EXPECT_FALSE(Slot(0).ButtonSwitch->Host().IsActiveInTree());
    ServerHero& tired = *Campaign->Heroes.Get(1);  // injured meanwhile, on another device
    tired.Injuries = 3;
    tired.InjuryTimer->StartTimer(3600, 3600);
    // Nobody had to rest when the editor opened, hence no button above. The click has to look at
    // the heroes again, offer the replacement and ask before it leaves for the map.
    Editor->ClickContinueToNewGame();
    ASSERT_TRUE(MessageBox::Instance->IsVisible());
    EXPECT_TRUE(Slot(0).ButtonSwitch->Host().IsActiveInTree()) << "as the box says";
    MessageBox::Instance->ClickOK();
    EXPECT_EQ(exits.Maps, 1);
    BattleExits::Forget(exits);
}

TEST_F(PanelDeckManagerEditTest, AHeroCannotTakeTwoSlots) {
    AddCard(201, "Knife", HeroClass::Rogue, 1, 0, ServerCard::CardType::EquipmentWeapon);
    AddCard(101, "Bolt", HeroClass::Mage, 1);
    Open("");
    // Gives Tansy, in the last slot, a rogue's weapon, to see whether it passes to the hero who
    // replaces her.
    Editor->CurrentDeck->SetHeroEquipmentID(2, 0, 201);
    Tap(Slot(2).ButtonSwitch->Host());
    const auto entry = [this](size_t place) { return Editor->HeroList->ListItems.at(place); };
    EXPECT_FALSE(entry(0)->Enabled() || entry(1)->Enabled()) << "Aldwen and Ivo are in the deck";
    // Tansy may be chosen although she is in the deck, because it is her own slot that is being
    // filled.
    EXPECT_TRUE(entry(2)->Enabled() && entry(3)->Enabled());
    // A tap on a disabled entry changes nothing: hero 3 keeps the slot and the list stays open for
    // the next tap.
    Tap(entry(0)->Host());
    EXPECT_EQ(Editor->CurrentDeck->HeroIDs[2], 3);
    Tap(entry(3)->Host());
    EXPECT_EQ(Editor->CurrentDeck->HeroIDs[2], 4);
    EXPECT_EQ(Editor->CurrentDeck->GetHeroEquipmentID(2, 0), 201) << "he is a rogue too";
    // -1 means that no slot is waiting for a hero, so the editor is back at its cards.
    EXPECT_EQ(Editor->SelectHeroSlot, -1);
    EXPECT_TRUE(Editor->DeckBuildInterface->IsActiveInTree());

    Tap(Slot(0).ButtonSelectHeroModel->Host());
    EXPECT_FALSE(Slot(0).ButtonSelectHeroModel->Interactable()) << "his cards are shown";
    Tap(Slot(1).ButtonSelectHeroModel->Host());
    EXPECT_EQ(Names(*Editor->CardList2), "Bolt");
}

TEST_F(PanelDeckManagerEditTest, TheDeckTellsHowManyCardsItLacks) {
    AddCard(101, "Bolt", HeroClass::Mage, 9);
    AddCard(102, "Knife", HeroClass::Rogue, 20);
    Open("101=8;102=15", "2|3|4");
    // The mage has 8 of 10 cards. The two rogues share a class and need 20 together, but have 15.
    // That makes 2 + 5 = 7 missing.
    EXPECT_EQ(BasicCards(), "+7\n<size=-15>basic\ncards") << "two mage's and five rogue's cards";
    EXPECT_EQ(Editor->CardCount->Text(), "23");
    // Enough of each class, but too few in total: shown only after the tutorial on deck sizes.
    Editor->CurrentDeck->SetHeroID(2, 0);
    // One mage and one rogue are left, and 8 and 15 cards satisfy the new minimum of 8 each. The
    // total of 23 is still 7 short of 30, which is what the tip reports at the end.
    Rules->Deck_MinCardsPerHero = 8;
    Editor->ClickAddCard();
    // ClickAddCard makes the editor work out the tip again after the deck and the rules were
    // changed directly.
    EXPECT_EQ(BasicCards(), "");
    GameUserData& user = engine::Object::Create("User").Add<GameUserData>();
    Connect();
    user.SetTutorialSeen(HelpTrigger::DeckSize);
    Editor->ClickAddCard();
    EXPECT_EQ(BasicCards().substr(0, 2), "+7");
}

TEST_F(PanelDeckManagerEditTest, OnlyAChangedDeckIsSaved) {
    AddCard(101, "Bolt", HeroClass::Fighter, 2);
    Connect();
    Open("");
    Editor->ClickBack();
    Frames(30, 0.05);
    // The deck was opened and closed without a change, so no request may go out even though there
    // is a connection.
    EXPECT_FALSE(Sent("a", "deck"));
    Open("");
    Tap(Card("Bolt").Host());
    Tap(Editor->ButtonAdd->Host());
    Editor->ClickBack();
    Frames(3);
    ASSERT_TRUE(Sent("a", "deck"));
    // The request lists cards in the form that Open takes, as ID=copies.
    EXPECT_EQ(Sent("a", "deck")->QueryValues().Get("cards"), "101=1");
}

TEST_F(PanelDeckManagerEditTest, AfterABattleHeroesCannotBeReplacedAndBackKeepsTheEditorOpen) {
    AddCard(101, "Bolt", HeroClass::Fighter, 2);
    Campaign->UpdateDeckFull(engine::Json::Parse(R"({"ID":1,"v":1,"hs":"1|2|3"})"));
    const auto battle = std::make_shared<ServerGame>();
    battle->GameID = 41;
    Editor->SetDeckID(1);
    // Heroes 1 and 3 fought, so the slots 0 and 2 are shown and slot 1, with hero 2, is hidden.
    Editor->Show(battle, std::vector<int32_t>{1, 3});
    Frames(30, 0.05);
    EXPECT_TRUE(Slot(0).Host().IsActive() && !Slot(1).Host().IsActive() && Slot(2).Host().IsActive());
    EXPECT_FALSE(Slot(0).ButtonSwitch->Host().IsActive());
    // Asks for the hero list directly, past the hidden button. The editor must refuse this too, so
    // no slot is waiting for a hero.
    Editor->ShowMainSelection_Heroes(0);
    EXPECT_EQ(Editor->SelectHeroSlot, -1);
    Editor->ClickBackKey();
    EXPECT_TRUE(Editor->IsActive());
    EXPECT_TRUE(Editor->PanelContinueToGame->IsActiveInTree());
}

}  // namespace
