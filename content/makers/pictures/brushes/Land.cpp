/*
 * Paints scenery: ridges, woods, ground, water and walls. The functions take pixels to picture
 * units with stage.Place, work out shape and light there, and lay colour over what stage.Paint
 * already holds, with edges about a pixel soft. The order of calls therefore sets what is in
 * front: later scenery hides earlier, and water mirrors only what was painted before it. The wall
 * is the exception, since it replaces the whole picture and so belongs behind the rest.
 */
#include "common/Noise.h"
#include "common/Plane.h"
#include "pictures/Brushes.h"
#include "pictures/Stage.h"
#include "pictures/Words.h"

#include <algorithm>
#include <cmath>

using art::Dice;
using art::Light;
using art::Mix;
using art::Rough;

void PaintRidge(Stage& stage, const Words& words) {
    const float base = words.Number("y", 380), tall = words.Number("tall", 130);
    const float wide = words.Number("wide", 190), peaked = words.Number("peaked", 1);
    const Light colour = words.Colour("colour", stage.Shade), foot = words.Colour("foot", stage.Haze);
    const Light lit = words.Colour("lit", stage.LightColour);
    const float shine = words.Number("shine", 0.35f);
    // The factor keeps ridges with neighbouring seeds apart: the noise also uses seed + 3 and seed
    // + 9, which would otherwise soon meet those of another ridge.
    const uint32_t seed = stage.Seed + uint32_t(words.Number("seed", 1)) * 131;
    // Gives the y of the outline at x. The sharp noise is folded at its middle: 0.5 becomes a
    // crest of 1, while 0.25 and 0.75 both fall to 0.2. Even at peaked 1, a quarter of the soft
    // outline remains.
    const auto top = [&](float x) {
        const float soft = Rough({x / wide, 0.5f}, seed, 6);
        const float sharp = 1 - std::abs(2 * Rough({x / wide * 0.9f, 4.5f}, seed + 3, 6) - 1) * 1.6f;
        return base - tall * glm::mix(soft, sharp, peaked * 0.75f);
    };
    for (int x = 0; x < stage.Paint.Width; ++x) {
        const float here = top(stage.Place(x, 0).x);
        // Starts a pixel above the outline, because the soft edge reaches half a pixel beyond it.
        for (int y = std::max(0, int(here * stage.Scale()) - 1); y < stage.Paint.Height; ++y) {
            const glm::vec2 at = stage.Place(x, y);
            const float cover = glm::clamp((at.y - here) * stage.Scale() + 0.5f, 0.0f, 1.0f);
            // Near its top, the ridge is brighter on slopes that face the light.
            const float skew = (at.y - here) * 0.6f;
            // The skew slants the noise so that its streaks run down towards the side the light is
            // on.
            const float face = Rough(
                glm::vec2(at.x + (stage.Light.x < at.x ? skew : -skew), at.y * 0.35f) * 0.03f, seed + 9);
            const float near = std::exp(-glm::length(at - stage.Light) / 330);
            const float light =
                glm::smoothstep(0.47f, 0.62f, face) * std::exp(-(at.y - here) / (tall * 0.5f)) * near;
            // Fades to the foot colour with depth. For a crest 100 above the base and tall 130,
            // the share is 100 / 158.5 = 0.63 at the base and 1 some 58 units below it.
            const Light rock = Mix(colour, foot, (at.y - here) / (base - here + tall * 0.45f));
            stage.Paint.Over(x, y, rock + lit * light * shine, cover);
        }
    }
}

// Draws the trees into one shared mask first, then lights and colours that mask as a single
// silhouette.
void PaintWood(Stage& stage, const Words& words) {
    const float base = words.Number("y", 420), tall = words.Number("tall", 120),
                gap = words.Number("gap", 22);
    const bool trunks = words.Text("kind") == "trunks";
    const Light colour = words.Colour("colour", stage.Shade), foot = words.Colour("foot", stage.Haze);
    // The default is an empty range: no tree can be both right of -99 and left of it.
    const glm::vec2 clearing = words.Pair("clearing", {-99, -99});
    const float shine = words.Number("shine", 0.3f);
    Dice dice(stage.Seed + 61 + uint32_t(words.Number("seed", 0)) * 17);
    art::Plane mask(stage.Paint.Width, stage.Paint.Height);
    // Runs past both sides, so that trees cut by the border appear too. Only this step moves the
    // loop on, so the gap has to be positive.
    for (float middle = -20; middle < 540; middle += gap * dice.Roll(0.5f, 1.5f)) {
        const float height = tall * (trunks ? 1 : dice.Roll(0.55f, 1.1f)), lean = dice.Roll(-0.05f, 0.05f);
        const float width = trunks ? gap * dice.Roll(0.12f, 0.34f) : height * dice.Roll(0.16f, 0.24f);
        const uint32_t seed = uint32_t(dice.Roll() * 100000);
        // Skips only after the dice are rolled, so that the other trees keep their place and shape
        // when the clearing changes.
        if (middle > clearing.x && middle < clearing.y) continue;
        // Leaves room for the lean, the ragged outline and the soft edge; a smaller reach would
        // cut trees off in straight lines.
        const float reach = width * 1.5f + std::abs(lean) * height + 8;
        for (int x = std::max(0, int((middle - reach) * stage.Scale()));
             x < std::min(stage.Paint.Width, int((middle + reach) * stage.Scale())); ++x)
            for (int y = std::max(0, int((base - height) * stage.Scale())); y < stage.Paint.Height; ++y) {
                const glm::vec2 at = stage.Place(x, y);
                // 1 at the top, 0 at the base and negative below it, where the tree goes on to the
                // bottom of the picture.
                const float up = (base - at.y) / height;
                const float side = std::abs(at.x - middle - lean * (base - at.y));
                float half = width * (0.75f + 0.25f * (1 - up)) + 3 * (Rough(at * 0.05f, seed, 3) - 0.5f);
                if (!trunks) {
                    // Branches in tiers, ragged at their ends.
                    const float tier = up * 7 - std::floor(up * 7);
                    // Seven tiers: within one, the width factor shrinks from 1.17 at its lower end
                    // to 0.62 at its upper end, then jumps out again for the next. The factor
                    // before it narrows the whole tree to its tip.
                    half = width * (1.02f - up) * (0.62f + 0.55f * (1 - tier)) +
                           4 * (Rough(at * 0.18f, seed, 3) - 0.5f);
                    // From just above the base downwards, only a thin stem is left.
                    if (up < 0.02f) half = 0.06f * width + 2;
                }
                float& value = mask.At(x, y);
                // The maximum merges overlapping trees without a visible seam.
                value = std::max(value, glm::clamp((half - side) * stage.Scale() + 0.5f, 0.0f, 1.0f));
            }
    }
    // The blurred mask serves as a rounded relief, whose slope tells which way an edge faces.
    const art::Plane round = art::Blurred(mask, 4 * stage.Scale());
    for (int y = 0; y < stage.Paint.Height; ++y)
        for (int x = 0; x < stage.Paint.Width; ++x) {
            if (mask.At(x, y) <= 0) continue;
            const glm::vec2 at = stage.Place(x, y), toLight = stage.Light - at;
            const float away = glm::length(toLight) + 1;
            // Positive where the relief falls towards the light. A slope per pixel gets flatter as
            // the picture gets larger, and the scale makes up for that.
            const float facing =
                std::max(0.0f, -glm::dot(round.Slope(x, y), toLight / away)) * 14 * stage.Scale();
            const Light bark = Mix(colour, foot, 1 - (base - at.y) / tall);
            const Light light = stage.LightColour * (std::min(facing, 1.5f) * shine * std::exp(-away / 300));
            stage.Paint.Over(x, y, bark + light, mask.At(x, y));
        }
}

void PaintGround(Stage& stage, const Words& words) {
    const float horizon = words.Number("y", 400), uneven = words.Number("uneven", 14);
    const Light colour = words.Colour("colour", stage.Shade), lit = words.Colour("lit", stage.LightColour);
    // By default the lit pool lies straight below the light, 30 units under the horizon.
    const glm::vec2 pool = words.Pair("pool", {stage.Light.x, horizon + 30});
    const float shine = words.Number("shine", 0.35f), reach = words.Number("reach", 230);
    const uint32_t seed = stage.Seed + 71 + uint32_t(words.Number("seed", 0));
    for (int x = 0; x < stage.Paint.Width; ++x) {
        const float edge = horizon + uneven * 2 * (Rough({stage.Place(x, 0).x / 70, 2.5f}, seed, 6) - 0.5f);
        for (int y = std::max(0, int(edge * stage.Scale()) - 1); y < stage.Paint.Height; ++y) {
            const glm::vec2 at = stage.Place(x, y);
            const float cover = glm::clamp((at.y - edge) * stage.Scale() + 0.5f, 0.0f, 1.0f);
            // The ground is seen at a slant: towards the horizon, its bumps are smaller and closer together.
            const float depth = 60 / (at.y - horizon + uneven + 26);
            // With the defaults, depth is 60 / 40 = 1.5 at the horizon and 0.43 a hundred units
            // below it. Columns spread from x = 256, so the pattern seems to run to a point there.
            const glm::vec2 soil((at.x - 256) * depth * 0.06f, depth * 9);
            const float bump = Rough(soil, seed, 6);
            // Compares the ground with a spot slightly further along the noise: where it stands
            // higher than that spot, it is lit more.
            const float rise = bump - Rough(soil + glm::vec2(0.12f, 0.1f), seed, 6);
            // Stretching y makes the pool of light an ellipse about twice as wide as high, as a
            // circle looks on slanted ground.
            const float away = glm::length((at - pool) * glm::vec2(1, 2.1f));
            const float light = std::exp(-away / reach * 1.8f) * glm::clamp(0.6f + rise * 4.5f, 0.1f, 1.4f);
            const float front = glm::smoothstep(400.0f, 520.0f, at.y);
            const Light earth = colour * (0.7f + 0.6f * bump) * (1 - 0.55f * front);
            stage.Paint.Over(x, y, earth + lit * light * shine, cover);
        }
    }
}

void PaintWater(Stage& stage, const Words& words) {
    const float level = words.Number("y", 380), stir = words.Number("stir", 1);
    const Light colour = words.Colour("colour", stage.Shade);
    const float deep = words.Number("deep", 0.45f), glints = words.Number("glints", 0.8f);
    // A copy from before the water, so that reflections never pick up water painted by this loop.
    const art::Canvas above = stage.Paint;
    for (int y = int(level * stage.Scale()); y < stage.Paint.Height; ++y)
        for (int x = 0; x < stage.Paint.Width; ++x) {
            const glm::vec2 at = stage.Place(x, y);
            const float under = at.y - level, slant = 26 / (under + 12);
            // The logarithm packs waves closely at the far shore and spreads them towards the
            // viewer. Adding 8 keeps its argument positive on the first row, which may start a
            // fraction above the level.
            const glm::vec2 wave((at.x - 256) * 0.02f * slant + at.x * 0.004f, std::log(under + 8) * 13);
            const float ripple = Rough(wave, stage.Seed + 81, 4) - 0.5f;
            const float fromX = at.x + ripple * (12 + under * 0.35f) * stir;
            // Mirrors upwards at 1.25 times the distance: 80 units below level 380 shows what is
            // at 280. Ripples only push this further up, so that the shore does not bend into the
            // water.
            const float fromY = level - under * 1.25f - std::abs(ripple) * 30 * stir;
            // Beyond the picture, the reflection repeats the outermost pixels.
            const int u = std::clamp(int(fromX * stage.Scale()), 0, stage.Paint.Width - 1);
            const int v = std::clamp(int(fromY * stage.Scale()), 0, stage.Paint.Height - 1);
            // The water colour takes over with distance from the shore. At deep 0.45 it reaches
            // its limit after about 206 units, where 6 percent of the reflection remains.
            const float sink = glm::clamp(deep + under / 420, 0.0f, 0.94f);
            Light light = Mix(Light(above.At(u, v)) * 0.9f, colour, sink);
            // The glitter forms a path below the light that widens towards the viewer; only the
            // higher ripples in it shine.
            const float path = std::exp(-std::pow((at.x - stage.Light.x) / (26 + under * 0.45f), 2.0f));
            light += stage.LightColour * (glm::smoothstep(0.07f, 0.2f, ripple) * path * glints);
            stage.Paint.Over(x, y, light, glm::clamp(under * stage.Scale(), 0.0f, 1.0f));
        }
}

void PaintWall(Stage& stage, const Words& words) {
    const glm::vec2 stone = words.Pair("stone", {74, 38});
    const Light colour = words.Colour("colour", stage.Shade), lit = words.Colour("lit", stage.LightColour);
    const float reach = words.Number("reach", 300), shine = words.Number("shine", 0.7f);
    // Gives the relief of the wall at a point: low in the joints, high on the stones. It is called
    // twice for each pixel, so it has to depend on nothing but the point and the stage's seed.
    const auto height = [&](glm::vec2 at) {
        // Bends the coordinates with noise, so that the joints are not ruler-straight. The
        // parameter is a copy, so the caller's point stays as it is.
        at += (glm::vec2(Rough(at * 0.03f, stage.Seed + 1, 3), Rough(at * 0.03f, stage.Seed + 2, 3)) - 0.5f) *
              9.0f;
        const float row = std::floor(at.y / stone.y);
        // Each row is shifted by its own share of a stone, from 0 to 0.99, which keeps the upright
        // joints from lining up. Adding 999 keeps the number positive for rows just above the
        // picture.
        const float shift = float(art::Hash(uint32_t(int(row) + 999) + stage.Seed) % 100) / 100;
        const glm::vec2 in = glm::fract(glm::vec2(at.x / stone.x + shift, at.y / stone.y)) * stone;
        const float joint = std::min(std::min(in.x, stone.x - in.x), std::min(in.y, stone.y - in.y));
        const float own = float(art::Hash(uint32_t(int(std::floor(at.x / stone.x + shift)) + 999) * 31 +
                                          uint32_t(int(row) + 77)) %
                                100);
        // Within 0.5 units of a joint the stone adds nothing; from 6 units on it has its full
        // height, which differs from stone to stone between 0.75 and almost 1.
        return glm::smoothstep(0.5f, 6.0f, joint) * (0.75f + own / 400) +
               0.5f * Rough(at * 0.06f, stage.Seed + 4, 5);
    };
    for (int y = 0; y < stage.Paint.Height; ++y)
        for (int x = 0; x < stage.Paint.Width; ++x) {
            const glm::vec2 at = stage.Place(x, y), toLight = stage.Light - at;
            const float away = glm::length(toLight) + 1, here = height(at);
            // Positive where the wall drops within 2.5 units towards the light, so edges that face
            // it are lit. The 1 added to the distance avoids a division by zero at the light
            // itself.
            const float rise = here - height(at + toLight / away * 2.5f);
            const float light = std::exp(-away / reach * 1.6f) * glm::clamp(0.55f + rise * 2.2f, 0.0f, 1.6f);
            const Light face = colour * (0.25f + 0.7f * here);
            stage.Paint.At(x, y) = glm::vec4(face + lit * light * here * shine * 0.5f, 1);
        }
}
