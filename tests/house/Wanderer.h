#pragma once
#include "house/RandomPlayer.h"

// A player who taps at random, and still gets from battle to battle. On a bad line every tenth reply is lost,
// after the server has done its work.
class Wanderer : private RandomPlayer {
  public:
    explicit Wanderer(uint32_t seed, bool hasBadLine = false) : RandomPlayer(seed), _hasBadLine(hasBadLine) {}

    // Plays this many battles, each until the next one begins. Returns what went wrong, or nothing. After a
    // failure the folder has a picture and the client's log.
    std::string Play(int battles, const std::filesystem::path& folder);

  private:
    // The taps and seconds since the last change: of anything in the answer of "battle" (_sameLine), or of
    // the battle, its turn and its actions (_sameBattle).
    struct Rest {
        int Taps = 0;
        double Seconds = 0;
    };

    void Pass(double seconds);
    void Step();
    void Observe();
    void BeginBattle();
    void CheckServer();
    std::vector<Control> Wanted();
    void Tap(const std::vector<Control>& reached);
    bool IsLost() const { return _sameBattle.Taps > 100; }  // perhaps far from any battle, as in the workshop

    bool _hasBadLine;
    Place _place{};
    Rest _sameLine{}, _sameBattle{};
    int _battles = 0;
    int _battle = 0;    // the id of the last battle that has begun
    int _lastTurn = 0;  // from this turn on, the server ends the battle when the turn ends
    int _taps = 0;      // the taps of this turn
    bool _resigns = false;
};
