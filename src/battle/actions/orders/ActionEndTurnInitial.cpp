#include "battle/actions/orders/ActionEndTurnInitial.h"

#include "battle/actions/log/LogActionCards.h"
#include "battle/actions/orders/CardIDs.h"
#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattleBoard.h"
#include "battle/board/BattlePanel.h"
#include "battle/figures/units/GameUnit.h"
#include "cards/CardTable.h"
#include "engine/core/Log.h"
#include "net/session/VaneNetwork.h"

BATTLE_ACTION("eti", ActionEndTurnInitial);

namespace {

constexpr float SecondsOfHandingOver = 1, SecondsToEnd = 0.5F;

}  // namespace

ActionEndTurnInitial* ActionEndTurnInitial::Create(const RecordList<ServerCard>& discards) {
    auto& order = CreateAction<ActionEndTurnInitial>();
    order._userID = VaneNetwork::GetUserID();
    order._chosen = GameUnit::Selected;
    order.Parameters = {{"t", "eti"}, {"gid", std::to_string(BattleBoard::Instance().GameID())}};
    if (!discards.empty()) order.Parameters.Set("dc", CardIDs(discards));
    return &order;
}

void ActionEndTurnInitial::DoReadJSON(const engine::Json& element) {
    if (element.Has("au")) _userID = element["au"].Int();
    _discards = JSONSerializable::ListFromJSON<ServerCard>(element["dcc"]);
}

bool ActionEndTurnInitial::OnActionRejected() {
    engine::LogInfo("END TURN FAILED!");
    BattlePanel::Instance().RotateEndTurn(false);
    if (_chosen) _chosen->Select();
    return true;
}

void ActionEndTurnInitial::OnPerform(bool) {
    BattlePanel::Instance().RotateEndTurn(_userID == VaneNetwork::GetUserID());
    engine::StartRoutineFor(*this, HandOver());
}

engine::Routine ActionEndTurnInitial::HandOver() {
    co_await engine::Seconds(SecondsOfHandingOver);
    WaitForServerData(WhilePerforming([this] { ReplayDiscards(); }), SecondsToEnd);
}

void ActionEndTurnInitial::ReplayDiscards() {
    if (_discards.empty()) return ActionCompleted();
    BattlePanel::Instance().ReplayDiscardedCards(
        {.UserID = _userID, .Which = _discards, .IsTurnReplay = TurnReplay}, Completion());
}

void ActionEndTurnInitial::OnEnded() {
    for (const auto& card : _discards) CardTable::Instance().RemoveCardFromHand(card->CardID);
}

void ActionEndTurnInitial::LogAction() {
    if (!_discards.empty()) LogActionCards::RecordDiscardCards(_userID, _discards);
}
