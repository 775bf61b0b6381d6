#pragma once
#include "battle/rules/Rulebook.h"
#include "battle/story/Levels.h"

#include <filesystem>

// What the authored files name has to be there, or a player would win a blank card, or wait for a scene that
// never comes. Throws what is not so, a line for each slip: "levels/1.1.json:12: no card 999".
void ProveWorld(const std::filesystem::path& world, const std::filesystem::path& pages,
                const std::filesystem::path& cards, const Rulebook& rules, const Levels& levels);
