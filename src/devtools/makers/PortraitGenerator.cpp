/*
 * The checks come before the old portraits are deleted, and the drawing is then spread over many
 * frames. GeneratePortraits opens the folder, tests window and masks, collects cameras and heroes,
 * announces the files and starts GenerateAll. That routine puts a copy of one hero at a time below
 * this object and waits for GrabWithAll, which lets the cameras take their pictures in turn.
 */
#include "devtools/makers/PortraitGenerator.h"

#include "battle/figures/units/GameHero.h"
#include "content/AssetBundleManager.h"
#include "devtools/makers/OutputFolder.h"
#include "devtools/makers/PortraitGrabber.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/render/Bitmap.h"
#include "engine/render/Texture.h"
#include "engine/render/Window.h"

AUTHORED(PortraitGenerator, Component, AssetPath, GeneratePortraits);

namespace {

// Serves both the announcement and the writing, since OutputFolder takes announced names only.
// "Fire Imp" with the postfix "_big" gives "Fire_Imp_big.png". Cameras need different postfixes,
// or they would share one file.
std::string FileOf(const std::string& hero, const PortraitGrabber& grabber) {
    return OutputFolder::SafeName(hero + grabber.FileNamePostFix) + ".png";
}

}  // namespace

PortraitGenerator::Heroes PortraitGenerator::LoadHeroes() {
    Heroes heroes;
    for (const std::string& name : AssetBundleManager::GetAssetsInFolder("units/Heroes", ".tmpl"))
        if (const auto* hero = AssetBundleManager::GetGameHero<GameHero>(name)) heroes.push_back(hero);
    // This number still includes the heroes that the next line drops.
    engine::LogInfo("LOADED HEROES: " + std::to_string(heroes.size()));
    std::erase_if(heroes, [](const GameHero* hero) { return !hero->IncludePortrait; });
    return heroes;
}

void PortraitGenerator::GeneratePortraits() {
    // A second run would delete the files that the first is still writing.
    if (_run.IsRunning()) return;
    auto folder = OutputFolder::Open(AssetPath);
    if (!folder) return;
    if (!engine::Window::Instance().CanDraw()) return OutputFolder::Refuse("nothing can be drawn here");
    Grabbers grabbers;
    for (const engine::Object* root : engine::Object::Roots())
        for (PortraitGrabber* grabber : root->GetAllBelow<PortraitGrabber>()) {
            if (!grabber->HasUsableMask())
                return OutputFolder::Refuse("the mask of " + grabber->Host().Path() +
                                            " is smaller than a portrait");
            grabbers.emplace_back(grabber);
        }
    const Heroes heroes = LoadHeroes();
    std::vector<std::string> files;
    for (const GameHero* hero : heroes)
        for (const auto& grabber : grabbers)
            if (!grabber->Test) files.push_back(FileOf(hero->Host().Name(), *grabber));
    // Stands last because it deletes the old portraits: each refusal above leaves them as they
    // were.
    if (!folder->Begin(files)) return OutputFolder::Refuse("the old portraits can't be deleted");
    _run = StartRoutine(GenerateAll(heroes, grabbers, *folder));
}

// Lists and folder are passed by value: the routine lives on after GeneratePortraits has returned,
// and references to its locals would dangle.
engine::Routine PortraitGenerator::GenerateAll(Heroes heroes, Grabbers grabbers, OutputFolder folder) {
    // The cameras' parents go off here, so that GrabWithAll can have one on at a time.
    for (const auto& grabber : grabbers) grabber->Host().Parent()->SetActive(false);
    co_await engine::NextFrame();
    for (const GameHero* hero : heroes) {
        for (engine::Object* child : Host().Children()) engine::Destroy(*child);
        engine::Copy(hero->Host(), &Host());
        co_await engine::NextFrame();
        co_await engine::NextFrame();
        engine::RoutineHandle pictures = StartRoutine(GrabWithAll(hero->Host().Name(), grabbers, folder));
        // The next pass destroys this copy, so all cameras must be done with it first.
        co_await pictures;
    }
    // Switches all of them on, whatever their state was before the run.
    for (const auto& grabber : grabbers) grabber->Host().Parent()->SetActive(true);
    engine::LogInfo("DONE");
}

engine::Routine PortraitGenerator::GrabWithAll(std::string hero, Grabbers grabbers, OutputFolder folder) {
    for (const auto& grabber : grabbers) {
        // Test cameras were not announced either, so Write would fail for them.
        if (grabber->Test) continue;
        engine::Object& holder = *grabber->Host().Parent();
        holder.SetActive(true);
        grabber->MakeReady();
        co_await engine::NextFrame();
        const std::string file = FileOf(hero, *grabber);
        engine::LogInfo("WRITE: " + (folder.Path() / file).string());
        engine::Check(folder.Write(file, grabber->Grab()->ToBitmap().EncodePng()),
                      file + " can't be written");
        holder.SetActive(false);
        co_await engine::NextFrame();
    }
}
