#pragma once
#include "engine/core/Color.h"
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "foundation/tiles/Coordinate.h"

namespace engine {
class Label;
class SpriteRenderer;
}  // namespace engine

// The mark under a unit that can be aimed at: a ring, and a shield with the unit's armor. A tap on the mark
// counts for the unit's tile.
class TileIcon : public engine::Component {
  public:
    engine::Ref<engine::SpriteRenderer> IconSprite{}, ShieldImage{};
    engine::Ref<engine::Label> ArmorLabel{};
    engine::Ref<engine::Object> Particles{};
    engine::Ref<engine::Object> AgainstBlows{}, AgainstShots{};  // signs beside the shield for ArmorKind
    engine::Color ColorBase{}, ColorGlow{}, ColorHelp{};

    Coordinate Pos{};  // the unit's tile

    void SetGlow(bool glow);
    void SetHelps(bool helps);  // colours the ring for a card that helps the unit
    void SetParticles(bool show);
    void Lift(bool over);  // draws the mark over the figures
    void SetArmor(int32_t value, engine::Color text, engine::Color back);
    void ShowArmor(bool show);
    enum class ArmorKind { Any, Blows, Shots };
    void SetArmorKind(ArmorKind kind);  // shows what the armor counts against; Any shows no sign

    void OnCreated() override;

  private:
    bool _helps = false, _isLifted = false;
};
