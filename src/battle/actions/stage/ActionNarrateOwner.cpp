#include "battle/actions/stage/ActionNarrateOwner.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameHero.h"

BATTLE_ACTION("no", ActionNarrateOwner);

void ActionNarrateOwner::DoReadJSON(const engine::Json& element) {
    _heroID = element["hid"].Int();
    _ownerID = element["o"].Int();
}

void ActionNarrateOwner::OnPerform(bool activeTurn) {
    OnSkip(activeTurn);
    ActionCompleted();
}

void ActionNarrateOwner::OnSkip(bool) {
    if (GameHero* hero = BattleBoard::Instance().GetHero(_heroID)) hero->ChangeOwner(_ownerID);
}
