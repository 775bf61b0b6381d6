#pragma once
#include "engine/core/Upward.h"

#include <cstdint>
#include <functional>
#include <vector>

namespace engine {
class Json;
}

// Where a battle leads. Without screens a loaded battle starts by itself, ReloadBattle loads it again, the
// summary ends in the next frame, and the other functions do nothing.
class BattleExits : public engine::Upward<BattleExits> {
  public:
    using Callback = std::function<void()>;

    virtual ~BattleExits() = default;
    // The board is loaded: the screen that shows it calls ShowAndStart.
    virtual void LevelLoaded();
    // Loads the battle again, since the board may differ from the server's.
    virtual void ReloadBattle(int32_t gameID);
    // `claim`: what the player has won; empty for nothing. `completed` is called once he has seen all of it.
    virtual void ShowSummary(const engine::Json& claim, Callback completed);

    // Where the player goes after he has left the board.
    virtual void ShowMap(bool /*newAreas*/ = false) {}
    virtual void ShowWar() {}
    virtual void ShowHub() {}
    virtual void NextBattle(int32_t /*afterGameID*/) {}  // loads the next battle of the area

    virtual bool HasDeckEditor() const { return false; }  // false: no summary offers to change the deck
    // Opens the deck for the next battle of the area. `heroIDs`: the heroes who fight there; empty: all of
    // the deck.
    virtual void EditDeck(int32_t /*deckID*/, int32_t /*afterGameID*/,
                          const std::vector<int32_t>& /*heroIDs*/ = {}) {}
    virtual void LeaveLand() {}  // a battle is on its way: the map may drop its pictures
    virtual void ReadyLand() {}  // the map may load its pictures again
};
