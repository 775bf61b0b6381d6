/*
 * Checks that widgets beside the screen cost next to nothing while they don't change. Two canvases
 * share the layout of their first 200 widgets, and one has 9,800 more. A round switches one canvas
 * on, runs many frames and switches it off again, so the other never adds to its time.
 */
#include "engine/app/Engine.h"
#include "engine/core/Object.h"
#include "engine/core/Screen.h"
#include "engine/core/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "support/Measure.h"

using namespace engine;

namespace {

constexpr int Shown = 200, All = 10000, Frames = 500000;

// A canvas whose first widgets lie on the screen and all others far beside it.
Object& MakeCanvas(int widgets) {
    Object& canvas = Object::Create("canvas", nullptr, true);
    canvas.SetActive(false);
    canvas.Add<Canvas>();
    for (int i = 0; i < widgets; ++i) {
        Object& widget = Object::Create("widget", &canvas, true);
        widget.Add<Image>();
        widget.Rect()->SetSize({40, 40});
        // A grid of 20 columns and 10 rows, 50 apart, used again for each 200 widgets. Widget 45
        // lies at (-250, -150), and widget 245 at (4750, -150).
        widget.Rect()->SetAnchoredPosition(
            {i % 20 * 50 - 500 + (i < Shown ? 0 : 5000), i / 20 % 10 * 50 - 250});
    }
    return canvas;
}

const bench::Measurement Idle("widgets", [] {
    StartEngine();
    Screen::Set({1280, 720}, 160);
    Object& many = MakeCanvas(All);
    Object& few = MakeCanvas(Shown);
    const auto frames = [](Object& canvas) {
        return [&canvas] {
            canvas.SetActive(true);
            for (int i = 0; i < bench::Times(Frames); ++i) World::Instance().Frame(0.01);
            canvas.SetActive(false);
        };
    };
    bench::PrintRatio(
        "widgets: a frame over 10,000 of which 200 show and none changes, in times of those 200",
        frames(many), frames(few), {.Rounds = 5, .Goal = 1.2});
    ResetEngine();
});

}  // namespace
