/*
 * Plays the same player on two devices and checks what becomes of edits that the server has not
 * yet taken. A test edits the party, the keep or the clan on this device, changes a Things value
 * in place of the other device, and calls Start, which builds new campaign and war records from
 * those values. What the player then sees, the orders in Connector->Sent and the waiting message
 * show how the two changes were merged. Later tests cover answers without cards, refused orders
 * and the change of session, which is set through Network->SharedID.
 */
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerCard.h"
#include "state/war/ServerWar.h"
#include "support/Hub.h"

#include <fmt/format.h>

#include <functional>

namespace {

// What the tests change on either device, with the values that the server has at first.
struct Things {
    // The texts go into the JSON as they stand. Heroes lists three places with 0 for an empty one,
    // and "101=2" means two copies of card 101.
    std::string Name = "First", Heroes = "11|12|0", Cards = "101=2";
    int KeepCard = 12, KeepParty = 1, Lent = 11, Clan = 3;
    std::string Message = "Hi", Invite = "open";
};

class TwoDevicesTest : public HubTest {
  protected:
    void SetUp() override {
        HubTest::SetUp();
        Connect();
        // The largest party in these tests has four cards (101=3,102=1), so this limit never
        // decides a result.
        Rules->DeckSizeMaximum = 30;
    }
    // Starts the game on this device while the server has the values of `now`.
    void Start(const Things& now) {
        // SetUp makes no war record, so War is still null at the first Start of a test.
        if (War) engine::Destroy(War->Host());
        engine::Destroy(*Campaign);
        Frames();
        // Nothing reads these answers: the records that sent the requests are gone.
        for (size_t n = 0; n < Connector->Sent.size(); ++n)
            if (Connector->Sent[n]->Active) Connector->AnswerWithoutNews(n);
        Frames();
        // Tests count and search the requests after a start, so those of the previous run must not
        // remain in the list.
        Connector->Sent.clear();
        Hub->ServerCampaign = Campaign = &engine::Object::Create("Campaign").Add<ServerCampaign>();
        Hub->ServerWar = War = &engine::Object::Create("War").Add<ServerWar>();
        const auto hero = [](int id, const char* type) {
            return fmt::format(R"({{"ID":{},"n":"H","hc":"{}","l":5,"stats":"1|1|1|1|1|1|0|1|1|1"}})", id,
                               type);
        };
        const auto card = [](int id, const char* type) {
            return fmt::format("\"{0}|{0}|Card|{1}|0|c|1|0|1|m|No|0|Self||0|||0|0|||||||9|0||0\"", id, type);
        };
        // One section serves both records. It has a single party, with ID 1, and knows the heroes
        // 11 to 13 and the cards 101 and 102, so edits should keep to these IDs. The keep gets
        // just one card, in the first place of wMods.
        const engine::Json section = engine::Json::Parse(fmt::format(
            R"({{"ds":9,"clanHeroID":{},"heroes":[{},{},{}],"cards":[{},{}],"decks":[{{"ID":1,"v":1,"n":"{}","hs":"{}","cards":"{}"}}],
                "wDeck":{},"wLvl":40,"wMods":[{}]}})",
            now.Lent, hero(11, "Mage"), hero(12, "Mage"), hero(13, "Mage"), card(101, "a|a|ab"),
            card(102, "a|a|ab"), now.Name, now.Heroes, now.Cards, now.KeepParty, now.KeepCard));
        Campaign->UpdateFromJSON(section, false);
        War->UpdateFromJSON(section);
        Campaign->UpdateClan(engine::Json::Parse(
            fmt::format(R"({{"ID":{},"name":"Owls","desc":"","msg":"{}","invite":"{}","rws":"0"}})", now.Clan,
                        now.Message, now.Invite)));
        // After these frames the orders for edits of the previous run have been sent and any
        // message is waiting, so callers can check both right after Start.
        Frames(2, 1);
    }
    // The values that the player sees.
    std::string Shown() const {
        // Reads the edited side of each record and not the server's values, so a kept edit shows
        // before it is confirmed. The untouched Things give "First 11,12,0 101=2; 12 1 11; Hi
        // Open": the party, then the keep's card, the keep's party and the lent hero, then the
        // clan.
        const ServerDeck& deck = Campaign->Decks.Get(1)->GetDisplayVersion();
        const ClanEdits::Rules clan = Campaign->ClanEdits.Shown();
        return fmt::format("{} {},{},{} {}; {} {} {}; {} {}", deck.Name, deck.HeroIDs[0], deck.HeroIDs[1],
                           deck.HeroIDs[2], deck.ToString(), War->DefenseTemp.DefenseModCards[0],
                           War->DefenseTemp.DefenseDeck, Campaign->ClanEdits.LentHero(), clan.Message,
                           engine::EnumName(clan.Invite));
    }
    // Changes go into the draft of the party. They outlive a restart even if SaveToServer was not
    // called, which the table of cases below relies on.
    ServerDeck& Party() const { return *Campaign->Decks.Get(1)->StartDraftVersion(); }
    void Guard(int card) const {
        War->DefenseTemp.DefenseModCards[0] = card;
        War->SaveDefenseSetup();
    }
    // The second argument is the message that the edit started from. It has to match the default
    // in Things, or the edit would seem to rest on other words.
    void Write(const std::string& message) const { Campaign->ClanEdits.SetMessage(message, "Hi"); }

    ServerWar* War = nullptr;
};

// The player has changed something on this device without a connection, and closed the game. In most cases
// another device has made a change since then.
TEST_F(TwoDevicesTest, NothingIsOverwrittenInSilence) {
    // Here is the edit on this device and There the change to the server's values before the next
    // start. Stands is the expected text of Shown, IsTold whether a message must wait for the
    // player, and Orders how many requests the second start sends.
    struct Case {
        const char* Story;
        std::function<void()> Here;
        std::function<void(Things&)> There;
        const char* Stands;
        bool IsTold = false;
        int Orders = 1;
    };
    const auto nothing = [](Things&) {};
    // Changes to different values are merged and sent: with one more copy of 101 here and 102=1
    // there, the party becomes 101=3,102=1. If both devices changed the same value, the server's
    // stands, nothing is sent and the player is told. An edit that the server already has needs
    // neither an order nor a message. Clearing a party counts as one change against all of its
    // contents, in both directions.
    const Case cases[] = {
        {"a name", [&] { Party().SetName("Mine"); }, nothing, "Mine 11,12,0 101=2; 12 1 11; Hi Open"},
        {"a name, which had arrived", [&] { Party().SetName("Mine"); },
         [](Things& now) { now.Name = "Mine"; }, "Mine 11,12,0 101=2; 12 1 11; Hi Open", false, 0},
        {"two names", [&] { Party().SetName("Mine"); }, [](Things& now) { now.Name = "Theirs"; },
         "Theirs 11,12,0 101=2; 12 1 11; Hi Open", true, 0},
        {"a name and a hero", [&] { Party().SetName("Mine"); }, [](Things& now) { now.Heroes = "11|13|0"; },
         "Mine 11,13,0 101=2; 12 1 11; Hi Open"},
        {"cards", [&] { Party().AddCard(101); }, [](Things& now) { now.Cards = "101=2;102=1"; },
         "First 11,12,0 101=3,102=1; 12 1 11; Hi Open"},
        {"one place for two heroes", [&] { Party().SetHeroID(2, 13); },
         [](Things& now) { now.Heroes = "11|12|14"; }, "First 11,12,14 101=2; 12 1 11; Hi Open", true, 0},
        {"cleared here, worked on there", [&] { Party().ClearDeck(); },
         [](Things& now) { now.Name = "Nine Lives"; }, "Nine Lives 11,12,0 101=2; 12 1 11; Hi Open", true, 0},
        {"worked on here, cleared there", [&] { Party().AddCard(101); },
         [](Things& now) { now = {.Name = "", .Heroes = "0|0|0", .Cards = ""}; }, " 0,0,0 ; 12 1 11; Hi Open",
         true, 0},
        {"the keep's card", [&] { Guard(7); }, nothing, "First 11,12,0 101=2; 7 1 11; Hi Open"},
        {"two of them", [&] { Guard(7); }, [](Things& now) { now.KeepCard = 8; },
         "First 11,12,0 101=2; 8 1 11; Hi Open", true, 0},
        {"its card and its party", [&] { Guard(7); }, [](Things& now) { now.KeepParty = 2; },
         "First 11,12,0 101=2; 7 2 11; Hi Open"},
        {"two parties", [&] { War->SaveDefenseDeck(2); }, [](Things& now) { now.KeepParty = 3; },
         "First 11,12,0 101=2; 12 3 11; Hi Open", true, 0},
        {"the lent hero", [&] { Campaign->ClanEdits.Lend(12); }, nothing,
         "First 11,12,0 101=2; 12 1 12; Hi Open"},
        {"two lent heroes", [&] { Campaign->ClanEdits.Lend(12); }, [](Things& now) { now.Lent = 13; },
         "First 11,12,0 101=2; 12 1 13; Hi Open", true, 0},
        {"the clan's words and its rule", [&] { Write("Mine"); }, [](Things& now) { now.Invite = "closed"; },
         "First 11,12,0 101=2; 12 1 11; Mine Closed"},
        {"two words", [&] { Write("Mine"); }, [](Things& now) { now.Message = "Theirs"; },
         "First 11,12,0 101=2; 12 1 11; Theirs Open", true, 0},
        {"words to a clan that he has left", [&] { Write("Mine"); }, [](Things& now) { now.Clan = 4; },
         "First 11,12,0 101=2; 12 1 11; Hi Open", true, 0}};
    for (const Case& one : cases) {
        SCOPED_TRACE(one.Story);
        Things now;
        Start(now);
        one.Here();
        Frames(2, 1);
        one.There(now);
        Start(now);
        EXPECT_EQ(Shown(), one.Stands);
        // Stops the whole test on a wrong count, since the answer below needs a request that is
        // waiting.
        ASSERT_EQ(Connector->Sent.size(), size_t(one.Orders));
        const auto told = Hub->Messages.GetMessage();
        EXPECT_EQ(told.has_value(), one.IsTold);
        // All cases share one hub, so a message that stayed would be taken for that of the next
        // case.
        if (told) Hub->Messages.MessageShownCorrectly(*told);
        if (one.Orders > 0) Answer(R"({"deck":{"ID":1,"n":"Mine","v":1,"hs":"11|12|0","cards":"101=2"}})");
        Frames(2, 1);
        // The values in `now` still lack the edit, as if the order had had no effect. Even so, the
        // edit must not be sent or reported a second time.
        Start(now);
        EXPECT_TRUE(Connector->Sent.empty()) << "once is enough";
    }
}

TEST_F(TwoDevicesTest, ARenamedPartyKeepsTheCardsThatTheAnswerLeavesOut) {
    Start({});
    // The second round goes on from the first without a new start. It also adds a card, so the
    // party has to keep its own 101=2,102=1 when the answer has no list of cards.
    for (const char* name : {"Wolves", "Bears"}) {
        Party().SetName(name);
        if (*name == 'B') Party().SetCardNumber(102, 1);
        Campaign->Decks.Get(1)->SaveToServer();
        Frames();
        Answer(fmt::format(R"({{"deck":{{"ID":1,"n":"{}","v":1,"hs":"11|12|0"}}}})", name));
        Frames(2);
        const ServerDeck& party = *Campaign->Decks.Get(1);
        EXPECT_EQ(party.Name, name);
        EXPECT_EQ(party.ToString(), *name == 'B' ? "101=2,102=1" : "101=2");
    }
}

// The server refuses the order because another device has changed the party since.
TEST_F(TwoDevicesTest, AnOutdatedEditIsMergedBeforeItIsSentAgain) {
    Start({});
    Party().SetName("Mine");
    Campaign->Decks.Get(1)->SaveToServer();
    Answer(R"({"error":"BEHIND","errortext":"Look again.","errorShow":1})");
    Frames(2);
    EXPECT_EQ(Campaign->Decks.Get(1)->GetDisplayVersion().Name, "Mine");
    // The refusal makes the campaign ask for the current values first. The edit waits until these
    // have come.
    ASSERT_EQ(Connector->Sent.back()->QueryValues().Get("a"), "fullinfo");
    Campaign->UpdateFromJSON(
        engine::Json::Parse(R"({"decks":[{"ID":1,"v":1,"n":"First","hs":"11|13|0","cards":"101=2"}]})"),
        false);
    AnswerWithoutNews();
    Frames(2);
    ASSERT_TRUE(Sent("a", "deck"));
    EXPECT_EQ(Sent("a", "deck")->QueryValues().Get("name"), "Mine");
    // The name is from this device and hero 13 from the other one. Sending the old 11,12,0 would
    // undo the other device's change.
    EXPECT_EQ(Sent("a", "deck")->QueryValues().Get("heroes"), "11,13,0");
    EXPECT_FALSE(Hub->Messages.GetMessage());
}

// A server may have forgotten the session without saying so.
TEST_F(TwoDevicesTest, ARefusedEditIsSentOnceMoreInTheNextSession) {
    // After this error the party shows the server's name again, although the edit itself is kept
    // for a later session.
    const auto refuse = [&] {
        Answer(R"({"error":"1","errortext":"Please sign in again.","errorShow":1})");
        Frames(2);
        EXPECT_EQ(Campaign->Decks.Get(1)->GetDisplayVersion().Name, "First");
    };
    // Under "ab12" the refused name is not sent again at the next start; under "cd34" it is.
    for (const char* next : {"ab12", "cd34"}) {
        Start({});
        Party().SetName("Mine");
        Campaign->Decks.Get(1)->SaveToServer();
        refuse();
        Network->SharedID = next;
        Start({});
        EXPECT_EQ(Sent("a", "deck") != nullptr, next == std::string("cd34"));
    }
    EXPECT_EQ(Sent("a", "deck")->QueryValues().Get("name"), "Mine");
    // This is the second refusal of the same edit, so a further session must not bring it back.
    refuse();
    Network->SharedID = "ef56";
    Start({});
    EXPECT_EQ(Sent("a", "deck"), nullptr) << "it is not to be had";
}

TEST_F(TwoDevicesTest, TheNextSessionSendsARefusedEditTogetherWithLaterOnes) {
    Start({});
    Party().SetName("Mine");
    Campaign->Decks.Get(1)->SaveToServer();
    Answer(R"({"error":"1","errortext":"Please sign in again.","errorShow":1})");
    Frames(2);
    Sent("a", "deck");
    // Places count from 0, so 11,12,0 becomes 11,12,13. This order gets no answer before the
    // restart, and the next session has to send the refused name and the new hero in one order.
    Party().SetHeroID(2, 13);
    Campaign->Decks.Get(1)->SaveToServer();
    Network->SharedID = "cd34";
    Start({});
    const auto* order = Sent("a", "deck");
    ASSERT_TRUE(order);
    EXPECT_EQ(order->QueryValues().Get("name"), "Mine");
    EXPECT_EQ(order->QueryValues().Get("heroes"), "11,12,13");
}

}  // namespace
