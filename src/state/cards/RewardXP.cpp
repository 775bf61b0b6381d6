/*
 * Fills a hero's battle result from a bar-separated row of numbers, which are taken strictly in
 * the order of the list below, and from an optional list of level-up cards.
 */
#include "state/cards/RewardXP.h"

#include "foundation/records/DataString.h"
#include "state/cards/ServerCard.h"

void RewardXP::UpdateFromJSON(const engine::Json& node) {
    engine::Guard("a hero's experience", [&] {
        DataString numbers(node["h"].TextOr(""), '|');
        for (int32_t* number : {&HeroID, &GameHeroID, &LevelOld, &Level, &XPOld, &XP, &BonusXP, &RenownOld,
                                &Renown, &RenownXPOld, &RenownXP})
            *number = numbers.NextInt();
    });
    // Without "c" the list stays as it was.
    if (node.Has("c")) levelUpCards = JSONSerializable::ListFromJSON<ServerCard>(node["c"]);
}
