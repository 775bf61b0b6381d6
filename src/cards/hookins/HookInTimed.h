#pragma once
#include "cards/hookins/HookIn.h"

class Timer;

// Shows a time that passes: it is drawn anew each second while it can be seen.
class HookInTimed : public HookIn {
  public:
    void OnEnabled() override;
    void OnDisabled() override;

  protected:
    // The time left, such as "01:05"; the whole time while the timer does not run.
    static std::string TimeLeft(const Timer& timer);
};
