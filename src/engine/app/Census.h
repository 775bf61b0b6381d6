#pragma once
#include <cstddef>
#include <string>

namespace engine {

// Counts of everything that a screen or a battle could fail to free.
struct Census {
    size_t Objects = 0;  // in the scene, whether active or not
    size_t Routines = 0, DelayedCalls = 0, Tweens = 0;
    size_t Voices = 0;                            // sounds that are being played
    size_t Sounds = 0, Models = 0, Textures = 0;  // in memory

    static Census Take();
    std::string Print() const;
    bool operator==(const Census&) const = default;
};

}  // namespace engine
