/*
 * Turns flat silhouettes into lit figures with volume. The placings are drawn as one mask, whose
 * separate parts choose the materials, and closing the narrow gaps in that mask gives the body.
 * Blurred copies of both serve as a height map, from which the last loop takes the normals for
 * light and gloss. That loop also lays halo and shadow on the scene before it covers them with the
 * figure. An element with a model goes to PaintPerson instead.
 */
#include "common/Noise.h"
#include "common/Plane.h"
#include "pictures/Brushes.h"
#include "pictures/Material.h"
#include "pictures/Shapes.h"
#include "pictures/Stage.h"
#include "pictures/Words.h"

#include <algorithm>
#include <cmath>

using art::Light;
using art::Mix;
using art::Plane;
using art::Rough;

namespace {

// A single figure stands exactly where the words put it. Only with a count above 1 do the dice
// scatter the copies, and a count of 0 gives none.
std::vector<Placing> Place(const Stage& stage, const Words& words) {
    Placing first{words.Text("icon"),      words.Pair("at", {256, 256}), words.Number("size", 380),
                  words.Number("turn", 0), words.Text("flip") == "yes",  words.Number("flat", 1)};
    std::vector<Placing> result;
    art::Dice dice(stage.Seed + 121 + uint32_t(words.Number("seed", 0)));
    const int count = int(words.Number("count", 1));
    const glm::vec2 spread = words.Pair("spread", {200, 200});
    for (int i = 0; i < count; ++i) {
        Placing placing = first;
        if (count > 1) {
            placing.At += glm::vec2(dice.Roll(-1, 1), dice.Roll(-1, 1)) * spread;
            // With the default of 0.25, a size of 380 varies between 285 and 475.
            placing.Size *= 1 + words.Number("vary", 0.25f) * dice.Roll(-1, 1);
            placing.Turn += words.Number("sway", 4) * dice.Roll(-1, 1);
        }
        result.push_back(placing);
    }
    return result;
}

void Warp(Plane& mask, const Stage& stage, float amount) {
    // The copy is needed because each pixel reads from a shifted place, which may already have
    // been overwritten.
    const Plane straight = mask;
    for (int y = 0; y < mask.Height; ++y)
        for (int x = 0; x < mask.Width; ++x) {
            const glm::vec2 at = stage.Place(x, y) * 0.022f;
            const glm::vec2 bend(Rough(at, stage.Seed + 131, 4) - 0.5f,
                                 Rough(at, stage.Seed + 132, 4) - 0.5f);
            // A bend of 0.25 with an amount of 20 shifts by 5 units, which is 10 pixels on a
            // canvas 1024 wide.
            mask.At(x, y) = straight.Sample(glm::vec2(x, y) + bend * amount * stage.Scale());
        }
}

// The height of the surface: each part between two gaps bulges, and so does the whole figure.
Plane Swell(const Plane& mask, const Plane& body, float size) {
    Plane result(mask.Width, mask.Height);
    // For a size of 400 the blurs reach 2.8, 7.2, 18 and 44 pixels. The two small ones use the
    // mask and round each part, the two large ones use the body and round the whole. Heights grow
    // with the size, so the slopes stay alike at any resolution.
    for (const auto& [reach, weight] :
         {std::pair{0.007f, 0.9f}, {0.018f, 1.3f}, {0.045f, 1.7f}, {0.11f, 1.9f}}) {
        const Plane& shape = reach > 0.04f ? body : mask;
        const Plane soft = art::Blurred(shape, std::max(0.8f, reach * size));
        for (size_t i = 0; i < soft.Values.size(); ++i)
            result.Values[i] += soft.Values[i] * shape.Values[i] * weight * reach * size;
    }
    return result;
}

// First and last row of the figure.
glm::vec2 Extent(const Plane& body) {
    glm::vec2 result(float(body.Height), 0);
    for (int y = 0; y < body.Height; ++y)
        for (int x = 0; x < body.Width; ++x)
            if (body.At(x, y) > 0.5f) result = {std::min(result.x, float(y)), float(y)};
    return result;
}

}  // namespace

// Darkens the ground under the lowest part of the body. It changes every pixel it reaches, so it
// has to run before the figure itself is painted.
void PaintFootShadow(Stage& stage, const Plane& body) {
    // The search goes up from the bottom row and ends at row 0 if nothing is found.
    int foot = body.Height - 1;
    const auto empty = [&](int y) {
        const float* row = &body.Values[size_t(y) * size_t(body.Width)];
        return std::all_of(row, row + body.Width, [](float value) { return value < 0.5f; });
    };
    while (foot > 0 && empty(foot)) --foot;
    // Only the lowest strip, a sixteenth of the picture's height, sets the width, so that
    // outstretched arms do not widen the shadow.
    int left = body.Width, right = 0;
    for (int y = std::max(0, foot - body.Height / 16); y <= foot; ++y)
        for (int x = 0; x < body.Width; ++x)
            if (body.At(x, y) > 0.5f) left = std::min(left, x), right = std::max(right, x);
    const float half = float(right - left) / 2 + 14 * stage.Scale();
    // The shadow is longer on the side away from the light.
    const float away = float(left + right) / 2 < stage.Light.x * stage.Scale() ? -0.25f : 0.25f;
    // The centre moves by a quarter of the half width, which is 25 pixels for a half width of 100.
    const glm::vec2 centre(float(left + right) / 2 + away * half, float(foot) - 2 * stage.Scale());
    for (int y = 0; y < body.Height; ++y)
        for (int x = 0; x < body.Width; ++x) {
            const glm::vec2 off =
                (glm::vec2(x, y) - centre) / glm::vec2(half * 1.25f, half * 0.2f + 6 * stage.Scale());
            // At its darkest the shadow leaves a fifth of the light.
            const float dark = 0.8f * std::exp(-glm::dot(off, off) * 1.2f);
            glm::vec4& pixel = stage.Paint.At(x, y);
            pixel = glm::vec4(Light(pixel) * (1 - dark), pixel.w);
        }
}

void PaintFigure(Stage& stage, const Words& words) {
    if (words.Has("model")) return PaintPerson(stage, words);
    const std::vector<Material> materials = Material::Find(words);
    // In pixels. Most of the blurs and widths below are fractions of it, so a figure keeps its
    // look at any resolution.
    const float size = words.Number("size", 380) * stage.Scale();
    Plane mask = stage.Silhouettes.Draw(Place(stage, words), stage.Paint.Width);
    if (words.Has("warp")) Warp(mask, stage, words.Number("warp", 0));
    const std::vector<int> parts =
        materials.size() > 1 ? art::Parts(mask) : std::vector<int>(mask.Values.size(), 0);
    const auto materialAt = [&](size_t at) -> const Material& {
        // Pixels outside all parts take the first material, and parts beyond the end of the list
        // share the last: with 3 materials, part 5 gets index 2.
        return materials[std::min(size_t(std::max(parts[at], 0)), materials.size() - 1)];
    };
    // Absent parts go before the body is made, so they leave no shadow and no outline either.
    for (size_t i = 0; i < mask.Values.size(); ++i)
        if (parts[i] >= 0 && materialAt(i).Absent) mask.Values[i] = 0;
    // Narrow gaps between the parts of a figure show the figure's inside, not the scene behind it.
    Plane body = art::Closed(mask, words.Number("gap", 0.045f) * size);
    if (words.Text("solid") == "yes" || words.Has("inside")) body = art::Filled(body);
    // The blur comes after the parts were found, so soft edges do not change which material a
    // pixel gets.
    if (const float blur = words.Number("blur", 0); blur > 0) {
        mask = art::Blurred(mask, blur * stage.Scale());
        body = art::Blurred(body, blur * stage.Scale());
    }
    const Plane height = Swell(mask, body, size), border = art::Distance(body);
    const Plane outline = art::Blurred(body, 0.012f * size + 1);
    const Plane shadow = art::Blurred(body, 0.05f * size);

    const float halo = words.Number("halo", 0), depth = words.Number("depth", 0);
    // A first material that glows strongly casts no shadow unless the words ask for one.
    const float shade = words.Number("shadow", materials[0].Glow > 0.5f ? 0 : 0.55f);
    const float rim = words.Number("rim", 1), key = words.Number("key", 1);
    // The colour inside the figure, such as that of a drink or a flame.
    const Light inside = words.Colour("inside", Light(0));
    const float burns = words.Number("burns", 0.4f);
    // The default lies far below the picture, so nothing fades. With "300 400" the figure is whole
    // down to 300 and gone at about 400.
    const glm::vec2 fade = words.Pair("fade", {9999, 9999});
    const Light haloColour = words.Colour("halo-colour", stage.LightColour);
    if (words.Text("stands") == "yes") PaintFootShadow(stage, body);
    const Plane wide = halo > 0 ? art::Blurred(body, 0.09f * size) : Plane();

    const glm::vec2 rows = Extent(body);
    for (int y = 0; y < stage.Paint.Height; ++y)
        for (int x = 0; x < stage.Paint.Width; ++x) {
            const glm::vec2 at = stage.Place(x, y);
            // The figure is lighter towards its top.
            const float fall = 1.18f - 0.5f * glm::smoothstep(rows.x, rows.y + 1, float(y));
            const float stands = 1 - glm::smoothstep(fade.x, fade.y + 0.01f, at.y);
            glm::vec4& pixel = stage.Paint.At(x, y);
            const glm::vec2 toLight2 = stage.Light - at;
            const float away = glm::length(toLight2) + 1;
            // The halo comes first, so the shadow darkens it too.
            if (halo > 0) pixel += glm::vec4(haloColour * wide.At(x, y) * halo, 0);
            // Pixels that are still fully transparent have nothing to darken.
            if (shade > 0 && pixel.w > 0) {
                // Looks from the pixel towards the light: if the body is there, the pixel lies in
                // its shadow. For a size of 400 the step is about 14 pixels.
                const glm::vec2 behind = glm::vec2(x, y) + toLight2 / away * 0.035f * size;
                const float dark = shadow.Sample(behind) * shade * stands;
                pixel = glm::vec4(Light(pixel) * (1 - dark), pixel.w);
            }
            const float cover = body.At(x, y) * stands;
            // Halo and shadow reach beyond the figure, so this may only come after them.
            if (cover <= 0.002f) continue;

            const Material& material = materialAt(size_t(y) * size_t(mask.Width) + size_t(x));
            const float tilt = 1.35f;
            const glm::vec2 slope = height.Slope(x, y) * tilt;
            const glm::vec3 normal = glm::normalize(glm::vec3(-slope, 1));
            // The light also comes from the front. Without that part, flat surfaces that face the
            // viewer would get no direct light.
            const glm::vec3 toLight = glm::normalize(glm::vec3(toLight2 / away, 0.55f));
            const glm::vec2 marks = at / material.Grain;
            const float wear = (Rough(marks, stage.Seed + 141, 5) - 0.5f) * material.Wear * 1.8f;
            const Light own = material.Tint * (1 + wear);

            const float facing = glm::dot(normal, toLight);
            const float day = glm::smoothstep(0.02f, 0.95f, facing);
            // The light weakens from 1.3 close to its source towards 0.55 far away.
            const float reach = (0.55f + 0.75f * std::exp(-away / 300)) * fall;
            // Rows count downwards, so a negative y faces up. Such surfaces get up to 1 of the
            // fill light, those that face down as little as 0.3.
            const float sky = 0.65f - 0.35f * normal.y;
            const Light fill = stage.Shade * 1.3f + stage.Haze * 0.6f;
            // The light loses most of its colour here: otherwise every metal would look like copper.
            const Light sun =
                glm::mix(stage.LightColour, Light(glm::dot(stage.LightColour, Light(0.33f))), 0.6f);
            Light light = own * (fill * sky + sun * day * reach * key * 1.35f);
            // The viewer looks straight at the picture, so gloss is strongest where the normal
            // lies halfway between the light and the viewer.
            const glm::vec3 half = glm::normalize(toLight + glm::vec3(0, 0, 1));
            const float mirror = std::pow(std::max(0.0f, glm::dot(normal, half)), material.Sharpness);
            light +=
                Mix(stage.LightColour, own, 0.3f) * mirror * material.Gloss * reach * (0.55f + wear) * key;

            if (material.Glow > 0) {
                // The colour changes from the edge inwards and reaches its inner tone at 5 percent
                // of the size, 20 pixels for a size of 400.
                const float inner = glm::smoothstep(0.0f, 0.05f * size, border.At(x, y));
                const Light burn =
                    Mix(material.Tint * 0.8f, material.Tint * 1.3f, material.Core, inner + wear);
                light = glm::mix(light, burn, material.Glow);
            }
            // The gaps stay dark, but not black.
            Light gap = own * fill * sky * 0.3f + light * 0.06f;
            if (words.Has("inside")) {
                // Deeper places count as thicker and shine more, up to 16 percent of the size from
                // the border.
                const float thick = glm::smoothstep(0.0f, 0.16f * size, border.At(x, y));
                const float stir = Rough(at * 0.03f, stage.Seed + 151, 4);
                gap = inside * (0.25f + thick * (0.5f + stir)) * (0.6f + 1.6f * burns);
            }
            // The mask still has the gaps that were closed in the body, so it tells surface from
            // gap.
            light = glm::mix(gap, light, glm::smoothstep(0.15f, 0.85f, mask.At(x, y)));

            const glm::vec2 edge = outline.Slope(x, y);
            const float steep = glm::length(edge) + 0.0001f;
            // The blurred outline rises inwards, so the minus picks the edges that face the light.
            // The small number added above prevents a division by zero where the outline is flat.
            const float turned = std::max(0.0f, -glm::dot(edge / steep, toLight2 / away));
            // The rim light keeps to a thin band: at a scale of 1 and a size of 400 it fades
            // between 0.8 and 5.2 pixels from the border.
            const float thin =
                1 - glm::smoothstep(0.8f * stage.Scale(), (1.6f + 0.009f * size), border.At(x, y));
            light += stage.LightColour * std::pow(turned, 1.3f) * thin * rim * 0.95f;

            // Haze comes after all the light, so that gloss and rim fade with the distance as
            // well.
            light = Mix(light, stage.Haze, depth);
            stage.Paint.Over(x, y, light, cover);
        }
}
