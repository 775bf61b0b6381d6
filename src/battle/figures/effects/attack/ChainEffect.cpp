/*
 * Makes one part for each target, starting where the target before it stands. The next part
 * follows after FireInterval, whether or not the last has ended; the effect completes once all
 * have called back.
 */
#include "battle/figures/effects/attack/ChainEffect.h"

#include "engine/authored/Registry.h"

AUTHORED(ChainEffect, CombinedEffect, FireInterval);

void ChainEffect::OnInit() {
    Await(TargetAttacks.size());
    // With no targets, Await has already ended the effect.
    if (IsPlaying()) engine::StartRoutineFor(*this, Play());
}

engine::Routine ChainEffect::Play() {
    const AttackRecord::Entries entries = TargetAttacks;
    glm::vec3 from = Origin;
    for (const AttackRecord::Entry& entry : entries) {
        Callback done = InThisUse([this] { InstanceCompleted(); });
        if (BaseEffectAttack* link = MakePart(from))
            link->InitPart(from, entry->TargetPosition, Attack, {entry}, std::move(done));
        done = nullptr;  // if no link was made, the dropped callback still runs, a frame later
        from = entry->TargetPosition;
        co_await engine::Seconds(FireInterval);
    }
}
