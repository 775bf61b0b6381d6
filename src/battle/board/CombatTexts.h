#pragma once
#include "battle/board/AttackRecord.h"
#include "engine/core/Color.h"
#include "engine/core/Upward.h"

#include <glm/vec3.hpp>
#include <string>

// The texts that rise over the board. They change nothing in the battle.
class CombatTexts : public engine::Upward<CombatTexts> {
  public:
    virtual ~CombatTexts() = default;
    // Shows that a hit was deflected or critical, or that the hero is immune to its element, resists it or is
    // weak to it. GameHero shows the damage itself.
    virtual void ShowHit(GameHero&, const AttackRecord::TargetAttack&) {}
    // Texts with the same key are shown one after another.
    virtual void PopupText(glm::vec3 /*point*/, const std::string& /*text*/, engine::Color,
                           const std::string& /*key*/) {}
    virtual void PopupSmallText(glm::vec3 /*point*/, const std::string& /*text*/, engine::Color) {}
    virtual void PopupElement(glm::vec3 /*point*/, ElementType, const std::string& /*code*/,
                              int32_t /*damage*/) {}
};
