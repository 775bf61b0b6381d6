/*
 * Gives out the chat in use, or one that does nothing.
 */
#include "net/chat/ChatLink.h"

namespace {

ChatLink* used = nullptr;

}  // namespace

ChatLink& ChatLink::Instance() {
    static ChatLink nobody;
    return used ? *used : nobody;
}
void ChatLink::Use(ChatLink* chat) { used = chat; }
