#pragma once
#include "battle/board/BattleBoard.h"
#include "gui/screens/GUIScreen.h"

#include <functional>
#include <string>
#include <vector>

namespace engine {
class Label;
}

// Shows every effect of the content between figures, at one target or at three. A second press on the button
// of a lasting effect removes it.
class GalleryEffects : public GUIScreen, public BattleBoard {
  public:
    std::vector<std::string> Figures{};  // the first one attacks the others
    std::vector<engine::Ref<engine::Object>> Stands{};
    engine::Ref<engine::Object> Place{};   // the parent of the effects
    engine::Ref<engine::Label> Targets{};  // the number of targets
    engine::Ref<engine::Label> Told{};     // the last attack or played effect, and whether it has called back

    ~GalleryEffects() override { BattleBoard::Forget(*this); }

    void SwitchTargets();
    void Attack(const std::string& name);
    void Play(const std::string& name);
    void Lay(const std::string& name);

    GameHero* GetHero(int32_t heroID) const override;
    engine::Object* EffectPlace() const override { return Place.Get(); }

    void OnStart() override;

  private:
    std::function<void()> Tell(const std::string& name) const;

    std::vector<engine::Ref<GameHero>> _heroes{};
    size_t _targets = 1;
};
