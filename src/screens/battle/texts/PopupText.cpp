/*
 * Moves a text upwards, keeps it opaque for Duration, then fades it and gives it back to the pool.
 * Objects are reused, so OnHandedOut restores alpha and both timers. It must run before Init and
 * OnFrame, which use the first label of the list that it fills.
 */
#include "screens/battle/texts/PopupText.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Screen.h"
#include "engine/scene/Camera.h"
#include "engine/ui/Label.h"

#include <algorithm>

AUTHORED(PopupText, Component, Speed, Duration, FadeDuration);

void PopupText::OnHandedOut() {
    // Gathered once; later hand-outs reuse the same labels.
    if (_lines.empty())
        for (engine::Label* line : Host().GetAllBelow<engine::Label>(engine::Parts::All))
            _lines.emplace_back(*line);
    SetAlpha(1);
    _duration = Duration;
    _fadeDuration = FadeDuration;
}

void PopupText::Init(const std::string& text, engine::Color color) {
    _lines.front()->SetText(text);
    for (const auto& line : _lines) line->SetColor(color);
}

void PopupText::SetAlpha(float alpha) {
    for (const auto& line : _lines) line->SetAlpha(alpha);
}

// Down to where the whole text shows; zero if it shows, or if the place that it belongs to is far out of
// sight.
glm::vec3 PopupText::WayIntoScreen() const {
    constexpr float Farthest = 0.15F;  // above the screen, as a part of its height
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return {};
    const engine::Label& text = *_lines.front();
    const float height = text.PreferredHeight(text.Host().Rect()->Size().x), edge = engine::Screen::Size().y;
    const glm::vec3 top = text.Host().Transform().ToWorld({0, height / 2, 0}),
                    seen = camera->WorldToScreen(top);
    // On a screen 1000 high, a top between 1000 and 1150 is pulled down to 1000; a higher one is
    // left alone.
    const bool isCut = seen.z > 0 && seen.y > edge && seen.y < edge * (1 + Farthest);
    return isCut ? camera->ScreenToWorld({seen.x, edge, seen.z}) - top : glm::vec3();
}

void PopupText::OnFrame() {
    const float passed = engine::Clock::Delta();
    engine::Transform& place = Host().Transform();
    place.SetPosition(place.Position() + glm::vec3(0, Speed * passed, 0));
    // Corrects after this frame's rise, so a text held at the edge does not creep out.
    if (const glm::vec3 way = WayIntoScreen(); way != glm::vec3()) place.SetPosition(place.Position() + way);
    if (_duration > 0) {
        _duration -= passed;
        return;
    }
    _fadeDuration -= passed;
    // With a FadeDuration of 0.5, 0.25 seconds left give alpha 0.5. A FadeDuration of zero skips
    // the division, and the text ends in this frame.
    SetAlpha(FadeDuration > 0 ? std::clamp(_fadeDuration / FadeDuration, 0.F, 1.F) : 0);
    if (_fadeDuration <= 0) engine::Pool::Return(Host());
}
