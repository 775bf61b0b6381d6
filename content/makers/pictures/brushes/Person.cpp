/*
 * Places a cutout figure in the scene and lights it to match. Body resamples the figure's colours
 * and surface directions into two canvases as large as the stage, so that the same x and y mean
 * the same spot in both and in stage.Paint. PaintPerson then goes over the picture once: it adds a
 * halo, darkens the background beside the figure, and lays the newly lit figure over it. Whatever
 * should lie behind the figure has to be painted first.
 */
#include "common/Cutout.h"
#include "common/Plane.h"
#include "pictures/Brushes.h"
#include "pictures/Stage.h"
#include "pictures/Words.h"

#include <algorithm>
#include <cmath>

using art::Canvas;
using art::Light;
using art::Mix;
using glm::vec2;
using glm::vec3;
using glm::vec4;

namespace {

// The colours and surface directions of a cutout, moved to its place on the stage.
struct Body {
    // Facing starts as a copy of the unpainted Paint, so Paint has to stay declared before it.
    Body(const Stage& stage, const Words& words)
        : Paint(stage.Paint.Width, stage.Paint.Height), Facing(Paint) {
        const Canvas cut = art::ReadPng(stage.Cutouts / art::Cutout(words.Node()).FileName());
        const vec2 middle = words.Pair("at", {256, 256});
        const float size = words.Number("size", 380), turn = glm::radians(words.Number("turn", 0));
        const float flip = words.Text("flip") == "yes" ? -1.0f : 1.0f;
        const float fine = float(art::Cutout::Pixels) / (size * stage.Scale());
        // Takes more samples the more the cutout is shrunk: with 2 cutout pixels to a stage pixel,
        // ceil(2.8) = 3, so 9 samples. The limits are 4 and 25.
        const int samples = std::clamp(int(std::ceil(fine * 1.4f)), 2, 5);
        // Large enough for the cutout's square at any rotation.
        const vec2 reach(size * 0.71f), low = (middle - reach) * stage.Scale(),
                                        high = (middle + reach) * stage.Scale();
        for (int y = std::max(0, int(low.y)); y < std::min(Paint.Height, int(high.y) + 1); ++y)
            for (int x = std::max(0, int(low.x)); x < std::min(Paint.Width, int(high.x) + 1); ++x)
                for (int i = 0; i < samples * samples; ++i) {
                    const vec2 off = (vec2(i % samples, i / samples) + 0.5f) / float(samples);
                    const vec2 way = ((vec2(x, y) + off) / stage.Scale() - middle) / size;
                    // Goes backwards, from the stage to the cutout, by undoing the turn and then
                    // the flip. That way no stage pixel inside the figure is left out.
                    const vec2 at(flip * (way.x * std::cos(turn) + way.y * std::sin(turn)),
                                  way.y * std::cos(turn) - way.x * std::sin(turn));
                    const glm::ivec2 from((at + 0.5f) * float(art::Cutout::Pixels));
                    // Points outside the cutout's square are dropped before their index is used.
                    if (std::max(std::abs(at.x), std::abs(at.y)) >= 0.5f) continue;
                    const vec4 colour = cut.At(from.x, from.y);
                    if (colour.w <= 0) continue;
                    // The directions lie in the same image, to the right of the colours. They are
                    // stored from 0 to 1, so 0.5 means 0.
                    vec3 facing = vec3(cut.At(art::Cutout::Pixels + from.x, from.y)) * 2.0f - 1.0f;
                    // A mirrored figure also faces the other way. This must come before the turn,
                    // which then rotates the direction just as the figure itself is rotated.
                    facing.x *= flip;
                    const vec2 across(std::cos(turn), std::sin(turn));
                    facing = {facing.x * across.x - facing.y * across.y,
                              facing.x * across.y + facing.y * across.x, facing.z};
                    const float share = 1.0f / float(samples * samples);
                    // Missed samples still count in the share, so pixels on the outline get
                    // partial cover. Weighting by cover keeps the colour of transparent pixels
                    // from bleeding in.
                    Paint.At(x, y) += vec4(Light(colour) * colour.w, colour.w) * share;
                    Facing.At(x, y) += vec4(facing * colour.w, 0) * share;
                }
    }
    art::Plane Cover() const {
        art::Plane cover(Paint.Width, Paint.Height);
        for (size_t i = 0; i < cover.Values.size(); ++i) cover.Values[i] = Paint.Pixels[i].w;
        return cover;
    }

    Canvas Paint;   // multiplied by the cover
    Canvas Facing;  // where the surface faces: right, down, to the viewer; zero for glowing parts
};

}  // namespace

void PaintPerson(Stage& stage, const Words& words) {
    const Body person(stage, words);
    const art::Plane cover = person.Cover();
    // The same word and default as in Body, but in pixels; the two defaults have to agree, or blur
    // and shadow no longer fit the figure.
    const float size = words.Number("size", 380) * stage.Scale();
    const float halo = words.Number("halo", 0), depth = words.Number("depth", 0),
                key = words.Number("key", 1);
    const float rim = words.Number("rim", 1), shade = words.Number("shadow", 0.45f);
    // The default lies far below the picture, so nothing fades.
    const vec2 fade = words.Pair("fade", {9999, 9999});
    const Light haloColour = words.Colour("halo-colour", stage.LightColour);
    // One colour for the whole figure: a ghost, a copy in ink, a shadow.
    const Light dye = words.Colour("colour", Light(0));
    // Without a colour word the share is 0, and the black default of the dye has no effect.
    const float dyed = words.Has("colour") ? words.Number("dyed", 1) : 0;
    // Comes before the loop, so that the figure is painted over its own shadow.
    if (words.Text("stands") == "yes") PaintFootShadow(stage, cover);
    const art::Plane soft = art::Blurred(cover, 0.04f * size), wide = art::Blurred(cover, 0.08f * size);
    // Draws the light's colour 45 percent towards its grey, so that the figure keeps more of its
    // own colours.
    const Light sun = glm::mix(stage.LightColour, Light(glm::dot(stage.LightColour, Light(0.33f))), 0.45f);
    const Light fill = stage.Shade * 1.2f + stage.Haze * 0.75f;

    for (int y = 0; y < stage.Paint.Height; ++y)
        for (int x = 0; x < stage.Paint.Width; ++x) {
            const vec2 at = stage.Place(x, y), toLight = stage.Light - at;
            const float away = glm::length(toLight) + 1;
            const float stands = 1 - glm::smoothstep(fade.x, fade.y + 0.01f, at.y);
            vec4& pixel = stage.Paint.At(x, y);
            if (halo > 0) pixel += vec4(haloColour * wide.At(x, y) * halo, 0);
            if (shade > 0) {
                // Looks up the figure's cover a little towards the light, so the dark seam falls
                // on the side away from it.
                const float dark = soft.Sample(vec2(x, y) + toLight / away * 0.03f * size) * shade * stands;
                pixel = vec4(Light(pixel) * (1 - dark), pixel.w);
            }
            const vec4 paint = person.Paint.At(x, y);
            // Pixels outside the figure end here, with halo and shadow already applied. It also
            // keeps the divisions by the cover below away from zero.
            if (paint.w <= 0.002f) continue;
            Light own = Light(paint) / paint.w;
            // Replaces the colour but keeps light and dark: black becomes 0.35 of the dye, a
            // middle grey 1.15 times the dye.
            own = glm::mix(own, dye * (0.35f + 1.6f * glm::dot(own, Light(0.3f, 0.6f, 0.1f))), dyed);
            const vec3 facing = vec3(person.Facing.At(x, y)) / paint.w;
            Light light = own * 1.9f;
            // Glowing parts have no direction and keep their own light from above, whatever the
            // scene. The limit also keeps near-zero directions out of normalize.
            if (glm::length(facing) > 0.4f) {
                const vec3 normal = glm::normalize(facing);
                // The light is moved 0.6 towards the viewer, so that surfaces facing the viewer
                // are not left dark.
                const float lit = glm::dot(normal, glm::normalize(vec3(toLight / away, 0.6f)));
                const float reach = 0.65f + 0.75f * std::exp(-away / 300);
                // Since y points down, a surface facing up gets 1.2 times the fill and one facing
                // down 0.3 times.
                light = own * (fill * (0.75f - 0.45f * normal.y) +
                               sun * (glm::smoothstep(-0.1f, 0.95f, lit) * reach * key * 1.7f));
                // Light from behind runs along the edges that turn to it.
                const float edge = std::pow(1 - std::clamp(normal.z, 0.0f, 1.0f), 2.2f);
                const float turned = std::max(0.0f, glm::dot(vec2(normal), toLight / away));
                // The 0.12 lets even black clothes show a bright rim.
                light += stage.LightColour * (own + 0.12f) * (edge * turned * rim * 1.5f);
            }
            // Depth mixes in haze for distant figures, while the fade thins the cover, so that the
            // background shows through.
            stage.Paint.Over(x, y, Mix(light, stage.Haze, depth), paint.w * stands);
        }
}
