#pragma once
#include "engine/core/Owner.h"

#include <coroutine>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

namespace engine {

struct RoutineTask;

// What a routine waits for. Write every wait as a statement of its own, `co_await NextFrame();`: the compiler
// breaks waits that stand in a condition, in the braces of an initialiser or beside temporaries.
struct Wait {
    enum class Kind { Frame, Game, Real, Condition, Drawn };
    Kind For = Kind::Frame;
    double Seconds = 0;
    std::function<bool()> Ready{};
};
inline Wait NextFrame() { return {}; }
inline Wait Seconds(double gameSeconds) { return {Wait::Kind::Game, gameSeconds, {}}; }
inline Wait RealSeconds(double seconds) { return {Wait::Kind::Real, seconds, {}}; }
// Waits until this frame has been drawn: its picture can then be read.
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
        std::vector<std::weak_ptr<RoutineTask>> Waiting{};  // routines that go on when this one ends
    };
    bool IsRunning() const { return _state && !_state->Done; }
    void Stop();

  private:
    friend class Scheduler;
    friend struct RoutinePromise;
    std::shared_ptr<State> _state{};
};

struct RoutinePromise;

// What a routine function returns. It does nothing until it is started: with Component::StartRoutine it runs
// while the component's object is active, with StartRoutineFor as long as an object or component lives, with
// StartRoutine until it is done. A method of a component ends with that component, however it was started.
// Parameters go by value. A lambda that is itself a routine captures nothing.
class [[nodiscard]] Routine {
  public:
    using Handle = std::coroutine_handle<RoutinePromise>;

    explicit Routine(Handle handle) : _handle(handle) {}
    Routine(Routine&& other) noexcept : _handle(std::exchange(other._handle, nullptr)) {}
    Routine& operator=(Routine&&) = delete;
    ~Routine();

  private:
    friend class Scheduler;
    Handle _handle;
};

namespace detail {
template <class T>
concept Complete = requires { sizeof(T); };
template <class T>
concept IsComponent =
    Complete<std::remove_cvref_t<T>> && std::is_base_of_v<Component, std::remove_cvref_t<T>>;

// True for values, and for references that may be `this`: to a component or another Referable, or to a
// lambda, whose class is not complete yet.
template <class T>
constexpr bool MayBeThis() {
    using Class = std::remove_cvref_t<T>;
    if constexpr (std::is_reference_v<T> && Complete<Class>)
        return std::is_base_of_v<Referable, Class>;
    else
        return true;
}
template <class... Args>
constexpr bool ByValue = true;
template <class First, class... Rest>
constexpr bool ByValue<First, Rest...> = MayBeThis<First>() && !(std::is_reference_v<Rest> || ...);
}  // namespace detail

struct RoutinePromise {
    Wait Current{};
    std::shared_ptr<RoutineHandle::State> Awaited{};
    Owner Life{};
    Owner Self{};  // the component whose method the routine is

    RoutinePromise() = default;
    // Gets the parameters of the routine function.
    template <detail::IsComponent This, class... Rest>
    explicit RoutinePromise(This& self, Rest&...) : Self(self) {}

    bool HasLostOwner() const { return Life.HasEnded() || Self.HasEnded(); }
    Routine get_return_object() { return Routine(Routine::Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception();
    std::suspend_always await_transform(Wait wait);
    std::suspend_always await_transform(RoutineHandle& handle);
};

// The routine goes on when objects are destroyed, so it may hold only values and Refs. But a method of a
// component ends with the component.
RoutineHandle StartRoutine(Routine routine);
// The routine ends when `life` is destroyed, not when it is switched off.
RoutineHandle StartRoutineFor(const Owner& life, Routine routine);

}  // namespace engine

template <class... Args>
struct std::coroutine_traits<engine::Routine, Args...> {
    static_assert(
        engine::detail::ByValue<Args...>,
        "a routine takes its parameters by value: what a reference names is gone by its second step");
    using promise_type = engine::RoutinePromise;
};
