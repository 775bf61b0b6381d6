#pragma once
#include <coroutine>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>

namespace engine {

class Component;
class Object;

// What a routine waits for. Every wait is a statement of its own, `co_await NextFrame();`: the compiler
// breaks waits that stand in conditions, braces or beside temporaries.
struct Wait {
    enum class Kind { Frame, Game, Real, Condition, Drawn };
    Kind For = Kind::Frame;
    double Seconds = 0;
    std::function<bool()> Ready{};
};
inline Wait NextFrame() { return {}; }
inline Wait Seconds(double gameSeconds) { return {Wait::Kind::Game, gameSeconds, {}}; }
inline Wait RealSeconds(double seconds) { return {Wait::Kind::Real, seconds, {}}; }
// Until this frame has been drawn: the picture can be read then.
inline Wait FrameDrawn() { return {Wait::Kind::Drawn, 0, {}}; }
template <class Condition>
Wait Until(Condition&& condition) {
    static_assert(
        std::is_lvalue_reference_v<Condition> || std::is_trivially_copyable_v<std::decay_t<Condition>>,
        "the compiler destroys such a capture twice: name the lambda first, or capture by reference");
    return {Wait::Kind::Condition, 0, std::forward<Condition>(condition)};
}

// A started routine: ask whether it has ended, stop it, or wait for it (`co_await handle;`, a named handle).
// A routine that was stopped has ended. An empty handle has ended as well.
class RoutineHandle {
  public:
    struct State {
        bool Done = false;
        bool Stopped = false;
    };
    bool IsRunning() const { return _state && !_state->Done; }
    void Stop();

  private:
    friend class Scheduler;
    friend struct RoutinePromise;
    std::shared_ptr<State> _state{};
};

struct RoutinePromise;

// What a routine function returns. It does nothing until it is started by one of its three owners: a
// component (Component::StartRoutine), the scheduler (StartRoutine) or the life of an object
// (StartRoutineFor). Parameters go by value. A lambda that is itself a routine captures nothing.
class [[nodiscard]] Routine {
  public:
    using promise_type = RoutinePromise;
    using Handle = std::coroutine_handle<RoutinePromise>;

    explicit Routine(Handle handle) : _handle(handle) {}
    Routine(Routine&& other) noexcept : _handle(std::exchange(other._handle, nullptr)) {}
    Routine& operator=(Routine&&) = delete;
    ~Routine();

  private:
    friend class Scheduler;
    Handle _handle;
};

struct RoutinePromise {
    Wait Current{};
    std::shared_ptr<RoutineHandle::State> Awaited{};

    Routine get_return_object() { return Routine(Routine::Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception();
    std::suspend_always await_transform(Wait wait);
    std::suspend_always await_transform(RoutineHandle& handle);
};

// Goes on until it is done, whatever becomes of objects: it holds values and Refs only.
RoutineHandle StartRoutine(Routine routine);
// Ends when the object is destroyed, not when it is switched off.
RoutineHandle StartRoutineFor(Object& life, Routine routine);

}  // namespace engine
