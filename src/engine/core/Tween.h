#pragma once
#include "engine/core/Owner.h"

#include <functional>
#include <glm/vec3.hpp>
#include <string>

namespace engine {

enum class Ease {
    Linear,
    QuadIn,
    QuadInOut,
    CubicIn,
    CubicOut,
    CubicInOut,
    QuintInOut,
    ExpoInOut,
    ElasticOut
};
float Eased(Ease ease, float t);

struct TweenOptions {
    Ease Curve = Ease::Linear;
    bool Unscaled = false;  // real time instead of game time
    std::function<void()> Done{};
};

// Values that move over time. They go on while their object is switched off and end with their owner, an
// object or a component. The last step lies exactly on the target. A second tween of the same value of an
// object replaces the first, whichever of its components owns it; a tween that is replaced or stopped does
// not call Done.
namespace Tweens {

void Value(const Owner& owner, std::string value, float from, float to, float seconds,
           std::function<void(float)> step, TweenOptions options = {});
void Move(const Owner& owner, glm::vec3 world, float seconds, TweenOptions options = {});
void MoveLocal(const Owner& owner, glm::vec3 local, float seconds, TweenOptions options = {});
void LookAt(const Owner& owner, glm::vec3 point, float seconds, TweenOptions options = {});

bool IsRunning(const Object& object, const std::string& value);
bool IsRunning(const Object& object);  // whether a tween of any value runs
void Stop(const Object& object, const std::string& value);
void Stop(const Object& object);
void StopBelow(const Object& top);
size_t Count();

void Step();  // for the frame loop
void Clear();

}  // namespace Tweens
}  // namespace engine
