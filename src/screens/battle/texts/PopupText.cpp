#include "screens/battle/texts/PopupText.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/ui/Label.h"

#include <algorithm>

AUTHORED(PopupText, Component, Speed, Duration, FadeDuration);

void PopupText::OnHandedOut() {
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

void PopupText::OnFrame() {
    const float passed = engine::Clock::Delta();
    engine::Transform& place = Host().Transform();
    place.SetPosition(place.Position() + glm::vec3(0, Speed * passed, 0));
    if (_duration > 0) {
        _duration -= passed;
        return;
    }
    _fadeDuration -= passed;
    SetAlpha(FadeDuration > 0 ? std::clamp(_fadeDuration / FadeDuration, 0.F, 1.F) : 0);
    if (_fadeDuration <= 0) engine::Pool::Return(Host());
}
