#include "battle/board/BattleBoard.h"
#include "battle/board/CombatTexts.h"
#include "battle/board/PlayerOrders.h"
#include "battle/board/TileDirections.h"
#include "battle/figures/animators/HeroAnimator.h"
#include "battle/figures/effects/GameUnitEffectManager.h"
#include "battle/figures/units/GameHero.h"

#include <utility>

// What the player orders, and what actions let a hero do.

void GameHero::OrderMove(const PathNode& destination) {
    if (ClientAction* order = PlayerOrders::Instance().Move(*this, destination))
        BattleBoard::Instance().SendClientActions(*order);
}

void GameHero::OrderAttack(AttackType type, GameHero& target, const std::optional<Coordinate>& tile) {
    if (ClientAction* order = PlayerOrders::Instance().Attack(*this, type, target, tile))
        BattleBoard::Instance().SendClientActions(*order);
}

void GameHero::DoMove(const std::vector<int32_t>& directions, Callback done) {
    DoDirectMove(Pos().AddMoves(directions), std::move(done));
}

void GameHero::DoDirectMove(const Coordinate& tile, Callback done) {
    SkipMoveAndFace(tile, Facing);
    if (done) done();
}

void GameHero::DoForcedMove(const Coordinate& tile, ForcedMove, Callback done) {
    DoDirectMove(tile, std::move(done));
}

void GameHero::SkipMoveAndFace(const Coordinate& tile, int32_t facing) {
    if (_heroAnimator) _heroAnimator->InterruptAndIdle();
    SetPosition(tile.X, tile.Y);
    Host().Transform().SetPosition(BattleBoard::Instance().TilePosition(tile));
    DoFace(facing);
}

void GameHero::DoFace(int32_t facing) {
    Facing = facing;
    if (_heroAnimator) _heroAnimator->Face(facing);
}

void GameHero::ResetToIdle() {
    if (_heroAnimator) _heroAnimator->InterruptAndIdle();
    DoFace(Facing);
}

void GameHero::DoAttack(const AttackPointer& attack, std::function<bool()>, Callback done) {
    for (const AttackRecord::Entry& entry : attack->TargetAttacks) Strike(*entry);
    if (done) done();
}

void GameHero::Strike(AttackRecord::TargetAttack& entry) {
    if (std::exchange(entry.Struck, true)) return;
    if (!entry.TargetHero && entry.TargetID >= 0)
        entry.TargetHero = BattleBoard::Instance().GetHero(entry.TargetID);
    GameHero* hero = entry.TargetHero.Get();
    if (!hero) return;
    CombatTexts::Instance().ShowHit(*hero, entry);
    hero->IgnoreDeath = entry.NoKill;
    hero->UpdateStat(Stat::Life, hero->Life() - entry.FinalDamage);
    hero->IgnoreDeath = false;
    if (hero->EffectsManager) hero->EffectsManager->Refresh();
}

void GameHero::DoPlayCard(const CardPlayPointer&, Callback done) {
    if (done) done();
}

void GameHero::DoPlayCardEffect(const CardPlayPointer&, GameHero&, Callback done) {
    if (done) done();
}

void GameHero::Narrate(std::string_view, std::string_view, Callback done, bool) {
    if (done) done();
}

void GameHero::Destroy(bool instant, Callback done) {
    if (_heroAnimator) return _heroAnimator->Destroy(instant, std::move(done));
    if (done) done();
    DestroyAnimDone();
}

void GameHero::DestroyAnimDone() { engine::Destroy(Host()); }

void GameHero::SetAnimationEnabled(bool enabled) {
    if (_heroAnimator) _heroAnimator->SetEnabled(enabled);
}
