#pragma once
#include "engine/core/Component.h"
#include "engine/render/DrawList.h"

namespace engine {

// Gives the scene its sun, sky and fog while it is switched on. The values in use can be read and
// changed anywhere as SceneLighting::Now().
class SceneLighting : public Component, public Atmosphere {
  public:
    static Atmosphere& Now();

    void OnEnabled() override;
    void OnDisabled() override;
    void OnFieldsWritten() override;
};

}  // namespace engine
