#include "battle/board/BattleBoard.h"
#include "battle/board/CombatTexts.h"
#include "battle/board/PlayerOrders.h"
#include "battle/board/TileDirections.h"
#include "battle/figures/animators/HeroAnimator.h"
#include "battle/figures/effects/BaseEffectAttack.h"
#include "battle/figures/effects/BaseEffectPlay.h"
#include "battle/figures/effects/GameUnitEffectManager.h"
#include "battle/figures/looks/ModelElement.h"
#include "battle/figures/units/GameHero.h"
#include "engine/core/Surely.h"
#include "engine/core/Tween.h"
#include "foundation/look/EffectConfig.h"
#include "state/cards/ServerCard.h"

#include <utility>

// What the player orders, and what actions let a hero do.

namespace {

void Call(const GameHero::Callback& done) {
    if (done) done();
}

}  // namespace

void GameHero::OrderMove(const PathNode& destination) {
    if (ClientAction* order = PlayerOrders::Instance().Move(*this, destination))
        BattleBoard::Instance().SendClientActions(*order);
}

void GameHero::OrderAttack(AttackType type, GameHero& target, const std::optional<Coordinate>& tile) {
    if (ClientAction* order = PlayerOrders::Instance().Attack(*this, type, target, tile))
        BattleBoard::Instance().SendClientActions(*order);
}

// ---- moving -----------------------------------------------------------------------------------------------

void GameHero::DoMove(const std::vector<int32_t>& directions, Callback done) {
    std::vector<Coordinate> tiles;
    Coordinate tile = Pos();
    for (const int32_t direction : directions)
        tiles.push_back(tile = TileDirections::MoveDirection(tile, direction));
    Walk(tiles, std::move(done));
}

void GameHero::DoDirectMove(const Coordinate& tile, Callback done) { Walk({tile}, std::move(done)); }

void GameHero::Walk(const std::vector<Coordinate>& tiles, Callback done) {
    BattleBoard::Instance().HideTiles();
    if (tiles.empty()) return Call(done);
    std::vector<glm::vec3> points;
    for (const Coordinate& tile : tiles) points.push_back(BattleBoard::Instance().TilePosition(tile));
    SetPosition(tiles.back().X, tiles.back().Y);
    const Callback arrived = ThenThere(tiles.back(), std::move(done));
    if (_heroAnimator) return _heroAnimator->Move(points, arrived);
    arrived();
}

// Before `done`, puts the hero on his tile, in case his model has not walked there.
GameHero::Callback GameHero::ThenThere(const Coordinate& tile, Callback done) {
    return ThenRefreshed([this, tile, done = std::move(done)] {
        if (Pos() == tile) Host().Transform().SetPosition(BattleBoard::Instance().TilePosition(tile));
        Call(done);
    });
}

// Before `done`, updates the ring, which shows whether the hero can still attack.
GameHero::Callback GameHero::ThenRefreshed(Callback done) {
    return engine::Surely(*this, [this, done = std::move(done)] {
        UpdateHudColor(false);
        Call(done);
    });
}

void GameHero::DoForcedMove(const Coordinate& tile, ForcedMove how, Callback done) {
    const glm::vec3 destination = BattleBoard::Instance().TilePosition(tile);
    SetPosition(tile.X, tile.Y);
    if (!_heroAnimator) return ThenThere(tile, std::move(done))();
    if (how == ForcedMove::Teleport)
        return _heroAnimator->Teleport(destination, ThenThere(tile, std::move(done)));
    if (EffectConfig::Instance && EffectConfig::Instance->KnockbackDust)
        engine::Copy(*EffectConfig::Instance->KnockbackDust, &Host()).Transform().LookAt(destination);
    _heroAnimator->Knockback(destination, ThenRefreshed(std::move(done)));
}

void GameHero::SkipMoveAndFace(const Coordinate& tile, int32_t facing) {
    if (_heroAnimator) _heroAnimator->InterruptAndIdle();
    engine::Tweens::Stop(Host(), "position");  // he may still slide after a knockback
    SetPosition(tile.X, tile.Y);
    Host().Transform().SetPosition(BattleBoard::Instance().TilePosition(tile));
    DoFace(facing);
    // The attack counts, though its swing was interrupted.
    if (_swing) engine::StartRoutineFor(*this, Hit(_swing));
}

void GameHero::DoFace(int32_t facing) {
    Facing = facing;
    if (_heroAnimator) _heroAnimator->Face(facing);
}

void GameHero::ResetToIdle() {
    _swing = nullptr;
    if (_heroAnimator) _heroAnimator->InterruptAndIdle();
    DoFace(Facing);
}

// ---- attacks ----------------------------------------------------------------------------------------------

void GameHero::DoAttack(const AttackPointer& attack, std::function<bool()> confirmed, Callback done) {
    EndSwing(_swing);
    const auto swing = std::make_shared<Swing>(Swing{attack, confirmed, std::move(done)});
    _swing = swing;
    const Callback hit = [self = engine::Ref<GameHero>(*this), swing] {
        if (self) engine::StartRoutineFor(*self, self->Hit(swing));
    };
    if (!_heroAnimator) return hit();
    const glm::vec3 lookAt =
        attack->LookAtPosition ? BattleBoard::Instance().TilePosition(*attack->LookAtPosition) : glm::vec3(0);
    _heroAnimator->MeleeAttack(lookAt, attack->Type == AttackType::Melee, hit, {}, std::move(confirmed));
}

engine::Routine GameHero::Hit(SwingPointer swing) {
    if (std::exchange(swing->HasHit, true)) co_return;
    while (_swing == swing && swing->Confirmed && !swing->Confirmed()) co_await engine::NextFrame();
    if (_swing == swing) ShowAttack(swing);
}

void GameHero::ShowAttack(const SwingPointer& swing) {
    const AttackRecord& attack = *swing->Attack;
    const EffectConfig* effects = EffectConfig::Instance.Get();
    const engine::Object* effect = nullptr;
    if (attack.HasEffect() && effects)
        effect = effects->GetAttackEffect(attack.EffectName);
    else if (attack.Type == AttackType::Range)
        effect = RangeAttackEffect ? RangeAttackEffect.Get() : effects ? effects->Default.Get() : nullptr;
    // A hidden hero shows no effect: his attack strikes at once.
    if (!Host().IsActiveInTree()) effect = nullptr;

    const bool waits = effect && attack.Type == AttackType::Range;
    Callback arrived;
    if (waits) arrived = engine::Surely(*this, [this, swing] { EndSwing(swing); });
    if (effect)
        engine::Guard("the effect of an attack",
                      [&] { BaseEffectAttack::Instantiate(*effect, *this, swing->Attack, arrived); });
    if (!waits) EndSwing(swing);
}

void GameHero::EndSwing(const SwingPointer& swing) {
    if (!swing || _swing != swing) return;
    const SwingPointer ending = std::exchange(_swing, nullptr);
    for (const AttackRecord::Entry& entry : ending->Attack->TargetAttacks)
        engine::Guard("a hit", [&] { Strike(*entry); });
    Call(ending->Done);
}

// A confirmed attack still strikes when its hero is removed.
void GameHero::OnDestroyed() {
    if (_swing && (!_swing->Confirmed || _swing->Confirmed())) EndSwing(_swing);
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

// ---- cards ------------------------------------------------------------------------------------------------

void GameHero::DoPlayCard(const CardPlayPointer& play, Callback done) {
    const bool onAnother = play->TargetHeroID >= 0 && play->TargetHeroID != HeroID;
    if (const engine::Ref<GameHero> target =
            onAnother ? BattleBoard::Instance().GetHero(play->TargetHeroID) : nullptr) {
        // If the swing is interrupted, the card's effect does not show, but `done` still comes.
        const Callback hit = [self = engine::Ref<GameHero>(*this), play, target,
                              done = engine::Surely(*this, std::move(done))] {
            if (self && target)
                self->DoPlayCardEffect(play, *target, done);
            else
                done();
        };
        if (!_heroAnimator) return hit();
        return _heroAnimator->MeleeAttack(BattleBoard::Instance().TilePosition(target->Pos()), false, hit, {},
                                          {});
    }
    const std::string name = play->Card && !onAnother ? play->Card->Play0EffectName : "";
    const engine::Object* effect = name.empty() || !EffectConfig::Instance || !Host().IsActiveInTree()
                                       ? nullptr
                                       : EffectConfig::Instance->GetPlayEffect(name);
    if (!effect) return Call(done);
    BaseEffectPlay::InstantiatePlayEffect(*effect, *this, engine::Surely(*this, std::move(done)));
}

void GameHero::DoPlayCardEffect(const CardPlayPointer& play, GameHero& target, Callback done) {
    const EffectConfig* effects = EffectConfig::Instance.Get();
    const std::string name = play->Card ? play->Card->PlayEffectName : "";
    const engine::Object* effect = !effects || !Host().IsActiveInTree() ? nullptr
                                   : name.empty() ? effects->DefaultPlayCardOnTarget.Get()
                                                  : effects->GetAttackEffect(name);
    if (!effect) return Call(done);
    BaseEffectAttack::InstantiateNonAttack(*effect, *this, target, engine::Surely(*this, std::move(done)));
}

// ---- stories ----------------------------------------------------------------------------------------------

void GameHero::Narrate(std::string_view command, std::string_view value, Callback done, bool instant) {
    if (command == "state" && _heroAnimator) {
        if (value == "die") return _heroAnimator->Die(std::move(done), instant);
        if (value == "rise") return _heroAnimator->Rise(std::move(done), instant);
    }
    if (command == "weapon")
        for (ModelElement* element : Host().GetAllBelow<ModelElement>(engine::Parts::All))
            if (element->Tag == "weapon") element->Host().SetActive(value == "1");
    if (command == "idle" && _heroAnimator) _heroAnimator->SetIdleToCasual(value == "casual");
    Call(done);
}

void GameHero::Destroy(bool instant, Callback done) {
    if (_heroAnimator) return _heroAnimator->Destroy(instant, std::move(done));
    Call(done);
    DestroyAnimDone();
}

void GameHero::DestroyAnimDone() { engine::Destroy(Host()); }

void GameHero::SetAnimationEnabled(bool enabled) {
    if (_heroAnimator) _heroAnimator->SetEnabled(enabled);
}
