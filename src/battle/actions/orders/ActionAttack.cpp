#include "battle/actions/orders/ActionAttack.h"

#include "battle/actions/log/LogActionCombat.h"
#include "battle/actions/orders/ActionPlayCard.h"
#include "battle/actions/orders/DeedMarks.h"
#include "battle/actions/reading/ActionTable.h"
#include "battle/board/BattleBoard.h"
#include "battle/board/BattlePanel.h"
#include "battle/board/TileDirections.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/camera/BoardView.h"
#include "engine/core/Clock.h"
#include "engine/core/Surely.h"
#include "state/player/GameOptions.h"

BATTLE_ACTION("atk", ActionAttack);

namespace {

constexpr float HurriedBlow = 3;
constexpr float BetweenBlows = 0.9F;  // seconds between two attacks of the same hero

AttackRecord::Entry ReadHit(const engine::Json& hit) {
    const auto entry = std::make_shared<AttackRecord::TargetAttack>();
    entry->TargetID = hit["ID"].Int();
    entry->FinalDamage = hit["fd"].Int();
    entry->Critical = hit["crit"].Int() == 1;
    entry->Deflect = hit["defl"].Int() == 1;
    entry->NoKill = hit.Has("nokill");
    const auto element = [](const engine::Json& number) {
        return engine::EnumFromText(number.View(), ElementType::Fire);
    };
    for (const engine::Json& number : hit["els"].Elements()) entry->Elements.push_back(element(number));
    if (const engine::Json outcome = hit["el"]) {
        entry->ElementCode = outcome[0].TextOr("");
        entry->Element = element(outcome[1]);
        if (entry->ElementCode == "ew") entry->ElementDamage = outcome[2].Int();
    }
    return entry;
}

}  // namespace

ActionAttack* ActionAttack::Create(const GameHero& hero, AttackType type, const GameHero& target,
                                   const std::optional<Coordinate>& tile) {
    auto& order = CreateAction<ActionAttack>();
    AttackRecord& attack = *order._attack;
    attack.HeroID = hero.HeroID;
    attack.TargetID = target.HeroID;
    attack.Type = type;
    attack.TargetPosition = attack.LookAtPosition = tile.value_or(target.Pos());
    order.Parameters = {{"t", "atk"},
                        {"hid", std::to_string(hero.HeroID)},
                        {"at", std::string(1, static_cast<char>(type))},
                        {"tid", std::to_string(target.HeroID)},
                        {"tpos", attack.TargetPosition->ToString()}};
    return &order;
}

void ActionAttack::DoReadJSON(const engine::Json& element) {
    AttackRecord& attack = *_attack;
    if (element.Has("hid")) attack.HeroID = element["hid"].Int();
    attack.TargetAttacks.clear();
    if (element.Has("ar")) ReadHits(element);
    if (element.Has("at"))
        attack.Type = element["at"].View().starts_with('r') ? AttackType::Range : AttackType::Melee;
    if (element.Has("al")) attack.AttacksLeft = element["al"].Int();
    if (element.Has("ml")) attack.MovesLeft = element["ml"].Int();
    if (element.Has("mfx")) attack.EffectName = element["mfx"].TextOr("");
    attack.TargetPosition.reset();
    attack.LookAtPosition.reset();
    if (element.Has("pos")) attack.TargetPosition = attack.LookAtPosition = Coordinate(element["pos"].View());
}

void ActionAttack::ReadHits(const engine::Json& element) {
    AttackRecord::Entries& hits = _attack->TargetAttacks;
    for (const engine::Json& hit : element["ar"].Elements()) hits.push_back(ReadHit(hit));
    _attack->TargetID = hits.empty() ? -1 : hits.front()->TargetID;
    _attack->Damage = element["d"].Int();
}

bool ActionAttack::OnActionRejected() {
    if (GameHero* hero = BattleBoard::Instance().GetHero(_attack->HeroID)) hero->ResetToIdle();
    return true;
}

// ---- the attack -------------------------------------------------------------------------------------------

void ActionAttack::OnPerform(bool activeTurn) {
    GameHero* hero = BattleBoard::Instance().GetHero(_attack->HeroID);
    if (!hero) return ActionCompleted();
    FindLookAt(*hero);
    const std::vector<GameHero*> targets = Targets();
    if (!activeTurn || TurnReplay) DeedMarks::Show(*hero, targets);
    if (activeTurn) return DoPerform();
    BattlePanel::Instance().ModalEnable(WhilePerforming([] { engine::Clock::SetSpeed(HurriedBlow); }), 0);
    BoardView& view = BoardView::Instance();
    BoardView::Places concerned{view.PlaceOf(*hero),
                                BattleBoard::Instance().TilePosition(*_attack->LookAtPosition)};
    for (const GameHero* target : targets) concerned.push_back(view.PlaceOf(*target));
    view.ShowDeed(concerned, engine::Surely(*this, [this] { DoPerform(); }));
}

std::vector<GameHero*> ActionAttack::Targets() const {
    std::vector<GameHero*> targets;
    for (const AttackRecord::Entry& hit : _attack->TargetAttacks)
        if (GameHero* target = BattleBoard::Instance().GetHero(hit->TargetID)) targets.push_back(target);
    return targets;
}

// A hero without a target on the board keeps looking ahead.
void ActionAttack::FindLookAt(const GameHero& hero) {
    if (_attack->LookAtPosition) return;
    const AttackRecord::Entries& hits = _attack->TargetAttacks;
    const GameHero* target = hits.empty() ? nullptr : BattleBoard::Instance().GetHero(hits.front()->TargetID);
    _attack->LookAtPosition = target ? target->Pos() : TileDirections::MoveDirection(hero.Pos(), hero.Facing);
}

void ActionAttack::DoPerform() {
    if (State != PerformState::Performing) return;
    if (GameHero* hero = BattleBoard::Instance().GetHero(_attack->HeroID))
        hero->DoAttack(_attack, Confirmed(), Completion());
    else
        ActionCompleted();
}

// Strikes the targets that the swing has not struck, and resets the game's speed: a time limit may have ended
// the swing.
void ActionAttack::OnEnded() {
    engine::Clock::SetSpeed(1);
    DeedMarks::End();
    for (const AttackRecord::Entry& hit : _attack->TargetAttacks)
        engine::Guard("a hit", [&] { GameHero::Strike(*hit); });
    GameHero* hero = ValidFromServer ? BattleBoard::Instance().GetHero(_attack->HeroID) : nullptr;
    if (!hero) return;
    if (_attack->AttacksLeft) hero->UpdateStat(Stat::AttacksLeft, *_attack->AttacksLeft);
    if (_attack->MovesLeft) hero->UpdateStat(Stat::MovesLeft, *_attack->MovesLeft);
    hero->UpdateHudColor(false);
}

void ActionAttack::LogAction() {
    const auto* play = dynamic_cast<const ActionPlayCard*>(PreviousAction.Get());
    LogActionCombat::RecordAttack(*_attack, play && play->IsAttack() ? &play->Play() : nullptr);
}

float ActionAttack::DelayAfter() const {
    const auto* next = dynamic_cast<const ActionAttack*>(NextAction.Get());
    if (next && next->_attack->HeroID == _attack->HeroID) return BetweenBlows;
    return GameOptions::GetAnimationSpeed(_defaultDelayAfter, 0.5F);
}
