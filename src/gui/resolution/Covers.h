#pragma once
#include "engine/core/Component.h"

#include <glm/vec2.hpp>

// Scales its widget to the size of the parent, whatever the screen's shape.
class ScalesToParent : public engine::Component {
  public:
    void OnEnabled() override { Fit(); }
    void OnMoved() override { Fit(); }

  protected:
    // `room` is the parent's size, as a multiple of the widget's own.
    virtual float ScaleFor(glm::vec2 room) const = 0;

  private:
    void Fit();
};

// Enlarges a picture until it fills its parent.
class Covers : public ScalesToParent {
    float ScaleFor(glm::vec2 room) const override;
};

// Makes a widget as large as its parent can hold.
class Fits : public ScalesToParent {
    float ScaleFor(glm::vec2 room) const override;
};
