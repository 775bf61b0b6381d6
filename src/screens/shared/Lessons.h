#pragma once
#include "engine/core/Upward.h"

class ServerDeck;

// What the tutorials want from the player.
class Lessons : public engine::Upward<Lessons> {
  public:
    enum class Task { None, Cards, Gear };

    virtual ~Lessons() = default;
    // What the player has to do for this deck in its editor before he can go on.
    virtual Task WaitsInDeckEditor(const ServerDeck& /*deck*/) const { return Task::None; }
};
