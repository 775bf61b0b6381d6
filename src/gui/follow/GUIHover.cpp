/*
 * Computes each place from the origin noted in OnStarted, not from the last frame, so the sway
 * can't drift away. Without a RectTransform nothing moves.
 */
#include "gui/follow/GUIHover.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"

#include <cmath>

AUTHORED(GUIHover, Component, Amp, Speed, RotAmp, RotSpeed);

void GUIHover::OnStarted() {
    if (const engine::RectTransform* rect = Host().Rect()) _origin = rect->AnchoredPosition();
    _originRot = Host().Transform().LocalAngles().z;
}

void GUIHover::OnFrame() {
    engine::RectTransform* rect = Host().Rect();
    if (!rect) return;
    const double time = engine::Clock::Time();
    const auto wave = [time](float speed) { return static_cast<float>(std::sin(speed * time)); };
    // With Amp.x 10 and Speed.x 2, the object is 10 units to the side when the clock shows about
    // 0.79 seconds.
    rect->SetAnchoredPosition(_origin + Amp * glm::vec2(wave(Speed.x), wave(Speed.y)));
    if (RotAmp > 0) rect->SetLocalAngles({0, 0, _originRot + RotAmp * wave(RotSpeed)});
}
