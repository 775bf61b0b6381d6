#pragma once
#include "engine/core/Ref.h"
#include "foundation/tiles/Coordinate.h"
#include "state/codes/CardCodes.h"

#include <cstdint>
#include <glm/vec3.hpp>
#include <memory>
#include <optional>
#include <string>
#include <vector>

class GameHero;

enum class AttackType { Melee = 'm', Range = 'r' };

// An attack and what it does. Action, hero and effect share one record: the server's answer is read into the
// very record that a swing already holds.
struct AttackRecord {
    // The result for one unit. GameHero::Strike takes the damage off the unit's life, at the first call only.
    struct TargetAttack {
        int32_t TargetID = -1;  // below 0: a place without a hero
        int32_t FinalDamage = 0;
        bool Deflect = false, Critical = false;
        bool NoKill = false;  // the unit does not die, even if no life is left
        std::vector<ElementType> Elements{};
        std::string ElementCode{};  // "ei" immune, "ep" resists, "ew" weak; empty: none of these
        ElementType Element = ElementType::Fire;
        int32_t ElementDamage = 0;  // what the weakness adds; it is part of FinalDamage

        glm::vec3 TargetPosition{0};         // where effects aim
        engine::Ref<GameHero> TargetHero{};  // found by its id when it is first needed
        bool Struck = false;                 // the damage has been taken off the unit's life
    };
    using Entry = std::shared_ptr<TargetAttack>;
    using Entries = std::vector<Entry>;

    int32_t HeroID = -1, TargetID = -1;
    int32_t Damage = 0;
    AttackType Type = AttackType::Melee;
    std::optional<Coordinate> TargetPosition{};  // the tile that effects aim at, if they aim at a tile
    std::optional<Coordinate> LookAtPosition{};  // the tile to which the attacker turns
    std::string EffectName{};                    // a special effect, or none
    Entries TargetAttacks{};                     // in the server's order
    // What the attacker has left after this attack, if the server has sent it.
    std::optional<int32_t> AttacksLeft{}, MovesLeft{};

    bool HasEffect() const { return !EffectName.empty(); }
};
using AttackPointer = std::shared_ptr<AttackRecord>;
