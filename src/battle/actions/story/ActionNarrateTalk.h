#pragma once
#include "battle/board/ClientAction.h"
#include "foundation/tiles/Coordinate.h"

#include <optional>

// A hero speaks, or a thing on the board, until the player has read it.
class ActionNarrateTalk : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnSkip(bool activeTurn) override;
    void OnEnded() override;
    float DelayAfter() const override { return 0; }
    void OnFrame() override;

  private:
    engine::Object* FindSpeaker() const;  // where the bubble hangs
    void ShowSpeaker() const;

    int32_t _heroID = -1;
    std::optional<Coordinate> _pos{};
    std::string _text{}, _lang{};
    engine::Json _details{};  // name, class and portrait of a speaker who is no hero of this battle
    bool _allowSkip = false;  // the bubble shows
};
