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

// What the board asks of the kinds of actions, which lie above it.
class ActionKinds : public engine::Upward<ActionKinds> {
  public:
    using Actions = std::vector<engine::Ref<ClientAction>>;

    virtual ~ActionKinds() = default;

    // The actions of a reply, a stored turn or a load: objects of the container, in their order. The one that
    // answers the player's `own` action is read into that, and is not among them.
    virtual Actions Read(const std::shared_ptr<ServerGame>&, engine::Object& /*container*/,
                         const engine::Json& /*node*/, ClientAction* /*own*/) {
        return {};
    }
    virtual bool IsBlackScreen(const ClientAction&) const { return false; }
    virtual bool EndsTurnOrBattle(const ClientAction&) const { return false; }
    virtual bool MayDecideBattle(const ClientAction&) const { return false; }  // ends it, or asks the player
};
