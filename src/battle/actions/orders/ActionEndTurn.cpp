#include "battle/actions/orders/ActionEndTurn.h"

#include "battle/actions/reading/ActionTable.h"
#include "battle/actions/units/PostActionMessage.h"
#include "battle/board/BattlePanel.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/camera/BoardView.h"
#include "net/session/VaneNetwork.h"

BATTLE_ACTION("etf", ActionEndTurn);

namespace {

constexpr float PlainView = 0.5F;  // times the camera's usual speed

}  // namespace

bool ActionEndTurn::IsPlayersTurn() const { return _newActiveUser == VaneNetwork::GetUserID(); }

void ActionEndTurn::DoReadJSON(const engine::Json& element) {
    if (element.Has("nt")) _newTurn = element["nt"].Int();
    _newActiveUser = element["nau"].Int();
    _sync = element["sync"].TextOr("");
    if (!IsPlayersTurn()) return;
    auto& banner = PostAction::CreatePostAction<PostActionMessage>(*this);
    banner.MessageText = "Your\n<size=-30>Turn</size>";
    banner.Duration = 1;
}

void ActionEndTurn::OnPerform(bool) { engine::StartRoutineFor(*this, ShowHeroes()); }

engine::Routine ActionEndTurn::ShowHeroes() {
    co_await engine::NextFrame();
    if (IsPlayersTurn() && LevelManager::Instance)
        BoardView::Instance().GoTo(BoardView::Reason::TurnBegins,
                                   LevelManager::Instance->GetCenterHeroPosition(), {}, PlainView, true);
    ActionCompleted();
}

void ActionEndTurn::OnEnded() {
    if (!ValidFromServer) return;
    if (Game) Game->GoToNextTurn(_newTurn.value_or(Game->Turn), _newActiveUser);
    BattlePanel::Instance().RotateEndTurn(!IsPlayersTurn());
    // Now, and not only when the cards are drawn: the hand rises, and could cover his heroes.
    if (IsPlayersTurn()) BoardView::Instance().ShowCompany(BoardView::Reason::TurnBegins);
    // The digest of a replayed turn does not fit the hand, which has changed since.
    if (!_sync.empty() && !TurnReplay && LevelManager::Instance)
        LevelManager::Instance->Link.VerifyGameSync(_sync);
}

float ActionEndTurn::DelayAfter() const { return IsPlayersTurn() ? _defaultDelayAfter : 0.2F; }
