/*
 * Animates a streak in runs: ResetTimer draws random factors and a place, OnFrame advances the
 * time, and Refresh derives angle, size, anchors and opacity from it. After a run, BeginLater
 * waits briefly and starts the next. Init begins at once in the middle of a run, while OnStarted
 * begins after a pause, unless Init has already set _running.
 */
#include "cards/widget/CardGlow2.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/data/Random.h"
#include "engine/ui/Image.h"

AUTHORED(CardGlow2, Component, MoveDirection, Duration, MoveSpeed, RotationSpeed, ScaleCurve, AlphaCurve);

namespace {

constexpr float Breadth = 0.2f;      // the length of a streak, as a part of the card's edge
constexpr float LongestRest = 0.2f;  // longest pause between two runs, in seconds

}  // namespace

void CardGlow2::FindParts() {
    _image = Host().Get<engine::Image>();
    // Up lies on the left edge, Down on the right, Left at the bottom and Right at the top.
    // ResetTimer replaces the values along the edge; those across it stay.
    switch (MoveDirection) {
        case Direction::Up:
            _anchorMin = {0, 0.2f};
            _anchorMax = {0.2f, 0.8f};
            break;
        case Direction::Down:
            _anchorMin = {0.82f, 0.2f};
            _anchorMax = {1, 0.8f};
            break;
        case Direction::Left:
            _anchorMin = {0.2f, 0.03f};
            _anchorMax = {0.8f, 0.16f};
            break;
        case Direction::Right:
            _anchorMin = {0.2f, 0.85f};
            _anchorMax = {0.8f, 0.96f};
            break;
    }
}

void CardGlow2::Init() {
    FindParts();
    ResetTimer();
    // Must follow ResetTimer, which sets the time to 0. Streaks that are made together thus run
    // out of step.
    _timer = engine::Random::Float(0, Duration);
    Refresh();
}

void CardGlow2::OnStarted() {
    if (_running) return;
    FindParts();
    BeginLater();
}
void CardGlow2::BeginLater() { CallLater(engine::Random::Float(0, LongestRest), &CardGlow2::ResetTimer); }

void CardGlow2::ResetTimer() {
    const float place = engine::Random::Float(0.05f, 0.7f);
    _timeMod = engine::Random::Float(0.6f, 2);
    // A streak that goes across moves a fifth as far as one that goes up or down.
    _moveMod = engine::Random::Float(0.8f, 1.2f) * (GoesAcross() ? 0.2f : 1);
    _rotationMod = engine::Random::Float(0.5f, 0.8f);
    _scaleMod = engine::Random::Float(0.6f, 1.1f);
    const int axis = GoesAcross() ? 0 : 1;
    _anchorMin[axis] = place;
    // The highest start, 0.7, puts the far end at 0.9, still within the card before it grows.
    _anchorMax[axis] = place + Breadth;
    Host().Rect()->SetAnchors(_anchorMin, _anchorMax);
    Host().Rect()->SetAnchoredPosition({0, 0});
    _timer = 0;
    if (_image) _image->SetOn(true);
    _running = true;
}

void CardGlow2::Refresh() {
    // A Duration of 0 counts as a finished run and avoids the division.
    const float part = Duration > 0 ? _timer / Duration : 1;
    engine::RectTransform& place = *Host().Rect();
    place.SetAngles({0, 0, _timer * RotationSpeed * _rotationMod});
    place.SetLocalScale(ScaleCurve.At(part) * _scaleMod);
    // Only the far end moves, in a copy, so the streak grows from a fixed start. From 0.5, with
    // MoveSpeed 0.5 and a factor of 1, it reaches 0.75 halfway.
    glm::vec2 far = _anchorMax;
    far[GoesAcross() ? 0 : 1] += MoveSpeed * _moveMod * part;
    place.SetAnchors(_anchorMin, far);
    if (_image) _image->SetAlpha(AlphaCurve.At(part));
}

void CardGlow2::OnFrame() {
    if (!_running) return;
    if (_timer < Duration) {
        // A factor of 2 ends a run of 1 second after 0.5 seconds.
        _timer += engine::Clock::Delta() * _timeMod;
        Refresh();
    }
    if (_timer < Duration) return;
    // Stops OnFrame during the pause, so the next run is requested just once.
    _running = false;
    BeginLater();
}
