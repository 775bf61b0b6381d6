#pragma once
#include "battle/board/ClientAction.h"

class GameHero;

// A hero joins the battle, with the cards that lie on him.
class ActionNarrateSpawn : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnSkip(bool activeTurn) override;

  private:
    GameHero* Spawn();  // adds the hero; none if he cannot be made, and on later calls
    // Moves the camera once, when the last of several heroes has come; not while the screen is black.
    void ShowNewcomers() const;

    engine::Ref<GameHero> _hero{};
    engine::Json _heroNode{}, _cardsNode{};
    bool _spawned = false;
};
