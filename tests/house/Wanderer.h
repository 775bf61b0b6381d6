#pragma once
#include "house/DrivenClient.h"

#include <cstdint>
#include <deque>
#include <random>
#include <string>
#include <vector>

// A player who taps at random: whatever he does, he gets from battle to battle.
class Wanderer {
  public:
    explicit Wanderer(uint32_t seed) : _chance(seed) {}

    // Plays so many battles, each until the next one begins. Gives what went wrong, or nothing; then the
    // folder has a picture and the client's log.
    std::string Play(int battles, const std::filesystem::path& folder);

  private:
    struct Control {
        std::string Path{}, Point{};
        bool Is(const std::string& name) const { return Path.ends_with("/" + name); }
        bool IsDisplayed() const { return Path.find("/CardDisplay/") != std::string::npos; }
    };
    struct Place {  // the answer of "battle"
        std::string Screen{}, Box{};
        int Battle = 0, Turn = 0, Actions = 0;
        bool operator==(const Place&) const = default;
    };
    // How long something has not changed.
    struct Rest {
        int Taps = 0;
        double Seconds = 0;
    };

    std::string Ask(const std::string& command);
    void Pass(double seconds);
    void SignIn();
    void Step();
    void Look();
    void BeginBattle();
    void CheckServer();
    void CheckLog();
    std::vector<Control> Reached();
    void Tap(const std::vector<Control>& reached);
    bool IsLost() const { return _sameBattle.Taps > 100; }  // in the workshop, say
    size_t Any(size_t count) { return _chance() % count; }

    DrivenClient _game{};
    std::mt19937 _chance;
    std::deque<std::string> _last{};  // commands
    Place _place{};
    Rest _sameLine{}, _sameBattle{};
    std::streamoff _logRead = 0;
    int _battles = 0;
    int _battle = 0;    // the last that has begun
    int _lastTurn = 0;  // of this battle: then the server ends it
    int _taps = 0;      // in this turn
    bool _resigns = false;
};
