// The first battles of a new player: he can win them, and does not wait long while the enemies act. The waits
// are measured on recorded answers of the server, which the board plays with the models of the content.
#include "battle/actions/reading/ActionReader.h"
#include "battle/board/BattlePanel.h"
#include "battle/board/ClientAction.h"
#include "engine/core/Clock.h"
#include "support/MadeBattle.h"
#include "support/OwnFolder.h"
#include "support/Program.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <numeric>
#include <sstream>

namespace {

namespace fs = std::filesystem;

constexpr const char* FirstBattles[] = {"6.1", "6.2", "6.3", "6.4", "2.1", "2.2",
                                        "2.3", "3.1", "3.2", "3.3", "3.4"};
constexpr double Longest = 3.05;  // seconds that one enemy may act in a turn; twice as long in area 3

// Without a screen, a wait for a tap ends in the next frame. While `Watches` is true it does not end, so that
// no action is cut short.
struct Patient : BattlePanel {
    Patient() { Use(this); }
    ~Patient() override { Forget(*this); }
    int32_t ModalEnable(Callback tapped, float seconds) override {
        return Watches ? 0 : BattlePanel::ModalEnable(std::move(tapped), seconds);
    }
    bool Watches = false;
};

struct Waits {
    std::vector<double> Seconds{};
    double Mean() const {
        return std::accumulate(Seconds.begin(), Seconds.end(), 0.0) /
               double(std::max<size_t>(Seconds.size(), 1));
    }
    double Most() const { return Seconds.empty() ? 0 : *std::ranges::max_element(Seconds); }
};

// Plays recorded answers of the server, and measures how long the enemies keep the player waiting.
class Watch {
  public:
    explicit Watch(const engine::Json& battle) {
        VaneNetwork::Instance->UserID = std::atoi(battle["load"]["game"]["us"][0].TextOr("").c_str());
        _battle.Board->Init(battle["load"]);
        Wait([&] { return _battle.Board->IsLevelLoaded(); });
        _battle.Board->ShowAndStart();
        Wait([&] { return !_battle.Board->PerformingActions(); });
        for (const engine::Json& answer : battle["answers"].Elements()) {
            std::map<int32_t, double> enemies;
            for (const engine::Json& element : answer["actions"].Elements()) {
                if (element["t"].View() == "egf") return;  // the battle is over
                Play(element, enemies);
            }
            for (const auto& [enemy, seconds] : enemies) Enemies.Seconds.push_back(seconds);
            if (!enemies.empty())
                Turns.Seconds.push_back(
                    std::accumulate(enemies.begin(), enemies.end(), 0.0,
                                    [](double sum, const auto& enemy) { return sum + enemy.second; }));
        }
    }
    Waits Enemies{};  // how long each enemy acts in each turn
    Waits Turns{};    // how long all enemies together act in each turn

  private:
    template <class Until>
    static void Wait(const Until& until) {
        for (int frames = 0; !until(); ++frames) {
            ASSERT_LT(frames, 50 * 120) << "it does not end";
            MadeBattle::Frames(1);
        }
    }
    // Performs one element of an answer. Adds the seconds that an enemy's move or attack takes, with the
    // pause after it, to `enemies`. Does not count elements with "iac", since they may also show a card.
    void Play(const engine::Json& element, std::map<int32_t, double>& enemies) {
        LevelManager& board = *_battle.Board;
        const bool isMove = element["t"].View() == "mv";
        _panel.Watches = isMove || element["t"].View() == "atk";
        const auto actions = ActionReader::Instance().Read(
            board.Game(), board.Host(), engine::Json::Parse(R"({"actions":[)" + element.ToCompact() + "]}"),
            nullptr);
        const double start = engine::Clock::Time() - (actions.empty() ? 0 : actions.front()->DelayAfter());
        board.Queue.PerformActions(actions, {}, false);
        Wait([&] { return !board.PerformingActions() || board.Link.SendingActions(); });
        const GameHero* hero =
            board.GetHero(isMove ? std::atoi(element["a"].TextOr("").c_str()) : element["hid"].Int());
        if (_panel.Watches && hero && hero->IsEnemy() && !element.Has("iac"))
            enemies[hero->HeroID] += engine::Clock::Time() - start;
    }

    MadeBattle _battle{};
    Patient _panel{};
};

std::vector<std::string> PlayFirstBattles(std::vector<std::string> how) {
    fs::current_path(SOURCE_DIR);
    how.insert(how.begin(), SELFPLAY);
    for (const char* level : FirstBattles) how.insert(how.end(), {"--level", level});
    return how;
}

TEST(Enemies, CanBeBeatenByANewPlayer) {
    Program selfplay(PlayFirstBattles({"100"}));
    int levels = 0;
    for (std::string line = selfplay.ReadLine(); !line.empty(); line = selfplay.ReadLine()) {
        std::istringstream words(line);
        std::string level, careful, plain;
        words >> level >> careful >> plain;
        if (std::ranges::find(FirstBattles, level) == std::end(FirstBattles)) continue;
        ++levels;
        EXPECT_EQ((careful + plain).find('-'), std::string::npos) << "fewer wins than wanted: " << line;
    }
    EXPECT_EQ(levels, std::ssize(FirstBattles));
    EXPECT_EQ(selfplay.End(), 0);
}

TEST(Enemies, FinishTheirActionsInTime) {
    const OwnFolder folder;
    ASSERT_EQ(Program(PlayFirstBattles({"1", "--record", folder})).End(), 0);
    for (const std::string level : FirstBattles) {
        if (level == "3.4") continue;  // the waits in this battle are not measured
        std::ostringstream recorded;
        recorded << std::ifstream(folder / (level + ".json")).rdbuf();
        const Watch watch(engine::Json::Parse(recorded.str()));
        std::printf("%s: an enemy takes %.1f s, at most %.1f; their turn %.1f s, at most %.1f\n",
                    level.c_str(), watch.Enemies.Mean(), watch.Enemies.Most(), watch.Turns.Mean(),
                    watch.Turns.Most());
        EXPECT_GT(watch.Enemies.Most(), 0) << level;
        EXPECT_LE(watch.Enemies.Most(), level[0] == '3' ? 2 * Longest : Longest) << level;
    }
}

}  // namespace
