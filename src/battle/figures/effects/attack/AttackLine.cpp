/*
 * Draws a line from Origin to the aim point, has the targets struck, and then blends both ends of
 * the line into their faded colors. OnInit sets up what is seen and heard at once, and the Play
 * routine does all that takes time.
 */
#include "battle/figures/effects/attack/AttackLine.h"

#include "battle/figures/effects/MakeEffect.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/scene/Camera.h"
#include "engine/scene/LineRenderer.h"
#include "foundation/sound/AudioUtil.h"

#include <glm/geometric.hpp>

AUTHORED(AttackLine, BaseEffectAttack, Line, StartColor, EndColor, DamageDelay, FadeDelay, FadeDuration,
         FadeStartColor, FadeEndColor, DistanceFromTarget, EffectSound, TargetSpawnEffect);

void AttackLine::OnInit() {
    _targetPos = AimPoint();
    const glm::vec3 way = _targetPos - Origin;
    if (const float length = glm::length(way); length > 0) _targetPos += way / length * DistanceFromTarget;

    const engine::Camera* camera = engine::Camera::Main();
    if (EffectSound && camera)
        AudioUtil::PlayClipAtPoint(EffectSound, camera->Host().Transform().Position(), 1);
    if (TargetSpawnEffect) MakeEffect(*TargetSpawnEffect, _targetPos);
    if (Line) {
        Line->Points = {Origin, _targetPos};
        Line->SortingLayer = "Effects";
    }
    ShowColors(1);
    engine::StartRoutineFor(*this, Play());
}

engine::Routine AttackLine::Play() {
    co_await engine::Seconds(DamageDelay);
    engine::RoutineHandle hits = engine::StartRoutineFor(*this, StrikeInTurn());
    co_await hits;
    co_await engine::Seconds(FadeDelay);
    // The part shown falls from 1: with a FadeDuration of 2 and 0.5 seconds left it is 0.25.
    for (float left = FadeDuration; left > 0; left -= engine::Clock::Delta()) {
        ShowColors(left / FadeDuration);
        co_await engine::NextFrame();
    }
    // The loop stops before it shows 0, so the last step is made here.
    if (FadeDuration > 0) ShowColors(0);
    Completed();
}

void AttackLine::ShowColors(float part) {
    if (!Line) return;
    Line->StartColor = engine::Lerp(FadeStartColor, StartColor, part);
    Line->EndColor = engine::Lerp(FadeEndColor, EndColor, part);
}
