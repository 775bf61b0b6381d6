#pragma once
#include "cards/hookins/HookIn.h"
#include "engine/core/Color.h"

class ServerCard;

// If the player gets another card in place of a reward, lays that card over the reward.
class HookInCardOnTop : public HookIn {
  public:
    engine::Ref<engine::Object> CardAnchor{}, Arrow{};
    float CardWidth = 0;
    engine::Color ParentCardShade{};  // shade of the card below
    float Delay = 0;                  // seconds

    void ShowCard();

    void Refresh() override;

  private:
    engine::Routine DoShowCard();

    engine::Ref<GUICard> _onTopCard{};
    engine::RoutineHandle _showing{};
};
