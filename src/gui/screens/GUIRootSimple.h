#pragma once
#include "engine/core/Component.h"

#include <vector>

// Wakes the widgets of a canvas that is not the main one. Unlike GUIRoot, it keeps no open boxes, calls no
// OnTimerEachSecond and passes on no touches beside the widgets.
class GUIRootSimple : public engine::Component {
  public:
    static std::vector<engine::Ref<GUIRootSimple>> Instances;

    void ChangeUIResolution();

    void OnCreated() override;
    void OnDestroyed() override;
};
