#pragma once
#include "battle/board/ClientAction.h"

// Heroes who were hidden step forth.
class ActionNarrateShow : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnSkip(bool activeTurn) override;
    float DelayAfter() const override { return 0; }

  private:
    std::vector<int32_t> _heroIDs{};  // empty: all hidden heroes
};
