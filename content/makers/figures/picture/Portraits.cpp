#include "figures/picture/Portraits.h"

#include "figures/picture/Backdrop.h"
#include "figures/picture/Studio.h"

#include <cmath>

using glm::vec3;

std::vector<glm::mat4> PlacesAt(const Model& model, const std::string& name, float time) {
    const Clip* clip = model.FindClip(name);
    return model.Places(
        clip ? clip->Poses[std::min(size_t(std::lround(time * Clip::Rate)), clip->Poses.size() - 1)]
             : model.RestPose());
}

Rays Posed(const Model& model, const std::string& name, float time) {
    const std::vector<glm::mat4> places = PlacesAt(model, name, time);
    Rays rays;
    for (size_t i = 0; i < model.Parts.size(); ++i) rays.Add(model.Parts[i].Skin, places[i]);
    rays.Build();
    return rays;
}

Picture Portray(const Figure& figure, const Portrait& portrait, int size, bool pale) {
    Rays rays = Posed(figure.Solid, portrait.Clip, portrait.Time);
    Lighting light;
    vec3 view = glm::normalize(portrait.At - portrait.From),
         right = glm::normalize(glm::cross(vec3(0, 1, 0), view));
    // Light from above on the left, a glow of the scene from behind on the right.
    light.Key = -view * 0.75f - right * 0.75f + vec3(0, 0.75f, 0);
    light.KeyTint = art::Light(1.0f, 0.92f, 0.80f) * 1.75f;
    light.Rim = view * 0.9f + right * 0.8f + vec3(0, 0.5f, 0);
    light.RimTint = Mix(portrait.Near, Colour(1), 0.35f).Parts() * 2.6f;
    light.Softness = 0.16f;
    Camera camera{portrait.From, portrait.At, portrait.View};
    Picture picture = Render(rays, camera, light, size, size, size > 300 ? 4 : 3,
                             [&](float u, float v) { return Backdrop(portrait, u, v); });
    if (!pale) return picture;
    // Screens tint a pale portrait with the colour of a class: the portrait keeps its light and dark, but
    // little of its own hue.
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            Colour& c = picture.At(x, y);
            float grey = glm::dot(c.Parts(), vec3(0.30f, 0.59f, 0.11f));
            c = Colour(glm::pow(Mix(Colour(grey), c, 0.30f).Parts(), vec3(0.84f)));
            c = Mix(c, Colour(glm::smoothstep(0.0f, 1.0f, c.Parts())), 0.5f) * 0.88f + Colour(0.12f);
        }
    return picture;
}
