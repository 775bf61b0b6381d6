/*
 * Renders a scene of rays to a picture. Render sends several rays through each pixel, Sight gives
 * their directions, and Painter finds what each meets and lights it. Painter reckons in linear
 * light and returns to display colours at the end, except for the look of the game, which works on
 * display colours throughout. One seed per sample ties the steps together: it picks the sample's
 * part of the light, so that the average over a pixel gives soft shadows.
 */
#include "figures/picture/Studio.h"

#include "figures/kit/Light.h"
#include "figures/kit/Parallel.h"
#include "figures/kit/Shape.h"

#include <cmath>

using glm::vec3;

namespace {
// Negative parts are cut to 0 first, as pow of a negative number with a broken exponent is not a
// number.
art::Light ToLight(Colour display) { return glm::pow(glm::max(display.Parts(), vec3(0)), vec3(2.2f)); }
art::Light Blend(art::Light a, art::Light b, float share) { return a + (b - a) * share; }

// Strong light fades a little towards white, so that colours don't turn garish.
Colour ToDisplay(art::Light light) {
    // The small floor keeps black from dividing by zero below.
    float peak = std::max({light.x, light.y, light.z, 1e-5f});
    // Up to 0.6 light stays as it is; above, it nears 1 without reaching a hard edge. A peak of
    // 1.0 becomes about 0.85. All parts are scaled alike, so the hue holds.
    float kept = peak <= 0.6f ? peak : 0.6f + 0.4f * (1 - std::exp(-(peak - 0.6f) / 0.4f));
    art::Light colour = light * (kept / peak);
    float fade = 0.16f * glm::smoothstep(0.4f, 1.6f, peak);
    return Colour(glm::pow(Blend(colour, art::Light(kept), fade), vec3(1 / 2.2f)));
}

class Painter {
  public:
    // Keeps references to both arguments, so they must outlive the painter.
    Painter(const Rays& scene, const Lighting& light) : _scene(scene), _light(light) {
        _key = glm::normalize(light.Key);
        _rim = glm::normalize(light.Rim);
    }

    // Returns false if the ray meets nothing.
    bool Paint(vec3 from, vec3 along, unsigned seed, Colour& result, Colour behind) const {
        Rays::Hit hit = _scene.Nearest(from, along);
        // Distance along the ray to the ground at height 0; 1e9 stands for no ground.
        float floor = _light.Ground && along.y < 0 ? -from.y / along.y : 1e9f;
        if (!hit.Face && floor > 1e8f) return false;
        if (floor < hit.Distance) {
            vec3 at = from + along * floor;
            float away = glm::length(glm::vec2(at.x, at.z));
            float lit = Lit(at + vec3(0, 0.002f, 0), vec3(0, 1, 0), seed);
            float blocked = 0;
            // Four short rays look for things close above, which darkens the ground around feet.
            // If all are blocked, 0.2 of the sky's light is left. Beyond 1.8 from the origin they
            // are spared.
            for (int i = 0; i < 4 && away < 1.8f; ++i)
                blocked += _scene.Blocked(at + vec3(0, 0.002f, 0),
                                          Spread(vec3(0, 1, 0), i, 4, Chance(seed, 77)), 0.6f);
            art::Light tint = ToLight(_light.GroundTint);
            art::Light colour =
                tint * (_light.Sky * (1 - blocked * 0.2f) + _light.KeyTint * (lit * std::max(_key.y, 0.0f)));
            // The ground fades into the scene behind it between 1.2 and 3.2 from the origin, so no
            // horizon shows.
            result = Mix(ToDisplay(colour), behind, glm::smoothstep(1.2f, 3.2f, away));
            return true;
        }
        vec3 at = from + along * hit.Distance;
        if (_light.Game) {
            result = AsInGame(hit, at, along);
            return true;
        }
        art::Light tint = ToLight(hit.Tint());
        art::Light colour = tint * 2.2f;
        if (!hit.Face->Glow) {
            vec3 n = hit.Normal();
            // A smoothed normal can point away from the eye at an outline. Taking off 1.02 times
            // its part along the ray turns it just back: 0.3 becomes -0.006.
            if (glm::dot(n, along) > 0) n = glm::normalize(n - along * (glm::dot(n, along) * 1.02f));
            // Surfaces that look a little away from the light still get some of it, so that its edge is soft.
            float wrap = std::max((glm::dot(n, _key) + 0.25f) / 1.25f, 0.0f);
            // Faces that look away from the light are dark already: testing them for shadows too would leave
            // spots at the edge of the light.
            vec3 flat = glm::normalize(glm::cross(hit.Face->U, hit.Face->V));
            // The true normal of the face, on the side of the eye, whichever way its corners run.
            if (glm::dot(flat, along) > 0) flat = -flat;
            bool turned = glm::dot(flat, _key) < 0.05f;
            // The start is lifted off the face by 0.01, or the face could shade itself.
            float key = wrap * (_light.Shadows && !turned ? Lit(at + flat * 0.01f, n, seed) : 1);
            art::Light ambient = Blend(_light.Floor, _light.Sky, n.y * 0.5f + 0.5f);
            // Near 0 where the surface faces the eye and 1 at the outline, so the rim light stays
            // on the edges.
            float edge = std::pow(1 - std::max(-glm::dot(n, along), 0.0f), 3.0f);
            float rim = edge * std::max(glm::dot(n, _rim) * 0.7f + 0.3f, 0.0f);
            vec3 half = glm::normalize(_key - along);
            float shine = std::pow(std::max(glm::dot(n, half), 0.0f), 24.0f) * 0.10f * key;
            // The 0.08 lets even black surfaces catch some rim light.
            colour = tint * (ambient + _light.KeyTint * key) + _light.RimTint * rim * (tint + 0.08f) +
                     _light.KeyTint * shine;
        }
        result = ToDisplay(colour);
        if (_light.FogFar > 0) {
            // Fog mixes display colours, after the light has been converted. The ground above has
            // returned already and gets none.
            float share =
                glm::clamp((hit.Distance - _light.FogNear) / (_light.FogFar - _light.FogNear), 0.0f, 1.0f);
            result = Mix(result, _light.Fog, share);
        }
        return true;
    }

  private:
    Colour AsInGame(const Rays::Hit& hit, vec3 at, vec3 along) const {
        static const vec3 sun = glm::normalize(vec3(0.45f, 0.78f, -0.43f));
        Colour colour = hit.Tint();
        if (!hit.Face->Glow) {
            vec3 n = hit.Normal();
            Colour sky = _light.Ambient * Colour(0.94f, 1, 1.08f),
                   floor = _light.Ambient * Colour(0.62f, 0.52f, 0.46f);
            Colour light = Mix(floor, sky, n.y * 0.5f + 0.5f) +
                           _light.Sun * std::max((glm::dot(n, sun) + 0.25f) / 1.25f, 0.0f);
            float edge = 1 - std::max(-glm::dot(n, along), 0.0f);
            colour *= light + sky * (edge * edge * edge * (n.y * 0.9f + 0.8f));
            // Shadows fall just on level faces close to height 0 that belong to owner 0. The ray
            // starts 0.03 higher, clear of the face itself.
            if (at.y < 0.02f && n.y > 0.9f && hit.Face->Owner == 0 &&
                _scene.Shaded(at + vec3(0, 0.03f, 0), sun))
                colour = Mix(colour, Colour(0.05f, 0.04f, 0.12f), 0.42f);
        }
        // A FogFar of 0 turns the fog off and also avoids the division.
        float share =
            _light.FogFar > 0
                ? glm::clamp((hit.Distance - _light.FogNear) / (_light.FogFar - _light.FogNear), 0.0f, 1.0f)
                : 0;
        return Mix(Colour(glm::min(colour.Parts(), vec3(1))), _light.Fog, share);
    }

    // Answers 0 or 1 for a single point of the light; half shadows come from averaging the samples
    // of a pixel.
    float Lit(vec3 at, vec3 normal, unsigned seed) const {
        if (glm::dot(normal, _key) <= -0.2f) return 0;
        // The samples of a pixel are spread evenly over the surface of the light.
        vec3 aside = Spread(_key, int(seed % Shares), Shares, Chance(seed / Shares, 6));
        return _scene.Blocked(at, glm::normalize(_key + aside * _light.Softness), 60) ? 0 : 1;
    }

    static constexpr int Shares = 16;

    const Rays& _scene;
    const Lighting& _light;
    vec3 _key{0}, _rim{0};
};
}  // namespace

Sight::Sight(const Camera& camera, float widthToHeight)
    : _forward(glm::normalize(camera.Target - camera.At)) {
    // View is the full angle from top to bottom. Up and right are scaled to half the picture's
    // size one unit away, so at 90 degrees `tall` is 1.
    float tall = std::tan(glm::radians(camera.View) / 2);
    vec3 right = glm::normalize(glm::cross(vec3(0, 1, 0), _forward));
    _up = glm::cross(_forward, right) * tall;
    _right = right * (tall * widthToHeight);
}

vec3 Sight::Through(float across, float down) const {
    // Maps 0 to 1 onto -1 to 1, with `down` reversed because up points upwards.
    return glm::normalize(_forward + _right * (across * 2 - 1) + _up * (1 - down * 2));
}

Picture Render(const Rays& scene, const Camera& camera, const Lighting& light, int width, int height,
               int samples, const std::function<Colour(float, float)>& behind) {
    Picture picture(width, height);
    Painter painter(scene, light);
    Sight sight(camera, float(width) / float(height));
    InParallel(height, [&](int y) {
        for (int x = 0; x < width; ++x) {
            Colour sum(0);
            for (int s = 0; s < samples * samples; ++s) {
                // Sixteen seeds to a pixel, over which the samples spread: with 4 by 4 they take
                // shares 0 to 15, with 3 by 3 shares 0, 1, 3, 5, 7, 8, 10, 12 and 14. More than 16
                // samples would share seeds.
                unsigned seed = unsigned((y * width + x) * 16 + s * 16 / (samples * samples));
                int row = s / samples;
                // Each sample is shifted by chance within its own cell of the pixel, which turns
                // jagged edges into fine noise.
                float u = (x + (float(s % samples) + Chance(seed, 1 + unsigned(s))) / samples) / width;
                float v = (y + (float(row) + Chance(seed, 2 + unsigned(s))) / samples) / height;
                // Asked for at every sample, even where the ray hits something, since the ground
                // fades into it. `behind` is called from within InParallel, so it must not change
                // shared state.
                Colour back = behind(u, v), colour;
                sum += painter.Paint(camera.At, sight.Through(u, v), seed, colour, back) ? colour : back;
            }
            picture.At(x, y) = sum / float(samples * samples);
        }
    });
    return picture;
}
