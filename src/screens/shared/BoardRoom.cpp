#include "screens/shared/BoardRoom.h"

#include "battle/board/BattlePanel.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/tiles/HoverGUI.h"
#include "battle/scene/tiles/OverlayTile.h"
#include "engine/scene/Camera.h"
#include "engine/ui/Canvas.h"
#include "foundation/scene/UtilScene.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/vector_relational.hpp>
#include <limits>
#include <utility>

namespace {

using BoardRoom::Places;

struct Stander {
    engine::Ref<const engine::Object> Sign{};
    BoardRoom::Rank Rank{};
    Places Covered{};
};

int32_t comers = 0;

std::vector<Stander>& Standers() {
    static std::vector<Stander> standers;
    std::erase_if(standers, [](const Stander& one) { return !one.Sign || !one.Sign->IsActiveInTree(); });
    return standers;
}

Places FromPixels(Places places, const engine::Object& canvas) {
    for (engine::Rect& place : places) {
        const glm::vec2 low(canvas.Transform().ToLocal({place.Min, 0})),
            high(canvas.Transform().ToLocal({place.Max(), 0}));
        place = {low, high - low};
    }
    return places;
}

// A point of the board, in the canvas's own units from its middle.
glm::vec2 OnCanvas(const engine::Camera& camera, glm::vec3 point, const engine::Object& canvas) {
    return (glm::vec2(camera.WorldToViewport(point)) - 0.5F) * canvas.Rect()->Size();
}

Places TileTappedOnce(const engine::Object& canvas) {
    constexpr float HalfTile = 0.9F;
    const engine::Camera* camera = engine::Camera::Main();
    const LevelManager* board = LevelManager::Instance.Get();
    const HoverGUI* preview = board && board->TileManager ? board->TileManager->HoverGUI.Get() : nullptr;
    if (!camera || !preview || !preview->CurrentTile) return {};
    const glm::vec3 middle = preview->CurrentTile->Host().Transform().Position();
    engine::Rect place{OnCanvas(*camera, middle, canvas), {0, 0}};
    for (const float x : {-HalfTile, HalfTile})
        for (const float z : {-HalfTile, HalfTile}) {
            const glm::vec2 corner = OnCanvas(*camera, middle + glm::vec3(x, 0, z), canvas);
            const glm::vec2 low = glm::min(place.Min, corner);
            place = {low, glm::max(place.Max(), corner) - low};
        }
    return {place};
}

void Append(Places& places, const Places& more) { places.insert(places.end(), more.begin(), more.end()); }

// How the words of a rank choose their place.
struct Manners {
    float Margin = 10;         // distance to the edge of the screen
    float Gap = 0;             // distance to other words, signs and panels
    glm::vec2 Along{1, 1};     // directions in which the words may move
    bool LeavePanels = true;   // keeps off panels
    bool LieOnNumbers = true;  // may cover the numbers over a unit's head
    float WayAround = 0;       // how much farther the words move to avoid a unit
};

Manners MannersOf(BoardRoom::Rank rank) {
    using BoardRoom::Rank;
    if (rank == Rank::Speech) return {.Margin = 12, .WayAround = 100};  // speech stays close to its speaker
    if (rank == Rank::Toast) return {.Along = {0, 1}, .LeavePanels = false};
    return {.Gap = 10, .LieOnNumbers = false, .WayAround = 3000};
}

}  // namespace

BoardRoom::Places BoardRoom::Taken(const engine::Object& canvas) {
    return FromPixels(BattlePanel::Instance().Covered(), canvas);
}

BoardRoom::Places BoardRoom::Signs(const engine::Object& canvas) {
    Places places = FromPixels(BattlePanel::Instance().Signs(), canvas);
    Append(places, TileTappedOnce(canvas));
    return places;
}

engine::Rect BoardRoom::PlaceOf(const engine::Object& widget) {
    return FromPixels({Util::PixelsOf(widget)}, engine::Canvas::Above(widget)->Host()).front();
}

// ---- registering covered places ---------------------------------------------------------------------------

void BoardRoom::Stand(const engine::Object& sign, Rank rank, Places covered) {
    auto& all = Standers();
    auto own = std::ranges::find(all, &sign, [](const Stander& one) { return one.Sign.Get(); });
    if (own != all.end() && own->Rank != rank) {
        all.erase(own);
        own = all.end();
    }
    if (own == all.end()) {
        own = all.insert(std::ranges::upper_bound(all, rank, {}, &Stander::Rank), {sign, rank});
        ++comers;
    }
    own->Covered = std::move(covered);
}

Places BoardRoom::Before(const engine::Object& sign, Rank rank) {
    Places places;
    for (const Stander& one : Standers()) {
        if (one.Sign == &sign || one.Rank > rank) break;
        Append(places, one.Covered);
    }
    return places;
}

int32_t BoardRoom::Comers() { return comers; }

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
        const glm::vec2 head = OnCanvas(*camera, hero->SpeechPosition().Transform().Position(), canvas);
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

glm::vec2 BoardRoom::Inwards(const engine::Rect& box, glm::vec2 reach) {
    return glm::clamp(box.Min, -reach, glm::max(-reach, reach - box.Size)) - box.Min;
}

glm::vec2 BoardRoom::MakeRoom(const engine::Object& words, Rank rank, const engine::Rect& wanted) {
    const engine::Object& canvas = engine::Canvas::Above(words)->Host();
    const Manners manners = MannersOf(rank);
    const glm::vec2 reach = canvas.Rect()->Size() * 0.5F - manners.Margin;
    Places taken = Before(words, rank), figures;
    if (rank > Rank::Toast) Append(taken, Signs(canvas));
    if (manners.LeavePanels) Append(taken, Taken(canvas));
    if (manners.WayAround > 0)
        for (const Figure& figure : Figures(canvas))
            figures.push_back(manners.LieOnNumbers ? figure.Body() : figure.Place);
    const engine::Rect box{wanted.Min - manners.Gap, wanted.Size + 2 * manners.Gap};
    glm::vec2 way = Inwards(wanted, reach) * manners.Along;
    way += WayOut({box.Min + way, box.Size}, taken, reach, manners.Along, figures, manners.WayAround);
    Stand(words, rank, {{wanted.Min + way, wanted.Size}});
    return way;
}

BoardRoom::CardWay BoardRoom::WayForCard(const engine::Object& display, const Places& parts) {
    constexpr float Step = 40, Far = 0.0005F, WeightOfSigns = 0.1F, WeightOfWords = 40;
    const engine::Object& canvas = engine::Canvas::Above(display)->Host();
    const Places panels = Taken(canvas);
    const std::vector<Figure> figures = Figures(canvas);
    const auto game = LevelManager::Instance ? LevelManager::Instance->Game() : nullptr;
    const bool isOwnTurn = game && game->IsMyTurn();  // in the enemy's turn each hero may be hit
    Places words;
    glm::vec2 signs(0);  // the room for signs, which stand one above the other
    for (const Stander& one : Standers())
        if (one.Rank != Rank::CardSign && one.Rank != Rank::CardPointer)
            Append(words, one.Covered);
        else if (one.Rank == Rank::CardSign && !one.Covered.empty())
            signs = {std::max(signs.x, one.Covered.front().Size.x), signs.y + one.Covered.front().Size.y};
    const auto costOf = [&](const engine::Rect& box) {
        float cost = Hidden(panels, box) + Hidden(words, box) * WeightOfWords;
        for (const auto& [hero, place] : figures) {
            const bool isMarked = hero->IsInDeed() || hero->IsMarked();
            const float weight = isMarked ? 6 : hero->IsEnemy() || hero->IsSelected() || !isOwnTurn ? 3 : 1;
            cost += Hidden(place, box) * weight;
        }
        return cost;
    };
    const float edge = canvas.Rect()->Size().x / 2;
    const engine::Rect& card = parts.front();
    float left = -edge - card.Min.x + signs.x, right = edge - card.Max().x - signs.x;
    for (const engine::Rect& part : parts) {
        left = std::max(left, -edge - part.Min.x);
        right = std::min(right, edge - part.Max().x);
    }
    CardWay best{.Cost = std::numeric_limits<float>::max()};
    for (float way = 0; way <= std::max(-left, right); way = way > 0 ? -way : Step - way) {
        if (way != 0 && (way < left || way > right)) continue;
        const glm::vec2 aside(way, 0);
        float cost = std::abs(way) * Far;
        for (const engine::Rect& part : parts) cost += costOf({part.Min + aside, part.Size});
        cost += costOf({card.Min + aside - glm::vec2(signs.x, 0), signs}) * WeightOfSigns;
        if (cost < best.Cost) best = {cost, way};
    }
    return best;
}
