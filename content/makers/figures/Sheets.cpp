/*
 * Renders models into pictures that are compared by eye, and measures how far figures differ in
 * colour from the ground they stand on. Clips and Parade measure a model with Extent, derive the
 * camera's reach from that and paste one Shot for each tile into a sheet. Battle and Contrasts
 * place figures on a board through a Scene, which gathers all triangles once and then only answers
 * questions. Contrasts sends its scenes through Means, which renders a picture and casts the same
 * rays again to learn what each pixel shows.
 */
#include "figures/Sheets.h"

#include "figures/picture/Portraits.h"
#include "figures/picture/Studio.h"

#include <cmath>
#include <glm/gtc/matrix_transform.hpp>

using glm::vec3;

namespace sheets {
namespace {
// x: how far the model reaches from its middle to any side; y: its height.
vec3 Extent(const Model& model) {
    // Starting at zero means that height counts from the ground and that a model without vertices
    // gets a zero extent. The callers' lower limits on reach keep the camera away from the target
    // even then.
    vec3 extent(0);
    std::vector<glm::mat4> places = model.Places(model.RestPose());
    for (size_t i = 0; i < model.Parts.size(); ++i)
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
    // Target height and camera distance both scale with `reach`, so a model twice as large fills
    // the same share of the picture. Only the direction of `from` counts, but it must not be zero,
    // since it is normalised.
    vec3 target(0, reach * 0.40f, 0);
    Camera camera{target + glm::normalize(from) * reach * 3.2f, target, 24};
    return Render(rays, camera, light, size, size, samples,
                  [](float, float v) { return Mix(palette::Steel * 1.05f, palette::Slate, v); });
}

Picture Clips(const Model& model) {
    constexpr int columns = 8, size = 220;
    Picture sheet(columns * size, int(model.Clips.size()) * size);
    vec3 extent = Extent(model);
    // One reach serves all clips, so the figure keeps its size from tile to tile. With a height of
    // 1.8 and a half width of 0.6 it is max(2.25, 1.02, 1.6) = 2.25.
    float reach = std::max({extent.y * 1.25f, extent.x * 1.7f, 1.6f});
    for (size_t row = 0; row < model.Clips.size(); ++row) {
        const Clip& clip = model.Clips[row];
        for (int i = 0; i < columns; ++i) {
            // The end of a looping clip equals its start, so it is divided by 8 and the end is
            // left out: 0.8 s gives 0, 0.1 to 0.7. Another clip is divided by 7, so that the last
            // tile shows its end.
            float time = clip.Length() * i / (clip.Loops ? columns : columns - 1);
            // The blow itself is one of the poses.
            if (clip.Strike > 0 && std::abs(time - clip.Strike) <= clip.Length() / (columns - 1) / 2)
                time = clip.Strike;
            vec3 from = clip.Name == "run" ? vec3(-1, 0.35f, 0.25f) : vec3(-0.75f, 0.55f, 0.9f);
            sheet.Put(Shot(model, clip.Name, time, size, from, reach, 2), i * size, int(row) * size);
            // The time is cut, not rounded: "0.428571" becomes "0.42".
            sheet.Label(clip.Name + " " + std::to_string(time).substr(0, 4), i * size + 6,
                        int(row) * size + 6, palette::Mist);
        }
    }
    return sheet;
}

Picture Parade(const std::vector<const Model*>& models, int columns, int size) {
    // Rounds up, so that a last row that is only partly filled still gets its place: 10 models in
    // 4 columns need 13 / 4 = 3 rows.
    int rows = (int(models.size()) + columns - 1) / columns;
    Picture sheet(columns * size, rows * size, palette::Slate);
    for (int i = 0; i < int(models.size()); ++i) {
        const Model& model = *models[size_t(i)];
        // Each model gets a reach of its own, so small and large ones fill their tiles alike.
        // Sizes cannot be compared between tiles.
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

namespace {
struct Stand {
    const Model* Figure;
    int X, Y;  // its tile
};

// The tiles that a figure can stand on.
struct Floor {
    // A floor size of 0 stands for the whole board. A smaller floor lies in the middle: 9 of 13
    // tiles give Left = 2 and the columns 2 to 10.
    explicit Floor(const Board& board)
        : Wide(board.FloorX ? board.FloorX : board.SizeX),
          Deep(board.FloorY ? board.FloorY : board.SizeY),
          Left((board.SizeX - Wide) / 2),
          Low((board.SizeY - Deep) / 2) {}
    bool Holds(int x, int y) const { return x >= Left && y >= Low && x < Left + Wide && y < Low + Deep; }

    // Members are initialised in this order, and Left and Low are computed from Wide and Deep, so
    // those two must stay in front.
    int Wide, Deep, Left, Low;
};

// Figures on a board as the battle camera sees them, lit as the client does it. The owner of a figure's
// triangles is its place in the list, from 1.
struct Scene {
    Scene(const Board& board, const std::vector<Stand>& stands, float turn) {
        std::vector<glm::mat4> places = board.Solid.Places(board.Solid.RestPose());
        for (size_t i = 0; i < places.size(); ++i) Solid.Add(board.Solid.Parts[i].Skin, places[i]);
        for (size_t n = 0; n < stands.size(); ++n) {
            const Model& figure = *stands[n].Figure;
            // A tile is 2 units wide and the board's middle is the origin: with SizeX 12, tile 0
            // lies at x = -11 and tile 11 at 11. Contrasts inverts this formula to find the tile
            // under a point.
            vec3 at(2 * stands[n].X - board.SizeX + 1, 0, 2 * stands[n].Y - board.SizeY + 1);
            glm::mat4 place = glm::rotate(glm::translate(glm::mat4(1), at),
                                          glm::radians(stands[n].Y > 4 ? 180.0f : 0.0f), vec3(0, 1, 0));
            std::vector<glm::mat4> parts = figure.Places(figure.RestPose());
            for (size_t i = 0; i < parts.size(); ++i)
                Solid.Add(figure.Parts[i].Skin, place * parts[i], int(n) + 1);
        }
        Solid.Build();
        Light.Game = true;
        Light.Ambient = board.Ambient * board.AmbientIntensity;
        Light.Fog = board.Fog;
        Light.FogNear = board.FogNear;
        Light.FogFar = board.FogFar;
        float r = glm::radians(turn);
        // The camera circles the middle at height 16. A turn of 0 puts it at z = -15.5, looking
        // towards positive z; a turn of 90 puts it at x = -15.5, looking towards positive x.
        Eye = {vec3(-std::sin(r) * 15.5f, 16, -std::cos(r) * 15.5f), vec3(std::sin(r), 0, std::cos(r)), 38};
    }
    Picture Shot(int width, int samples) const {
        return Render(Solid, Eye, Light, width, width * 9 / 16, samples,
                      [&](float, float) { return Light.Fog; });
    }

    Rays Solid;
    Lighting Light;
    Camera Eye;
};

// CIELAB: the distance between two such colours is as large as the eye finds it.
vec3 ToLab(Colour display) {
    vec3 light;
    for (int i = 0; i < 3; ++i) light[i] = art::ToLight(display.Clamped().Parts()[i]);
    // Each row sums to 1, so the white point is already divided out: display white gives (1, 1, 1)
    // and thus L = 100 without any tint.
    vec3 tone(glm::dot(light, vec3(0.4339f, 0.3762f, 0.1899f)),
              glm::dot(light, vec3(0.2126f, 0.7152f, 0.0722f)),
              glm::dot(light, vec3(0.0178f, 0.1095f, 0.8727f)));
    for (int i = 0; i < 3; ++i)
        tone[i] = tone[i] > 0.008856f ? std::cbrt(tone[i]) : 7.787f * tone[i] + 16.0f / 116;
    return {116 * tone.y - 16, 500 * (tone.x - tone.y), 200 * (tone.y - tone.z)};
}

// The mean colour, in CIELAB, of each of `count` things; things that are not seen are left out. `find` gives
// the number of the thing at a place, or -1.
std::vector<vec3> Means(const Scene& scene, size_t count,
                        const std::function<int(vec3 at, int owner)>& find) {
    // Both must equal the size that Scene::Shot gives the picture, or the rays below would belong
    // to other pixels.
    constexpr int width = 960, height = width * 9 / 16;
    Picture picture = scene.Shot(width, 1);
    Sight sight(scene.Eye, float(width) / height);
    // x, y and z add up the colour, w counts the pixels.
    std::vector<glm::vec4> sums(count, glm::vec4(0));
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            vec3 along = sight.Through((x + 0.5f) / width, (y + 0.5f) / height);
            Rays::Hit hit = scene.Solid.Nearest(scene.Eye.At, along);
            int thing = hit.Face ? find(scene.Eye.At + along * hit.Distance, hit.Face->Owner) : -1;
            if (thing >= 0) sums[size_t(thing)] += glm::vec4(ToLab(picture.At(x, y)), 1);
        }
    std::vector<vec3> means;
    // A thing without pixels has no entry, which also avoids a division by zero. The result can
    // therefore be shorter than `count`, and later things then move up.
    for (const glm::vec4& sum : sums)
        if (sum.w > 0) means.push_back(vec3(sum) / sum.w);
    return means;
}
}  // namespace

Picture Battle(const Board& board, const std::vector<const Model*>& figures, float turn, int width) {
    // Two sides face each other. At least one tile is free between any two figures.
    const int tiles[][2] = {{3, 3}, {5, 2}, {6, 4}, {8, 3}, {4, 5},  {5, 7},
                            {7, 6}, {8, 8}, {3, 7}, {9, 5}, {10, 7}, {2, 5}};
    std::vector<Stand> stands;
    for (const auto& [x, y] : tiles)
        if (Floor(board).Holds(x, y) && stands.size() < figures.size())
            stands.push_back({figures[stands.size()], x, y});
    return Scene(board, stands, turn).Shot(width, 2);
}

std::vector<float> Contrasts(const Board& board, const std::vector<const Model*>& figures) {
    const Floor floor(board);
    // The figures stand far enough apart that none covers another.
    const int columns = floor.Wide / 3, rows = floor.Deep / 2;
    // The board is rendered without figures, so that each tile's mean covers all of its visible
    // ground.
    std::vector<vec3> tiles =
        Means(Scene(board, {}, 0), size_t(board.SizeX * board.SizeY), [&](vec3 at, int) {
            int x = int(std::floor((at.x + board.SizeX) / 2)), y = int(std::floor((at.z + board.SizeY) / 2));
            return floor.Holds(x, y) ? y * board.SizeX + x : -1;
        });
    std::vector<float> least(figures.size(), 1000);
    // The floor must measure at least 3 by 2 tiles, since a count of zero would not move the loop
    // on. A floor of 12 by 9 holds 4 * 4 = 16 figures, so 20 figures take two rounds.
    const size_t count = size_t(columns * rows);
    // On the left and on the right half of a board the camera sees another side of a figure.
    for (bool isMirrored : {false, true})
        for (size_t first = 0; first < figures.size(); first += count) {
            std::vector<Stand> stands;
            for (size_t n = first; n < std::min(figures.size(), first + count); ++n) {
                int column = int(n - first) % columns, row = int(n - first) / columns;
                // On a floor 12 wide, the first column moves from tile 1 to tile 10, its exact
                // mirror image.
                if (isMirrored) column = columns - 1 - column;
                stands.push_back({figures[n], floor.Left + 1 + column * 3, floor.Low + 1 + row * 2});
            }
            std::vector<vec3> bodies =
                Means(Scene(board, stands, 0), stands.size(), [](vec3, int owner) { return owner - 1; });
            // The minimum runs over all tiles and both sides, so one similar tile is enough to
            // give a figure a low value.
            for (size_t n = 0; n < bodies.size(); ++n)
                for (vec3 tile : tiles)
                    least[first + n] = std::min(least[first + n], glm::distance(bodies[n], tile));
        }
    return least;
}

// Needs at least one picture. The first one sets the cell size for all, so the pictures should be
// equally large.
Picture Wall(const std::vector<Picture>& pictures, int columns) {
    int width = pictures[0].Width(), height = pictures[0].Height(),
        rows = (int(pictures.size()) + columns - 1) / columns;
    Picture wall(columns * width, rows * height, palette::Slate);
    for (int i = 0; i < int(pictures.size()); ++i)
        wall.Put(pictures[size_t(i)], i % columns * width, i / columns * height);
    return wall;
}
}  // namespace sheets
