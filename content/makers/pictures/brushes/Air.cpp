/*
 * Paints what fills the air of a picture: sky, sun, stars, clouds, rays, mist and sparks. Each
 * brush takes its settings from the element's words, with the stage's light and colours as many of
 * the defaults, and works directly on the stage's canvas. Glowing things add light to what is
 * there, while clouds and mist cover it. The order of brushes therefore matters, and the sky
 * replaces every pixel, so it has to come before the others. Noise and dice start from the stage's
 * seed.
 */
#include "common/Noise.h"
#include "pictures/Brushes.h"
#include "pictures/Stage.h"
#include "pictures/Words.h"

#include <algorithm>
#include <cmath>

using art::Dice;
using art::Light;
using art::Mix;
using art::Rough;

namespace {

// Adds light, as glowing things do.
void Shine(Stage& stage, int x, int y, Light light) {
    glm::vec4& pixel = stage.Paint.At(x, y);
    // The sum is not limited here, so overlapping glows can pass 1. The opacity stays as it was.
    pixel = glm::vec4(Light(pixel) + light, pixel.w);
}

}  // namespace

void PaintSky(Stage& stage, const Words& words) {
    const Light top = words.Colour("top", stage.Shade * 0.7f), low = words.Colour("low", stage.Haze);
    const Light middle = words.Colour("middle", Mix(top, low, 0.5f));
    const float horizon = words.Number("horizon", 360), uneven = words.Number("uneven", 60);
    for (int y = 0; y < stage.Paint.Height; ++y)
        for (int x = 0; x < stage.Paint.Width; ++x) {
            const glm::vec2 at = stage.Place(x, y);
            // The noise changes more slowly across than down, which gives long, flat streaks. A
            // noise value of 0.75 with the default unevenness of 60 reads the colours 15 units
            // further down.
            const float stir = uneven * (Rough(at * glm::vec2(0.004f, 0.011f), stage.Seed) - 0.5f);
            stage.Paint.At(x, y) = glm::vec4(Mix(top, middle, low, (at.y + stir) / horizon), 1);
        }
}

void PaintSun(Stage& stage, const Words& words) {
    const glm::vec2 centre = words.Pair("at", stage.Light);
    const float radius = words.Number("radius", 30), halo = words.Number("halo", 110);
    const float strength = words.Number("strength", 1);
    const Light disc = words.Colour("colour", stage.LightColour), around = words.Colour("around", disc);
    const float dark = words.Number("dark", 0);
    for (int y = 0; y < stage.Paint.Height; ++y)
        for (int x = 0; x < stage.Paint.Width; ++x) {
            const float away = glm::length(stage.Place(x, y) - centre);
            const float edge = std::max(0.0f, away - radius);
            // A wide, soft glow and a narrow, bright one. Together they give 1.05 at the rim of
            // the disc, and with a halo of 110 only about 0.06 is left 110 units outside it.
            const float glow = std::exp(-edge / halo * 2.2f) * 0.55f + std::exp(-edge / halo * 9) * 0.5f;
            Shine(stage, x, y, around * glow * strength);
            const float cover = glm::clamp(radius - away + 0.5f, 0.0f, 1.0f);
            // Without the test of the radius, a sun of radius 0 would still leave a dot at its
            // centre, where the cover is 0.5. With it, such a sun is a glow alone.
            if (radius > 0 && cover > 0) {
                const float spots = Rough(stage.Place(x, y) * 0.05f, stage.Seed + 5);
                const Light face = disc * (0.85f + 0.35f * spots);
                // Any value of "dark" above 0 makes the disc almost black while the glow around it
                // stays, as in an eclipse.
                stage.Paint.Over(x, y, dark > 0 ? Light(0.004f) : face * 1.25f, cover);
            }
        }
}

void PaintStars(Stage& stage, const Words& words) {
    Dice dice(stage.Seed + 11);
    const float low = words.Number("low", 300), size = words.Number("size", 1);
    const Light colour = words.Colour("colour", Light(0.8f, 0.9f, 1));
    for (int i = 0; i < int(words.Number("count", 90)); ++i) {
        // The power crowds the stars towards the top: a roll of 0.5 lands at about 114 of 300, not
        // at 150.
        const glm::vec2 at(dice.Roll(0, 512), std::pow(dice.Roll(), 1.4f) * low);
        // Few stars are bright: a roll of 0.5 gives about 0.22, a roll of 1 gives 2.35.
        const float bright = std::pow(dice.Roll(), 5.0f) * 2.2f + 0.15f;
        const float reach = (0.7f + bright * 0.9f) * size * stage.Scale();
        const glm::vec2 centre = at * stage.Scale();
        // At four times the reach the glow has practically vanished, so the edge of the square
        // does not show.
        const int far = int(reach * 4) + 1;
        for (int y = std::max(0, int(centre.y) - far); y < std::min(stage.Paint.Height, int(centre.y) + far);
             ++y)
            for (int x = std::max(0, int(centre.x) - far);
                 x < std::min(stage.Paint.Width, int(centre.x) + far); ++x) {
                const float away = glm::length(glm::vec2(x, y) + 0.5f - centre) / reach;
                Shine(stage, x, y, colour * bright * std::exp(-away * away * 1.4f));
            }
    }
}

void PaintClouds(Stage& stage, const Words& words) {
    const glm::vec2 band = words.Pair("band", {0, 400});
    const float cover = words.Number("cover", 0.5f), size = words.Number("size", 210);
    const float amount = words.Number("amount", 0.85f), flat = words.Number("flat", 1.8f);
    const Light lit = words.Colour("lit", stage.LightColour),
                dark = words.Colour("dark", Mix(stage.Shade, stage.Haze, 0.5f));
    // Layers with different seeds in one picture get clouds of different shapes.
    const uint32_t seed = stage.Seed + uint32_t(words.Number("seed", 3)) * 977;
    // How dense the cloud is at a place, from 0 to 1. The noise is read at places that other noise
    // has shifted, which curls the edges. With a cover of 0.5 the cloud begins at a noise value of
    // 0.38 and is full at 0.8. More cover lowers both limits.
    const auto thickness = [&](glm::vec2 at) {
        const glm::vec2 place = at / glm::vec2(size, size / flat);
        const glm::vec2 bend(Rough(place * 1.3f, seed + 1, 3), Rough(place * 1.3f + 9.1f, seed + 2, 3));
        return glm::smoothstep(1 - cover - 0.12f, 1 - cover + 0.3f, Rough(place + bend * 0.9f, seed));
    };
    for (int y = 0; y < stage.Paint.Height; ++y)
        for (int x = 0; x < stage.Paint.Width; ++x) {
            const glm::vec2 at = stage.Place(x, y);
            // Both borders of the band are soft. A band from 0 to 400 gives 141, so clouds fade in
            // down to 141 and out from 259. The 1 keeps the limits apart when the band has no
            // height.
            const float edge = 0.35f * (band.y - band.x) + 1;
            const float fade = glm::smoothstep(band.x - 1, band.x + edge, at.y) *
                               (1 - glm::smoothstep(band.y - edge, band.y, at.y));
            if (fade <= 0) continue;
            const float here = thickness(at);
            if (here <= 0.01f) continue;
            const glm::vec2 toLight = stage.Light - at;
            const float away = glm::length(toLight) + 1;
            // A second look a tenth of the cloud size towards the light. Where the cloud is
            // thinner there than here, this side faces the light and is painted brighter.
            // Densities of 0.8 here and 0.5 there add 0.48.
            const float before = thickness(at + toLight / away * (size * 0.1f));
            const float near = std::exp(-away / 260);
            // Close to the light thin cloud gains more than thick cloud, as if the light shone
            // through it.
            const float light =
                glm::clamp(0.25f + (here - before) * 1.6f + near * 0.75f * (1.25f - here), 0.0f, 1.3f);
            stage.Paint.Over(x, y, Mix(dark, lit, light) * (0.9f + 0.35f * near), here * fade * amount);
        }
}

void PaintRays(Stage& stage, const Words& words) {
    const glm::vec2 from = words.Pair("from", stage.Light);
    const float reach = words.Number("reach", 460), strength = words.Number("strength", 0.35f);
    const float fine = words.Number("fine", 9), toward = glm::radians(words.Number("toward", 90));
    const float spread = glm::radians(words.Number("spread", 360));
    const Light colour = words.Colour("colour", stage.LightColour);
    for (int y = 0; y < stage.Paint.Height; ++y)
        for (int x = 0; x < stage.Paint.Width; ++x) {
            const glm::vec2 way = stage.Place(x, y) - from;
            const float away = glm::length(way);
            float angle = std::atan2(way.y, way.x) - toward;
            // The difference can leave the range of half a turn to either side. A pixel at -170
            // degrees with a direction of 90 gives -260, which becomes 100.
            angle = std::remainder(angle, 6.2831853f);
            // Full light up to 0.3 of the spread on either side and none from about 0.5, so a
            // spread of 40 degrees fades between 12 and 20. Even at 360 the rays die out opposite
            // their direction, which hides the seam where the angle jumps.
            const float side = 1 - glm::smoothstep(spread * 0.3f, spread * 0.5f + 0.001f, std::abs(angle));
            if (side <= 0) continue;
            // The noise depends on the angle alone, so a beam keeps its place from the source to
            // its end.
            const float beam = Rough({(angle + 9) * fine / 3, 0.3f}, stage.Seed + 21, 4);
            const float shaft = glm::smoothstep(0.42f, 0.72f, beam) + 0.12f;
            // The rays also fade within 36 units of the source, where they would otherwise all
            // crowd together.
            const float fade = std::max(0.0f, 1 - away / reach) * glm::smoothstep(0.0f, 36.0f, away);
            const float dust = 0.7f + 0.6f * Rough(stage.Place(x, y) * 0.012f, stage.Seed + 22, 3);
            Shine(stage, x, y, colour * (shaft * fade * side * dust * strength));
        }
}

void PaintMist(Stage& stage, const Words& words) {
    const float centre = words.Number("y", 400), thick = words.Number("thick", 70);
    const float amount = words.Number("amount", 0.7f);
    const Light colour = words.Colour("colour", stage.Haze);
    const uint32_t seed = stage.Seed + uint32_t(words.Number("seed", 1)) * 31;
    for (int y = 0; y < stage.Paint.Height; ++y)
        for (int x = 0; x < stage.Paint.Width; ++x) {
            const glm::vec2 at = stage.Place(x, y);
            const float wave = Rough(at * glm::vec2(0.006f, 0.02f), seed);
            const float away = (at.y - centre - (wave - 0.5f) * thick * 1.6f) / thick;
            const float near = std::exp(-glm::length(at - stage.Light) / 200);
            const float cover = std::exp(-away * away * 1.5f) * amount * (0.35f + wave * 1.1f);
            // The limit lets a trace of the scene through even the thickest mist.
            stage.Paint.Over(x, y, colour + stage.LightColour * near * 0.35f, glm::clamp(cover, 0.0f, 0.96f));
        }
}

void PaintSparks(Stage& stage, const Words& words) {
    // All sparks draw from these dice in turn, so one more roll inside the loop would change every
    // spark after it.
    Dice dice(stage.Seed + 41 + uint32_t(words.Number("seed", 0)));
    const glm::vec2 centre = words.Pair("at", {256, 256}), area = words.Pair("area", {256, 256});
    const glm::vec2 size = words.Pair("size", {1, 3}), drift = words.Pair("drift", {0, 0});
    const float strength = words.Number("strength", 1), solid = words.Number("solid", 0);
    const Light colour = words.Colour("colour", stage.LightColour);
    for (int i = 0; i < int(words.Number("count", 40)); ++i) {
        // Denser in the middle of the area.
        const glm::vec2 off(dice.Roll() + dice.Roll() - 1, dice.Roll() + dice.Roll() - 1);
        const glm::vec2 at = (centre + off * area) * stage.Scale();
        // Most sparks stay near the smaller size: with sizes 1 to 3, a roll of 0.5 gives about
        // 1.35 before scaling.
        const float radius = glm::mix(size.x, size.y, std::pow(dice.Roll(), 2.5f)) * stage.Scale();
        const float bright = strength * dice.Roll(0.35f, 1.1f);
        const glm::vec2 tail = drift * stage.Scale() * dice.Roll(0.4f, 1.2f);
        const float length2 = glm::dot(tail, tail);
        const int far = int(radius * 3 + std::sqrt(length2)) + 1;
        for (int y = std::max(0, int(at.y) - far); y < std::min(stage.Paint.Height, int(at.y) + far); ++y)
            for (int x = std::max(0, int(at.x) - far); x < std::min(stage.Paint.Width, int(at.x) + far);
                 ++x) {
                const glm::vec2 off2 = glm::vec2(x, y) + 0.5f - at;
                // How far along its tail the pixel lies, from 0 at the head to 1 at the end. A
                // spark without drift has no tail and must not divide by its length.
                const float along = length2 > 0 ? glm::clamp(glm::dot(off2, tail) / length2, 0.0f, 1.0f) : 0;
                // The spark narrows to a quarter of its radius at the end of the tail.
                const float away = glm::length(off2 - tail * along) / (radius * (1 - 0.75f * along));
                // A solid spark covers the picture, so it can be darker than what lies behind it.
                // The others only add light.
                if (solid > 0)
                    stage.Paint.Over(x, y, colour * bright, solid * (1 - glm::smoothstep(0.6f, 1.2f, away)));
                else
                    Shine(stage, x, y,
                          colour * bright * std::exp(-away * away * 1.5f) * (1 - 0.7f * along) * 1.6f);
            }
    }
}
