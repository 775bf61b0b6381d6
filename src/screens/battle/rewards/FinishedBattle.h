#pragma once
#include "engine/data/Json.h"

#include <cstdint>
#include <functional>
#include <utility>

// The rewards of a finished battle. For the id of another battle, Claim is empty and Complete does nothing.
class FinishedBattle {
  public:
    using Callback = std::function<void()>;

    FinishedBattle() = default;
    FinishedBattle(int32_t gameID, engine::Json claim, Callback completed)
        : _gameID(gameID), _claim(std::move(claim)), _completed(std::move(completed)) {}

    int32_t GameID() const { return _gameID; }
    engine::Json Claim(int32_t gameID) const { return gameID == _gameID ? _claim : engine::Json(); }
    // Call when the player has seen all rewards: calls `completed`, once.
    void Complete(int32_t gameID) {
        const Callback completed = gameID == _gameID ? std::exchange(_completed, nullptr) : nullptr;
        if (completed) completed();
    }

  private:
    int32_t _gameID = 0;
    engine::Json _claim{};
    Callback _completed{};
};
