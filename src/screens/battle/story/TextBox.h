#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

namespace engine {
class Label;
class LayoutGroup;
}  // namespace engine

// One of the boxes in which a story is told.
class TextBox : public engine::Component {
  public:
    engine::Ref<engine::Label> Text{};
    engine::Ref<engine::Object> Flippable{};  // the picture behind the text
    engine::Ref<engine::LayoutGroup> LayoutGroup{};

    void Flip(bool across, bool upsideDown);
};
