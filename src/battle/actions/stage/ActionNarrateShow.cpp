#include "battle/actions/stage/ActionNarrateShow.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"

BATTLE_ACTION("nshow", ActionNarrateShow);

void ActionNarrateShow::DoReadJSON(const engine::Json& element) {
    _heroIDs = JSONSerializable::SimpleListFromJSON_Int(element["hids"]);
}

void ActionNarrateShow::OnPerform(bool activeTurn) {
    OnSkip(activeTurn);
    ActionCompleted();
}

void ActionNarrateShow::OnSkip(bool) {
    LevelManager& board = *LevelManager::Instance;
    for (GameHero* hero : _heroIDs.empty() ? board.GetHeroes() : board.GetHeroes(_heroIDs)) {
        if (_heroIDs.empty() && !hero->Hidden) continue;
        hero->Hidden = false;
        hero->Host().SetActive(true);
        BattleBoard::Instance().MoveGameUnit(*hero);  // from now on the unit blocks its tile
    }
}
