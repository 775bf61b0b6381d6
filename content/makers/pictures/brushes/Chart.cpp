/*
 * Paints a map that fills the whole canvas and replaces what was there. Noise raised around a
 * middle point gives a height for each pixel, and the coast runs where that height is 0.5. A first
 * pass stores the heights and a mask of the land. From these come the slopes and the distance to
 * the coast, which the second pass needs to colour land, waves and the inked shore.
 */
#include "common/Noise.h"
#include "common/Plane.h"
#include "pictures/Brushes.h"
#include "pictures/Stage.h"
#include "pictures/Words.h"

#include <algorithm>
#include <cmath>

using art::Light;
using art::Mix;
using art::Rough;

// Land and sea from above, in the style of a painted map.
void PaintChart(Stage& stage, const Words& words) {
    const Light land = words.Colour("land", stage.Haze), high = words.Colour("high", stage.LightColour);
    const Light sea = words.Colour("sea", stage.Shade),
                shallow = words.Colour("shallow", Mix(sea, high, 0.4f));
    const Light ink = words.Colour("ink", Light(0.02f));
    const glm::vec2 middle = words.Pair("at", {256, 256}), reach = words.Pair("reach", {250, 160});
    const float size = words.Number("size", 120);
    // The noise is raised by 0.42 in the middle, by nothing at the reach and is lowered ever
    // faster beyond it, so land gathers in the middle.
    const auto height = [&](glm::vec2 at) {
        const glm::vec2 off = (at - middle) / reach;
        return Rough(at / size, stage.Seed + 161, 6) + 0.42f - 0.42f * std::pow(glm::dot(off, off), 1.5f);
    };
    art::Plane rise(stage.Paint.Width, stage.Paint.Height), mask = rise;
    for (int y = 0; y < rise.Height; ++y)
        for (int x = 0; x < rise.Width; ++x) {
            rise.At(x, y) = height(stage.Place(x, y));
            // The steep factor makes an almost hard edge, but leaves a narrow ramp around 0.5.
            mask.At(x, y) = glm::clamp((rise.At(x, y) - 0.5f) * 900 + 0.5f, 0.0f, 1.0f);
        }
    // Only the shading uses the blurred heights, which keeps fine noise from making the land look
    // rough. The coast keeps its detail.
    const art::Plane soft = art::Blurred(rise, 1.6f * stage.Scale());
    const art::Plane shore = art::Distance(mask);
    for (int y = 0; y < rise.Height; ++y)
        for (int x = 0; x < rise.Width; ++x) {
            const glm::vec2 at = stage.Place(x, y), slope = soft.Slope(x, y) * stage.Scale() * 34.0f;
            // Negative at sea and positive on land, in units of the stage, so waves and ink keep
            // their width at any number of pixels.
            const float away = shore.At(x, y) / stage.Scale();
            const float paper = Rough(at * 0.09f, stage.Seed + 162, 5) - 0.5f;
            Light light = Mix(land, high, (rise.At(x, y) - 0.52f) * 2.4f + paper * 0.35f);
            light *= glm::clamp(1 - slope.x - 1.4f * slope.y, 0.55f, 1.45f);
            if (away < 0) {
                // Waves run along the coast and die out.
                const float wave = std::pow(std::max(0.0f, std::sin(-away * 1.15f + paper * 3)), 6.0f);
                const float near = std::exp(away / 15);
                light = Mix(sea, shallow, near * 0.8f) * (1 + paper * 0.25f) + shallow * wave * near * 0.6f;
            }
            const float line = std::exp(-std::pow(away / 0.75f, 2.0f));
            stage.Paint.At(x, y) = glm::vec4(Mix(light, ink, line * 0.85f), 1);
        }
}
