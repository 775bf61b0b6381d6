#pragma once

class VanePackage;
namespace engine {
class Json;
}

// Checks whether a reply holds what the game needs to go on.
namespace ReplyCheck {

// Marks a reply that lacks what was asked for as unreadable: else the player would wait for ever.
void RefuseEmpty(VanePackage& package);

// Whether the page tells the server's status. An unreadable status counts as none.
bool IsStatus(const engine::Json& page);
// Whether the page says that the server is up.
bool SaysAvailable(const engine::Json& page);
// Whether the server takes no requests now. A maintenance that begins after the reply was written is only
// announced. A reply without its time, "t", counts as written now.
bool IsRefusal(const engine::Json& reply);

}  // namespace ReplyCheck
