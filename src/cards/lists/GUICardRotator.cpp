/*
 * Runs an endless row of cards with a few widgets that are used again and again. SetCards builds
 * the widgets and starts Slide, which waits, lets Recycle move the leftmost widget to the right
 * end, and calls DoRotate. That starts a tween which feeds MoveCards with the progress. The order
 * of the host's children is the order from left to right, and _cardList is a copy of it taken at
 * the start of each slide.
 */
#include "cards/lists/GUICardRotator.h"

#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/authored/Registry.h"
#include "engine/core/Tween.h"
#include "engine/data/Random.h"
#include "foundation/look/CardConfig.h"
#include "gui/lists/ScrollScaler.h"
#include "state/cards/ServerCard.h"

#include <algorithm>

AUTHORED(GUICardRotator, Component, CardNumber, CardWidth, Interval, Speed);

namespace {

constexpr float Gap = 50, MostTilt = 4;

void SetOpacity(engine::Object& card, float opacity) {
    auto* group = card.Get<engine::CanvasGroup>();
    (group ? *group : card.Add<engine::CanvasGroup>()).SetAlpha(opacity);
}

}  // namespace

void GUICardRotator::SetCards(std::vector<CardPointer> cards) {
    // The old slide and its tween must end before the widgets they move are destroyed.
    OnDisabled();
    _cards = std::move(cards);
    _cardList.clear();
    for (engine::Object* old : Host().Children()) engine::Destroy(*old);
    const int count = std::min(CardNumber, static_cast<int>(_cards.size()));
    for (int place = 0; place < count; ++place) AddCard(place, count);
    _currentIndex = count;
    // A single card stands still.
    if (_cards.size() > 1) _moveRoutine = engine::StartRoutineFor(*this, Slide());
}

void GUICardRotator::AddCard(int place, int count) {
    GUICard& card =
        *GUICard::InstantiateCardOnObject(*CardConfig::Instance->CardTemplateBase, Host(), CardWidth);
    card.SetDisplayObject(_cards[static_cast<size_t>(place)], 0, 0);
    card.Host().Rect()->SetAnchoredPosition({static_cast<float>(place) * (CardWidth + Gap), 0});
    if (card.CardAnimator) card.CardAnimator->SetAnimateLevel(GUICardAnimator::AnimateLevel::None);
    Tilt(card);
    // The last widget starts invisible because the first slide fades it in. A single one, at place
    // 0, stays visible.
    SetOpacity(card.Host(), place > 0 && place == count - 1 ? 0 : 1);
    if (auto* scaler = card.Host().Get<ScrollScaler>()) scaler->SetOn(true);
}

void GUICardRotator::Tilt(GUICard& card) {
    card.Content->Transform().SetAngles({0, 0, engine::Random::Float(-MostTilt, MostTilt)});
}

void GUICardRotator::MoveCards(float value) {
    if (!Host().IsActiveInTree() || _cardList.empty()) return;
    // With the default width a step is 350. At 0.5 the first card is at -175 and the second at
    // 175; at 1 the second is at 0, where the next slide picks it up as the first without a jump.
    for (size_t i = 0; i < _cardList.size(); ++i)
        _cardList[i]->Rect()->SetAnchoredPosition({(static_cast<float>(i) - value) * (CardWidth + Gap), 0});
    SetOpacity(*_cardList.back(), value);
    SetOpacity(*_cardList.front(), 1 - value);
}

void GUICardRotator::DoRotate() {
    if (!Host().IsActiveInTree()) return;
    const auto cards = Host().Children();
    _cardList.assign(cards.begin(), cards.end());
    // A slide has to end before the next one begins: a Speed of 5 with an Interval of 3 is cut to
    // 2.9 seconds.
    engine::Tweens::Value(*this, "slide", 0, 1, Speed < Interval ? Speed : Interval - 0.1f,
                          [this](float value) { MoveCards(value); }, {.Curve = engine::Ease::ExpoInOut});
}

engine::Routine GUICardRotator::Slide() {
    while (true) {
        // Before the first slide there is no faded widget to recycle, and the wait is shorter: 1
        // second instead of 3 by default.
        const bool hasMoved = !_cardList.empty();
        co_await engine::Seconds(hasMoved ? Interval : Interval / 3);
        if (hasMoved) Recycle();
        DoRotate();
    }
}

// The widget that has faded out at the left moves to the right end and shows the next card.
void GUICardRotator::Recycle() {
    engine::Object& first = *_cardList.front();
    // DoRotate reads the children afresh, so this has to happen before it runs.
    first.MoveToLast();
    // After the last record the first one follows again.
    if (++_currentIndex >= static_cast<int>(_cards.size())) _currentIndex = 0;
    auto& card = *first.Get<GUICard>();
    card.SetDisplayObject(_cards[static_cast<size_t>(_currentIndex)], 0, 0);
    Tilt(card);
}

void GUICardRotator::OnDisabled() {
    _moveRoutine.Stop();
    engine::Tweens::Stop(Host());
}
