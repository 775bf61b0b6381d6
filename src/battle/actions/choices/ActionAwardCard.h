/*
 * Reads gained cards, shows them until the player taps, and puts them into play if they are
 * global.
 */
#pragma once
#include "battle/actions/choices/AwardDisplay.h"
#include "battle/board/ClientAction.h"
#include "engine/core/Routine.h"

// The player has gained cards. Global cards come into play at once.
class ActionAwardCard : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    void OnSkip(bool activeTurn) override;
    void OnEnded() override;
    void OnDestroyed() override { _display.Hide(); }

  private:
    void PutIntoPlay() const;
    engine::Routine DoShowCards();
    void CardShowDone();
    engine::Routine DoCardShowDone();

    RecordList<ServerCard> _cards{};
    bool _global = false;
    AwardDisplay _display{};
    // Holds DoShowCards and, after the tap, DoCardShowDone, so OnEnded can stop whichever is
    // current.
    engine::RoutineHandle _showing{};
};
