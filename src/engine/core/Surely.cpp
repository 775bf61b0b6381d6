/*
 * Wraps a callback so that its copies share one SureCall: the first Run takes the callback out,
 * and the destructor posts it to Completions if it is still there.
 */
#include "engine/core/Surely.h"

#include "engine/core/Completions.h"
#include "engine/core/Component.h"

#include <memory>
#include <utility>

namespace engine {
namespace {

// Shared by all copies of the function, so that only one of them calls.
class SureCall {
  public:
    SureCall(Component& owner, std::function<void()> call) : _owner(owner), _call(std::move(call)) {}
    SureCall(const SureCall&) = delete;
    SureCall& operator=(const SureCall&) = delete;
    ~SureCall() {
        if (!_call || !_owner) return;
        // The posted function carries its own reference and callback, since this object is gone
        // when it runs.
        Completions::Post([owner = _owner, call = std::move(_call)] {
            if (owner) call();
        });
    }
    void Run() {
        if (const auto call = std::exchange(_call, nullptr); call && _owner) call();
    }

  private:
    Ref<Component> _owner;
    std::function<void()> _call;
};

}  // namespace

std::function<void()> Surely(Component& owner, std::function<void()> call) {
    return [sure = std::make_shared<SureCall>(owner, std::move(call))] { sure->Run(); };
}

}  // namespace engine
