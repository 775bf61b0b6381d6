#pragma once
#include "engine/core/Component.h"
#include "foundation/time/GrowingPause.h"

// Lies over the place of a list that the server has to give. As long as the player looks and it has not come,
// the list is asked for anew, and he reads that it could not be loaded. An empty list has come: the server
// has said so.
class AwaitedList : public engine::Component {
  public:
    engine::Ref<engine::Object> Words{};

    // The page has asked for it. Until it has come, `askAnew` is called after 5 seconds, and then less and
    // less often; while an answer is on its way, that does nothing. A page that repeats its question by
    // itself gives none. Over older entries nothing is said: the player reads those meanwhile.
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
