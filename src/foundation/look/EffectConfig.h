/*
 * Declares the component through which effects, card pictures and music are found by name. The
 * effect getters need an object, since some of them choose from its templates, whereas pictures,
 * music and the shader time are static and work without one. The shortcuts for card pictures
 * differ only in the folder they pass to GetSprite.
 */
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/data/EnumNames.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace engine {
// Declaring these is enough for the shared pointers here; code that uses a sprite or a sound has
// to include its header.
class Sound;
class Sprite;
}  // namespace engine

// Finds effects, card pictures and music by name. Missing attack effects and card pictures get a default, for
// all others the result is null.
class EffectConfig : public engine::Component {
  public:
    enum class BloodType { Normal, Green };
    enum class AttackType { Slash, Pierce, Blunt, Fire, Acid, Cold };
    using Template = engine::Ref<engine::Object>;
    using SpritePointer = std::shared_ptr<engine::Sprite>;
    static engine::Ref<EffectConfig> Instance;

    // Of these, Default and the two blood sprays are results of the getters below.
    Template DefaultEffectManager{}, PlayCardDefault{}, CounterGlow{}, CounterGlowSmall{}, CounterGlowLarge{},
        KnockbackDust{}, TeleportEffect{}, BloodSprayNormal{}, BloodSprayGreen{}, Default{},
        DefaultPlayCardOnTarget{};

    // Null if the name is unknown, so callers have to check the result. The same holds for ongoing
    // effects.
    engine::Object* GetPlayEffect(std::string_view name) const;
    engine::Object* GetAttackEffect(std::string_view name) const;
    engine::Object* GetOngoingEffect(std::string_view name) const;
    engine::Object* GetDamageEffect(BloodType blood, AttackType attack) const;

    static SpritePointer GetSprite(std::string_view name, std::string_view folder);
    // Searches only the given map and returns null for a missing name, without the default picture
    // of the other overload.
    static SpritePointer GetSprite(std::string_view name,
                                   const std::map<std::string, SpritePointer, std::less<>>& sprites);
    static SpritePointer GetCardSprite(std::string_view name) { return GetSprite(name, "CardImages"); }
    // A missing picture falls back to the default in CardImages, not to one in the equipment
    // folder. The shortcuts below behave the same.
    static SpritePointer GetEquipmentSprite(std::string_view name) {
        return GetSprite(name, "CardEquipmentImages");
    }
    static SpritePointer GetLevelSprite(std::string_view name) { return GetSprite(name, "CardLevelImages"); }
    static SpritePointer GetAllySprite(std::string_view name) { return GetSprite(name, "CardAllyImages"); }
    static SpritePointer GetLandmarkSprite(std::string_view name) {
        return GetSprite(name, "CardLandmarkImages");
    }
    static std::shared_ptr<engine::Sound> GetMusic(std::string_view name);

    static void MoveGlows();  // passes the time to the shaders, also while the game is paused

    void OnCreated() override;
    void OnFrame() override;
};
// Placed after the class because the nested enums can be named from outside only once the class is
// defined. A value added to an enum has to be added here as well.
ENUM_NAMES(EffectConfig::BloodType, Normal, Green)
ENUM_NAMES(EffectConfig::AttackType, Slash, Pierce, Blunt, Fire, Acid, Cold)
