/*
 * Draws a posed model by casting rays at it, twice the width of the square: colours on the left,
 * surface directions on the right. View first projects the posed vertices to find the square they
 * fill, then turns places of that square back into rays. Both must use the same clip and time, or
 * the model would not fit its frame.
 */
#include "figures/picture/Scissors.h"

#include "figures/kit/Parallel.h"
#include "figures/picture/Portraits.h"

#include <cmath>

using glm::vec2;
using glm::vec3;

namespace {

// The camera, 9 units away, and the square of its picture that the model fills.
struct View {
    View(const Model& model, const art::Cutout& wanted) {
        constexpr float away = 9;
        const float turn = glm::radians(wanted.Look), above = glm::radians(wanted.Above);
        const vec3 back(std::sin(turn) * std::cos(above), std::sin(above), std::cos(turn) * std::cos(above));
        Forward = -back;
        Right = glm::normalize(glm::cross(vec3(0, 1, 0), Forward));
        Up = glm::cross(Forward, Right);
        Eye = vec3(0, 1, 0) + back * away;
        // Low and high start the wrong way round, so the first vertex sets both.
        vec2 low(1e9f), high(-1e9f);
        const std::vector<glm::mat4> places = PlacesAt(model, wanted.Clip, wanted.Time);
        for (size_t i = 0; i < places.size(); ++i)
            for (const Mesh::Vertex& vertex : model.Parts[i].Skin.Vertices) {
                const vec3 way = vec3(places[i] * glm::vec4(vertex.At, 1)) - Eye;
                // Dividing by the depth gives the place on a plane one unit before the eye, the
                // same plane on which Through builds its rays.
                const vec2 at = vec2(glm::dot(way, Right), glm::dot(way, Up)) / glm::dot(way, Forward);
                low = glm::min(low, at);
                high = glm::max(high, at);
            }
        Middle = (low + high) / 2.0f;
        // The longer side sets the square, with a margin of one percent, so the model isn't
        // stretched.
        Half = std::max(high.x - low.x, high.y - low.y) / 2 * 1.01f;
    }
    // The direction of the ray through a place of the picture, from -1 to 1 across and down.
    vec3 Through(vec2 at) const {
        const vec2 place = Middle + vec2(at.x, -at.y) * Half;
        return glm::normalize(Forward + Right * place.x + Up * place.y);
    }

    vec3 Eye{0}, Forward{0}, Right{0}, Up{0};
    vec2 Middle{0};
    float Half = 1;
};

}  // namespace

art::Canvas CutOut(const Model& model, const art::Cutout& wanted) {
    constexpr int size = art::Cutout::Pixels, samples = 2;
    // Without this a misspelt clip would quietly give the rest pose. A model that has no clips at
    // all may be drawn at rest.
    if (!model.Clips.empty() && !model.FindClip(wanted.Clip))
        throw std::runtime_error(model.Name + " has no clip \"" + wanted.Clip + "\"");
    const Rays rays = Posed(model, wanted.Clip, wanted.Time);
    const View view(model, wanted);
    art::Canvas canvas(size * 2, size);
    InParallel(size, [&](int y) {
        for (int x = 0; x < size; ++x) {
            vec3 colour(0), normal(0);
            int hits = 0;
            for (int i = 0; i < samples * samples; ++i) {
                const vec2 off = (vec2(i % samples, i / samples) + 0.5f) / float(samples);
                const vec3 along = view.Through((vec2(x, y) + off) / float(size) * 2.0f - 1.0f);
                const Rays::Hit hit = rays.Nearest(view.Eye, along);
                if (!hit.Face) continue;
                ++hits;
                const vec3 tint = hit.Tint().Parts();
                for (int c = 0; c < 3; ++c) colour[c] += art::ToLight(std::min(tint[c], 1.0f));
                // A glowing surface has no direction: it is not lit.
                if (hit.Face->Glow) continue;
                vec3 up = hit.Normal();
                // Turned towards the eye, so that the back of a thin face gives a direction too.
                if (glm::dot(up, along) > 0) up = -up;
                // In the camera's own axes: x to the right, y down the picture, z towards the eye.
                normal += vec3(glm::dot(up, view.Right), -glm::dot(up, view.Up), -glm::dot(up, view.Forward));
            }
            if (!hits) continue;
            // The share of samples that hit becomes the alpha. Colours are averaged over the hits
            // alone, so edges don't darken: with one hit of four the colour is whole and the cover
            // 0.25.
            const float cover = float(hits) / (samples * samples);
            canvas.At(x, y) = glm::vec4(colour / float(hits), cover);
            // Moves -1 to 1 into 0 to 1. Where all hits glow, the sum is zero and the pixel holds
            // 0.5 throughout, which means no direction.
            canvas.At(size + x, y) = glm::vec4(normal / float(hits) * 0.5f + 0.5f, cover);
        }
    });
    return canvas;
}
