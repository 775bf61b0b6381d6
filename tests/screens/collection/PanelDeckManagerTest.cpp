// The list of decks and what is opened from it, against the real server.
#include "cards/widget/CardMini.h"
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/core/Screen.h"
#include "engine/ui/Label.h"
#include "engine/ui/PointerEvents.h"
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBoxInput.h"
#include "gui/buttons/GUIButton.h"
#include "gui/screens/GUIRoot.h"
#include "net/connector/VaneConnectorHTTP.h"
#include "net/session/VaneNetwork.h"
#include "screens/collection/ModalDeckViewMini.h"
#include "screens/collection/PanelDeckManager.h"
#include "screens/collection/PanelDeckManagerEdit.h"
#include "screens/collection/PanelDeckManagerSelect.h"
#include "screens/shared/DeckSelectItem.h"
#include "screens/shared/DeckSelector.h"
#include "screens/shared/Offers.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/hub/GameManager.h"
#include "support/ExpectedLog.h"
#include "support/LocalServer.h"
#include "support/Riches.h"
#include "support/Until.h"

namespace {

// Each test has its own fixture, and so its own server, signed-in player and freshly built scene.
// It begins with the deck list shown and no transition running. Results are read from the labels
// on screen, from the client's campaign, and from the server's profile through Kept.
class PanelDeckManagerTest : public testing::Test {
  protected:
    void SetUp() override {
        engine::StartEngine();
        engine::Screen::Set({1920, 1080}, 160);
        VaneNetwork::UsedBehaviour = LoginBehaviourType::autoLogin;
        VaneConnector::OverrideAddress = Server.Url();
        const std::string scene = R"(<scene><use template="config/All"/>
            <object name="Network"><VaneNetwork Connector="."/><VaneConnectorHTTP ResyncErrors="9"/></object>
            <use template="state/hub/GameManager"/><use template="cards/CardPool"/>
            <widget name="Canvas"><Canvas/><use template="gui/screens/GUIRoot"><at path="Screens">
                <use template="Screen" name="Menu"><GUIScreen ScreenContent="Content"/>
                    <use template="screens/collection/PanelDeckManager"/></use></at>
                <at path="Boxes"><use template="screens/collection/ModalDeckViewMini"/></at></use></widget></scene>)";
        engine::Prototype::Enter(engine::Build(engine::ParseNode(scene, "test.xml")), nullptr, true);
        VaneNetwork& network = *VaneNetwork::Instance;
        network.SignIn.GooglePlay_LoginByDevice();
        ASSERT_TRUE(Until([&] { return network.UserID >= 1000; }));
        // The doubled braces are fmt's escape for single ones. Riches is put in bare after the
        // uid, so it must be a list of JSON members without braces of its own; user 1000 gets
        // {"uid":1000, followed by Riches and the closing brace.
        Server.Control("profile", fmt::format(R"({{"uid":{},{}}})", network.UserID, Riches));
        network.SetInitialUsername("Ann");
        // The first answer may still have the old profile.
        ASSERT_TRUE(Until([&] {
            return Quillvane::GameManager::Instance->ReadyToPlay() && Campaign().Heroes.size() == 5;
        }));
        MessageBoxInput::Instance->Hide();  // it has asked for the player's name
        PanelDeckManager::Instance->Show();
        ASSERT_TRUE(Until([] { return IsCurrent(*PanelDeckManagerSelect::Instance); }));
    }
    void TearDown() override {
        // The engine is reset while the server still exists, as the Server member is destroyed
        // with the fixture, after TearDown. The address is static and would otherwise outlive the
        // server it points to.
        engine::ResetEngine();
        VaneConnector::OverrideAddress.clear();
    }

    // Whether the screen is shown and no transition runs any more.
    static bool IsCurrent(GUIScreen& screen) {
        // Both panels are asked, whichever screen is meant, because a switch can still be running
        // on one of them when the other is already active.
        return screen.IsActive() && !PanelDeckManagerSelect::Instance->InTransition() &&
               !PanelDeckManagerEdit::Instance->InTransition();
    }
    // Places count from 1, the vector from 0: Entry(7) is Decks.at(6). A place outside the list
    // makes at() throw.
    static DeckSelectItem& Entry(size_t place) {
        return *PanelDeckManagerSelect::Instance->DeckSelector->Decks.at(place - 1);
    }
    static std::string Shown() { return Entry(1).DeckLabel->Text(); }
    // Looked up anew on each call, since a save can replace the record in the campaign, and a
    // reference held across it would miss the new one.
    static ServerDeck& Deck() { return *Campaign().Decks.Get(1); }
    static bool Opens() {
        PanelDeckManagerSelect::Instance->ClickDeckItem(Entry(1));
        return Until([] { return IsCurrent(*PanelDeckManagerEdit::Instance); });
    }
    // The player opens the deck, gives it a name, another hero and fewer cards, and goes back.
    static void Edit(const std::string& name) {
        ASSERT_TRUE(Opens());
        ServerDeck& draft = *PanelDeckManagerEdit::Instance->CurrentDeck;
        draft.SetName(name);
        draft.SetHeroID(0, 14);
        draft.RemoveCard(101);
        // Going back is what starts the save, so a fault meant for that save has to be set before
        // Edit is called.
        PanelDeckManagerEdit::Instance->ClickBack();
        ASSERT_TRUE(Until([] { return IsCurrent(*PanelDeckManagerSelect::Instance); }));
    }

    // A deck as the server has it.
    engine::Json Kept(int deck) const {
        // A profile command with nothing but a uid is used to read the profile. Decks are keyed by
        // their number as text, so Kept(1) reads decks["1"]. The result is returned by value
        // because the parsed answer ends with this statement.
        return engine::Json::Parse(Server.Control(
            "profile",
            fmt::format(R"({{"uid":{}}})", VaneNetwork::Instance->UserID)))["decks"][std::to_string(deck)];
    }
    static ServerCampaign& Campaign() { return *Quillvane::GameManager::Campaign(); }

    LocalServer Server{};
};

// The server answers the save with an error, and all three edits must be dropped: the first hero
// is 11 again instead of 14, card 101 is back at two copies, and the list has the old name.
TEST_F(PanelDeckManagerTest, ARefusedSaveTakesTheEditsBackAndTheDeckOpensAgain) {
    Server.Control("fault", R"({"page":"play","a":"deck","do":"error","code":"DECK","text":"No.","show":1})");
    Edit("Second Thoughts");
    const engine::Label& banner = *GUIRoot::Instance->ConnectionErrorLabel;
    ASSERT_TRUE(Until([&] { return banner.Text() == "Deck Save Failed: No."; }));
    EXPECT_TRUE(banner.Host().IsActiveInTree());
    EXPECT_EQ(Shown(), Util::Foreign("First Party"));
    EXPECT_EQ(Deck().HeroIDs[0], 11);
    EXPECT_EQ(Deck().CardIDs.Get(101), 2);
    EXPECT_TRUE(Opens());
    EXPECT_EQ(PanelDeckManagerEdit::Instance->CurrentDeck->Name, "First Party");
}

// The server carries out the save, but the connection is cut before the reply, so the client has
// to learn the outcome by its retry. That retry is held back for eight seconds, which leaves time
// to look at the list while the save is unsettled.
TEST_F(PanelDeckManagerTest, ASaveWhoseReplyWasLostIsTheSameOnBothSides) {
    Server.Control("fault", R"({"page":"play","a":"deck","do":"cut","carriedOut":1})");
    Server.Control("fault", R"({"page":"retry","do":"late","seconds":8})");
    Edit("Second Thoughts");
    EXPECT_EQ(Shown(), "Saving...");
    // Had this click opened the deck, a transition would be running, and IsCurrent is false during
    // one.
    PanelDeckManagerSelect::Instance->ClickDeckItem(Entry(1));
    EXPECT_TRUE(IsCurrent(*PanelDeckManagerSelect::Instance)) << "a deck that is being saved does not open";
    ASSERT_TRUE(Until([] { return Shown() == Util::Foreign("Second Thoughts"); }));
    EXPECT_EQ(Deck().HeroIDs[0], 14);
    const engine::Json kept = Kept(1);
    EXPECT_EQ(kept["name"].View(), "Second Thoughts");
    EXPECT_EQ(kept["heroes"][0].Int(), 14);
    EXPECT_EQ(kept["cards"]["101"].Int(), Deck().CardIDs.Get(101));
}

// The first save is held up for five seconds, so the name "Back" is set while "Called" is still on
// its way, and it must reach the server without a second pause. The second round starts with no
// save under way, and edits the same draft although the campaign's record is a new one by then.
TEST_F(PanelDeckManagerTest, AnOpenDeckIsSavedWhenTheClientIsPaused) {
    ASSERT_TRUE(Opens());
    ServerDeck& draft = *PanelDeckManagerEdit::Instance->CurrentDeck;
    const auto goAway = [] {
        for (const bool away : {true, false}) engine::World::Instance().TellPaused(away);
    };
    const auto isKept = [&](const char* name) {
        return Until([&] { return Kept(1)["name"].View() == name; });
    };
    Server.Control("fault", R"({"page":"play","a":"deck","do":"late","seconds":5})");
    draft.SetName("Called");
    goAway();
    draft.SetName("Back");
    EXPECT_TRUE(isKept("Back")) << "edited while the save was under way";
    EXPECT_TRUE(Until([] { return !Deck().Saving; }));
    draft.SetName("Called Again");
    goAway();
    EXPECT_TRUE(isKept("Called Again")) << "the record has been replaced since";
}

TEST_F(PanelDeckManagerTest, TheTitleOfAnOpenDeckIsItsNameAndHearsATap) {
    const PanelDeckManager& manager = *PanelDeckManager::Instance;
    const engine::Object& button = manager.DeckNameButton->Host();
    ASSERT_TRUE(Opens());
    EXPECT_EQ(manager.TitleLabel->Text(), Util::Foreign("First Party"));
    EXPECT_TRUE(manager.DeckNameButton->Interactable());
    // The centre is taken in the button's own coordinates and turned into world ones for the
    // pointer test. The object hit must belong to the button, because something lying over it
    // would take the tap even though the button is interactable.
    const auto middle = button.Transform().ToWorld({button.Rect()->Local().Center(), 0});
    const engine::Object* hit = engine::Pointer::Hit(glm::vec2(middle));
    EXPECT_TRUE(hit && hit->IsBelow(button)) << (hit ? hit->Path() : "nothing");
    PanelDeckManager::Instance->ShowDeckSelect();
    ASSERT_TRUE(Until([] { return IsCurrent(*PanelDeckManagerSelect::Instance); }));
    EXPECT_EQ(manager.TitleLabel->Text(), "Party");
    EXPECT_FALSE(manager.DeckNameButton->Interactable());
}

// Deck 3 has an unsaved draft with the heroes and cards of deck 1, while the save of deck 2 is
// already on its way when the list is left. Leaving must send deck 3 and must not send deck 2
// again.
TEST_F(PanelDeckManagerTest, LeavingTheListSavesEachChangedDeckOnce) {
    Campaign().Decks.Get(3)->StartDraftVersion()->CopyHeroAndCardDataFrom(Deck());
    Campaign().Decks.Get(2)->StartDraftVersion()->SetName("Louder");
    Server.Control("fault", R"({"page":"play","a":"deck","do":"late","seconds":5})");
    Campaign().Decks.Get(2)->SaveToServer();
    PanelDeckManagerSelect::Instance->ClickBack();
    const auto isSaving = [](int deck) { return static_cast<bool>(Campaign().Decks.Get(deck)->Saving); };
    EXPECT_TRUE(isSaving(3));
    ASSERT_TRUE(Until([&] { return !isSaving(2) && !isSaving(3); }));
    EXPECT_EQ(Kept(2)["name"].View(), "Louder");
    EXPECT_EQ(Kept(3)["heroes"][0].Int(), 11);
    // One request is from SaveToServer for deck 2 and one from ClickBack for deck 3; a repeated
    // save of deck 2 would make three.
    EXPECT_EQ(ExpectedLog::Count("SEND:" + Server.Url() + "/play.php?a=deck"), 2);
    EXPECT_FALSE(PanelDeckManager::Instance->IsVisible());
}

TEST_F(PanelDeckManagerTest, ALockedPlaceOpensWithThePremiumAccount) {
    // Takes the place of the shop: it reports the offer as shown and holds on to the callback, so
    // the test decides when the purchase is complete.
    struct Store : Offers {
        bool ShowPremium(int32_t, Callback bought) override {
            Bought = std::move(bought);
            return true;
        }
        Callback Bought{};
    } store;
    Offers::Use(&store);
    DeckSelectItem& locked = Entry(7);
    PanelDeckManagerSelect::Instance->ClickDeckItem(locked);
    ASSERT_TRUE(store.Bought);
    Campaign().IsPremium = true;
    // Bought is emptied before the callback runs, so a value found in it later means that a new
    // offer was made.
    std::exchange(store.Bought, nullptr)();
    EXPECT_TRUE(locked.Locked) << "the server has not opened it yet";
    PanelDeckManagerSelect::Instance->ClickDeckItem(locked);
    EXPECT_FALSE(store.Bought);
    Campaign().DecksAvailable = 9;
    PanelDeckManager::Instance->BuyPremium();
    EXPECT_FALSE(locked.Locked);
    // The store is a local object that Offers knows by its address, so it is taken out before it
    // goes out of scope.
    Offers::Forget(store);
}

TEST_F(PanelDeckManagerTest, TheStarsOfAllDecksAreClearedAtOnce) {
    PanelDeckManagerSelect& list = *PanelDeckManagerSelect::Instance;
    list.ClickClearStars();  // clears the stars of the player's first cards
    EXPECT_FALSE(list.ButtonClearStars->IsActive());
    Deck().NewCards = true;
    // The flag was set directly in the record, so the list is shown again to pick it up.
    list.OnShow(true);
    EXPECT_TRUE(list.ButtonClearStars->IsActive() && Entry(1).StarImage->IsActive());
    list.ClickClearStars();
    EXPECT_FALSE(list.ButtonClearStars->IsActive() || Entry(1).StarImage->IsActive());
}

TEST_F(PanelDeckManagerTest, TheBoxOfADeckListsItsCardsGearAndHeroes) {
    ModalDeckViewMini& box = *ModalDeckViewMini::Instance;
    // A row whose name label is off counts as "-", so an empty place still has its position in the
    // result.
    const auto rows = [](const engine::Object& list) {
        std::vector<std::string> texts;
        for (const CardMini* row : list.GetAllBelow<CardMini>())
            texts.push_back(row->NameLabel->Host().IsActive() ? row->NameLabel->Text() : "-");
        return texts;
    };
    const auto deck = Deck().StartDraftVersion();
    deck->SetName("");
    // Hero 0 empties the third place. The cards of the hero who was there stay in the deck and
    // must still be listed.
    deck->SetHeroID(2, 0);
    // The second round checks that the box can be filled again without rows left over from the
    // first: the count is 13 both times.
    for (int time = 0; time < 2; ++time) {
        box.ShowDeck(*deck);
        EXPECT_EQ(GUIRoot::Instance->ModalScreen(), &box);
        const auto cards = rows(*box.FullDeckCardsContainer);
        ASSERT_EQ(cards.size(), 13U);
        EXPECT_EQ(cards[0], "Hawk's Patience") << "by class, and by name";
        EXPECT_EQ(cards[6], "Borrowed Lightning") << "of the mage who has left";
        EXPECT_EQ(rows(*box.FullDeckGearContainer),
                  (std::vector<std::string>{"Gatekeeper's Sword", "Tinker's Mail", "Heronwing Bow",
                                            "Boots with Opinions", "Staff of Slow Embers", "-"}));
        EXPECT_EQ(box.FullDeckNameLabels[0]->Text() + box.FullDeckNameLabels[2]->Text(), "Aldwen");
        EXPECT_FALSE(box.FullDeckNameLabel->Host().Parent()->IsActive());
        box.OnBack();
        EXPECT_FALSE(GUIRoot::Instance->HasActiveModalScreens());
    }
}

}  // namespace
