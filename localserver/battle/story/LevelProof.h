#pragma once
#include "battle/rules/Board.h"
#include "battle/story/Level.h"
#include "battle/story/Proof.h"

#include <map>
#include <set>
#include <string>

// What a level may refer to outside of its own file.
struct Surroundings {
    std::set<std::string> Levels{}, Heroes{};  // "6.1", "aldwen"
    std::set<std::string> Notes{};             // notes that any level makes about players
    std::set<int> Areas{};
    std::map<std::string, int> Points{};  // the strength of creatures, by kind
};

// Checks a whole level. Models, boards and music are checked when the content is made.
class LevelProof : public Proof {
  public:
    LevelProof(const std::filesystem::path& file, const Level& level, const Rulebook& rules,
               const Surroundings& around);

  private:
    using Names = std::set<std::string>;

    bool IsSomebody(const std::string& name) const;
    void ReadName(const std::string& name, const Json& part);
    void ReadNames(const Json& names);  // one name or a list

    void ReadObstacles();
    void ReadUnit(const Json& unit, bool isAtStart);
    void ReadPlaces();
    void ReadMainForce();
    void ReadVictory();
    void ReadLoot();

    bool CanHold(const std::string& condition) const;
    void ReadScene(const Json& scene);
    void ReadMoment(const Json& when);
    void ReadStep(const Json& step);
    void ReadElement(const Json& element);
    void ReadOptions(const Json& question);
    void ReadNeeds(const Json& option);
    void ReadPrice(const Json& option);
    int PointsOf(const Json& units) const;

    const Level& _level;
    const Surroundings& _around;
    const Board _ground;
    Names _units{};
};
