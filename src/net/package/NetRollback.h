#pragma once
#include "engine/core/Upward.h"

#include <cstdint>
#include <string>

// What requests give back to the player's record when they are refused. Whatever the server has told since
// the change is right already: each time it tells an amount anew, that amount gets a new edition, and changes
// of an earlier one are not given back.
class NetRollback : public engine::Upward<NetRollback> {
  public:
    virtual ~NetRollback() = default;
    virtual uint32_t MoneyEdition() const { return 0; }
    virtual uint32_t CardEdition(int /*cardId*/) const { return 0; }
    virtual void GiveBack(int /*gold*/, int /*gems*/, int /*war*/) {}
    virtual void GiveBackCard(int /*cardId*/, int /*copies*/, int /*upgraded*/, uint32_t /*edition*/) {}
    virtual std::string Balances() const { return {}; }  // for the log
    static uint32_t NewEdition();                        // no two are alike, whatever they are of
};
