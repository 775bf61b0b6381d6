/*
 * Paints plates and fades pixel by pixel. For a plate, the form is drawn as a mask and turned into
 * the distance to its border, and outline, shadow, glow, ring, bevel and hollow all come from that
 * one distance. What lies behind the form is painted first and the lit surface over it. Distances
 * count enlarged pixels and are positive inside the form, so lengths from a description are
 * multiplied by the piece's scale before they meet.
 */
#include "pictures/parts/Plate.h"

#include "common/Noise.h"
#include "common/Plane.h"
#include "pictures/Shapes.h"
#include "pictures/Words.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

using art::Light;
using art::Mix;
using art::Plane;

namespace {

// The usual width of a part's outline, in pixels.
constexpr float Line = 2;

// An icon takes precedence over a path, and a path over the rounded rectangle. Each is written in
// pixels of the finished part, and the outer group enlarges it to the canvas.
Plane DrawForm(const Piece& piece, const Words& words) {
    const glm::vec2 size = glm::vec2(piece.Paint.Width, piece.Paint.Height) / piece.Scale;
    std::string form;
    if (words.Has("icon")) {
        const glm::vec2 at = words.Pair("at", size / 2.0f);
        // Icons are drawn in a square of 512 with its centre at 256. In a part of 64 by 64 the
        // usual size is 44.8, a factor of 0.0875. SVG applies the transforms from right to left:
        // the centre goes to the origin, then the icon is scaled or mirrored, turned, and put in
        // its place.
        const float width = words.Number("size", std::min(size.x, size.y) * 0.7f) / 512;
        const float push = piece.Pushed ? 2 : 0;
        form = fmt::format(
            R"svg(<g transform="translate({} {}) rotate({}) scale({} {}) translate(-256 -256)">{}</g>)svg",
            at.x, at.y + push, words.Number("turn", 0), words.Text("flip") == "yes" ? -width : width, width,
            piece.Silhouettes.Body(words.Text("icon")));
    } else if (words.Has("path")) {
        form = fmt::format(R"svg(<path fill="white" fill-rule="evenodd" d="{}"/>)svg", words.Text("path"));
    } else {
        // The usual inset equals the usual outline, so the outline just fits: a part of 64 by 64
        // holds a form of 60 by 60 with 2 pixels around it.
        const glm::vec2 inset = words.Pair("inset", glm::vec2(Line));
        const float round = words.Number("round", 10);
        form = fmt::format(R"svg(<rect fill="white" x="{}" y="{}" width="{}" height="{}" rx="{}"/>)svg",
                           inset.x, inset.y, size.x - 2 * inset.x, size.y - 2 * inset.y, round);
    }
    return piece.Silhouettes.DrawSvg(
        fmt::format(R"svg(<g transform="scale({})">{}</g>)svg", piece.Scale, form), piece.Paint.Width,
        piece.Paint.Height);
}

// The colour of a surface in the button's state: lighter or darker, and grey while the button is disabled.
Light InState(const Piece& piece, Light colour) {
    // The weights add up to 1, so a grey colour has itself as its grey.
    const float grey = glm::dot(colour, Light(0.25f, 0.6f, 0.15f));
    return glm::mix(colour, Light(grey * 0.75f + 0.01f), piece.Faded) * piece.Tone;
}

// Paints the form grown by `grow` in one colour, as outline, shadow or glow. `ring` leaves the middle free.
void PaintBehind(Piece& piece, const Plane& border, float ring, float grow, float soft, glm::vec2 shift,
                 Light colour, float amount) {
    // The added half makes a soft edge one pixel wide. With `grow` 2 at scale 2, a pixel 3 outside
    // the form is full, one 4 outside is half covered and one 5 outside is free.
    Plane spread(border.Width, border.Height);
    for (size_t i = 0; i < spread.Values.size(); ++i)
        spread.Values[i] = glm::clamp(border.Values[i] + grow * piece.Scale + 0.5f, 0.0f, 1.0f);
    // The ring grows inwards as well. Unlike `grow`, `ring` is already in enlarged pixels: a ring
    // of 8 with `grow` 2 at scale 2 ends around a distance of 12.
    if (ring > 0)
        for (size_t i = 0; i < spread.Values.size(); ++i)
            spread.Values[i] *= glm::clamp(ring + grow * piece.Scale + 0.5f - border.Values[i], 0.0f, 1.0f);
    if (soft > 0) spread = art::Blurred(spread, soft * piece.Scale / 2);
    for (int y = 0; y < spread.Height; ++y)
        for (int x = 0; x < spread.Width; ++x)
            piece.Paint.Over(x, y, colour, spread.Sample(glm::vec2(x, y) - shift * piece.Scale) * amount);
}

// Bevel and Ring are in enlarged pixels. A Ring above 0 turns the form into a frame of that width
// and replaces the bevel; a negative Raise makes the surface look sunken.
struct Edge {
    float Bevel;
    float Ring;
    float Raise;
};

// How the surface tilts outwards, from the distance to its border.
float Tilt(const Edge& edge, float inside) {
    // Across a ring the tilt runs from Raise to its opposite, like a round bar: with a ring of 8
    // it is Raise at 0, nothing at 4 and -Raise at 8.
    if (edge.Ring > 0) return edge.Raise * (1 - 2 * inside / edge.Ring);
    // A quarter of a cosine is steepest at the border and reaches 0 at the end of the bevel, so it
    // meets the flat middle without a step.
    return inside < edge.Bevel ? edge.Raise * std::cos(inside / edge.Bevel * 1.5708f) : 0;
}

}  // namespace

void PaintPlate(Piece& piece, const Words& words) {
    const Plane mask = DrawForm(piece, words);
    const Plane border = art::Distance(mask);
    const Light fill = words.Colour("fill", Light(0.2f)), end = words.Colour("to", fill * 0.6f);
    // The minimum keeps Tilt from dividing by zero when the bevel is 0. A pushed piece gets a
    // negative raise, which swaps its bright and dark sides.
    const Edge edge{std::max(0.1f, words.Number("bevel", 3) * piece.Scale),
                    words.Number("ring", 0) * piece.Scale,
                    words.Number("raise", 1) * (piece.Pushed ? -0.6f : 1)};
    const float gloss = words.Number("gloss", 0.25f), grain = words.Number("grain", 0);
    const float hollow = words.Number("hollow", 0), deep = words.Number("deep", 10) * piece.Scale;
    const float opacity = words.Number("opacity", 1), outline = words.Number("outline", Line);
    const glm::vec2 thread = words.Pair("thread", {9, 9});

    // Glow, shadow and outline go down in this order, each over the one before, and the surface
    // follows last.
    if (words.Has("glow"))
        PaintBehind(piece, border, edge.Ring, 1, words.Number("glow-size", 8), {0, 0},
                    words.Colour("glow", Light(1)), words.Number("glow-amount", 0.9f));
    // One number sets both softness and fall: a shadow of 10 lies 4.5 pixels lower than the form.
    if (const float drop = words.Number("shadow", 0); drop > 0)
        PaintBehind(piece, border, edge.Ring, 0, drop, {0, drop * 0.45f}, Light(0.002f, 0.003f, 0.005f),
                    0.75f);
    if (outline > 0)
        PaintBehind(piece, border, edge.Ring, outline, 0, {0, 0},
                    words.Colour("line", Light(0.004f, 0.005f, 0.008f)), opacity);

    // The plain distance has a crease halfway between two sides, where its slope jumps. Blurring
    // it first rounds the light there.
    const Plane smooth = art::Blurred(border, 1.2f);
    // Rows count downwards, so negative x and y point to the top left.
    const glm::vec3 toLight = glm::normalize(glm::vec3(-0.5f, -0.8f, 0.85f));
    const glm::vec3 half = glm::normalize(toLight + glm::vec3(0, 0, 1));
    // Narrowed to the rows in which the form covers at least half a pixel, so that the gradient
    // spans the form and not the canvas. The loops leave at least one row between them even if the
    // mask is empty, so the gradient never divides by zero.
    float top = 0, bottom = float(mask.Height);
    const auto row = [&](int y) {
        return *std::max_element(&mask.Values[size_t(y) * size_t(mask.Width)],
                                 &mask.Values[size_t(y) * size_t(mask.Width)] + mask.Width);
    };
    while (top < bottom - 1 && row(int(top)) < 0.5f) ++top;
    while (bottom > top + 1 && row(int(bottom) - 1) < 0.5f) --bottom;

    for (int y = 0; y < mask.Height; ++y)
        for (int x = 0; x < mask.Width; ++x) {
            const float inside = border.At(x, y);
            float cover = mask.At(x, y);
            if (edge.Ring > 0) cover *= glm::clamp(edge.Ring - inside + 0.5f, 0.0f, 1.0f);
            if (cover <= 0) continue;
            const glm::vec2 slope = smooth.Slope(x, y);
            // The slope points to where the distance grows, which is inwards, hence the minus. The
            // small addend keeps the division defined where the surface has no slope.
            const glm::vec2 outwards = -slope / (glm::length(slope) + 0.001f);
            const glm::vec3 normal =
                glm::normalize(glm::vec3(outwards * Tilt(edge, std::max(0.0f, inside)) * 1.2f, 1));
            // Divided by the light's own height, so that a flat surface gets exactly 1 and shows
            // its fill unchanged, as 0.12 + 0.88 is 1. A side turned away from the light falls
            // towards 0.12.
            const float day = std::max(0.0f, glm::dot(normal, toLight)) / toLight.z;
            // Back in pixels of the finished part, so that the grain keeps its size whatever the
            // scale is.
            const glm::vec2 at = glm::vec2(x, y) / piece.Scale;
            const float mark = (art::Rough(at / thread, 17, 4) - 0.5f) * 2;
            Light light = Mix(fill, end, (float(y) - top) / (bottom - top)) * (1 + mark * grain * 4);
            light = InState(piece, light * (0.12f + 0.88f * day * day));
            // The gloss is added after InState, which would turn it grey, so it applies tone and
            // fading itself. It appears on the bevel or ring but not on a flat middle.
            light += Light(1, 0.95f, 0.85f) * gloss * piece.Tone *
                     std::pow(std::max(0.0f, glm::dot(normal, half)), 28.0f) *
                     (edge.Ring > 0 || inside < edge.Bevel ? 0.5f : 0.0f) * (1 - piece.Faded * 0.7f);
            if (hollow > 0) {
                // The rim casts its shadow into the hollow, from the top left.
                const float wall = border.Sample(glm::vec2(x, y) - glm::vec2(0.25f, 0.45f) * deep);
                // Where the sampled point lies `deep` or more inside the form, the light stays as
                // it is. Where it lies 0.3 of that or more outside, the light drops to 1 - hollow.
                light *= 1 - hollow * (1 - glm::smoothstep(-0.3f * deep, deep, wall));
            }
            piece.Paint.Over(x, y, light, cover * opacity * (1 - 0.15f * piece.Faded));
        }
}

void PaintFade(Piece& piece, const Words& words) {
    const glm::vec2 size(piece.Paint.Width, piece.Paint.Height);
    const glm::vec2 from = words.Pair("from", {0, 0}), to = words.Pair("to", {0, 1});
    const Light colour = words.Colour("colour", Light(0.002f, 0.003f, 0.005f));
    const float amount = words.Number("amount", 1), bend = words.Number("bend", 1);
    const bool round = words.Text("kind") == "round";
    for (int y = 0; y < piece.Paint.Height; ++y)
        for (int x = 0; x < piece.Paint.Width; ++x) {
            const glm::vec2 at = (glm::vec2(x, y) + 0.5f) / size;
            // The position between `from`, which is 0 and has the full colour, and `to`, which is
            // 1 and has none. Both are fractions of the part. If they are equal, the minimum
            // avoids a division by zero and the whole part gets the full colour.
            float along = glm::dot(at - from, to - from) / std::max(0.0001f, glm::dot(to - from, to - from));
            // A round fade ignores `from` and `to`. It reaches 1 at the middle of each side; the
            // corners come to about 1.41, which smoothstep limits to 1.
            if (round) along = glm::length(at - 0.5f) * 2;
            along = glm::smoothstep(0.0f, 1.0f, along);
            piece.Paint.Over(x, y, colour, amount * std::pow(1 - along, bend));
        }
}
