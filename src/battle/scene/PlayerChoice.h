#pragma once
#include "engine/core/Ref.h"

#include <memory>

class GUICard;
class OverlayTile;
class ServerCard;

// What the player is about to do on the board. Lessons, taps and panels ask here, so that they mean the same.
struct PlayerChoice {
    enum class Step {
        Free,          // whom he selects, where he walks, whom he strikes
        ConfirmsWalk,  // a tile waits for its second tap
        ReadsCard,     // one lies open to be played, or several to choose from
        AimsCard,      // it waits for somebody, or for a tile
        Discards,
        Watches,  // cards lie over the board that are only shown
    };
    Step What = Step::Free;
    std::shared_ptr<ServerCard> Card{};  // that is open or aimed; of several the first
    engine::Ref<GUICard> Open{};         // the widget in which it lies
    bool IsReady = false;                // a tap on it, or on whom it marks, plays it
    engine::Ref<OverlayTile> Tile{};     // of the walk

    static PlayerChoice Now();
    bool operator==(const PlayerChoice&) const = default;
};
