#include "battle/actions/orders/DeedMarks.h"

#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/tiles/HoverGUI.h"
#include "engine/core/Routine.h"

#include <utility>

namespace {

constexpr float SecondsAfter = 0.8F;

struct Marks {
    engine::Ref<GameHero> Actor{};
    std::vector<engine::Ref<GameHero>> Targets{};
    std::optional<Coordinate> Tile{};
};
Marks shown;
int32_t deeds = 0;

void MarkTile(const Coordinate& tile, bool show) {
    const TileManager* grid = LevelManager::Instance ? LevelManager::Instance->TileManager.Get() : nullptr;
    OverlayTile* overlay = grid ? grid->GetTile(tile) : nullptr;
    if (!overlay || !grid->HoverGUI) return;
    if (show)
        overlay->SetOverlayLook(grid->HoverGUI->TileAttackSprite, grid->HoverGUI->TileAttackTileColor);
    else
        overlay->HideOverlay();
}

void Hide() {
    const Marks old = std::exchange(shown, {});
    if (old.Actor) old.Actor->ShowActs(false);
    for (const auto& target : old.Targets)
        if (target) target->ShowAimedAt(nullptr);
    if (old.Tile) MarkTile(*old.Tile, false);
}

engine::Routine HideAfter(int32_t deed) {
    co_await engine::Seconds(SecondsAfter);
    if (deed == deeds) Hide();
}

}  // namespace

void DeedMarks::Show(GameHero& actor, const std::vector<GameHero*>& targets,
                     const std::optional<Coordinate>& tile) {
    Hide();
    ++deeds;
    shown.Actor = actor;
    shown.Tile = tile;
    actor.ShowActs(true);
    for (GameHero* target : targets) {
        if (target == &actor) continue;
        target->ShowAimedAt(&actor);
        shown.Targets.emplace_back(*target);
    }
    if (tile) MarkTile(*tile, true);
}

void DeedMarks::End() {
    if (LevelManager::Instance)
        engine::StartRoutineFor(*LevelManager::Instance, HideAfter(deeds));
    else
        Hide();
}
