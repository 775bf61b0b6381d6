#pragma once
#include "engine/data/Json.h"
#include "gui/elements/GUIElement.h"

#include <functional>
#include <memory>

class ServerGame;

// One of the pages on which a player sees what a battle has brought. The summary shows them one after
// another, each only if there is something for it; the last one stays until the player goes on.
class RewardScreen : public GUIElement {
  public:
    using Callback = std::function<void()>;

    std::shared_ptr<ServerGame> Game{};
    engine::Json RewardJSON{};  // all that the battle has brought

    bool ShouldShow(const std::shared_ptr<ServerGame>& game, const engine::Json& claim);
    void Show(Callback done);  // `done` comes once
    void Complete();           // what it would still do later is dropped
    bool Completed() const { return _completed; }

    // Before its end, too: then it never tells. What it shows over the screens goes with it.
    void Hide() override;
    void DoAwake() override { Host().SetActive(false); }

  protected:
    virtual bool ShouldShow() { return false; }  // may prepare its data
    virtual void DoShow() = 0;

  private:
    Callback _callback{};
    bool _completed = false;
};
