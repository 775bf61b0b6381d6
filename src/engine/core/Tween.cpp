#include "engine/core/Tween.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <vector>

namespace engine {
namespace {

struct Running {
    Ref<Object> Owner{};
    std::string Value{};
    float Seconds = 0;
    double Passed = 0;
    std::function<void(float)> Step{};  // with the eased part that has passed, 0 to 1
    TweenOptions Options{};
    uint64_t StartedIn = 0;
    bool Stopped = false;
};

std::vector<std::shared_ptr<Running>> all;

void Start(Object& owner, std::string value, float seconds, std::function<void(float)> step,
           TweenOptions options) {
    Tweens::Stop(owner, value);
    if (!owner.IsAlive()) return;
    all.push_back(std::make_shared<Running>(Running{Ref<Object>(owner), std::move(value), seconds, 0,
                                                    std::move(step), std::move(options), Clock::Frame()}));
}

}  // namespace

float Eased(Ease ease, float t) {
    const auto inOut = [t](float power) {
        return t < 0.5f ? std::pow(2 * t, power) / 2 : 1 - std::pow(2 - 2 * t, power) / 2;
    };
    switch (ease) {
        case Ease::Linear:
            return t;
        case Ease::QuadIn:
            return t * t;
        case Ease::QuadInOut:
            return inOut(2);
        case Ease::CubicIn:
            return t * t * t;
        case Ease::CubicOut:
            return 1 - std::pow(1 - t, 3.f);
        case Ease::CubicInOut:
            return inOut(3);
        case Ease::QuintInOut:
            return inOut(5);
        case Ease::ExpoInOut:
            if (t <= 0 || t >= 1) return t <= 0 ? 0.f : 1.f;
            return t < 0.5f ? std::exp2(20 * t - 10) / 2 : 1 - std::exp2(10 - 20 * t) / 2;
        case Ease::ElasticOut:
            if (t <= 0 || t >= 1) return t <= 0 ? 0.f : 1.f;
            return std::exp2(-10 * t) * std::sin((10 * t - 0.75f) * 2.0943951f) + 1;
    }
    return t;
}

namespace Tweens {

void Value(Object& owner, std::string value, float from, float to, float seconds,
           std::function<void(float)> step, TweenOptions options) {
    auto between = [from, to, step = std::move(step)](float t) {
        step(t == 1 ? to : from + (to - from) * t);
    };
    Start(owner, std::move(value), seconds, std::move(between), std::move(options));
}

void Move(Object& owner, glm::vec3 world, float seconds, TweenOptions options) {
    const glm::vec3 from = owner.Transform().Position();
    auto step = [&owner, from, world](float t) {
        owner.Transform().SetPosition(t == 1 ? world : from + (world - from) * t);
    };
    Start(owner, "position", seconds, step, std::move(options));
}

void MoveLocal(Object& owner, glm::vec3 local, float seconds, TweenOptions options) {
    const glm::vec3 from = owner.Transform().LocalPosition();
    auto step = [&owner, from, local](float t) {
        owner.Transform().SetLocalPosition(t == 1 ? local : from + (local - from) * t);
    };
    Start(owner, "position", seconds, step, std::move(options));
}

void LookAt(Object& owner, glm::vec3 point, float seconds, TweenOptions options) {
    const glm::quat from = owner.Transform().Rotation();
    owner.Transform().LookAt(point);
    const glm::quat to = owner.Transform().Rotation();
    owner.Transform().SetRotation(from);
    auto step = [&owner, from, to](float t) {
        owner.Transform().SetRotation(t == 1 ? to : glm::slerp(from, to, t));
    };
    Start(owner, "rotation", seconds, step, std::move(options));
}

bool IsRunning(const Object& owner, const std::string& value) {
    return std::any_of(all.begin(), all.end(),
                       [&](const auto& t) { return !t->Stopped && t->Owner == &owner && t->Value == value; });
}

void Stop(const Object& owner, const std::string& value) {
    for (const auto& tween : all)
        if (tween->Owner == &owner && tween->Value == value) tween->Stopped = true;
}

void Stop(const Object& owner) {
    for (const auto& tween : all)
        if (tween->Owner == &owner) tween->Stopped = true;
}

void Step() {
    const auto tweens = all;
    for (const auto& tween : tweens) {
        if (tween->Stopped || !tween->Owner || tween->StartedIn >= Clock::Frame()) continue;
        tween->Passed +=
            static_cast<double>(tween->Options.Unscaled ? Clock::UnscaledDelta() : Clock::Delta());
        const double part = tween->Seconds > 0 ? tween->Passed / static_cast<double>(tween->Seconds) : 1;
        const bool last = part >= 1;
        if (last) tween->Stopped = true;  // first, so that the end may start the same value again
        Guard("a tween",
              [&] { tween->Step(last ? 1.f : Eased(tween->Options.Curve, static_cast<float>(part))); });
        if (last && tween->Options.Done && tween->Owner) Guard("a tween's end", tween->Options.Done);
    }
    std::erase_if(all, [](const auto& tween) { return tween->Stopped || !tween->Owner; });
}

void Clear() { all.clear(); }

}  // namespace Tweens
}  // namespace engine
