// New players who follow the tutorials' pointers, and one who ignores them.
#include "house/DrivenClient.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <csignal>
#include <functional>
#include <map>
#include <set>
#include <sstream>
#include <utility>
#include <vector>

namespace {

class Hints : public testing::Test, protected DrivenClient {
  protected:
    explicit Hints(const std::string& size = "1280x720")
        : DrivenClient({"--size", size}), _width(std::stoi(size)) {}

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
    // Taps or holds where a pointer stands, or drags the board if the target lies outside of the screen.
    // Returns the pointer's name; empty without a pointer.
    std::string Follow() {
        const std::string hints = Ask("hints");
        for (const char* pointer :
             {"HintSelectHero", "HintSelectNextHero", "HintSelectEnemy", "HintInspectEnemy",
              "HintMoveClickTile", "HintMoveClickConfirm", "HintSelectTarget", "HintClickToPlayCard",
              "HintClickCardAttack", "HintClickPotion", "HintEndTurn", "HintSelectCard", "HintClickAddArrow",
              "HintSelectEquipment", "HintSelectSlot", "HintClickContinue"}) {
            const std::string at = PointIn(hints, pointer);
            if (at.empty()) continue;
            int x = 0, y = 0;
            std::istringstream(at) >> x >> y;
            if (x < 0 || y < 0 || x > _width || y > 720) {  // the target lies outside: the pointer stands
                                                            // at the edge
                Drag(_width / 2 - x, 420 - y);
                return pointer;
            }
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
    // Without a pointer the player closes boxes, turns over the cards of a crate, discards cards, and takes
    // the way to the next battle.
    bool GoOn(const Place& now) {
        if (Ask("tap ModalScreen") == "ok") return true;
        if (now.Screen == "PanelInGameHeroInfo") return Ask("tap ButtonBack") == "ok";
        if (now.Box == "ModalCardDisplay") {  // the target lies behind the hand, so the long press has
                                              // opened a card
            Do("key Escape; skip 1; drag 640 400 640 560; skip 1");
            return true;
        }
        const std::string controls = Ask("controls");
        for (const char* next :
             {"Buttons/ButtonCancel", "Buttons/ButtonOK", "ButtonResume", "ModalDailyLogin/Panel",
              "ButtonCardsDone", "PackCards/Cards/GUICard", "ButtonSubmit", "ButtonContinue", "ButtonDeck",
              "Taps", "ButtonPlay", "ButtonEnter", "DeckSelectItem/Content/Back"})
            if (const std::string at = PointIn(controls, next); !at.empty()) return Ask("tap " + at) == "ok";
        // The player has to choose cards to discard. Each call taps the next card, since a second tap on the
        // same card would cancel its choice.
        if (const auto cards = PointsIn(controls, DisplayedCard); !cards.empty())
            return Ask("tap " + cards[_discarded++ % cards.size()]) == "ok";
        const std::string area = now.Screen == "PanelCampaignMap" ? Ask("at Area: The Toll Road (6)") : "";
        return area.starts_with("ok") && Ask("tap" + area.substr(2)) == "ok";
    }
    // One step of a turn: the hero walks towards an enemy, or attacks one. In each turn he plays a card
    // before his first attack. Ends the turn after five steps, or if there is nothing to aim at.
    void Fight() {
        if (const int turn = Where().Turn; std::exchange(_turn, turn) != turn) _tries = 0;
        const std::string aim = Ask("aim").substr(3);
        if (aim == "-" || ++_tries > 5) {
            Ask("tap ButtonEndTurn");
        } else if (aim.starts_with("Tile")) {
            const std::string at = Find(aim);
            Do("tap " + at + "; skip 0.4; tap " + at);
        } else {
            if (_turn != std::exchange(_turnOfCard, _turn)) TakeCard();
            Do("tap " + Find(Ask("aim").substr(3)) + "; skip 0.4");
            Ask("tap MessageBox/Panel/Buttons/ButtonOK");  // closes the question whether an archer wants to
                                                           // attack at close range
        }
    }
    // Plays the next card of the hand, or puts it back if it can't be played yet.
    void TakeCard() {
        const auto shown = [this] { return PointsIn(Ask("controls"), DisplayedCard); };
        const auto hand = PointsIn(Ask("controls"), "PlayerHand/GUICard");
        if (hand.empty()) return;
        Do("tap " + hand[_taken++ % hand.size()] + "; skip 1");
        if (const auto cards = shown(); !cards.empty()) Do("tap " + cards.front() + "; skip 1");
        if (!shown().empty()) Do("key Escape; skip 1");
    }
    // The point of a figure or tile. Drags the board first if the point lies outside the screen, or where
    // buttons and cards cover the board.
    std::string Find(const std::string& name) {
        constexpr int Left = 290, Right = 110, Bottom = 220, Top = 20;
        std::string at;
        for (int drags = 0; drags < 4; ++drags) {
            at = Ask("at " + name).substr(3);
            int x = 0, y = 0;
            std::istringstream(at) >> x >> y;
            if (!Drag(std::clamp(x, Left, _width - Right) - x, std::clamp(y, Bottom, 720 - Top) - y)) break;
        }
        return at;
    }
    // Drags the board, unless the way is so short that it could be a tap.
    bool Drag(int right, int up) {
        if (std::abs(right) + std::abs(up) < 30) return false;
        const int x = _width / 2 + 90, y = 420;
        Do("drag " + std::to_string(x) + " " + std::to_string(y) + " " +
           std::to_string(x + std::clamp(right, -300, 300)) + " " +
           std::to_string(y + std::clamp(up, -200, 200)) + "; skip 1");
        return true;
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
    // Closes help boxes, follows the pointers, or else calls GoOn(), until the map shows after the first
    // area. Calls `battle` if a battle has offered none of these for three steps or more.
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

    std::map<int, std::set<int>> Led{};  // by battle: the turns in which a pointer showed
    std::set<std::string> Followed{};    // names of pointers
    std::vector<std::string> Told{};     // texts of the help boxes

  private:
    int _width = 0, _turn = -1, _tries = 0, _turnOfCard = -1;
    size_t _taken = 0, _discarded = 0;
};

TEST_F(Hints, LeadThroughTheWholeFirstArea) {
    Begin();
    WalkTheRoad([this] { Fight(); });
    EXPECT_EQ(Led.rbegin()->first, 4) << "he has lost a battle";
    const int last = *Led[1].rbegin();
    EXPECT_GE(last, 4) << "he has not learned to defend himself";
    for (int turn = 0; turn <= last; turn += 2) EXPECT_TRUE(Led[1].contains(turn)) << "turn " << turn;
    for (const std::string& told : Told)
        EXPECT_EQ(told.find("Treasure Chest"), told.npos) << "nobody can strike the chest of this road";
}

// New players who follow the pointers on other screen sizes. If a battle offers no pointer and no box for
// three steps, the server ends it as won.
class HintsOnScreens : public Hints, public testing::WithParamInterface<const char*> {
  protected:
    HintsOnScreens() : Hints(GetParam()) {}
};

TEST_P(HintsOnScreens, CanBeFollowedOnEachScreen) {
    Begin();
    WalkTheRoad([this] { Win(); });
    for (const char* pointer :
         {"HintMoveClickTile", "HintMoveClickConfirm", "HintClickCardAttack", "HintClickToPlayCard",
          "HintSelectTarget", "HintEndTurn", "HintSelectCard", "HintClickAddArrow", "HintSelectEquipment",
          "HintSelectSlot", "HintClickContinue", "HintSelectEnemy", "HintInspectEnemy", "HintSelectHero"})
        EXPECT_TRUE(Followed.contains(pointer)) << pointer;
}

INSTANTIATE_TEST_SUITE_P(Sizes, HintsOnScreens, testing::Values("1560x720", "960x720"));

// The player taps and drags elsewhere, ends his turn at once, and kills the client in each tutorial.
TEST_F(Hints, CanBeIgnored) {
    Begin();
    std::map<std::string, int> moves;  // counted by screen and battle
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
