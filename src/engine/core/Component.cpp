/*
 * Connects a component with the world, which settles its switch and keeps its delayed calls, and
 * with the scheduler, which runs its routines. A component can exist before it has an object:
 * SetOn and IsWorking allow for that, while StartRoutine needs one.
 */
#include "engine/core/Component.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/core/Scheduler.h"
#include "engine/core/World.h"

namespace engine {

Component::Component(ComponentKind kind) : _kind(kind) {
    static uint32_t last = 0;
    _number = ++last;
}

bool Component::IsWorking() const {
    return _on && IsAlive() && _host && _host->IsAlive() && _host->IsActiveInTree();
}

void Component::SetOn(bool on) {
    if (on == _on) return;
    _on = on;
    // The new state is stored first, so Settle already sees it. Without an object, only the flag
    // changes.
    if (_host) World::Instance().Settle(*this, false);
}

RoutineHandle Component::StartRoutine(Routine routine) {
    if (!_host->IsActiveInTree() || !_host->IsAlive()) {
        LogError("No routine started: " + _host->Path() + " is switched off");
        return {};
    }
    return Scheduler::Instance().Start(std::move(routine), *this, true);
}

void Component::StopRoutines() { Scheduler::Instance().StopAllOf(*this); }

void Component::CallLater(double seconds, std::function<void()> call) {
    if (!IsAlive()) return;
    // The due time is in game time, so a pause postpones the call and a higher speed brings it
    // forward.
    World::Instance()._calls.push_back({*this, Clock::Time() + seconds, Clock::Frame(), std::move(call)});
}

void Component::CancelCalls() {
    World::Instance().DropCalls([this](const Owner& owner) { return owner.Is(*this); });
}

}  // namespace engine
