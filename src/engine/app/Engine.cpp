/*
 * Registers the work of input, animation, layout and sound with the steps of a frame, and resets
 * the world, input and layout for a new run. StartEngine takes effect once per process. In the
 * layout step and before a drawing, Canvas::FitAll is registered ahead of Layout::Step.
 */
#include "engine/app/Engine.h"

#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/core/Color.h"
#include "engine/core/World.h"
#include "engine/input/Input.h"
#include "engine/render/Stage.h"
#include "engine/sound/AudioSource.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Layout.h"
#include "engine/ui/PointerEvents.h"

namespace engine {

void StartEngine() {
    static bool started = false;
    // The exchange returns the old value, so a second call ends here and no step is registered
    // twice.
    if (std::exchange(started, true)) return;
    Color::LoadPalette();
    ColorBlock::LoadStandard();
    World& world = World::Instance();
    world.AddToStep(FrameStep::Input, Input::Step);
    world.AddToStep(FrameStep::Input, Pointer::Step);
    world.AddToStep(FrameStep::Animation, Animators::Step);
    world.AddToStep(FrameStep::Animation, ClipPlayers::Step);
    world.AddToStep(FrameStep::Layout, Canvas::FitAll);
    world.AddToStep(FrameStep::Layout, Layout::Step);
    world.AddToStep(FrameStep::Draw, AudioSources::Step);
    // A picture that is drawn in the middle of a frame shows the changes of this frame.
    Stage::Instance().BeforeDrawing(Canvas::FitAll);
    Stage::Instance().BeforeDrawing(Layout::Step);
}

void ResetEngine() {
    World::Instance().Reset();
    Input::Clear();
    Pointer::Clear();
    Layout::Clear();
}

}  // namespace engine
