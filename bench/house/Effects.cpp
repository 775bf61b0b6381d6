// The processor time of effects, compared with that of the figures under them.
#include "battle/figures/effects/BaseEffectAttack.h"
#include "battle/figures/effects/BaseEffectOngoing.h"
#include "battle/figures/effects/BaseEffectPlay.h"
#include "battle/scene/camera/LevelCamera.h"
#include "engine/render/RenderTarget.h"
#include "engine/render/Stage.h"
#include "engine/render/Window.h"
#include "foundation/look/EffectConfig.h"
#include "support/MadeBattle.h"
#include "support/Measure.h"

#include <algorithm>
#include <ctime>

namespace {

constexpr int Units = 12, Rounds = 20;
constexpr const char* Figures[] = {"fighter", "archer", "mage", "goblin", "ogre", "wolf"};

// Twelve units in a block of four by three: unit 6 stands at (5, 3).
MadeBattle::Place Crowd() {
    MadeBattle::Place place;
    place.Units.clear();
    place.Obstacles.clear();
    for (int i = 0; i < Units; ++i)
        place.Units.push_back({Figures[i % std::size(Figures)], i % 2 == 0 ? 55 : 900, 3 + i % 4, 2 + i / 4});
    return place;
}

// All effects of a folder, in the order of their names.
std::vector<std::string> Names(const std::string& folder) {
    std::vector<std::string> names;
    // The path is relative, so the benchmark must run in the folder that holds "content".
    for (const auto& file : std::filesystem::directory_iterator("content/authored/effects/" + folder))
        names.push_back(file.path().stem());
    // A directory is listed in no fixed order. Sorting puts the same effects into the same dozen
    // on every run.
    std::sort(names.begin(), names.end());
    return names;
}

// Measures processor time: the differences are small, and other programs would disturb them.
double SecondsOfAFrame(engine::RenderTarget& target) {
    const std::clock_t start = std::clock();
    MadeBattle::Frames(1);
    engine::Stage::Instance().DrawScreen(target);
    target.Read();
    return static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
}

// Fixes the camera, which would follow flying effects: all frames need the same view.
void HoldCamera(LevelCamera& camera) {
    // Equal limits leave the camera no room to move away from the point set here.
    const glm::vec3 middle = camera.Host().Transform().Position() - glm::vec3(0, 0, 2);
    camera.MinPosition = camera.MaxPosition = middle;
    camera.SetPosition(middle);
}

using Show = void (*)(const std::string& name, GameHero& hero, GameHero& other);
// One group of effects: how the report calls it, the folder that lists its names, and how an
// effect starts on a hero.
struct Kind {
    const char *Told, *Folder;
    Show Begin;
};
constexpr Kind Kinds[] = {
    {"attacks", "EffectsAttack",
     [](const std::string& name, GameHero& hero, GameHero& other) {
         const engine::Object* source = EffectConfig::Instance->GetAttackEffect(name);
         BaseEffectAttack::InstantiateNonAttack(*source, hero, other, [] {});
     }},
    {"played cards", "EffectsPlay",
     [](const std::string& name, GameHero& hero, GameHero&) {
         BaseEffectPlay::InstantiatePlayEffect(*EffectConfig::Instance->GetPlayEffect(name), hero, [] {});
     }},
    {"states", "EffectsOngoing",
     [](const std::string& name, GameHero& hero, GameHero&) {
         BaseEffectOngoing::Instantiate(*EffectConfig::Instance->GetOngoingEffect(name), hero.GetAnchor());
     }},
};

// Each round times three frames: the empty board, the board with its figures, and the figures
// under a dozen effects. The fastest of each counts, for effects separately in every dozen.
void Compare(const Kind& kind) {
    MadeBattle battle;
    engine::RenderTarget target{1280, 720};
    battle.Load(Crowd());
    MadeBattle::Pass(2);
    HoldCamera(*battle.Board->CameraTarget);
    const std::vector<std::string> names = Names(kind.Folder);
    double empty = 1, figures = 1;
    // Rounds up, so a last incomplete dozen has its own entry: 30 names give 41 / 12 = 3.
    std::vector<double> effects((names.size() + Units - 1) / Units, 1);  // one entry for each dozen of them
    for (int round = 0; round < bench::Times(Rounds); ++round) {
        // Goes through the dozens in turn: with three of them, round 4 measures dozen 1 again.
        const size_t dozen = static_cast<size_t>(round) % effects.size();
        battle.Board->HeroContainer()->SetActive(false);
        // Lets the switching of the figures pass before the timed frame.
        MadeBattle::Frames(2);
        empty = std::min(empty, SecondsOfAFrame(target));
        battle.Board->HeroContainer()->SetActive(true);
        MadeBattle::Frames(2);
        figures = std::min(figures, SecondsOfAFrame(target));
        // An incomplete dozen is filled from the start of the names: with 30 names, the last one
        // takes 24 to 29 and then 0 to 5. The other hero is five places on, so hero 1 gets hero 6,
        // hero 8 gets hero 1, and none gets itself.
        for (size_t i = 0; i < Units; ++i)
            kind.Begin(names[(dozen * Units + i) % names.size()], battle.Hero(static_cast<int32_t>(i) + 1),
                       battle.Hero(static_cast<int32_t>(i + 5) % Units + 1));
        // Lets the effects get under way, so the timed frame doesn't include their creation.
        MadeBattle::Pass(0.4);
        effects[dozen] = std::min(effects[dozen], SecondsOfAFrame(target));
        // States are ended by hand, and the time that passes next lets effects fade, so that they
        // don't add to the following round.
        for (auto* state : battle.Board->HeroContainer()->GetAllBelow<BaseEffectOngoing>()) state->Disable();
        MadeBattle::Pass(3);
    }
    // The dearest dozen counts. If a frame takes 4 ms empty, 6 with figures and 7.5 with effects,
    // the result is 1.5 / 2 = 0.75.
    bench::Print(fmt::format("battle: twelve {} at once, in times of the figures under them", kind.Told),
                 (*std::max_element(effects.begin(), effects.end()) - figures) / (figures - empty), 1);
}

const bench::Measurement Effects("battle: effects", [] {
    engine::Window::Instance().Open({"bench", {1280, 720}, true});
    for (const Kind& kind : Kinds) Compare(kind);
    engine::Window::Instance().Close();
});

}  // namespace
