#pragma once
#include "base/Json.h"
#include "battle/rules/Board.h"
#include "battle/rules/Rulebook.h"

#include <filesystem>
#include <set>
#include <string>
#include <utility>
#include <vector>

// Checks a file that is written by hand, and notes each mistake with its line. Each card, unit or tile
// to which the file refers has to exist.
class Proof {
  public:
    Proof(std::filesystem::path file, const Json& content, const Rulebook& rules)
        : _file(std::move(file)), _content(content), _rules(rules) {}

    // Notes a mistake at the place of `part` unless `holds`.
    void Expect(bool holds, const Json& part, const std::string& what);
    // Expects a number that no other part has, and adds it to `others`.
    void ReadNumber(const Json& part, const char* key, std::set<std::string>& others);
    void ReadTile(const Json& tile, const Board& ground);  // expects a tile on the board
    void ReadFree(const Json& tile, const Board& ground);  // expects a tile on the board without an obstacle
    // Expects the number of a known card, or lists of such numbers; 0 means no card.
    void ReadCards(const Json& numbers);
    void ReadHeroes(const Json& numbers);
    void ReadKind(const Json& kind);        // expects a known kind of unit
    void ReadStep(const Json& step);        // expects known states and creatures in the step
    void ReadRewards(const Json& rewards);  // expects a reward or lists of rewards

    const Rulebook& Rules() const { return _rules; }
    const std::vector<std::string>& Slips() const { return _slips; }

  private:
    std::filesystem::path _file;
    const Json& _content;
    const Rulebook& _rules;
    std::vector<std::string> _slips{};
};
