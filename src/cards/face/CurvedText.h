#pragma once
#include "engine/core/Component.h"
#include "engine/core/Curve.h"
#include "engine/ui/Label.h"

// Bends the label on its object along a curve, as the title of a card follows its banner. The label calls
// this after each new layout, so an unchanged text costs nothing.
class CurvedTextGrab : public engine::Component {
  public:
    // Height by place in the label: 0 is the left end, 1 the right.
    engine::Curve VertexCurve{{{0, 0}, {0.25f, 2}, {0.5f, 0}, {0.75f, 2}, {1, 0}}};
    float CurveScale = 1;

    void WarpText2();  // lays the text out and bends it now
    void OnCreated() override;
    void OnDestroyed() override;
    void OnFieldsWritten() override;

  private:
    void Bend(engine::TextLayout& laid) const;

    engine::Ref<engine::Label> _textComponent{};
};

class CurvedText : public CurvedTextGrab {};

// Holds a curve, but does not bend its label.
// No asset uses it yet.
class CurvedText2 : public engine::Component {
  public:
    engine::Curve VertexCurve{};
    float CurveScale = 1;
};
