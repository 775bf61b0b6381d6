#pragma once
#include "gui/elements/GUIElement.h"
#include "screens/shared/ShownHero.h"

#include <vector>

class ServerHero;
namespace engine {
class Label;
}

// The scars of a hero, and once he has three the time until he is well. Shown while he has any.
class InjuryPanel : public GUIElement {
  public:
    std::vector<engine::Ref<engine::Object>> Scars{};  // one for each injury
    engine::Ref<engine::Object> CounterContainer{};
    engine::Ref<engine::Label> Counter{};
    bool AutoUpdate = true;  // with the player's record

    void SetHero(const ShownHero& hero);
    void Refresh();

    void DoStart() override;
    void OnFrame() override;

  private:
    void HeroUpdated(const ServerHero& hero);

    ShownHero _hero{};
};
