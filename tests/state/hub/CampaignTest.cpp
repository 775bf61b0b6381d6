/*
 * Tests the player's campaign: decks and their rules, saving and merging, heroes, rewards, clan,
 * battles, recipes and prices. State enters through Section, which feeds the campaign a piece of
 * the server's data, and edits go through a deck's draft, which SaveToServer sends. With Connect
 * the test also acts as the server: it looks at the package that was sent, answers it and runs
 * frames until the reply has taken effect. Tests of a restart destroy the campaign and build a new
 * one, so that nothing but stored drafts can carry over.
 */
#include "engine/core/Clock.h"
#include "net/chat/ChatNetwork2.h"
#include "net/chat/ChatPlayer.h"
#include "state/campaign/DeckMerger.h"
#include "state/campaign/ServerDeck.h"
#include "state/campaign/ServerReward.h"
#include "state/cards/ServerCard.h"
#include "state/cards/ServerHero.h"
#include "state/crafting/ServerRecipes.h"
#include "state/upward/GameView.h"
#include "support/ExpectedLog.h"
#include "support/Hub.h"

#include <fmt/format.h>

namespace {

// A card's record. `kind`: "a" for an ability, "w" for a weapon.
std::string Card(int id, const std::string& kind, int rarity, int owned, const char* hero = "m") {
    // The result has its quotes already and goes straight into a JSON list. Card(101, "a", 1, 9)
    // begins with 101|101|Card 101|a|a|ab|0|c|1 and has the 9 copies near its end. Any kind other
    // than "a" makes a weapon.
    return fmt::format("\"{0}|{0}|Card {0}|{1}|0|c|{2}|0|1|{4}|No|0|Self||0|||0|0|||||||{3}|0||0\"", id,
                       kind == "a" ? "a|a|ab" : "w|e|we", rarity, owned, hero);
}
// The extra fields begin with a comma. They follow the default i of 0, so an i among them replaces
// it.
std::string Hero(int id, const char* hero, const std::string& more = "") {
    return fmt::format(R"({{"ID":{},"n":"H{}","hc":"{}","l":5,"i":0,"stats":"120|8|2|3|1|10|0|1|3|2"{}}})",
                       id, id, hero, more);
}

class CampaignTest : public HubTest {
  protected:
    // Gold and the nine places for decks go along with each section, so a test that cares about
    // gold has to pass it.
    void Section(const std::string& content, const std::string& gold = "100") {
        Campaign->UpdateFromJSON(engine::Json::Parse("{\"gold\":" + gold + ",\"ds\":9," + content + "}"),
                                 false);
    }
    // Two mages and a rogue; abilities of a mage and a rogue, and a mage's weapon.
    void StartCollection() {
        // The deck has three cards: two copies of 101 for the mage and one of 104 for the rogue.
        // Hero 11 wears the staff 201 in his first place. The rarity 4 of 102 and 103 matters for
        // the limit on mythic cards.
        Section(
            R"("heroes":[)" + Hero(11, "Mage") + "," + Hero(12, "Mage") + "," + Hero(13, "Rogue") +
            R"(],"cards":[)" + Card(101, "a", 1, 9) + "," + Card(102, "a", 4, 9) + "," +
            Card(103, "a", 4, 9) + "," + Card(201, "w", 1, 1) + "," + Card(104, "a", 0, 2, "r") +
            R"(],"decks":[{"ID":1,"n":"First","v":1,"hs":"11|13|0","heq":[[201,0,0]],"cards":"101=2;104=1"}])");
    }
    // Looked up anew each time, so after a restart this is the deck of the new campaign.
    ServerDeck& Deck() { return *Campaign->Decks.Get(1); }
};

TEST_F(CampaignTest, DecksTakeWhatTheRulesAllow) {
    StartCollection();
    ServerDeck& deck = Deck();
    EXPECT_EQ(deck.CardCount, 3);
    EXPECT_EQ(deck.ToString(), "101=2,104=1");
    EXPECT_EQ(Campaign->Cards.Get(201)->UsedInDecks, 1);
    struct Case {
        std::function<void()> Before;
        int Card;
        bool Fits;
    };
    // The cases build on each other, so their order matters. Before the size limit is tested the
    // deck has 4 + 2 + 1 = 7 cards, and 103, which fitted a moment ago, is refused once 7 is the
    // maximum.
    const Case cases[] = {{[] {}, 101, true},
                          {[&] { deck.SetCardNumber(101, 4); }, 101, false},
                          {[&] { deck.SetCardNumber(104, 2); }, 104, false},  // all that the player has
                          {[&] { deck.SetCardNumber(102, 2); }, 103, false},  // two mythic cards of a class
                          {[&] { deck.SetCardNumber(102, 1); }, 103, true},
                          {[&] { Rules->DeckSizeMaximum = deck.CardCount; }, 103, false},
                          {[] {}, 999, false}};
    Rules->DeckSizeMaximum = 30;
    for (const Case& one : cases) {
        one.Before();
        EXPECT_EQ(deck.CanAddCard(one.Card), one.Fits) << one.Card << " in " << deck.ToString();
    }
    const ServerCard& weapon = *Campaign->Cards.Get(201);
    EXPECT_FALSE(deck.CanAddEquipmentCard(weapon, 0)) << "he wears it";
    EXPECT_FALSE(deck.CanAddEquipmentCard(weapon, 1)) << "a rogue";
    deck.SetHeroID(0, 12);
    EXPECT_EQ(deck.GetHeroEquipmentID(0, 0), 201) << "another mage wears it on";
    // Now no mage is left: the staff comes off, and 101 and 102 leave with him. The two copies of
    // the rogue's 104 remain.
    deck.SetHeroID(0, 13);
    EXPECT_EQ(deck.GetHeroEquipmentID(0, 0), 0);
    EXPECT_EQ(deck.ToString(), "104=2") << "cards without their hero stay at home";
}

TEST_F(CampaignTest, ABattleRequestContainsTheDeck) {
    StartCollection();
    EXPECT_TRUE(Deck().HasMinClassCardsPerHero(1));
    EXPECT_FALSE(Deck().HasMinClassCardsPerHero(2)) << "the rogue has one card";
    // Without the rogue the mage alone is counted, and his two copies of 101 are enough.
    Deck().SetHeroID(1, 0);
    EXPECT_TRUE(Deck().HasMinClassCardsPerHero(2));
    Deck().SetHeroID(2, 12);
    EXPECT_FALSE(Deck().HasMinClassCardsPerHero(2)) << "two mages share two cards";

    const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
    Deck().AddToVanePackage(*package, "ud");
    std::string fields;
    for (const auto& [key, value] : package->QueryValues()) fields += key + ":" + value + " ";
    // The prefix stands before each name. The empty second place is sent as 0 so that the third
    // hero keeps his position, and the rogue's card has gone with him. Equipment is listed for the
    // one hero who wears some.
    EXPECT_EQ(fields, "uddeckID:1 udname:First udcards:101=2 udheroes:11,0,12 udheq0:201,0,0 ");
}

TEST_F(CampaignTest, AHeroBringsBackAsManyOfHisCardsAsThereIsRoomFor) {
    StartCollection();
    const int32_t full = Deck().CardCount, hero = Deck().HeroIDs[0];
    Deck().SetHeroID(0, 0);
    const int32_t without = Deck().CardCount;
    ASSERT_LT(without, full);
    // Three cards with him and one without. With room for two, one of his two copies comes back
    // and the other stays out.
    Rules->DeckSizeMaximum = full - 1;
    EXPECT_EQ(Deck().SetHeroID(0, hero), 1);
    EXPECT_EQ(Deck().CardCount, full - 1);
}

TEST_F(CampaignTest, ADeckKnowsWhichNewCardsAndEquipmentFitIt) {
    StartCollection();
    Rules->DeckSizeMaximum = 30;
    const auto bolt = Campaign->GetCard(101, true), weapon = Campaign->GetCard(201, true);
    bolt->SetMarkAsNew(true);
    weapon->SetMarkAsNew(true);
    // The server has sent no deck 2, but its place exists, so a draft can be started there.
    const auto deck = Campaign->Decks.Get(2)->StartDraftVersion();
    // The draft looks for new cards in this list, so the test has to fill it.
    deck->CardsAvailable = {bolt, weapon};
    deck->SetHeroID(1, 11);
    EXPECT_TRUE(deck->HasNewCards(HeroClass::Mage));
    // The new card belongs to a mage and does not count as one for all classes.
    EXPECT_FALSE(deck->HasNewCards(HeroClass::All));
    // A place of -1 asks about the hero as a whole. The weapon fits his first place but not the
    // second, and party place 0 has no hero who could wear it.
    EXPECT_TRUE(deck->HasNewEquipment(1, 0) && deck->HasNewEquipment(1, -1));
    EXPECT_FALSE(deck->HasNewEquipment(1, 1) || deck->HasNewEquipment(0, 0));
    // Deck 1 uses the same staff. That does not matter here, because decks do not take equipment
    // from each other.
    EXPECT_TRUE(deck->SetHeroEquipmentID(1, 0, 201));
    EXPECT_FALSE(deck->HasAvailableEquipment(1, -1)) << "he has only one";
}

TEST_F(CampaignTest, TakingOutAllCardsOfAHeroIsSaved) {
    StartCollection();
    Connect();
    const auto draft = Deck().StartDraftVersion();
    ASSERT_GT(draft->CardIDs.Get(101), 0);
    while (draft->CardIDs.Get(101) > 0) draft->RemoveCard(101);
    Deck().SaveToServer();
    // A deck that lost its last mage card still counts as changed. The shown version must not
    // bring the cards back while the reply is awaited.
    ASSERT_TRUE(Sent("a", "deck"));
    EXPECT_EQ(Deck().GetDisplayVersion().CardIDs.Get(101), 0);
}

TEST_F(CampaignTest, ADeckIsSavedOnceAndARefusalLeavesItAsItWas) {
    StartCollection();
    Connect();
    const auto draft = Deck().StartDraftVersion();
    // A second call continues the running draft instead of starting over and losing edits.
    EXPECT_EQ(Deck().StartDraftVersion(), draft);
    Deck().SaveToServer();
    EXPECT_EQ(Sent("a", "deck"), nullptr) << "nothing has changed";
    Deck().StartDraftVersion()->SetName("Second");
    Deck().SaveToServer();
    Deck().SaveToServer();
    ASSERT_TRUE(Sent("a", "deck"));
    // The edit was to the name, but the request carries the equipment as well.
    EXPECT_EQ(Sent("a", "deck")->QueryValues().Get("heq0"), "201,0,0");
    // Shown at once, before the server has agreed.
    EXPECT_EQ(Deck().GetDisplayVersion().Name, "Second");
    std::vector<std::string> shown;  // what a list of decks would show
    Campaign->ServerDeckUpdated.Add(
        [&] { shown.push_back(Deck().GetDisplayVersion().Name + (Deck().Saving ? ", saving" : "")); });
    Answer(R"({"error":"X","errortext":"no","errorShow":1})");
    Frames(2);
    // The refusal drops the draft and reports the old name once, no longer marked as saving.
    EXPECT_EQ(shown, std::vector<std::string>{"First"});
    Frames(2, 1);
    // Has to be answered first, or the next Answer would go to this question instead of the deck.
    AnswerWithoutNews();  // the client has asked whether its session is still valid
    Deck().StartDraftVersion()->SetName("Third");
    Deck().SaveToServer();
    Answer(R"({"deck":{"ID":1,"n":"Third","v":1,"hs":"11|0|0","cards":"101=1"}})");
    Frames(2);
    EXPECT_EQ(shown, (std::vector<std::string>{"First", "Third"}));
    EXPECT_FALSE(Deck().Work);
}

TEST_F(CampaignTest, HeroesKeepTheEquipmentThatAReplyLeavesOut) {
    StartCollection();
    Connect();
    const auto worn = [&] { return Deck().GetHeroEquipmentID(0, 0); };
    // A reply without any equipment. It must not be read as "nothing is worn"; the client has to
    // rely on what it sent itself.
    const std::string told = R"({"deck":{"ID":1,"n":"B","v":1,"hs":"11|13|0","cards":"101=2;104=1"},)"
                             R"("game":{"ID":12,"b":[0,0,9,9]}})";
    // Saves an edit, lets the server reply and returns the first hero's equipment as it was in the
    // request.
    const auto save = [&](const char* name, const std::function<void(ServerDeck&)>& edit) {
        Deck().StartDraftVersion()->SetName(name);
        edit(*Deck().Work);
        Deck().SaveToServer();
        const std::string sent = Sent("a", "deck")->QueryValues().Get("heq0");
        Answer(told);
        Frames(2);
        return sent;
    };
    EXPECT_EQ(save("B", [](ServerDeck&) {}), "201,0,0");
    EXPECT_EQ(worn(), 201);
    // The second save shows that the first reply did not empty the equipment behind the scenes.
    EXPECT_EQ(save("C", [](ServerDeck&) {}), "201,0,0");
    // Taking the staff off is a real change: zeros are sent, and the silent reply leaves it off.
    EXPECT_EQ(save("D", [](ServerDeck& deck) { deck.SetHeroEquipmentID(0, 0, 0); }), "0,0,0");
    EXPECT_EQ(worn(), 0);

    const auto edited = Deck().Copy();
    edited->SetHeroEquipmentID(0, 0, 201);
    // The edited copy is no draft of the deck. Its equipment reaches the deck because the battle
    // request has carried it.
    Hub->Battles.NewGameSingle(1, 1, 0, {}, edited.get());
    Answer(told);
    Frames(2);
    EXPECT_EQ(worn(), 201) << "the battle was started with the edited party";

    Section(R"("decks":[{"ID":1,"v":1,"hs":"11|13|0"}])");
    EXPECT_EQ(worn(), 201) << "this record leaves out the cards, too";
    // A section from the server is read differently from a reply to a save: if it lists the cards
    // but no equipment, the heroes wear none.
    Section(R"("decks":[{"ID":1,"v":1,"hs":"11|13|0","cards":"101=2"}])");
    EXPECT_EQ(worn(), 0) << "a complete record without equipment";
}

TEST_F(CampaignTest, DeckEditsOfTheLastRunAreSavedOrAFailureIsTold) {
    Connect();
    Rules->DeckSizeMaximum = 30;
    // Plays a restart of the client. The old campaign goes, and the hub has to point to the new
    // one before the section is read.
    const auto start = [&](const std::string& deck) {
        if (Campaign) engine::Destroy(*Campaign);
        Hub->ServerCampaign = Campaign = &engine::Object::Create("Campaign").Add<ServerCampaign>();
        Section(R"("heroes":[)" + Hero(11, "Mage") + "," + Hero(13, "Rogue") + R"(],"cards":[)" +
                Card(101, "a", 1, 9) + "," + Card(104, "a", 0, 2, "r") + R"(],"decks":[{"ID":1,"v":1,)" +
                deck + "}]");
    };
    const std::string before = R"("n":"First","hs":"11|0|0","cards":"101=2")";
    // A case with the defaults expects silence: no request and no message.
    struct Case {
        std::string Deck{};  // as the server has it at the next start
        bool IsSent = false;
        std::string Reply{};
        bool IsTold = false;
        std::string Cards = "101=3";
    };
    const Case cases[] = {
        {before, true, R"({"deck":{"ID":1,"n":"\"2\"; nd","v":1,"hs":"11|13|0","cards":"101=3"}})"},
        {before, true, R"({"error":"X","errortext":"no","errorShow":1})", true},
        // The reply was lost, and the server has added a card for the rogue.
        {R"("n":"\"2\"; nd","hs":"11|13|0","heq":[[0,0,0],[0,0,0],[0,0,0]],"cards":"104=1;101=3")"},
        // Another device has changed the deck, too: its cards in the first case, its name in the second.
        {R"("n":"First","hs":"11|0|0","cards":"101=1")", true,
         R"({"deck":{"ID":1,"n":"\"2\"; nd","v":1,"hs":"11|13|0","cards":"101=2"}})", false, "101=2"},
        {R"("n":"Elsewhere","hs":"11|0|0","cards":"101=2")", true,
         R"({"deck":{"ID":1,"n":"Elsewhere","v":1,"hs":"11|13|0","cards":"101=3"}})", true}};
    for (const Case& one : cases) {
        SCOPED_TRACE(one.Deck + one.Reply);
        start(before);
        const auto draft = Deck().StartDraftVersion();
        // Quotes, a semicolon and a space have to survive being stored and read again.
        draft->SetName("\"2\"; nd");
        draft->SetHeroID(1, 13);
        // The third copy of 101. A merge takes this as one more, so if the server has 1 by then, 2
        // are sent.
        draft->AddCard(101);
        // Two seconds, in which the draft is stored without being sent by hand.
        Frames(2, 1);
        // Emptied, so that what is found below was sent by the new start.
        Connector->Sent.clear();
        start(one.Deck);
        // In the third case the server has the edits already, and one card more. There is nothing
        // to send.
        ASSERT_EQ(Sent("a", "deck") != nullptr, one.IsSent);
        if (one.IsSent) {
            EXPECT_EQ(Sent("a", "deck")->QueryValues().Get("cards"), one.Cards);
            Answer(one.Reply);
        }
        Frames(2, 1);
        // The client may ask for its data again, and this has to be answered before the next case.
        if (Sent("a", "fullinfo")) AnswerWithoutNews();
        const auto told = Hub->Messages.GetMessage();
        EXPECT_EQ(told.has_value(), one.IsTold);
        // Marks the message as shown, so that the next case does not find it again.
        if (told) Hub->Messages.MessageShownCorrectly(*told);
        // One more restart shows that the draft was given up after success and failure alike and
        // does not come back.
        start(before);
        EXPECT_FALSE(Deck().Work) << "it is over";
    }
}

TEST_F(CampaignTest, ChangesOfTwoDevicesToAPartyAreMerged) {
    Connect();
    Rules->DeckSizeMaximum = 30;
    const auto start = [&](const char* deck) {
        if (Campaign) engine::Destroy(*Campaign);
        Hub->ServerCampaign = Campaign = &engine::Object::Create("Campaign").Add<ServerCampaign>();
        Section(R"("heroes":[)" + Hero(11, "Mage") + "," + Hero(12, "Mage") + "," + Hero(13, "Rogue") +
                R"(],"cards":[)" + Card(101, "a", 1, 9) + "," + Card(104, "a", 0, 2, "r") +
                R"(],"decks":[{"ID":1,"v":1,)" + deck + "}]");
    };
    start(R"("n":"First","hs":"11|12|0","cards":"101=2")");
    // This device adds one copy of 101 and touches nothing else.
    Deck().StartDraftVersion()->AddCard(101);
    Frames(2, 1);
    Connector->Sent.clear();
    // Meanwhile another device has changed the name, the second hero and the rogue's cards. These
    // come from the server, and the added copy makes 2 + 1 = 3.
    start(R"("n":"Elsewhere","hs":"11|13|0","cards":"101=2;104=2")");
    ASSERT_TRUE(Sent("a", "deck"));
    const auto& sent = Sent("a", "deck")->QueryValues();
    EXPECT_EQ(sent.Get("name") + " " + sent.Get("heroes") + " " + sent.Get("cards"),
              "Elsewhere 11,13,0 101=3,104=2");
}

TEST_F(CampaignTest, CardsThatTheWorkshopTakesFromAPartyStayOut) {
    Connect();
    Rules->DeckSizeMaximum = 30;
    StartCollection();
    // The workshop leaves one copy of 101. The draft begins afterwards and must start from this
    // number, not from the two copies at the start.
    Campaign->UpdateDeckCardsShort(engine::Json::Parse(R"([{"did":1,"cid":101,"nn":1}])"));
    Deck().StartDraftVersion()->AddCard(102);
    Deck().SaveToServer();
    ASSERT_TRUE(Sent("a", "deck"));
    EXPECT_EQ(Sent("a", "deck")->QueryValues().Get("cards"), "101=1,102=1,104=1");
}

TEST_F(CampaignTest, AMergedPartyKeepsToTheDeckRules) {
    struct Case {
        // Before is what both devices started from, Edited is the draft of this one, Now is what
        // the server has, and Merged is the expected result.
        const char *Before, *Edited, *Now, *Merged;
        bool HasLost = false;
    };
    StartCollection();
    // Small on purpose. In the third case 4 + 2 mage cards fill the six places exactly, and the
    // two cards of the absent rogue stay beside them.
    Rules->DeckSizeMaximum = 6;
    const auto read = [](const std::string& record) {
        auto deck = std::make_shared<ServerDeck>(1);
        deck->UpdateFromJSON(engine::Json::Parse("{\"ID\":1,\"n\":\"One\"," + record + "}"));
        return deck;
    };
    const char *plain = R"("hs":"11|12|0","cards":"101=2")", *none = R"("hs":"0|0|0","cards":"")";
    for (const Case& one :
         {// A deck takes at most four copies of a card.
          // Two more copies here and one more there would make five. The limit of four cuts this
          // without counting as a loss, since the player gets the four he wanted.
          Case{plain, R"("hs":"11|12|0","cards":"101=4")", R"("hs":"11|12|0","cards":"101=3")",
               R"("hs":"11|12|0","cards":"101=4")"},
          // Two mythic cards of a class at most.
          {plain, R"("hs":"11|12|0","cards":"101=2;102=1")", R"("hs":"11|12|0","cards":"101=2;103=2")",
           R"("hs":"11|12|0","cards":"101=2;103=2")", true},
          // Cards of a rogue who has left the deck take no room.
          {R"("hs":"11|12|0","cards":"101=2;104=2")", R"("hs":"11|12|0","cards":"101=4;104=2")",
           R"("hs":"11|12|0","cards":"101=2;102=2;104=2")", R"("hs":"11|12|0","cards":"101=4;102=2;104=2")"},
          // The player owns one staff.
          {plain, R"("hs":"11|12|0","heq":[[0,0,0],[201,0,0]],"cards":"101=2")",
           R"("hs":"11|12|0","heq":[[201,0,0]],"cards":"101=2")",
           R"("hs":"11|12|0","heq":[[201,0,0]],"cards":"101=2")", true},
          // Two devices put the staff into different places of one hero.
          {plain, R"("hs":"11|12|0","heq":[[201,0,0]],"cards":"101=2")",
           R"("hs":"11|12|0","heq":[[0,0,201]],"cards":"101=2")",
           R"("hs":"11|12|0","heq":[[0,0,201]],"cards":"101=2")", true},
          // A cleared party is not merged.
          {plain, R"("hs":"11|13|0","cards":"101=2")", none, none, true},
          {plain, none, R"("hs":"11|13|0","cards":"101=2")", R"("hs":"11|13|0","cards":"101=2")", true}}) {
        const auto before = read(one.Before), edited = read(one.Edited), now = read(one.Now);
        const DeckMerger changes(*before, *edited, *now);
        // Both sides are written out by the same function, so differences in how the records are
        // spelled do not matter.
        EXPECT_EQ(DeckMerger::Write(*changes.Merged()), DeckMerger::Write(*read(one.Merged)))
            << one.Edited << one.Now;
        // HasLost tells whether an edit had to give way, as 102 does when two copies of 103 have
        // taken the places for mythic cards.
        EXPECT_EQ(changes.HasLost(), one.HasLost) << one.Edited << one.Now;
    }
}

TEST_F(CampaignTest, APartyMovesToAnotherPlaceIfItsOwnWasTakenMeanwhile) {
    Connect();
    Rules->DeckSizeMaximum = 30;
    const auto start = [&](const char* decks) {
        if (Campaign) engine::Destroy(*Campaign);
        Hub->ServerCampaign = Campaign = &engine::Object::Create("Campaign").Add<ServerCampaign>();
        Section(R"("heroes":[)" + Hero(11, "Mage") + R"(],"cards":[)" + Card(101, "a", 1, 9) +
                R"(],"decks":[)" + decks + "]");
    };
    start("");
    // Place 2 is free at this time, so the draft begins from an empty deck.
    Campaign->Decks.Get(2)->StartDraftVersion()->SetHeroID(0, 11);
    Frames(2, 1);
    Connector->Sent.clear();
    // After the restart a stranger's deck is in place 2. The draft is not merged into it.
    start(R"({"ID":2,"n":"Elsewhere","v":1,"hs":"11|0|0","cards":"101=2"})");
    ASSERT_TRUE(Sent("a", "deck"));
    EXPECT_EQ(Sent("a", "deck")->QueryValues().Get("deckID"), "1") << "the next free one";
}

TEST_F(CampaignTest, NewCardsMarkTheDecksThatMayUseThem) {
    Rules->DeckSizeMaximum = 50;
    StartCollection();
    EXPECT_FALSE(Deck().NewCards) << "what was there at the start is no news";
    // The count rises from 9 to 10, but a card that the player had already is not new.
    Section("\"cards\":[" + Card(101, "a", 1, 10) + "]");
    EXPECT_FALSE(Campaign->Cards.Get(101)->New);
    // A mage's card and a rogue's weapon, one for each of the two heroes in the deck.
    Section("\"cards\":[" + Card(105, "a", 1, 1) + "," + Card(202, "w", 1, 1, "r") + "]");
    EXPECT_TRUE(Deck().NewCards && Deck().NewEquipment && Deck().EmptyEquipment);
    // A second has to pass, so that the view comes later than the cards. The same holds before the
    // next card is won.
    engine::World::Instance().Frame(1);
    Campaign->MarkDeckAsViewed(1);
    EXPECT_FALSE(Deck().NewCards || Deck().NewEquipment);
    EXPECT_TRUE(Deck().EmptyEquipment) << "the rogue has no weapon";

    engine::World::Instance().Frame(1);
    const std::string won = "\"cards\":[" + Card(106, "a", 1, 2) + "]";
    Section(won + R"(,"decks":[{"ID":1,"v":1,"hs":"11|13|0","cards":"106=2"}])");
    EXPECT_FALSE(Deck().NewCards) << "it has them already";
    // The deck uses one of the two copies, so there is one it might still take.
    Section(R"("decks":[{"ID":1,"v":1,"hs":"11|13|0","cards":"106=1"}])");
    EXPECT_TRUE(Deck().NewCards);
    Campaign->MarkDeckAsViewed(1);

    const auto cleared = Deck().StartDraftVersion();
    cleared->ClearDeck();
    EXPECT_TRUE(cleared->IsEmpty());
    EXPECT_EQ(cleared->LastViewed, Deck().LastViewed) << "what he has seen is not new again";
    Campaign->UpdateDeckFull(engine::Json::Parse(R"({"ID":1,"v":1,"hs":"11|13|0","cards":"101=2"})"));
    EXPECT_FALSE(Deck().NewCards) << "nor in the deck as the server has saved it";
}

TEST_F(CampaignTest, HeroesRecoverWhenTheirTimeIsUpEvenSeveralAtOnce) {
    StartCollection();
    std::vector<std::string> well;
    Campaign->ServerHeroUpdated.Add([&](ServerHero& hero) { well.push_back(hero.Name); });
    Section(R"("heroes":[)" + Hero(11, "Mage", R"(,"i":3,"it":10)") + "," +
            Hero(12, "Mage", R"(,"i":3,"it":10)") + "," + Hero(13, "Rogue", R"(,"i":3,"it":60)") + "]");
    // Reading the section reports the heroes, too. Those reports are not the ones wanted here.
    well.clear();
    Campaign->Host().SetActive(true);
    // One long frame of 30 seconds passes the end for both mages at once, and neither may be
    // missed. The rogue needs 60.
    Frames(1, 30);  // the game was paused
    Frames(1);
    EXPECT_EQ(well, (std::vector<std::string>{"H11", "H12"}));
    EXPECT_EQ(Campaign->GetServerHero(12)->Injuries, 0);
    Frames(2, 40);
    // Another 80 seconds bring the rogue, while the mages are not reported again.
    EXPECT_EQ(well.size(), 3u);
}

TEST_F(CampaignTest, TheFourthHeroIsExplained) {
    struct View : GameView {
        std::vector<HelpTrigger> Explained{};
        void RegisterHelpTrigger(HelpTrigger trigger) override { Explained.push_back(trigger); }
    } view;
    GameView::Use(&view);
    StartCollection();
    std::vector<std::string> updated;
    Campaign->ServerHeroUpdated.Add([&](ServerHero& hero) { updated.push_back(hero.Name); });
    EXPECT_TRUE(view.Explained.empty());
    // One new hero beside a known one: this makes four. The first three came together and were not
    // explained.
    Section(R"("heroes":[)" + Hero(14, "Archer") + "," + Hero(11, "Mage") + "]");
    Section(R"("heroes":[)" + Hero(15, "Priest") + "]");
    // The fifth hero adds nothing, as the explanation is given once.
    EXPECT_EQ(view.Explained, std::vector{HelpTrigger::HeroNew});
    EXPECT_EQ(updated, (std::vector<std::string>{"H14", "H11", "H15"}));
    // The view lives on the stack and must be withdrawn before the test returns.
    GameView::Use(nullptr);
}

TEST_F(CampaignTest, TheServerIsAskedForRewardsEveryTenMinutes) {
    Connect();
    Hub->ServerCampaign = Campaign = &engine::Object::Create("Campaign").Add<ServerCampaign>();
    // Nothing is asked after 598 seconds, but 3 more pass the ten minutes. Each call needs a
    // number that was not sent before, because Sent also finds older packages.
    const auto poll = [&](const char* newestKnown, const char* reply) {
        Frames(1, 598);
        EXPECT_EQ(Sent("lastID", newestKnown), nullptr);
        Frames(1, 3);
        ASSERT_NE(Sent("lastID", newestKnown), nullptr);
        Answer(reply);
        Frames(2);
    };
    Section(R"("rewards":[{"ID":9},{"ID":8}])");
    Section(R"("rewards":[])");
    Section(R"("rewards":[{"ID":12}])");  // 10 and 11 are rewards of other players
    Frames(1, 601);
    // Reward 15 comes on another way while the question is out. It must not raise the known
    // number, or 13 and 14 could be missed.
    Section(R"("rewards":[{"ID":15}])");
    Answer(R"({"error":"X"})");  // shown nowhere; the client asks again at the usual time
    Frames(1, 601);
    EXPECT_EQ(Connector->Sent.back()->QueryValues().Get("lastID"), "12") << "it may have told of another one";
    // The reply names 15 as the newest, and now the next question starts from there.
    Answer(R"({"lr":15,"rewards":[{"ID":14},{"ID":15}]})");
    Frames(2);
    poll("15", R"({"rewards":[{"ID":17,"rw":[]}]})");
    EXPECT_TRUE(Campaign->Rewards.Has(17));
    // The reply before had no lr, so the client starts again from 0, even though it has received
    // reward 17.
    poll("0", "{}");
}

TEST_F(CampaignTest, TheClanIsLoadedAgainWhenTheChatContradictsIt) {
    Connect();
    // Tells whether the news led to a request. It is refused at once, so that the next piece of
    // news finds no request under way.
    const auto asks = [&](const std::function<void()>& news) {
        const size_t sent = Connector->Sent.size();
        news();
        const bool asked = Connector->Sent.size() > sent;
        if (asked) {
            EXPECT_EQ(Sent("types", "clan"), Connector->Sent.back().get());
            Campaign->RefreshClan();
            EXPECT_EQ(Connector->Sent.size(), sent + 1) << "once at a time";
            Answer(R"({"error":"X"})");
            Frames(2);
        }
        return asked;
    };
    const auto inChannels = [&](bool own, bool any) {
        return asks([&, own, any] { Campaign->ChatChannelsUpdated(own, any); });
    };
    EXPECT_FALSE(inChannels(false, true)) << "his data is not there yet";
    // With rules and recipes read as well, a missing clan is a real contradiction and not just
    // data still to come.
    Hub->InfoLoaded = Hub->RulesLoaded = Hub->CraftLoaded = true;
    EXPECT_TRUE(inChannels(false, true));
    EXPECT_FALSE(inChannels(false, false));
    // Without a clan there is no list of members that the writers could contradict.
    EXPECT_FALSE(asks([&] { Campaign->ClanMembersWrote({1, 2, 3}); }));

    Campaign->UpdateClan(engine::Json::Parse(R"({"ID":7,"ms":{"55":{"un":"Ann"}}})"));
    // The player is in a channel of some clan, but not of the one he is known to be in.
    EXPECT_TRUE(inChannels(false, true));
    EXPECT_FALSE(inChannels(true, true));
    Campaign->UpdateAreas(engine::Json::Parse(R"([{"ID":20,"type":"Clan"},{"ID":6,"type":"Main"}])"));
    Campaign->UpdateClan(engine::Json::Parse(R"({"leave":1})"));
    EXPECT_EQ(Campaign->Clan, nullptr);
    EXPECT_TRUE(Campaign->GetArea(20)) << "he may join a clan again";

    EXPECT_TRUE(inChannels(false, true));
    EXPECT_FALSE(inChannels(false, true)) << "both stay with their word";
    // 31 seconds are enough for a second question about the same contradiction. After another 31
    // the client still waits.
    Frames(1, 31);
    EXPECT_TRUE(inChannels(false, true));
    Frames(1, 31);
    EXPECT_FALSE(inChannels(false, true)) << "less and less often";
}

TEST_F(CampaignTest, UnknownWritersInTheClanChannelReloadTheClan) {
    struct Clansman : ChatPlayer {
        int32_t ClanID() const override { return 7; }
    } player;
    ChatPlayer::Use(&player);
    Connect();
    auto& chat = engine::Object::Create("Chat").Add<ChatNetwork2>();
    Campaign = &engine::Object::Create("Campaign").Add<ServerCampaign>();
    Frames();
    Campaign->UpdateClan(engine::Json::Parse(R"({"ID":7,"ms":{"55":{"un":"Ann"}}})"));
    const auto write = [&](const char* channel, const std::vector<int32_t>& users) {
        ChatClient::Messages messages;
        for (const int32_t user : users) {
            messages.push_back(std::make_shared<ChatMsg>());
            messages.back()->UserID = user;
            // Users below 1 stand for the server itself.
            messages.back()->ServerMessage = user < 1;
        }
        chat.SubscribeChatMessageReceived.Raise(true, {{channel, messages}}, messages);
        return Sent("types", "clan") != nullptr;
    };
    // The order matters: Sent finds older requests, so the case that leads to one has to come
    // last. Strangers in channel P say nothing about the clan.
    EXPECT_FALSE(write("P", {1, 2}));
    // A single unknown writer is not enough to ask. The two server messages in the next call are.
    EXPECT_FALSE(write("C7", {55, 55, 1}));
    EXPECT_TRUE(write("C7", {55, 0, 0})) << "the server tells who has come and gone";
    ChatPlayer::Use(nullptr);
}

TEST_F(CampaignTest, ASectionReplacesMoneyAndBattlesButKeepsOtherRecords) {
    StartCollection();
    // Battle 41 has 5 seconds left and card 301 has 9. The section names no heroes, and the three
    // from the start stay.
    Section(R"("gameID":41,"gxt":[[41,5]],"gcs":[{"ID":301,"t":9,"c":)" + Card(301, "a", 0, 1) + "}]");
    EXPECT_TRUE(Campaign->GetGlobalCard(301));
    EXPECT_EQ(Campaign->Gold, 100);
    EXPECT_EQ(Campaign->Heroes.size(), 3u);
    EXPECT_EQ(Campaign->CurrentGameID(), 41);
    Frames(1, 6);
    // An expired battle gives -1.
    EXPECT_EQ(Campaign->CurrentGameID(), -1);
    Section(R"("gameID":42)");
    EXPECT_EQ(Campaign->CurrentGameID(), 42) << "the time of the battle before was over, not this one's";
    Frames(1, 6);
    // Two waits of 6 seconds make 12, which is past the 9 of the card.
    EXPECT_FALSE(Campaign->GetGlobalCard(301)) << "its time is over";
    // Zero seconds end the battle at once, and -1 means that it has no limit.
    Campaign->UpdateCurrentGames(42, 0);
    EXPECT_EQ(Campaign->CurrentGameID(), -1);
    Campaign->UpdateCurrentGames(42, -1);
    EXPECT_EQ(Campaign->CurrentGameID(), 42);
    Section(R"("tr":{})", "0");
    // A section without a battle gives 0, unlike the -1 of an expired one.
    EXPECT_EQ(Campaign->CurrentGameID(), 0);
    EXPECT_EQ(Campaign->Gold, 0);
}

TEST_F(CampaignTest, RecipesNameTheirIngredientsAndRewardsKeepTheirPlaces) {
    StartCollection();
    ServerRecipes recipes;
    recipes.UpdateFromJSON(engine::Json::Parse(R"({"cards":{"global":[)" + Card(101, "a", 1, 0) +
                                               R"(]},"resources":[)" + Card(301, "a", 0, 0) + "," +
                                               Card(302, "a", 0, 0) + R"(],
        "rules":{"ability":{"basecard":301,"classcard":{"mage":302},"basecost":[1,2],"classcost":[1,5]},
                 "equip":{"goldcost":[10,20]},"dismantle":{"ability":[3,4]}},
        "recipes":[{"ID":201,"in":[[101,2],[999,1]]}]})"));
    EXPECT_EQ(Campaign->GetCardCount(101), 9) << "the page tells nothing of what he owns";
    const auto numbers = [&](int card) {
        std::string text;
        for (const auto& part : recipes.GetCardRecipe(*Campaign->Cards.Get(card)))
            text += fmt::format("{}x{} ", part->CardID, part->NumberRequired);
        return text;
    };
    // Card 101 has rarity 1, so the second number of each cost list counts: 5 of the mage's card
    // 302 and 2 of the base card 301.
    EXPECT_EQ(numbers(101), "302x5 301x2 ");
    // Gold appears as a part with card 0, and its amount is again the second in the list. The
    // ingredient 999 is unknown and left out.
    EXPECT_EQ(numbers(201), "0x20 101x2 ");
    EXPECT_EQ(recipes.GetDismantleAmount(Campaign->Cards.Get(101).get()), 4);
    EXPECT_EQ(recipes.GetDismantleAmount(Campaign->Cards.Get(102).get()), 0) << "beyond the list";

    ServerReward reward;
    reward.UpdateFromJSON(engine::Json::Parse(
        R"({"ID":7,"rw":[{"t":"gold","v":100,"a":1},{"t":"nobody knows"},{"t":"gems","v":5}]})"));
    // The second record has one item. It updates the first place, and the others keep theirs, with
    // the unknown reward as a null that holds its position.
    reward.UpdateFromJSON(engine::Json::Parse(R"({"ID":7,"rw":[{"t":"gold","v":100,"a":0}]})"));
    ASSERT_EQ(reward.Cards.size(), 3u);
    EXPECT_EQ(reward.Cards[0]->Number, 0);
    EXPECT_EQ(reward.Cards[1], nullptr);
    EXPECT_EQ(reward.Cards[2]->Number, 1) << "one piece, if nobody says how many";
}

// The client reads the player's money and cards only after it has read the rules and the recipes.
TEST_F(CampaignTest, RulesAndRecipesAreReadDespiteDamagedLists) {
    // Four lists are a plain number here, one in the rules and three in the recipes. Each may log
    // one exception, and what stands beside or after them is still read.
    ExpectedLog::AllowExceptions(4);
    Rules->UpdateFromJSON(engine::Json::Parse(R"({"challlenge":{"types":5},"clan_max_members":50})"));
    EXPECT_TRUE(Rules->Loaded);
    EXPECT_EQ(Rules->ClanMaxMembers, 50);

    ServerRecipes recipes;
    recipes.UpdateFromJSON(
        engine::Json::Parse(R"({"cards":{"global":5,"other":[)" + Card(101, "a", 1, 0) +
                            R"(]},"resources":5,"rules":{"upgrade":{"time":[7]}},"recipes":5,"pack":[)" +
                            Card(101, "a", 1, 0) + "]}"));
    EXPECT_EQ(recipes.CraftingCards["other"].size(), 1u);
    EXPECT_EQ(recipes.TimeToCraftUpgrade, std::vector{7});
    EXPECT_EQ(recipes.CardsPack.size(), 1u);
}

TEST_F(CampaignTest, SkippedTimeCostsWholeGems) {
    Rules->UpdateFromJSON(
        engine::Json::Parse(R"({"skip_craft0":4,"skip_craft1":2,"clan_ranks":["L","O","M"]})"));
    // An hour and a half at one gem per hour is rounded up to 2.
    EXPECT_EQ(ServerRules::GemCostToSkip(5400, 1), 2);
    EXPECT_EQ(ServerRules::GemCostToSkip(0, 1), 0);
    // As a float, 0.1 is slightly more than a tenth. Ten hours must still cost 1 and not be
    // rounded up to 2.
    EXPECT_EQ(ServerRules::GemCostToSkip(36000, 0.1F), 1);
    // The first hour costs 4 and further time 2 per hour: 4 + 0.5 * 2 = 5. Half an hour costs half
    // of 4.
    EXPECT_EQ(Rules->GemCostToSkipCraft(5400), 5);
    EXPECT_EQ(Rules->GemCostToSkipCraft(1800), 2);
    // The rules sent here name no deck size, so this is the value without one.
    EXPECT_EQ(Rules->DeckSizeMaximum, 999);
    // A rank may give its own rank and those after it in the list; an unknown rank may give none.
    EXPECT_EQ(Rules->GetPromoteRanks("O"), (std::vector<std::string>{"O", "M"}));
    EXPECT_TRUE(Rules->GetPromoteRanks("X").empty());
}

}  // namespace
