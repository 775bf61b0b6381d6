/*
 * Keeps the player in use, falling back to a plain default object.
 */
#include "net/chat/ChatPlayer.h"

namespace {
ChatPlayer nobody;
ChatPlayer* used = &nobody;
}  // namespace

ChatPlayer& ChatPlayer::Instance() { return *used; }
void ChatPlayer::Use(ChatPlayer* player) { used = player ? player : &nobody; }
