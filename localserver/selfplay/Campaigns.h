#pragma once
#include "battle/cards/CardList.h"
#include "battle/rules/Rulebook.h"
#include "battle/story/Levels.h"
#include "selfplay/Journey.h"
#include "selfplay/Player.h"

#include <array>
#include <atomic>
#include <filesystem>
#include <mutex>
#include <set>
#include <string>
#include <vector>

struct Wish {
    int Battles = 100;               // of each level, by each kind of player
    std::set<std::string> Levels{};  // "6.1"; all when it is empty
    std::filesystem::path Record{};  // where a battle of each is kept as clients see it
};

// Every level of the campaign, each for players who have won all before it.
class Campaigns {
  public:
    explicit Campaigns(const Wish& wish);
    // Prints how many of 100 battles were won. False when something has gone wrong.
    bool Play();

  private:
    // Wins in 100 that a level is made for.
    struct Goal {
        double Least = 0, Most = 100;
    };
    using Goals = std::array<Goal, 2>;  // of the careful and of the plain player
    struct Stop {
        std::string Name{};
        int Area = 0, Number = 0;
        Goals Aims{};
        const Level* Place = nullptr;
        Journey Comes;
    };
    struct Tally {
        std::mutex Adding{};
        int Won = 0, Fought = 0, Rounds = 0, Hurt = 0;
        Hands Held{};
        std::atomic<int> Errors = 0;
        void Add(const Course& course);
        double PerFight(int sum) const;
        double PerTurn(int sum) const;
    };
    using Tallies = std::array<Tally, 2>;

    static Goals GoalsOf(std::size_t battle, bool isFirst, bool isLast);
    static void Print(const Stop& stop, const Tallies& tallies);
    void Play(const Stop& stop, Player::Kind kind, int battle, Tally& tally) const;

    const Wish& _wish;
    CardList _cards;
    Rulebook _rules;
    Levels _levels;
    std::vector<Stop> _stops{};
};
