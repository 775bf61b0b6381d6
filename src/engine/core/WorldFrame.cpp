// The order of a frame, and the callbacks of each step.
#include "engine/core/Clock.h"
#include "engine/core/Completions.h"
#include "engine/core/Log.h"
#include "engine/core/Scheduler.h"
#include "engine/core/Tween.h"
#include "engine/core/Untold.h"
#include "engine/core/World.h"

#include <algorithm>

namespace engine {
namespace {

// Most rounds of OnStarted calls in a row: an OnStarted may make components, which start in the next round.
constexpr int MaxRounds = 100;

}  // namespace

void World::AddToStep(FrameStep step, std::function<void()> work) { _steps[step].push_back(std::move(work)); }

void World::RunStep(FrameStep step) {
    for (const auto& work : _steps[step]) Guard("a step of the frame", work);
}

void World::Frame(double realSeconds, double gameSeconds) {
    Clock::Advance(realSeconds, gameSeconds);
    Completions::BeginFrame();
    DeliverLog();
    RunStep(FrameStep::Input);
    StartNew();
    Pass(_frame, &Component::_inFrame, &Component::OnFrame);
    Scheduler::Instance().Step();
    RunCalls();
    Tweens::Step();
    Completions::Run();
    RunStep(FrameStep::Animation);
    StartNew();
    Pass(_late, &Component::_inLate, &Component::OnLateFrame);
    RunStep(FrameStep::Layout);
    RunStep(FrameStep::Draw);
    TellDrawn();
    Scheduler::Instance().AfterDraw();
    EmptyTrash();
    if (_nextScene) {
        Untold::TellAll();
        const auto create = std::exchange(_nextScene, nullptr);
        EndScene(false);
        Clock::SetSpeed(1);
        Clock::SetPause(1);
        Guard("a scene's creation", create);
    }
}

void World::StartNew() {
    for (int round = 0; round < MaxRounds && !_toStart.empty(); ++round) {
        for (const Ref<Component>& waiting : std::exchange(_toStart, {})) {
            Component* component = waiting.Get();
            if (!component) continue;
            component->_waitsForStart = false;
            // A component that was switched off meanwhile starts at its next activation.
            if (!component->IsWorking()) continue;
            component->_started = true;
            Guard("started: " + component->Host().Path(), [&] { component->OnStarted(); });
            if (component->IsWorking()) List(*component);
        }
    }
}

void World::Pass(std::vector<Component*>& list, bool Component::*listed, void (Component::*notice)()) {
    const size_t count = list.size();
    for (size_t i = 0; i < count; ++i) {
        Component* component = list[i];
        if (component->IsWorking()) Guard("a frame", [&] { (component->*notice)(); });
    }
    DropIdle(list, listed);
}

void World::DropIdle(std::vector<Component*>& list, bool Component::*listed) {
    std::erase_if(list, [&](Component* component) {
        component->*listed = component->IsWorking();
        return !(component->*listed);
    });
}

void World::TellDrawn() {
    for (const Ref<Component>& waiting : std::exchange(_toDraw, {})) {
        // A component that was switched off meanwhile waits again from its next activation.
        if (!waiting || !waiting->IsWorking() || std::exchange(waiting->_drawn, true)) continue;
        Guard("first drawn: " + waiting->Host().Path(), [&] { waiting->OnFirstDrawn(); });
    }
}

void World::RunCalls() {
    std::vector<Call> due;
    std::vector<Call> later;
    // Dropped calls are destroyed with this list, after the loop: destroying what they hold may add another
    // call.
    std::vector<Call> all = std::exchange(_calls, {});
    for (Call& call : all) {
        if (!call.Run || call.Life.HasEnded()) continue;
        (call.Due <= Clock::Time() && call.AskedIn < Clock::Frame() ? due : later).push_back(std::move(call));
    }
    _calls = std::move(later);
    std::stable_sort(due.begin(), due.end(), [](const Call& a, const Call& b) { return a.Due < b.Due; });
    // Due calls stay in the list until their turn, so that an earlier one can still cancel them.
    const size_t first = _calls.size();
    for (Call& call : due) _calls.push_back(std::move(call));
    for (size_t i = 0; i < due.size(); ++i) {
        Call& call = _calls[first + i];
        const auto run = std::exchange(call.Run, nullptr);
        if (run && !call.Life.HasEnded()) Guard("a delayed call", run);
    }
    std::erase_if(_calls, [](const Call& call) { return !call.Run; });
}

void World::DropCalls(const std::function<bool(const Owner&)>& concerned) {
    std::vector<std::function<void()>> dropped;
    for (Call& call : _calls)
        if (concerned(call.Life)) dropped.push_back(std::exchange(call.Run, nullptr));
}

}  // namespace engine
