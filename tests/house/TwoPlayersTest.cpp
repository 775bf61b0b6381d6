// Two players on one server, each with his own client: each sees what the other does.
#include "house/DrivenClient.h"

#include <gtest/gtest.h>

#include <sstream>
#include <string>
#include <vector>

namespace {

// The profile of each player: three heroes who may go to war, a score, gold in the keep, and today's login
// reward. Each player is the first opponent that the other one finds, since players come before villagers.
std::string Profile(int userID, const std::string& today) {
    // The day goes into the JSON as it stands, so it must already be a valid JSON value. The
    // checks after the raid subtract from the score of 500 and the gold of 400.
    return R"({"uid":)" + std::to_string(userID) + R"(,"notes":{"battles":1,"war":{"score":500,"stash":400},
        "login":{"streak":1,"day":)" +
           today + R"(}},
    "heroes":{"11":{"level":4,"xp":0},"12":{"level":4,"xp":0},"13":{"level":4,"xp":0}},
    "decks":{"1":{"name":"First Party","heroes":[11,12,13],"worn":[[0,0,0],[0,0,0],[0,0,0]],"cards":{"111":4},"valid":1}}})";
}

class Player : public DrivenClient {
  public:
    using DrivenClient::DrivenClient;

    // The input already holds a text; LeftControl+A selects it, so that the typed name replaces
    // it.
    void SignIn(const std::string& name) {
        Do("wait MessageBoxInput 60; skip 1; tap MessageBoxInput/Panel/Input; key LeftControl+A; type " +
           name +
           "; tap MessageBoxInput/Panel/Consent/Box; tap MessageBoxInput/Panel/Buttons/ButtonOK;"
           "wait PanelReady/Content 20; skip 2");
    }
    // The label's text without direction marks and pictures.
    std::string Text(const std::string& label) {
        // Each mark takes three bytes in UTF-8, and erasing goes on until none is found, since a
        // label can hold several. An answer that does not start with "ok " becomes an empty text,
        // so callers cannot tell a missing label from an empty one.
        std::string text = Ask("text " + label);
        for (const char* mark : {"\u2068", "\u2069", "\uFFFC"})
            for (size_t at = text.find(mark); at != std::string::npos; at = text.find(mark))
                text.erase(at, std::string(mark).size());
        return text.starts_with("ok ") ? text.substr(3) : "";
    }
    // Reads a sign and the digits after it, and stops at the first other character: "-25 points"
    // gives -25. A missing label gives 0.
    int Number(const std::string& label) { return std::atoi(Text(label).c_str()); }
    // The points of all controls with this name, in their order.
    std::vector<std::string> Points(const std::string& name) {
        // An entry such as "Panel/ButtonOK 640 400" gives "640 400": the 2 stands for the slash
        // and the space around the name, which also keep longer names from matching.
        std::vector<std::string> points;
        std::istringstream controls(Ask("controls"));
        for (std::string control; std::getline(controls, control, ';');)
            if (const size_t at = control.find("/" + name + " "); at != std::string::npos)
                points.push_back(control.substr(at + name.size() + 2));
        return points;
    }
    void Accept() { Do("wait MessageBox 5; skip 1; tap MessageBox/Panel/Buttons/ButtonOK; skip 1"); }
    void Leave() { Do("tap ButtonBack; skip 1"); }

    void Say(const std::string& text) {
        Do("tap ContainerChat/Writing/Input; type " + text + "; tap ButtonSend");
    }
    bool ReadsSoon(const std::string& text) {
        // Row 0 may bear either name, so both are asked for in each round, up to 600 questions
        // before giving up.
        for (int frame = 0; frame < 300; ++frame)  // each question takes one frame
            for (const char* row : {"Item: 0", "CR: 0"})
                if (Text("ContainerChat/Window/View/Rows/" + std::string(row) + "/Text/Words") == text)
                    return true;
        return false;
    }

    struct Prize {
        int Score = 0, Gold = 0;
    };
    // Starts in the menu, raids `name`, the first opponent in the list, wins, and returns to the war screen.
    Prize Raid(const std::string& name) {
        Do("tap ButtonRaids; skip 1; tap ButtonAttack; wait Opponent 20; skip 3");
        EXPECT_EQ(Text("Opponent/Username"), name);
        // The prize has to be read here, before the battle replaces this screen. Braces evaluate
        // from left to right, so the score is asked for first.
        const Prize prize{Number("Opponent/Prize/Win"), Number("Opponent/Prize/Gold/Amount")};
        Do("tap Opponent/ButtonRaid; skip 1; tap PanelDeckSelect/Content/Decks/DeckSelector/DeckSelectItem;"
           "wait PanelInGame/Content 20");
        GoOnUntil("ButtonEndTurn");
        // This order must reach the server before the turn ends, as it is the end of the turn that
        // finishes the battle.
        Server.Control("battle", R"({"end":"won"})");
        Do("tap ButtonEndTurn; skip 0.5; tap MessageBox/Panel/Buttons/ButtonOK");
        GoOnUntil("ButtonAttack");
        return prize;
    }

  private:
    void GoOnUntil(const std::string& control) {
        // Stops as soon as the control is listed, and gives up after 60 rounds. A round taps at
        // most one thing, the first in this order that is present, and then lets a second pass so
        // that the next list shows the effect.
        for (int i = 0; i < 60 && Points(control).empty(); ++i) {
            for (const char* next : {"ButtonSkip", "ButtonContinue", "Cover", "ModalScreen", "Taps"})
                if (const auto points = Points(next); !points.empty()) {
                    Ask("tap " + points.front());
                    break;
                }
            Do("skip 1");
        }
        EXPECT_FALSE(Points(control).empty()) << Ask("battle");
    }
};

class TwoPlayers : public testing::TestWithParam<bool> {  // the parameter: whether the server knows only the
                                                          // standard requests
  protected:
    void SetUp() override {
        // The profiles are stored for these ids before either player has signed in. The first new
        // player gets 1000, so Ann has to sign in before Ben.
        for (const int userID : {1000, 1001})
            Ann.Server.Control("profile", Profile(userID, Ann.Server.Today()));
        Ann.SignIn("Ann");
        Ben.SignIn("Ben");
    }
    // Ann founds a clan, lets Ben in, and makes him an officer.
    void MeetInAClan() {
        Ann.Do(
            "tap ButtonClan/Button; skip 1; tap ButtonFound; skip 1;"
            "tap PanelClanCreate/Content/Panel/Name/Field; type Lantern Eaters; tap ButtonSubmit;"
            "wait TabSettings 5; skip 1; tap TabSettings; skip 0.5; tap Rules/Invite; skip 0.5");
        // One tap has changed the rule to Approve, so Ben's button reads Apply and he needs Ann's
        // consent.
        EXPECT_EQ(Ann.Text("Rules/Invite/Value"), "Approve");
        Ann.Leave();
        Ben.Do("tap ButtonClan/Button; skip 1; tap SearchClanInput; type eaters; tap ButtonSearch; skip 1");
        EXPECT_EQ(Ben.Text("Rows/CR: 0/Title"), "Lantern Eaters");
        EXPECT_EQ(Ben.Text("Rows/CR: 0/ButtonJoin/Text"), "Apply");
        Ben.Do("tap Rows/CR: 0/ButtonJoin");
        Ben.Accept();

        Ann.Do(
            "tap ButtonClan/Button; skip 1; tap TabSettings; skip 0.5; tap Rules/Applicants; skip 0.5;"
            "tap MemberRows/CR: 0; wait ButtonApprove 5; skip 1; tap ButtonApprove");
        Ann.Accept();
        Ann.Do("tap ButtonPromote; skip 1");
        const std::vector<std::string> ranks = Ann.Points("ListButton");
        // Keeps ranks[1] within bounds. A failure here leaves only this method; the test goes on
        // with its next call.
        ASSERT_GE(ranks.size(), 2U);
        Ann.Do("tap " + ranks[1]);
        Ann.Accept();
        Ann.Leave();
        Ben.Do("wait MessageBox 5; skip 1");
        EXPECT_EQ(Ben.Ask("screen"), "ok PanelClanMain");
        EXPECT_NE(Ben.Text("MessageBox/Panel/Body/Text").find("Lantern Eaters"), std::string::npos);
        for (; !Ben.Points("ButtonOK").empty(); Ben.Do("skip 2")) Ben.Accept();
    }
    void TalkInEachChannel() {
        Ann.Do("tap ButtonChat; skip 1");
        Ben.Do("tap ButtonChat; skip 1");
        // The officers' tab needs the promotion from MeetInAClan. Both players switch before
        // either speaks, since ReadsSoon looks at the rows on the screen.
        for (const std::string channel : {"TabClan/Tab", "TabOfficers/Tab", "TabAll"}) {
            for (Player* player : {&Ann, &Ben}) player->Do("tap " + channel + "; skip 0.5");
            Ann.Say("Who is there?");
            EXPECT_TRUE(Ben.ReadsSoon("Who is there?")) << channel;
            Ben.Say("I am.");
            EXPECT_TRUE(Ann.ReadsSoon("I am.")) << channel;
        }
        for (Player* player : {&Ann, &Ben}) {
            player->Do("tap ButtonChat; skip 0.5");
            player->Leave();
        }
    }

    // Ben is made from Ann, so she has to be declared first; he is also destroyed first, while she
    // still exists.
    Player Ann{{}, GetParam()}, Ben{Ann, "ben"};
};

TEST_P(TwoPlayers, MeetInAClanAndRaidEachOther) {
    MeetInAClan();
    TalkInEachChannel();

    Ann.Do("tap ButtonClan/Button; skip 1; tap TabMembers; skip 1");
    EXPECT_EQ(Ann.Points("CR: 1").size(), 1U);
    Ben.Do(
        "tap ButtonClan/Button; skip 1; tap TabMembers; skip 1; tap MemberRows/CR: 0; wait ButtonMessage 5;"
        "skip 1; tap ButtonMessage; skip 1; tap ModalUserMessageBox/Panel/Letter; type To arms;"
        "tap ButtonSend; gone ModalUserMessageBox 5; tap ButtonIgnore; skip 1");
    Ben.Leave();
    Ben.Do("tap TabSettings; skip 0.5; tap ButtonLeave");
    Ben.Accept();
    Ben.Do("wait PanelReady/Content 10");

    Ann.Do("gone MemberRows/CR: 1 10; skip 1");
    // The one row left may be called CR: 0 or Item: 0. Text gives nothing for the missing one, so
    // the two together make "Ann" once.
    EXPECT_EQ(Ann.Text("MemberRows/CR: 0/Name") + Ann.Text("MemberRows/Item: 0/Name"), "Ann");
    Ann.Do("tap ButtonChat; skip 1; tap TabLetters; skip 1");
    EXPECT_EQ(Ann.Text("Letters/Content/MessageListElement/Adress/Who"), "FROM: Ben");
    EXPECT_EQ(Ann.Text("Letters/Content/MessageListElement/Text/Words"), "To arms");
    Ann.Do("tap ButtonChat; skip 0.5");
    Ann.Leave();

    const Player::Prize prize = Ann.Raid("Ben");
    EXPECT_GT(prize.Score, 0);
    EXPECT_EQ(prize.Gold, 100);
    Ben.Do("skip 61; wait ModalRaidsPanel 5; skip 1");
    EXPECT_EQ(Ben.Text("Raids/CR: 0/Card/Attacker").substr(0, 3), "Ann");
    // The report shows Ben's loss as the negative of Ann's prize: her 100 gold are -100 here, and
    // 400 - 100 = 300 remain in the stash below.
    EXPECT_EQ(Ben.Number("Raids/CR: 0/Card/Score"), -prize.Score);
    EXPECT_EQ(Ben.Number("Raids/CR: 0/Card/Gold/Amount"), -prize.Gold);
    Ben.Do("tap ButtonDone; skip 1; tap ButtonRaids; skip 1");
    EXPECT_EQ(Ben.Number("Standing/Score"), 500 - prize.Score);
    EXPECT_EQ(Ben.Number("Stash/Full/Counter/Number"), 400 - prize.Gold);
    // Raid starts from the menu, so Ben has to leave the war screen first.
    Ben.Leave();
    EXPECT_GT(Ben.Raid("Ann").Score, 0);
}

INSTANTIATE_TEST_SUITE_P(Servers, TwoPlayers, testing::Bool(),
                         [](const auto& isPlain) { return isPlain.param ? "Plain" : "Own"; });

}  // namespace
