#pragma once

#include "sounds/kit/Audio.h"
#include "sounds/kit/Chance.h"

#include <functional>
#include <string>
#include <vector>

namespace sound {

// Sounds of one group are equally loud: LUFS of their loudest moment.
namespace level {
constexpr double Interface = -27;
constexpr double Card = -24;
constexpr double Reward = -21;
constexpr double Step = -29;
constexpr double Swing = -25;
constexpr double Hit = -21;
constexpr double Voice = -22;
constexpr double Spell = -20;
constexpr double Loop = -28;
}  // namespace level

struct Effect {
    std::string Name{};
    double Loudness = level::Interface;
    std::function<Samples(Chance&)> Make{};
    bool Loop = false;
};

std::vector<Effect> InterfaceEffects();
std::vector<Effect> CardEffects();
std::vector<Effect> RewardEffects();
std::vector<Effect> FightEffects();
std::vector<Effect> SpellEffects();
std::vector<Effect> PlaceEffects();
std::vector<Effect> AllEffects();

// The finished sound, as loud as its group; trimmed and faded out unless it loops.
Samples MakeEffect(const Effect& effect);

}  // namespace sound
