#pragma once
#include <functional>
#include <glm/vec3.hpp>
#include <string>

namespace engine {

class Object;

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

// Values that move over time. They go on while their object is switched off and end when it is destroyed. The
// last step lies exactly on the target. A second tween of the same value of an object replaces the first.
namespace Tweens {

void Value(Object& owner, std::string value, float from, float to, float seconds,
           std::function<void(float)> step, TweenOptions options = {});
void Move(Object& owner, glm::vec3 world, float seconds, TweenOptions options = {});
void MoveLocal(Object& owner, glm::vec3 local, float seconds, TweenOptions options = {});
void LookAt(Object& owner, glm::vec3 point, float seconds, TweenOptions options = {});

bool IsRunning(const Object& owner, const std::string& value);
void Stop(const Object& owner, const std::string& value);
void Stop(const Object& owner);

void Step();  // the frame loop's
void Clear();

}  // namespace Tweens
}  // namespace engine
