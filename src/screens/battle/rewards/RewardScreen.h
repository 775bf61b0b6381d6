#pragma once
#include "engine/data/Json.h"
#include "gui/elements/GUIElement.h"

#include <functional>
#include <memory>

class ServerGame;

// A page of the rewards of a battle. The summary shows the pages one after another, and skips those without
// content; the last one stays until the player goes on.
class RewardScreen : public GUIElement {
  public:
    using Callback = std::function<void()>;

    std::shared_ptr<ServerGame> Game{};
    engine::Json RewardJSON{};  // what the server tells about the finished battle and its rewards

    bool ShouldShow(const std::shared_ptr<ServerGame>& game, const engine::Json& claim);
    void Show(Callback done);  // `done` is called once
    void Complete();           // ends the page: cancels its CallLater calls, and calls `done`
    bool Completed() const { return _completed; }

    // If the page is hidden before its end, `done` is not called. Its 3D models are hidden, too.
    void Hide() override;
    void DoAwake() override { Host().SetActive(false); }

  protected:
    virtual bool ShouldShow() { return false; }  // an override may also store here what DoShow will show
    virtual void DoShow() = 0;

  private:
    Callback _callback{};
    bool _completed = false;
};
