#pragma once
#include "battle/board/ClientAction.h"

// Heroes fall, rise, draw their weapons or stand at ease.
class ActionNarrateCharacter : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnSkip(bool activeTurn) override;

  private:
    std::vector<int32_t> _heroIDs{};
    std::string _command{}, _value{};
    size_t _count = 0;  // how many heroes have not finished yet
};
