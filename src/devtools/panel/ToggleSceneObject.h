#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"

#include <string>

// A button that hides an object of the scene and shows it again.
class ToggleSceneObject : public engine::Component {
  public:
    std::string GoName{};

    void Toggle();

  private:
    engine::Ref<engine::Object> _go{};  // kept, since a hidden object can't be found
};
