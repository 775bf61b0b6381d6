// Thousands of lines arrive in the chat while the player uses the client.
#include "house/DrivenClient.h"

#include <gtest/gtest.h>

namespace {

class Crowd : public testing::Test, protected DrivenClient {
  protected:
    // Sends ten thousand lines of one villager at once, and then one of another.
    void Flood(const std::string& last) {
        Server.Control("villager", R"({"id":1000001,"line":"Has anybody seen my owl?","times":10000})");
        Server.Control("villager", R"({"id":1000002,"line":")" + last + "\"}");
    }
    // Whether the newest line in the list shows this text within ten seconds.
    bool Shows(const std::string& text) {
        const std::string list = "text ModalChatPanel/Box/Panel/ContainerChat/Window/View/Rows/";
        for (int i = 0; i < 100; ++i) {
            Do("skip 0.1");
            for (const char* newest : {"CR: 0", "Item: 0"})
                if (Ask(list + newest + "/Text/Words").find(text) != std::string::npos) return true;
        }
        return false;
    }
};

TEST_F(Crowd, LeavesTheGamePlayable) {
    Do("wait MessageBoxInput 20; skip 1; tap MessageBoxInput/Panel/Consent/Box; "
       "tap MessageBoxInput/Panel/Buttons/ButtonOK; wait PanelReady/Content 10; skip 2");
    Do("tap ButtonChat; skip 1");
    Flood("It sits on your hat.");
    EXPECT_TRUE(Shows("It sits on your hat."));
    Do("tap ButtonChat; skip 1; gone ModalChatPanel");
    Flood("On whose hat?");
    Do("tap ButtonChat; skip 1");
    EXPECT_TRUE(Shows("On whose hat?"));

    Do("tap ButtonChat; tap ButtonPlay; skip 60; wait PanelInGame/Content 20; skip 1");
    Flood("On mine.");
    for (int i = 0; i < 40 && Ask("tap ButtonNextHero") != "ok"; ++i) {
        Ask("tap PanelInGame/Content/ModalScreen");
        Ask("tap MessageBoxInfo/Panel/ButtonOK");
        Do("skip 1");
    }
    Do("tap ButtonNextHero; tap ButtonChat; skip 1");
    EXPECT_TRUE(Shows("On mine."));
    Do("tap ButtonChat; skip 1; tap ButtonNextHero");
}

}  // namespace
