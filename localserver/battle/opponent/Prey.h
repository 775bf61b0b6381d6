#pragma once
#include <vector>

class Battle;
struct Unit;

// The enemies whom a unit can hurt with what its side has in hand; all of them when it can hurt none.
struct Prey {
    Prey(const Battle& battle, const Unit& by);

    // Less damage than this is no blow, but a noise.
    static constexpr double LeastBlow = 0.5;

    std::vector<const Unit*> Enemies{};
    bool CanBeHurt = false;
};
