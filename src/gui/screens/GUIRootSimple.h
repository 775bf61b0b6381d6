#pragma once
#include "engine/core/Component.h"

#include <vector>

// Wakes the widgets of a canvas that is not the main one. It has no boxes, no ticks and no taps.
class GUIRootSimple : public engine::Component {
  public:
    static std::vector<engine::Ref<GUIRootSimple>> Instances;

    void ChangeUIResolution();

    void OnCreated() override;
    void OnDestroyed() override;
};
