#include "screens/shared/BoardRoom.h"

#include "battle/board/BattlePanel.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "engine/scene/Camera.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <glm/vector_relational.hpp>
#include <limits>

std::vector<engine::Rect> BoardRoom::Taken(const engine::Object& canvas) {
    std::vector<engine::Rect> taken = BattlePanel::Instance().Covered();
    for (engine::Rect& part : taken) {
        const glm::vec2 low(canvas.Transform().ToLocal({part.Min, 0})),
            high(canvas.Transform().ToLocal({part.Max(), 0}));
        part = {low, high - low};
    }
    return taken;
}

std::vector<BoardRoom::Figure> BoardRoom::Figures(const engine::Object& canvas) {
    constexpr glm::vec2 Size{220, 250}, BelowNumbers{0, 140};
    std::vector<Figure> figures;
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera || !LevelManager::Instance) return figures;
    for (const GameHero* hero : LevelManager::Instance->GetHeroes()) {
        if (hero->Life() < 1 || !hero->Host().IsActive()) continue;
        const glm::vec2 seen(camera->WorldToViewport(hero->SpeechPosition().Transform().Position()));
        const glm::vec2 head = (seen - 0.5F) * canvas.Rect()->Size();
        figures.push_back({hero, {head - glm::vec2(Size.x * 0.5F, 0) - BelowNumbers, Size}});
    }
    return figures;
}

bool BoardRoom::Overlap(const engine::Rect& a, const engine::Rect& b) {
    return glm::all(glm::lessThan(a.Min, b.Max())) && glm::all(glm::lessThan(b.Min, a.Max()));
}

glm::vec2 BoardRoom::WayOut(const engine::Rect& box, const std::vector<engine::Rect>& taken, glm::vec2 reach,
                            glm::vec2 along) {
    std::vector<float> across{0}, up{0};
    for (const engine::Rect& other : taken) {
        if (along.x != 0) across.insert(across.end(), {other.Max().x - box.Min.x, other.Min.x - box.Max().x});
        if (along.y != 0) up.insert(up.end(), {other.Max().y - box.Min.y, other.Min.y - box.Max().y});
    }
    glm::vec2 best(0);
    float shortest = std::numeric_limits<float>::max();
    for (const float x : across)
        for (const float y : up) {
            const glm::vec2 way(x, y);
            const engine::Rect moved{box.Min + way, box.Size};
            if (glm::length(way) >= shortest || glm::any(glm::lessThan(moved.Min, -reach - 1.F)) ||
                glm::any(glm::greaterThan(moved.Max(), reach + 1.F)) ||
                std::ranges::any_of(taken, [&](const engine::Rect& other) { return Overlap(moved, other); }))
                continue;
            best = way;
            shortest = glm::length(way);
        }
    return best;
}
