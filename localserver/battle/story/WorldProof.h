#pragma once
#include "battle/rules/Rulebook.h"
#include "battle/story/Levels.h"

#include <filesystem>

// Checks the world's files: all cards, heroes, areas and so on to which they refer have to exist. Throws a
// line for each mistake: "levels/1.1.json:12: no card 999".
void ProveWorld(const std::filesystem::path& world, const std::filesystem::path& pages,
                const std::filesystem::path& cards, const Rulebook& rules, const Levels& levels);
