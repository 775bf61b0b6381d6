#pragma once
#include "engine/core/Routine.h"
#include "engine/sound/Sound.h"
#include "gui/elements/GUIElement.h"

#include <functional>
#include <memory>

class GUILevelBar;
class InjuryPanel;
class ModelDisplay;
class RewardXP;
class ServerHero;
namespace engine {
class Label;
}

// One hero after a battle: his experience counts up, and a new level brings better numbers and a card.
class HeroCounter : public GUIElement {
  public:
    using Part = engine::Ref<engine::Object>;
    using Callback = std::function<void(HeroCounter&)>;

    // ---- set in the layout ----
    engine::Ref<engine::Label> Name{};
    engine::Ref<GUILevelBar> LevelBar{}, RenownBar{};
    engine::Ref<::InjuryPanel> InjuryPanel{};
    engine::Ref<engine::Label> Wounds{};  // tells how many injuries the hero has; shown with InjuryPanel
    Part ModelAnchor{}, CardAnchor{}, LevelUpStatPanel{};
    Part StatPopupTemplate{};
    Part XPEffect{}, LevelUpEffect{};  // 3D effects, at the hero's model
    std::shared_ptr<engine::Sound> CardSound{};
    float LevelUpDelayText = 0.1F, LevelUpDelayEffect = 0, LevelUpDelayAnimation = 0.3F,
          LevelUpDelayStat = 1.5F, LevelUpDelayStat2 = 0.7F, LevelUpDelayCard = 0.5F;  // seconds

    bool Cheers = true;  // the model cheers at a new level
    // `finished` is called once, after the last animation.
    void Init(std::shared_ptr<RewardXP> reward, ModelDisplay* model, Callback finished);
    void ShowXP(float delay);
    bool IsLevelUp() const { return _isLevelUp; }

  private:
    engine::Routine CountXP(float delay);
    void PopUpXP(const std::string& text, float height);
    void FinishedCount();
    void Finished();

    void LevelUp();
    void DoLevelUpText();
    void DoLevelUpEffect();
    void DoLevelUpAnimation();
    std::vector<std::string> WhatHeHasLearned() const;  // a line for each new skill or better number
    engine::Routine DoLevelUpStat();
    void ShowLevelUpCard();
    void TurnLevelUpCard();
    void ShowEffect(const Part& effect) const;

    std::shared_ptr<RewardXP> _rewardXP{};
    std::shared_ptr<ServerHero> _serverHeroCopy{};  // or none
    engine::Ref<ModelDisplay> _modelDisplay{};      // or none
    Part _experience{};  // the experience that popped up last; none once it has faded
    Callback _callback{};
    bool _isLevelUp = false;
};
