#pragma once
#include "foundation/time/Timer.h"
#include "state/cards/ServerCard.h"

// A card whose effect the player has for a limited time.
class GlobalCard : public ServerCard {
  public:
    void UpdateFromJSON(const engine::Json& node, const JSONOptions& options = {}) override;

    std::shared_ptr<Timer> Deadline{};
};
