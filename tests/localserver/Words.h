#pragma once
#include "battle/told/Fight.h"

#include <string>
#include <vector>

// Holds a battle against the words that its player reads: who speaks and acts, how many cards go, how dark it
// is, for how long he has to fight.
class Words {
  public:
    Words(const Fight& fight, std::string level);
    // What the last request was answered.
    void Hear(const Json& told);
    const std::vector<std::string>& Broken() const { return _broken; }

  private:
    void HearSpeaker(int unit, const Json& element);
    void HearRule(const std::string& rule, const Json& next);
    void HearObjective(const std::string& objective);
    void CheckEnd();
    bool HadFallen(const Unit* unit) const;
    void Expect(bool holds, const std::string& words);

    const Fight& _fight;
    std::string _level;
    BattleState _before;  // this request
    std::string _objective{};
    bool _isDark = false, _hasTitle = false;
    std::vector<std::string> _broken{};
};
