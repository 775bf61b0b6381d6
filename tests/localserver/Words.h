#pragma once
#include "battle/told/Fight.h"

#include <string>
#include <vector>

// Checks that a battle does what its texts say: who speaks and acts, how many cards are lost, how dark it is,
// and how many rounds or waves there are.
class Words {
  public:
    Words(const Fight& fight, std::string level);
    // Checks the reply to a request.
    void Hear(const Json& told);
    const std::vector<std::string>& Broken() const { return _broken; }

  private:
    void HearSpeaker(int unit, const Json& element);
    void HearRule(const std::string& rule, const Json& next);
    void CheckEnd();
    bool HadFallen(const Unit* unit) const;
    void Expect(bool holds, const std::string& words);

    const Fight& _fight;
    std::string _level;
    BattleState _before;  // the state before the latest request
    std::string _objective{};
    bool _isDark = false, _hasTitle = false;
    std::vector<std::string> _broken{};
};
