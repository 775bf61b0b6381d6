/*
 * Tests the deck selector inside a scene with real screens, message boxes and input. SetUp fills
 * the campaign with heroes and decks before it builds the scene, and then goes to the first page.
 * The tests either feed touches through Tap and Drag or call the selector directly, and let frames
 * pass, because picks and page turns take effect with a delay. Results are read from Picked, from
 * the title of the message box, and from GetDisplayVersion, which includes changes that are not
 * saved yet.
 */
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/core/Screen.h"
#include "engine/input/Input.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBox.h"
#include "gui/buttons/GUIButton.h"
#include "gui/counters/InfoBarCampaign.h"
#include "gui/screens/GUIScreen.h"
#include "screens/shared/DeckSelectDragPage.h"
#include "screens/shared/DeckSelectItem.h"
#include "screens/shared/DeckSelector.h"
#include "screens/shared/InjuryPanelDeck.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerHero.h"
#include "state/war/ServerWar.h"
#include "support/Hub.h"
#include "support/LookFirst.h"

#include <string>

namespace {

using Kind = engine::InputEvent::Kind;

// A selector whose decks can also be copied and cleared. The player has two valid decks, 1 and 2, and seven
// empty ones. Taps pass through the engine's input.
class DeckSelectorTest : public HubTest {
  protected:
    void SetUp() override {
        engine::StartEngine();
        engine::Screen::Set({1920, 1080}, 160);
        HubTest::SetUp();
        Hub->ServerWar = War = &Hub->Host().Add<ServerWar>();
        // The number of pages owned picks the price: with one page, the next costs 200, so 199
        // gems are too few.
        Rules->DeckPagesCost = {100, 200, 300, 400};
        Campaign->DecksAvailable = 9;
        Campaign->Gold2 = 250;
        int32_t id = 0;
        // Makes hero 1, a fighter of level 2, hero 2, a mage of level 4, and hero 3, a rogue of
        // level 6. The demands tested below rest on these numbers.
        for (const HeroClass hero : {HeroClass::Fighter, HeroClass::Mage, HeroClass::Rogue}) {
            const auto record = std::make_shared<ServerHero>();
            record->HeroID = ++id;
            record->Class = hero;
            record->Level = 2 * id;
            Campaign->Heroes.Set(id, record);
        }
        // Five pages of nine decks. Two of them are then filled: deck 1 with all three heroes,
        // deck 2 with heroes 2 and 3 and an empty slot.
        for (id = 1; id <= 45; ++id) Campaign->Decks.Set(id, std::make_shared<ServerDeck>(id));
        SetDeck(R"({"ID":1,"n":"Wolves","v":1,"hs":"1|2|3"})");
        SetDeck(R"({"ID":2,"n":"","v":1,"hs":"2|3|0"})");

        const std::string scene = R"(<scene><use template="config/All"/><widget name="Canvas"><Canvas/>
            <use template="gui/screens/GUIRoot"><at path="Screens"><use template="screens/shared/DeckSelectorManaged"/>
                <use template="Screen" name="Menu"><GUIScreen ScreenContent="Content" ShowResources="true"/></use></at>
                <at path="UnderBoxes"><use template="gui/counters/InfoBarCampaign"/></at></use>
            </widget></scene>)";
        engine::Prototype::Enter(engine::Build(engine::ParseNode(scene, "test.xml")), nullptr, true);
        Selector = engine::Object::FindActive("DeckSelector")->Get<DeckSelector>();
        Selector->Init([this](DeckSelectItem& item) { Picked += std::to_string(item.DeckID) + " "; });
        Selector->UpdateDecks();
        Selector->ClickDeckPage(-9);  // the first page: all selectors share the page, also with earlier tests
        Frames(30, 0.1);
    }
    void TearDown() override {
        HubTest::TearDown();
        engine::ResetEngine();
    }

    std::shared_ptr<ServerDeck> SetDeck(const std::string& record) {
        return Campaign->UpdateDeckFull(engine::Json::Parse(record));
    }
    // Places count from 1. Place 0 wraps to a huge index, and at() throws instead of reading
    // outside the list.
    DeckSelectItem& Entry(int place) const { return *Selector->Decks.at(static_cast<size_t>(place) - 1); }
    static glm::vec2 At(const engine::Object& widget) {
        return glm::vec2(widget.Transform().ToWorld({widget.Rect()->Local().Center(), 0}));
    }
    glm::vec2 Place(int place) const { return At(Entry(place).Host()); }
    static void Touch(Kind what, glm::vec2 at, double seconds = 0.05) {
        engine::Input::Feed({.What = what, .Position = at});
        Frames(1, seconds);
    }
    // The press takes one frame and is then held for framesHeld more. The default makes 0.1
    // seconds, a tap; 16 makes 0.85 seconds, a long press. The frames at the end give a delayed
    // pick time to arrive.
    static void Tap(glm::vec2 at, int framesHeld = 1) {
        LookFirst(at);
        Touch(Kind::Press, at);
        Frames(framesHeld, 0.05);
        Touch(Kind::Release, at);
        Frames(12, 0.05);
    }
    void Drag(int from, int to) const {
        Touch(Kind::Press, Place(from));
        // Moving aside first makes this a drag even when both places are the same. Otherwise
        // Drag(1, 1) would be a tap and pick the deck.
        Touch(Kind::Move, Place(from) + glm::vec2(90, 0));
        Touch(Kind::Move, Place(to));
        Touch(Kind::Release, Place(to));
        Frames(12, 0.05);
    }
    static bool Asks(const std::string& title) {
        return MessageBox::Instance->Host().IsActiveInTree() && MessageBox::Instance->Title->Text() == title;
    }
    static void Agree() {
        MessageBox::Instance->ClickOK();
        Frames(12, 0.05);
    }
    std::string ActivePlaces() const {
        std::string active;
        for (const auto& entry : Selector->Decks)
            if (entry->Active) active += std::to_string(entry->DeckID);
        return active;
    }

    ServerWar* War = nullptr;
    DeckSelector* Selector = nullptr;
    std::string Picked{};
};

TEST_F(DeckSelectorTest, OnlyDecksThatMeetTheDemandsCanBePicked) {
    Selector->OnlyValidActive = true;
    struct Case {
        int32_t Hero, Level, Size;
        std::vector<HeroClass> All, None;
        const char* Active;
    };
    // A demand of -1 asks for nothing, and so does a size of 0. Level 6 is met by both decks, as
    // one hero of that level is enough, while level 7 is met by none. Size 1 rules out decks of
    // three and two heroes. Only deck 1 has the fighter, so the class demands split the two.
    for (const Case& one :
         {Case{-1, -1, -1, {}, {}, "12"}, Case{1, -1, -1, {}, {}, "1"}, Case{-1, 7, -1, {}, {}, ""},
          Case{-1, 6, 0, {}, {}, "12"}, Case{-1, -1, 1, {}, {}, ""},
          Case{0, -1, -1, {HeroClass::Fighter}, {}, "1"}, Case{0, -1, -1, {}, {HeroClass::Fighter}, "2"}}) {
        Selector->RequireHeroID = one.Hero;
        Selector->RequireLevel = one.Level;
        Selector->RequireDeckSize = one.Size;
        Selector->RequireClass = one.All;
        Selector->RequireNoClass = one.None;
        Selector->UpdateDecks();
        EXPECT_EQ(ActivePlaces(), one.Active);
    }
}

TEST_F(DeckSelectorTest, APageForSaleIsTheLastOne) {
    struct Case {
        bool Premium;
        int32_t Owned;
        bool Buys;
        int Last;
        bool ForSale;
    };
    for (const Case& one : {Case{false, 3, true, 0, false}, Case{true, 1, false, 1, false},
                            Case{true, 1, true, 2, true}, Case{true, 4, true, 4, false}}) {
        Campaign->IsPremium = one.Premium;
        Campaign->DeckPages = one.Owned;
        Campaign->DecksAvailable = 9 * (one.Owned + 1);
        Selector->AllowBuyPage = one.Buys;
        // Nine steps lead past the end and stop at the last page, counted from 0. With one page
        // owned and buying allowed that is page 2, which starts with deck 19 and is locked. With
        // four owned nothing is left to buy, and page 4 starts with deck 37.
        Selector->ClickDeckPage(9);
        EXPECT_EQ(Entry(1).DeckID, 9 * one.Last + 1);
        EXPECT_EQ(Entry(1).Locked, one.ForSale);
        EXPECT_EQ(Selector->PanelBuyExtraPage->IsActive(), one.ForSale);
        EXPECT_FALSE(Selector->ButtonPageRight->IsActive());
        if (one.Last == 0) continue;
        Selector->ClickDeckPage(-1);
        EXPECT_EQ(Selector->AreaDragRight->CanBeDragged, !one.ForSale) << "nothing is dragged onto it";
    }
}

TEST_F(DeckSelectorTest, APageIsBoughtOnceAndOnlyWithEnoughGems) {
    Campaign->IsPremium = true;
    Campaign->DeckPages = 1;
    Campaign->DecksAvailable = 18;
    Selector->ClickDeckPage(2);
    Campaign->Gold2 = 199;
    Selector->ClickBuyExtraPage();
    EXPECT_TRUE(Asks("Short on Gems!"));
    EXPECT_FALSE(Sent("deckAction", "buyPage"));

    Campaign->Gold2 = 200;
    Connect();
    // Counted after Connect, so that only the two clicks matter. The second comes before the
    // answer and must not buy another page.
    const auto before = Connector->Sent.size();
    Selector->ClickBuyExtraPage();
    Selector->ClickBuyExtraPage();
    Frames(3);
    ASSERT_TRUE(Sent("deckAction", "buyPage"));
    EXPECT_EQ(Connector->Sent.size(), before + 1);
    Campaign->DeckPages = 2;  // as the answer's campaign says
    Campaign->DecksAvailable = 27;
    AnswerWithoutNews();
    Frames(3);
    EXPECT_FALSE(Entry(1).Locked);
    EXPECT_FALSE(Selector->PanelBuyExtraPage->IsActive());
}

TEST_F(DeckSelectorTest, NewsOfDecksLeaveTheCurrencyBarOfOtherScreensAlone) {
    engine::Object::FindActive("Menu")->Get<GUIScreen>()->Show();
    Frames(12, 0.05);
    // The selector updates while another screen is open, and must not hide the bar that this
    // screen shows.
    Selector->UpdateDecks();
    Frames(12, 0.05);
    EXPECT_TRUE(InfoBarCampaign::Instance->Host().IsActiveInTree());
}

TEST_F(DeckSelectorTest, ATapPicksAndALongPressOffersToClear) {
    Tap(Place(1));
    EXPECT_EQ(Picked, "1 ");
    // A long press brings up the buttons to clear on the other entries too, not only on the one
    // held, and picks nothing.
    Tap(Place(2), 16);
    EXPECT_EQ(Picked, "1 ");
    EXPECT_TRUE(Entry(1).DeleteButton->Host().IsActiveInTree());
    EXPECT_TRUE(Entry(1).DeleteButton->Interactable());
    EXPECT_FALSE(Entry(3).DeleteButton->Interactable()) << "it is empty";

    Tap(At(Entry(1).DeleteButton->Host()));
    ASSERT_TRUE(Asks("Clear Party?"));
    Agree();
    EXPECT_TRUE(Campaign->Decks.Get(1)->GetDisplayVersion().IsEmpty());
    EXPECT_FALSE(Campaign->Decks.Get(1)->IsEmpty()) << "until it is saved";
    EXPECT_FALSE(Entry(1).DeleteButton->Host().IsActiveInTree());

    // Deck 1 now shows as empty and deck 2 defends, so a long press has nothing to offer and
    // explains itself instead.
    War->Defense.DefenseDeck = 2;
    Tap(Place(2), 16);
    EXPECT_TRUE(Asks("Defense party")) << "nothing is left to clear";
    EXPECT_FALSE(Entry(2).DeleteButton->Host().IsActiveInTree());
    EXPECT_EQ(Picked, "1 ");
}

TEST_F(DeckSelectorTest, ADeckTappedJustBeforeLeavingOrTurningThePageIsNotPicked) {
    Campaign->IsPremium = true;
    Campaign->DeckPages = 1;
    for (const bool leaves : {true, false}) {
        Entry(1).OnPressDown();
        // A click does not pick at once. Leaving or turning the page before the delay is over has
        // to cancel it, or the pick would arrive on the wrong screen or page.
        Entry(1).Click();
        if (leaves)
            Selector->Host().SetActive(false);
        else
            Selector->ClickDeckPage(1);
        Frames(12, 0.1);
        Selector->Host().SetActive(true);
    }
    EXPECT_EQ(Picked, "");
}

TEST_F(DeckSelectorTest, OfTwoHastyTapsTheLastOneChooses) {
    for (const int place : {1, 2}) {
        Entry(place).OnPressDown();
        Entry(place).Click();
        // Only 0.2 seconds lie between the taps, less than the delay of a pick, so the second
        // replaces the first.
        Frames(2, 0.1);
    }
    Frames(12, 0.1);
    EXPECT_EQ(Picked, "2 ");
}

TEST_F(DeckSelectorTest, ADeckIsCopiedByDraggingIt) {
    Drag(1, 1);
    EXPECT_EQ(Picked, "") << "dropped on itself";
    // Deck 5 is empty, so the copy is made without a question, and the name stays behind. Deck 2
    // has heroes, so nothing changes there until the player agrees.
    Drag(1, 5);
    const ServerDeck& copy = Campaign->Decks.Get(5)->GetDisplayVersion();
    EXPECT_TRUE(copy.HasHero(1) && copy.HasHero(3));
    EXPECT_EQ(copy.Name, "");

    Drag(1, 2);
    ASSERT_TRUE(Asks("Copy Party?"));
    EXPECT_FALSE(Campaign->Decks.Get(2)->GetDisplayVersion().HasHero(1));
    Agree();
    EXPECT_TRUE(Campaign->Decks.Get(2)->GetDisplayVersion().HasHero(1));
}

// What is changed while a deck is being saved would be lost with the answer.
TEST_F(DeckSelectorTest, ADeckThatIsBeingSavedStaysAsItIs) {
    const auto deck = Campaign->Decks.Get(2);
    // Starts a draft and marks it as being saved. Dragging onto the deck and clearing it must then
    // do nothing, not even open a box.
    deck->Saving = deck->StartDraftVersion();
    Selector->UpdateDecks();
    EXPECT_EQ(Entry(2).DeckLabel->Text(), "Saving...");
    EXPECT_FALSE(Entry(2).Active);
    Drag(1, 2);
    Selector->OnClickDelete(Entry(2));
    EXPECT_FALSE(MessageBox::Instance->Host().IsActiveInTree());
    EXPECT_FALSE(deck->Work->HasHero(1));

    // The record from the server ends the saving, and the entry shows it without a call to
    // UpdateDecks.
    SetDeck(R"({"ID":2,"n":"Lanterns","v":1,"hs":"2|3|0"})");
    EXPECT_EQ(Entry(2).DeckLabel->Text(), Util::Foreign("Lanterns")) << "he has not left the screen";
    EXPECT_TRUE(Entry(2).Active);
}

TEST_F(DeckSelectorTest, TheDefenceDeckCannotBeClearedOrMadeInvalid) {
    War->Defense.DefenseDeck = 2;
    Selector->OnClickDelete(Entry(2));
    EXPECT_TRUE(Asks("Defense party"));
    Agree();
    // Deck 4 is empty. Copying it would leave the defence without heroes, so it is refused.
    Drag(4, 2);
    EXPECT_TRUE(Asks("Copy Failed"));
    Agree();
    EXPECT_TRUE(Campaign->Decks.Get(2)->GetDisplayVersion().HasHero(3));
}

TEST_F(DeckSelectorTest, ADeckHeldAtTheEdgeTurnsThePages) {
    Campaign->IsPremium = true;
    Campaign->DeckPages = 2;
    Campaign->DecksAvailable = 27;
    Selector->UpdateDecks();
    Touch(Kind::Press, Place(1));
    Touch(Kind::Move, Place(3));
    Touch(Kind::Move, At(Selector->AreaDragRight->Host()));
    EXPECT_EQ(Entry(1).DeckID, 1);
    // Reaching the edge turns nothing yet. Held there for four seconds, the deck goes from page to
    // page, from 1 to 10 to 19, and stops before the page for sale.
    Frames(80, 0.05);
    EXPECT_EQ(Entry(1).DeckID, 19) << "the next one is for sale";
    // Place 1 shows deck 19 by now, but the drag still carries deck 1, and it lands in place 2 of
    // this page, which is deck 20.
    Touch(Kind::Move, Place(2));
    Touch(Kind::Release, Place(2));
    EXPECT_TRUE(Campaign->Decks.Get(20)->GetDisplayVersion().HasHero(1));
}

TEST_F(DeckSelectorTest, HeroesWhoHaveToRestAreMarkedWithScars) {
    const auto injure = [this](int32_t id, int32_t injuries, float seconds) {
        const auto hero = Campaign->GetServerHero(id);
        hero->Injuries = injuries;
        hero->InjuryTimer->StartTimer(seconds, seconds);
        Campaign->ServerHeroUpdated.Raise(*hero);
        Frames(1, 0.01);
    };
    const InjuryPanelDeck& panel = *Entry(1).InjuryPanelDeck;
    const auto scars = [&panel] {
        std::string places;
        for (const auto& scar : panel.Scars) places += scar->IsActiveInTree() ? "x" : "-";
        return places;
    };
    injure(1, 2, 500);
    // Two injuries leave no scar, three do. There is one letter for each place in the deck. The
    // counter shows the longer rest: 3725 seconds are 1 hour, 2 minutes and 5 seconds, and those 5
    // leave room for the frames that pass.
    EXPECT_EQ(scars(), "---");
    injure(1, 3, 65);
    injure(2, 3, 3725);
    EXPECT_EQ(scars(), "xx-");
    EXPECT_EQ(panel.Counter->Text().substr(0, 5), "01:02") << "of the last to be well";
    EXPECT_FALSE(Entry(1).DeckLabel->Host().IsActive());
    injure(1, 0, 0);
    EXPECT_EQ(scars(), "-x-");
    // No event is raised this time. The panel has to notice by itself, within a frame, that the
    // hero is well, and give the place back to the deck's name.
    Campaign->GetServerHero(2)->Injuries = 0;
    Frames(1, 0.01);
    EXPECT_EQ(scars(), "---");
    EXPECT_TRUE(Entry(1).DeckLabel->Host().IsActive());
}

}  // namespace
