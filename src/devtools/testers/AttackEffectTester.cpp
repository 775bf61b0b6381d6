/*
 * Puts copies of one hero model below the attacker and the targets, then runs an endless chain of
 * attacks. FireAttack builds a record with one entry for each target and hands it to the attacker,
 * whose callback leads to AttackDone, which schedules the next FireAttack. So a new attack starts
 * only after the last one has reported its end.
 */
#include "devtools/testers/AttackEffectTester.h"

#include "battle/figures/units/GameHero.h"
#include "engine/authored/Registry.h"
#include "engine/core/Part.h"

AUTHORED(AttackEffectTester, Component, Attack, Hero, Attacker, Targets, Interval, Damage, Critical);

namespace {

// Seconds before the first attack, and between checks while the effect or the targets are missing.
constexpr double Patience = 1;

AttackRecord::Entry EntryOf(GameHero& target) {
    const auto entry = std::make_shared<AttackRecord::TargetAttack>();
    entry->TargetHero = target;
    // Aims at the hero's own range target if it has one, else at the hero's object.
    entry->TargetPosition = (target.RangeTarget ? *target.RangeTarget : target.Host()).Transform().Position();
    entry->NoKill = true;  // the target is shot at for minutes
    return entry;
}

}  // namespace

void AttackEffectTester::OnCreated() {
    // Hero must name a known model, since the template is used without a check.
    const engine::Object& hero = *GameHero::GetHeroTemplate(Hero);
    engine::Copy(hero, Attacker.Get());
    for (const auto& target : Targets) engine::Copy(hero, target.Get());
}

void AttackEffectTester::OnStarted() { CallLater(Patience, &AttackEffectTester::FireAttack); }

void AttackEffectTester::FireAttack() {
    // Attack is read anew each time, so a name set later starts the attacks.
    if (Attack.empty() || Targets.empty()) return CallLater(Patience, &AttackEffectTester::FireAttack);
    const auto attack = std::make_shared<AttackRecord>();
    attack->Type = AttackType::Range;
    attack->EffectName = Attack;
    for (const auto& target : Targets) {
        // The reference points into the vector and holds only until the next entry is added.
        const AttackRecord::Entry& entry =
            attack->TargetAttacks.emplace_back(EntryOf(engine::Part<GameHero>(*target)));
        entry->FinalDamage = Damage;
        entry->Critical = Critical;
    }
    engine::Part<GameHero>(*Attacker).DoAttack(attack, {}, [this] { AttackDone(); });
}

// Interval counts from the end of an attack, not from its start.
void AttackEffectTester::AttackDone() { CallLater(Interval, &AttackEffectTester::FireAttack); }
