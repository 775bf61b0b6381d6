// Sprites that move and labels that change, as objects of the scene, beside LÖVE 11 with the same picture on
// the same machine.
#include "engine/app/Engine.h"
#include "engine/core/Layers.h"
#include "engine/core/Object.h"
#include "engine/core/World.h"
#include "engine/render/Bitmap.h"
#include "engine/render/RenderTarget.h"
#include "engine/render/Texture.h"
#include "engine/render/Window.h"
#include "engine/scene/SpriteRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "support/Measure.h"

#include <fmt/format.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <string>

using namespace engine;

namespace {

constexpr int Sprites = 10000, Labels = 200, Side = 32, Frames = 10, Rounds = 20;

// Paints 8 by 8 cells of 32 pixels, each with a disc in its own colour. Pixel (40, 70) lies in
// column 1 and row 2, which is cell 17, so its red is 17/64.
std::shared_ptr<Texture> MakeAtlas() {
    Bitmap picture(256, 256);
    for (int y = 0; y < 256; ++y)
        for (int x = 0; x < 256; ++x) {
            const float cell = static_cast<float>(x / Side + 8 * (y / Side)) / 64;
            // The distance from the middle of the cell. The limit of 250 is a radius of about
            // 15.8, so the disc just fits into its cell and the corners stay transparent.
            const int dx = x % Side - 16, dy = y % Side - 16;
            picture.Set(x, y, {cell, 1 - cell, 0.5f, dx * dx + dy * dy < 250 ? 1.f : 0.f});
        }
    return std::make_shared<Texture>(picture, TextureFilter::Smooth);
}

// The engine's side of the comparison. It fills the world with sprites and labels, keeps plain
// pointers to them, and resets the engine when it is destroyed, so only one can be in use at a
// time.
class Ours {
  public:
    explicit Ours(int labels) {
        if (labels > 0) AddLabels(labels);
        const auto atlas = MakeAtlas();
        std::array<std::shared_ptr<Sprite>, 64> sprites;
        for (int i = 0; i < 64; ++i) {
            auto& sprite = sprites[static_cast<size_t>(i)];
            sprite = Sprite::Of(atlas);
            // Sprite 10 takes column 2 and row 1, the square that begins at (64, 32).
            sprite->Area = {{i % 8 * Side, i / 8 * Side}, {Side, Side}};
            sprite->PixelsPerUnit = 1;
        }
        for (int i = 0; i < Sprites; ++i) {
            Object& object = Object::Create("sprite");
            object.SetLayer(Layers::Screen);
            object.Add<SpriteRenderer>().Sprite = sprites[static_cast<size_t>(i) % 64];
            _objects.push_back(&object);
        }
    }
    ~Ours() { ResetEngine(); }

    // Draws ten frames and reads the picture once, so the wait for the graphics card is part of
    // the round. The frame number runs on from round to round, so the sprites keep moving.
    void DrawRound() {
        for (int i = 0; i < Frames; ++i) {
            Move(++_frame);
            // The number depends on the frame, so every label gets a new text in every frame: in
            // frame 3, label 2 shows 23.
            for (size_t n = 0; n < _labels.size(); ++n)
                _labels[n]->SetText(fmt::format("Label {}: {}", n, _frame * 7 + static_cast<int>(n)));
            World::Instance().Frame(1.0 / 60);
            Stage::Instance().DrawScreen(_target);
        }
        _target.Read();
    }

    void Save(const char* file) const {
        const std::string bytes = _target.Read().EncodePng();
        std::ofstream(file, std::ios::binary).write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    }

  private:
    void AddLabels(int count) {
        Object& top = Object::Create("canvas", nullptr, true);
        auto& canvas = top.Add<Canvas>();
        canvas.ReferenceHeight = 720;
        canvas.Order = 1;
        canvas.OnFieldsWritten();
        for (int i = 0; i < count; ++i) {
            Object& widget = Object::Create("label", &top, true);
            // Anchor and pivot are the top left corner, so the offsets below count from there and
            // go down as negative numbers.
            widget.Rect()->SetAnchors({0, 1}, {0, 1});
            widget.Rect()->SetPivot({0, 1});
            widget.Rect()->SetSizeDelta({150, 26});
            // Eight columns, 155 apart, and rows 27 apart: label 9 lies at (175, -47). With 200
            // labels the last of 25 rows ends at -694, still within the height of 720.
            widget.Rect()->SetAnchoredPosition({20 + i % 8 * 155, -20 - i / 8 * 27});
            _labels.push_back(&widget.Add<Label>());
            _labels.back()->SetFontSize(20);
        }
    }
    // Places depend on nothing but the index and the frame, so another program can draw the same
    // picture. In frame 2, sprite 7 has x = 259 + 6 = 265 and y = 637 + 4 = 641, which becomes 79
    // from below.
    void Move(int frame) {
        for (int i = 0; i < Sprites; ++i) {
            Transform& place = _objects[static_cast<size_t>(i)]->Transform();
            const int x = (i * 37 + frame * (1 + i % 5)) % 1280, y = (i * 91 + frame * (1 + i % 3)) % 720;
            place.SetLocalPosition({x, 720 - y, 0});
            // A quaternion holds half the angle. The sine is negated because the flipped y also
            // flips the sense of the turn.
            const float half = (static_cast<float>(frame) * 0.01f + static_cast<float>(i)) / 2;
            place.SetLocalRotation({std::cos(half), 0, 0, -std::sin(half)});
        }
    }
    RenderTarget _target{1280, 720};
    std::vector<Object*> _objects{};
    std::vector<Label*> _labels{};
    int _frame = 0;
};

// A separate LÖVE process that draws on request.
class Love {
  public:
    explicit Love(int labels) {
        int ends[2];
        // On failure the socket stays -1, and DrawRound then returns false.
        if (socketpair(AF_UNIX, SOCK_STREAM, 0, ends) != 0) return;
        _process = fork();
        if (_process == 0) {
            // The child gets its end of the pair as both input and output, so requests and answers
            // share one socket.
            dup2(ends[1], STDIN_FILENO);
            dup2(ends[1], STDOUT_FILENO);
            close(ends[0]);
            close(ends[1]);
            setenv("SDL_VIDEODRIVER", "offscreen", 1);
            setenv("LOVE_GRAPHICS_USE_OPENGLES", "1", 1);
            execlp("love", "love", SOURCE_DIR "/bench/engine/love", std::to_string(labels).c_str(), nullptr);
            // Reached only if LÖVE could not be started. _exit leaves without running the exit
            // handlers copied from the parent.
            _exit(1);
        }
        // If the parent kept the child's end open, a read would wait forever after the child had
        // died instead of reporting the end.
        close(ends[1]);
        _socket = ends[0];
    }
    ~Love() {
        // Closing comes before waiting, as it ends the input of a child that is still waiting for
        // a request.
        close(_socket);
        if (_process > 0) waitpid(_process, nullptr, 0);
    }
    // Returns false if LÖVE can't be run.
    bool DrawRound() {
        char answer[16];
        // MSG_NOSIGNAL turns a write to a dead child into an error instead of a signal that would
        // end the benchmark. The read blocks until LÖVE answers, so a timed round includes its
        // drawing.
        return send(_socket, "draw\n", 5, MSG_NOSIGNAL) == 5 && read(_socket, answer, sizeof answer) > 0;
    }

  private:
    int _socket = -1;
    pid_t _process = -1;
};

void Compare(int labels, const std::string& what) {
    StartEngine();
    Window::Instance().Open({"bench", {1280, 720}, true});
    {
        Ours ours(labels);
        Love love(labels);
        // This first round is not timed. It finds out whether LÖVE runs at all and takes its start
        // out of the measurement.
        if (love.DrawRound())
            bench::PrintRatio(
                what + ", in times of LÖVE", [&] { ours.DrawRound(); }, [&] { love.DrawRound(); },
                {.Rounds = Rounds, .Goal = 1});
        else
            std::puts("sprites: install the package love to compare");
        if (const char* file = std::getenv("BENCH_PICTURE")) ours.Save(file);
    }
    // The scene and the LÖVE process have ended with the block above, while the window was still
    // open.
    Window::Instance().Close();
}

const bench::Measurement MovingSprites("sprites", [] {
    Compare(0, "sprites: 10,000 that move");
    Compare(Labels, "sprites: 10,000 that move and 200 labels that change");
});

}  // namespace
