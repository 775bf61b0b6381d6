#include "screens/flow/tutorials/TutorialControllerDeck.h"

#include "battle/board/BattleBoard.h"
#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/core/Screen.h"
#include "engine/ui/ScrollView.h"
#include "gui/buttons/GUIButton.h"
#include "gui/follow/GUIFollowTarget.h"
#include "gui/lists/ScrollInfinite.h"
#include "screens/collection/PanelDeckManagerEdit.h"
#include "state/battles/ServerGame.h"
#include "state/cards/ServerCard.h"

#include <algorithm>

AUTHORED(TutorialControllerDeck, TutorialController, HintSelectCard, HintClickContinue, HintTargetContinue);

namespace {

constexpr float ScreenEdge = 100;  // pixels

float ScreenX(const GUICard& card) { return card.AnchorTop->Transform().Position().x; }

}  // namespace

// `now` is false when the summary asks, while the battle is still on the board.
bool TutorialControllerDeck::CanActivate(bool now) const {
    const auto battle =
        now ? PanelDeckManagerEdit::Instance->ContinueFromGame : BattleBoard::Instance().Game();
    return battle && battle->HasTag(Index);
}

void TutorialControllerDeck::DoActivate() {
    PanelDeckManagerEdit::Instance->OnStarsRefreshed.Add(this, [this] { Refresh(); });
    _currentState = {};
    HideAll();
}

void TutorialControllerDeck::DoDeactivate() {
    PanelDeckManagerEdit::Instance->OnStarsRefreshed.Remove(this);
    HideAll();
}

// ---- the Continue button ----------------------------------------------------------------------------------

void TutorialControllerDeck::HideAll() {
    TutorialController::HideAll();
    _targetCard = nullptr;
    AllowContinue(false);
}

PanelDeckManagerEdit& TutorialControllerDeck::Editor() { return *PanelDeckManagerEdit::Instance; }

void TutorialControllerDeck::ShowContinue() {
    AllowContinue(true);
    // While the deck can take another card, the pointer at that card takes its place.
    Ask(HintClickContinue, HintTargetContinue, [this] {
        const bool isFree = !HintSelectCard->Host().IsActive() && TakesTaps(*HintTargetContinue);
        return isFree ? std::optional(std::string()) : std::nullopt;
    });
}

void TutorialControllerDeck::AllowContinue(bool allow) {
    const PanelDeckManagerEdit* editor = PanelDeckManagerEdit::Instance.Get();
    auto* button = editor ? editor->PanelContinueToGame->GetBelow<GUIButton>(engine::Parts::All) : nullptr;
    if (button) button->SetInteractable(allow);
}

// ---- the card to select -----------------------------------------------------------------------------------

void TutorialControllerDeck::ShowCard(const ScrollInfinite& list) {
    if (const GUICard* card = KeepCardInSight(list)) engine::LogInfo("SELECT CARD: " + card->Card->Name);
}

const GUICard* TutorialControllerDeck::KeepCardInSight(const ScrollInfinite& list) {
    if (_targetCard && IsGoal(*_targetCard, list)) return nullptr;
    _targetCard = nullptr;
    for (ListItem* item : list.GetListItems())
        if (auto* card = dynamic_cast<GUICard*>(item); card && IsGoal(*card, list))
            if (!_targetCard || ScreenX(*card) < ScreenX(*_targetCard)) _targetCard = card;
    if (_targetCard)
        AskForButton(HintSelectCard, _targetCard->AnchorTop);
    else
        Withdraw(HintSelectCard);
    return _targetCard.Get();
}

bool TutorialControllerDeck::IsGoal(const GUICard& card, const ScrollInfinite& list) const {
    if (!card.Host().IsActiveInTree() || !card.Card || !CanTake(*card.Card)) return false;
    const engine::Object& view = list.ScrollRect()->Host();
    const engine::Rect shown = view.Rect()->Local();
    const float left = view.Transform().ToWorld({shown.Min, 0}).x;
    const float right = view.Transform().ToWorld({shown.Max(), 0}).x;
    const float x = ScreenX(card);
    return x >= std::max(left, ScreenEdge) && x <= std::min(right, engine::Screen::Size().x - ScreenEdge);
}
