#pragma once
#include <cstdint>
#include <utility>
#include <vector>

// The random numbers of a battle. The seed and the number of rolls are saved, so that a loaded battle goes on
// with the same numbers.
struct Dice {
    std::uint64_t Seed = 0;
    std::uint64_t Rolls = 0;

    // From 0 to one less than the number of sides.
    int Roll(int sides);
    template <class Item>
    void Shuffle(std::vector<Item>& items) {
        for (std::size_t left = items.size(); left > 1; --left)
            std::swap(items[left - 1], items[std::size_t(Roll(int(left)))]);
    }
};
