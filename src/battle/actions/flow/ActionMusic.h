#pragma once
#include "battle/board/ClientAction.h"

// Changes the music of the battle.
class ActionMusic : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnSkip(bool activeTurn) override;

  private:
    void ChangeMusic();

    std::string _musicName{};
    int32_t _musicVolume = 0;  // percent; below 1: as loud as the screen's own music
};
