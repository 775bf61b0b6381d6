#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/core/Pool.h"
#include "engine/ui/Graphic.h"

// Scales its object with the width of another one that is stretched. The object is hidden until the first
// width is known.
class StretchScaler : public engine::Component, public engine::HearsPool {
  public:
    float BaseWidth = 100;  // the width that gives scale 1
    engine::Ref<engine::Object> StretchObject{};
    engine::Ref<engine::CanvasGroup> CanvasGroup{};

    void Refresh();

    void OnCreated() override { Forget(); }
    void OnLateFrame() override;
    void OnTakenBack() override { Forget(); }

  private:
    void Forget();

    float _width = -1;
    bool _firstFrame = true;
};
