#pragma once
#include "gui/elements/GUIElement.h"

#include <memory>

class ServerQuestEvent;

// Advertises the event that is on. It is off while there is none.
class EventBanner : public GUIElement {
  public:
    virtual void Show(const std::shared_ptr<ServerQuestEvent>& event) = 0;  // or none
    virtual void OnTimerEachSecond() = 0;
};
