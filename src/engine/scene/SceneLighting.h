#pragma once
#include "engine/core/Component.h"
#include "engine/render/DrawList.h"

namespace engine {

// Gives the scene its sun, sky and fog while it is switched on. What holds now can be read and written
// anywhere as SceneLighting::Now().
class SceneLighting : public Component, public Atmosphere {
  public:
    static Atmosphere& Now();

    void OnEnabled() override;
    void OnDisabled() override;
    void OnFieldsWritten() override;
};

}  // namespace engine
