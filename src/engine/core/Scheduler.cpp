/*
 * Runs coroutines piece by piece: Start takes over the coroutine and runs it to its first wait,
 * then Step resumes those whose wait is over, and AfterDraw those that wait for the drawn frame.
 * After each piece, Resume notes what the routine waits for, or finishes it. Stopping only sets
 * flags in the state shared with the handles; DropEnded later takes ended tasks out of `_tasks`,
 * and the coroutine is destroyed with its task.
 */
#include "engine/core/Scheduler.h"

#include "engine/core/Clock.h"
#include "engine/core/Component.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"

namespace engine {

// Owns the coroutine frame and frees it on destruction. The state is shared with the handles, so
// they can still be asked once the task is gone.
struct RoutineTask {
    Routine::Handle Code{};
    std::shared_ptr<RoutineHandle::State> State = std::make_shared<RoutineHandle::State>();
    bool WhileActive = false;
    bool Running = false;
    uint64_t AskedIn = 0;  // the frame in which its current wait began
    double Due = 0;

    ~RoutineTask() {
        if (Code) Code.destroy();
    }
    const Owner& Life() const { return Code.promise().Life; }
    bool IsOver() const { return State->Done || State->Stopped || Code.promise().HasLostOwner(); }
};

Routine::~Routine() {
    if (_handle) _handle.destroy();
}

void RoutinePromise::unhandled_exception() {
    std::string owner = Life.Path();
    if (owner.empty()) owner = Self.Path();
    // Rethrows inside Guard, so this must be called while the exception is being handled. After a
    // throw in the routine itself, the coroutine reaches its final suspend and Resume finds it
    // done.
    Guard(owner.empty() ? "a routine" : "a routine: " + owner, [] { throw; });
}

std::suspend_always RoutinePromise::await_transform(Wait wait) {
    Current = std::move(wait);
    Awaited = nullptr;
    return {};
}

std::suspend_always RoutinePromise::await_transform(RoutineHandle& handle) {
    // An empty handle leaves Awaited null, so this plain frame wait applies and the routine goes
    // on in the next frame.
    Current = {};
    Awaited = handle._state;
    return {};
}

void RoutineHandle::Stop() {
    // A routine that stops itself runs on to its next wait or its end, where Resume finishes it.
    if (_state) _state->Stopped = _state->Done = true;
}

RoutineHandle StartRoutine(Routine routine) {
    return Scheduler::Instance().Start(std::move(routine), {}, false);
}

RoutineHandle StartRoutineFor(const Owner& life, Routine routine) {
    return Scheduler::Instance().Start(std::move(routine), life, false);
}

Scheduler& Scheduler::Instance() {
    static Scheduler scheduler;
    return scheduler;
}

RoutineHandle Scheduler::Start(Routine routine, const Owner& owner, bool whileActive) {
    RoutineHandle handle;
    if (owner.HasEnded()) return handle;
    auto task = std::make_shared<Task>();
    // Takes the frame away from the Routine, whose destructor would otherwise destroy it as well.
    task->Code = std::exchange(routine._handle, nullptr);
    task->Code.promise().Life = owner;
    task->WhileActive = whileActive;
    handle._state = task->State;
    // Listed before its first piece runs, so that a stop called from within that piece can find
    // it.
    _tasks.push_back(task);
    Resume(task);
    return handle;
}

// Runs no routine code and leaves `_tasks` as it is, so it can be used while a routine is running.
template <class Condition>
void Scheduler::StopIf(const Condition& condition) {
    for (const TaskPointer& task : _tasks)
        if (condition(*task)) task->State->Stopped = task->State->Done = true;
}

void Scheduler::StopAllOf(const Component& owner) {
    StopIf([&](const Task& task) { return task.WhileActive && task.Life().Is(owner); });
}

void Scheduler::StopInactive() {
    StopIf([](const Task& task) {
        const Object* host = task.WhileActive ? task.Life().Host() : nullptr;
        return host && !host->IsActiveInTree();
    });
}

// Unlike the two above, this takes in routines started with StartRoutineFor. One started without
// an owner has no host and is passed over.
void Scheduler::StopBelow(const Object& top) {
    StopIf([&](const Task& task) {
        const Object* host = task.Life().Host();
        return host && host->IsBelow(top);
    });
}

void Scheduler::Resume(const TaskPointer& task) {
    task->Running = true;
    task->Code.resume();
    task->Running = false;
    if (task->Code.done() || task->IsOver()) {
        Finish(task);
        return;
    }
    task->AskedIn = Clock::Frame();
    const auto& awaited = task->Code.promise().Awaited;
    if (awaited) awaited->Waiting.push_back(task);
    const Wait& wait = task->Code.promise().Current;
    if (wait.For == Wait::Kind::Game) task->Due = Clock::Time() + wait.Seconds;
    if (wait.For == Wait::Kind::Real) task->Due = Clock::UnscaledTime() + wait.Seconds;
}

bool Scheduler::IsReady(const Task& task) const {
    RoutinePromise& promise = task.Code.promise();
    // A wait lasts at least until the next frame, even Seconds(0). This also keeps a routine that
    // Finish has resumed from going on twice in one Step.
    if (task.AskedIn >= Clock::Frame()) return false;
    if (promise.Awaited) return promise.Awaited->Done;
    switch (promise.Current.For) {
        case Wait::Kind::Frame:
            return true;
        case Wait::Kind::Game:
            return Clock::Time() >= task.Due;
        case Wait::Kind::Real:
            return Clock::UnscaledTime() >= task.Due;
        case Wait::Kind::Condition:
            // A condition that throws ends its routine, as a throw in the routine itself does.
            try {
                return promise.Current.Ready();
            } catch (...) {
                promise.unhandled_exception();
                task.State->Stopped = true;
                return false;
            }
        // Left to AfterDraw, which does not ask IsReady.
        case Wait::Kind::Drawn:
            return false;
    }
    return false;
}

void Scheduler::Finish(const TaskPointer& task) {
    task->State->Done = true;
    // A routine that has waited for this one since an earlier frame goes on in the same step.
    for (const auto& waiting : std::exchange(task->State->Waiting, {})) {
        const TaskPointer other = waiting.lock();
        if (!other || other->Running || other->IsOver()) continue;
        // A waiter that began its wait in this same frame fails IsReady here; a Step in a later
        // frame resumes it, since Done stays set.
        if (other->Code.promise().Awaited == task->State && IsReady(*other)) Resume(other);
    }
}

void Scheduler::Step() {
    // A copy, because a resumed routine may start others, which adds to `_tasks` during the loop.
    const auto tasks = _tasks;
    for (const TaskPointer& task : tasks)
        if (!task->IsOver() && !task->Running && IsReady(*task)) Resume(task);
    DropEnded();
}

void Scheduler::DropEnded() {
    // Ended routines are freed after the loop: destroying what they hold may start or stop others.
    std::vector<TaskPointer> ended;
    std::erase_if(_tasks, [&](const TaskPointer& task) {
        // A coroutine can't be destroyed while it runs, so its task stays listed until a later
        // call.
        if (!task->IsOver() || task->Running) return false;
        task->State->Done = true;
        ended.push_back(task);
        return true;
    });
}

// Makes no check of AskedIn, so a routine that asked for the drawn frame during this frame's Step
// goes on in the same frame.
void Scheduler::AfterDraw() {
    const auto tasks = _tasks;
    for (const TaskPointer& task : tasks)
        if (!task->IsOver() && !task->Running && !task->Code.promise().Awaited &&
            task->Code.promise().Current.For == Wait::Kind::Drawn)
            Resume(task);
}

void Scheduler::Clear() {
    // Emptied first, so that whatever the destruction of these routines starts lands in the new
    // list.
    const auto ended = std::exchange(_tasks, {});
    for (const TaskPointer& task : ended) task->State->Stopped = task->State->Done = true;
}

}  // namespace engine
