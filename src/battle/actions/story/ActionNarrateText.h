#pragma once
#include "battle/board/ClientAction.h"

// Texts that come one below the other, by themselves or by taps, until the last one is tapped away.
class ActionNarrateText : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnEnded() override;
    float DelayAfter() const override { return 1; }  // seconds, at every speed of the battle

  private:
    void ShowNextText(bool byTap);
    void WaitForLastTap();

    std::vector<std::string> _texts{};
    size_t _nextTextIndex = 0;
};
