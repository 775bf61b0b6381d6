/*
 * Paints bolts, flames and swirls of light onto the picture as it stands. Bolts and flames first
 * fill a mask with one value per pixel, then blur it for the glow, and only then put colour on
 * stage.Paint; the swirl is worked out directly for each pixel. Places and sizes are read in
 * picture units and turned into pixels with the stage's scale. Noise and dice start from the
 * stage's seed, and for bolts and flames a "seed" word shifts it, so that two of them in one
 * picture can differ.
 */
#include "common/Noise.h"
#include "common/Plane.h"
#include "pictures/Brushes.h"
#include "pictures/Stage.h"
#include "pictures/Words.h"

#include <algorithm>
#include <cmath>
#include <vector>

using art::Dice;
using art::Light;
using art::Mix;
using art::Rough;

namespace {

// Works in mask pixels: for those in a box around the line, it measures the distance to the
// nearest point of the line and turns it into cover.
void DrawLine(art::Plane& mask, glm::vec2 from, glm::vec2 to, float width) {
    const glm::vec2 low = glm::min(from, to) - width - 1.0f, high = glm::max(from, to) + width + 1.0f;
    const glm::vec2 way = to - from;
    // The minimum keeps the division below valid when both ends coincide; the line is then a dot.
    const float length2 = std::max(glm::dot(way, way), 0.001f);
    for (int y = std::max(0, int(low.y)); y < std::min(mask.Height, int(high.y) + 1); ++y)
        for (int x = std::max(0, int(low.x)); x < std::min(mask.Width, int(high.x) + 1); ++x) {
            const glm::vec2 off = glm::vec2(x, y) + 0.5f - from;
            // Clamping keeps the nearest point between the two ends, which makes the ends round.
            const float along = glm::clamp(glm::dot(off, way) / length2, 0.0f, 1.0f);
            const float away = glm::length(off - way * along);
            float& value = mask.At(x, y);
            // The edge is one pixel soft: at width 4, cover is 1 up to a distance of 1.5, 0.5 at 2
            // and 0 from 2.5. Taking the maximum keeps the joints between pieces from adding up.
            value = std::max(value, glm::clamp(width / 2 - away + 0.5f, 0.0f, 1.0f));
        }
}

// Draws a bolt: halves its way and moves the middle aside until the pieces are short. Some pieces branch.
void Strike(art::Plane& mask, Dice& dice, glm::vec2 from, glm::vec2 to, float width, float wild, int depth) {
    const glm::vec2 way = to - from;
    // Lengths are in pixels here. From depth 6, the main path ends in at most 64 pieces.
    if (depth == 0 || glm::length(way) < 5) return DrawLine(mask, from, to, width);
    // As long as the way itself, so the shift is a share of the length: with wild at 0.2, a piece
    // of 100 pixels moves by up to 20, and shorter pieces move less.
    const glm::vec2 aside(-way.y, way.x);
    const glm::vec2 middle = from + way * dice.Roll(0.4f, 0.6f) + aside * dice.Roll(-wild, wild);
    Strike(mask, dice, from, middle, width, wild, depth - 1);
    Strike(mask, dice, middle, to, width * 0.92f, wild, depth - 1);
    // A branch uses up two levels. From depth 6, a first branch starts with 4 and may branch again
    // with 2, where it ends. The halves and branches share one run of dice, so an added roll
    // changes the rest of the bolt.
    if (depth > 2 && dice.Roll() < 0.42f) {
        const glm::vec2 end = middle + way * dice.Roll(0.35f, 0.75f) + aside * dice.Roll(-0.6f, 0.6f);
        Strike(mask, dice, middle, end, width * 0.45f, wild, depth - 2);
    }
}

}  // namespace

void PaintBolt(Stage& stage, const Words& words) {
    const glm::vec2 from = words.Pair("from", {256, -10}), to = words.Pair("to", {256, 300});
    const float width = words.Number("width", 5), strength = words.Number("strength", 1);
    const Light colour = words.Colour("colour", stage.LightColour);
    Dice dice(stage.Seed + 91 + uint32_t(words.Number("seed", 0)));
    art::Plane mask(stage.Paint.Width, stage.Paint.Height);
    // Ends and width are scaled to pixels; "wild" is a ratio and must not be.
    Strike(mask, dice, from * stage.Scale(), to * stage.Scale(), width * stage.Scale(),
           words.Number("wild", 0.2f), 6);
    const art::Plane near = art::Blurred(mask, 5 * stage.Scale()),
                     far = art::Blurred(mask, 26 * stage.Scale());
    for (size_t i = 0; i < mask.Values.size(); ++i) {
        const Light glow = colour * (near.Values[i] * 1.8f + far.Values[i] * 2.6f);
        // The core is mostly white whatever the colour, and the blurred mask carries the colour
        // around it. The fourth value added is 0, so the pixel's cover stays as it was.
        stage.Paint.Pixels[i] +=
            glm::vec4((glow + Mix(colour, Light(1.6f), 0.85f) * mask.Values[i]) * strength, 0);
    }
}

void PaintFlames(Stage& stage, const Words& words) {
    const glm::vec2 foot = words.Pair("at", {256, 420}), size = words.Pair("size", {160, 260});
    const Light core = words.Colour("core", Light(1.5f, 1.15f, 0.55f)),
                edge = words.Colour("edge", stage.LightColour);
    const float strength = words.Number("strength", 1), lean = words.Number("lean", 0);
    const uint32_t seed = stage.Seed + 101 + uint32_t(words.Number("seed", 0));
    art::Plane heat(stage.Paint.Width, stage.Paint.Height);
    for (int y = 0; y < stage.Paint.Height; ++y)
        for (int x = 0; x < stage.Paint.Width; ++x) {
            const glm::vec2 at = stage.Place(x, y);
            // 0 at the foot and 1 at full height; y grows downwards. With the defaults, y = 290
            // gives (420 - 290) / 260 = 0.5.
            const float up = (foot.y - at.y) / size.y;
            if (up < -0.15f || up > 1.15f) continue;
            // The higher, the more ragged the flame is.
            const float tear = 0.15f + std::max(0.0f, up) * 0.75f;
            const glm::vec2 flow(at.x / size.x * 2.3f, at.y / size.y * 1.9f);
            const float sway = (Rough(flow * glm::vec2(0.9f, 1.5f), seed, 4) - 0.5f) * tear * 1.5f;
            // 0 on the middle line and 1 at half the width. Lean and sway move that line further
            // the higher the point is.
            const float side = std::abs((at.x - foot.x) / size.x * 2 - lean * up + sway);
            const float tongues =
                Rough(glm::vec2(at.x / size.x * 5 + sway * 2, at.y / size.y * 1.7f), seed + 7, 5);
            // Falls from 1 in the middle to 0 at the edge, which moves inwards with height: at
            // half height it lies near side 0.5. The minimum keeps the divisor positive above the
            // tip.
            const float body = 1 - side / (std::max(0.02f, 1 - up * 0.95f) * 0.95f);
            // The noise weighs more with height, so the foot stays solid while the top breaks into
            // tongues. The last term eats away the top quarter.
            const float hot =
                body * 1.1f + (tongues - 0.5f) * 2.2f * (0.3f + up) - std::max(0.0f, up - 0.75f) * 2;
            heat.At(x, y) = glm::clamp(hot, 0.0f, 1.0f) * glm::smoothstep(-0.15f, 0.08f, up);
        }
    // The glow reads neighbouring pixels, so the heat has to be complete for the whole picture
    // first.
    const art::Plane glow = art::Blurred(heat, 22 * stage.Scale());
    for (int y = 0; y < stage.Paint.Height; ++y)
        for (int x = 0; x < stage.Paint.Width; ++x) {
            const float hot = heat.At(x, y);
            glm::vec4& pixel = stage.Paint.At(x, y);
            pixel += glm::vec4(edge * glow.At(x, y) * 0.5f * strength, 0);
            const Light flame = Mix(edge * 0.7f, edge * 1.25f, core, glm::smoothstep(0.05f, 0.85f, hot));
            // Heat up to 0.06 leaves the background alone; the hottest parts still let 6 percent
            // of it through.
            stage.Paint.Over(x, y, flame * strength, glm::smoothstep(0.06f, 0.3f, hot) * 0.94f);
        }
}

void PaintSwirl(Stage& stage, const Words& words) {
    const glm::vec2 centre = words.Pair("at", {256, 256});
    const float radius = words.Number("radius", 150), thick = words.Number("thick", 60);
    const float twist = words.Number("twist", 1.6f), flat = words.Number("flat", 1);
    const float strength = words.Number("strength", 1), arms = words.Number("arms", 2.5f);
    const Light colour = words.Colour("colour", stage.LightColour);
    for (int y = 0; y < stage.Paint.Height; ++y)
        for (int x = 0; x < stage.Paint.Width; ++x) {
            // A flat of 0.5 doubles vertical distances, which makes the ring half as high as it is
            // wide.
            const glm::vec2 way = (stage.Place(x, y) - centre) / glm::vec2(1, flat);
            const float away = glm::length(way) + 0.01f;
            // The logarithm turns the arms by the same angle each time the distance doubles, about
            // 1.1 radians at twist 1.6. The 0.05 keeps that turn finite in the centre.
            const float turn = std::atan2(way.y, way.x) + twist * std::log(away / radius + 0.05f);
            // The noise is read along a circle, so that it has no seam.
            const glm::vec2 round(std::cos(turn) * arms, std::sin(turn) * arms);
            const float streak = Rough(round + glm::vec2(away / radius * 0.8f, 0), stage.Seed + 111, 6);
            // A soft ring: full at the radius, about 0.37 of that one "thick" further in or out.
            const float band = std::exp(-std::pow((away - radius) / thick, 2.0f));
            const float light = glm::smoothstep(0.42f, 0.78f, streak) * band;
            stage.Paint.At(x, y) += glm::vec4(colour * light * strength * 1.8f, 0);
        }
}
