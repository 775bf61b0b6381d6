#pragma once
#include "engine/core/Upward.h"

#include <cstdint>
#include <functional>
#include <vector>

namespace engine {
class Json;
}

// Where a battle leads. Without screens a loaded battle starts by itself, one that must be loaded again is,
// and the summary has been seen in the next frame; beyond that nothing follows.
class BattleExits : public engine::Upward<BattleExits> {
  public:
    using Callback = std::function<void()>;

    virtual ~BattleExits() = default;
    // The board stands: the caller who shows it calls ShowAndStart.
    virtual void LevelLoaded();
    virtual void ReloadBattle(int32_t gameID);  // it is no longer the server's
    // With what the player has won, if he has won something. `completed` once he has seen all of it.
    virtual void ShowSummary(const engine::Json& claim, Callback completed);

    // From a board that was left.
    virtual void ShowMap(bool /*newAreas*/ = false) {}
    virtual void ShowWar() {}
    virtual void ShowHub() {}
    virtual void NextBattle(int32_t /*afterGameID*/) {}   // of the area
    virtual bool HasDeckEditor() const { return false; }  // else no summary leads there
    // For the next battle of the area. Only these of its heroes fight, or all.
    virtual void EditDeck(int32_t /*deckID*/, int32_t /*afterGameID*/,
                          const std::vector<int32_t>& /*heroIDs*/ = {}) {}
    virtual void LeaveLand() {}  // a battle is on its way: the map may drop its pictures
    virtual void ReadyLand() {}  // ... and load them again
};
