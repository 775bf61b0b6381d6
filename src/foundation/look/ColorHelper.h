#pragma once
#include "engine/core/Color.h"
#include "engine/core/Routine.h"
#include "engine/data/EnumNames.h"

#include <functional>
#include <optional>
#include <vector>

enum class BlendStyle { Multiply, Screen, Overlay, Difference, Average, Negation };
ENUM_NAMES(BlendStyle, Multiply, Screen, Overlay, Difference, Average, Negation)

// Colours by chance, mixed, and faded over time.
namespace ColorHelper {

float RandomValue();  // 0 up to 1
float RandomRange(float min, float max);
engine::Color RandomColor(float saturation, float lightness);
engine::Color RandomBrightColor();
engine::Color RandomPastelColor();
engine::Color RandomDarkColor();

engine::Color Blend(const engine::Color& a, const engine::Color& b, BlendStyle style);
engine::Color Multiply(const engine::Color& a, const engine::Color& b);
engine::Color Screen(const engine::Color& a, const engine::Color& b);
engine::Color Overlay(const engine::Color& a, const engine::Color& b);
engine::Color Difference(const engine::Color& a, const engine::Color& b);
engine::Color Average(const engine::Color& a, const engine::Color& b);
engine::Color Negation(const engine::Color& a, const engine::Color& b);
engine::Color Mix(const engine::Color& a, const engine::Color& b);

using Colors = std::vector<engine::Color>;
engine::RoutineHandle LerpOverTime(std::function<void(const engine::Color&)> set, engine::Color from,
                                   engine::Color to, float time);
// For lists of one length. `target` has to live until the end.
std::optional<engine::RoutineHandle> LerpOverTime(Colors& target, Colors from, Colors to, float time);
void CancelLerpOverTime(engine::RoutineHandle& handle);

}  // namespace ColorHelper
