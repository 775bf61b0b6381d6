// The developers' tools: each can be opened by itself, and each of its buttons works.
#include "house/DrivenClient.h"

#include <gtest/gtest.h>

#include <fstream>
#include <string>

namespace {

class Tools : public testing::TestWithParam<const char*>, protected DrivenClient {
  protected:
    // The base class starts the client while the fixture is built, so the scene is chosen here:
    // the parameter "cards" opens tools/cards.
    Tools() : DrivenClient({"--scene", std::string("tools/") + GetParam()}) {}
    // Cuts the path of a button out of an entry. "/Orders/Content/" has 16 characters, so
    // "Bench/Orders/Content/Reset 80 40" gives "Content/Reset". Entries without that part are left
    // out, and a name ends at its first space.
    std::vector<std::string> Buttons() {
        std::vector<std::string> buttons;
        std::istringstream list(Ask("controls"));
        for (std::string control; std::getline(list, control, ';');)
            if (const size_t at = control.find("/Orders/Content/"); at != std::string::npos)
                buttons.push_back("Content/" + control.substr(at + 16, control.find(' ', at) - at - 16));
        return buttons;
    }
};

TEST_P(Tools, HaveOnlyButtonsThatWork) {
    Do("wait Bench 20; skip 1");
    // The list is read once, before the first tap, so buttons that a tap brings up are not
    // visited.
    for (const std::string& button : Buttons()) Do("tap " + button + "; skip 2");
    Do("quit");
    // The log is read after the client has ended, when it can write no more lines.
    EXPECT_EQ(Client->End(), 0);
    std::ifstream log(LogFile());
    for (std::string line; std::getline(log, line);)
        EXPECT_FALSE(line.starts_with("[error]") || line.starts_with("[exception]")) << line;
}
INSTANTIATE_TEST_SUITE_P(All, Tools,
                         testing::Values("network", "effects", "camera", "cards", "figure", "text", "load",
                                         "faces", "portraits", "upload"));

class DeveloperMode : public testing::Test, protected DrivenClient {
  protected:
    void OpenMenu() {
        StartClient();
        Do("wait PanelReady/Content/Menu/Regular 20; skip 2");
    }
};

TEST_F(DeveloperMode, IsSwitchedOnInTheOptionsAndKeptAfterARestart) {
    // The first run accepts the name, so that the later ones reach the menu without this box.
    Do("wait MessageBoxInput 20; skip 1; tap MessageBoxInput/Panel/Consent/Box");
    Do("tap MessageBoxInput/Panel/Buttons/ButtonOK; wait PanelReady/Content 10; skip 2; quit");
    Client->End();
    Server.Control("profile",
                   R"({"uid":1000,"notes":{"battles":1,"login":{"streak":1,"day":)" + Server.Today() + "}}}");
    OpenMenu();
    EXPECT_EQ(Ask("tap ButtonShowDB"), "error there is no ButtonShowDB");
    Do("tap ButtonOptions/Button; skip 1; tap ButtonAbout; skip 1");
    // Nine taps go twice round the corners 0, 1, 3, 2 and end on the first one again.
    for (const char corner : std::string("013201320")) Do(std::string("tap Misc") + corner);
    Do("tap About/Panel/ButtonClose; tap ButtonShowDB; tap ButtonLoginFail; quit");
    Client->End();
    OpenMenu();
    Do("tap ButtonShowDB");
    // The tap before the restart left this value at 1; Prov Login was not tapped and stays 0.
    EXPECT_EQ(Ask("text ButtonLoginFail"), "ok Login Fail: 1");
    EXPECT_EQ(Ask("text ButtonProvider"), "ok Prov Login: 0");
}

TEST(Scenes, AClientWithoutItsFirstSceneEndsWithAnError) {
    const OwnFolder folder;
    const std::string log = folder / "log";
    Program client({CLIENT, "--scene", "tools/nowhere", "--headless", "--data", folder / "player"}, log);
    EXPECT_EQ(client.End(), 1);
    std::ostringstream told;
    told << std::ifstream(log).rdbuf();
    EXPECT_NE(told.str().find("tools/nowhere"), std::string::npos) << told.str();
}

}  // namespace
