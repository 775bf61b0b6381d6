#pragma once
#include "screens/flow/tutorials/TutorialControllerBattle.h"

// The first battle: select the hero, walk to an enemy, strike him with a card or without, end the turn; and
// later put up a defence.
class TutorialFirstBattle : public TutorialControllerBattle {
  public:
    enum class State {
        None,
        MoveClickTile,
        MoveClickConfirm,
        EndTurn,
        SelectHero,
        ClickCardAttack,
        PlayCardAttack,
        AttackTarget,
        ClickDefenseCard,
        PlayDefenseCard,
        TakeWalkBack,
    };

    // ---- set in the layout ----
    Hint HintMoveClickTile{}, HintMoveClickConfirm{}, HintSelectHero{}, HintClickCardAttack{},
        HintClickToPlayCard{}, HintSelectTarget{}, HintEndTurn{}, HintHeroBaseDamage{}, HintHeroBaseArmor{};
    Hint TextNoteAttackMode{}, TextNoteNonAttackCards{}, TextNoteAttacks{}, TextNoteArmor{};
    Part HintTargetEndTurn{}, HintTargetHeroBaseDamage{}, HintTargetHeroBaseArmor{};

    void DoRefresh() override;
    void HideAndReset() override { Reset(); }

  protected:
    void ShowState() override;
    std::string_view ProgressName() const override { return "tut1B"; }

  private:
    void Find(State state, const char* logged, GUICard* card = nullptr);
    // Each returns true if it has chosen the next state, which may be None.
    bool FindAttack(GameHero& hero);
    bool FindMove(const GameHero& hero);
    bool FindEndOfTurn(GameHero& hero);

    void ShowEndOfTurn();
    void ShowMoveTile();
    void ShowMoveToConfirm();
    void ShowAttackCard();
    void ShowTarget();
    void ShowSigns();  // explains the card's numbers

    engine::Ref<GUICard> _targetCard{};
    BoardChoice::State _shownFor{};  // the choice that the hints explain; another choice needs new hints
};
ENUM_NAMES(TutorialFirstBattle::State, None, MoveClickTile, MoveClickConfirm, EndTurn, SelectHero,
           ClickCardAttack, PlayCardAttack, AttackTarget, ClickDefenseCard, PlayDefenseCard, TakeWalkBack)
