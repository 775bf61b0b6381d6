/*
 * A component that offers itself as the BattleExits in use when it is created and withdraws when
 * it is destroyed, so that the battle code can ask for the next screen through the interface
 * alone.
 */
#pragma once
#include "battle/board/BattleExits.h"
#include "engine/core/Component.h"

// Leads the player from the board to the screen that follows.
class ShownBattleExits : public engine::Component, public BattleExits {
  public:
    void OnCreated() override { BattleExits::Use(this); }
    void OnDestroyed() override { BattleExits::Forget(*this); }

    void LevelLoaded() override;
    void ReloadBattle(int32_t gameID) override;
    void ShowSummary(const engine::Json& claim, Callback completed) override;  // ShownBattleExitsSummary.cpp

    void ShowMap(bool newAreas) override;
    void ShowWar() override;
    void ShowHub() override;
    void NextBattle(int32_t afterGameID) override;
    // When this is false, EditDeck skips the editor and starts the next battle.
    bool HasDeckEditor() const override;
    void EditDeck(int32_t deckID, int32_t afterGameID, const std::vector<int32_t>& heroIDs) override;
    void LeaveLand() override;
    void ReadyLand() override;
};
