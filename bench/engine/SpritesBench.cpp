// 10,000 moving sprites of one atlas, as objects of the scene, beside LÖVE's time for the same picture on
// this machine. The ratio says how much of its time the client needs: below 1 it is faster.
#include "engine/core/Object.h"
#include "engine/core/Transform.h"
#include "engine/core/World.h"
#include "engine/render/Bitmap.h"
#include "engine/render/RenderTarget.h"
#include "engine/render/Texture.h"
#include "engine/render/Window.h"
#include "engine/scene/SpriteRenderer.h"

#include <fmt/format.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <glm/gtc/quaternion.hpp>

using namespace engine;

namespace {

constexpr int Sprites = 10000, Side = 32;
// The best of some rounds counts: what else runs on the machine only makes rounds longer.
constexpr int Rounds = 10, FramesARound = 20;

// The atlas has 64 cells of 32 pixels, each with a disc in its own colour: cell 10 begins at (64,
// 32) and has a red of 10/64 and a green of 54/64.
std::shared_ptr<Texture> MakeAtlas() {
    Bitmap picture(256, 256);
    for (int y = 0; y < 256; ++y)
        for (int x = 0; x < 256; ++x) {
            const float cell = static_cast<float>(x / Side + 8 * (y / Side)) / 64;
            const int dx = x % Side - 16, dy = y % Side - 16;
            // Opaque within about 15.8 pixels of the middle of the cell, transparent outside.
            picture.Set(x, y, {cell, 1 - cell, 0.5f, dx * dx + dy * dy < 250 ? 1.f : 0.f});
        }
    return std::make_shared<Texture>(picture, TextureFilter::Smooth);
}

// Creates the sprites once and then only moves them. The pointers stay usable as long as the world
// keeps the objects.
class Crowd {
  public:
    Crowd() {
        const auto atlas = MakeAtlas();
        for (int i = 0; i < Sprites; ++i) {
            Object& object = Object::Create("sprite");
            object.SetLayer(Layers::Screen);
            auto& renderer = object.Add<SpriteRenderer>();
            // Empty for the first 64 objects, which make the shared sprites. Later ones reuse
            // them: object 70 gets the sprite of slot 6.
            renderer.Sprite = _sprites[static_cast<size_t>(i) % 64];
            if (!renderer.Sprite) {
                renderer.Sprite = Sprite::Of(atlas);
                renderer.Sprite->Area = {{i % 8 * Side, i / 8 * Side}, {Side, Side}};
                renderer.Sprite->PixelsPerUnit = 1;
                // Only an index below 64 gets here, so it needs no remainder.
                _sprites[static_cast<size_t>(i)] = renderer.Sprite;
            }
            _objects.push_back(&object);
        }
    }
    // Computes each place from the index and the frame alone, with steps of 1 to 5 pixels across
    // and 1 to 3 down, wrapped at the edges. In frame 100, sprite 4 has x = 148 + 500 = 648 and y
    // = 364 + 200 = 564, set as 156 because y counts upwards here.
    void Move(int frame) {
        for (int i = 0; i < Sprites; ++i) {
            Transform& place = _objects[static_cast<size_t>(i)]->Transform();
            place.SetLocalPosition(
                {(i * 37 + frame * (1 + i % 5)) % 1280, 720 - (i * 91 + frame * (1 + i % 3)) % 720, 0});
            // Half of the angle, as a quaternion needs it. The sign of the sine below fits the
            // flipped y.
            const float half = (static_cast<float>(frame) * 0.01f + static_cast<float>(i)) / 2;
            place.SetLocalRotation({std::cos(half), 0, 0, -std::sin(half)});
        }
    }

  private:
    std::vector<Object*> _objects{};
    std::array<std::shared_ptr<Sprite>, 64> _sprites{};
};

// For a frame: on the clock, and summed over all cores. The second hardly depends on what else the machine
// does.
struct Cost {
    // In milliseconds. The high start lets the first round replace it, and zeros stand for a LÖVE
    // that gave no result.
    double Time = 1e9, Work = 1e9;
};

Cost Ours() {
    Window::Instance().Open({"bench", {1280, 720}, true});
    RenderTarget target(1280, 720);
    Crowd crowd;
    Cost best;
    for (int round = 0; round < Rounds; ++round) {
        const auto start = std::chrono::steady_clock::now();
        // std::clock counts the processor time of the whole process with all its threads, so it
        // can exceed the time on the clock.
        const std::clock_t workStart = std::clock();
        for (int frame = 1; frame <= FramesARound; ++frame) {
            // Numbers the frames on across rounds: the second round draws frames 21 to 40.
            crowd.Move(round * FramesARound + frame);
            World::Instance().Frame(1.0 / 60);
            Stage::Instance().DrawScreen(target);
        }
        // Belongs to the timed part: it waits until the frames are really drawn. Its cost is
        // spread over the 20 frames.
        target.Read();
        const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
        const double work = static_cast<double>(std::clock() - workStart) * 1000 / CLOCKS_PER_SEC;
        // The two minimums are taken apart, so they may come from different rounds.
        best = {std::min(best.Time, time.count() / FramesARound), std::min(best.Work, work / FramesARound)};
    }
    // Holds the last frame, number 200, and is read after the timing.
    const Bitmap picture = target.Read();
    if (const char* file = std::getenv("BENCH_PICTURE")) {
        const std::string bytes = picture.EncodePng();
        if (FILE* out = std::fopen(file, "wb")) {
            std::fwrite(bytes.data(), 1, bytes.size(), out);
            std::fclose(out);
        }
    }
    return best;
}

// Runs LÖVE through the shell and reads one line such as "time 3.2 work 5.1" from its output.
Cost Loves() {
    const std::string command = "SDL_VIDEODRIVER=offscreen LOVE_GRAPHICS_USE_OPENGLES=1 love " SOURCE_DIR
                                "/bench/engine/sprites_love";
    FILE* love = popen(command.c_str(), "r");
    Cost cost;
    // If LÖVE is missing, the shell still starts but prints nothing to read, so the count of
    // values tells of the failure. Both fields are then zeroed, even if one was read.
    if (!love || std::fscanf(love, "time %lf work %lf", &cost.Time, &cost.Work) != 2) cost = {0, 0};
    if (love) pclose(love);
    return cost;
}

}  // namespace

int main() {
    // The declarations run in order: LÖVE starts only after our side is done, so the two don't
    // compete for the machine.
    const Cost ours = Ours(), loves = Loves();
    fmt::print("{} moving sprites: {:.1f} ms a frame", Sprites, ours.Time);
    // A time of zero means no result, and dividing by it would be meaningless.
    if (loves.Time > 0)
        fmt::print(", {:.2f} of LÖVE's {:.1f}; {:.2f} of its work on all cores", ours.Time / loves.Time,
                   loves.Time, ours.Work / loves.Work);
    fmt::print("\n");
}
