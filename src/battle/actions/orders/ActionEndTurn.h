#pragma once
#include "battle/board/ClientAction.h"

#include <cstdint>
#include <optional>
#include <string>

// The next turn begins. The server's digest of the board is compared with the client's, except in a replayed
// turn.
class ActionEndTurn : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnEnded() override;
    float DelayAfter() const override;

  private:
    bool IsPlayersTurn() const;
    engine::Routine ShowHeroes();

    std::optional<int32_t> _newTurn{};  // the number of the new turn; none: the number stays
    int32_t _newActiveUser = 0;
    std::string _sync{};  // the server's digest of the board, or none
};
