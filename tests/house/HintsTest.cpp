// New players who do as they are told, and one who does not.
#include "house/DrivenClient.h"

#include <gtest/gtest.h>

#include <csignal>
#include <functional>
#include <map>
#include <set>
#include <sstream>
#include <vector>

namespace {

class Hints : public testing::Test, protected DrivenClient {
  protected:
    explicit Hints(const std::string& size = "1280x720") : DrivenClient({"--size", size}) {}

    static constexpr const char* DisplayedCard = "CardDisplay/Cards/GUICard";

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
        const std::string hints = Ask("hints");
        for (const char* pointer :
             {"HintSelectHero", "HintSelectNextHero", "HintSelectEnemy", "HintInspectEnemy",
              "HintMoveClickTile", "HintMoveClickConfirm", "HintSelectTarget", "HintClickToPlayCard",
              "HintClickCardAttack", "HintClickPotion", "HintEndTurn", "HintSelectCard", "HintClickAddArrow",
              "HintSelectEquipment", "HintSelectSlot", "HintClickContinue"}) {
            const std::string at = PointIn(hints, pointer);
            if (at.empty()) continue;
            const std::string words = Ask(std::string("text ") + pointer + "/Words/Text");
            Ask(words.find("Long Press") != std::string::npos ? "hold " + at + " 0.9" : "tap " + at);
            return pointer;
        }
        return {};
    }
    bool ReadHelp() {
        const std::string help = Ask("text MessageBoxInfo/Panel");
        if (!help.starts_with("ok") || Ask("tap MessageBoxInfo/Panel/ButtonOK") != "ok") return false;
        Told.push_back(help);
        return true;
    }
    // Whoever is told nothing closes boxes, turns the cards of a crate over, discards what his hand can't
    // hold, and takes the way to the next battle.
    bool GoOn(const Place& now) {
        if (Ask("tap ModalScreen") == "ok") return true;
        if (now.Box == "ModalCardDisplay") {  // he has held a card: who he meant stands below the hand
            Do("key Escape; skip 1; drag 640 400 640 560; skip 1");
            return true;
        }
        const std::string controls = Ask("controls");
        for (const char* next :
             {"Buttons/ButtonCancel", "Buttons/ButtonOK", "ButtonResume", "ModalDailyLogin/Panel",
              "ButtonCardsDone", "PackCards/Cards/GUICard", "ButtonSubmit", "ButtonContinue", "ButtonDeck",
              "Taps", "ButtonPlay", "ButtonEnter", "DeckSelectItem/Content/Back"})
            if (const std::string at = PointIn(controls, next); !at.empty()) return Ask("tap " + at) == "ok";
        if (!PointIn(controls, DisplayedCard).empty()) return Discard(controls);
        const std::string area = now.Screen == "PanelCampaignMap" ? Ask("at Area: The Toll Road (6)") : "";
        return area.starts_with("ok") && Ask("tap" + area.substr(2)) == "ok";
    }
    // One card after the other: a second tap would take it back.
    bool Discard(const std::string& controls) {
        std::vector<std::string> cards;
        for (size_t at = controls.find(DisplayedCard); at != std::string::npos;
             at = controls.find(DisplayedCard, at + 1))
            cards.push_back(PointIn(controls.substr(at - 1), DisplayedCard));
        return Ask("tap " + cards[_discarded++ % cards.size()]) == "ok";
    }
    // He strikes whoever is nearest, and then ends the turn.
    void Fight() {
        const std::string aim = Ask("aim").substr(3), at = Ask("at " + aim);
        if (aim == "-" || ++_tries > 3) {
            _tries = 0;
            Ask("tap ButtonEndTurn");
        } else if (aim.starts_with("Tile")) {
            Do("tap " + at.substr(3) + "; skip 0.4; tap " + at.substr(3));
        } else {
            Do("tap " + at.substr(3));
        }
    }
    void Win() {
        Server.Control("battle", R"({"end":"won"})");
        Ask("tap ButtonEndTurn");
    }
    void Disregard(int move) {
        const char* const moves[] = {"tap 320 400", "drag 900 200 200 200", "key Escape",
                                     "tap ButtonNextEnemy", "tap ButtonEndTurn"};
        Ask(moves[move - 1]);
    }
    void Restart() {
        Client->End(SIGKILL);
        StartClient();
        Do("wait PanelReady/Content 60; skip 2");
    }
    // Does what he is told, and the rest as he likes, until the last battle of the road is won.
    Place WalkTheRoad(const std::function<void()>& battle) {
        Place now = Where();
        for (int step = 0, idle = 0; step < 600 && now.Screen != "PanelCampaignMap"; ++step, now = Where()) {
            const bool reads = ReadHelp();
            const std::string pointer = now.Box == "-" && !reads ? Follow() : "";
            if (!pointer.empty()) Led[now.Battle].insert(now.Turn);
            Followed.insert(pointer);
            idle = reads || !pointer.empty() || GoOn(now) ? 0 : idle + 1;
            if (idle > 2 && now.Screen == "PanelInGame") battle();
            Ask("skip 1");
        }
        EXPECT_EQ(now.Screen, "PanelCampaignMap")
            << now.Box << ", battle " << now.Battle << ", turn " << now.Turn << ": " << Ask("controls");
        return now;
    }

    std::map<int, std::set<int>> Led{};  // by battle: the turns with a pointer
    std::set<std::string> Followed{};    // pointers
    std::vector<std::string> Told{};     // by helps

  private:
    int _tries = 0;
    size_t _discarded = 0;
};

TEST_F(Hints, LeadAlongTheWholeRoad) {
    Begin();
    WalkTheRoad([this] { Fight(); });
    EXPECT_EQ(Led.rbegin()->first, 4) << "he has lost a battle";
    const int last = *Led[1].rbegin();
    EXPECT_GE(last, 4) << "he has not learned to defend himself";
    for (int turn = 0; turn <= last; turn += 2) EXPECT_TRUE(Led[1].contains(turn)) << "turn " << turn;
    for (const std::string& told : Told)
        EXPECT_EQ(told.find("Treasure Chest"), told.npos) << "nobody can strike the chest of this road";
}

// The same pointers on other screens. What they leave to the player, the server wins.
class HintsOnScreens : public Hints, public testing::WithParamInterface<const char*> {
  protected:
    HintsOnScreens() : Hints(GetParam()) {}
};

TEST_P(HintsOnScreens, StandWhereTheyCanBeFollowed) {
    Begin();
    WalkTheRoad([this] { Win(); });
    for (const char* pointer :
         {"HintMoveClickTile", "HintMoveClickConfirm", "HintClickCardAttack", "HintClickToPlayCard",
          "HintSelectTarget", "HintEndTurn", "HintSelectCard", "HintClickAddArrow", "HintSelectEquipment",
          "HintSelectSlot", "HintClickContinue", "HintSelectEnemy", "HintInspectEnemy", "HintSelectHero"})
        EXPECT_TRUE(Followed.contains(pointer)) << pointer;
}

INSTANTIATE_TEST_SUITE_P(Sizes, HintsOnScreens, testing::Values("1560x720", "960x720"));

// He taps and drags elsewhere, ends his turn at once, and kills the client in each tutorial.
TEST_F(Hints, MayBeDisregarded) {
    Begin();
    std::map<std::string, int> moves;  // by screen and battle
    Place now = Where();
    for (int step = 0; step < 400 && (now.Battle < 4 || now.Screen != "PanelCampaignMap");
         ++step, now = Where()) {
        Ask("skip 1");
        const bool isTold = now.Screen == "PanelInGame" || now.Screen == "PanelDeckManagerEdit";
        if ((DeckHint().empty() && (ReadHelp() || GoOn(now))) || !isTold) continue;
        const int move = ++moves[now.Screen + std::to_string(now.Battle)];
        if (move < 6)
            Disregard(move);
        else if (move == 6)
            Restart();
        else if (now.Screen == "PanelInGame")
            Win();
        else
            Follow();
    }
    EXPECT_EQ(now.Screen, "PanelCampaignMap")
        << now.Box << ", battle " << now.Battle << ": " << Ask("controls");
    EXPECT_GE(moves.size(), 6U);
    const std::set<std::string> once(Told.begin(), Told.end());
    EXPECT_EQ(once.size(), Told.size()) << testing::PrintToString(Told);
}

}  // namespace
