#pragma once
#include "engine/core/Component.h"

class GUICard;
class GUICardAnimator;

// Plays the movements of a card, with a button for each.
class CardAnimationTester : public engine::Component {
  public:
    engine::Ref<GUICard> TestCard{};  // none: the first card below this object

    void PlayPlayCard();
    void PlayCastCard();
    void PlayCastCardShort();
    void PlayPopIn();
    void PlayPopOut();
    void PlaySlideFromRight();
    void PlayPlaceCard();
    void PlayShatter();
    void PlayToHand();
    void FlipCard();
    void ToggleEnlarge();
    void ToggleGlow();

  private:
    GUICard& Card();
    GUICardAnimator& Animator();
};
