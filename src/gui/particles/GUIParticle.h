#pragma once
#include "engine/core/Component.h"
#include "engine/core/Curve.h"
#include "engine/core/Gradient.h"

#include <glm/vec2.hpp>

class GUIParticleEmmitter;
namespace engine {
class Image;
class RectTransform;
}  // namespace engine

// A picture that drifts, turns and fades on a screen, also while the game stands still. A particle that was
// placed by hand starts again each time it ends.
class GUIParticle : public engine::Component {
  public:
    // ---- set in the template; each particle gets a random value between Min and Max ----
    float LifetimeMin = 1, LifetimeMax = 1;            // seconds
    float SpeedMin = 0, SpeedMax = 0;                  // canvas units a second
    float SizeMin = 1, SizeMax = 1;                    // times the authored size
    float RotationSpeedMin = 0, RotationSpeedMax = 0;  // degrees a second
    engine::Gradient ColorOverLifetime{};
    engine::Curve SpeedOverLifetime{}, SizeOverLifetime{};  // factors of speed and size; an empty curve: 1

    void Init(GUIParticleEmmitter* emitter, glm::vec2 position, glm::vec2 direction);
    void UpdateForTime(float deltaTime);
    void Die();

    void OnStarted() override;
    void OnFrame() override;

  private:
    engine::Ref<GUIParticleEmmitter> _emitter{};
    engine::Ref<engine::Image> _image{};
    glm::vec2 _startPos{0, 0}, _direction{0, 1};
    float _time = 0, _lifetime = 0, _speed = 0, _size = 1, _rotationSpeed = 0;
};
