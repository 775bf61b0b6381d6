// The processor time of a client that shows a screen without input or is minimised, and its memory.
#include "house/Traveller.h"
#include "support/Measure.h"

#include <unistd.h>

#include <chrono>
#include <fstream>
#include <sstream>
#include <thread>

namespace {

class Player : public Traveller {
  public:
    Player() {
        Do("paint Changes");
        SignIn();
        AcceptName();
    }
    // Returns how many processor seconds the client uses in a second.
    double Load() {
        const double Time = bench::Times(30) * 0.1;
        const double before = ProcessorSeconds();
        std::this_thread::sleep_for(std::chrono::duration<double>(Time));
        return (ProcessorSeconds() - before) / Time;
    }
    // The load at rest, in times of the load when each frame is drawn.
    double RestingLoad() {
        Do("paint Always");
        const double always = Load();
        Do("paint Changes");
        return Load() / always;
    }
    double Megabytes() {
        double pages = 0;
        std::ifstream(File("statm")) >> pages >> pages;
        return pages * static_cast<double>(::sysconf(_SC_PAGESIZE)) / 1e6;
    }
    // Draws only the beginning of the battle: the rest takes a tenth of the time without drawing.
    void FightBlindly() {
        Do("wait PanelInGame/Content 20; skip 1; paint Asked");
        Fight();
        Do("paint Changes; skip 1");
    }
    void ReachMenu() {
        for (int i = 0; i < 20 && !Ask("battle").starts_with("ok PanelReady - "); ++i)
            Do("key Escape; skip 2");
    }

  private:
    std::string File(const std::string& name) {
        return "/proc/" + std::to_string(Client->Process()) + "/" + name;
    }
    double ProcessorSeconds() {
        std::ifstream file(File("stat"));
        std::string skipped;
        for (int i = 0; i < 13; ++i) file >> skipped;
        double own = 0, system = 0;
        file >> own >> system;
        return (own + system) / static_cast<double>(::sysconf(_SC_CLK_TCK));
    }
};

const bench::Measurement Screens("at rest", [] {
    Player player;
    player.StartRich();
    bench::Print("menu at rest, in times of drawing each frame", player.RestingLoad(), 0.7);
    player.Do("tap ButtonDecks/Button; skip 3");
    bench::Print("list of decks at rest, in times of drawing each frame", player.RestingLoad(), 0.05);
    player.Do("paint Always");
    const double shown = player.Load();
    player.Do("minimise; skip 1");
    bench::Print("minimised, in times of drawing each frame", player.Load() / shown, 0.02);
});

void SeeEverything(Player& player) {
    player.Do("tap ButtonPlay; wait PanelStory/Content 5; skip 60");
    player.FightBlindly();
    player.Open("Noonbell Green (2)");
    player.Do("tap ButtonEnter; skip 4");
    player.FightBlindly();
    for (const char* way :
         {"ButtonDecks/Button; skip 3; tap DeckSelectItem/Content/Back", "ButtonQuests/Button",
          "ButtonShop/Button; skip 3; tap TabGems; skip 3; tap TabGold; skip 3; tap TabWar",
          "ButtonWorkshop/Button; skip 3; tap ButtonCraft", "ButtonInventory/Button", "ButtonClan/Button",
          "ButtonNews/Button", "ButtonOptions/Button"}) {
        player.ReachMenu();
        player.Do("tap " + std::string(way) + "; skip 3");
    }
}

const bench::Measurement Memory("memory", [] {
    Player player;
    if (!bench::IsTrial()) SeeEverything(player);  // takes minutes
    bench::Print("memory after two battles and all screens, in times of 450 MB", player.Megabytes() / 450, 1);
});

}  // namespace
