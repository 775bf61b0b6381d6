/*
 * Moves a band down by its anchors in runs with random length, size and position. Begin draws the
 * values, OnFrame counts _timer down, and BeginLater puts a pause of whole seconds between runs.
 */
#include "cards/widget/CardGlow.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/data/Random.h"

#include <algorithm>
#include <glm/common.hpp>

AUTHORED(CardGlow, Component, Duration, ScaleCurve);

void CardGlow::OnStarted() {
    Host().Transform().SetLocalScale(0);
    BeginLater();
}
void CardGlow::BeginLater() { CallLater(engine::Random::Int(0, 3), &CardGlow::Begin); }

void CardGlow::Begin() {
    _timerDuration = _timer = engine::Random::Float(0.8f, 1.2f) * Duration;
    _scale = engine::Random::Float(0.7f, 1);
    const float height = engine::Random::Float(0.35f, 0.6f);
    // Travel and offset are limited by what is left, so the band stays within 0 to 1. A height of
    // 0.5, travel of 0.3 and offset of 0.1 move the lower edge from 0.4 to 0.1 and the upper from
    // 0.9 to 0.6.
    const float travel = engine::Random::Float(0.2f, 1 - height);
    const float offset = engine::Random::Float(0, 1 - height - travel);
    _min = {offset, offset + travel};
    _max = _min + height;
}

void CardGlow::OnFrame() {
    if (_timer <= 0) return;
    _timer -= engine::Clock::Delta();
    // Falls from 1 to 0; the clamp makes the last frame land exactly on the end values.
    const float left = std::max(_timer, 0.f) / _timerDuration;
    engine::RectTransform& place = *Host().Rect();
    place.SetAnchors({place.AnchorMin().x, glm::mix(_min.x, _min.y, left)},
                     {place.AnchorMax().x, glm::mix(_max.x, _max.y, left)});
    place.SetLocalScale(ScaleCurve.At(left) * _scale);
    place.SetLocalAngles({0, 0, 10 - 20 * left});
    if (_timer <= 0) BeginLater();
}
