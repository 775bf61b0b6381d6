#pragma once
#include "engine/core/Object.h"

namespace engine {

// Removes an effect after its time, or once all its particles have died: gives it back to its pool, or
// destroys it. Switching this component off removes the effect at once.
class SelfRemoval : public Component {
  public:
    Ref<Object> Root{};  // the object to remove; none: the component's own
    float Timer = 0;     // seconds of game time; 0: as long as its particles live

    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;

  private:
    bool HasParticles() const;
    void Remove();

    float _left = 0;
    bool _removing = false;
};

}  // namespace engine
