/*
 * Keeps the card records of the hand and of the cards in play, and tells others when they change.
 * Changes to the hand raise events, while changes to the cards in play refresh the effects of the
 * hero who is or was the target. Records read from JSON go in silently. Questions from card
 * widgets are answered with the board's help or handed on to the panel and to Choice.
 */
#include "battle/scene/BattleCards.h"

#include "battle/board/BattlePanel.h"
#include "battle/figures/effects/GameUnitEffectManager.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "cards/face/CardScreenGrabber.h"
#include "engine/data/JsonWriter.h"
#include "net/reporting/ErrorReporter.h"
#include "net/session/VaneNetwork.h"
#include "state/cards/ServerCard.h"

#include <algorithm>

namespace {

BattleCards::CardPointer Find(const BattleCards::Cards& cards, int32_t cardID) {
    const auto found =
        std::find_if(cards.begin(), cards.end(), [&](const auto& card) { return card->CardID == cardID; });
    return found == cards.end() ? nullptr : *found;
}

// Adds the card in place of earlier records of the same card.
void PutDown(BattleCards::Cards& cards, const BattleCards::CardPointer& card) {
    // The new record goes to the end: putting 4 into the list 4, 7 gives 7, 4.
    std::erase_if(cards, [&](const auto& other) { return other->CardID == card->CardID; });
    cards.push_back(card);
}

// Adds to what the list already holds; without Clear, cards that the records no longer name stay.
// If a card occurs twice in the records, the later one wins.
void Read(BattleCards::Cards& cards, const engine::Json& records) {
    for (const auto& card : JSONSerializable::ListFromJSON<ServerCard>(records)) PutDown(cards, card);
}

}  // namespace

void BattleCards::Clear() {
    _playerHand.clear();
    _cardsInPlay.clear();
}

void BattleCards::ReadCardsInHand(const engine::Json& cards) { Read(_playerHand, cards); }

void BattleCards::ReadCardsInPlay(const engine::Json& cards) { Read(_cardsInPlay, cards); }

// ---- hand -------------------------------------------------------------------------------------------------

void BattleCards::AddCardToHand(const CardPointer& card) {
    _playerHand.push_back(card);
    // Raised after the list has changed, so a listener that asks for HandSize counts the new card.
    PlayerHandCardAdded.Raise(card);
}

void BattleCards::RemoveCardFromHand(int32_t cardID) {
    const CardPointer card = Find(_playerHand, cardID);
    // A card that is not in the hand or belongs to another user changes nothing and raises no
    // event.
    if (!card || card->OwnerUserID != VaneNetwork::GetUserID()) return;
    std::erase(_playerHand, card);
    PlayerHandCardRemoved.Raise(card);
}

void BattleCards::ReplaceCardInHand(const ServerCard& card) {
    const CardPointer kept = Find(_playerHand, card.CardID);
    if (!kept) return;
    // Copies into the record that the hand already holds, so whoever keeps a pointer to it sees
    // the new values, and the card keeps its place.
    kept->CopyFrom(card);
    kept->ForgetFace();
    PlayerHandCardUpdated.Raise(kept);
}

// ---- cards in play ----------------------------------------------------------------------------------------

BattleCards::CardPointer BattleCards::GetCardInPlay(int32_t cardID) const {
    return Find(_cardsInPlay, cardID);
}

GameHero* BattleCards::TargetOf(const ServerCard& card) const {
    // Negative ids mean no target; 0 is looked up like other ids.
    return card.InPlayTargetID < 0 ? nullptr : _board.GetHero(card.InPlayTargetID);
}

void BattleCards::RefreshEffects(const ServerCard& card) {
    const GameHero* hero = TargetOf(card);
    if (hero && hero->EffectsManager) hero->EffectsManager->Refresh();
}

void BattleCards::AddCardToPlay(const CardPointer& card, bool skipEffectRefresh) {
    // Fetched before PutDown removes it, since its target tells which hero has lost the card.
    const CardPointer former = GetCardInPlay(card->CardID);
    PutDown(_cardsInPlay, card);
    if (CardScreenGrabber::Instance) CardScreenGrabber::Instance->EnqueueCards({card});
    // When card 12 moves from hero 3 to hero 5, hero 3 is refreshed here and hero 5 below. This
    // happens even with skipEffectRefresh, which holds back just the new target's refresh and HUD
    // colour.
    if (former && former->InPlayTargetID != card->InPlayTargetID) RefreshEffects(*former);
    if (skipEffectRefresh) return;
    RefreshEffects(*card);
    if (GameHero* hero = TargetOf(*card)) hero->UpdateHudColor(false);
}

void BattleCards::ExpireCardInPlay(int32_t cardID) {
    const CardPointer card = GetCardInPlay(cardID);
    if (!card) return ReportMissingCard("Expire card", cardID);
    std::erase(_cardsInPlay, card);
    // Comes after the removal, so that CardsInPlay no longer has the card when the effects are
    // refreshed. The local pointer still gives the target.
    RefreshEffects(*card);
}

void BattleCards::ReplaceCardInPlay(const ServerCard& card) {
    const CardPointer kept = GetCardInPlay(card.CardID);
    if (!kept) return ReportMissingCard("Replace card", card.CardID);
    RefreshEffects(*kept);  // refreshes the hero on whom the card has lain so far
    kept->CopyFrom(card);
    kept->ForgetFace();
    RefreshEffects(*kept);
}

void BattleCards::ReportMissingCard(const std::string& what, int32_t cardID) const {
    const auto game = _board.Game();
    std::vector<int32_t> inPlay;
    for (const CardPointer& card : _cardsInPlay) inPlay.push_back(card->CardID);
    const engine::JsonWriter details = engine::JsonWriter()
                                           .BeginObject()
                                           .Member("d", "Card not found")
                                           .Member("cardid", std::to_string(cardID))
                                           .Member("gameid", std::to_string(_board.GameID()))
                                           .Member("turn", std::to_string(game ? game->Turn : 0))
                                           .Member("inPlay", fmt::format("{}", fmt::join(inPlay, ",")))
                                           .EndObject();
    ErrorReporter::SendErrorLog(what, details.Text());
}

void BattleCards::RefreshHeroCards() {
    // Cleared before the cards are counted anew, so a hero who has lost his last card does not
    // keep its id.
    for (GameHero* hero : _board.GetHeroes()) hero->RealCardIDsOnHero.clear();
    for (const CardPointer& card : _cardsInPlay)
        if (GameHero* hero = TargetOf(*card)) hero->RealCardIDsOnHero.insert(card->RealCardID);
}

// ---- what card widgets ask --------------------------------------------------------------------------------

CardPlayer* BattleCards::SelectedHero() const { return GameUnit::SelectedHero(); }

bool BattleCards::HitsAnybody(const CardPlayer& player, const ServerCard& card) const {
    const auto* hero = dynamic_cast<const GameHero*>(&player);
    // A player that is not a GameHero, or a board without a TileManager, gives false.
    return hero && _board.TileManager && !_board.TileManager->Reach.GetTargetsOf(*hero, card).empty();
}

std::string BattleCards::WhyNoUse(const CardPlayer& player, const ServerCard& card) const {
    const auto game = BattleBoard::Instance().Game();
    // Comes before the look at the hero, so a spent potion is reported whoever the player is.
    if (game && game->SpentPotions.contains(card.CardID)) return card.Name + " is used up";
    const auto* hero = dynamic_cast<const GameHero*>(&player);
    return hero && _board.TileManager ? _board.TileManager->Reach.WhyNobodyHasUse(*hero, card) : "";
}

// This and the methods below pass their calls on, so card widgets that know just CardTable can
// reach the panel and the board's Choice.
int32_t BattleCards::ModalEnable(std::function<void()> tapped, float seconds) {
    return BattlePanel::Instance().ModalEnable(std::move(tapped), seconds);
}

int32_t BattleCards::LetRead(std::function<void()> read, float seconds) {
    return BattlePanel::Instance().LetRead(std::move(read), seconds);
}

void BattleCards::ModalDisable(int32_t wait) { BattlePanel::Instance().ModalDisable(wait); }

void BattleCards::PlayCard(const CardPointer& card) { _board.Choice.PlayCard(card); }

void BattleCards::DisplayCards(const Cards& cards) { _board.Choice.OpenCards(cards); }

GUICardListDisplay* BattleCards::DisplayCardsInfo(const std::string& title, const Cards& cards) {
    return BattlePanel::Instance().DisplayCardsInfo(title, cards);
}

engine::Object* BattleCards::GlimmerPlace() { return BattlePanel::Instance().GlimmerPlace(); }
