#pragma once
#include "battle/story/Level.h"

#include <filesystem>
#include <map>
#include <set>
#include <string>

// The levels of the campaign, each in its own file: "6.1.json" is the first of area 6.
class Levels {
  public:
    Levels() = default;
    explicit Levels(const std::filesystem::path& world);
    // Null for a level without a file.
    const Level* Find(int area, int level) const;
    // All notes about the player that the levels of an area can make.
    std::set<std::string> NotesOf(int area) const;
    // All cards that the scenes of a level ("6.1") can give, whatever the player answers.
    std::set<int> CardsGivenIn(const std::string& level) const;
    const std::map<std::string, Level>& All() const { return _levels; }

  private:
    std::map<std::string, Level> _levels{};
};
