/*
 * Plays queued cards one at a time on a ring of animators. Adding a card activates the object;
 * `OnFrame` then starts a flight whenever `_timer` has run out, and deactivates the object after
 * the last one.
 */
#include "screens/battle/panel/GUIDeckAnimator.h"

#include "cards/face/CardScreenGrabber.h"
#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/ui/Image.h"

AUTHORED(GUIDeckAnimator, GUIElement, DeckAnimators, DeckCardImages, Interval);

namespace {

constexpr float FlightTime = 2;  // seconds until the last card has arrived

}  // namespace

void GUIDeckAnimator::AddDiscardToDeckCard(const std::shared_ptr<ServerCard>& card) {
    _cardQueue.push_back(card);
    Host().SetActive(true);
}

void GUIDeckAnimator::OnFrame() {
    _timer -= engine::Clock::Delta();
    if (_timer <= 0 && !_cardQueue.empty()) FlyNext();
    // Checked after `FlyNext`, which restarts the timer, so a waiting card keeps the object
    // active. With an interval of 0.3 it turns off about 2.3 seconds after the last start.
    if (_timer < -FlightTime) Host().SetActive(false);
}

void GUIDeckAnimator::FlyNext() {
    const auto card = _cardQueue.front();
    _cardQueue.pop_front();
    if (card && CardScreenGrabber::Instance)
        DeckCardImages[_currentAnimator]->SetSprite(CardScreenGrabber::Instance->GetCardSprite(*card));
    DeckAnimators[_currentAnimator]->SetTrigger("DiscardToDeck");
    // With 3 animators the order is 0, 1, 2, 0.
    _currentAnimator = (_currentAnimator + 1) % DeckAnimators.size();
    _timer = Interval;
}

void GUIDeckAnimator::ClearAndReset() {
    for (const auto& animator : DeckAnimators)
        if (animator) animator->Reset();
}
