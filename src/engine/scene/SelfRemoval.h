#pragma once
#include "engine/core/Object.h"

namespace engine {

// Ends an effect that nobody else ends: after its time, or once all its particles have died. What is from a
// pool goes back to it. Switched off, it ends at once.
class SelfRemoval : public Component {
  public:
    Ref<Object> Root{};  // what goes; none: its own object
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
