#pragma once
#include "engine/core/Event.h"
#include "gui/elements/GUIElement.h"

#include <string>

// The places of an event, as the event panel shows them on a page. It asks the server for its rows.
class EventRanking : public GUIElement {
  public:
    engine::Event<> UserScoreUpdated{};  // the player's rank and score have been copied into the event
    std::string RemoteListID{};          // of the event
    std::string ScoreIconSpriteName{};

    virtual void ShowList() = 0;
    virtual void Clear() = 0;
};
