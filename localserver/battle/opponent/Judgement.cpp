#include "battle/opponent/Judgement.h"

#include "battle/opponent/Approach.h"

namespace Judgement {

Order Next(const Battle& battle) {
    const BattleState& now = battle.Now();
    const Approach approach(battle);
    for (const Unit& unit : now.Units) {
        if (!unit.Stands() || unit.Owner != now.Active() || unit.IsChest) continue;
        for (const bool isShot : {true, false}) {
            const auto targets = battle.TargetsOf({.By = unit.ID, .From = unit.At, .IsShot = isShot});
            if (targets.empty() || unit.AttacksLeft < 1) continue;
            return {.Does = isShot ? Order::Kind::Shot : Order::Kind::Melee,
                    .Unit = unit.ID,
                    .Target = targets.front(),
                    .At = now.Find(targets.front())->At};
        }
        if (const auto order = approach.Of(unit)) return *order;
    }
    return {};
}

}  // namespace Judgement
