/*
 * Drives values over time from one shared list. The public functions pack a change into a function
 * of the progress, and Start adds it under a name after stopping the object's earlier tween of
 * that name. Step then advances the entries once per frame, calls their functions and removes what
 * is over. Stopping only sets a flag, so callbacks may start and stop tweens while Step runs.
 */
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
    Owner Life{};
    // The name under which a later tween on the same object replaces this one.
    std::string Value{};
    float Seconds = 0;
    double Passed = 0;
    std::function<void(float)> Step{};  // called with the eased progress: 0 to 1, or beyond with ElasticOut
    TweenOptions Options{};
    // Step leaves the tween alone until a later frame, so the delta of the frame it was started in
    // does not count.
    uint64_t StartedIn = 0;
    bool Stopped = false;
};

// Shared pointers, so that the copy Step works on keeps an entry alive even if a callback calls
// Clear.
std::vector<std::shared_ptr<Running>> all;

void Start(const Owner& owner, std::string value, float seconds, std::function<void(float)> step,
           TweenOptions options) {
    if (!owner.Host()) return;
    // Must come before the push, or the new tween would stop itself.
    Tweens::Stop(*owner.Host(), value);
    all.push_back(std::make_shared<Running>(
        Running{owner, std::move(value), seconds, 0, std::move(step), std::move(options), Clock::Frame()}));
}

template <class Condition>
void StopIf(const Condition& condition) {
    for (const auto& tween : all)
        if (const Object* object = tween->Life.Host(); object && condition(*tween, *object))
            tween->Stopped = true;
}

}  // namespace

size_t Tweens::Count() { return all.size(); }

float Eased(Ease ease, float t) {
    // The first half follows the power and the second mirrors it: with power 2, t = 0.25 gives
    // 0.125 and t = 0.75 gives 0.875.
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
            // The formula misses the ends slightly, giving about 0.0005 at t = 0, so they are set
            // outright.
            if (t <= 0 || t >= 1) return t <= 0 ? 0.f : 1.f;
            return t < 0.5f ? std::exp2(20 * t - 10) / 2 : 1 - std::exp2(10 - 20 * t) / 2;
        case Ease::ElasticOut:
            if (t <= 0 || t >= 1) return t <= 0 ? 0.f : 1.f;
            // A sine that dies away around 1, so it overshoots: t = 0.1 gives 0.5 * 0.5 + 1 =
            // 1.25.
            return std::exp2(-10 * t) * std::sin((10 * t - 0.75f) * 2.0943951f) + 1;
    }
    return t;
}

namespace Tweens {

void Value(const Owner& owner, std::string value, float from, float to, float seconds,
           std::function<void(float)> step, TweenOptions options) {
    auto between = [from, to, step = std::move(step)](float t) {
        // Takes `to` itself at the end, since from + (to - from) may be off by rounding.
        step(t == 1 ? to : from + (to - from) * t);
    };
    Start(owner, std::move(value), seconds, std::move(between), std::move(options));
}

void Move(const Owner& owner, glm::vec3 world, float seconds, TweenOptions options) {
    if (!owner.Host()) return;
    Transform& place = owner.Host()->Transform();
    auto step = [&place, from = place.Position(), world](float t) {
        place.SetPosition(t == 1 ? world : from + (world - from) * t);
    };
    // MoveLocal uses the same name, so either kind of move replaces the other.
    Start(owner, "position", seconds, step, std::move(options));
}

void MoveLocal(const Owner& owner, glm::vec3 local, float seconds, TweenOptions options) {
    if (!owner.Host()) return;
    Transform& place = owner.Host()->Transform();
    auto step = [&place, from = place.LocalPosition(), local](float t) {
        place.SetLocalPosition(t == 1 ? local : from + (local - from) * t);
    };
    Start(owner, "position", seconds, step, std::move(options));
}

void LookAt(const Owner& owner, glm::vec3 point, float seconds, TweenOptions options) {
    if (!owner.Host()) return;
    Transform& place = owner.Host()->Transform();
    // Turns the object to the point just to learn the target rotation, then turns it back. If the
    // point is the object's own position, both rotations are equal and nothing turns.
    const glm::quat from = place.Rotation();
    place.LookAt(point);
    const glm::quat to = place.Rotation();
    place.SetRotation(from);
    auto step = [&place, from, to](float t) { place.SetRotation(t == 1 ? to : glm::slerp(from, to, t)); };
    Start(owner, "rotation", seconds, step, std::move(options));
}

bool IsRunning(const Object& object, const std::string& value) {
    // Stopped tweens stay in the list until the end of Step, so they have to be left out here.
    return std::any_of(all.begin(), all.end(), [&](const auto& tween) {
        return !tween->Stopped && tween->Life.Host() == &object && tween->Value == value;
    });
}

bool IsRunning(const Object& object) {
    return std::any_of(all.begin(), all.end(),
                       [&](const auto& tween) { return !tween->Stopped && tween->Life.Host() == &object; });
}

void Stop(const Object& object, const std::string& value) {
    StopIf([&](const Running& tween, const Object& of) { return &of == &object && tween.Value == value; });
}

void Stop(const Object& object) {
    StopIf([&](const Running&, const Object& of) { return &of == &object; });
}

void StopBelow(const Object& top) {
    StopIf([&](const Running&, const Object& of) { return of.IsBelow(top); });
}

void Step() {
    // Works on a copy, because a callback that starts a tween adds to `all` and would break the
    // loop.
    const auto tweens = all;
    for (const auto& tween : tweens) {
        // Asked again after the step, which may itself stop the tween or end its owner; Done is
        // not called then.
        const auto isOver = [&] { return tween->Stopped || tween->Life.HasEnded(); };
        if (isOver() || tween->StartedIn >= Clock::Frame()) continue;
        tween->Passed +=
            static_cast<double>(tween->Options.Unscaled ? Clock::UnscaledDelta() : Clock::Delta());
        // With a duration of 0 or less, the first step is also the last. Otherwise 0.25 of 0.5
        // seconds is part 0.5, which QuadIn turns into 0.25.
        const double part = tween->Seconds > 0 ? tween->Passed / static_cast<double>(tween->Seconds) : 1;
        const bool last = part >= 1;
        // The last step passes exactly 1 instead of the curve's value, which the functions above
        // compare with.
        Guard("a tween",
              [&] { tween->Step(last ? 1.f : Eased(tween->Options.Curve, static_cast<float>(part))); });
        if (!last || isOver()) continue;
        tween->Stopped = true;  // set first: in Done, IsRunning() is false already
        if (tween->Options.Done) Guard("a tween's end", tween->Options.Done);
    }
    std::erase_if(all, [](const auto& tween) { return tween->Stopped || tween->Life.HasEnded(); });
}

void Clear() { all.clear(); }

}  // namespace Tweens
}  // namespace engine
