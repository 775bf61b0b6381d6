/*
 * Takes a card from lying open to being sent, with _play and _player as the state between the
 * steps. PlayCard checks the selected hero and starts the play, then AskNext lets the display show
 * the cast and Ask looks for what is still lacking: first discards, then a hero, then a tile. Each
 * answer is entered in _play and leads back to AskNext, until IsComplete holds and Ask sends the
 * play. Steps that run later go through WhileItIsPlayed, so an answer for a dropped card has no
 * effect.
 */
#include "battle/board/BattlePanel.h"
#include "battle/board/CardPlay.h"
#include "battle/board/PlayerOrders.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/tiles/OverlayTile.h"
#include "cards/hand/GUICardListDisplay.h"
#include "cards/widget/GUICard.h"
#include "state/cards/ServerCard.h"

#include <utility>

// Asks the player, one by one, for the choices that a card needs before it can be played.

// Wraps a callback for answers: it does nothing if this card is no longer being played.
template <class Then>
auto BoardChoice::WhileItIsPlayed(Then then) {
    // This object is a part of the board, so the Ref to the board is tested before _play is read.
    // Comparing with asked also drops answers that come after another card has taken the place of
    // this one.
    return [this, board = engine::Ref(_board), asked = _play, then](const auto&... answer) {
        if (board && asked && _play == asked) then(answer...);
    };
}

// ---- an open card -----------------------------------------------------------------------------------------

void BoardChoice::OpenCards(const Cards& cards) {
    // Opening cards cancels a hero noted during the last actions, so SelectNoted does not change
    // the selection under the open card.
    _noted = nullptr;
    switch (Now().What) {
        case Step::AimsCard:
        case Step::Discards:
            PutCardsAway();
            break;
        case Step::Free:
        case Step::ConfirmsWalk:
        case Step::ReadsCard:
        case Step::Watches:
            break;
        case Step::CastsCard:
            return;
    }
    BattlePanel::Instance().DisplayCards(cards);
}

void BoardChoice::MarkTargetsOf(const ServerCard* card) {
    GameHero* hero = GameUnit::SelectedHero();
    // The card is played from where the hero stands: ends the preview of a walk.
    if (hero && _board.TileManager->GridState() == TileManager::TileGridState::HeroMoving) SelectHero();
    // Reads the grid state afresh, because SelectHero above may just have changed it.
    if (hero && _board.TileManager->GridState() == TileManager::TileGridState::HeroSelected)
        _board.TileManager->MarkTargetsOf(*hero, card);
}

void BoardChoice::MarkOwnTargets() const {
    GameHero* hero = GameUnit::SelectedHero();
    // While a card is being played the marks show its targets, so they must not be replaced by the
    // hero's own.
    if (hero && !_play && !_board.Link.SendingActions() && !_board.PerformingActions() &&
        _board.TileManager->GridState() == TileManager::TileGridState::HeroSelected)
        _board.TileManager->ShowCurrentTargets(*hero);
}

GameHero* BoardChoice::GetTapped(const ServerCard& card, bool longClick) const {
    if (!IsConfirming(longClick)) return nullptr;
    if (GameHero* marked = _board.TileManager->GetMarkedBelowFinger()) return marked;
    // A card for the hero himself can also be played by a tap on him.
    if (card.Target != ServerCard::TargetType::Self || card.Attack != ServerCard::AttackType::No)
        return nullptr;
    GameHero* hero = GameUnit::SelectedHero();
    const std::optional<Coordinate> tile = _board.TileManager->GetMousePosition(true);
    return hero && tile && _board.GetGameUnitAtPos(*tile) == hero ? hero : nullptr;
}

bool BoardChoice::IsTileTappedFor(const ServerCard& card, bool longClick) const {
    const bool needsTile =
        card.Attack == ServerCard::AttackType::RangeTile || card.Target == ServerCard::TargetType::Tile;
    return needsTile && IsConfirming(longClick) && _board.TileManager->GetMousePosition(false);
}

// Plays the open card on the marked hero below the finger. For a card that needs a tile, the tap only shows
// which tiles there are.
bool BoardChoice::PlayAtMarked(const State& now, bool longClick) {
    if (!now.IsReady) return false;
    GameHero* target = GetTapped(*now.Card, longClick);
    if (!target && !IsTileTappedFor(*now.Card, longClick)) return false;
    // The click can start the play through PlayCard, which fills _play. The tapped hero is then
    // entered at once, so the player need not tap him a second time; a play whose hero requirement
    // is already met is left alone.
    BattlePanel::Instance().CardDisplay()->OnClickCard(*now.Open);
    if (target && _play && !_play->PlayTargetHeroOk()) _play->SetReqTargetHero(target);
    return true;
}

// ---- one requirement after another ------------------------------------------------------------------------

void BoardChoice::PlayCard(const CardPointer& card) {
    GameHero* hero = GameUnit::SelectedHero();
    if (!hero) return engine::LogInfo("PLAY CARD FAILED: No hero selected");
    if (!hero->PlayCardAllowed()) return engine::LogInfo("PLAY CARD FAILED: Opponent hero selected");
    if (hero->Power() < card->PowerActual()) return engine::LogInfo("PLAY CARD FAILED: Not enough power");
    // Only one play exists at a time: an earlier one is destroyed before its Ref is overwritten.
    if (_play) engine::Destroy(_play->Host());
    _play = PlayerOrders::Instance().PlayCard(*hero, card);
    // Remembers who plays the card, since the selection can change between the questions. Ask
    // compares the two.
    _player = *hero;
    AskNext();
}

bool BoardChoice::IsComplete(const CardPlay& play) {
    return play.PlayDiscardOk() && play.PlayTargetHeroOk() && play.PlayTargetTileOk();
}

// If the card is still open on the display, first shows there how it is cast.
void BoardChoice::AskNext() {
    if (!_play) return;
    BattlePanel& panel = BattlePanel::Instance();
    const bool isComplete = IsComplete(*_play);
    // With discards lacking, goOn is handed to the display and not scheduled below as well, so Ask
    // is not started from both places.
    const bool waits = !_play->PlayDiscardOk();  // the player picks his discards on the same display
    const std::function<void()> goOn = WhileItIsPlayed([this] { Ask(); });
    if (!panel.CastDisplayedCard(_play->PlayedCard(), isComplete, waits ? goOn : nullptr)) return Ask();
    // Disables the button: the card is about to be sent, and can no longer be taken back.
    if (isComplete) panel.RefreshEndTurnButton(false);
    // A complete card waits 0.2 before it is sent, an incomplete one goes on with a delay of 0. If
    // the card is put away in the meantime, goOn does nothing.
    if (!waits) _board.CallLater(isComplete ? 0.2 : 0, goOn);
}

void BoardChoice::Ask() {
    if (!_play) return;
    BattlePanel& panel = BattlePanel::Instance();
    CardPlay& play = *_play;
    const CardPointer card = play.PlayedCard();
    if (!play.PlayDiscardOk()) return AskForDiscards(play);
    if (IsComplete(play)) {
        panel.ShowPlayerCards();
        if (card->HitsAll() && _player) ShowAllHit(*_player, *card);
        // Clearing the Ref does not destroy the play, which elsewhere takes an explicit Destroy,
        // so the reference is still good for sending. Now stops reporting CastsCard from here on.
        _play = nullptr;
        return _board.SendClientActions(play);
    }
    // Targets are shown for the hero who plays the card. If he is gone or no longer selected, the
    // card goes back to the hand.
    if (!_player || !_player->IsSelected()) return PutCardsAway();
    AskForTarget(*_player, *card, play.PlayTargetHeroOk());
    _board.View.ShowTargets();
    panel.UpdateSelectInfo(false);
}

void BoardChoice::AskForDiscards(const CardPlay& play) {
    const CardPointer card = play.PlayedCard();
    Cards others = _board.Table.PlayerHand();
    // The hand still holds the card that is being played, and it cannot pay for itself.
    std::erase_if(others, [&](const CardPointer& other) { return other->CardID == card->CardID; });
    BattlePanel::Instance().DisplayDiscardCards(WhileItIsPlayed([this](const Cards& cards) {
                                                    _play->SetReqDiscard(cards);
                                                    if (_play->PlayDiscardOk())
                                                        AskNext();
                                                    else
                                                        PutCardsAway();  // the hand has too few cards
                                                }),
                                                card->PlayDiscard, others);
}

void BoardChoice::AskForTarget(GameHero& hero, const ServerCard& card, bool hasTargetHero) {
    using Target = ServerCard::TargetType;
    TileManager& tiles = *_board.TileManager;
    const TileManager::TileClicked heroClicked = [this](const Coordinate&, OverlayTile&, GameUnit* unit,
                                                        bool longClick) {
        return CardTargetHeroClicked(unit, longClick);
    };
    TileManager::Aim aim{.RangeMod = card.PlayRange, .IgnoreObstaclesMod = card.PlayIgnoreObstacles};
    // Discards are settled and the play is not complete when Ask comes here. If the hero
    // requirement is met, only the tile can be lacking.
    if (hasTargetHero)
        tiles.ShowCardTargetTile(hero, card, aim, card.PlayBlastRange,
                                 [this](const Coordinate& pos, OverlayTile&, GameUnit*, bool longClick) {
                                     return CardTargetTileClicked(pos, longClick);
                                 });
    else if (card.Attack == ServerCard::AttackType::Range)
        tiles.ShowRangedAttack(hero, aim, heroClicked);
    else if (card.Attack == ServerCard::AttackType::Melee)
        tiles.ShowMeleeAttack(hero, heroClicked);
    else {
        // The card's PlayRange counts only for the branches above. Here the reach comes from the
        // card's target type, with adjacency passed as a flag of its own.
        aim.RangeMod = 0;
        aim.Whom = HeroReach::WhomOf(card);
        tiles.ShowCardTargetHero(hero, card, card.Target == Target::AnyAdjacent, aim, heroClicked);
    }
}

void BoardChoice::ShowAllHit(const GameHero& hero, const ServerCard& card) const {
    std::vector<glm::vec3> places;
    for (const auto& target : _board.TileManager->Reach.GetTargetsOf(hero, card))
        places.push_back(_board.View.PlaceOf(*target));
    // The caster's own tile is added last, so the list is not empty even if the card hits nobody.
    places.push_back(_board.TilePosition(hero.Pos()));
    _board.View.Show(BoardView::Reason::CardAimed, places);
}

// ---- answers ----------------------------------------------------------------------------------------------

bool BoardChoice::CardTargetHeroClicked(GameUnit* unit, bool longClick) {
    auto* hero = dynamic_cast<GameHero*>(unit);
    // The cast gives null for an empty tile as well as for a unit that is no hero, and the click
    // is then refused without changing the play.
    if (!_play || !IsConfirming(longClick) || !hero) return false;
    _play->SetReqTargetHero(hero);
    AskNext();
    return true;
}

bool BoardChoice::CardTargetTileClicked(const Coordinate& pos, bool longClick) {
    if (!_play || !IsConfirming(longClick)) return false;
    _play->SetReqTargetTile(pos);
    AskNext();
    return true;
}
