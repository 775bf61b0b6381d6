#pragma once
#include "engine/core/Color.h"
#include "engine/core/Routine.h"
#include "engine/data/EnumNames.h"

#include <functional>
#include <optional>
#include <vector>

enum class BlendStyle { Multiply, Screen, Overlay, Difference, Average, Negation };
ENUM_NAMES(BlendStyle, Multiply, Screen, Overlay, Difference, Average, Negation)

// Makes random colours, mixes colours, and fades them over time.
namespace ColorHelper {

float RandomValue();  // from 0 to just below 1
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
// Fades a list of colours into another of the same length. `target` has to exist until the fade ends.
std::optional<engine::RoutineHandle> LerpOverTime(Colors& target, Colors from, Colors to, float time);
void CancelLerpOverTime(engine::RoutineHandle& handle);

}  // namespace ColorHelper
