/*
 * Joins the lists of all groups and turns a recipe into its finished sound. Loudness is set last,
 * on the samples that remain after trimming and fading.
 */
#include "sounds/effects/Effect.h"

#include "sounds/kit/Filter.h"
#include "sounds/kit/Level.h"

#include <algorithm>
#include <cmath>

namespace sound {

std::vector<Effect> AllEffects() {
    std::vector<Effect> all;
    for (const auto& group :
         {InterfaceEffects(), CardEffects(), RewardEffects(), FightEffects(), SpellEffects(), PlaceEffects()})
        all.insert(all.end(), group.begin(), group.end());
    return all;
}

Samples MakeEffect(const Effect& effect) {
    uint64_t seed = 7;
    // The seed depends on the name alone, so a sound comes out the same in each run, and renaming
    // it changes it.
    for (const char c : effect.Name) seed = seed * 31 + uint8_t(c);
    Chance chance(seed);
    Samples sound = effect.Make(chance);
    // A loop skips trimming and fading, which would break its seam.
    if (effect.Loop) {
        Master(sound, effect.Loudness);
        return sound;
    }
    HighPass(sound, 45);
    float loudest = 0;
    for (const float x : sound) loudest = std::max(loudest, std::abs(x));
    // Cuts the tail below 0.4 percent of the peak. An empty sound stays empty.
    size_t end = sound.size();
    while (end > 1 && std::abs(sound[end - 1]) < loudest * 0.004f) --end;
    sound.resize(end);
    const size_t fade = std::min(end / 3, SamplesIn(0.03));
    for (size_t i = 0; i < fade; ++i) sound[end - 1 - i] *= float(i) / float(fade);
    Master(sound, effect.Loudness);
    return sound;
}

}  // namespace sound
