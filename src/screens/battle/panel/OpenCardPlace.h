#pragma once
#include "engine/core/RectTransform.h"
#include "engine/core/Ref.h"

#include <cstdint>
#include <vector>

class GUICardListDisplay;

// Moves an open card and its tooltips to where they cover the least of the units and words on the board.
class OpenCardPlace {
  public:
    struct Screen {
        engine::Ref<GUICardListDisplay> DisplayCard{};  // shows the open cards; set in the layout
    };
    explicit OpenCardPlace(const Screen& screen) : _screen(screen) {}

    // Both are for a single card.
    void Lay();        // the player has just opened it
    void LayPlayed();  // it is being played
    // Called in each frame: a card that the player reads moves when words or a pointer have appeared.
    void MakeRoom();
    std::vector<engine::Rect> Covered() const;  // by all open cards and their tooltips, in pixels

  private:
    const Screen& _screen;
    int32_t _comers = 0;  // the value of BoardRoom::Comers when `MakeRoom` last placed a card
};
