#pragma once
#include "base/Json.h"
#include "battle/rules/Board.h"
#include "battle/rules/Rulebook.h"

#include <filesystem>
#include <set>
#include <string>
#include <utility>
#include <vector>

// Reads an authored file as somebody who trusts nobody, and notes each slip with its place. What it names has
// to be there.
class Proof {
  public:
    Proof(std::filesystem::path file, const Json& content, const Rulebook& rules)
        : _file(std::move(file)), _content(content), _rules(rules) {}

    // The place is that of the part which has to be changed.
    void Expect(bool holds, const Json& part, const std::string& what);
    // The part has a number that none of the others has, and joins them.
    void ReadNumber(const Json& part, const char* key, std::set<std::string>& others);
    void ReadTile(const Json& tile, const Board& ground);  // lies on the board
    void ReadFree(const Json& tile, const Board& ground);  // ... and nothing stands there
    void ReadCards(const Json& numbers);                   // one, or lists of them; 0 is none
    void ReadHeroes(const Json& numbers);
    void ReadKind(const Json& kind);        // of whom the world can call to a board
    void ReadStep(const Json& step);        // of a card, or one that levels share with them
    void ReadRewards(const Json& rewards);  // one, or lists of them

    const Rulebook& Rules() const { return _rules; }
    const std::vector<std::string>& Slips() const { return _slips; }

  private:
    std::filesystem::path _file;
    const Json& _content;
    const Rulebook& _rules;
    std::vector<std::string> _slips{};
};
