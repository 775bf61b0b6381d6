// A new player who does as he is told.
#include "house/DrivenClient.h"

#include <gtest/gtest.h>

#include <set>
#include <sstream>

namespace {

class Hints : public testing::Test, protected DrivenClient {
  protected:
    struct Place {  // the answer of "battle"
        std::string Screen{}, Box{};
        int Battle = 0, Turn = 0;
    };
    Place Where() {
        Place now;
        std::string ok;
        std::istringstream(Ask("battle")) >> ok >> now.Screen >> now.Box >> now.Battle >> now.Turn;
        return now;
    }
    // Taps where a pointer stands, or holds. False: none does.
    bool Follow() {
        for (const char* each : {"HintSelectHero", "HintMoveClickTile", "HintMoveClickConfirm",
                                 "HintSelectTarget", "HintClickToPlayCard", "HintClickCardAttack",
                                 "HintEndTurn", "HintSelectCard", "HintClickAddArrow", "HintClickContinue"}) {
            const std::string pointer = each, at = Ask("at " + pointer);
            if (!at.starts_with("ok ")) continue;
            const bool holds = Ask("text " + pointer + "/Words/Text").find("Long Press") != std::string::npos;
            Ask(holds ? "hold " + at.substr(3) + " 0.9" : "tap " + at.substr(3));
            return true;
        }
        return false;
    }
};

TEST_F(Hints, LeadThroughTheFirstBattleAndTheFirstDeck) {
    for (const char* command : {"wait MessageBoxInput 60", "skip 1", "tap MessageBoxInput/Panel/Consent/Box",
                                "tap MessageBoxInput/Panel/Buttons/ButtonOK", "wait PanelReady/Content 60",
                                "skip 2", "tap ButtonPlay", "skip 60", "wait PanelInGame/Content 60"})
        ASSERT_EQ(Ask(command), "ok") << command;

    std::set<int> led;  // turns of the battle
    int last = 0;
    Place now = Where();
    for (int step = 0; step < 250 && now.Battle < 2; ++step, now = Where()) {
        if (now.Screen == "PanelInGame") last = now.Turn;
        if (Ask("tap MessageBoxInfo/Panel/ButtonOK") != "ok" && Follow())
            led.insert(now.Turn);
        else  // nobody asks for more than to go on
            for (const char* next : {"ModalScreen", "Taps", "ButtonDeck"}) Ask(std::string("tap ") + next);
        Ask("skip 0.6");
    }
    EXPECT_EQ(now.Battle, 2) << now.Screen << " " << now.Box << ", turn " << now.Turn;
    EXPECT_GE(last, 4) << "he has not learned to defend himself";
    for (int turn = 0; turn <= last; turn += 2) EXPECT_TRUE(led.contains(turn)) << "turn " << turn;
}

}  // namespace
