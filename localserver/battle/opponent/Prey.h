#pragma once
#include <vector>

class Battle;
struct Unit;

// The enemies whom a unit can hurt with its own attack; all enemies when it can hurt none.
struct Prey {
    Prey(const Battle& battle, const Unit& by);

    // An expected damage below this counts as none.
    static constexpr double LeastBlow = 0.5;

    std::vector<const Unit*> Enemies{};
    bool CanBeHurt = false;
};
