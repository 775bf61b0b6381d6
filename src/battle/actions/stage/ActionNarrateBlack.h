#pragma once
#include "battle/board/ClientAction.h"

// The screen goes black, perhaps with a text. As long as it stays black, the next actions follow each other
// without a pause.
class ActionNarrateBlack : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnSkip(bool activeTurn) override;
    float DelayAfter() const override { return 0; }

  private:
    float _time = 0;  // seconds; below 0: the screen stays black
    std::string _text{};
};
