#include "battle/figures/effects/GameUnitEffectManager.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "cards/face/CardScreenGrabber.h"
#include "engine/data/JsonWriter.h"
#include "net/reporting/ErrorReporter.h"
#include "net/session/VaneNetwork.h"
#include "state/cards/ServerCard.h"

#include <algorithm>

// The player's hand, and the cards that lie on the board.

namespace {

LevelManager::CardPointer Find(const LevelManager::Cards& cards, int32_t cardID) {
    const auto found =
        std::find_if(cards.begin(), cards.end(), [&](const auto& card) { return card->CardID == cardID; });
    return found == cards.end() ? nullptr : *found;
}

void Append(LevelManager::Cards& cards, const engine::Json& records) {
    const LevelManager::Cards read = JSONSerializable::ListFromJSON<ServerCard>(records);
    cards.insert(cards.end(), read.begin(), read.end());
}

}  // namespace

void LevelManager::ReadCardsInHand(const engine::Json& cards) { Append(_playerHand, cards); }

void LevelManager::ReadCardsInPlay(const engine::Json& cards) { Append(_cardsInPlay, cards); }

// ---- hand -------------------------------------------------------------------------------------------------

void LevelManager::AddCardToHand(const CardPointer& card) {
    _playerHand.push_back(card);
    PlayerHandCardAdded.Raise(card);
}

void LevelManager::RemoveCardFromHand(int32_t cardID) {
    const CardPointer card = Find(_playerHand, cardID);
    if (!card || card->OwnerUserID != VaneNetwork::GetUserID()) return;
    std::erase(_playerHand, card);
    PlayerHandCardRemoved.Raise(card);
}

void LevelManager::ReplaceCardInHand(const ServerCard& card) {
    const CardPointer kept = Find(_playerHand, card.CardID);
    if (!kept) return;
    kept->CopyFrom(card);
    kept->ForgetFace();
    PlayerHandCardUpdated.Raise(kept);
}

// ---- in play ----------------------------------------------------------------------------------------------

LevelManager::CardPointer LevelManager::GetCardInPlay(int32_t cardID) const {
    return Find(_cardsInPlay, cardID);
}

GameHero* LevelManager::TargetOf(const ServerCard& card) const {
    return card.InPlayTargetID < 0 ? nullptr : GetHero(card.InPlayTargetID);
}

void LevelManager::RefreshEffects(const ServerCard& card) {
    const GameHero* hero = TargetOf(card);
    if (hero && hero->EffectsManager) hero->EffectsManager->Refresh();
}

void LevelManager::AddCardToPlay(const CardPointer& card, bool skipEffectRefresh) {
    std::erase(_cardsInPlay, card);
    _cardsInPlay.push_back(card);
    if (CardScreenGrabber::Instance) CardScreenGrabber::Instance->EnqueueCards({card});
    if (skipEffectRefresh) return;
    RefreshEffects(*card);
    if (GameHero* hero = TargetOf(*card)) hero->UpdateHudColor(false);
}

void LevelManager::ExpireCardInPlay(int32_t cardID) {
    const CardPointer card = GetCardInPlay(cardID);
    if (!card) return ReportMissingCard("Expire card", cardID);
    std::erase(_cardsInPlay, card);
    RefreshEffects(*card);
}

void LevelManager::ReplaceCardInPlay(const ServerCard& card) {
    const CardPointer kept = GetCardInPlay(card.CardID);
    if (!kept) return ReportMissingCard("Replace card", card.CardID);
    RefreshEffects(*kept);  // it may lie on another hero now
    kept->CopyFrom(card);
    kept->ForgetFace();
    RefreshEffects(*kept);
}

void LevelManager::ReportMissingCard(const std::string& what, int32_t cardID) const {
    std::vector<int32_t> inPlay;
    for (const CardPointer& card : _cardsInPlay) inPlay.push_back(card->CardID);
    const engine::JsonWriter details = engine::JsonWriter()
                                           .BeginObject()
                                           .Member("d", "Card not found")
                                           .Member("cardid", std::to_string(cardID))
                                           .Member("gameid", std::to_string(_gameID))
                                           .Member("turn", std::to_string(_game ? _game->Turn : 0))
                                           .Member("inPlay", fmt::format("{}", fmt::join(inPlay, ",")))
                                           .EndObject();
    ErrorReporter::SendErrorLog(what, details.Text());
}

void LevelManager::RefreshHeroCards() {
    for (GameHero* hero : GetHeroes()) hero->RealCardIDsOnHero.clear();
    for (const CardPointer& card : _cardsInPlay)
        if (GameHero* hero = TargetOf(*card)) hero->RealCardIDsOnHero.insert(card->RealCardID);
}
