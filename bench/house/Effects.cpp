// What effects cost to move and draw, beside the figures under them.
#include "battle/figures/effects/BaseEffectAttack.h"
#include "battle/figures/effects/BaseEffectOngoing.h"
#include "battle/figures/effects/BaseEffectPlay.h"
#include "engine/render/RenderTarget.h"
#include "engine/render/Stage.h"
#include "engine/render/Window.h"
#include "foundation/look/EffectConfig.h"
#include "support/MadeBattle.h"
#include "support/Measure.h"

#include <algorithm>
#include <chrono>

namespace {

constexpr int Units = 12, Rounds = 20;
constexpr const char* Figures[] = {"fighter", "archer", "mage", "goblin", "ogre", "wolf"};

MadeBattle::Place Crowd() {
    MadeBattle::Place place;
    place.Units.clear();
    place.Obstacles.clear();
    for (int i = 0; i < Units; ++i)
        place.Units.push_back({Figures[i % std::size(Figures)], i % 2 == 0 ? 55 : 900, 3 + i % 4, 2 + i / 4});
    return place;
}

// All that there are, in the order of their names.
std::vector<std::string> Names(const std::string& folder) {
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator("content/authored/effects/" + folder))
        names.push_back(file.path().stem());
    std::sort(names.begin(), names.end());
    return names;
}

double SecondsOfAFrame(engine::RenderTarget& target) {
    const auto start = std::chrono::steady_clock::now();
    MadeBattle::Frames(1);
    engine::Stage::Instance().DrawScreen(target);
    target.Read();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

using Show = void (*)(const std::string& name, GameHero& hero, GameHero& other);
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

void Compare(const Kind& kind) {
    MadeBattle battle;
    engine::RenderTarget target{1280, 720};
    battle.Load(Crowd());
    const std::vector<std::string> names = Names(kind.Folder);
    double empty = 1, figures = 1, effects = 1;
    for (int round = 0; round < Rounds; ++round) {
        battle.Board->HeroContainer()->SetActive(false);
        MadeBattle::Frames(2);
        empty = std::min(empty, SecondsOfAFrame(target));
        battle.Board->HeroContainer()->SetActive(true);
        MadeBattle::Frames(2);
        figures = std::min(figures, SecondsOfAFrame(target));
        for (int i = 0; i < Units; ++i)
            kind.Begin(names[static_cast<size_t>(i) % names.size()], battle.Hero(i + 1),
                       battle.Hero((i + 5) % Units + 1));
        MadeBattle::Pass(0.4);
        effects = std::min(effects, SecondsOfAFrame(target));
        for (auto* state : battle.Board->HeroContainer()->GetAllBelow<BaseEffectOngoing>()) state->Disable();
        MadeBattle::Pass(3);
    }
    bench::Print(fmt::format("battle: twelve {} at once, in times of the figures under them", kind.Told),
                 (effects - figures) / (figures - empty), 1);
}

const bench::Measurement Effects("battle: effects", [] {
    engine::Window::Instance().Open({"bench", {1280, 720}, true});
    for (const Kind& kind : Kinds) Compare(kind);
    engine::Window::Instance().Close();
});

}  // namespace
