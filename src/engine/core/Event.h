#pragma once
#include "engine/core/Log.h"
#include "engine/core/Ref.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

namespace engine {

class Component;
class Operation;

// An operation that an authored file binds to an event. Its argument: the constant, else the event's value.
struct Binding {
    Ref<Component> Target{};
    const Operation* Call = nullptr;
    std::optional<std::string> Constant{};
};
// Calls the bound operation with its constant, or else with the value that the event carries.
void Run(const Binding& binding, const std::string& value);

// Raise calls all subscribers before it returns: authored bindings first, then callbacks in the order of
// adding. Subscribers may be added and removed meanwhile. A destroyed subscriber is not called; a subscriber
// that is only switched off is called. An exception ends only the call that threw it. If a subscriber
// destroys the event, the others are still called.
template <class... Args>
class Event {
  public:
    using Callback = std::function<void(Args...)>;

    Event() = default;
    Event(const Event& other) : Bindings(other.Bindings) {}
    Event& operator=(const Event& other) {
        Bindings = other.Bindings;
        return *this;
    }

    // The callback is not called after the end of `owner`, and Remove(owner) removes it.
    template <class Owner>
    void Add(Owner* owner, std::type_identity_t<Callback> callback) {
        _listeners->push_back({Ref<const Referable>(owner), true, KeyOf(owner),
                               std::make_shared<Callback>(std::move(callback))});
    }
    template <class Owner, class Base>
    void Add(Owner* owner, void (Base::*method)(Args...)) {
        Add(owner, [owner, method](Args... args) { (owner->*method)(args...); });
    }
    // A callback without an owner stays until Clear().
    void Add(std::type_identity_t<Callback> callback) {
        _listeners->push_back({{}, false, nullptr, std::make_shared<Callback>(std::move(callback))});
    }
    template <class Owner>
    void Remove(const Owner* owner) {
        std::erase_if(*_listeners,
                      [key = KeyOf(owner)](const Listener& listener) { return listener.Key == key; });
    }
    void Clear() { _listeners->clear(); }
    bool HasListeners() const { return !_listeners->empty() || !Bindings.empty(); }

    void Raise(Args... args) {
        const auto living = _listeners;
        const auto bindings = Bindings;
        for (const Binding& binding : bindings) Run(binding, Text(args...));
        std::erase_if(*living, [](const Listener& l) { return l.Owned && !l.Owner; });
        const auto listeners = *living;
        for (const Listener& listener : listeners) {
            // Skips a subscriber that an earlier one has removed or destroyed in this raise.
            if ((listener.Owned && !listener.Owner) || !Contains(*living, listener)) continue;
            Guard("an event", [&] { (*listener.Call)(args...); });
        }
    }

    // An example of the text that bound operations get, to check that they take it; none if the event has no
    // value for them.
    static std::optional<std::string> Example() {
        if constexpr (sizeof...(Args) > 0 && (std::is_default_constructible_v<std::decay_t<Args>> && ...))
            return Text(std::decay_t<Args>()...);
        else
            return {};
    }

    std::vector<Binding> Bindings{};  // authored; copied with the component that holds the event

  private:
    struct Listener {
        Ref<const Referable> Owner{};
        bool Owned = false;
        const void* Key = nullptr;
        std::shared_ptr<Callback> Call{};
    };

    // The same address for an object, whichever of its base classes the pointer has.
    template <class Owner>
    static const void* KeyOf(const Owner* owner) {
        return dynamic_cast<const void*>(owner);
    }
    // If an owner is removed and added again during a raise, that raise still calls the owner's callback.
    static bool Contains(const std::vector<Listener>& listeners, const Listener& listener) {
        return std::any_of(listeners.begin(), listeners.end(), [&](const Listener& l) {
            return l.Owned ? l.Key == listener.Key : l.Call == listener.Call;
        });
    }
    static std::string Text() { return {}; }
    template <class First, class... Rest>
    static std::string Text(const First& first, const Rest&...) {
        if constexpr (std::is_convertible_v<First, std::string>)
            return first;
        else if constexpr (std::is_same_v<First, bool>)
            return first ? "true" : "false";
        else if constexpr (std::is_arithmetic_v<First>)
            return std::to_string(first);
        else
            return {};
    }

    // Shared with calls of Raise that are still running: they may outlive the event.
    std::shared_ptr<std::vector<Listener>> _listeners = std::make_shared<std::vector<Listener>>();
};

}  // namespace engine
