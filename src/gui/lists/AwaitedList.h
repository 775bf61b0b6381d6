#pragma once
#include "engine/core/Component.h"
#include "foundation/time/GrowingPause.h"

// Lies over a list that the server has to send. While the list is visible and has not come, it is asked for
// again, and a text says that it could not be loaded. An empty list counts as come.
class AwaitedList : public engine::Component {
  public:
    engine::Ref<engine::Object> Words{};

    // To be called when a page has asked for the list. Until `Came`, `askAnew` is called after 5 seconds, and
    // then less and less often; it has to do nothing while an answer is on its way. A page that repeats its
    // request by itself gives no function. `hasOlder`: the list shows older entries meanwhile, so no text
    // lies over them.
    void Await(
        std::function<void()> askAnew = [] {}, bool hasOlder = false);
    void Came();
    bool IsAwaited() const { return _askAnew != nullptr; }

    void OnEnabled() override;

  private:
    engine::Routine AskAnew();

    std::function<void()> _askAnew{};
    bool _hasOlder = false;
    GrowingPause _pause{5, 30};
    engine::RoutineHandle _asking{};
};
