#include "cards/face/CurvedText.h"

#include "engine/authored/Registry.h"

#include <cmath>

AUTHORED(CurvedTextGrab, Component, VertexCurve, CurveScale);
AUTHORED(CurvedText, CurvedTextGrab);
AUTHORED(CurvedText2, Component, VertexCurve, CurveScale);

void CurvedTextGrab::OnCreated() {
    _textComponent = Host().Get<engine::Label>();
    engine::Check(_textComponent != nullptr, "There is no text to bend on " + Host().Path());
    _textComponent->Bend = [this](engine::TextLayout& laid) { Bend(laid); };
}
void CurvedTextGrab::OnDestroyed() {
    if (_textComponent) _textComponent->Bend = nullptr;
}
void CurvedTextGrab::OnFieldsWritten() {
    if (_textComponent) WarpText2();
}
void CurvedTextGrab::WarpText2() { _textComponent->ForceLayout(); }

// Each character stands on the curve at its middle, and leans as the curve does there.
void CurvedTextGrab::Bend(engine::TextLayout& laid) const {
    constexpr float step = 0.0001f;
    const float width = _textComponent->Host().Rect()->Size().x;
    if (!IsOn() || width <= 0) return;
    for (engine::TextCharacter& character : laid.Characters) {
        if (!character.Visible) continue;
        const glm::vec2 foot{(character.Corners[0].x + character.Corners[2].x) / 2, character.Baseline};
        const float place = foot.x / width;
        const float height = VertexCurve.At(place) * CurveScale;
        const float rise = VertexCurve.At(place + step) * CurveScale - height;
        const float angle = std::atan2(rise, width * step);
        const float c = std::cos(angle), s = std::sin(angle);
        for (glm::vec2& corner : character.Corners) {
            const glm::vec2 from = corner - foot;
            corner = foot + glm::vec2(c * from.x - s * from.y, s * from.x + c * from.y + height);
        }
    }
}
