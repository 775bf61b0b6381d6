#pragma once
#include "engine/core/Upward.h"
#include "engine/data/Json.h"

#include <cstdint>

// What the chat has to know of the player, and the news of other kinds that come over its socket. The
// player's data implements it; without an implementation he is in no clan.
class ChatPlayer : public engine::Upward<ChatPlayer> {
  public:
    virtual ~ChatPlayer() = default;
    virtual int32_t ClanID() const { return 0; }  // 0: none
    virtual bool MayJoinOfficers() const { return false; }
    virtual bool IsReadyToPlay() const { return true; }
    virtual void UpdateClan(const engine::Json& /*section*/) {}
    virtual void UpdateQuests(const engine::Json& /*section*/) {}
};
