/*
 * Uses the deck editor as a player would after a tutorial's battle, and checks at each step which
 * pointers he sees and whether he may go on. OpenAfter loads a deck and opens the editor with a
 * battle that has the tag; taps then change the deck, and Hints turns the visible pointers into
 * one string to compare. The first tests cover the lesson about cards, those of TutorialGearTest
 * the one about equipment. The last test opens no editor and asks both tutorials directly for
 * their task.
 */
#include "engine/ui/ScrollView.h"
#include "gui/follow/GUIFollowTarget.h"
#include "screens/collection/EditorTest.h"
#include "screens/flow/tutorials/TutorialFirstDeckManager.h"
#include "screens/flow/tutorials/TutorialSecondDeckManager.h"
#include "state/battles/ServerGame.h"

namespace {

// The editor after a battle with a tutorial's tag.
class TutorialDeckTest : public EditorTest {
  protected:
    // Both managers belong to the panel for editing a deck and lead to the same button at their
    // end.
    std::string WithinEditor() const override {
        return R"(<use template="screens/flow/tutorials/EditorTutorials" name="Tutorials">
            <at path="FirstDeckManager"><TutorialFirstDeckManager UseOnScreen="PanelDeckManagerEdit" HintTargetContinue="ButtonContinue"/></at>
            <at path="SecondDeckManager"><TutorialSecondDeckManager UseOnScreen="PanelDeckManagerEdit" HintTargetContinue="ButtonContinue"/></at>
        </use>)";
    }
    // Both strings go into the JSON as they are. In cards, "1=4;2=2" stands for four of card 1 and
    // two of card 2.
    void OpenAfter(const std::string& tag, const std::string& heroes, const std::string& cards) const {
        Campaign->UpdateDeckFull(
            engine::Json::Parse(R"({"ID":1,"v":1,"hs":")" + heroes + R"(","cards":")" + cards + R"("})"));
        const auto battle = std::make_shared<ServerGame>();
        battle->Tags.insert(tag);
        Editor->SetDeckID(1);
        Editor->Show(battle, {});
        Frames(30, 0.05);
    }
    // "SelectCard Bolt, Continue": the pointers that the player sees, each with the card or the filter's
    // button that it points to, and "Continue" if he can go on to the next battle.
    std::string Hints() const {
        // A few frames let the pointers follow the last tap before they are read.
        Frames(3, 0.05);
        std::string shown;
        for (const auto* hint : Editor->Host().GetAllBelow<GUIFollowTarget>()) {
            const auto* card = hint->TargetRect->GetAbove<GUICard>();
            // Drops the leading "Hint", so that "HintSelectCard" becomes "SelectCard".
            const std::string name = hint->Host().Name().substr(4);
            shown += name +
                     (card                     ? " " + card->Card->Name
                      : name == "ChangeFilter" ? " " + hint->TargetRect->Name()
                                               : "") +
                     ", ";
        }
        // The search takes in inactive parts too, so the button is found even while it is hidden.
        // It counts only if it is both visible and ready for a tap.
        const auto* button = Editor->PanelContinueToGame->GetBelow<GUIButton>(engine::Parts::All);
        return shown + (button->Host().IsActiveInTree() && button->Interactable() ? "Continue" : "");
    }
    // What the summary after a tutorial's battle asks the player to do in the deck editor before the next
    // battle.
    template <class Tutorial>
    Lessons::Task Task() const {
        // The tutorial is asked directly, whether or not it is active on the screen.
        return Editor->Host().GetBelow<Tutorial>(engine::Parts::All)->FindTask(*Campaign->Decks.Get(1));
    }
    std::string Words(const std::string& hint) const {
        return Editor->Host().Find("Tutorials/Hints/" + hint)->GetBelow<engine::Label>()->Text();
    }
};

// ---- the first visit --------------------------------------------------------------------------------------

TEST_F(TutorialDeckTest, HintsAskForCardsUntilTheDeckHasSix) {
    AddCard(1, "Arrow", HeroClass::Fighter, 4);
    AddCard(2, "Bolt", HeroClass::Fighter, 2);
    // All four Arrows are in the deck, so only the two Bolts can bring it to six.
    OpenAfter("tut1D", "1|0|0", "1=4");
    EXPECT_EQ(Hints(), "SelectCard Bolt, ");
    // The slot's buttons are put away during the lesson and are back once the editor has closed,
    // as the end of this test checks.
    EXPECT_FALSE(Slot(0).ButtonPanel->IsActive());
    Tap(Card("Arrow").Host());
    EXPECT_EQ(Hints(), "SelectCard Bolt, ") << "there are no more of them";
    Tap(Card("Bolt").Host());
    EXPECT_EQ(Hints(), "ClickAddArrow Bolt, CardNumberTotal Bolt, ");
    // A second tap on the same card takes the selection back.
    Tap(Card("Bolt").Host());
    EXPECT_EQ(Hints(), "SelectCard Bolt, ") << "the button has gone with the selection";
    Tap(Card("Bolt").Host());
    Tap(Editor->ButtonAdd->Host());
    // With one Bolt added the deck has five cards. The number in the deck gets a sign only now, as
    // there was no Bolt in it before.
    EXPECT_EQ(Hints(), "ClickAddArrow Bolt, CardNumberInDeck Bolt, CardNumberTotal Bolt, ");
    Tap(Editor->ButtonAdd->Host());
    EXPECT_EQ(Hints(), "ClickContinue, Continue");
    // Back to five cards: the way to the next battle closes again.
    Tap(Editor->ButtonRemove->Host());
    EXPECT_EQ(Hints(), "ClickAddArrow Bolt, CardNumberInDeck Bolt, CardNumberTotal Bolt, ");

    Editor->Hide();
    Frames(30, 0.05);
    EXPECT_TRUE(Slot(0).ButtonPanel->IsActive());
    Open("1=4");
    EXPECT_EQ(Hints(), "") << "not from the list of decks";
}

TEST_F(TutorialDeckTest, HintsForFurtherCardsStayWhenTheDeckIsReady) {
    AddCard(1, "Arrow", HeroClass::Fighter, 4);
    AddCard(2, "Bolt", HeroClass::Fighter, 3);
    AddCard(3, "Club", HeroClass::Fighter, 1);
    // Four and two make six, so he may go on at once. One Bolt and the Club are still left, and
    // the lesson offers them one after the other without holding him back.
    OpenAfter("tut1D", "1|0|0", "1=4;2=2");
    EXPECT_EQ(Hints(), "SelectCard Bolt, Continue");
    Tap(Card("Bolt").Host());
    EXPECT_EQ(Hints(), "ClickAddArrow Bolt, CardNumberInDeck Bolt, CardNumberTotal Bolt, Continue");
    Tap(Editor->ButtonAdd->Host());
    EXPECT_EQ(Hints(), "SelectCard Club, Continue");
    Tap(Card("Club").Host());
    Tap(Editor->ButtonAdd->Host());
    EXPECT_EQ(Hints(), "ClickContinue, Continue");
}

TEST_F(TutorialDeckTest, HintsLeadToTheFilterThatHidesACardToAdd) {
    AddCard(1, "Arrow", HeroClass::Fighter, 1);
    AddCard(2, "Flame", HeroClass::Mage, 4);
    // The only Arrow is in the deck and the Flame is for a Mage, so there is nothing to add. He
    // may go on with a single card, as the lesson must not ask for what he cannot do.
    OpenAfter("tut1D", "1|0|0", "1=1");
    EXPECT_EQ(Hints(), "ClickContinue, Continue");
    Editor->Hide();
    Frames(30, 0.05);

    OpenAfter("tut1D", "1|0|0", "");
    EXPECT_EQ(Hints(), "SelectCard Arrow, ");
    Editor->ClickFilterOwn();
    EXPECT_EQ(Hints(), "ChangeFilter ButtonOwned, ") << "it is there, out of his sight";
    Editor->ClickFilterOwn();
    EXPECT_EQ(Hints(), "SelectCard Arrow, ");
    Editor->ClickFilter();
    EXPECT_EQ(Hints(), "ChangeFilter ButtonClass, ");
    Editor->ToggleMainSelection();
    EXPECT_EQ(Hints(), "ChangeFilter Cards, ") << "the gear has taken the place of the cards";
    EXPECT_EQ(Words("HintChangeFilter"), "Back to your cards");
    // The way back to the cards leaves the class filter as it was, so the pointer returns to that
    // button.
    Tap(*Editor->SignCards->Parent());
    EXPECT_EQ(Hints(), "ChangeFilter ButtonClass, ");
}

TEST_F(TutorialDeckTest, ThePointerStaysOnACardThatThePlayerSees) {
    // The names run from Card B for 1 to Card U for 20. Card I, number 8, exists once and is in
    // the deck, so it can never be the one to add. After the scroll the pointer therefore names
    // Card J.
    for (int32_t id = 1; id <= 20; ++id)
        AddCard(id, "Card " + std::string(1, static_cast<char>('A' + id)), HeroClass::Fighter,
                id == 8 ? 1 : 4);
    OpenAfter("tut1D", "1|0|0", "8=1");
    EXPECT_EQ(Hints(), "SelectCard Card B, ");
    Editor->CardList2->ScrollRect()->SetHorizontal(0.5F);
    EXPECT_EQ(Hints(), "SelectCard Card J, ");
}

// ---- the second visit -------------------------------------------------------------------------------------

class TutorialGearTest : public TutorialDeckTest {
  protected:
    using Type = ServerCard::CardType;
    SubPanelEquipment& Gear() const { return *Editor->EquipmentInterface; }
};

TEST_F(TutorialGearTest, HintsLeadThroughAllGearThatCanBeEquipped) {
    AddCard(201, "Sword", HeroClass::Fighter, 1, 0, Type::EquipmentWeapon);
    AddCard(204, "Hood", HeroClass::Mage, 1, 0, Type::EquipmentOther);
    // Two heroes and two pieces of gear: the Sword is a weapon for a Fighter, the Hood another
    // kind of item for a Mage.
    OpenAfter("tut2D", "1|2|0", "");
    EXPECT_EQ(Hints(), "SelectEquipment, ");
    EXPECT_EQ(Words("HintSelectEquipment"), "Switch to\ngear selection");
    Tap(Slot(0).ButtonGear->Host());
    EXPECT_EQ(Hints(), "SelectSlot Weapon, ");
    EXPECT_EQ(Words("HintSelectSlot"), "Select slot:\nWeapon");
    Tap(Gear().GetHeroSlot(0, 0)->Host());
    EXPECT_EQ(Hints(), "SelectCard Sword, ");
    Tap(Shown(*Gear().CardList, "Sword")->Host());
    // Hints gives the name of the card in the slot, Armor, while the words for the player call it
    // Item.
    EXPECT_EQ(Hints(), "SelectSlot Armor, ");
    EXPECT_EQ(Words("HintSelectSlot"), "Select slot:\nItem");

    // Here the player goes astray: he opens the slot that the Sword already fills. The pointer
    // leads him out of it again instead of on to a card.
    Tap(Gear().GetHeroSlot(0, 0)->Host());
    EXPECT_EQ(Hints(), "SelectEquipment, ") << "he has one";
    EXPECT_EQ(Words("HintSelectEquipment"), "Go back to\ngear selection");
    Tap(Slot(1).ButtonGear->Host());
    // The hero comes first and the slot second, so this is the second hero's slot for things other
    // than weapons.
    Tap(Gear().GetHeroSlot(1, 1)->Host());
    Tap(Shown(*Gear().CardList, "Hood")->Host());
    EXPECT_EQ(Hints(), "ClickContinue, Continue");
}

TEST_F(TutorialGearTest, LeadsBackToNewCards) {
    AddCard(201, "Sword", HeroClass::Fighter, 1, 0, Type::EquipmentWeapon);
    AddNews(1, "Bolt", HeroClass::Fighter, 1);
    OpenAfter("tut2D", "1|0|0", "");
    Tap(Slot(0).ButtonGear->Host());
    Tap(Gear().GetHeroSlot(0, 0)->Host());
    Tap(Shown(*Gear().CardList, "Sword")->Host());
    EXPECT_EQ(Hints(), "ClickContinue, Continue");
    // The new card is not pointed out at once. After another second and a half the pointer goes to
    // it, while he may continue all the time.
    Frames(30, 0.05);
    EXPECT_EQ(Hints(), "SelectCard Bolt, Continue");
    // To look at the new card is enough; the lesson does not ask him to add it.
    Tap(Card("Bolt").Host());
    EXPECT_EQ(Hints(), "ClickContinue, Continue");
}

TEST_F(TutorialGearTest, GearThatAnotherHeroWearsGetsNoHint) {
    OpenAfter("tut2D", "3|4|0", "");
    EXPECT_EQ(Hints(), "ClickContinue, Continue") << "there is no equipment at all";
    Editor->Hide();
    Frames(30, 0.05);

    AddCard(203, "Knife", HeroClass::Rogue, 1, 0, Type::EquipmentWeapon);
    Campaign->CardWeaponCountByClass = {{HeroClass::Rogue, 1}};
    OpenAfter("tut2D", "3|4|0", "");
    EXPECT_EQ(Hints(), "SelectEquipment, ");
    // The deck is changed directly and not by a tap, so the editor has to be told to look at it
    // again. The only Knife is worn now, and nothing is left to equip.
    Editor->CurrentDeck->SetHeroEquipmentID(1, 0, 203);
    Editor->RefreshStarsAndTutorials();
    EXPECT_EQ(Hints(), "ClickContinue, Continue");
}

TEST_F(TutorialGearTest, LessonsAskOnlyForCardsAndGearThatAreMissing) {
    using enum Lessons::Task;
    AddNews(1, "Arrow", HeroClass::Fighter, 4);
    AddNews(2, "Bolt", HeroClass::Fighter, 4);
    AddCard(3, "Flame", HeroClass::Mage, 4);
    AddCard(201, "Sword", HeroClass::Fighter, 1, 0, Type::EquipmentWeapon);
    // Deck is a piece of JSON without braces, which is pasted in behind the heroes.
    struct Case {
        const char* Deck;
        Lessons::Task First, Second;
    };
    // The names Cards, Gear and None are tasks here: the using enum hides the fixture's method
    // Gear within this test. The rows combine both lessons: four or five cards are too few and six
    // are enough, and the Sword, 201, is either worn or missing.
    for (const Case& one : {Case{R"("cards":"1=4")", Cards, Gear},
                            {R"("cards":"1=4;2=1","heq":[[201,0,0]])", Cards, None},
                            {R"("cards":"1=4;2=2","heq":[[0,0,0]])", None, Gear},
                            {R"("cards":"1=4;2=2","heq":[[201,0,0]])", None, None}}) {
        Campaign->UpdateDeckFull(
            engine::Json::Parse(std::string(R"({"ID":1,"v":1,"hs":"1|0|0",)") + one.Deck + "}"));
        EXPECT_EQ(Task<TutorialFirstDeckManager>(), one.First) << one.Deck;
        EXPECT_EQ(Task<TutorialSecondDeckManager>(), one.Second) << one.Deck;
    }
}

}  // namespace
