#pragma once

class VanePackage;
namespace engine {
class Json;
}

// What replies have to hold where the game can't go on without it.
namespace ReplyCheck {

// Lets a reply that lacks it count as unreadable: else the player would wait for ever.
void RefuseEmpty(VanePackage& package);

// Whether this is the server's status. What says nothing of it shuts nobody out.
bool IsStatus(const engine::Json& page);
// ... and tells that the server is there: a caller who has asked for something else has no answer yet.
bool SaysAvailable(const engine::Json& page);
// The server takes nothing now. A maintenance that begins later by the reply's own time, "t", is only
// announced.
bool IsRefusal(const engine::Json& reply);

}  // namespace ReplyCheck
