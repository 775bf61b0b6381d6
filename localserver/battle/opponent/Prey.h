#pragma once
#include <vector>

class Battle;
struct Unit;

// The enemies whom somebody can hurt with what he has in his hands; all of them when he can hurt none.
struct Prey {
    Prey(const Battle& battle, const Unit& by);

    // Less damage than this is no blow, but a noise.
    static constexpr double LeastBlow = 0.5;

    std::vector<const Unit*> Enemies{};
    bool CanBeHurt = false;
};
