#include "battle/figures/units/GameHero.h"

// What the server says of a hero, and what he shows of it.

void GameHero::Init(int32_t gameID, const engine::Json& record) {
    GameID = gameID;
    UpdateFromJSON(record);
}

void GameHero::UpdateFromJSON(const engine::Json&) {}

void GameHero::UpdateFromShortJSON(const engine::Json&) {}

void GameHero::UpdateStat(Stat stat, int32_t value) { _stats.Set(stat, value); }

void GameHero::ChangeOwner(int32_t userID) {
    UserID = userID;
    UpdateHudColor(false);
}
