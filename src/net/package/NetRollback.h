#pragma once
#include "engine/core/Upward.h"

#include <cstdint>
#include <string>

// Gives money and cards back to the player's record when a request is refused. Amounts that the server has
// sent since the change are right already: with each sending the amount gets a new edition, and changes of an
// earlier edition are not given back.
class NetRollback : public engine::Upward<NetRollback> {
  public:
    virtual ~NetRollback() = default;
    virtual uint32_t MoneyEdition() const { return 0; }
    virtual uint32_t CardEdition(int /*cardId*/) const { return 0; }
    virtual void GiveBack(int /*gold*/, int /*gems*/, int /*war*/) {}
    virtual void GiveBackCard(int /*cardId*/, int /*copies*/, int /*upgraded*/, uint32_t /*edition*/) {}
    // The player's money as a text for the log.
    virtual std::string Balances() const { return {}; }
    static uint32_t
    NewEdition();  // a number that no edition has had yet, neither of the money nor of any card
};
