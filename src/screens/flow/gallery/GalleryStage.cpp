/*
 * Plays an endless fight between two chosen figures. OnCreated opens the built content and notes
 * which figures exist there, and everything else works with indices into that list. Restart is the
 * single way in: it stops the running routine, puts both actors in anew and starts Fight, which
 * uses Walk for the way there and back. Choosing another figure or enabling the stage both lead to
 * it.
 */
#include "screens/flow/gallery/GalleryStage.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/authored/Registry.h"
#include "engine/core/AssetFiles.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/data/Folder.h"
#include "engine/render/Model.h"
#include "engine/scene/ModelInstance.h"
#include "engine/ui/Label.h"
#include "foundation/sound/SoundConfig.h"
#include "screens/flow/gallery/Gallery.h"

#include <cctype>
#include <cmath>

AUTHORED(GalleryStage, Component, HeroName, FoeName, Brazier, NextHero, NextFoe);

namespace {

constexpr const char* MadeContent[] = {"build/content/bundles/units", "build/content/bundles/obst"};
// The first three are positions along x and Row is the z that both share. The hero walks four
// units, from -3 to 1, and stops two short of the foe.
constexpr float HomePlace = -3, Front = 1, FoePlace = 3, Row = 2;
constexpr int Strikes = 3;

// Figures not named here strike with a sword.
AttackWeaponType WeaponOf(const std::string& figure) {
    if (figure == "archer") return AttackWeaponType::Arrow;
    return figure == "priest" || figure == "ogre" ? AttackWeaponType::Hammer : AttackWeaponType::Sword;
}

// Together with WeaponOf this picks the sound of a hit. Unnamed figures count as leather.
AttackTargetBodyType BodyOf(const std::string& figure) {
    using enum AttackTargetBodyType;
    return figure == "fighter" || figure == "default" ? MetalArmor
           : figure == "wraith"                       ? Bones
           : figure == "wolf" || figure == "ogre"     ? SoftBody
                                                      : LeatherArmor;
}

void Turn(engine::Object& place, float degrees) { place.Transform().SetLocalAngles({0, degrees, 0}); }

}  // namespace

void GalleryStage::OnCreated() {
    // Reads the built content from its folder, so that the stage needs no download.
    _madeContent = engine::AddAssetSource([](std::string_view path) {
        std::optional<std::string> found;
        // The first folder that has the path wins. If none has it, the empty result says so.
        for (const char* folder : MadeContent)
            if (!found) found = engine::Folder(folder).Read(path);
        return found;
    });
    // Has to follow AddAssetSource, because ReadAsset would otherwise not look in the built
    // folders. The order of names fixes the indices used below.
    for (const char* name :
         {"default", "fighter", "archer", "mage", "priest", "rogue", "goblin", "ogre", "wolf", "wraith"})
        if (engine::ReadAsset(std::string("Heroes/") + name + ".glb")) _figures.emplace_back(name);
    if (Brazier) engine::AddModel(engine::Model::Load("Obstacles/brazier"), Brazier.Get());
    // With all ten figures this gives the fighter and, below, the goblin; with only three the foe
    // becomes the last one, 2. With none, size() - 1 wraps to a huge number and the indices stay 1
    // and 6, which is why Next and Restart test for an empty list first.
    _hero.Figure = std::min<size_t>(1, _figures.size() - 1);
    _foe.Figure = std::min<size_t>(6, _figures.size() - 1);
}
void GalleryStage::OnDestroyed() { engine::RemoveAssetSource(_madeContent); }
void GalleryStage::OnEnabled() { Restart(); }

void GalleryStage::NextHero() { Next(_hero); }
void GalleryStage::NextFoe() { Next(_foe); }
void GalleryStage::Next(Actor& actor) {
    if (_figures.empty()) return;
    actor.Figure = (actor.Figure + 1) % _figures.size();
    if (IsWorking()) Restart();  // an inactive stage restarts in OnEnabled
}

void GalleryStage::Restart() {
    // Must come before Enter, as a running Fight would go on moving the places and clips that are
    // being replaced.
    StopRoutines();
    if (_figures.empty()) return;  // the content has not been built yet
    Enter(_hero);
    Enter(_foe);
    if (HeroName) HeroName->SetText(Gallery::Title(_figures[_hero.Figure]));
    if (FoeName) FoeName->SetText(Gallery::Title(_figures[_foe.Figure]));
    StartRoutine(Fight());
}

void GalleryStage::Enter(Actor& actor) {
    if (actor.Place) engine::Destroy(*actor.Place);
    // The place carries position and direction, and the model hangs below it. Walk and Turn
    // therefore never touch the model itself.
    actor.Place = &engine::Object::Create("Place", &Host());
    engine::Object& figure =
        engine::AddModel(engine::Model::Load("Heroes/" + _figures[actor.Figure]), actor.Place.Get());
    actor.Clips = &figure.Add<engine::ClipPlayer>();
    actor.Clips->Play("idle");
}

engine::Routine GalleryStage::Walk(float to) {
    engine::Transform& place = _hero.Place->Transform();
    const engine::ModelClip* run = _hero.Clips->Find("run");
    // The run clip can state its own speed, in units per second, so that the feet fit the ground.
    // Without a clip or a note it is 4.
    const float speed = run ? run->Note("stride", 4) : 4;
    const float way = to - place.LocalPosition().x;
    Turn(*_hero.Place, way > 0 ? 90 : -90);
    _hero.Clips->CrossFade("run", 0.1F);
    while (std::abs(to - place.LocalPosition().x) > 0.01F) {
        co_await engine::NextFrame();
        const float left = to - place.LocalPosition().x;
        // Limited to the way that is left, so a slow frame can't overshoot. At speed 4 a frame of
        // 0.1 seconds moves 0.4, but with 0.25 to go it moves just that.
        const float step = std::min(std::abs(left), speed * engine::Clock::Delta());
        place.SetLocalPosition({place.LocalPosition().x + std::copysign(step, left), 0, Row});
    }
    _hero.Clips->CrossFade("idle", 0.15F);
}

engine::Routine GalleryStage::Fight() {
    _hero.Place->Transform().SetLocalPosition({HomePlace, 0, Row});
    _foe.Place->Transform().SetLocalPosition({FoePlace, 0, Row});
    Turn(*_foe.Place, -90);
    for (;;) {
        // Brings the foe back to its feet after the fall that ended the last round.
        _foe.Clips->Play("idle");
        engine::RoutineHandle coming = StartRoutine(Walk(Front));
        co_await coming;
        for (int strike = 1; strike <= Strikes; ++strike) {
            const engine::ModelClip* swing = _hero.Clips->Find("attack_03");
            // The moment in the swing at which the blow lands. Sound and reaction wait for it.
            const float hit = swing ? swing->Note("strike", 0.5F) : 0.5F;
            const float length = swing ? swing->Length : 1;
            _hero.Clips->CrossFade("attack_03", 0.08F);
            _hero.Clips->Queue("idle", 0.15F);
            co_await engine::Seconds(hit);
            if (SoundConfig::Instance)
                SoundConfig::Instance->PlayAttackSound(WeaponOf(_figures[_hero.Figure]),
                                                       BodyOf(_figures[_foe.Figure]));
            // The last blow fells the foe. No idle is queued after it, so it stays down.
            _foe.Clips->CrossFade(strike < Strikes ? "hit" : "death_1", 0.05F);
            if (strike < Strikes) _foe.Clips->Queue("idle", 0.15F);
            // Waits out the rest of the swing and a short pause. With the fallback values of 1 and
            // 0.5 that is 0.9 seconds, or 1.4 for a whole strike.
            co_await engine::Seconds(length - hit + 0.4F);
        }
        _hero.Clips->CrossFade("win", 0.15F);
        co_await engine::Seconds(2.2F);
        engine::RoutineHandle going = StartRoutine(Walk(HomePlace));
        co_await going;
        // Walking home left the hero with its back to the foe.
        Turn(*_hero.Place, 90);
        co_await engine::Seconds(1.5F);
    }
}
