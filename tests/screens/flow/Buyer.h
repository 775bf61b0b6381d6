#pragma once
#include "engine/data/Json.h"
#include "support/LocalServer.h"

#include <deque>
#include <functional>
#include <memory>
#include <random>
#include <string>

class GUICard;
class GUICardList;

// A player who spends at random, on the real screens and against the real server, while the connection fails,
// he leaves the screens, and the client is killed. After each step the client and the server must have the
// same records, the price must match what the player got, and no request may have taken effect twice.
class Buyer {
  public:
    explicit Buyer(uint32_t seed);
    ~Buyer();
    Buyer(const Buyer&) = delete;
    Buyer& operator=(const Buyer&) = delete;

    // What went wrong, with the player's last steps; empty if nothing did. The same seed gives the same
    // steps.
    std::string Play(int steps);

    // The player's records on the server.
    struct Books {
        engine::Json Profile{};
        int Money(const std::string& kind) const { return Profile[kind].Int(); }
        int CopiesOf(int card) const { return Profile["cards"][std::to_string(card)][0].Int(); }
        std::string Deck(int id) const;  // its name, heroes, cards and the heroes' gear
        int Cards() const;               // all copies
        int Experience() const;          // of all heroes
    };

  private:
    // Whether a step has changed only what it may.
    using Law = std::function<bool(const Books& before, const Books& after)>;

    int Below(int count) { return static_cast<int>(_chance() % static_cast<unsigned>(count)); }
    Books Read(const std::string& change = "") const;
    void Enter();
    std::string Difference(const Books& books) const;  // between client and server
    std::string Balance(const Law& law);
    std::string CheckPayments();
    void SpoilConnection();
    void Disturb();
    void Note(const std::string& step);

    // ---- steps ----
    Law BuyCards();
    Law BuyPack();
    Law Restock();
    Law Drink();
    Law BuyProduct();
    Law WaitForStock();
    Law Craft();
    Law TendWorkshop();
    Law ClaimQuest();
    Law BuyDeckPage();
    Law WatchVideo();
    Law EditDeck();
    void Wait(int seconds);
    static void Frames(int count);

    GUICard* Open(const char* shelf, int slot);
    static void CloseBoxes();

    LocalServer _server{};
    std::mt19937 _chance;
    uint32_t _seed;
    int _player = 0;
    Books _books{};
    int _payments = 0;  // payments that have taken effect since the start
    int _wanted = 1;    // payments that this step may cause at most
    std::deque<std::string> _last{};
    // Each running video holds a copy: with a use count of 1, none runs.
    std::shared_ptr<int> _film = std::make_shared<int>();
};
