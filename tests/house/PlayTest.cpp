// Whole runs of the client against the local server.
#include "house/Traveller.h"
#include "support/Riches.h"

#include <gtest/gtest.h>

#include <cstring>
#include <filesystem>
#include <fstream>
#include <map>
#include <regex>
#include <sstream>

namespace {

namespace fs = std::filesystem;

// Runs a real client by text commands, as a player would use it, and compares its answers with
// exact strings. Do() is used for steps that have to work, Ask() where the answer matters or where
// a tap may find nothing. Through Server.Control the tests change the other side: they set up
// profiles, delay or lose replies, or decide a battle. Many begin with SignIn() and AcceptName(),
// which lead to the player "Warden 1000" with the uid 1000, and then restart or kill the client to
// see what has been kept.
class Playing : public testing::Test, protected Traveller {
  protected:
    // Prints the last 6000 characters of the log if the test has failed, or the whole log if it is
    // shorter. The base classes are destroyed after this body, so the path of the log can still be
    // asked for here.
    ~Playing() override {
        const std::string log = Log();
        if (HasFailure())
            std::fputs(log.substr(log.size() - std::min<size_t>(log.size(), 6000)).c_str(), stderr);
    }
    // Ends the client in the regular way and checks its exit code, unlike the tests that kill it
    // with SIGKILL.
    void Restart() {
        Do("quit");
        EXPECT_EQ(Client->End(), 0);
        StartClient();
    }

    // A file that is missing or can't be opened gives an empty string, not an error.
    static std::string Read(const fs::path& file) {
        std::ostringstream text;
        text << std::ifstream(file).rdbuf();
        return text.str();
    }
    std::string Log() const { return Read(LogFile()); }

    // A successful tap on ButtonNextHero is the sign that it is the player's turn. Until then
    // dialogues and help boxes are tapped away, a second at a time. After 40 attempts it returns
    // without a failure of its own, so the caller's next check has to notice.
    void ReachOwnTurn() {
        for (int i = 0; i < 40 && Ask("tap ButtonNextHero") != "ok"; ++i) {
            Ask("tap PanelInGame/Content/ModalScreen");
            Ask("tap MessageBoxInfo/Panel/ButtonOK");  // closes a help box
            Do("skip 1");
        }
    }
    void ReachSummary() {
        for (int i = 0; i < 40 && Ask("screen") != "ok PanelGameSummary"; ++i) {
            Ask("tap PanelInGame/Content/ModalScreen");
            Do("skip 1");
        }
        EXPECT_EQ(Ask("screen"), "ok PanelGameSummary");
    }
    // The map sorts the fields by name, so they are filled in as Email, Password, PasswordRepeat,
    // Username, whatever order the caller writes. Text is typed after what a field already holds,
    // which lets a test complete an entry later.
    void Fill(const std::string& panel, const std::map<std::string, std::string>& fields) {
        for (const auto& [field, text] : fields)
            Do("tap " + panel + "/Content/Panel/" + field + "/Field; type " + text);
    }
    // Expects 500 gold as well as the name, so it suits only tests in which the player has neither
    // earned nor spent gold.
    void ExpectMenu(const std::string& name) {
        Do("wait PlayerName 20");
        EXPECT_EQ(Ask("screen"), "ok PanelReady");
        EXPECT_EQ(Ask("text PlayerName"), "ok " + name);
        EXPECT_EQ(Ask("text InfoBarCampaign/Gold"), "ok 500");
    }
};

TEST_F(Playing, ANameIsRefusedThenAcceptedAndKeptAfterARestart) {
    SignIn();
    // The refusal is used up by one request: nothing clears it, and AcceptName() must then
    // succeed.
    Server.Control(
        "fault", R"({"page":"register","a":"updateCredentials","do":"error","code":"NAME","text":"Taken."})");
    Do("tap MessageBoxInput/Panel/Buttons/ButtonOK; skip 1; gone PanelReady/Content; wait MessageBoxInput 5; "
       "skip 1");
    AcceptName();  // the text and the consent are still there
    Restart();
    Do("wait PanelReady/Content 20; skip 2");
    ExpectMenu("Warden 1000");
    // The log contains neither the session's key nor the device's secret.
    EXPECT_EQ(Log().find("\"skey\":\"***\"") != std::string::npos, true);
    // The database is SQLite, which may still hold recent changes in the file ending in "-wal", so
    // both are searched.
    const std::string accounts =
        Read(Server.Folder / "server/server.db") + Read(Server.Folder / "server/server.db-wal");
    for (const char* key : {"\"key\":\"", "\"secret\":\""}) {
        // Takes the 16 characters after the first such label in the database and looks for them in
        // the log. The assertion before that matters: without a secret to look for, the check
        // would prove nothing.
        const size_t start = accounts.find(key);
        ASSERT_NE(start, std::string::npos) << key;
        EXPECT_EQ(Log().find(accounts.substr(start + std::strlen(key), 16)), std::string::npos) << key;
    }
}

TEST_F(Playing, AScriptCanTapWhatTheControlsCommandLists) {
    SignIn();
    const std::string box = Ask("controls");
    // The space at the end belongs to the search: it ends the name, and the position follows. From
    // "MessageBoxInput/Panel/Buttons/ButtonOK 640 500;" the code takes "640 500", up to the
    // semicolon.
    const std::string button = "MessageBoxInput/Panel/Buttons/ButtonOK ";
    const size_t start = box.find(button);
    ASSERT_NE(start, std::string::npos) << box;
    const size_t point = start + button.size();
    const std::string at = box.substr(point, box.find(';', point) - point);
    EXPECT_EQ(Ask("at MessageBoxInput/Panel/Buttons/ButtonOK"), "ok " + at);
    // The answer names the screen, then the box on top of it or "-" if there is none, then three
    // numbers for the battle, which are 0 outside of one.
    EXPECT_EQ(Ask("battle"), "ok PanelLoginService MessageBoxInput 0 0 0");
    Do("hold " + at + " 0.2; wait PanelReady/Content 10; skip 2");
    EXPECT_EQ(Ask("battle"), "ok PanelReady - 0 0 0");
    EXPECT_EQ(Ask("controls").find(button), std::string::npos);
}

TEST_F(Playing, ASecondClientOrADamagedFileDoesNotLoseTheAccount) {
    SignIn();
    AcceptName();
    // The first client is moved aside so that it keeps running while StartClient() fills Client
    // with a second one on the same folder. The second must give up with exit code 1 and name the
    // --data option in its log; then the first is put back and must still work.
    std::unique_ptr<Program> first = std::move(Client);
    StartClient();
    EXPECT_EQ(Client->End(), 1);
    EXPECT_NE(Log().find("a folder of its own with --data"), std::string::npos);
    Client = std::move(first);
    ExpectMenu("Warden 1000");

    Do("quit");
    EXPECT_EQ(Client->End(), 0);
    // Cuts the file off after 100 bytes, as if writing it had been interrupted. The same player
    // must appear nevertheless.
    fs::resize_file(Server.Folder / "player/preferences.json", 100);
    StartClient();
    Do("wait PanelReady/Content 20; skip 2");
    ExpectMenu("Warden 1000");
}

TEST_F(Playing, AnAccountWithAnEmailIsKnownOnAnotherDevice) {
    const std::string toLogin =
        "wait MessageBoxInput 20; skip 1; tap MessageBoxInput/Panel/Buttons/ButtonCancel;"
        "wait Retry 5; skip 1; gone Platform 1; tap ButtonEmail; skip 1";
    Do(toLogin + "; tap PanelUnregistered/Content/Panel/ButtonNew; skip 1");
    // The repeated password lacks its end, so the account must not be created yet. Typing ".attic"
    // below completes "owl.in" to the same password.
    Fill("PanelNew", {{"Username", "Hilda"},
                      {"Email", "hilda@quillvane.example"},
                      {"Password", "owl.in.attic"},
                      {"PasswordRepeat", "owl.in"}});
    Do("tap PanelNew/Content/Panel/ButtonCreate; skip 1");
    EXPECT_EQ(Ask("screen"), "ok PanelNew") << "the passwords differ";
    Do("tap PanelNew/Content/Panel/PasswordRepeat/Field; type .attic; skip 1;"
       "tap PanelNew/Content/Panel/ButtonCreate; wait PanelReady/Content 10; skip 2");
    ExpectMenu("Hilda");
    Restart();
    Do("wait PanelReady/Content 20; skip 2");
    ExpectMenu("Hilda");

    Do("quit");
    EXPECT_EQ(Client->End(), 0);
    // Without the player's folder the client has nothing of the account left, just as on another
    // device.
    fs::remove_all(Server.Folder / "player");
    StartClient();
    Do(toLogin);
    // "owl" is refused first. The field keeps it, so that typing ".in.attic" makes it the right
    // password.
    Fill("PanelUnregistered", {{"Email", "hilda@quillvane.example"}, {"Password", "owl"}});
    Do("skip 1; tap PanelUnregistered/Content/Panel/ButtonLogin; log LOGIN FAILED 5; skip 1");
    EXPECT_EQ(Ask("screen"), "ok PanelUnregistered");
    // Holds the reply back for 3 seconds, so that Escape is pressed while the login is still under
    // way.
    Server.Control("fault", R"({"page":"register","do":"late","seconds":3})");
    Do("tap PanelUnregistered/Content/Panel/Password/Field; type .in.attic; skip 1;"
       "tap PanelUnregistered/Content/Panel/ButtonLogin; key Escape; skip 0.5");
    EXPECT_EQ(Ask("screen"), "ok PanelUnregistered") << "no other account while this one is on its way";
    Do("skip 3; wait PanelReady/Content 10; skip 2");
    ExpectMenu("Hilda");
    EXPECT_EQ(Log().find("attic"), std::string::npos) << "the password is told to nobody";
}

TEST_F(Playing, WhenItsSessionHasEndedTheClientTellsThePlayerAndSignsInAgain) {
    SignIn();
    AcceptName();
    // The server must not run while its database is rewritten, or it could work on with what it
    // holds or write over the change.
    Server.Stop();
    // Renames the list of sessions in the database, to a name of the same length: the server finds no
    // session.
    const fs::path kept = Server.Folder / "server/server.db";
    const std::string text = Read(kept), ended = std::regex_replace(text, std::regex("devices"), "dexices");
    // Proves that the name was found and replaced. Otherwise the session would still be valid, and
    // the test would wait for a message that has no cause.
    ASSERT_NE(text, ended);
    std::ofstream(kept) << ended;
    Server.Start();
    // Nothing is tapped here: within this minute the client has to find out by itself that the
    // session has ended.
    Do("skip 61; wait MessageBox 10; skip 1");
    EXPECT_EQ(Ask("text MessageBox/Panel/Body/Text"), "ok This session has ended. Please sign in again.");
    Do("tap MessageBox/Panel/Buttons/ButtonOK; gone PanelReady/Content 5;"
       "wait PanelReady/Content 20; skip 2");
    ExpectMenu("Warden 1000");
}

TEST_F(Playing, NewContentIsLoadedWhileTheGameRuns) {
    SignIn();
    AcceptName();
    // With the content of another bundle under its name, text.kelb differs from the file that the
    // client has loaded.
    fs::remove(Server.Bundles() / "text.kelb");
    fs::copy_file(Server.Bundles() / "cards.kelb", Server.Bundles() / "text.kelb");
    fs::remove(Server.Bundles() / "versions.json");  // then the server lists the files that are there
    Do("skip 3600; wait MessageBox 5; skip 1");
    EXPECT_EQ(Ask("text MessageBox/Panel/Ribbon/Title"), "ok New Content");
    Do("tap MessageBox/Panel/Buttons/ButtonOK; gone PanelReady/Content 5; wait PanelReady/Content 30; skip "
       "2");
    ExpectMenu("Warden 1000");
    EXPECT_NE(Log().find("NEW VERSIONS"), std::string::npos);
}

// Kills the client in a dialogue, in the player's turn, in the enemies' turn and at the rewards.
TEST_F(Playing, ABattleGoesOnAfterTheClientWasKilled) {
    const std::string intoBattle = "wait PanelInGame/Content 20; skip 1";
    // Kills the client and goes back into the battle from the menu. It waits for PanelInGame, so
    // it fails if the battle is lost, even when the kill came at the summary.
    const auto die = [&] {
        Client->End(SIGKILL);
        StartClient();
        // The first tap closes the box of the daily login.
        Do("wait PanelReady/Content 20; skip 2; tap 300 300; skip 1; tap ButtonPlay;" + intoBattle);
    };
    SignIn();
    AcceptName();
    Do("tap ButtonPlay; skip 60;" + intoBattle);
    // Compares the start of the answer only: the screen, no box, and 1 for a battle under way. The
    // turn and the actions follow after these 18 characters.
    EXPECT_EQ(Ask("battle").substr(0, 18), "ok PanelInGame - 1");
    die();
    ReachOwnTurn();
    const std::string life = Ask("text HeroStatsPanel/Details/Life/Value");
    // Makes sure that a value was read. Two failed answers would also be equal below, and the
    // comparison would pass without any life points.
    EXPECT_EQ(life.substr(0, 3), "ok ");
    die();
    ReachOwnTurn();
    EXPECT_EQ(Ask("battle").substr(0, 20), "ok PanelInGame - 1 0");
    EXPECT_EQ(Ask("text HeroStatsPanel/Details/Life/Value"), life);
    // Ends the turn and waits just half a second, so that the kill comes during the enemies' turn.
    Do("tap ButtonEndTurn; skip 0.5; tap MessageBox/Panel/Buttons/ButtonOK; skip 0.5");
    die();
    ReachOwnTurn();
    // The player's first turn was number 0 and his next is number 2, as the enemies' turn between
    // them counts too.
    EXPECT_EQ(Ask("battle").substr(0, 20), "ok PanelInGame - 1 2");
    Server.Control("battle", R"({"end":"won"})");
    Do("tap ButtonEndTurn; skip 0.5; tap MessageBox/Panel/Buttons/ButtonOK");
    ReachSummary();
    // The summary has been reached but not left. After the kill the client must lead to it again,
    // so that the player doesn't miss it.
    die();
    ReachSummary();
}

TEST_F(Playing, APurchaseIsDeliveredOnceThoughTheClientWasKilled) {
    SignIn();
    AcceptName();
    // The restart that follows lets the client load the profile that was changed on the server.
    Server.Control("profile", R"({"uid":1000,"notes":{"battles":1}})");
    Restart();
    const std::string lost = R"({"a":"iap","do":"drop"})",
                      answeredLate = R"({"a":"iap","do":"late","seconds":5})";
    // In the first round the reply to the receipt is lost, in the second it comes too late. The
    // second total is 1200 above the first, the gems of one purchase; a purchase delivered twice
    // would give more.
    for (const auto& [fault, gems] : {std::pair(lost, "1.250"), {answeredLate, "2.450"}}) {
        // Closes the box of the daily login, and in the second round the message about the purchase.
        Do("wait PanelReady/Content 20; skip 3; tap 300 300; skip 2");
        Ask("tap MessageBox/Panel/Buttons/ButtonOK");
        Do("skip 2; tap ButtonShop/Button; skip 2; tap TabGems; skip 2");
        // The first fault is for the order, the second one for the receipt.
        Server.Control("fault", R"({"a":"iap","do":"late","seconds":0.1})");
        Server.Control("fault", fault);
        Do("tap ShopGems/Content/Shelves/Gems/GUICard; log Purchasing product 10; skip 1");
        // Lets half a second pass by waiting for a control that doesn't exist, hence Ask(), as the
        // answer is no success. That is longer than the 0.1 seconds of the order's reply and
        // shorter than the 5 seconds of the receipt's, so the client dies between the two.
        Ask("wait Nothing 0.5");
        Client->End(SIGKILL);
        StartClient();
        Do("wait PanelReady/Content 20; skip 5");
        // Nobody has tapped anything since the start, so the client must have completed the
        // purchase by itself.
        EXPECT_EQ(Ask("text InfoBarCampaign/Gems"), std::string("ok ") + gems) << fault;
    }
}

TEST_F(Playing, APackFromTheShopIsOpened) {
    SignIn();
    AcceptName();
    Server.Control("profile", R"({"uid":1000,"gems":100,"notes":{"battles":1}})");
    Restart();
    Do("wait PanelReady/Content 20; skip 3; tap 300 300; skip 2");
    Do("tap InfoBarCampaign/Gems; skip 1; tap ButtonGemShop; skip 2; tap TabGold; skip 1");
    // Keeps the card's position, without the "ok " before it, so that both taps hit the same point
    // even if the first one changes what lies there.
    const std::string tap = "tap " + Ask("at ShopGold/Content/Shelves/Gear/GUICard").substr(3);
    Do(tap + "; skip 1;" + tap + "; wait ButtonCardsDone 10; skip 1");
    // Taps along the row from x = 200 to 1080 in steps of 80, which needs no knowledge of where
    // the cards lie.
    for (int x = 200; x < 1100; x += 80) Do("tap " + std::to_string(x) + " 380");  // turns over each card
    Do("skip 2; tap ButtonCardsDone; skip 1");
    EXPECT_EQ(Ask("battle"), "ok ShopGold - 0 0 0");
}

TEST_F(Playing, APausedBattleStandsStillAndAResignedOneIsLeft) {
    SignIn();
    AcceptName();
    Do("tap ButtonPlay; skip 60; wait PanelInGame/Content 20; skip 1");
    ReachOwnTurn();
    Do("tap PanelInGame/Content/Controls/ButtonMenu; skip 1");
    // The whole answer is kept, with the turn and the actions, so any move made during the 30
    // seconds of the pause would show up as a difference.
    const std::string paused = Ask("battle");
    EXPECT_EQ(paused.substr(0, 26), "ok PanelInGamePauseMenu - ");
    Do("skip 30");
    EXPECT_EQ(Ask("battle"), paused);
    Do("tap ButtonResign; skip 1; tap MessageBox/Panel/Buttons/ButtonOK; skip 5");
    EXPECT_EQ(Ask("battle").find("PanelInGame"), std::string::npos);
}

TEST_F(Playing, ANewPlayerGetsFromAreaToArea) {
    SignIn();
    AcceptName();
    Do("tap ButtonPlay; wait PanelStory/Content 5; skip 60; wait PanelInGame/Content 20");
    Fight();
    // The first battle starts straight from ButtonPlay; these areas are opened on the map. The
    // last area, below, is opened but not fought in: it is enough that the player can get there.
    for (const char* area : {"Noonbell Green (2)", "The Borrowed Wood (3)"}) {
        Open(area);
        Do("tap ButtonEnter; skip 2; wait PanelInGame/Content 20");
        Fight();
    }
    Open("Saint Orla's Crypt (5)");
    // The newline before the tag restricts the search to the starts of lines. The text after << is
    // built only if the check fails, so `line` is then a real position, and adding 1 skips the
    // newline.
    for (const char* fault : {"\n[error]", "\n[exception]"}) {
        const std::string log = Log();
        const size_t line = log.find(fault);
        EXPECT_EQ(line, std::string::npos) << log.substr(line + 1, 400);
    }
}

TEST_F(Playing, AMerchantWaitsWhileThePlayerBuysGems) {
    SignIn();
    AcceptName();
    Server.Control("profile", std::string(R"({"uid":1000,"gems":5,"notes":{"battles":1},
        "areas":{"6":{"open":1,"done":1,"won":4},"11":{"open":1,"won":1}},)") +
                                  Riches + "}");
    Server.Control("profile",
                   R"({"uid":1000,"heroes":{"11":{"level":9},"12":{"level":9},"13":{"level":9}}})");
    Restart();
    Do("video Finished; wait PanelReady/Content 20; skip 3; tap 300 300; skip 2;"
       "tap Video/Tile/Button; log VIDEO DONE 10");
    // The gems may arrive a moment after the video is done, so this asks up to 50 times, 0.2
    // seconds apart. The profile starts with 5 gems, and the video adds 2.
    for (int i = 0; i < 50 && Ask("text InfoBarCampaign/Gems") != "ok 7"; ++i) Ask("wait Nothing 0.2");
    EXPECT_EQ(Ask("text InfoBarCampaign/Gems"), "ok 7") << "for the video";
    Do("tap Campaign/ButtonPlay");
    Open("Candle Market (11)");
    Do("tap ButtonEnter; skip 2");
    // Ask() ignores a failure here, so the test goes on if there is no deck to choose.
    Ask("tap PanelDeckSelect/Content/Decks/DeckSelector/DeckSelectItem");
    Do("wait PanelInGame/Content 20; skip 1");
    // The merchant may come only after a dialogue and the shuffling of the deck. Both covers are
    // tapped on each pass, as either may be in the way.
    for (int i = 0; i < 40 && Ask("at ShopInterface/Content").substr(0, 2) != "ok"; ++i) {
        for (const char* cover : {"ModalScreen", "Overlays/DeckShuffle/Content/Cover"})
            Ask("tap PanelInGame/Content/" + std::string(cover));
        Do("skip 1");
    }
    Do("skip 1; tap InfoBarCampaign/Gems; skip 1; tap ButtonGemShop; skip 2");
    EXPECT_EQ(Ask("screen"), "ok ShopGems");
    // Leaving the gem shop must lead back into the battle, with the merchant still there: the next
    // lines buy a card from him without opening him again.
    Do("key Escape; skip 2");
    EXPECT_EQ(Ask("screen"), "ok PanelInGame");
    const std::string card = "tap " + Ask("at ShopInterface/Content/Panel/Shelf/GUICard").substr(3);
    Do(card + "; skip 1;" + card + "; skip 2");
    EXPECT_EQ(Ask("text PayCardNumber"), "ok 14") << "he still sells";
    Do("tap ButtonShopDone; skip 2; gone ShopInterface/Content 5");
}

TEST_F(Playing, TheGameGoesOnAfterMaintenanceAndAnOutage) {
    SignIn();
    AcceptName();
    // The change lies 3000 seconds ahead by the server's clock, so for now this is an announcement
    // and the menu stays usable.
    const std::string later = std::to_string(Server.Now() + 3000);
    Server.Control("maintenance", R"({"textpre":"Tea at five","statuschangetime":)" + later + "}");
    // In the menu the announcement stays until the player closes it.
    Do("skip 31; wait Announcement 5; skip 25; wait Announcement 1; tap Announcement/ButtonClose; gone "
       "Announcement 2");
    // With "text" in place of "textpre" the maintenance has begun: the client must show ServerDown
    // until null ends it, and then find its own way back to the menu.
    Server.Control("maintenance", R"({"text":"Back for tea"})");
    Do("skip 31; wait ServerDown 5");
    Server.Control("maintenance", "null");
    Do("skip 31; gone ServerDown 5; wait PanelReady/Content 20; skip 2");
    ExpectMenu("Warden 1000");

    // Unlike the maintenance, this is an outage without any notice. The client spends over a
    // minute without a server and must be in the menu again after another one, with no tap to help
    // it.
    Server.Stop();
    Do("skip 61; skip 2");
    Server.Start();
    Do("skip 61; skip 2");
    ExpectMenu("Warden 1000");
}

}  // namespace
