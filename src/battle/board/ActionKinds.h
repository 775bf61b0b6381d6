#pragma once
#include "engine/core/Ref.h"
#include "engine/core/Upward.h"

#include <memory>
#include <vector>

class ClientAction;
class ServerGame;
namespace engine {
class Json;
class Object;
}  // namespace engine

// What the board asks about actions. Their classes belong to a higher layer of the code, which implements
// this.
class ActionKinds : public engine::Upward<ActionKinds> {
  public:
    using Actions = std::vector<engine::Ref<ClientAction>>;

    virtual ~ActionKinds() = default;

    // Reads the actions of a reply, a stored turn or a load, in their order; their objects lie below the
    // container. The answer to the player's `own` action is read into `own` and left out of the list.
    virtual Actions Read(const std::shared_ptr<ServerGame>&, engine::Object& /*container*/,
                         const engine::Json& /*node*/, ClientAction* /*own*/) {
        return {};
    }
    virtual bool IsBlackScreen(const ClientAction&) const { return false; }
    virtual bool EndsTurnOrBattle(const ClientAction&) const { return false; }
    // True if the action may end the battle, or asks the player.
    virtual bool MayDecideBattle(const ClientAction&) const { return false; }
};
