/*
 * Makes random colours, blends pairs of colours channel by channel, and runs fades as routines
 * over several frames. The random colours are put together as hue, saturation and lightness and
 * converted on return. Blend only chooses among the blend functions, most of which hand a formula
 * for one channel to Each. Both forms of LerpOverTime wrap their target in a function that takes
 * the progress from 0 to 1, and leave the timing to Fade.
 */
#include "foundation/look/ColorHelper.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/data/Random.h"
#include "foundation/look/ColorHSL.h"

#include <cmath>

using engine::Color;

namespace {

float ScreenOne(float x, float y) { return x + y - x * y; }

// Mixes red, green and blue by a function, and keeps the alpha of `a`.
Color Each(const Color& a, const Color& b, auto mix) {
    return {mix(a.R, b.R), mix(a.G, b.G), mix(a.B, b.B), a.A};
}

}  // namespace

// A float holds every whole number up to 2^24 exactly, so the largest draw is not rounded up to 1
// by the division.
float ColorHelper::RandomValue() { return static_cast<float>(engine::Random::Int(0, 1 << 24)) / (1 << 24); }
float ColorHelper::RandomRange(float min, float max) { return min + (max - min) * RandomValue(); }

Color ColorHelper::RandomColor(float saturation, float lightness) {
    return ColorHSL(RandomValue(), saturation, lightness, 1);
}
Color ColorHelper::RandomBrightColor() {
    // Drawn ahead of the call below, since C++ does not fix the order in which arguments are
    // evaluated. This way the hue comes first, then the saturation, then the lightness.
    const float hue = RandomValue(), saturation = RandomRange(0.6F, 1);
    return ColorHSL(hue, saturation, RandomRange(0.45F, 0.6F), 1);
}
Color ColorHelper::RandomPastelColor() {
    const float hue = RandomValue(), saturation = RandomRange(0.3F, 0.4F);
    return ColorHSL(hue, saturation, RandomRange(0.45F, 0.6F), 1);
}
Color ColorHelper::RandomDarkColor() { return RandomColor(0.8F, 0.1F); }

Color ColorHelper::Mix(const Color& a, const Color& b) { return engine::Lerp(a, b, 0.5F); }

Color ColorHelper::Multiply(const Color& a, const Color& b) { return a * b; }
Color ColorHelper::Screen(const Color& a, const Color& b) {
    // Each would keep the alpha of `a`; here the alphas are screened like the colours.
    return Each(a, b, ScreenOne).WithAlpha(ScreenOne(a.A, b.A));
}
Color ColorHelper::Overlay(const Color& a, const Color& b) {
    // The channel of `a` decides between darkening and lightening, so swapping the colours changes
    // the result. With y = 0.5, x = 0.25 gives 0.25 and x = 0.75 gives 0.875.
    return Each(a, b, [](float x, float y) { return x <= 0.5F ? 2 * x * y : ScreenOne(x, y); });
}
Color ColorHelper::Difference(const Color& a, const Color& b) {
    return Each(a, b, [](float x, float y) { return std::abs(x - y); });
}
Color ColorHelper::Average(const Color& a, const Color& b) {
    return Each(a, b, [](float x, float y) { return (x + y) / 2; });
}
Color ColorHelper::Negation(const Color& a, const Color& b) {
    // Equals the sum up to 1 and falls again beyond it: 0.3 and 0.4 give 0.7, while 0.8 and 0.6
    // give 0.6.
    return Each(a, b, [](float x, float y) { return 1 - std::abs(x + y - 1); });
}

Color ColorHelper::Blend(const Color& a, const Color& b, BlendStyle style) {
    switch (style) {
        case BlendStyle::Multiply:
            return Multiply(a, b);
        case BlendStyle::Screen:
            return Screen(a, b);
        case BlendStyle::Overlay:
            return Overlay(a, b);
        case BlendStyle::Difference:
            return Difference(a, b);
        case BlendStyle::Average:
            return Average(a, b);
        case BlendStyle::Negation:
            return Negation(a, b);
    }
    return Color::White();
}

namespace {

// `step` is taken by value because the routine goes on after its caller has returned, and a
// reference could dangle by then.
engine::Routine Fade(std::function<void(float)> step, float time) {
    float elapsed = 0;
    while (elapsed <= time) {
        elapsed += engine::Clock::Delta();
        // With a time of 1 and frames of 0.4 the steps are 0.4, 0.8 and 1. A time of 0 goes
        // straight to 1 and avoids the division.
        step(time > 0 ? std::min(elapsed / time, 1.0F) : 1);
        co_await engine::NextFrame();
    }
    // Sets the end value even if the loop never ran, as with a negative time.
    step(1);
}

}  // namespace

// `set` is moved into the routine and called until the fade ends, so whatever it refers to has to
// live that long.
engine::RoutineHandle ColorHelper::LerpOverTime(std::function<void(const Color&)> set, Color from, Color to,
                                                float time) {
    return engine::StartRoutine(
        Fade([set = std::move(set), from, to](float part) { set(engine::Lerp(from, to, part)); }, time));
}

std::optional<engine::RoutineHandle> ColorHelper::LerpOverTime(Colors& target, Colors from, Colors to,
                                                               float time) {
    // Lists of different lengths start no fade: the result is empty and `target` keeps its
    // colours.
    if (from.size() != to.size()) {
        engine::LogError("Lerp over time failed, the Lists are different sizes");
        return {};
    }
    return engine::StartRoutine(Fade(
        [&target, from = std::move(from), to = std::move(to)](float part) {
            // `target` is measured anew at each step, so it may be shorter than the lists or
            // change its length during the fade. Entries beyond the lists are left as they are.
            for (size_t i = 0; i < from.size() && i < target.size(); ++i)
                target[i] = engine::Lerp(from[i], to[i], part);
        },
        time));
}

void ColorHelper::CancelLerpOverTime(engine::RoutineHandle& handle) { handle.Stop(); }
