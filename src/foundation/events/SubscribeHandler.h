#pragma once
#include "engine/core/Component.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/data/OrderedMap.h"

#include <functional>
#include <vector>

// Callbacks of scene components, for senders that outlive them. A component has one callback: subscribing
// again replaces it, but keeps its place. Callbacks of destroyed components are dropped.
template <class... Args>
class SubscribeHandler {
  public:
    using Callback = std::function<void(Args...)>;

    void Subscribe(engine::Component& component, Callback callback) {
        _subs.Set(component.Number(), {engine::Ref<engine::Component>(component), std::move(callback)});
    }

    // The callbacks in the order in which their components first subscribed.
    std::vector<Callback> GetSubscribers() {
        Prune();
        std::vector<Callback> callbacks;
        for (const auto& [number, subscriber] : _subs) callbacks.push_back(subscriber.Call);
        return callbacks;
    }

    // Calls the current subscribers, except those that are destroyed by an earlier callback.
    void Raise(Args... args) {
        Prune();
        std::vector<Subscriber> subscribers;
        for (const auto& [number, subscriber] : _subs) subscribers.push_back(subscriber);
        for (const Subscriber& subscriber : subscribers)
            if (subscriber.Owner) engine::Guard("a subscriber", [&] { subscriber.Call(args...); });
    }

  private:
    struct Subscriber {
        engine::Ref<engine::Component> Owner{};
        Callback Call{};
    };
    void Prune() {
        _subs.RemoveIf([](uint32_t, const Subscriber& subscriber) { return !subscriber.Owner; });
    }
    engine::OrderedMap<uint32_t, Subscriber> _subs{};
};
