/*
 * Computes the scene behind a portrait one place at a time, from nothing but the place and the
 * portrait's settings, so places can be asked for in any order. Backdrop picks the painter for the
 * chosen scene and darkens its result towards the corners. Each painter starts from a blend of the
 * portrait's Near and Far colours and lays shapes over it from back to front, so the order of the
 * Mix calls decides what covers what. Places run from 0 to 1, with y growing downwards.
 */
#include "figures/picture/Backdrop.h"

#include "common/Noise.h"

#include <cmath>

using glm::vec2;

namespace {
float Cloud(vec2 at, unsigned seed) { return art::Rough(at, seed, 4); }

// 1 inside, 0 outside, with a soft edge as wide as 1/300 of the portrait.
float Inside(float distance) { return glm::clamp(0.5f - distance * 300, 0.0f, 1.0f); }

Colour Sunburst(const Portrait& p, vec2 at, vec2 sun) {
    vec2 way = at - sun;
    float turn = std::atan2(way.x, way.y), away = glm::length(way);
    // The inner sine makes the 14 rays unequally wide. Both factors of `turn` are whole numbers,
    // so the pattern closes without a seam where atan2 jumps from pi to -pi.
    float ray = 0.5f + 0.5f * std::sin(turn * 14 + 0.6f * std::sin(turn * 5));
    // The second factor keeps the rays out of the middle, where they would crowd together.
    ray = glm::smoothstep(0.35f, 0.75f, ray) * glm::smoothstep(0.05f, 0.35f, away);
    return Mix(Mix(p.Near, p.Far, glm::smoothstep(0.0f, 0.95f, away)), p.Near,
               0.26f * ray * (1 - 0.5f * away));
}

Colour Arches(const Portrait& p, vec2 at) {
    Colour wall = Mix(p.Far * 1.25f, p.Far * 0.7f, at.y), colour = wall;
    // Tall windows with pointed heads; light falls in.
    for (int i = -1; i <= 1; ++i) {
        // The place as seen from the middle of the window; the three middles are at 0.1, 0.5 and
        // 0.9 across.
        vec2 q = at - vec2(0.5f + i * 0.40f, 0.46f);
        float wide = i == 0 ? 0.155f : 0.125f;
        // A pointed arch is where two circles overlap, each with radius 2 * wide and centred on
        // the opposite edge of the window. abs folds both halves into one. The tip lies 1.73 *
        // wide above the foot of the arch.
        float head = std::max(glm::length(vec2(std::abs(q.x) + wide, q.y + 0.02f)) - 2 * wide, -1.0f);
        // Below the arch the window is a box with its sill at 0.40. At the height of -0.02 both
        // formulas give abs(q.x) - wide, so the outline has no step there.
        float distance = q.y < -0.02f ? head : std::max(std::abs(q.x) - wide, q.y - 0.40f);
        // The frame reaches 0.022 further out than the glass and is painted first, so just its rim
        // stays visible.
        float frame = Inside(distance - 0.022f), glass = Inside(distance);
        // Distance to the nearest bar: upright ones halfway between middle and edge, level ones
        // every 0.12. The 2 keeps fmod's argument positive above the window's middle, where q.y is
        // negative.
        float bars = std::min(std::abs(std::fmod(std::abs(q.x) + 0.0001f, wide) - wide * 0.5f),
                              std::abs(std::fmod(q.y + 2, 0.12f) - 0.06f));
        Colour light =
            Mix(Colour(1, 0.95f, 0.82f), p.Near, 0.35f + 0.5f * glm::smoothstep(-0.35f, 0.35f, q.y));
        colour = Mix(colour, p.Far * 0.55f, frame);
        colour = Mix(colour, Mix(p.Far * 0.8f, light, glm::smoothstep(0.001f, 0.006f, bars)), glass);
    }
    // Slanting stripes, one every 0.40. The swapped edges make smoothstep fall, from 1 on the
    // stripe's axis to 0 at 0.10 from it.
    float shaft = glm::smoothstep(0.10f, 0.0f, std::abs(std::fmod(at.x + at.y * 0.45f, 0.40f) - 0.2f)) *
                  glm::smoothstep(0.2f, 0.6f, at.y);
    return Mix(colour, p.Near, 0.16f * shaft);
}

Colour Forest(const Portrait& p, vec2 at) {
    Colour colour = Mix(Mix(p.Near, Colour(1, 0.98f, 0.80f), 0.45f), p.Near,
                        glm::smoothstep(0.0f, 0.55f, glm::distance(at, vec2(0.30f, 0.22f))));
    colour = Mix(colour, p.Far, 0.25f + 0.35f * at.y);
    // Rows of trunks, darker the nearer they stand.
    for (int layer = 0; layer < 3; ++layer) {
        // Nearer layers have wider gaps, 0.10, 0.17 and 0.24, and the sine bends the trunks a
        // little along their height.
        float step = 0.10f + 0.07f * layer, x = at.x + 0.013f * layer + 0.020f * std::sin(at.y * 5 + layer);
        // One trunk to a cell. Noise moves its axis from the cell's middle by a share of the cell
        // small enough that the trunk isn't cut off at the border.
        float cell = std::floor(x / step),
              from =
                  std::abs(x / step - cell - 0.5f - 0.3f * (art::Noise({cell * 3.7f, 1}, 3) - 0.5f)) * step;
        float trunk = Inside(from - (0.008f + 0.011f * layer) * (1 + 0.5f * at.y));
        // Leaves need more cloud the lower they hang, and less so in nearer layers: at y = 0.3 the
        // limit is 0.82 for layer 0 but 0.64 for layer 2.
        float crown = glm::smoothstep(
            0.0f, 0.05f,
            Cloud(at * (6.0f - layer) + float(layer) * 7.0f, 11) - 0.25f - at.y * (1.9f - 0.3f * layer));
        colour = Mix(colour, Mix(p.Near, p.Far, 0.55f + 0.22f * layer), std::max(trunk, crown));
    }
    float shaft =
        glm::smoothstep(0.3f, 0.7f, std::sin((at.x - at.y * 0.55f) * 22) * 0.5f + 0.5f) * (1 - at.y);
    return Mix(colour, Colour(1, 0.97f, 0.78f), 0.12f * shaft);
}

Colour Moon(const Portrait& p, vec2 at) {
    float cloud = Cloud(at * vec2(2.2f, 5.0f), 21);
    Colour colour = Mix(p.Far * 0.8f, Mix(p.Far, p.Near, 0.45f), glm::smoothstep(0.2f, 1.0f, at.y));
    float away = glm::distance(at, vec2(0.63f, 0.34f));
    colour = Mix(colour, p.Near, 0.55f * glm::smoothstep(0.62f, 0.22f, away));
    Colour face = Mix(p.Near, Colour(1, 0.98f, 0.92f),
                      0.62f - 0.22f * glm::smoothstep(0.45f, 0.6f, Cloud(at * 7.0f, 5)));
    colour = Mix(colour, face, Inside(away - 0.245f));
    // Painted after the moon's face, so that clouds drift across it; they thin out towards the
    // top.
    colour = Mix(colour, Mix(p.Far, p.Near, 0.35f),
                 0.75f * glm::smoothstep(0.52f, 0.70f, cloud) * glm::smoothstep(0.05f, 0.4f, at.y));
    // Roofs and spires against the sky.
    float x = at.x * 9, cell = std::floor(x), in = x - cell;
    // The roof line as a height from the top, so a smaller number is a taller house. The spire is
    // a triangle over the middle of the cell; in cells 1 and 7 it takes a roof at 0.86 up to 0.66.
    float roof = 0.86f - 0.13f * art::Noise({cell * 5.1f, 2}, 8),
          spire = cell == 1 || cell == 7 ? 0.20f : 0.05f;
    return Mix(colour, p.Far * 0.42f,
               Inside((roof - spire * std::max(1 - std::abs(in - 0.5f) * 2.6f, 0.0f)) - at.y));
}

Colour Embers(const Portrait& p, vec2 at) {
    float smoke = Cloud(at * vec2(2.4f, 1.9f) + vec2(0, at.y), 31);
    float heat = glm::smoothstep(0.15f, 1.05f, at.y + 0.35f * smoke);
    Colour colour = Mix(p.Far, Mix(p.Near, p.Far, 0.25f), heat);
    colour = Mix(colour, Hex(0xFFC060), 0.45f * glm::smoothstep(0.75f, 1.25f, at.y + 0.4f * smoke));
    // Broken walls before the glow.
    float x = at.x * 7, cell = std::floor(x);
    // The first noise gives each stretch of wall its own height, the second runs on along x and
    // makes the top ragged.
    float wall = 0.72f + 0.16f * art::Noise({cell * 2.3f, 4}, 6) + 0.05f * art::Noise({x * 3, 1}, 9);
    colour = Mix(colour, p.Far * 0.6f, 0.85f * Inside(wall - at.y));
    for (int i = 0; i < 60; ++i) {
        vec2 spark(Chance(3, unsigned(i)), Chance(4, unsigned(i)));
        float size = 0.0018f + 0.0042f * Chance(5, unsigned(i)),
              away = glm::length((at - spark) * vec2(1, 0.6f));
        // Sparks add light instead of mixing, so overlapping ones grow brighter and the sum may
        // pass 1.
        colour += Hex(0xFFB050) * (glm::smoothstep(size * 3, size * 0.4f, away) * 0.75f);
    }
    return colour;
}

Colour Crystals(const Portrait& p, vec2 at) {
    vec2 heart(0.46f, 0.40f);
    Colour colour =
        Mix(Mix(p.Near, Colour(0.85f, 0.97f, 1), 0.35f), p.Far,
            glm::smoothstep(0.05f, 0.72f, glm::distance(at, heart) + 0.10f * Cloud(at * 3.0f, 3)));
    // Rings and signs of a spell.
    float away = glm::distance(at, heart), turn = std::atan2(at.x - heart.x, at.y - heart.y);
    for (float radius : {0.30f, 0.345f, 0.46f})
        colour = Mix(colour, Colour(0.85f, 0.97f, 1),
                     0.40f * glm::smoothstep(0.0045f, 0.0015f, std::abs(away - radius)));
    // Cuts the circle into 24 sectors: `sign` is the sector, `in` the place within it. 3.1416 is
    // slightly more than pi, so the sum stays above 0 and `sign` within 0 to 23, as the casts to
    // unsigned below need.
    float sign = std::floor((turn + 3.1416f) / 6.2832f * 24), in = (turn + 3.1416f) / 6.2832f * 24 - sign;
    float tall = 0.010f + 0.012f * Chance(8, unsigned(sign));
    // The signs reach at most 0.022 to either side of 0.322, which keeps them between the rings at
    // 0.30 and 0.345.
    if (std::abs(away - 0.322f) < tall && std::abs(in - 0.5f) < 0.10f + 0.16f * Chance(9, unsigned(sign)))
        colour = Mix(colour, Colour(0.85f, 0.97f, 1), 0.45f);
    // Shards rise from below.
    for (int i = 0; i < 11; ++i) {
        float foot = (i + 0.5f) / 11 + 0.05f * (Chance(12, unsigned(i)) - 0.5f),
              top = 0.55f + 0.35f * Chance(13, unsigned(i)) * (1 - std::abs(foot - 0.5f)),
              lean = (foot - 0.5f) * 0.45f;
        // The shard stands on its foot at y = 1 and leans away from the middle as it rises. From
        // its tip it widens to 0.060 within a seventh of the picture's height.
        float x = at.x - foot - lean * (1 - at.y),
              wide = 0.060f * std::min(std::max((at.y - top) * 7, 0.0f), 1.0f);
        // The left side is lighter than the right, which gives the shard an edge down its middle.
        if (at.y > top)
            colour = Mix(colour, x < 0 ? Mix(p.Near, p.Far, 0.35f) : Mix(p.Near, p.Far, 0.75f),
                         0.9f * Inside(std::abs(x) - wide));
    }
    return colour;
}
}  // namespace

Colour Backdrop(const Portrait& portrait, float across, float down) {
    vec2 at(across, down);
    Colour colour(0);
    switch (portrait.Behind) {
        case Portrait::Scene::Plain:
            colour = Mix(Mix(portrait.Near, Colour(1), 0.35f), Mix(portrait.Near, portrait.Far, 0.45f),
                         glm::smoothstep(0.05f, 0.75f, glm::distance(at, vec2(0.5f, 0.40f))));
            break;
        case Portrait::Scene::Rays:
            colour = Sunburst(portrait, at, {0.5f, 0.46f});
            break;
        case Portrait::Scene::Arches:
            colour = Arches(portrait, at);
            break;
        case Portrait::Scene::Forest:
            colour = Forest(portrait, at);
            break;
        case Portrait::Scene::Moon:
            colour = Moon(portrait, at);
            break;
        case Portrait::Scene::Embers:
            colour = Embers(portrait, at);
            break;
        case Portrait::Scene::Crystals:
            colour = Crystals(portrait, at);
            break;
    }
    // Darker towards the corners, which draws the eye to the figure.
    float corner = glm::length((at - vec2(0.5f, 0.45f)) * vec2(1.15f, 1.0f));
    // The middle is raised to 1.04, so bright colours may pass 1. A bottom corner, at a distance
    // of 0.80, keeps about 0.46.
    return colour * (1.04f - 0.60f * glm::smoothstep(0.35f, 0.85f, corner));
}
