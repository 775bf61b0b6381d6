#include "engine/core/Scheduler.h"

#include "engine/core/Clock.h"
#include "engine/core/Component.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"

namespace engine {

struct Scheduler::Task {
    Routine::Handle Code{};
    std::shared_ptr<RoutineHandle::State> State = std::make_shared<RoutineHandle::State>();
    Ref<const Referable> Owner{};
    const Referable* OwnerKey = nullptr;
    bool WhileActive = false;
    bool Running = false;
    uint64_t AskedIn = 0;  // the frame of its last wait
    double Due = 0;

    ~Task() {
        if (Code) Code.destroy();
    }
    bool IsOver() const { return State->Done || State->Stopped || (OwnerKey && !Owner); }
};

Routine::~Routine() {
    if (_handle) _handle.destroy();
}

void RoutinePromise::unhandled_exception() {
    try {
        throw;
    } catch (const std::exception& fault) {
        LogException(fault, "a routine");
    } catch (...) {
        LogException(Fault("an exception of unknown type"), "a routine");
    }
}

std::suspend_always RoutinePromise::await_transform(Wait wait) {
    Current = std::move(wait);
    Awaited = nullptr;
    return {};
}

std::suspend_always RoutinePromise::await_transform(RoutineHandle& handle) {
    Current = {};
    Awaited = handle._state;
    return {};
}

void RoutineHandle::Stop() {
    if (_state) _state->Stopped = _state->Done = true;
}

RoutineHandle StartRoutine(Routine routine) {
    return Scheduler::Instance().Start(std::move(routine), nullptr, false);
}

RoutineHandle StartRoutineFor(Object& life, Routine routine) {
    return Scheduler::Instance().Start(std::move(routine), &life, false);
}

Scheduler& Scheduler::Instance() {
    static Scheduler scheduler;
    return scheduler;
}

RoutineHandle Scheduler::Start(Routine routine, const Referable* owner, bool whileActive) {
    RoutineHandle handle;
    if (owner && !owner->IsAlive()) return handle;
    auto task = std::make_shared<Task>();
    task->Code = std::exchange(routine._handle, nullptr);
    task->OwnerKey = owner;
    task->Owner = owner;
    task->WhileActive = whileActive;
    handle._state = task->State;
    _tasks.push_back(task);
    Resume(task);
    return handle;
}

void Scheduler::StopAllOf(const Component& owner) {
    for (const TaskPointer& task : _tasks)
        if (task->WhileActive && task->OwnerKey == &owner) task->State->Stopped = task->State->Done = true;
}

void Scheduler::Resume(const TaskPointer& task) {
    task->Running = true;
    task->Code.resume();
    task->Running = false;
    if (task->Code.done() || task->IsOver()) {
        Finish(task);
        return;
    }
    const Wait& wait = task->Code.promise().Current;
    task->AskedIn = Clock::Frame();
    if (wait.For == Wait::Kind::Game) task->Due = Clock::Time() + wait.Seconds;
    if (wait.For == Wait::Kind::Real) task->Due = Clock::UnscaledTime() + wait.Seconds;
}

bool Scheduler::IsReady(const Task& task) const {
    const RoutinePromise& promise = task.Code.promise();
    if (task.AskedIn >= Clock::Frame()) return false;
    if (promise.Awaited) return promise.Awaited->Done;
    switch (promise.Current.For) {
        case Wait::Kind::Frame:
            return true;
        case Wait::Kind::Game:
            return Clock::Time() >= task.Due;
        case Wait::Kind::Real:
            return Clock::UnscaledTime() >= task.Due;
        case Wait::Kind::Condition: {
            bool ready = false;
            // A condition that throws ends its routine, as a throw in the routine itself does.
            if (!Guard("a routine's condition", [&] { ready = promise.Current.Ready(); }))
                task.State->Stopped = true;
            return ready;
        }
        case Wait::Kind::Drawn:
            return false;
    }
    return false;
}

void Scheduler::Finish(const TaskPointer& task) {
    task->State->Done = true;
    // Whoever waits for this one goes on in the same step.
    const auto tasks = _tasks;
    for (const TaskPointer& other : tasks)
        if (!other->Running && !other->IsOver() && other->Code.promise().Awaited == task->State &&
            IsReady(*other))
            Resume(other);
}

void Scheduler::Step() {
    const auto tasks = _tasks;
    for (const TaskPointer& task : tasks)
        if (!task->IsOver() && !task->Running && IsReady(*task)) Resume(task);
    DropEnded();
}

void Scheduler::DropEnded() {
    // What they hold ends when the list is whole again: it may start or stop others.
    std::vector<TaskPointer> ended;
    std::erase_if(_tasks, [&](const TaskPointer& task) {
        if (!task->IsOver() || task->Running) return false;
        task->State->Done = true;
        ended.push_back(task);
        return true;
    });
}

void Scheduler::AfterDraw() {
    const auto tasks = _tasks;
    for (const TaskPointer& task : tasks)
        if (!task->IsOver() && !task->Running && !task->Code.promise().Awaited &&
            task->Code.promise().Current.For == Wait::Kind::Drawn)
            Resume(task);
}

void Scheduler::Clear() {
    for (const TaskPointer& task : _tasks) task->State->Stopped = task->State->Done = true;
    _tasks.clear();
}

}  // namespace engine
