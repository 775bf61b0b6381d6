#pragma once
#include "screens/shared/InjuryMarks.h"
#include "screens/shared/ShownHero.h"

class ServerHero;

// The scars of a hero and, with three of them, the time that he has to rest. Hidden without scars.
class InjuryPanel : public InjuryMarks {
  public:
    bool AutoUpdate = true;  // follows the player's record of the hero

    void SetHero(const ShownHero& hero);
    void Refresh();

    void DoStart() override;
    void OnFrame() override;

  private:
    void HeroUpdated(const ServerHero& hero);

    ShownHero _hero{};
};
