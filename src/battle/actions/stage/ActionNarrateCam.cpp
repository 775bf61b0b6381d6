#include "battle/actions/stage/ActionNarrateCam.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattleStory.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/level/ReadTile.h"

BATTLE_ACTION("ncam", ActionNarrateCam);

void ActionNarrateCam::DoReadJSON(const engine::Json& element) {
    const std::string_view place = element["p"].View();
    if (place == "CENTER") {
        _camOrder.emplace();
    } else if (const auto tile = ReadTile(place)) {
        _camOrder.emplace(*tile);
        _camOrder->ForcePosition = BattleStory::Instance().IsBlack();
    }
}

void ActionNarrateCam::OnPerform(bool) {
    if (!_camOrder) return ActionCompleted();
    // The camera leaves out a short move, except on a black screen, where the player does not see the move.
    if (BattleStory::Instance().IsBlack()) _camOrder->ForcePosition = true;
    _camOrder->MoveCam(Completion());
}

void ActionNarrateCam::OnSkip(bool) {
    if (_camOrder) LevelManager::Instance->Queue.SkippingLastCamOrder = _camOrder;
}
