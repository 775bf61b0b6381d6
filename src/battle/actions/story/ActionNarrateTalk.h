#pragma once
#include "battle/actions/story/Speaker.h"
#include "battle/board/ClientAction.h"

// A hero or a thing on the board speaks, until the player taps.
class ActionNarrateTalk : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnSkip(bool activeTurn) override;
    void OnEnded() override;
    float DelayAfter() const override { return 0; }
    void OnFrame() override;

  private:
    Speaker _speaker{};
    std::string _text{}, _lang{};
    bool _allowSkip = false;  // true while the bubble shows
};
