#pragma once
#include "cards/hookins/HookIn.h"
#include "engine/core/Color.h"

#include <memory>

class GUILevelBadge;
class GUILevelBar;
namespace engine {
class Animator;
class Label;
class Sound;
}  // namespace engine

// A hero's level and strength on his card, and the light of a potion that works on him.
class HookInHero : public HookIn {
  public:
    engine::Ref<GUILevelBadge> LevelBadge{};
    engine::Ref<GUILevelBar> SliderXP{}, SliderRenown{};
    engine::Ref<engine::Label> LabelDamage{}, LabelArmor{}, LabelLife{};
    engine::Ref<engine::Object> DamageSword{}, DamageArrow{};  // signs for melee and ranged attacks
    engine::Ref<engine::Animator> Glow{};
    std::shared_ptr<engine::Sound> SoundGlow0{}, SoundGlow1{};
    engine::Color LabelsColor{};

    void StartGlow();     // starts a glow that stays
    void ContinueGlow();  // makes the glow flare up and end

    void Refresh() override;
    void ShowStrength();  // shows the hero's damage, armor and life
    void EnabledRefresh() override;

    // ---- called by the glow's clips ----
    void PlayGlowSound0();
    void PlayGlowSound1();
};
