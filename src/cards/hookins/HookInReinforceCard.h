#pragma once
#include "cards/hookins/HookInTimed.h"
#include "engine/core/Color.h"

#include <memory>

class ClanCard;
class GUILevelBadge;
class GUILevelBar;
namespace engine {
class Label;
}

// Shows which member lends the hero of a clan card, the hero's level, and when he can fight again.
class HookInReinforceCard : public HookInTimed {
  public:
    engine::Ref<GUILevelBadge> LevelBadge{};
    engine::Ref<engine::Label> LabelClanMember{};  // shows a player's name, so markup is switched off
    engine::Ref<engine::Label> LabelCooldown{};
    engine::Ref<GUILevelBar> SliderRenown{};  // may be null
    engine::Color LabelClanMemberColor{};

    void Refresh() override;

  private:
    void ShowMember(const ClanCard& card, bool rests);

    std::shared_ptr<ClanCard> _lastCard{};
    bool _rested = false;  // whether the hero was resting when the panel was last drawn
};
