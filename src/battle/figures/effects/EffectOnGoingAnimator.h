#pragma once
#include "battle/figures/effects/BaseEffectOngoing.h"

namespace engine {
class Animator;
}

// An effect whose animation shows how many markers lie on the card.
// No asset uses it yet.
class EffectOnGoingAnimator : public BaseEffectOngoing {
  public:
    engine::Ref<engine::Animator> Animator{};
    bool OnMarkers = false;

    void OnFrame() override;

  protected:
    void OnCardTriggered(std::string_view type, Callback done) override;

  private:
    int32_t _lastMarkers = 0;
};
