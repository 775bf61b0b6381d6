#pragma once
#include "battle/board/ClientAction.h"

// Parts of the board move: a gate opens, a mill turns.
class ActionNarrateAnimate : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    float DelayAfter() const override { return 0; }

  private:
    struct AnimData {
        std::string ObjectName{}, AnimationName{};
    };
    std::vector<AnimData> _animations{};
    size_t _animationCount = 0;  // how many animations still run
};
