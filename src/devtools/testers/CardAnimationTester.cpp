/*
 * Passes each button on to the tested card. The movements go through Card, which finds the card,
 * and Animator, which finds the animator on the card's object, while the glow is set on the card
 * itself. Nothing here waits for a movement to end, so a second button reaches the animator while
 * the first movement may still be running.
 */
#include "devtools/testers/CardAnimationTester.h"

#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/Part.h"

AUTHORED(CardAnimationTester, Component, TestCard, PlayPlayCard, PlayCastCard, PlayCastCardShort, PlayPopIn,
         PlayPopOut, PlaySlideFromRight, PlayPlaceCard, PlayShatter, PlayToHand, FlipCard, ToggleEnlarge,
         ToggleGlow);

GUICard& CardAnimationTester::Card() {
    // Searches at the first use and not at creation, so the card may be made later, as
    // ExhibitedCard does in OnStarted. The result stays in TestCard for the next calls.
    if (!TestCard) TestCard = Host().GetBelow<GUICard>(engine::Parts::All);
    engine::Check(static_cast<bool>(TestCard), "There is no card to test");
    return *TestCard;
}

// Starts from Card at each call, so a changed TestCard brings its own animator.
GUICardAnimator& CardAnimationTester::Animator() { return engine::Part<GUICardAnimator>(Card().Host()); }

void CardAnimationTester::PlayPlayCard() { Animator().PlayPlayCard(); }
void CardAnimationTester::PlayCastCard() { Animator().PlayCastCard(); }
void CardAnimationTester::PlayCastCardShort() { Animator().PlayCastCardShort(); }
void CardAnimationTester::PlayPopIn() { Animator().PlayPopIn(); }
void CardAnimationTester::PlayPopOut() { Animator().PlayPopOut(); }
void CardAnimationTester::PlaySlideFromRight() { Animator().PlaySlideFromRight(); }
void CardAnimationTester::PlayPlaceCard() { Animator().PlayPlace(); }
void CardAnimationTester::PlayShatter() { Animator().PlayShatter(); }
void CardAnimationTester::PlayToHand() { Animator().PlayToHand(); }
void CardAnimationTester::FlipCard() { Animator().FlipCard(); }
void CardAnimationTester::ToggleEnlarge() { Animator().ToggleEnlarge(); }
// Reads the card's present state, so the flip is right even if something else changed the glow.
void CardAnimationTester::ToggleGlow() { Card().SetGlowing(!Card().Glowing()); }
