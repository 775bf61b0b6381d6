// Waves, and when a battle is won or lost.
#include "battle/story/Scene.h"

#include <algorithm>

void Scene::EndRound(Battle&, Stage&) {}

void Scene::End(Outcome outcome) {
    _outcome = outcome;
    _next.clear();
    _question.reset();
}

Outcome Scene::Judge(const Battle& battle) const {
    if (_outcome != Outcome::None) return _outcome;
    const auto stands = [&](auto&& counts) {
        return std::ranges::any_of(battle.Now().Units,
                                   [&](const Unit& unit) { return unit.Stands() && counts(unit); });
    };
    if (!stands([](const Unit& unit) { return unit.IsHero() && unit.Owner == Side::Player; }))
        return Outcome::Lost;
    if (!stands([](const Unit& unit) { return unit.Owner == Side::Enemy && !unit.IsChest; }))
        return Outcome::Won;
    return Outcome::None;
}
