#include "figures/Sheets.h"

#include "figures/picture/Portraits.h"
#include "figures/picture/Studio.h"

#include <cmath>
#include <glm/gtc/matrix_transform.hpp>

using glm::vec3;

namespace sheets {
namespace {
// Lowest and highest point, and how far it reaches to the side.
vec3 Extent(const Model& model) {
    vec3 extent(0);
    std::vector<glm::mat4> places = model.Places(model.RestPose());
    for (size_t i = 0; i < model.Parts.size(); i++)
        for (const Mesh::Vertex& v : model.Parts[i].Skin.Vertices) {
            vec3 p(places[i] * glm::vec4(v.At, 1));
            extent = glm::max(extent, vec3(std::max(std::abs(p.x), std::abs(p.z)), p.y, 0));
        }
    return extent;
}
}  // namespace

Picture Shot(const Model& model, const std::string& clip, float time, int size, vec3 from, float reach,
             int samples) {
    Rays rays = Posed(model, clip, time);
    Lighting light;
    light.Ground = true;
    light.Key = {-0.35f, 0.80f, 0.50f};
    light.Rim = {0.7f, 0.4f, -0.7f};
    vec3 target(0, reach * 0.40f, 0);
    Camera camera{target + glm::normalize(from) * reach * 3.2f, target, 24};
    return Render(rays, camera, light, size, size, samples,
                  [](float, float v) { return Mix(palette::Steel * 1.05f, palette::Slate, v); });
}

Picture Clips(const Model& model) {
    constexpr int columns = 8, size = 220;
    Picture sheet(columns * size, int(model.Clips.size()) * size);
    vec3 extent = Extent(model);
    float reach = std::max({extent.y * 1.25f, extent.x * 1.7f, 1.6f});
    for (size_t row = 0; row < model.Clips.size(); row++) {
        const Clip& clip = model.Clips[row];
        for (int i = 0; i < columns; i++) {
            float time = clip.Length() * i / (clip.Loops ? columns : columns - 1);
            // The blow itself is one of the poses.
            if (clip.Strike > 0 && std::abs(time - clip.Strike) <= clip.Length() / (columns - 1) / 2)
                time = clip.Strike;
            vec3 from = clip.Name == "run" ? vec3(-1, 0.35f, 0.25f) : vec3(-0.75f, 0.55f, 0.9f);
            sheet.Put(Shot(model, clip.Name, time, size, from, reach, 2), i * size, int(row) * size);
            sheet.Label(clip.Name + " " + std::to_string(time).substr(0, 4), i * size + 6,
                        int(row) * size + 6, palette::Mist);
        }
    }
    return sheet;
}

Picture Parade(const std::vector<const Model*>& models, int columns, int size) {
    int rows = (int(models.size()) + columns - 1) / columns;
    Picture sheet(columns * size, rows * size, palette::Slate);
    for (int i = 0; i < int(models.size()); i++) {
        const Model& model = *models[size_t(i)];
        vec3 extent = Extent(model);
        int x = i % columns * size, y = i / columns * size;
        sheet.Put(Shot(model, "idle", 0, size, {-0.45f, 0.40f, 0.9f},
                       std::max({extent.y, extent.x * 1.5f, 1.2f}), 3),
                  x, y);
        sheet.Label(model.Name + "  " + std::to_string(model.TriangleCount()), x + 8, y + 8, palette::Mist,
                    size > 300 ? 2 : 1);
    }
    return sheet;
}

Picture Battle(const Board& board, const std::vector<const Model*>& figures, float turn, int width) {
    Rays rays;
    std::vector<glm::mat4> places = board.Solid.Places(board.Solid.RestPose());
    for (size_t i = 0; i < places.size(); i++) rays.Add(board.Solid.Parts[i].Skin, places[i]);
    // Two sides face each other, one tile or more apart.
    const int tiles[][2] = {{3, 3}, {5, 2}, {6, 4}, {8, 3}, {4, 5},  {5, 7},
                            {7, 6}, {8, 8}, {3, 7}, {9, 5}, {10, 7}, {2, 5}};
    for (size_t n = 0; n < figures.size() && n < std::size(tiles); n++) {
        const Model& figure = *figures[n];
        vec3 at(2 * tiles[n][0] - board.SizeX + 1, 0, 2 * tiles[n][1] - board.SizeY + 1);
        float facing = tiles[n][1] > 4 ? 180.0f : 0.0f;
        glm::mat4 place = glm::rotate(glm::translate(glm::mat4(1), at), glm::radians(facing), vec3(0, 1, 0));
        std::vector<glm::mat4> parts = figure.Places(figure.RestPose());
        for (size_t i = 0; i < parts.size(); i++)
            rays.Add(figure.Parts[i].Skin, place * parts[i], int(n) + 1);
    }
    rays.Build();
    Lighting light;
    light.Game = true;
    light.Ambient = board.Ambient * board.AmbientIntensity;
    light.Fog = board.Fog;
    light.FogNear = board.FogNear;
    light.FogFar = board.FogFar;
    float r = glm::radians(turn);
    Camera camera{vec3(-std::sin(r) * 15.5f, 16, -std::cos(r) * 15.5f), vec3(std::sin(r), 0, std::cos(r)),
                  38};
    return Render(rays, camera, light, width, width * 9 / 16, 2, [&](float, float) { return board.Fog; });
}

Picture Wall(const std::vector<Picture>& pictures, int columns) {
    int width = pictures[0].Width(), height = pictures[0].Height(),
        rows = (int(pictures.size()) + columns - 1) / columns;
    Picture wall(columns * width, rows * height, palette::Slate);
    for (int i = 0; i < int(pictures.size()); i++)
        wall.Put(pictures[size_t(i)], i % columns * width, i / columns * height);
    return wall;
}
}  // namespace sheets
