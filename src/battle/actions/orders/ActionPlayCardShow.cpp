#include "battle/actions/orders/ActionAttack.h"
#include "battle/actions/orders/ActionPlayCard.h"
#include "battle/actions/orders/DeedMarks.h"
#include "battle/board/BattleBoard.h"
#include "battle/board/BattlePanel.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/camera/BoardView.h"
#include "cards/hand/GUICardListDisplay.h"
#include "cards/widget/CardGlowManager.h"
#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/core/Clock.h"
#include "engine/core/Pool.h"
#include "engine/core/Surely.h"
#include "engine/data/Unicode.h"
#include "engine/scene/ParticlePlayer.h"
#include "net/session/VaneNetwork.h"
#include "state/cards/ServerCard.h"
#include "state/player/GameOptions.h"
#include "state/player/GameUserData.h"

#include <limits>

// Shows a played card. All lasting effects are applied by the end of the action, however much was shown.

namespace {

constexpr float SecondsToPlay = 1;
constexpr float HurriedCard = 4;
constexpr float ShineHeight = 0.8F;

// How many seconds the card shows. 0: until the player taps, as for a card that he has never seen, or if he
// has set it so in the options.
float TimeToRead(const ServerCard& card) {
    GameUserData* seen = GameUserData::Instance.Get();
    if (seen && !seen->HasSeendCardBefore(card.RealCardID, "")) {
        seen->HasSeendCard(card.RealCardID, "");
        return 0;
    }
    const auto rarity = static_cast<float>(std::max(card.Rarity, 0));
    const size_t length = engine::TextLength(card.Text);
    const float seconds = length > 50 ? GameOptions::GetCardDisplayTime(2.5F, 0.5F)
                          : length > 25
                              ? GameOptions::GetCardDisplayTime(1.5F, 0.3F)
                              : GameOptions::GetCardDisplayTime(1 + 0.3F * rarity, 0.1F + 0.1F * rarity);
    return std::max(seconds, 0.0F);
}

}  // namespace

void ActionPlayCard::OnPerform(bool activeTurn) {
    BattlePanel::Instance().ShowClickToContinue(false);
    const GameHero* hero = Hero();
    if (activeTurn || !hero) return DoPerform();
    BoardView& view = BoardView::Instance();
    BoardView::Places others;
    if (const GameHero* target = BattleBoard::Instance().GetHero(_play->TargetHeroID))
        others.push_back(view.PlaceOf(*target));
    view.GoToActor(*hero, std::move(others), engine::Surely(*this, [this] { DoPerform(); }));
}

void ActionPlayCard::DoPerform() {
    if (State != PerformState::Performing) return;
    const GameHero* hero = Hero();
    if (!hero || !_play->Card) return ActionCompleted();
    if (hero->PlayCardParticles) hero->PlayCardParticles->Play();
    if (hero->UserID != VaneNetwork::GetUserID() || TurnReplay) {
        _showing = engine::StartRoutineFor(*this, ShowCard());
        return;
    }
    const Callback confirmed = WhilePerforming([this] {
        Pay();
        _showing = engine::StartRoutineFor(*this, PlayOnBoard());
    });
    WaitForServerData(confirmed, SecondsToPlay);
}

// ---- the steps of the animation ---------------------------------------------------------------------------

ActionPlayCard::Callback ActionPlayCard::Movement() {
    _isMoving = true;
    return engine::Surely(*this, [this] { _isMoving = false; });
}

void ActionPlayCard::WaitFor(float seconds) {
    _waitsUntil = engine::Clock::Time() + seconds;
    BattlePanel::Instance().ModalEnable(WhilePerforming([this] { FastForward(); }), 0);
}

void ActionPlayCard::FastForward() {
    _waitsUntil = 0;
    if (_card && _card->CardAnimator) _card->CardAnimator->SetPlaySpeed(HurriedCard);
}

engine::Routine ActionPlayCard::ShowCard() {
    const auto ready = [this] { return !_isMoving && engine::Clock::Time() >= _waitsUntil; };
    WaitFor(GameOptions::GetAnimationSpeed(0.5F, 0));
    co_await engine::Until(ready);
    LieOnDisplay();
    co_await engine::Until(ready);
    StopParticles();
    LetRead();
    co_await engine::Until(ready);
    Cast();
    co_await engine::Until(ready);
    HideCard();
    ReplayDiscards();
    co_await engine::Until(ready);
    _showing = engine::StartRoutineFor(*this, PlayOnBoard());
}

engine::Routine ActionPlayCard::PlayOnBoard() {
    const auto ready = [this] { return !_isMoving && engine::Clock::Time() >= _waitsUntil; };
    co_await engine::NextFrame();
    StopParticles();
    PlayOnHero();
    co_await engine::Until(ready);
    WaitFor(GameOptions::GetAnimationSpeed(TurnReplay ? 0.1F : 0.5F, 0.1F));
    co_await engine::Until(ready);
    ActionCompleted();
}

// ---- the card on the display ------------------------------------------------------------------------------

void ActionPlayCard::LieOnDisplay() {
    MarkUnits();  // first, as the card is laid beside the marked units
    const RecordList<ServerCard> alone(1, _play->Card);
    if (const GUICardListDisplay* display = BattlePanel::Instance().DisplayCardsReplay(alone))
        for (GUICard* card : display->GetCards()) _card = card;
    WaitFor(0);
    if (_card && _card->CardAnimator)
        _card->CardAnimator->PlayPlayCard([ended = Movement()](GUICardAnimator*) { ended(); });
}

void ActionPlayCard::LetRead() {
    const float seconds = TimeToRead(*_play->Card);
    BattlePanel::Instance().ShowClickToContinue(seconds <= 0);
    WaitFor(seconds > 0 ? seconds : std::numeric_limits<float>::infinity());
}

void ActionPlayCard::Cast() {
    BattlePanel::Instance().ShowClickToContinue(false);
    if (!_card) return;
    _card->SetGlowing(false);
    if (_card->GlowManager) _card->GlowManager->SetCastGlowStyle(CardGlowManager::GlowColorOption::RedWhite);
    if (_card->CardAnimator)
        _card->CardAnimator->PlayCastCard([ended = Movement()](GUICardAnimator*) { ended(); });
    if (_card->GlowManager) _card->GlowManager->ShowCardCastGlimmer();
}

// The units that a card for several targets hits are known from the attack that follows it.
void ActionPlayCard::MarkUnits() const {
    GameHero* hero = Hero();
    if (!hero) return;
    std::vector<GameHero*> targets;
    std::optional<Coordinate> tile;
    if (GameHero* target = BattleBoard::Instance().GetHero(_play->TargetHeroID)) targets.push_back(target);
    if (const auto* blow = IsAttack() ? dynamic_cast<const ActionAttack*>(NextAction.Get()) : nullptr) {
        targets = blow->Targets();
        if (_play->Card->Attack == ServerCard::AttackType::RangeTile) tile = blow->Attack().TargetPosition;
    }
    DeedMarks::Show(*hero, targets, tile);
}

void ActionPlayCard::HideCard() const {
    if (GUICardListDisplay* display = BattlePanel::Instance().CardDisplay()) display->Hide();
}

void ActionPlayCard::ReplayDiscards() {
    const GameHero* hero = Hero();
    if (!hero || hero->UserID == VaneNetwork::GetUserID() || _play->Discards.empty()) return;
    BattlePanel::Instance().ReplayDiscardedCards(
        {.UserID = hero->UserID, .Which = _play->Discards, .IsTurnReplay = TurnReplay}, Movement());
}

// ---- the card's effect on the board -----------------------------------------------------------------------

void ActionPlayCard::PlayOnHero() {
    GameHero* hero = Hero();
    if (!hero) return;
    const glm::vec3 place = hero->GetAnchor().Transform().Position() + glm::vec3(0, ShineHeight, 0);
    if (engine::Pool* pool = engine::Pool::Instance()) pool->Spawn("PlayCardShine", place);
    if (!IsAttack()) hero->DoPlayCard(_play, Movement());
}

void ActionPlayCard::StopParticles() const {
    const GameHero* hero = Hero();
    if (hero && hero->PlayCardParticles) hero->PlayCardParticles->StopEmitting();
}
