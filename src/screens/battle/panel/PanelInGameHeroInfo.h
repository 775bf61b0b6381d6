#pragma once
#include "gui/screens/GUIScreen.h"

#include <cstdint>

class GameHero;
class GUICardList;
class ListItem;
namespace engine {
class Label;
}

// Shows PanelInGame::HeroOfInfo, or the selected hero, with the cards that lie on him and on his whole party.
// A tap beside the cards closes the screen, and so does the next action in the battle.
class PanelInGameHeroInfo : public GUIScreen {
  public:
    engine::Ref<engine::Label> Title{}, SubTitle{};
    engine::Ref<GUICardList> EffectCardList{}, TeamCardList{};  // to hide TeamCardList, hide its parent
    engine::Ref<engine::Object> NoEffectsMessage{};

    void OnStart() override;
    void OnShow(bool wasVisible) override;
    void OnHide(bool wasVisible) override;
    void OnFrame() override;

  private:
    void ShowHero(GameHero& hero);

    int32_t _wait = 0;  // number of the wait for the tap that closes this screen; 0: none
};
