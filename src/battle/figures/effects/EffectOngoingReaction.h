#pragma once
#include "battle/figures/effects/BaseEffectOngoing.h"
#include "engine/core/Routine.h"

// An effect that shows something when its card is triggered with "damage". The game goes on after
// DelayComplete.
class EffectOngoingReaction : public BaseEffectOngoing {
  public:
    float DelayComplete = 0;  // seconds

  protected:
    void OnCardTriggered(std::string_view type, Callback done) override;
    virtual void React() = 0;

  private:
    engine::Routine ReactAndWait(Callback done);
};
