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
    void Begin() {
        for (const char* command :
             {"wait MessageBoxInput 60", "skip 1", "tap MessageBoxInput/Panel/Consent/Box",
              "tap MessageBoxInput/Panel/Buttons/ButtonOK", "wait PanelReady/Content 60", "skip 2",
              "tap ButtonPlay", "skip 60", "wait PanelInGame/Content 60"})
            ASSERT_EQ(Ask(command), "ok") << command;
    }
    // Taps where a pointer stands, or holds, and tells its name. Empty: none does.
    std::string Follow() {
        for (const char* each : {"HintSelectHero", "HintSelectEnemy", "HintInspectEnemy", "HintMoveClickTile",
                                 "HintMoveClickConfirm", "HintSelectTarget", "HintClickToPlayCard",
                                 "HintClickCardAttack", "HintEndTurn", "HintSelectCard", "HintClickAddArrow",
                                 "HintSelectEquipment", "HintSelectSlot", "HintClickContinue"}) {
            const std::string pointer = each, at = Ask("at " + pointer);
            if (!at.starts_with("ok ")) continue;
            const bool holds = Ask("text " + pointer + "/Words/Text").find("Long Press") != std::string::npos;
            Ask(holds ? "hold " + at.substr(3) + " 0.9" : "tap " + at.substr(3));
            return pointer;
        }
        return {};
    }
    // Nobody asks for more than to go on, or to turn the cards of a crate over.
    void GoOn() {
        for (const char* next : {"ModalScreen", "Taps", "ButtonDeck"}) Ask(std::string("tap ") + next);
        if (Where().Box != "PackCards") return;
        const std::string controls = Ask("controls");  // "...; PATH X Y"
        Ask("tap " + controls.substr(controls.rfind(' ', controls.rfind(' ') - 1) + 1));
    }
};

TEST_F(Hints, LeadThroughTheFirstBattleAndTheFirstDeck) {
    Begin();
    std::set<int> led;  // turns of the battle
    int last = 0;
    Place now = Where();
    for (int step = 0; step < 250 && now.Battle < 2; ++step, now = Where()) {
        if (now.Screen == "PanelInGame") last = now.Turn;
        if (Ask("tap MessageBoxInfo/Panel/ButtonOK") != "ok" && !Follow().empty())
            led.insert(now.Turn);
        else
            GoOn();
        Ask("skip 0.6");
    }
    EXPECT_EQ(now.Battle, 2) << now.Screen << " " << now.Box << ", turn " << now.Turn;
    EXPECT_GE(last, 4) << "he has not learned to defend himself";
    for (int turn = 0; turn <= last; turn += 2) EXPECT_TRUE(led.contains(turn)) << "turn " << turn;
}

// The first two battles are won at the end of their first turn.
TEST_F(Hints, LeadThroughTheSecondDeckAndToTheWoundedEnemy) {
    Begin();
    std::set<std::string> led;
    Place now = Where();
    for (int step = 0; step < 250 && !led.contains("HintSelectHero"); ++step, now = Where()) {
        if (now.Screen == "PanelInGame" && now.Battle < 3) {
            Server.Control("battle", R"({"end":"won"})");
            for (const char* next :
                 {"MessageBoxInfo/Panel/ButtonOK", "ButtonEndTurn", "MessageBox/Panel/Buttons/ButtonOK"})
                Ask(std::string("tap ") + next);
            GoOn();
        } else if (Ask("tap MessageBoxInfo/Panel/ButtonOK") != "ok") {
            const std::string pointer = Follow();
            led.insert(pointer);
            if (pointer.empty()) GoOn();
        }
        Ask("skip 0.6");
    }
    EXPECT_EQ(now.Battle, 3) << now.Screen << " " << now.Box << ": " << Ask("controls");
    for (const char* pointer : {"HintSelectEquipment", "HintSelectSlot", "HintSelectCard",
                                "HintClickContinue", "HintSelectEnemy", "HintInspectEnemy", "HintSelectHero"})
        EXPECT_TRUE(led.contains(pointer)) << pointer;
}

}  // namespace
