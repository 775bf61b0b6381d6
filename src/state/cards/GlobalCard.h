#pragma once
#include "foundation/time/Timer.h"
#include "state/cards/ServerCard.h"

// An effect that the player has for a time.
class GlobalCard : public ServerCard {
  public:
    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) override;

    std::shared_ptr<Timer> Deadline{};
};
