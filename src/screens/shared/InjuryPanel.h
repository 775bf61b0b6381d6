#pragma once
#include "screens/shared/InjuryMarks.h"
#include "screens/shared/ShownHero.h"

class ServerHero;

// The scars of a hero, and once he has three the time until he is well. Shown while he has any.
class InjuryPanel : public InjuryMarks {
  public:
    bool AutoUpdate = true;  // with the player's record

    void SetHero(const ShownHero& hero);
    void Refresh();

    void DoStart() override;
    void OnFrame() override;

  private:
    void HeroUpdated(const ServerHero& hero);

    ShownHero _hero{};
};
