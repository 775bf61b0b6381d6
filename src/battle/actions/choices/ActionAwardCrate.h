#pragma once
#include "battle/actions/choices/AwardDisplay.h"
#include "battle/actions/choices/PlayerChoice.h"

#include <optional>

// The player has won a crate, and opens it. The next action of this kind brings the cards that were in it.
class ActionAwardCrate : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnContinue(bool activeTurn) override;
    void OnEnded() override;
    void OnDestroyed() override;

  private:
    void ShowCrateInitial();
    void OpenCrate();

    int32_t _blockID = 0;
    RecordList<ServerCard> _crate{};  // a single card, with the name and picture of the crate
    std::optional<RecordList<ServerCard>> _crateCards{};
    AwardDisplay _display{};
    PlayerChoice _choice{*this};
    bool _opened = false;
};
