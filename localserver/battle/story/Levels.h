#pragma once
#include "battle/story/Level.h"

#include <filesystem>
#include <map>
#include <set>
#include <string>

// The levels of the campaign, one file each: "6.1.json" is the first of area 6.
class Levels {
  public:
    Levels() = default;
    explicit Levels(const std::filesystem::path& world);
    // None for a level that is not written.
    const Level* Find(int area, int level) const;
    // What the levels of an area may note about a player.
    std::set<std::string> NotesOf(int area) const;
    // What the scenes of a level, "6.1", have to give, whatever the player answers.
    std::set<int> CardsGivenIn(const std::string& level) const;
    const std::map<std::string, Level>& All() const { return _levels; }

  private:
    std::map<std::string, Level> _levels{};
};
