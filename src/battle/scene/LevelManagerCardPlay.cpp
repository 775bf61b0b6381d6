#include "battle/board/CardPlay.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "state/cards/ServerCard.h"

// A card that the player is about to play: what it still needs is asked for, one thing after another.

void LevelManager::PlayCard(const CardPointer&) {}

void LevelManager::SendPlayCardAction() {}

void LevelManager::ShowPlayCardAction() {}

bool LevelManager::CardTargetHeroClicked(GameUnit*, bool) { return false; }

bool LevelManager::CardTargetTileClicked(const Coordinate&, bool) { return false; }

void LevelManager::CardPlayDiscardSelected(const Cards&) {}

void LevelManager::CancelCardBeingPlayed() {
    if (_cardBeingPlayed) engine::Destroy(_cardBeingPlayed->Host());
    _cardBeingPlayed = nullptr;
}

LevelManager::CardPointer LevelManager::CardBeingPlayed() const {
    return _cardBeingPlayed ? _cardBeingPlayed->PlayedCard() : nullptr;
}
