#include "battle/scene/LevelManager.h"
#include "state/cards/ServerCard.h"

// The player's hand, and the cards that lie on the board.

void LevelManager::ReadCardsInHand(const engine::Json&) {}

void LevelManager::ReadCardsInPlay(const engine::Json&) {}

void LevelManager::AddCardToHand(const CardPointer&) {}

void LevelManager::RemoveCardFromHand(int32_t) {}

void LevelManager::ReplaceCardInHand(const ServerCard&) {}

void LevelManager::AddCardToPlay(const CardPointer&, bool) {}

void LevelManager::ExpireCardInPlay(int32_t) {}

void LevelManager::ReplaceCardInPlay(const ServerCard&) {}

LevelManager::CardPointer LevelManager::GetCardInPlay(int32_t) const { return {}; }

void LevelManager::RefreshHeroCards() {}
