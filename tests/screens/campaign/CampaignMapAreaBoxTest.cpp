/*
 * Drives the box through which a player enters one campaign area, from the server's JSON for that
 * area to the "newgame" request at the end. SetUp fills the campaign with heroes, decks and
 * challenges. A test then shows the box with Open, presses its buttons through the helpers and
 * reads back labels, button states and the request that was sent. The steps are separated by
 * Frames, as their results are expected some frames later. The campaign, the box and the message
 * box are shared within a test, so one that opens several areas in turn goes on with what the
 * earlier ones left there.
 */
#include "../shared/ShopTest.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "gui/boxes/MessageBox.h"
#include "gui/buttons/GUIButton.h"
#include "screens/campaign/CampaignMapAreaBox.h"
#include "screens/shared/DeckSelectItem.h"
#include "screens/shared/DeckSelector.h"
#include "screens/shared/Offers.h"
#include "screens/shared/Resting.h"
#include "state/campaign/ServerArea.h"
#include "state/campaign/ServerDeck.h"
#include "state/campaign/ServerReward.h"
#include "state/cards/ServerHero.h"
#include "state/clan/ServerClan.h"
#include "state/clan/ServerClanArea.h"
#include "state/crafting/ServerRecipes.h"
#include "state/rules/ChallengeMode.h"

#include <gmock/gmock.h>

namespace {

// The box of area 7, on a map. The player has a fighter, a mage, a rogue and a priest of the levels 2, 4, 6
// and 1. The first three make deck 1, the last three deck 2. The challenges "swi", "nwa" and "alone" are one
// level harder than the area.
class CampaignMapAreaBoxTest : public ShopTest {
  protected:
    void SetUp() override {
        ShopTest::SetUp();
        Campaign->DecksAvailable = 9;
        int32_t id = 0;
        for (const HeroClass hero :
             {HeroClass::Fighter, HeroClass::Mage, HeroClass::Rogue, HeroClass::Priest}) {
            const auto record = std::make_shared<ServerHero>();
            // The counter is raised before it is used, so the IDs run from 1 to 4, as the "hs"
            // lists of the decks need them. 0 is no hero: the deck "0|3|0" further down has hero 3
            // alone.
            record->HeroID = ++id;
            record->Class = hero;
            record->Level = id < 4 ? 2 * id : 1;
            Campaign->Heroes.Set(id, record);
        }
        // Only deck 1 has hero 1, the fighter. A rule that demands or bans him therefore tells the
        // two decks apart.
        for (const char* deck :
             {R"({"ID":1,"n":"Wolves","v":1,"hs":"1|2|3"})", R"({"ID":2,"n":"","v":1,"hs":"2|3|4"})"})
            Campaign->UpdateDeckFull(engine::Json::Parse(deck));
        for (const char* mode : {"swi", "nwa", "alone"}) {
            const auto record = std::make_shared<ChallengeMode>();
            record->ID = record->Title = record->Desc = mode;
            record->Level = 1;
            Rules->ChallengeModes.Set(mode, record);
        }
        Load(
            R"(<use template="Screen" name="Map"><GUIScreen ScreenContent="Content"/><use template="screens/campaign/CampaignMapAreaBox"/></use>
                <use template="screens/shared/PanelLoadLevel"/>)");
        Connect();
    }
    static CampaignMapAreaBox& Box() { return *CampaignMapAreaBox::Instance; }
    // Opens the box on a fresh area 7. The given fields follow the fixed ones, so a test may
    // repeat "lvl" or "ds" and relies on the later value winning. They must not be empty, or a
    // comma would stand before the closing brace.
    void Open(const std::string& fields) {
        Area = std::make_shared<ServerArea>();
        Area->UpdateFromJSON(
            engine::Json::Parse(R"({"ID":7,"name":"Toll","desc":"Pay.","lvl":5,"ds":1,)" + fields + "}"));
        Box().ParentScreen->ShowWhenFree();
        Frames(10);
        Box().Area = Area;
        Box().ShowWhenFree();
        Frames(10);
    }
    // Replaces the whole clan, and with it the permissions that were given to the last one. Life
    // counts upwards to 50 here: 0 is a quest not yet begun, 50 one that is beaten.
    void JoinClan(int32_t life) {
        Campaign->Clan = std::make_shared<ServerClan>();
        const auto record = std::make_shared<ServerClanArea>();
        record->AreaID = 7;
        record->Life = life;
        record->LifeTotal = 50;
        record->DeadlineTimer = std::make_shared<Timer>(500.0F);
        Campaign->Clan->Areas.Set(7, record);
        Campaign->TimePointsClan.PointsMax = 5;
        Campaign->TimePointsClan.SetPoints(5);
    }
    static bool MayEnter() { return Box().EnterButton->Interactable(); }
    // Both parts are needed: a title that is left in a closed box does not count as a question.
    static bool Asks(const std::string& title) {
        return MessageBox::Instance->Host().IsActiveInTree() && MessageBox::Instance->Title->Text() == title;
    }
    static void Agree() {
        MessageBox::Instance->ClickOK();
        Frames(10);
    }
    static void Enter() {
        Box().ClickEnter(false);
        Frames(10);
    }
    // The battle that was requested, as "AREA, DECK, CHALLENGE", or "none".
    std::string Battle() const {
        // Without such a request this is null. A value that the request lacks leaves its place
        // blank, as in "7, 1, " for a battle without a challenge.
        const VanePackage* asked = Sent("a", "newgame");
        if (!asked) return "none";
        const auto& values = asked->QueryValues();
        return fmt::format("{}, {}, {}", values.Get("area"), values.Get("deckID"), values.Get("chl"));
    }
    // Strings the IDs of the decks that can be chosen together, in the selector's order: "12"
    // means decks 1 and 2, and an empty text means none.
    static std::string OpenDecks() {
        std::string open;
        for (const auto& entry : Box().DeckSelector->Decks)
            if (entry->Active) open += std::to_string(entry->DeckID);
        return open;
    }

    // Kept so that a test can still change the area after Open, as with AllowDeckSelect.
    std::shared_ptr<ServerArea> Area{};
    // Two challenges, the first completed and the second not. The text ends with a comma, so
    // another field has to follow it.
    static constexpr const char* Modes = R"("chl":{"t":["swi","nwa"],"c":[1,0]},)";
};

TEST_F(CampaignMapAreaBoxTest, EachKindOfAreaTellsWhatItIsAndWhetherItIsOpen) {
    struct Case {
        const char *Fields, *Subtitle, *Timer;
        bool Open;
    };
    // Level 7 is above the strongest hero, who has 6, and closes the area unless it was completed
    // before. Attempts of [3,3] close it, [0,0] do not, though the numbers are equal there too.
    // The clan's row stays closed because the player has no clan here.
    for (const Case& one : {Case{R"("type":"Main")", "- Main Quest -", "", true},
                            Case{R"("type":"Side","rhID":2,"rhN":"Iris")",
                                 "Iris' Tale</size>\n<smallcaps>- Side Quest -", "", true},
                            Case{R"("type":"Side","xpt":60)", "- Timed Quest -", "Closes in", true},
                            Case{R"("type":"Side","xpt":0.2)", "- Timed Quest -", "Closed", false},
                            Case{R"("type":"Side","cp":"gauntlet","xpt":60,"rank":{"ID":"g"})",
                                 "- Gauntlet -", "Closes in", true},
                            Case{R"("type":"Expedition")", "- Expedition -", "", true},
                            Case{R"("type":"Clan")", "- Clan Quest -", "Time Limit", false},
                            Case{R"("type":"Main","cp":"coming")", "- Main Quest -", "", false},
                            Case{R"("type":"Main","lvl":7)", "- Main Quest -", "", false},
                            Case{R"("type":"Main","lvl":7,"cpl":1)", "- Main Quest -", "", true},
                            Case{R"("entry":{"attempts":[3,3]})", "- Main Quest -", "", false},
                            Case{R"("entry":{"attempts":[0,0]})", "- Main Quest -", "", true}}) {
        Open(one.Fields);
        EXPECT_THAT(Box().Subtitle->Text(), testing::HasSubstr(one.Subtitle)) << one.Fields;
        // HasSubstr finds an empty text in any label, so for the rows without a timer it is the
        // next check, on visibility, that counts.
        EXPECT_THAT(Box().TimerLabel->Text(), testing::HasSubstr(one.Timer)) << one.Fields;
        EXPECT_EQ(Box().TimerLabel->Host().IsActiveInTree(), *one.Timer != 0) << one.Fields;
        EXPECT_EQ(MayEnter(), one.Open) << one.Fields;
    }
}

// A tap on a deck does not send the request at once. Going back two frames later must drop what
// the tap has begun, and the twenty frames after it give a late request the time to show up.
TEST_F(CampaignMapAreaBoxTest, ADeckThatWasTappedBeforeGoingBackBeginsNoBattle) {
    Open(R"("cpl":0)");
    Enter();
    DeckSelectItem& party = *Box().DeckSelector->Decks[0];
    party.OnPressDown();
    party.Click();
    Frames(2);
    Box().DeckPanel->ClickBack();
    Frames(20);
    EXPECT_EQ(Battle(), "none");
}

TEST_F(CampaignMapAreaBoxTest, ChallengesOpenAfterTheAreaAndLimitTheDecks) {
    Open(std::string(Modes) + R"("rws":{"s":[{"t":"gold","v":5,"a":1}],"ch":{"id":0,"n":2}})");
    EXPECT_TRUE(Box().RewardPanel->IsActive());
    Box().ClickChallenge(1);
    EXPECT_FALSE(MayEnter());
    EXPECT_THAT(Box().Text->Text(), testing::HasSubstr("Defeat the Area to unlock Challenge modes!"));
    // Modes has only the indexes 0 and 1, so this must leave the choice of 1 as it is. The next
    // tap on 1 then takes it back and the area itself may be entered. If 2 changed the choice,
    // that tap would choose 1 anew and the button would stay closed.
    Box().ClickChallenge(2);
    Box().ClickChallenge(1);
    EXPECT_TRUE(MayEnter());

    Open(std::string(Modes) + R"("cpl":1)");
    EXPECT_FALSE(Box().RewardPanel->IsActive());
    EXPECT_TRUE(Box().ChallengeButtonCompleted[0]->IsActive());
    EXPECT_FALSE(Box().ChallengeButtonCompleted[1]->IsActive());
    Box().ClickChallenge(1);
    // The area's level 5 and the challenge's 1 make 6.
    EXPECT_EQ(Box().LabelLevel->Text(), "6");
    EXPECT_TRUE(MayEnter());
    Enter();
    EXPECT_EQ(OpenDecks(), "2");
    EXPECT_THAT(Box().DeckSelectText->Text(), testing::HasSubstr("Fighter not allowed"));
    Box().DeckPanel->Hide();  // the player looks at the area once more
    Frames(10);
    // Still 5 + 1: looking at the decks and coming back must not add the challenge's level a
    // second time.
    EXPECT_EQ(Box().LabelLevel->Text(), "6");
    Enter();
    Box().ClickDeck(*Box().DeckSelector->Decks[1]);
    Frames(10);
    EXPECT_EQ(Battle(), "7, 2, nwa");

    // A deck of one hero, the only one that "alone" lets through, since decks 1 and 2 have three
    // each.
    Campaign->UpdateDeckFull(engine::Json::Parse(R"({"ID":3,"v":1,"hs":"0|3|0"})"));
    Open(R"("chl":{"t":["alone"],"c":[0]},"cpl":1)");
    Area->AllowDeckSelect = false;  // as the server says if the player's only deck fits the area
    Box().ClickChallenge(0);
    // With AllowDeckSelect off a plain area starts its battle at once. With this challenge chosen
    // the decks have to appear nevertheless.
    Enter();
    EXPECT_EQ(OpenDecks(), "3");
    EXPECT_THAT(Box().DeckSelectText->Text(), testing::HasSubstr("One hero only."));
}

TEST_F(CampaignMapAreaBoxTest, InsideAnAreaThePlayerCanOnlyCancelItsChallenge) {
    Open(std::string(Modes) + R"("cpl":1,"og":1,"cmb":1,"prg":1,"md":"nwa")");
    EXPECT_EQ(Box().EnterButton->Host().GetBelow<engine::Label>()->Text(), "Level 2");
    EXPECT_FALSE(Box().ChallengeButtons[0]->Interactable());
    // Calls the method past its disabled button, to show that the method refuses too: the glow
    // stays on the running challenge 1.
    Box().ClickChallenge(0);
    EXPECT_TRUE(Box().ChallengeButtonGlows[1]->IsActive());
    EXPECT_TRUE(Box().LabelBelowHint->Host().IsActiveInTree());
    // A tap on the running challenge takes it off. That alone cancels nothing yet; Enter has to
    // ask first.
    Box().ClickChallenge(1);
    EXPECT_FALSE(Box().LabelBelowHint->Host().IsActiveInTree());
    Enter();
    ASSERT_TRUE(Asks("Cancel Challenge?"));
    Agree();
    EXPECT_TRUE(Box().DeckPanel->IsVisible());
    // Deck 1 is open again, because the ban on its fighter has gone with the challenge.
    EXPECT_EQ(OpenDecks(), "12");
}

TEST_F(CampaignMapAreaBoxTest, AClanQuestIsBegunOnlyByMembersWithTheRight) {
    struct Case {
        int32_t Life;
        bool MayBegin;
        bool Open;
        // The title of the box that Enter brings up. Where it is empty, the decks have to appear
        // instead.
        const char* Box;
    };
    // A quest in progress (20) is open to a member without the right, and so is the button at 0,
    // but there Enter only brings up a message. With the right, 0 leads to the decks. At 50 the
    // quest is over and nobody enters.
    for (const Case& one : {Case{20, false, true, ""}, Case{0, false, true, "Clan Quest"},
                            Case{0, true, true, ""}, Case{50, true, false, ""}}) {
        JoinClan(one.Life);
        if (one.MayBegin) Campaign->Clan->Permissions.insert("initiateQuest");
        Open(R"("type":"Clan","lt":80,"cc":2)");
        EXPECT_EQ(Box().ProgressLabel->Text(), fmt::format("{} / 50", one.Life));
        EXPECT_EQ(Box().PanelClanCompleted->IsActive(), one.Life < 50) << "not beaten yet";
        EXPECT_EQ(MayEnter(), one.Open);
        if (!one.Open) continue;
        Enter();
        EXPECT_EQ(Asks("Clan Quest"), *one.Box != 0) << one.Life;
        EXPECT_EQ(Box().DeckPanel->IsVisible(), *one.Box == 0) << one.Life;
        // The message box is shared, so one left open would answer for the next row as well.
        MessageBox::Instance->Hide();
    }
    // Without a clan there is neither progress nor a total. The share 0 / 0 must still come out as
    // an empty bar.
    Campaign->Clan = nullptr;
    Open(R"("type":"Clan","lt":0)");
    EXPECT_EQ(Box().ProgressLabel->Text(), "0 / 0");
    EXPECT_EQ(Box().ProgressSlider->Fill->Rect()->AnchorMax().x, 0) << "nothing is done of nothing";
    Box().ParentScreen->Show();
}

TEST_F(CampaignMapAreaBoxTest, TheTollIsAskedForBeforeTheDeck) {
    // Stands in for the shop and notes how many gems it was told are missing.
    struct Store : Offers {
        bool SellGems(int32_t missing) override {
            Asked = missing;
            return true;
        }
        int32_t Asked = 0;
    } store;
    Offers::Use(&store);
    Open(R"("entry":{"gemcost":50})");
    Enter();
    EXPECT_EQ(store.Asked, 50 - Campaign->Gold2);
    EXPECT_FALSE(Box().DeckPanel->IsVisible());
    // The store is a local of this test, so it has to be withdrawn before it goes out of scope.
    Offers::Forget(store);
    // Exactly the price is enough.
    Campaign->Gold2 = 50;
    Enter();
    EXPECT_TRUE(Box().DeckPanel->IsVisible());
}

TEST_F(CampaignMapAreaBoxTest, ADeckThatTheAreaDoesNotTakeIsGreyUnderLinesThatSayWhy) {
    struct Case {
        const char *Fields, *Lines, *Open;
    };
    // The decks' JSON lists no cards, so a demand for 20 closes both, while the demand for hero 1
    // closes only deck 2.
    for (const Case& one :
         {Case{R"("lvl":1)", "Select Deck</b></smallcaps>", "12"},
          Case{R"("rhID":1,"rhN":"Bran")", "Required Hero: Bran</size>", "1"},
          Case{R"("dszm":{"t":20,"h":0})", "Deck of 20+ cards required.</size>", ""},
          Case{R"("rhID":1,"rhN":"Bran","dszm":{"t":20,"h":5})",
               "Deck of 20+ cards required, 5 per hero.\nRequired Hero: Bran</size>", ""}}) {
        Open(one.Fields);
        Enter();
        // Compares the end of the text, so that a further line, for a rule the area does not have,
        // would be noticed.
        EXPECT_THAT(Box().DeckSelectText->Text(), testing::EndsWith(one.Lines));
        EXPECT_EQ(OpenDecks(), one.Open) << one.Fields;
        const DeckSelectItem& grey = *Box().DeckSelector->Decks[1];
        EXPECT_EQ(grey.IconNA->IsActiveInTree(), !grey.Active) << one.Fields;
    }
}

// A total that is not reached closes a deck, as in the test before. A number per hero that is not
// reached only leads to a question, and the request waits for the answer.
TEST_F(CampaignMapAreaBoxTest, ADeckWithTooFewCardsOfAClassIsTakenAfterAQuestion) {
    Open(R"("dszm":{"t":0,"h":5})");
    Enter();
    Box().ClickDeck(*Box().DeckSelector->Decks[4]);
    EXPECT_FALSE(Asks("Deck Size")) << "there is no such deck";
    Box().ClickDeck(*Box().DeckSelector->Decks[0]);
    ASSERT_TRUE(Asks("Deck Size"));
    EXPECT_EQ(Battle(), "none");
    Agree();
    EXPECT_EQ(Battle(), "7, 1, ");
    EXPECT_EQ(VQPlayerPrefs::GetInt("lastUsedDeck_55"), 1);
}

TEST_F(CampaignMapAreaBoxTest, AHeroWhoHasToRestStopsTheParty) {
    ServerHero& tired = *Campaign->Heroes.Get(1);
    tired.Injuries = 3;
    tired.InjuryTimer->StartTimer(3725, 3725);
    EXPECT_FALSE(Resting::Stops(Campaign->Decks.Get(1).get())) << "not each server wants it";
    Rules->WoundedStayAtHome = true;
    for (const char* choice : {R"("ds":1)", R"("ds":0)"}) {
        Open(choice);
        Enter();
        // Without a choice of decks Enter itself picks the party, so the question has to come up
        // with no tap on a deck.
        if (Area->AllowDeckSelect) Box().ClickDeck(*Box().DeckSelector->Decks[0]);
        ASSERT_TRUE(Asks("A hero must rest")) << choice;
        Agree();
        EXPECT_TRUE(Box().IsVisible()) << "he chooses again";
    }
    EXPECT_EQ(Battle(), "none");
    const auto broth = std::make_shared<ServerCard>();
    broth->CardID = 301;
    broth->Name = "Broth";
    Campaign->Cards.Set(301, broth);
    Hub->ServerRecipes = std::make_shared<ServerRecipes>();
    Hub->ServerRecipes->BaseCardPotionHeal = 301;
    const auto gift = std::make_shared<ServerReward>();
    // The empty place comes first on purpose: the search for the potion has to step over it to
    // reach the card behind.
    gift->Cards = {nullptr, std::make_shared<ServerCard>()};
    gift->Cards.back()->CardID = 301;
    Campaign->Rewards.Set(1, gift);
    struct Case {
        int32_t Owned, Given;
        const char* Words;
    };
    // The advice goes by what is nearest: a potion the player owns comes before one in his
    // rewards, and with neither he is told to choose others.
    for (const Case& one : {Case{1, 1, "Broth in your inventory heals him at once."},
                            {0, 1, "Broth in your rewards heals him at once."},
                            {0, 0, "Choose another party, or another hero for this one."}}) {
        broth->Number = one.Owned;
        gift->Cards.back()->Number = one.Given;
        EXPECT_TRUE(Resting::Stops(Campaign->Decks.Get(1).get()));
        EXPECT_TRUE(MessageBox::Instance->Text->Text().ends_with(one.Words)) << one.Words;
        Agree();
    }
    tired.Name = "Bran";
    ServerArea wants;
    // Another party is no way out if the area demands the tired hero himself, so the advice must
    // change.
    wants.RequiredHeroID = 1;
    EXPECT_TRUE(Resting::Stops(Campaign->Decks.Get(1).get(), &wants));
    EXPECT_TRUE(MessageBox::Instance->Text->Text().ends_with("You need Bran to enter this area."));
    Agree();
    Open(R"("ds":1)");
    Enter();
    // Deck 2 is without hero 1, so his rest does not hold it up.
    Box().ClickDeck(*Box().DeckSelector->Decks[1]);
    Frames(10);
    EXPECT_EQ(Battle(), "7, 2, ");
}

TEST_F(CampaignMapAreaBoxTest, WithoutAChoiceTheFirstValidDeckFights) {
    Open(R"("ds":0)");
    Enter();
    EXPECT_EQ(Battle(), "7, 1, ");
    EXPECT_FALSE(Box().IsVisible());
    for (const auto& [id, deck] : Campaign->Decks) deck->Valid = false;
    // Battle would otherwise find the request of the first half again.
    Connector->Sent.clear();
    Open(R"("ds":0)");
    Enter();
    EXPECT_EQ(Battle(), "7, , ") << "the server says what is missing";
}

}  // namespace
