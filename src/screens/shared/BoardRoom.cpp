#include "screens/shared/BoardRoom.h"

#include "battle/board/BattlePanel.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "engine/scene/Camera.h"

#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/vector_relational.hpp>
#include <limits>
#include <utility>

namespace {

struct Stander {
    engine::Ref<const engine::Object> Sign{};
    BoardRoom::Rank Rank{};
    BoardRoom::Places Covered{};
};

std::vector<Stander>& Standers() {
    static std::vector<Stander> standers;
    std::erase_if(standers, [](const Stander& one) { return !one.Sign || !one.Sign->IsActiveInTree(); });
    return standers;
}

BoardRoom::Places FromPixels(BoardRoom::Places places, const engine::Object& canvas) {
    for (engine::Rect& place : places) {
        const glm::vec2 low(canvas.Transform().ToLocal({place.Min, 0})),
            high(canvas.Transform().ToLocal({place.Max(), 0}));
        place = {low, high - low};
    }
    return places;
}

}  // namespace

BoardRoom::Places BoardRoom::Taken(const engine::Object& canvas) {
    return FromPixels(BattlePanel::Instance().Covered(), canvas);
}

BoardRoom::Places BoardRoom::Signs(const engine::Object& canvas) {
    return FromPixels(BattlePanel::Instance().Signs(), canvas);
}

void BoardRoom::Stand(const engine::Object& sign, Rank rank, Places covered) {
    auto& all = Standers();
    auto own = std::ranges::find(all, &sign, [](const Stander& one) { return one.Sign.Get(); });
    if (own == all.end())
        own = all.insert(std::ranges::upper_bound(all, rank, {}, &Stander::Rank), {sign, rank});
    own->Covered = std::move(covered);
}

BoardRoom::Places BoardRoom::Before(const engine::Object& sign, Rank rank) {
    Places places;
    for (const Stander& one : Standers()) {
        if (one.Sign == &sign || one.Rank > rank) break;
        places.insert(places.end(), one.Covered.begin(), one.Covered.end());
    }
    return places;
}

engine::Rect BoardRoom::Figure::Body() const {
    constexpr float Beside = 50, OverHead = 90;
    return {Place.Min + glm::vec2(Beside, 0), Place.Size - glm::vec2(2 * Beside, OverHead)};
}

std::vector<BoardRoom::Figure> BoardRoom::Figures(const engine::Object& canvas) {
    constexpr glm::vec2 Size{220, 250}, BelowNumbers{0, 140};
    std::vector<Figure> figures;
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera || !LevelManager::Instance) return figures;
    for (const GameHero* hero : LevelManager::Instance->GetHeroes()) {
        if (hero->Life() < 1 || !hero->Host().IsActiveInTree()) continue;
        const glm::vec2 seen(camera->WorldToViewport(hero->SpeechPosition().Transform().Position()));
        const glm::vec2 head = (seen - 0.5F) * canvas.Rect()->Size();
        figures.push_back({hero, {head - glm::vec2(Size.x * 0.5F, 0) - BelowNumbers, Size}});
    }
    return figures;
}

bool BoardRoom::Overlap(const engine::Rect& a, const engine::Rect& b) {
    return glm::all(glm::lessThan(a.Min, b.Max())) && glm::all(glm::lessThan(b.Min, a.Max()));
}

float BoardRoom::Hidden(const engine::Rect& place, const engine::Rect& box) {
    const glm::vec2 both = glm::min(place.Max(), box.Max()) - glm::max(place.Min, box.Min);
    return both.x > 0 && both.y > 0 ? both.x * both.y / (place.Size.x * place.Size.y) : 0;
}

float BoardRoom::Hidden(const Places& places, const engine::Rect& box) {
    float sum = 0;
    for (const engine::Rect& place : places) sum += Hidden(place, box);
    return sum;
}

glm::vec2 BoardRoom::WayOut(const engine::Rect& box, const Places& taken, glm::vec2 reach, glm::vec2 along,
                            const Places& others, float wayAround) {
    std::vector<float> across{0}, up{0};
    for (const Places* places : {&taken, &others})
        for (const engine::Rect& other : *places) {
            if (along.x != 0)
                across.insert(across.end(), {other.Max().x - box.Min.x, other.Min.x - box.Max().x});
            if (along.y != 0) up.insert(up.end(), {other.Max().y - box.Min.y, other.Min.y - box.Max().y});
        }
    glm::vec2 best(0);
    float least = std::numeric_limits<float>::max();
    for (const float x : across)
        for (const float y : up) {
            const glm::vec2 way(x, y);
            const engine::Rect moved{box.Min + way, box.Size};
            if (glm::length(way) >= least || glm::any(glm::lessThan(moved.Min, -reach - 1.F)) ||
                glm::any(glm::greaterThan(moved.Max(), reach + 1.F)) ||
                std::ranges::any_of(taken, [&](const engine::Rect& other) { return Overlap(moved, other); }))
                continue;
            const float cost = glm::length(way) + Hidden(others, moved) * wayAround;
            if (cost >= least) continue;
            best = way;
            least = cost;
        }
    return best;
}
