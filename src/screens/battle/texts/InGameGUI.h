#pragma once
#include "battle/board/CombatTexts.h"
#include "engine/core/Component.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace engine {
class Object;
class Pool;
class Sound;
}  // namespace engine

// Shows the texts that rise over the heroes, taken from the pool on this object, and plays the sounds of
// special hits.
class InGameGUI : public engine::Component, public CombatTexts {
  public:
    static engine::Ref<InGameGUI> Instance;

    float PopupHeroMinimumInterval = 0.4F;  // seconds between two texts with the same key
    std::shared_ptr<engine::Sound> CriticalSound{}, DeflectSound{};

    void ShowHit(GameHero& hero, const AttackRecord::TargetAttack& hit) override;
    void PopupText(glm::vec3 point, const std::string& text, engine::Color color,
                   const std::string& key) override;
    void PopupSmallText(glm::vec3 point, const std::string& text, engine::Color color) override;
    void PopupElement(glm::vec3 point, ElementType element, const std::string& code, int32_t damage) override;

    void OnCreated() override;
    void OnDestroyed() override { CombatTexts::Forget(*this); }

  private:
    engine::Object* Spawn(std::string_view list, glm::vec3 point);
    void SpawnText(std::string_view list, glm::vec3 point, const std::string& text, engine::Color color);

    engine::Ref<engine::Pool> _pool{};
    std::map<std::string, double> _popupLast{};  // the game time at which the last text of a key shows
};
