/*
 * Paints light into the vertex tints of a model in its rest pose. The parts that cast, and a floor
 * if asked for, go into one set of rays; then each vertex that doesn't glow is tested for how
 * closed in it is, whether the sun reaches it and which lamps do. The tints are overwritten, so a
 * second bake would add its light on top of the first.
 */
#include "figures/kit/Light.h"

#include "figures/kit/Parallel.h"
#include "figures/kit/Rays.h"

#include <cmath>

using glm::vec3;

// Walks a golden-angle spiral over a disc and lifts it onto the half sphere; `normal` must have
// length 1. With 48 directions, index 0 gives r = 0.10 and up = 0.99, close to the normal.
vec3 Spread(vec3 normal, int index, int count, float turn) {
    float share = (index + 0.5f) / count;
    float round = index * 2.39996323f + turn * 6.2831853f;
    float r = std::sqrt(share), up = std::sqrt(1 - share);
    // Takes x as the helper axis when the normal is nearly vertical, because the cross product
    // with y would be close to zero there.
    vec3 u = glm::normalize(glm::cross(std::abs(normal.y) < 0.9f ? vec3(0, 1, 0) : vec3(1, 0, 0), normal));
    vec3 v = glm::cross(normal, u);
    return u * (r * std::cos(round)) + v * (r * std::sin(round)) + normal * up;
}

void Bake(Model& model, const BakedLight& light) {
    Rays rays;
    std::vector<glm::mat4> places = model.Places(model.RestPose());
    for (size_t i = 0; i < model.Parts.size(); ++i)
        if (model.Parts[i].Casts) rays.Add(model.Parts[i].Skin, places[i], int(i));
    if (light.Ground) {
        Mesh floor;
        for (const vec3& p : {vec3(-9, 0, -9), vec3(9, 0, -9), vec3(9, 0, 9), vec3(-9, 0, 9)})
            floor.Vertices.push_back({p, vec3(0, 1, 0), Colour(1)});
        floor.Solid = {0, 2, 1, 0, 3, 2};
        rays.Add(floor, glm::mat4(1));
    }
    rays.Build();

    for (size_t i = 0; i < model.Parts.size(); ++i) {
        Mesh& mesh = model.Parts[i].Skin;
        std::vector<bool> glows(mesh.Vertices.size());
        for (uint32_t v : mesh.Glow) glows[v] = true;
        glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(places[i])));
        constexpr int blockSize = 256;
        // Rounded up: 600 vertices make 3 blocks, the last with 88. Blocks do not overlap, so no
        // two write the same tint.
        InParallel(int((mesh.Vertices.size() + blockSize - 1) / blockSize), [&](int block) {
            size_t end = std::min(mesh.Vertices.size(), size_t(block + 1) * blockSize);
            for (size_t k = size_t(block) * blockSize; k < end; ++k) {
                if (glows[k]) continue;
                Mesh::Vertex& v = mesh.Vertices[k];
                vec3 normal = glm::normalize(turn * v.Normal);
                // Starts a little above the surface, so that a ray doesn't hit the face it leaves.
                vec3 at = vec3(places[i] * glm::vec4(v.At, 1)) + normal * 0.006f;
                float blocked = 0;
                for (int s = 0; s < light.Samples; ++s)
                    blocked += rays.Blocked(at, Spread(normal, s, light.Samples, 0), light.Reach);
                // With a Strength of 0.8 and 24 of 48 samples blocked, open is 0.6.
                float open = 1 - light.Strength * blocked / light.Samples;
                Colour shade = Mix(light.Dark * 0.8f, Colour(1), open);
                if (light.Sun != vec3(0) && glm::dot(normal, light.Sun) > 0) {
                    float shadow = 0;
                    for (int s = 0; s < 16; ++s) {
                        vec3 to = glm::normalize(light.Sun + 0.12f * Spread(light.Sun, s, 16, 0));
                        shadow += rays.Blocked(at, to, 60);
                    }
                    shade *= Mix(Colour(1), Mix(light.Dark, Colour(1), 1 - light.SunShade), shadow / 16);
                }
                Colour glow(0);
                for (const BakedLight::Lamp& lamp : light.Lamps) {
                    vec3 to = lamp.At - at;
                    float distance = glm::length(to);
                    // Also skips a lamp exactly at this point, where the distance is 0, before the
                    // divisions below.
                    if (distance > lamp.Reach || glm::dot(to, normal) <= 0) continue;
                    if (rays.Blocked(at, to / distance, distance - 0.25f)) continue;
                    // Halfway to Reach, fade is 0.5, so a lamp straight ahead gives a quarter of
                    // its Glow.
                    float fade = 1 - distance / lamp.Reach;
                    float facing = 0.35f + 0.65f * glm::dot(to / distance, normal);
                    glow += lamp.Glow * (fade * fade * facing);
                }
                v.Tint = (v.Tint * (shade * light.Tone + glow) + glow * light.Haze).Clamped();
            }
        });
    }
}
