/*
 * Runs the hub against a scripted server: a test lets the client send its requests, answers them
 * with JSON in an order of its choice and checks the records, the further requests and the
 * messages shown. Load answers the three requests of the start, Tell brings news with the reply to
 * an unrelated request, and Frames lets the time pass that refreshes and retries wait for. The
 * fixtures build on each other: PaymentsTest begins with loaded data, while DamagedRecordsTest has
 * to write its records before the hub is made.
 */
#include "foundation/config/ClientBaseConfig.h"
#include "foundation/device/SaveObject.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "net/boxes/NetBoxes.h"
#include "net/chat/ChatPlayer.h"
#include "net/connector/VaneConnectorHTTP.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"
#include "state/player/GameOptions.h"
#include "state/player/GameUserData.h"
#include "state/player/ServerUser.h"
#include "state/quests/ServerQuests.h"
#include "state/store/ServerStore.h"
#include "state/upward/GameView.h"
#include "state/upward/RunningBattle.h"
#include "state/war/ServerWar.h"
#include "support/CardTexts.h"
#include "support/ExpectedLog.h"
#include "support/ScriptedServer.h"
#include "support/TestServer.h"
#include "support/Until.h"

#include <fmt/format.h>

#include <random>

namespace {

using Quillvane::GameManager;

// Takes the place of the battle screen and of the message boxes and notes what the hub does with
// them. Battle is the ID of the open battle, 0 for none. Told holds only the last text, so a test
// clears it before it waits for a new one.
struct View : RunningBattle, NetBoxes {
    int32_t Battle = 0;
    std::string Told{};
    int32_t CurrentBattle() override { return Battle; }
    void LoadBattle(const engine::Json& reply) override { Battle = reply["game"]["ID"].Int(); }
    void LeaveBattle() override { Battle = 0; }
    void ShowConnectionError(const std::string& text) override { Told = text; }
    void ShowMessage(const Message& message) override { Told = message.Title; }
};

// The hub as the main scene has it, and a server that answers when the test wants it.
class HubFlowTest : public ScriptedServer {
  protected:
    void SetUp() override {
        ScriptedServer::SetUp();
        Connector->IsPlain = true;
        // Registered before the hub is made, so that nothing from its start goes past the view.
        RunningBattle::Use(&Shown);
        NetBoxes::Use(&Shown);
        MakeHub();
    }
    // Tests also call this after destroying the hub, to play a restart. What the new hub knows
    // then comes from the device's records or from the server.
    void MakeHub() {
        engine::Object& object = engine::Object::Create("Hub");
        object.SetActive(false);
        Hub = &object.Add<GameManager>();
        // Campaign has to change together with Hub, since the old pointer ends with the old
        // object.
        Hub->ServerCampaign = Campaign = &object.Add<ServerCampaign>();
        Hub->ServerQuests = &object.Add<ServerQuests>();
        Hub->ServerWar = &object.Add<ServerWar>();
        object.SetActive(true);
        Frames();
        Connect();
        Frames();
    }
    void TearDown() override {
        // The view is a member of the test and ends with it, so the global pointers to it are
        // cleared first.
        RunningBattle::Use(nullptr);
        NetBoxes::Use(nullptr);
        ScriptedServer::TearDown();
    }
    // Answers the last request to this page, or with this value of "a".
    void AnswerTo(const std::string& request, const std::string& reply) {
        // Searches from the newest request, because the same one may have been sent before and
        // answered already.
        for (size_t i = Connector->Sent.size(); i-- > 0;) {
            const VanePackage& package = *Connector->Sent[i];
            if (package.Page != request && package.QueryValues().Get("a") != request) continue;
            Connector->Answer(i, reply);
            // Two frames let the reply take effect and let the requests that follow from it go
            // out.
            return Frames(2);
        }
        FAIL() << "nobody asked for " << request;
    }
    // The hub is ready only when the rules, the crafting cards and the player's data are all
    // there.
    void Load(const std::string& info = R"({"campaign":{"gold":500}})") {
        AnswerTo("rules", "{}");
        AnswerTo("craftcards", "{}");
        AnswerTo("fullinfo", info);
    }
    // Sends news with the reply to some request.
    void Tell(const std::string& reply) {
        // The request itself does not matter, since the hub reads the sections of its reply like
        // those of others.
        Network->SessionSend(VanePackage::Make("play", OrderKind::Once));
        Answer(reply);
        // The frame is short, so that hardly any time passes for the timers.
        Frames(1, 0.01);
    }

    View Shown{};
    GameManager* Hub = nullptr;
    ServerCampaign* Campaign = nullptr;
};

TEST_F(HubFlowTest, ThePlayersDataAreRequestedUntilTheyCome) {
    for (int refusals = 0; refusals < 10; ++refusals) {
        AnswerTo("fullinfo", R"({"error":"E7"})");
        // These are 6 seconds, enough for the next attempt to be sent.
        Frames(12, 0.5);
    }
    // After the tenth refusal a request is still open, and Load answers that one.
    EXPECT_TRUE(Sent("a", "fullinfo")->Active);
    Load();
    EXPECT_TRUE(Hub->ReadyToPlay());
}

TEST_F(HubFlowTest, RefusedDataEndTheSessionOnlyIfThePlayerWaitsForThem) {
    Load();
    const auto refuse = [&] {
        // This reload runs in the background: InfoLoaded stays true, and the player keeps the data
        // he has.
        Hub->Payments.ReloadInfo();
        for (int refusals = 0; refusals < 12; ++refusals) {
            AnswerTo("fullinfo", R"({"error":"E7"})");
            Frames(12, 0.5);
        }
    };
    refuse();
    EXPECT_EQ(Network->Status(), ServerStatus::connected) << "he goes on with those that he has";
    Load();
    // Now he counts as waiting for his data, so the same refusals end the session.
    Hub->InfoLoaded = false;
    refuse();
    EXPECT_EQ(Network->Status(), ServerStatus::disconnected);
}

TEST_F(HubFlowTest, NewsWaitForTheRulesAndComeInTheirOrder) {
    // The data arrive before the rules, without which they are not read. Both this reply and the
    // news after it have to be kept until then.
    AnswerTo("fullinfo", R"({"lr":9,"campaign":{"gold":500},"ini":{"quest":{"dt":60}}})");
    Tell(R"({"campaign":{"gold":600}})");
    EXPECT_EQ(Campaign->Gold, 0);
    AnswerTo("rules", "{}");
    EXPECT_FALSE(Hub->ReadyToPlay());
    AnswerTo("craftcards", "{}");
    EXPECT_TRUE(Hub->ReadyToPlay());
    // The kept replies are read in the order of their arrival, 500 and then 600; the other way
    // round 500 would remain.
    EXPECT_EQ(Campaign->Gold, 600);
    EXPECT_EQ(Hub->LastRefresh, 9);
    EXPECT_TRUE(Hub->ServerQuests->Ready);
}

TEST_F(HubFlowTest, QuestsThatTheFirstDataLackAreRequestedSeparately) {
    // This "ini" has no section "quest", so the hub has to ask for the quests by themselves.
    Load(R"({"campaign":{"gold":500},"ini":{"store":{}}})");
    AnswerTo("questupdate", R"({"quest":{"dt":60,"qs":{"d":[{"ID":"1","tx":"a","co":[0,1]}]}}})");
    EXPECT_EQ(Hub->ServerQuests->QuestsDaily.size(), 1u);
    EXPECT_TRUE(Hub->ServerQuests->Ready);
}

// The field "lr" has two meanings. In the player's data it is the time of the last refresh, 900
// here; in the answer to RefreshRewards it is the number of the last reward, which the next such
// request names as "lastID".
TEST_F(HubFlowTest, ARewardsNumberIsNotTakenForTheTimeOfTheLastRefresh) {
    Load(R"({"lr":900,"campaign":{"gold":500}})");
    for (const char* last : {"41", "42"}) {
        Campaign->RefreshRewards();
        Answer(fmt::format(R"({{"lr":{},"rewards":[]}})", last));
        Frames(2);
    }
    EXPECT_EQ(Hub->LastRefresh, 900);
    Campaign->RefreshRewards();
    EXPECT_EQ(Connector->Sent.back()->QueryValues().Get("lastID"), "42");
}

TEST_F(HubFlowTest, SectionsAfterABrokenOneAreRead) {
    Load();
    // The one exception comes from "heroes", which is a text instead of a list. The areas behind
    // it in the same section, and the sections after that, still have to be read.
    ExpectedLog::AllowExceptions(1);
    const std::string message = R"({"t":"gold","tl":"Hello","txt":"You"})";
    Tell(R"({"campaign":{"gold":7,"heroes":"none","areas":[{"ID":3}]},"msgs":[)" + message + "," + message +
         R"(],"user":{"uid":55,"un":"Ann"}})");
    EXPECT_TRUE(Campaign->GetArea(3));
    EXPECT_EQ(Hub->UserData->Name, "Ann");
    ASSERT_TRUE(Hub->Messages.GetMessage());
    // The message came twice in one reply, but one confirmation is enough for both.
    Hub->Messages.MessageShownCorrectly(*Hub->Messages.GetMessage());
    EXPECT_FALSE(Hub->Messages.GetMessage());
    ASSERT_EQ(Network->Username, "Ann") << "it may come from another device";
    EXPECT_EQ(SaveObject::Load("rnetwork")->GetString("uname"), "Ann");
    Tell(R"({"user":{"hand":[]}})");  // replies in a battle have a section "user", too
    EXPECT_EQ(Hub->UserData->Name, "Ann");
}

TEST_F(HubFlowTest, UnseenMessagesAndRaidsAreShownAfterARestart) {
    const auto startAgain = [&] {
        engine::Destroy(Hub->Host());
        Frames();
        MakeHub();
        Load();
    };
    const std::string raids = R"({"lr":1100,"defenses":{"list":[{"u":1,"t":1000}]},)";
    Load();
    // Puts the last refresh at 900, so that the raid of 1000 in the next reply is newer than it.
    Tell(R"({"lr":900})");
    // The title contains ";" and "=", which separate the entries in the device's records, so it
    // shows whether a saved text comes back unchanged.
    Tell(raids + R"("msgs":[{"t":"dailyLogin","tl":"a;b=c","txt":"{\"rws\":1}"},{"t":"gemsTime"}]})");
    // The first restart happens before anything was seen, so message and raid have to come back.
    // The second one follows after both were marked, so neither may.
    for (const bool seen : {false, true}) {
        SCOPED_TRACE(seen);
        startAgain();
        Tell(raids + R"("t":1})");
        EXPECT_NE(Hub->ServerWar->NewDefenses, seen);
        const auto message = Hub->Messages.GetMessage();
        ASSERT_NE(message.has_value(), seen);
        if (seen) break;
        EXPECT_EQ(message->Title, "a;b=c");
        EXPECT_EQ(message->Text, R"({"rws":1})");
        Hub->Messages.MessageShownCorrectly(*message);
        Hub->ServerWar->MarkDefensesViewed();
    }
}

TEST_F(HubFlowTest, ARepeatedMessageIsShownOnceAndConfirmed) {
    const std::string message =
        R"({"msgs":[{"t":"clan","tl":"Clan","txt":"You lead The Owls now.","id":7}]})";
    // Waits for the next refresh and returns its "msid", the number of the last message that the
    // client confirms.
    const auto arrived = [&] {
        Frames(1, Hub->InfoRefreshInterval);
        return Connector->Sent.back()->QueryValues().Get("msid");
    };
    Load();
    EXPECT_EQ(arrived(), "");
    Tell(message);
    Hub->Messages.MessageShownCorrectly(*Hub->Messages.GetMessage());
    // The server repeats the message as long as it has not heard of its arrival.
    Tell(message);
    EXPECT_FALSE(Hub->Messages.GetMessage());
    EXPECT_EQ(arrived(), "7");
    // The number has to outlast a restart, or the next repetition would be shown as a new message.
    engine::Destroy(Hub->Host());
    Frames();
    MakeHub();
    Load();
    Tell(message);
    EXPECT_FALSE(Hub->Messages.GetMessage());
    EXPECT_EQ(arrived(), "7");
}

TEST_F(HubFlowTest, ARefreshNamesTheLastNewsBeforeAGap) {
    Load(R"({"campaign":{"gold":500},"news":[0,7]})");
    // A pair gives the number before the changes and the one after them. [7,8] continues from 7,
    // so 8 is heard. [9,10] lacks the step from 8 to 9, so 8 stays. [8,12] begins at the last
    // number heard and closes the gap. [8,10] sets the number back to 10, so that the next refresh
    // asks for what came after it again.
    for (const auto& [news, heard] : {std::pair("[7,8]", "8"),
                                      {"[9,10]", "8"},    // the ninth is lost
                                      {"[8,12]", "12"},   // all changes after the eighth, sent again
                                      {"[8,10]", "10"}})  // late: it has brought back older values
    {
        Tell(fmt::format(R"({{"news":{}}})", news));
        Frames(1, Hub->InfoRefreshInterval);
        EXPECT_EQ(Connector->Sent.back()->QueryValues().Get("heard"), heard) << news;
    }
}

TEST_F(HubFlowTest, ALostAnswerReloadsEverythingIfNewsHaveNoNumbers) {
    const auto loads = [&] {
        return std::ranges::count_if(Connector->Sent, [](const PackagePointer& package) {
            return package->QueryValues().Get("a") == "fullinfo";
        });
    };
    Load();
    // Lets a refresh go out and answers it with a text that is no JSON.
    const auto lose = [&] {
        Frames(1, Hub->InfoRefreshInterval);
        AnswerTo("infoRefresh", "lost");
    };
    // During a battle the reload is only put off; the first reply after the battle makes up for
    // it.
    Shown.Battle = 4;
    lose();
    Tell("{}");
    EXPECT_EQ(loads(), 1) << "the board can wait";
    Shown.Battle = 0;
    Tell("{}");
    EXPECT_EQ(loads(), 2);
    // From here on the data carry a news number. A lost answer can then be asked for again by that
    // number, and no full load is needed.
    AnswerTo("fullinfo", R"({"campaign":{"gold":400},"news":[0,7]})");
    lose();
    Tell("{}");
    EXPECT_EQ(loads(), 2) << "this one repeats them";
}

TEST_F(HubFlowTest, RequestsNameTheTimeUpToWhichRewardsWereSeen) {
    const auto seen = [&] { return Hub->MakeFullInfo()->QueryValues().Get("seen"); };
    Load(R"({"t":400,"campaign":{"gold":500}})");
    EXPECT_EQ(seen(), "");
    Tell(R"({"t":500,"campaign":{"gold":400},"msgs":[{"t":"pack","txt":"Blink"}]})");
    // Notes the time of the newest reply so far, 500, as seen and drops the waiting message about
    // the pack. The reply of 600 does not move that time by itself.
    Hub->NoteSeen();
    EXPECT_FALSE(Hub->Messages.GetMessage()) << "he has turned it over himself";
    Tell(R"({"t":600,"campaign":{"gold":300}})");
    EXPECT_EQ(seen(), "500") << "the next pack is still closed";
    Frames(1, Hub->InfoRefreshInterval);
    EXPECT_EQ(Connector->Sent.back()->QueryValues().Get("seen"), "500");
    engine::Destroy(Hub->Host());
    Frames();
    MakeHub();
    // The new hub has not had any reply yet and still knows the 500.
    EXPECT_EQ(seen(), "500");
}

TEST_F(HubFlowTest, OnlyRepliesToSimultaneousRequestsCountAsOvertaken) {
    const auto loads = [&] {
        return std::ranges::count_if(Connector->Sent, [](const PackagePointer& package) {
            return package->QueryValues().Get("a") == "fullinfo";
        });
    };
    Load(R"({"t":400,"campaign":{"gold":500}})");
    Frames();
    // The time is earlier than 400, but this request was sent only after the reply with 400 had
    // come, so nothing can have overtaken it.
    Tell(R"({"t":399,"campaign":{"gold":500}})");
    EXPECT_EQ(loads(), 1) << "another machine's clock";
    Frames();
    const size_t first = Connector->Sent.size();
    for (int i = 0; i < 2; ++i) Network->SessionSend(VanePackage::Make("play", OrderKind::Once));
    Frames();
    // The second of two simultaneous requests is answered first. The reply to the first one then
    // carries an earlier time, 499, so its 500 gold may be out of date and the data are loaded
    // again.
    Connector->Answer(first + 1, R"({"t":500,"campaign":{"gold":300}})");
    Frames();
    Connector->Answer(first, R"({"t":499,"campaign":{"gold":500}})");
    Frames();
    EXPECT_EQ(loads(), 2);
    // The overtaken reply must not turn the time back to 499.
    Hub->NoteSeen();
    EXPECT_EQ(Hub->MakeFullInfo()->QueryValues().Get("seen"), "500");
}

TEST_F(HubFlowTest, TheStockOfTheShopIsLoadedAgainAfterAnOvertakenReply) {
    // The fixture's hub has no store, so this test adds one before the data are read.
    Hub->ServerStore = &engine::Object::Create("Store").Add<ServerStore>();
    Load(R"({"campaign":{"gold":500},"ini":{"store":{}}})");
    const size_t first = Connector->Sent.size();
    for (int i = 0; i < 2; ++i) Network->SessionSend(VanePackage::Make("play", OrderKind::Once));
    Frames();
    Connector->Answer(first + 1, R"({"t":500,"store":{"cards":{}}})");
    Frames();
    EXPECT_EQ(Sent("a", "storeupdate"), nullptr);
    // An older stock arrives after a newer one. The hub does not rely on either and asks for the
    // stock with a request of its own.
    Connector->Answer(first, R"({"t":499,"update":{"store":{"full":{"cards":{}}}}})");
    Frames();
    EXPECT_NE(Sent("a", "storeupdate"), nullptr);
}

TEST_F(HubFlowTest, TheEndOfAClanQuestRefreshesTheDataAtOnce) {
    Load();
    // Tells whether a clan update makes the hub send something at once. The quest ends when "life"
    // reaches "lifet", so the step from 9 to 10 does it, while 10 once more is no news.
    const auto asks = [&](int life) {
        const size_t before = Connector->Sent.size();
        ChatPlayer::Instance().UpdateClan(engine::Json::Parse(
            fmt::format(R"({{"ID":7,"as":[{{"ID":20,"life":{},"lifet":10,"time":500}}]}})", life)));
        Frames(2);
        return Connector->Sent.size() > before;
    };
    asks(8);  // the player has just joined
    EXPECT_FALSE(asks(9));
    EXPECT_TRUE(asks(10));
    EXPECT_FALSE(asks(10));
}

TEST_F(HubFlowTest, AReplyWithANewClanButNoCampaignRefreshesTheDataAtOnce) {
    Load();
    const auto asks = [&](const std::string& reply) {
        const auto refreshes = [&] {
            return std::ranges::count_if(Connector->Sent, [](const PackagePointer& sent) {
                return sent->QueryValues().Get("a") == "infoRefresh";
            });
        };
        const auto before = refreshes();
        Tell(reply);
        Frames(2);
        return refreshes() > before;
    };
    // Even an empty campaign section will do: only a new clan without such a section leads to a
    // refresh. The same clan again, in the last line, is no change.
    EXPECT_FALSE(asks(R"({"clan":{"ID":6},"campaign":{}})"));
    EXPECT_TRUE(asks(R"({"clan":{"ID":7}})"));
    EXPECT_FALSE(asks(R"({"clan":{"ID":7}})"));
}

TEST_F(HubFlowTest, OnlyTheLatestDailyMessageIsShown) {
    Load();
    // Six messages arrive. A later one replaces the waiting one of its own type only, so one of
    // each type is left, that of the third day.
    for (const char* day : {"1", "2", "3"})
        for (const std::string type : {"dailyLogin", "gemsTime"})
            Tell(R"({"msgs":[{"t":")" + type + R"(","txt":")" + type + day + R"("}]})");
    for (const char* last : {"dailyLogin3", "gemsTime3"}) {
        const auto message = Hub->Messages.GetMessage();
        ASSERT_TRUE(message);
        EXPECT_EQ(message->Text, last);
        Hub->Messages.MessageShownCorrectly(*message);
    }
    EXPECT_FALSE(Hub->Messages.GetMessage());
}

TEST_F(HubFlowTest, AGiftIsNotOfferedWhileItIsBeingClaimed) {
    Load();
    for (const char* type : {"dailyLogin", "gemsTime"}) {
        const std::string offer =
            fmt::format(R"({{"msgs":[{{"t":"{}","txt":"{{\"rws\":{{\"0\":1}}}}"}}]}})", type);
        // This package is never sent. Taking the lock that is named like the message's type is
        // enough to hold the offer back.
        const PackagePointer claim = VanePackage::Make("play", OrderKind::Payment);
        claim->SyncLockKey = type;
        claim->TakeSyncLock();
        Tell(offer);
        EXPECT_FALSE(Hub->Messages.GetMessage()) << type;
        claim->ClearSyncLock();
        Tell(offer);
        ASSERT_TRUE(Hub->Messages.GetMessage()) << type;
        Hub->Messages.MessageShownCorrectly(*Hub->Messages.GetMessage());
    }
}

TEST_F(HubFlowTest, AClanMessageStaysUntilThePlayerHasReadIt) {
    Load();
    const std::string removed = R"("msgs":[{"t":"clan","tl":"Clan","txt":"You have been removed."}])";
    Tell(R"({"clan":{"ID":7,"rank":"recruit"}})");
    // One reply takes the player out of the clan and tells him so. Neither leaving nor joining
    // again may remove the message before it was shown.
    Tell(R"({"clan":{"leave":1},)" + removed + "}");
    EXPECT_TRUE(Hub->Messages.GetMessage());
    Tell(R"({"clan":{"ID":7,"rank":"recruit"}})");
    EXPECT_TRUE(Hub->Messages.GetMessage());
}

TEST_F(HubFlowTest, ABattleThatCannotStartReloadsTheData) {
    Load();
    std::string told;
    Hub->Battles.GameLoadFailed.Add(
        [&](bool nice, const std::string& text) { told += (nice ? "nice " : "") + text; });
    Hub->Battles.NewGameSingle(3, 1, 0);
    AnswerTo("newgame", R"({"error":"DECK","errortext":"Too few cards.","errorShow":1})");
    EXPECT_EQ(told, "nice Too few cards.");
    // After a failed start the data no longer count as loaded, so the hub asks for them again.
    EXPECT_FALSE(Hub->InfoLoaded);
    AnswerTo("fullinfo", R"({"error":"X"})");
    const size_t asked = Connector->Sent.size();
    Frames(2);
    EXPECT_EQ(Connector->Sent.size(), asked);  // the next request waits a little
    engine::Clock::SetPause(0);                // and goes out even while the game is paused
    Frames(6);
    AnswerTo("fullinfo", R"({"campaign":{"gold":1}})");
    EXPECT_TRUE(Hub->InfoLoaded);

    // The first reply has no game, the second one a game with the largest 32-bit number in "b".
    // Both have to end in a failure that is told, not in an open battle.
    for (const char* nothing : {"{}", R"({"game":{"ID":41,"b":[0,0,2147483647,5]}})"}) {
        told.clear();
        Hub->Battles.NewGameSingle(3, 1, 0);
        AnswerTo("newgame", nothing);
        EXPECT_NE(told, "");
        EXPECT_EQ(Shown.Battle, 0);
    }
    Hub->Battles.NewGameSingle(3, 1, 0);
    AnswerTo("newgame", R"({"loadGameError":1,"errorTitle":"Closed"})");
    EXPECT_EQ(Shown.Told, "Closed");
}

// The lost order may have cost the player something, and may arrive late: it is not repeated.
TEST_F(HubFlowTest, ALostBattleStartIsLookedForAndNotRepeated) {
    Load();
    int failures = 0;
    Hub->Battles.GameLoadFailed.Add([&](bool, const std::string&) { ++failures; });
    for (const bool hasBegun : {true, false}) {
        // The 40 names the battle before this one, so that the search can tell an old battle from
        // the new one.
        Hub->Battles.NewGameSingle(3, 1, 40);
        const size_t sent = Connector->Sent.size();
        // The text is no valid JSON, so the client can't know whether the battle has begun.
        AnswerTo("newgame", "half an ans");
        Frames(7);
        AnswerTo("fullinfo", R"({"campaign":{"gameID":40}})");  // the battle before the lost one
        EXPECT_EQ(failures, 0);
        // The old ID settles nothing, so the search goes on with another load later.
        Frames(75);
        // 41 is a new battle, so the order had arrived and the battle is opened. 0 means that
        // there is none, and the failure is told.
        AnswerTo("fullinfo", hasBegun ? R"({"campaign":{"gameID":41}})" : R"({"campaign":{"gameID":0}})");
        Frames(2);
        // The count was taken after the order went out, so the loop sees only the requests that
        // followed it.
        for (size_t i = sent; i < Connector->Sent.size(); ++i)
            EXPECT_NE(Connector->Sent[i]->QueryValues().Get("a"), "newgame");
        EXPECT_EQ(Connector->Sent.back()->QueryValues().Get("gameid") == "41", hasBegun);
        if (hasBegun) AnswerTo("gamedata", R"({"game":{"ID":41,"ty":"c"}})");
        EXPECT_EQ(Shown.Battle, 41);
        EXPECT_EQ(failures, hasBegun ? 0 : 1);
    }
}

TEST_F(HubFlowTest, ASignOutEndsTheSearchForALostBattle) {
    Load();
    int failures = 0;
    Hub->Battles.GameLoadFailed.Add([&](bool, const std::string&) { ++failures; });
    Hub->Battles.NewGameSingle(3, 1, 40);
    AnswerTo("newgame", "half an ans");
    Frames(7);
    AnswerTo("fullinfo", R"({"error":"SESSION"})");
    EXPECT_EQ(Shown.Told, "Signed Out");
    // Within this minute a search that went on would have given up and told of a failure.
    Frames(60, 1);
    EXPECT_EQ(failures, 0);
}

TEST_F(HubFlowTest, APartySentWithALostBattleIsSavedWhenTheBattleIsFound) {
    Load(R"({"campaign":{"decks":[{"ID":1,"n":"First","v":1,"hs":"0|0|0","cards":""}]}})");
    ServerDeck& deck = *Campaign->Decks.Get(1);
    const auto copy = deck.StartDraftVersion();
    // The draft gets no request of its own but goes with the order for the battle. If that answer
    // is lost, finding battle 41 proves that the server has the party too, and only this ends
    // Saving.
    deck.SendWithBattle(copy);
    Hub->Battles.NewGameSingle(3, 1, 40, "", copy.get());
    AnswerTo("newgame", "half an ans");
    Frames(7);
    AnswerTo("fullinfo", R"({"campaign":{"gameID":41}})");
    Frames(2);
    AnswerTo("gamedata", R"({"game":{"ID":41,"ty":"c"}})");
    EXPECT_EQ(Shown.Battle, 41);
    EXPECT_FALSE(Campaign->Decks.Get(1)->Saving);
}

TEST_F(HubFlowTest, AResignedBattleIsLeftOnceTheServerSaysSo) {
    Load();
    int failed = 0;
    Hub->Battles.CancelGame([&] { ++failed; });  // in the menu, without a battle
    EXPECT_EQ(std::exchange(failed, 0), 1);
    Hub->Battles.NewGameSingle(3, 1, 0);
    AnswerTo("newgame", R"({"game":{"ID":41,"ty":"c"}})");
    EXPECT_EQ(Shown.Battle, 41);
    Hub->Battles.CancelGame([&] { ++failed; });
    // An empty answer does not tell whether the battle is over, so the player's data decide. They
    // still name 41, so the resignation has failed.
    AnswerTo("cancelgame", "{}");
    AnswerTo("fullinfo", R"({"campaign":{"gameID":41}})");
    EXPECT_EQ(Shown.Told, "Resign Failed");
    EXPECT_EQ(failed, 1);
    Hub->Battles.CancelGame({});
    // Even a confirmed resignation closes the battle only after the data with gameID 0 have come.
    AnswerTo("cancelgame", R"({"cancelGameID":41})");
    EXPECT_EQ(Shown.Battle, 41) << "the menu would still call it a battle in progress";
    AnswerTo("fullinfo", R"({"campaign":{"gameID":0}})");
    EXPECT_EQ(Shown.Battle, 0);
    EXPECT_FALSE(Hub->Battles.Games.Has(41));

    Hub->Battles.NewGameSingle(3, 1, 0);
    AnswerTo("newgame", R"({"game":{"ID":42}})");
    Hub->Battles.CancelGame({});
    // Another battle is opened before the answer about 42 arrives, and that answer may close 42
    // only.
    Shown.Battle = 43;
    // This answer has a campaign section of its own, so no load has to come first.
    AnswerTo("cancelgame", R"({"cancelGameID":42,"campaign":{}})");
    EXPECT_EQ(Shown.Battle, 43) << "he has gone on to another one";
}

TEST_F(HubFlowTest, AfterAVictoryTheNextBattleWaitsForTheNewArea) {
    Load(R"({"campaign":{"gold":500}})");
    // The next area is known only from the data loaded after the victory, so the order waits for
    // them.
    Hub->Battles.NewGameSingleCurrentArea(41, nullptr, 1);
    EXPECT_EQ(Sent("a", "newgame"), nullptr);
    AnswerTo("fullinfo", R"({"campaign":{"areaID":2}})");
    ASSERT_NE(Sent("a", "newgame"), nullptr);
    EXPECT_EQ(Sent("a", "newgame")->QueryValues().Get("area"), "2");

    // The same again, but started from inside the callback of a reply. The order has to wait for
    // the load here as well, and the callback may run only once.
    const PackagePointer farewell = VanePackage::Make("play", OrderKind::Farewell);
    int heard = 0;
    farewell->CallbackSuccess = [&](VanePackage&) {
        ++heard;
        Hub->Battles.NewGameSingleCurrentArea(42, nullptr, 1);
    };
    Network->SessionSend(farewell);
    Answer(R"({"actions":[]})");
    Frames(2);
    EXPECT_EQ(heard, 1);
    AnswerTo("fullinfo", R"({"campaign":{"areaID":3}})");
    EXPECT_EQ(Sent("a", "newgame")->QueryValues().Get("area"), "3");
}

TEST_F(HubFlowTest, WithoutACurrentAreaTheNextBattleIsInTheLastBattlesArea) {
    Load(R"({"campaign":{"gold":500}})");
    Hub->Battles.NewGameSingle(6, 1, 0);
    AnswerTo("newgame", R"({"game":{"ID":41,"aid":6}})");
    Hub->Battles.NewGameSingleCurrentArea(41, nullptr, 1);
    // The data name no current area, so the area of battle 41 is used.
    AnswerTo("fullinfo", R"({"campaign":{"gold":500}})");
    EXPECT_EQ(Sent("a", "newgame")->QueryValues().Get("fromGameID"), "41");
    EXPECT_EQ(Sent("a", "newgame")->QueryValues().Get("area"), "6");
}

// Begins with 500 gems. An order's price is taken off the shown gems at once and noted in
// RollbackGems, from which a refusal gives it back. The lock of an order has the same name as its
// request, so a second order of that name is turned down until the first is settled.
class PaymentsTest : public HubFlowTest {
  protected:
    void SetUp() override {
        HubFlowTest::SetUp();
        // High enough that the lost answers in these tests do not add up to a resync.
        Connector->ResyncErrors = 100;
        Load(R"({"campaign":{"gold2":500}})");
    }
    bool Pay(int gems, const std::string& lock) {
        const PackagePointer package = VanePackage::Make("play", OrderKind::Payment);
        package->AddValue("a", lock);
        package->SyncLockKey = lock;
        package->CallbackError = [](VanePackage& refused) { refused.DoRollback(); };
        // Send calls the function only if it accepts the order, so one that is turned down leaves
        // the gems alone.
        return Hub->Payments.Send(package, [&] {
            Campaign->Gold2 -= gems;
            package->RollbackGems += gems;
        });
    }
    // Counts all requests of this name so far, including those of the start.
    int Asked(const std::string& request) const {
        return static_cast<int>(std::ranges::count_if(Connector->Sent, [&](const PackagePointer& package) {
            return package->QueryValues().Get("a") == request;
        }));
    }
};

TEST_F(PaymentsTest, PaymentsShowAtOnceAndAreSentOneAfterTheOther) {
    EXPECT_TRUE(Pay(10, "pack"));
    EXPECT_TRUE(Pay(20, "job"));
    EXPECT_TRUE(Pay(5, "page"));
    EXPECT_FALSE(Pay(10, "pack"));
    EXPECT_FALSE(Pay(20, "job"));  // the first "job" waits to be sent
    // 500 - 10 - 20 - 5, without the two orders that were turned down.
    EXPECT_EQ(Campaign->Gold2, 465);
    EXPECT_EQ(Asked("job"), 0);

    // The server knows only of the first payment. The 20 and the 5 that are still waiting have to
    // be taken off its 490, or they would reappear until their turn comes.
    AnswerTo("pack", R"({"campaign":{"gold2":490}})");
    EXPECT_EQ(Campaign->Gold2, 465);
    EXPECT_EQ(Asked("job"), 1);
    EXPECT_TRUE(Pay(1, "pack"));
    // One more gem was paid before this, so 464 were shown; the refusal returns the 20 of this
    // order and nothing else.
    AnswerTo("job", R"({"error":"POOR"})");
    EXPECT_EQ(Campaign->Gold2, 484);
    // The server counts 500 - 10 - 5; the 1 of the waiting order comes off that, which leaves 484.
    AnswerTo("page", R"({"campaign":{"gold2":485}})");
    AnswerTo("pack", R"({"campaign":{"gold2":484}})");
    EXPECT_EQ(Campaign->Gold2, 484);
    EXPECT_EQ(Asked("fullinfo"), 2) << "that of the start, and another after the refusal";
}

TEST_F(PaymentsTest, MissingDataAreLoadedBeforeTheSameOrderIsPossibleAgain) {
    int pages = 0, asked = Asked("fullinfo");
    // None of these answers has a campaign section, so the client can't tell from them what the
    // order has changed.
    for (const char* answer : {"{}", "[]", R"({"t":7,"gt":0.1})"}) {
        SCOPED_TRACE(answer);
        ASSERT_TRUE(Pay(0, "buyPage"));
        // The callback reads DeckPages, so the 2 below proves that it ran only after the data were
        // read.
        Connector->Sent.back()->CallbackSuccess = [&](VanePackage&) { pages = Campaign->DeckPages; };
        AnswerTo("buyPage", answer);
        EXPECT_EQ(Asked("fullinfo"), ++asked);
        EXPECT_FALSE(Pay(0, "buyPage"));
        AnswerTo("fullinfo", R"({"error":"E7"})");  // after a failure, the data are asked for again
        Frames(10);
        EXPECT_EQ(Asked("fullinfo"), ++asked);
        // The lock stays taken through the failed load too, or the player could pay twice for what
        // he can't see yet.
        EXPECT_FALSE(Pay(0, "buyPage"));
        EXPECT_EQ(std::exchange(pages, 0), 0);
        AnswerTo("fullinfo", R"({"campaign":{"gold2":400,"dps":2}})");
        EXPECT_EQ(pages, 2);
        EXPECT_EQ(Campaign->Gold2, 400);
        pages = 0;
    }
    ASSERT_TRUE(Pay(0, "buyPage"));
    AnswerTo("buyPage", R"({"campaign":{"gold2":400}})");
    EXPECT_EQ(Asked("fullinfo"), asked) << "an answer that tells all needs nothing more";
}

TEST_F(PaymentsTest, CardsThatThePacksAnswerLacksAreShownWhenTheyCome) {
    struct : GameView {
        std::string Shown{};
        void TurnOver(const RecordList<ServerCard>& cards) override {
            for (const auto& card : cards) Shown += fmt::format("{}x{} ", card->Number, card->CardID);
        }
    } view;
    GameView::Use(&view);
    // Field 27 of a card's text is the number of copies that the player owns.
    const auto cards = [](const char* number) {
        return fmt::format(R"("campaign":{{"cards":["{}"]}})", BoltWith({{27, number}}));
    };
    Hub->Payments.ReloadInfo();
    AnswerTo("fullinfo", "{" + cards("4") + "}");
    const auto buy = [&](const std::string& answer, const char* owned) {
        Pay(10, "pack");
        Connector->Sent.back()->BringsPack = true;
        Connector->Sent.back()->ShowsPack = "storeaction/cards";
        AnswerTo("pack", answer);
        AnswerTo("fullinfo", "{" + cards(owned) + "}");
        return std::exchange(view.Shown, "");
    };
    // The answers lack the section that ShowsPack names, so the pack's content is what the player
    // owns more than before: 6 - 4 = 2, then 9 - 6 = 3. The second answer brings the 9 itself, so
    // the comparison has to reach back to the time before it.
    EXPECT_EQ(buy("{}", "6"), "2x101 ");
    EXPECT_EQ(buy("{" + cards("9") + "}", "9"), "3x101 ");
    Pay(10, "pack");
    Connector->Sent.back()->ShowsPack = "storeaction/cards";
    AnswerTo("pack", R"({"storeaction":{"cards":[]},)" + cards("10") + "}");
    EXPECT_EQ(view.Shown, "") << "its own answer shows them";
    // The view is a local object, so the global pointer to it must not outlast the test.
    GameView::Use(nullptr);
}

TEST_F(PaymentsTest, ASessionIsLeftWhenTheServerRefusesAllItsRequests) {
    constexpr auto Refusal = R"({"error":"1","errortext":"Please sign in again.","errorShow":1})";
    // The first refusal meets an order, then a refresh that the hub sends by itself. Both have to
    // end in the same way.
    for (const std::string refused : {"pack", "infoRefresh"}) {
        if (refused == "pack")
            Pay(10, refused);
        else
            Frames(61, 1);
        AnswerTo(refused, Refusal);
        Frames(2, 1);
        // One refused request does not end the session. The hub tries to load the data first and
        // gives up when those are refused several times too.
        for (int tries = 0; tries < 4; ++tries) {
            AnswerTo("fullinfo", Refusal);
            Frames(5, 0.5);
        }
        EXPECT_EQ(Shown.Told, "Sign-in Refused") << refused;
        Shown.Told.clear();
        TearDown();
        SetUp();
    }
}

TEST_F(PaymentsTest, LostPaymentsAreSettledByThePlayersData) {
    Pay(10, "pack");
    Pay(20, "job");
    AnswerTo("pack", "half an ans");
    AnswerTo("job", "half an ans");
    EXPECT_EQ(Campaign->Gold2, 470) << "neither done nor undone";
    EXPECT_FALSE(Pay(10, "pack")) << "he would pay twice";
    // One load, besides that of the start, is enough for both lost orders.
    EXPECT_EQ(Asked("fullinfo"), 2);
    EXPECT_TRUE(Hub->InfoLoaded);
    Pay(5, "page");
    // New orders wait until the loaded data have shown what became of the lost ones.
    EXPECT_EQ(Asked("page"), 0);
    // From here a single counted error would be enough for a resync.
    Connector->ResyncErrors = 1;
    for (int i = 0; i < 4; ++i) {  // repeated loads don't count as errors
        AnswerTo("fullinfo", "half an ans");
        Frames(21);
    }
    EXPECT_EQ(Asked("fullinfo"), 6);
    // 490 is 500 less the 10 of the pack, so the pack was paid and the job was not. The 5 of the
    // waiting page come off that, which makes 485.
    AnswerTo("fullinfo", R"({"campaign":{"gold2":490}})");
    EXPECT_EQ(Campaign->Gold2, 485) << "the job was not paid";
    EXPECT_TRUE(Pay(0, "job"));
    AnswerTo("page", R"({"campaign":{"gold2":485}})");
    EXPECT_EQ(Asked("fullinfo"), 6);
}

TEST_F(PaymentsTest, ThePlayerIsToldIfALostOrderWasNotCarriedOut) {
    TestServer server;
    server.Answer("/retry.php", {.Body = "never"});
    // The real connector is to ask this server, whose "never" says that the order has not been
    // carried out.
    VaneConnector::OverrideAddress = server.Url("");
    auto* http = &engine::Object::Create("Http").Add<VaneConnectorHTTP>();
    for (const int gems : {10, 0}) {  // a payment changes the player's money, a free order does not
        Shown.Told.clear();
        // The scripted connector takes the order and loses its answer. The real one then replaces
        // it, so that the question about the order goes to the test server.
        Network->Connector = Connector;
        Pay(gems, "pack");
        Connector->Sent.back()->MakeQuery("");
        AnswerTo("pack", "half an ans");
        Network->Connector = http;
        AnswerTo("fullinfo", R"({"campaign":{"gold2":500}})");
        EXPECT_TRUE(Until([&] { return Shown.Told == "Your last action has not gone through yet."; }))
            << gems;
    }
    VaneConnector::OverrideAddress.clear();
}

// During a purchase, news may contain the money from before it or from after it.
TEST_F(PaymentsTest, NewsDuringAPurchaseDoNotChangeTheShownMoney) {
    Pay(10, "pack");
    // 500 is the amount before the purchase and 490 the one after it. Neither may change the
    // display while the answer is open.
    for (const char* gems : {"500", "490", "500"}) {
        Tell(fmt::format(R"({{"campaign":{{"gold2":{}}}}})", gems));
        EXPECT_EQ(Campaign->Gold2, 490);
    }
    AnswerTo("pack", R"({"error":"POOR"})");
    EXPECT_EQ(Campaign->Gold2, 500);
}

TEST_F(PaymentsTest, ASlowServerGetsTimeBeforeTheDataAreLoaded) {
    Pay(10, "pack");
    // After 11 seconds without an answer the server may still be at work. A load right away could
    // show the money from before the payment, so it has to wait.
    Frames(11, 1);
    AnswerTo("pack", "half an ans");
    Frames(5, 1);
    EXPECT_EQ(Asked("fullinfo"), 1) << "that of the start";
    EXPECT_EQ(Campaign->Gold2, 490);
    EXPECT_FALSE(Pay(10, "pack"));
    Frames(5, 1);
    // According to this load nothing was paid, so the 10 come back. The load after it shows that
    // the payment went through late, and the 10 are gone again.
    AnswerTo("fullinfo", R"({"campaign":{"gold2":500}})");
    EXPECT_EQ(Campaign->Gold2, 500);
    Frames(12, 1);
    EXPECT_EQ(Asked("fullinfo"), 3) << "it may have taken even longer";
    AnswerTo("fullinfo", R"({"campaign":{"gold2":490}})");
    EXPECT_EQ(Campaign->Gold2, 490);
    // A lost payment must never be sent a second time.
    EXPECT_EQ(Asked("pack"), 1);
}

TEST_F(PaymentsTest, TwoLostOrdersAreEachPaidOnce) {
    Pay(10, "pack");
    Frames(11, 1);
    AnswerTo("pack", "half an ans");
    Pay(20, "job");
    AnswerTo("job", "half an ans");  // the data are loaded at once for the job, later for the pack
    ASSERT_EQ(Asked("fullinfo"), 2);
    // This amount contains both payments already. If the pack, whose own load is still to come,
    // were taken off once more, 460 would be shown.
    AnswerTo("fullinfo", R"({"campaign":{"gold2":470}})");
    EXPECT_EQ(Campaign->Gold2, 470);
    Frames(9, 1);
    AnswerTo("fullinfo", R"({"campaign":{"gold2":470}})");
    EXPECT_EQ(Campaign->Gold2, 470);
}

// News show only that the pack was paid for: its cards come with a new load of the player's data.
TEST_F(PaymentsTest, APackThatWasBoughtLateIsFoundAndItsCardsAreShown) {
    struct : GameView {
        std::vector<std::pair<int32_t, int32_t>> Shown{};
        void TurnOver(const RecordList<ServerCard>& cards) override {
            for (const auto& card : cards) Shown.emplace_back(card->CardID, card->Number);
        }
    } view;
    GameView::Use(&view);
    // A second kind of card, 102, which the player does not own at first.
    const std::string common = BoltWith({{0, "102"}, {8, "0"}, {27, "1"}});
    const auto info = [&](int gems, const std::string& bolts, const std::string& more = {}) {
        AnswerTo("fullinfo", fmt::format(R"({{"campaign":{{"gold2":{},"cards":["{}"{}]}}}})", gems,
                                         BoltWith({{27, bolts}}), more));
    };
    Hub->Payments.ReloadInfo();
    info(500, "4");
    Pay(10, "pack");
    Connector->Sent.back()->BringsPack = true;
    Frames(11, 1);
    AnswerTo("pack", "half an ans");
    // Both loads still show the state before the purchase, so there is nothing to turn over yet.
    for (const int pause : {10, 12}) {
        Frames(pause, 1);
        info(500, "4");
    }
    EXPECT_EQ(Asked("fullinfo"), 4);
    EXPECT_TRUE(view.Shown.empty());

    // The 490 show that the pack was paid for after all, which leads to a load at once instead of
    // at the next planned time.
    Tell(R"({"campaign":{"gold2":490}})");
    EXPECT_EQ(Asked("fullinfo"), 5) << "he would have paid for nothing";
    info(490, "6", ",\"" + common + "\"");
    // 102 is new with one copy, and 101 went from 4 to 6.
    EXPECT_EQ(view.Shown, (std::vector<std::pair<int32_t, int32_t>>{{102, 1}, {101, 2}}));
    Frames(35, 1);
    EXPECT_EQ(Asked("fullinfo"), 6) << "once more when it can't come any longer";
    info(490, "6", ",\"" + common + "\"");
    // The second load brings the same numbers and must not show the cards again.
    EXPECT_EQ(view.Shown.size(), 2U);
    Frames(20, 1);
    // By now the lost pack is given up, so a change of the gems no longer causes a load.
    Tell(R"({"campaign":{"gold2":495}})");
    EXPECT_EQ(Asked("fullinfo"), 6);
    GameView::Use(nullptr);
}

TEST_F(PaymentsTest, APackAfterALostOneIsNotShownTwice) {
    struct : GameView {
        size_t Shown = 0;
        void TurnOver(const RecordList<ServerCard>& cards) override { Shown += cards.size(); }
    } view;
    GameView::Use(&view);
    const auto tell = [&](const char* request, const char* bolts) {
        AnswerTo(request, fmt::format(R"({{"campaign":{{"cards":["{}"]}}}})", BoltWith({{27, bolts}})));
    };
    Pay(10, "pack");
    Connector->Sent.back()->BringsPack = true;
    AnswerTo("pack", "half an ans");
    tell("fullinfo", "4");
    // The view counts kinds of cards and not copies, so four times card 101 make 1.
    EXPECT_EQ(view.Shown, 1U);
    Pay(10, "next");
    Connector->Sent.back()->BringsPack = true;
    Frames(61, 1);
    tell("infoRefresh", "5");
    AnswerTo("next", "{}");
    Frames(1);
    tell("fullinfo", "5");
    EXPECT_EQ(view.Shown, 1U);
    GameView::Use(nullptr);
}

// A refresh may bring the pack's cards before the player's data are loaded for them.
TEST_F(PaymentsTest, TheCardsOfALostPackAreShownOnce) {
    struct : GameView {
        size_t Shown = 0;
        void TurnOver(const RecordList<ServerCard>& cards) override { Shown += cards.size(); }
    } view;
    for (const bool isRefreshed : {false, true}) {
        GameView::Use(&view);
        view.Shown = 0;
        const auto tell = [&](const char* request, int gems, const char* bolts) {
            AnswerTo(request, fmt::format(R"({{"campaign":{{"gold2":{},"cards":["{}"]}}}})", gems,
                                          BoltWith({{27, bolts}})));
        };
        Hub->Payments.ReloadInfo();
        tell("fullinfo", 500, "4");
        Pay(10, "pack");
        Connector->Sent.back()->BringsPack = true;
        if (isRefreshed) {
            Frames(61, 1);
            // The refresh raises the owned copies to 6 before the pack is settled. The cards are
            // found only if the later load is compared with the 4 from before the purchase.
            tell("infoRefresh", 490, "6");
            EXPECT_EQ(view.Shown, 0U) << "its own answer may still come";
        }
        AnswerTo("pack", "half an ans");
        // Long enough for the load that is put off after a slow answer.
        Frames(300, 1);
        tell("fullinfo", 490, "6");
        EXPECT_EQ(view.Shown, 1U) << isRefreshed;
        TearDown();
        SetUp();
    }
    GameView::Use(nullptr);
}

TEST_F(PaymentsTest, ARefusalGivesBackOnlyWhatWasTakenSinceTheLastUpdate) {
    const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
    const auto take = [&](int gems) {
        Campaign->Gold2 -= gems;
        package->RollbackGems += gems;
    };
    take(30);
    // The server's amount replaces the shown one, so the 30 taken before it are no longer missing.
    Tell(R"({"campaign":{"gold2":500}})");
    take(50);
    EXPECT_EQ(Campaign->Gold2, 450);
    package->DoRollback();
    // Only the 50 come back; with the earlier 30 as well, it would be 530.
    EXPECT_EQ(Campaign->Gold2, 500);
}

// Records of this device that have letters where numbers belong.
class DamagedRecordsTest : public HubFlowTest {
  protected:
    void SetUp() override {
        // Written before the objects below and the hub exist, so that each finds the damaged text
        // when it loads its record.
        for (const auto& [record, text] : {std::pair("gm55", "lr=x"),
                                           {"msgs55", "x"},
                                           {"gOpt", "vMus=x;vSFX=x;mMus=x;gfxq=x;di=x"},
                                           {"uOpt55", "tCircles=x;cardSpd=x;zoom=x;longpr=x"},
                                           {"uData55", "lastArea=x;counts=a|x,b;cardsSeen=x;tutSeen=x"},
                                           {"shp55", "inv=x;view=x"},
                                           {"events55", "viewed=x"},
                                           {"cards55", "lnc=x;c101=x"},
                                           {"decks55", "d1=x"},
                                           {"rnetwork", "uid=x"},
                                           {"clientConfig", "opts=x"}})
            VQPlayerPrefs::SetString(record, text);
        engine::Object::Create("Config").Add<ClientBaseConfig>();
        engine::Object::Create("Options").Add<GameOptions>();
        engine::Object::Create("UserData").Add<GameUserData>();
        HubFlowTest::SetUp();
    }
};

TEST_F(DamagedRecordsTest, DoNotKeepThePlayerFromTheMenu) {
    Load(R"({"campaign":{"gold":500,"cards":[")" + std::string(Bolt) + R"("],"decks":[{"ID":1}]}})");
    EXPECT_TRUE(Hub->ReadyToPlay());
    EXPECT_EQ(Campaign->Gold, 500);
    EXPECT_EQ(GameUserData::Instance->LastPlayedAreaID(), -1);
    GameOptions& options = *GameOptions::Instance;
    // An unreadable volume gives way to 100.
    EXPECT_EQ(options.VolumeMusic, 100);
    options.VolumeMusic = 30;
    options.SaveSettings(true);
    // Saving puts a readable number in place of the damaged one.
    EXPECT_EQ(SaveObject::Load("gOpt")->GetInt("vMus"), 30);
}

// Compares the client's money and cards with the server's after each of 4,000 steps. Replies are whole,
// repeated, cut off or have damaged cards. Some steps add a reward before the server's answer, which is a
// refusal and may come after other replies.
TEST_F(HubFlowTest, AmountsEqualTheServersAfterThousandsOfReplies) {
    Load();
    Connector->ResyncErrors = 1 << 30;  // else the errors below would reload everything
    // The fixed seed repeats the same steps in each run, so the step named by a failure can be
    // found again.
    std::mt19937 chance(7);
    const auto any = [&](int count) { return static_cast<int>(chance() % static_cast<unsigned>(count)); };
    // With gold and gems, this is the server's side of the comparison. Only section changes their
    // values, and always together with the text it returns.
    std::map<int, int> owned;
    int gold = 0, gems = 0;
    std::string last;
    const auto card = [&](int id) {
        const std::string text = std::to_string(id);
        return "\"" + BoltWith({{0, text}, {1, text}, {27, std::to_string(owned[id])}}) + "\"";
    };
    const char* damage[] = {"null", "{}", "[]", "7", "\"\"", "\"x|y\"", "{\"ID\":\"z\"}", "\"101\"|"};
    const auto section = [&] {
        std::string cards;
        for (int i = any(4); i > 0; --i) {
            const int id = 101 + any(20);
            owned[id] = any(50);
            cards += (cards.empty() ? "" : ",") + card(id);
            // Puts a broken entry behind a good one; the good ones around it still have to count.
            if (any(4) == 0) cards += std::string(",") + damage[any(7)];
        }
        gold = any(10000);
        gems = any(1000);
        last = fmt::format(R"({{"campaign":{{"gold":{},"gold2":{},"cards":[{}]}}}})", gold, gems, cards);
        return last;
    };
    const auto tell = [&] {
        // The last whole reply has been delivered before, so neither repeating it nor cutting it
        // off changes the expected amounts.
        switch (any(5)) {
            case 0:  // the same reply twice
                return Tell(last);
            case 1:  // cut off on its way: an error like any other
                return Tell(last.substr(0, static_cast<size_t>(any(static_cast<int>(last.size())))));
            default:
                Tell(section());
        }
    };
    // Shows a reward before the server's answer, lets up to two other replies pass and then
    // refuses it. If one of those has set the amounts anew, the reward is gone already, and the
    // rollback must not take it off again.
    const auto takeAndLose = [&] {
        const auto reward = ServerCard::CreateCardFromReward(
            engine::Json::Parse(any(2) ? R"({"t":"gold","v":50,"n":50,"a":1})"
                                       : R"({"t":"card","n":3,"a":1,"d":)" + card(101 + any(20)) + "}"));
        // The callback keeps a plain pointer to the package, since an owning one would make the
        // package hold on to itself.
        const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
        package->CallbackError = [package = package.get()](VanePackage&) { package->DoRollback(); };
        Campaign->AwardRewardCard(*reward, package.get());
        Network->SessionSend(package);
        // The place of the claim is noted, because the replies in between add requests behind it.
        const size_t claim = Connector->Sent.size() - 1;
        for (int others = any(3); others > 0; --others) tell();
        Connector->Answer(claim, R"({"error":"LATE"})");
        Frames(1, 0.01);
    };
    ExpectedLog::AllowExceptions(100000);
    // Fills the last reply before the loop: cutting off an empty text would ask for a remainder by
    // 0.
    Tell(section());
    for (int step = 0; step < 4000; ++step) {
        if (any(6) == 0)
            takeAndLose();
        else
            tell();
        ASSERT_EQ(Campaign->Gold, gold) << step;
        ASSERT_EQ(Campaign->Gold2, gems) << step;
        // All cards named so far are compared at each step, so a wrong number is noticed at the
        // step that caused it.
        for (const auto& [id, number] : owned)
            ASSERT_EQ(Campaign->GetCardCount(id), number) << step << " " << last;
    }
    // Ends the large allowance together with this test.
    ExpectedLog::AllowedExceptions() = 0;
}

}  // namespace
