#include "battle/board/BattlePanel.h"
#include "battle/board/CardPlay.h"
#include "battle/board/PlayerOrders.h"
#include "battle/figures/units/GameHero.h"
#include "battle/figures/units/TileIcon.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/tiles/OverlayTile.h"
#include "state/cards/ServerCard.h"

#include <utility>

// A card that the player is about to play: what it still needs is asked for, one thing after another.

void LevelManager::PlayCard(const CardPointer& card) {
    GameHero* hero = GameUnit::SelectedHero();
    if (!hero) return engine::LogInfo("PLAY CARD FAILED: No hero selected");
    if (!hero->PlayCardAllowed()) return engine::LogInfo("PLAY CARD FAILED: Opponent hero selected");
    if (hero->Power() < card->PowerActual()) return engine::LogInfo("PLAY CARD FAILED: Not enough power");
    if (_cardBeingPlayed) engine::Destroy(_cardBeingPlayed->Host());
    _cardBeingPlayed = PlayerOrders::Instance().PlayCard(*hero, card);
    _cardPlayer = *hero;
    SendPlayCardAction();
}

LevelManager::CardPointer LevelManager::CardBeingPlayed() const {
    return _cardBeingPlayed ? _cardBeingPlayed->PlayedCard() : nullptr;
}

void LevelManager::CancelCardBeingPlayed() {
    if (_cardBeingPlayed) engine::Destroy(_cardBeingPlayed->Host());
    _cardBeingPlayed = nullptr;
    BattlePanel::Instance().UpdateSelectInfo(false);
}

void LevelManager::MarkTargetsOf(const ServerCard* card) {
    GameHero* hero = GameUnit::SelectedHero();
    // It is played from where he stands, whatever walk has been shown.
    if (hero && TileManager->GridState() == TileManager::TileGridState::HeroMoving) SelectHero();
    if (hero && TileManager->GridState() == TileManager::TileGridState::HeroSelected)
        TileManager->MarkTargetsOf(*hero, card);
}

void LevelManager::MarkOwnTargets() const {
    GameHero* hero = GameUnit::SelectedHero();
    if (hero && !_cardBeingPlayed && !_sendingActions && !_performingActions &&
        TileManager->GridState() == TileManager::TileGridState::HeroSelected)
        TileManager->ShowCurrentTargets(*hero);
}

GameHero* LevelManager::GetTapped(const ServerCard& card, bool longClick) const {
    if (!IsConfirming(longClick)) return nullptr;
    if (GameHero* marked = TileManager->GetMarkedBelowFinger()) return marked;
    // Who plays for himself may be meant, too.
    if (card.Target != ServerCard::TargetType::Self || card.Attack != ServerCard::AttackType::No)
        return nullptr;
    GameHero* hero = GameUnit::SelectedHero();
    if (!hero || TileManager::IsBelowFinger(*hero)) return hero;
    const std::optional<Coordinate> tile = TileManager->GetMousePosition(true);
    return tile && GetGameUnitAtPos(*tile) == hero ? hero : nullptr;
}

bool LevelManager::IsTileTappedFor(const ServerCard& card, bool longClick) const {
    const bool needsTile =
        card.Attack == ServerCard::AttackType::RangeTile || card.Target == ServerCard::TargetType::Tile;
    return needsTile && IsConfirming(longClick) && TileManager->GetMousePosition(false);
}

void LevelManager::AimCardAt(GameHero& target) {
    if (_cardBeingPlayed && !_cardBeingPlayed->PlayTargetHeroOk())
        _cardBeingPlayed->SetReqTargetHero(&target);
}

void LevelManager::StopPlayingCard() {
    CancelCardBeingPlayed();
    BattlePanel::Instance().ShowPlayerCards();
    SelectHero();
}

// ---- one requirement after another ------------------------------------------------------------------------

// A card that still lies on the display is cast there first.
void LevelManager::SendPlayCardAction() {
    if (!_cardBeingPlayed) return;
    const CardPlay& play = *_cardBeingPlayed;
    const bool complete = play.PlayDiscardOk() && play.PlayTargetHeroOk() && play.PlayTargetTileOk();
    const Callback goOn = [this, play = _cardBeingPlayed] {
        if (play && _cardBeingPlayed == play) ShowPlayCardAction();
    };
    const bool waits = !play.PlayDiscardOk();  // the discards come onto the same display
    if (!BattlePanel::Instance().CastDisplayedCard(play.PlayedCard(), complete, waits ? goOn : Callback()))
        ShowPlayCardAction();
    else if (!waits)
        CallLater(complete ? 0.2 : 0, goOn);
}

void LevelManager::ShowPlayCardAction() {
    if (!_cardBeingPlayed) return;
    BattlePanel& panel = BattlePanel::Instance();
    CardPlay& play = *_cardBeingPlayed;
    const CardPointer card = play.PlayedCard();
    if (!play.PlayDiscardOk()) {
        Cards others = _playerHand;
        std::erase_if(others, [&](const CardPointer& other) { return other->CardID == card->CardID; });
        panel.DisplayDiscardCards(InThisBattle([this, asked = _cardBeingPlayed](const Cards& cards) {
                                      if (asked && _cardBeingPlayed == asked) CardPlayDiscardSelected(cards);
                                  }),
                                  card->PlayDiscard, others);
        return;
    }
    if (play.PlayTargetHeroOk() && play.PlayTargetTileOk()) {
        panel.ShowPlayerCards();
        if (card->HitsAll() && _cardPlayer) ShowAllHit(*_cardPlayer, *card);
        _cardBeingPlayed = nullptr;
        return SendClientActions(play);
    }
    if (!_cardPlayer || !_cardPlayer->IsSelected()) return StopPlayingCard();
    AskForTarget(*_cardPlayer, *card, play.PlayTargetHeroOk());
    View.ShowTargets();
    panel.UpdateSelectInfo(false);
}

void LevelManager::AskForTarget(GameHero& hero, const ServerCard& card, bool hasTargetHero) {
    using Target = ServerCard::TargetType;
    const TileManager::TileClicked heroClicked = [this](const Coordinate&, OverlayTile&, GameUnit* unit,
                                                        bool longClick) {
        return CardTargetHeroClicked(unit, longClick);
    };
    TileManager::Aim aim{.RangeMod = card.PlayRange, .IgnoreObstaclesMod = card.PlayIgnoreObstacles};
    if (hasTargetHero)
        TileManager->ShowCardTargetTile(
            hero, card, aim, card.PlayBlastRange,
            [this](const Coordinate& pos, OverlayTile&, GameUnit*, bool longClick) {
                return CardTargetTileClicked(pos, longClick);
            });
    else if (card.Attack == ServerCard::AttackType::Range)
        TileManager->ShowRangedAttack(hero, aim, heroClicked);
    else if (card.Attack == ServerCard::AttackType::Melee)
        TileManager->ShowMeleeAttack(hero, heroClicked);
    else {
        aim.RangeMod = 0;
        aim.Whom = TileManager::WhomOf(card);
        TileManager->ShowCardTargetHero(hero, card, card.Target == Target::AnyAdjacent, aim, heroClicked);
    }
}

void LevelManager::ShowAllHit(const GameHero& hero, const ServerCard& card) const {
    std::vector<glm::vec3> places;
    for (const auto& target : TileManager->GetTargetsOf(hero, card)) places.push_back(View.PlaceOf(*target));
    places.push_back(TilePosition(hero.Pos()));
    View.Show(BoardView::Reason::CardAimed, places);
}

// ---- answers ----------------------------------------------------------------------------------------------

bool LevelManager::CardTargetHeroClicked(GameUnit* unit, bool longClick) {
    auto* hero = dynamic_cast<GameHero*>(unit);
    if (!_cardBeingPlayed || !IsConfirming(longClick) || !hero) return false;
    _cardBeingPlayed->SetReqTargetHero(hero);
    SendPlayCardAction();
    return true;
}

bool LevelManager::CardTargetTileClicked(const Coordinate& pos, bool longClick) {
    if (!_cardBeingPlayed || !IsConfirming(longClick)) return false;
    _cardBeingPlayed->SetReqTargetTile(pos);
    SendPlayCardAction();
    return true;
}

void LevelManager::CardPlayDiscardSelected(const Cards& cards) {
    _cardBeingPlayed->SetReqDiscard(cards);
    if (_cardBeingPlayed->PlayDiscardOk())
        SendPlayCardAction();
    else
        StopPlayingCard();  // the hand has not enough of them
}
