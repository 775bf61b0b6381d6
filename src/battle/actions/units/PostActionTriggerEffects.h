#pragma once
#include "battle/actions/cards/PostActionTrigger.h"

#include <string>

// Cards in play react to what has happened to their heroes.
class PostActionTriggerEffects : public PostActionTrigger {
  public:
    std::string Type = "damage";  // the event, as BaseEffectOngoing::CardTriggered gets it

  protected:
    void OnPerform(bool turnReplay) override;

  private:
    engine::Routine TriggerAll(Callback done);
    engine::Routine TriggerCard(CardPointer card);

    int32_t _effectsRunning = 0;
};
