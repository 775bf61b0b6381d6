#pragma once
#include "battle/actions/cards/PostActionTrigger.h"

// Heroes take damage that no attack has done. Shows the cards that have a part in it.
class PostActionUpdateDamage : public PostActionTrigger {
  protected:
    void OnPerform(bool turnReplay) override;

  private:
    engine::Routine HurtAll(Callback done);
    engine::Routine Hurt(engine::Json entry, HeroRef hero, bool isAgain);
    engine::Routine ShowTriggers(engine::Json cards, HeroRef hero, Trigger trigger);
};
