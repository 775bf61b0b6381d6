// Battles leave no objects, models or lights behind.
#include "engine/app/Census.h"
#include "engine/scene/SceneLighting.h"
#include "support/MadeBattle.h"

#include <gtest/gtest.h>

#include <functional>

namespace {

// Makes a ranged attack that hits units 4, 5 and 6 for 3 damage each. The test below starts it and
// leaves the battle while its effect is still on the board, which is one of the five moments it
// tries.
AttackPointer Volley() {
    const auto attack = std::make_shared<AttackRecord>();
    attack->Type = AttackType::Range;
    attack->EffectName = "volley";
    for (const int32_t target : {4, 5, 6}) {
        const auto& entry =
            attack->TargetAttacks.emplace_back(std::make_shared<AttackRecord::TargetAttack>());
        entry->TargetID = target;
        entry->FinalDamage = 3;
    }
    return attack;
}

// One `MadeBattle` serves all fifty rounds. Each round loads a place, brings the battle to some
// moment, leaves it and compares the census with the one taken before the first round.
TEST(Leaving, FiftyBattlesLeaveNothingBehind) {
    MadeBattle battle;
    const auto begin = [&](const MadeBattle::Place& place) { battle.Load(place); };
    const std::function<void(const MadeBattle::Place&)> moments[] = {
        begin,
        [&](const auto& place) {  // left while it loads
            battle.Board->Init(MadeBattle::Reply(place));
            MadeBattle::Frames(11);
            // Guards the case itself: if loading were done within 11 frames, this would no longer
            // test leaving early.
            EXPECT_FALSE(battle.Board->IsLevelLoaded());
        },
        [&](const auto& place) {  // left during a walk
            begin(place);
            // The callback reports a failure if the walk ends, be it too early or after the battle
            // was left.
            battle.Hero(1).DoMove({1, 1, 1}, [] { ADD_FAILURE() << "he has arrived"; });
            MadeBattle::Pass(0.5);
        },
        [&](const auto& place) {  // left during an attack that waits for the server
            begin(place);
            battle.Hero(1).DoAttack(std::make_shared<AttackRecord>(), [] { return false; }, {});
            MadeBattle::Pass(1.5);
        },
        [&](const auto& place) {  // left during a volley
            begin(place);
            battle.Hero(2).DoAttack(Volley(), [] { return true; }, {});
            MadeBattle::Pass(1.3);
            // More than one child shows that the volley's effect is really there at the moment of
            // leaving.
            EXPECT_GT(battle.Board->EffectPlace()->Children().size(), 1U);
        }};

    const engine::Atmosphere air = engine::SceneLighting::Now();
    AssetBundleManager::ForgetUnused();  // drops what other tests have loaded
    // Taken after `battle` was made, so that its own objects are part of the count.
    const engine::Census before = engine::Census::Take();
    for (int i = 0; i < 50; ++i) {
        MadeBattle::Place place;
        // Three boards and five moments have no common factor, so every pair comes up within 15
        // rounds. Round 7, for example, is a walk on "crypt".
        place.Board = std::array{"road", "crypt", "village"}[static_cast<size_t>(i % 3)];
        place.ID += i;
        moments[i % std::size(moments)](place);
        battle.Leave();
        // The printed forms are compared, so a failure shows both counts. ASSERT stops at the
        // first battle that leaves something, as all later ones would differ too.
        ASSERT_EQ(engine::Census::Take().Print(), before.Print()) << "battle " << i << " on " << place.Board;
        ASSERT_EQ(engine::SceneLighting::Now().AmbientIntensity, air.AmbientIntensity);
        ASSERT_FALSE(engine::SceneLighting::Now().Fog);
    }
}

}  // namespace
