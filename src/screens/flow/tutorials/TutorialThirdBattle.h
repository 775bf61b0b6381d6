#pragma once
#include "screens/flow/tutorials/TutorialControllerBattle.h"

#include <string>

// The third battle: inspect a wounded enemy, and use a potion when a hero has lost more than 7 life.
class TutorialThirdBattle : public TutorialControllerBattle {
  public:
    enum class State {
        None,
        SelectEnemy,
        InspectEnemy,
        CloseInspect,
        SelectHero,
        SelectPotion,
        PlayPotion,
        SelectGiver,  // the selected hero cannot give the potion, another one can
        GivePotion,   // the potion is open, and the player chooses who drinks it
    };

    // ---- set in the layout ----
    Hint HintSelectEnemy{}, HintInspectEnemy{}, HintSelectHero{}, HintClickPotion{}, HintClickToPlayCard{};
    Hint TextNoteInspecting{}, TextNotePotion01{}, TextNotePotion02{};

    void DoActivate() override;
    void DoDeactivate() override;
    void DoRefresh() override;
    void HideAndReset() override { Reset(); }

  protected:
    void ShowState() override;

  private:
    bool FindPotion();  // returns false if FindInspection has to choose the next state
    State FindPotionStep(GameHero& selected);
    void FindInspection(GameHero& hero);
    void ShowEnemy();
    void ShowInspect();
    void AskHero(GameHero& hero, Deed deed, const Gestures& words);

    engine::Ref<GameHero> _targetEnemy{}, _targetHero{};
    engine::Ref<GameHero> _patient{};  // the badly hurt hero whom the player has selected last
    engine::Ref<GUICard> _targetCard{};
    bool _inspectWasDone = false;  // the player has inspected the enemy; kept on the device
    bool _enemyWasShown = false;
    int32_t _turnOfPotions = -1;  // the only turn with hints about potions; -1: not reached yet
    std::string _prefsKey = "tut3b_";
};
ENUM_NAMES(TutorialThirdBattle::State, None, SelectEnemy, InspectEnemy, CloseInspect, SelectHero,
           SelectPotion, PlayPotion, SelectGiver, GivePotion)
