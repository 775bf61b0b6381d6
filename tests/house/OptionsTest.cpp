// Options are kept even if the client is killed.
#include "house/DrivenClient.h"

#include <gtest/gtest.h>

#include <string>

namespace {

// Changes settings in a paused battle, kills the client and compares what the restarted client
// shows in the menu, then does the same from the menu. Shown() joins the labels of the option
// buttons into one string, so that one comparison covers them together, while the music volume is
// compared by where its slider's handle stands. The second round builds on the first: it expects
// the values of the first round wherever it hasn't tapped again.
class SettingOptions : public testing::Test, protected DrivenClient {
  protected:
    void Step(const std::string& option) { Do("tap GUIOptionsScreen/Panel/" + option + "/Button"); }
    std::string Shown() {
        std::string values;
        // From an answer such as "ok Medium" the first two characters are cut off. The space that
        // stays separates the values, hence the space at the start of the expected strings.
        for (const char* option : {"Device/Quality", "Device/Zoom", "Device/ChatSize", "Play/Cards",
                                   "Play/Animations", "Play/Numbers", "Play/LongPress", "Play/PressTime"})
            values += Ask("text GUIOptionsScreen/Panel/" + std::string(option) + "/Button/Text").substr(2);
        return values;
    }
    std::string Music() { return Ask("at Music/Slider/Handle"); }
    void KillAndOpenInMenu() {
        // SIGKILL leaves the client no chance to save anything on its way out, so a value survives
        // only if it was stored before.
        Client->End(SIGKILL);
        StartClient();
        Do("wait PanelReady/Content/Menu/Regular 20; skip 2; tap ButtonOptions/Button; skip 1");
    }
};

TEST_F(SettingOptions, InAPausedBattleAndInTheMenuIsKeptAfterARestart) {
    Do("wait MessageBoxInput 20; skip 1; tap MessageBoxInput/Panel/Consent/Box");
    Do("tap MessageBoxInput/Panel/Buttons/ButtonOK; wait PanelReady/Content 10; skip 2");
    Do("tap ButtonPlay; skip 60; wait PanelInGame/Content 20; skip 1");
    // Records a login for today: KillAndOpenInMenu() has no tap that would close the box of a
    // daily login.
    Server.Control("profile", R"({"uid":1000,"notes":{"login":{"streak":1,"day":)" + Server.Today() + "}}}");
    Do("key Escape; skip 1; tap Contents/Panel/ButtonOptions; skip 1");
    EXPECT_EQ(Shown(), " Medium Dynamic Normal Slow Normal Always Inspect 0.7 seconds");
    for (const char* option :
         {"Device/Quality", "Play/Cards", "Play/Animations", "Play/Numbers", "Play/PressTime"})
        Step(option);
    Do("press Music/Slider; release");
    const std::string half = Music();
    Do("tap ButtonBack; gone GUIOptionsScreen 2");

    KillAndOpenInMenu();
    EXPECT_EQ(Shown(), " High Dynamic Normal Fast Fast Selected Inspect 0.9 seconds");
    EXPECT_EQ(Music(), half);
    // Quality is stepped in both rounds, from Medium to High and now on to Low. The other three
    // have their first step here.
    for (const char* option : {"Device/Quality", "Device/Zoom", "Device/ChatSize", "Play/LongPress"})
        Step(option);
    Do("tap ButtonBack; gone GUIOptionsScreen 2");

    KillAndOpenInMenu();
    EXPECT_EQ(Shown(), " Low Far Large Fast Fast Selected Attack 0.9 seconds");
    EXPECT_EQ(Music(), half);
}

}  // namespace
