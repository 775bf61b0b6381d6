/*
 * Checks how ServerWar reads the defence from the server, saves the player's edits to it, and
 * reports raids, card rewards and the price of refills. Read feeds it server values: Defense holds
 * what the server has, while DefenseTemp is the copy that the player edits. SaveDefenseSetup and
 * SaveDefenseDeck ask for a save, and the request goes out during the following frames. Several
 * tests let news arrive between an edit and its answer, because that is where an edit could get
 * lost.
 */
#include "state/cards/ServerCard.h"
#include "state/quests/ServerQuests.h"
#include "state/war/ServerWar.h"
#include "support/CardTexts.h"
#include "support/ExpectedLog.h"
#include "support/Hub.h"

namespace {

class WarTest : public HubTest {
  protected:
    void SetUp() override {
        HubTest::SetUp();
        Connect();
        War = &engine::Object::Create("War").Add<ServerWar>();
        Hub->ServerWar = War;
        // The player owns a battlefield with places for two landmarks, an ally and a banner, and two cards
        // for these places: a landmark and a banner.
        Own(40, "wl|w|le", "wa=1;wl=2");
        Own(12, "wm|w|la", "");
        Own(7, "wb|w|ba", "");
    }
    void Own(int id, const std::string& types, const std::string& mods) {
        // The types must consist of three parts with bars between them, since they fill three
        // fields of the card's text. Calling this again with the same ID replaces the card, which
        // a later test uses to turn landmark 12 into an ally.
        const std::string text = std::to_string(id) + "|" + std::to_string(id) + "|Card|" + types +
                                 "|0|x|2|0|0|x|No|0|Self||0|" + mods + "||0|0|||||||1|0||0";
        Campaign->Cards.Set(id, std::make_shared<ServerCard>(TextNode(text)));
    }
    // The addition has to be empty or start with a comma. It may repeat a key of the base text, in
    // which case the later value counts: a "wRank" of 9 replaces the 3.
    void Read(const std::string& more) {
        War->UpdateFromJSON(engine::Json::Parse(
            R"({"wRank":3,"wDL":3600,"wDeck":1,"wLvl":40,"wMods":[12,0,7])" + more + "}"));
    }

    ServerWar* War = nullptr;
};

TEST_F(WarTest, TheBattlefieldDecidesThePlaces) {
    using enum DetailedCardType;
    // Battlefield 40 has the mods "wa=1;wl=2", which give two landmarks and one ally; the place
    // for a banner comes on top of these. The server's three cards are filled up with 0 to match
    // the four places.
    Read("");
    EXPECT_EQ(War->Defense.DefenseModTypes,
              (std::vector<DetailedCardType>{WarLandmark, WarLandmark, WarAlly, WarBanner}));
    EXPECT_EQ(War->Defense.DefenseModCards, (std::vector<int32_t>{12, 0, 7, 0}));
    EXPECT_FALSE(War->Defense.IsValid());  // a banner where an ally should stand
    // Empty places are allowed, so moving the banner to the last place is enough to make the
    // defence valid.
    War->DefenseTemp.DefenseModCards = {12, 0, 0, 7};
    EXPECT_TRUE(War->DefenseTemp.IsValid());
    EXPECT_FLOAT_EQ(War->WarWeeklyDeadline->Remaining(), 3600);
    // A negative rank is ignored and the known one stays.
    Read(R"(,"wRank":-1)");
    EXPECT_EQ(War->Rank, 3);
}

TEST_F(WarTest, AnUnreadableListOfDefenceCardsLeavesTheOtherValues) {
    ServerQuests& quests = engine::Object::Create("Quests").Add<ServerQuests>();
    Hub->ServerQuests = &quests;
    Read("");
    ExpectedLog::AllowExceptions(1);
    // A text where a list belongs raises the one exception allowed above. The four places remain,
    // and the new rank still reaches the quests.
    Read(R"(,"wRank":9,"wMods":"12")");
    EXPECT_EQ(War->Defense.DefenseModCards.size(), 4u);
    EXPECT_EQ(quests.WarEventUser->Rank, 9);
    EXPECT_EQ(quests.WarEventUser->Deadline, War->WarWeeklyDeadline);
}

TEST_F(WarTest, TheDefenceCanBeEditedWhileItIsBeingSaved) {
    Read("");
    War->SaveDefenseSetup();
    Frames();
    EXPECT_EQ(Sent("a", "war"), nullptr);  // nothing differs yet
    // SaveDefenseSetup is not called again: the earlier call is enough for this change to be sent.
    War->DefenseTemp.DefenseModCards[2] = 0;
    Frames();
    ASSERT_NE(Sent("a", "war"), nullptr);
    EXPECT_EQ(Sent("a", "war")->QueryValues().Get("modIDs"), "12,0,0,0");

    War->DefenseTemp.DefenseModCards[3] = 7;
    War->SaveDefenseSetup();
    // The news shows the first save as done, but the banner was placed after that order went out.
    // Taking over the server's list here would remove it.
    Read(R"(,"wMods":[12,0,0])");  // comes with the reply to another request
    EXPECT_EQ(War->DefenseTemp.DefenseModCards[3], 7);
    AnswerWithoutNews();
    Frames(2);
    EXPECT_EQ(Sent("a", "war")->QueryValues().Get("modIDs"), "12,0,0,7");
    Answer(R"({"error":"WAR"})");
    Frames();
    // A refused save gives up the edit, so the player sees what the server really has.
    EXPECT_TRUE(War->DefenseTemp == War->Defense);
}

TEST_F(WarTest, AChangeOfMindDuringASaveIsSavedToo) {
    Read("");
    War->DefenseTemp.DefenseModCards[2] = 0;
    War->SaveDefenseSetup();
    Frames();
    War->DefenseTemp.DefenseModCards[2] = 7;  // the card that was there before
    // Compared with the defence before the first save, nothing has changed now. The first order
    // has taken the card away on the server, however, so a second one must put it back.
    War->SaveDefenseSetup();
    Read(R"(,"wMods":[12,0,0])");
    AnswerWithoutNews();
    Frames(2);
    EXPECT_EQ(Sent("a", "war")->QueryValues().Get("modIDs"), "12,0,7,0");
}

TEST_F(WarTest, DefenceEditsOfTheLastRunAreSavedOrAFailureIsTold) {
    struct Edit {
        std::function<void()> Make{};
        // What the server's record may contain at the next start: this edit, or one of another device.
        const char *Arrived = "", *Other = "";
        const char *Key = "", *Value = "";
    };
    const auto takeCard = [this] {
        War->DefenseTemp.DefenseModCards[2] = 0;
        War->SaveDefenseSetup();
    };
    const Edit cards{takeCard, R"(,"wMods":[12,0,0])", R"(,"wMods":[0,0,7])", "modIDs", "12,0,0,0"};
    const Edit deck{[this] { War->SaveDefenseDeck(2); }, R"(,"wDeck":2)", R"(,"wDeck":3)", "deckID", "2"};
    struct Case {
        // Points to the member of Edit, Arrived or Other, that the server's record contains at the
        // next start.
        const char* Edit::*Defence = nullptr;  // nullptr: the defence before the edit
        const char* Reply = nullptr;           // nullptr: no request is sent
        bool IsTold = false;
    };
    // Each edit meets four situations. If the server still has the old defence, the edit is sent
    // again, and the player is told only if that fails. If the edit had arrived, nothing happens.
    // If another device has changed the same value, nothing is sent and the player is told.
    for (const Edit& edit : {cards, deck})
        for (const auto& [defence, reply, isTold] :
             {Case{nullptr, "{}"}, Case{nullptr, R"({"error":"WAR"})", true}, Case{&Edit::Arrived},
              Case{&Edit::Other, nullptr, true}}) {
            const std::string next = defence ? edit.*defence : "";
            SCOPED_TRACE(std::string(edit.Key) + next + (reply ? reply : ""));
            const auto start = [&](const std::string& more) {
                if (War) engine::Destroy(War->Host());
                Hub->ServerWar = War = &engine::Object::Create("War").Add<ServerWar>();
                Read(more);
            };
            start("");
            edit.Make();
            Frames();
            // War becomes null here so that `start` does not destroy the same record again.
            engine::Destroy(std::exchange(War, nullptr)->Host());
            Frames();
            AnswerWithoutNews();  // the ServerWar that asked is gone
            Connector->Sent.clear();
            start(next);
            Frames(2);
            ASSERT_EQ(Sent("a", "war") != nullptr, reply != nullptr);
            if (reply) {
                EXPECT_EQ(Sent("a", "war")->QueryValues().Get(edit.Key), edit.Value);
                Read(next);  // news without the edit
                // The order is still unanswered, so the old values in the news must not hide the
                // edit. Comparing the keys as pointers works because `edit` is a copy of `cards`
                // or `deck` and holds the same pointer.
                EXPECT_EQ(War->DefenseTemp.DefenseDeck, edit.Key == deck.Key ? 2 : 1);
                Answer(reply);
            }
            Frames(2);
            const auto told = Hub->Messages.GetMessage();
            EXPECT_EQ(told.has_value(), isTold);
            if (told) Hub->Messages.MessageShownCorrectly(*told);
        }
}

TEST_F(WarTest, RaidsSinceTheLastVisitAreNews) {
    const auto read = [&](int32_t lastRefresh) {
        Hub->LastRefresh = lastRefresh;
        War->UpdateDefensesFromJSON(
            engine::Json::Parse(R"({"list":[{"u":1,"t":900},{"u":2,"t":1000}],"wRank":5})"));
    };
    // A raid is new if it came after the last refresh: with 900, the one at 900 is old and the one
    // at 1000 is new. Once marked, it stays new through later refreshes until the player has
    // viewed the list.
    read(900);
    EXPECT_FALSE(War->DefenseList[0]->New);
    EXPECT_TRUE(War->DefenseList[1]->New);
    EXPECT_TRUE(War->NewDefenses);
    read(1100);
    EXPECT_TRUE(War->DefenseList[1]->New) << "he has not looked at it";
    War->MarkDefensesViewed();
    EXPECT_FALSE(War->DefenseList[1]->New);
    read(1100);
    EXPECT_FALSE(War->NewDefenses);
}

TEST_F(WarTest, CardsOfTheDefenceTellWhenTheyHaveEarned) {
    const std::string reward = R"("rwd":")" + std::string(Bolt) + R"(","n":1)";
    struct Case {
        const char* Timer;
        bool Claimable, RequireChange;
    };
    // The reward can be claimed only while the first number of "ar" is 0 and "cl" is not set. Once
    // it has been claimed, the card should make way for one that can still earn.
    const Case cases[] = {{R"("ar":[0,7200],)", true, false},
                          {R"("ar":[-1,7200],)", false, false},
                          {R"("ar":[50,7200],)", false, false},
                          {R"("ar":[0,7200],"cl":1,)", false, true}};
    Own(41, "wl|w|le", "");  // another battlefield, which could still earn
    for (const Case& each : cases) {
        Read(R"(,"wMods":[0,0,0],"wDC":{"t":{"level":{"r2":{"at":60,)" + reward + R"(}}},"cs":{"40":{)" +
             each.Timer + reward + "}}}");
        War->RefreshWarCardBonusInfo();
        EXPECT_EQ(War->WarCardBonusClaimable, each.Claimable) << each.Timer;
        EXPECT_EQ(War->WarCardBonusRequireChange, each.RequireChange) << each.Timer;
    }

    // One of two allies has earned. In the first case the other ally stands in the defence, too.
    Own(42, "wl|w|le", "wa=2");
    const std::string allies = R"(,"wLvl":42,"wDC":{"t":{"ally":{"r2":{"at":60,)" + reward +
                               R"(}}},"cs":{"12":{"ar":[0,60],"cl":1,)" + reward + "}}}";
    // Battlefield 42 has two places for allies, and 12 has already had its reward. While 13 stands
    // beside it no change is needed; with 13 left out, the player should be told to change.
    Own(12, "wa|w|al", "");
    Own(13, "wa|w|al", "");
    for (const auto& [places, requireChange] : {std::pair("[12,13,0]", false), {"[12,0,0]", true}}) {
        Read(allies + R"(,"wMods":)" + places);
        War->RefreshWarCardBonusInfo();
        EXPECT_EQ(War->WarCardBonusRequireChange, requireChange) << places;
    }
}

TEST_F(WarTest, ARefillCostsMoreTheMoreRefillsWereUsed) {
    EXPECT_EQ(War->GetWarRationRefillCost(), 0);
    Rules->WarRationsRefreshGems = {0, 10, 20};
    // The price is picked by the refills used, which is "m" minus "p". With 5 of 5 left it is the
    // first price, 0; with 4 left, one is used and it costs 10; with 0 left, five are used, which
    // is past the end of the list, so the last price of 20 holds.
    for (const auto& [points, cost] : {std::pair(5, 0), {4, 10}, {0, 20}}) {
        Campaign->TimePointsWarRefresh.Update(
            engine::Json::Parse(R"({"m":5,"i":3600,"t":0,"p":)" + std::to_string(points) + "}"));
        EXPECT_EQ(War->GetWarRationRefillCost(), cost);
    }
}

}  // namespace
