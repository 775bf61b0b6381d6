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
    int Battles = 100;               // battles of each level for each kind of player
    std::set<std::string> Levels{};  // "6.1"; all when it is empty
    std::filesystem::path Record{};  // the folder for records of one battle of each level, as clients see it
};

// Plays each level of the campaign with players who have won all levels before it.
class Campaigns {
  public:
    explicit Campaigns(const Wish& wish);
    // Prints the percentage of victories for each level. False after an error.
    bool Play();

  private:
    // The percentage of victories that a level should have.
    struct Goal {
        double Least = 0, Most = 100;
    };
    using Goals = std::array<Goal, 2>;  // for the careful and for the plain player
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
