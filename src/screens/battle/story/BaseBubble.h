#pragma once
#include "gui/elements/GUIElement.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

// A bubble that stays over a point of the board, clear of buttons, panels and the hand. Near the left and the
// right edge of the screen its graphic leans inwards.
class BaseBubble : public GUIElement {
  public:
    enum class Placement { None, Middle, Left, Right };

    engine::Ref<engine::Object> Bubble{};  // the graphic
    engine::Ref<engine::Object> Tail{};    // below the graphic, points at the target; or none
    engine::Ref<engine::Object> Target{};  // none: the bubble keeps its place
    glm::vec3 Offset{0, 0, 0};             // from the target, in world units
    glm::vec2 CanvasOffset{0, 0};          // from the target's place on the screen, in canvas units

    Placement LastPlacement() const { return _lastPlacement; }
    virtual void DoUpdate() {}  // called in every frame, after the bubble was placed

    void DoAwake() override;
    void OnLateFrame() override;

  protected:
    void Follow(engine::Object* target);
    void UpdatePosition();

  private:
    void Lean(float across);
    void PointTail(float aside) const;

    Placement _lastPlacement = Placement::None;
    float _tailAcross = 0;  // the tail's x while the bubble has its usual place
};
