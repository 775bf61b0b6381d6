#pragma once
#include "engine/core/Color.h"
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Object.h"

namespace Vane {

// A part of the 3D scene with a camera and an ambient light of its own, shown behind the screens that name
// it.
class SceneManager : public engine::Component {
  public:
    engine::Event<> ShowHandler{};
    engine::Ref<engine::Object> Camera{};
    bool SetLights = true;
    engine::Color LightColor{};
    float LightIntensity = 1;

    void Show() { Show(true); }
    void Hide() { Show(false); }
    virtual void Show(bool show);
    virtual void OnShow() {}  // called when the section is shown, and also when it is hidden
};

}  // namespace Vane
