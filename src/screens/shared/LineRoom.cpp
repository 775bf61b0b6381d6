#include "screens/shared/LineRoom.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/ui/Canvas.h"
#include "gui/screens/GUIRoot.h"
#include "gui/screens/GUIScreen.h"
#include "screens/shared/BoardRoom.h"

#include <algorithm>
#include <utility>

AUTHORED(LineRoom, Component, Strip, Objective, Banners);

namespace {

constexpr size_t MostWaiting = 5;
constexpr float Height = 58;  // of one line of text

}  // namespace

engine::Ref<LineRoom> LineRoom::Instance;

void LineRoom::OnCreated() { engine::BecomeInstance(*this); }

LineRoom* LineRoom::OfBattle() {
    return Instance && Instance->Host().IsActiveInTree() ? Instance.Get() : nullptr;
}

void LineRoom::Show(Maker make) {
    if (_waiting.size() < MostWaiting) _waiting.push_back(std::move(make));
}

void LineRoom::OnFrame() {
    if (Strip->ChildCount() == 0) Strip->SetActive(false);
    if (_waiting.empty() || Strip->IsActive() || !IsFree()) return;
    const auto make = std::move(_waiting.front());
    _waiting.pop_front();
    const float covered = Objective->IsActiveInTree() ? Objective->Rect()->Size().y : 0;
    const float least = Objective->Rect()->Size().x;
    Strip->Rect()->SetSize({least, std::max(Height, covered)});
    const float most = std::max(least, WidthBetweenNeighbours());
    Strip->Rect()->SetWidth(most);
    Strip->SetActive(true);
    Strip->Rect()->SetWidth(std::clamp(make(*Strip), least, most));
}

// The strip keeps its middle, so the nearer neighbour limits both sides.
float LineRoom::WidthBetweenNeighbours() const {
    constexpr float Gap = 20;
    const engine::Object& canvas = engine::Canvas::Above(*Strip)->Host();
    const engine::Rect strip = BoardRoom::PlaceOf(*Strip);
    BoardRoom::Places neighbours = BoardRoom::Taken(canvas);
    for (const auto& figure : BoardRoom::Figures(canvas)) neighbours.push_back(figure.Place);
    float half = canvas.Rect()->Size().x / 2;
    for (const engine::Rect& each : neighbours) {
        if (each.Min.y > strip.Max().y || each.Max().y < strip.Min.y) continue;
        const float middle = strip.Center().x, away = std::max(each.Min.x - middle, middle - each.Max().x);
        if (away > 0) half = std::min(half, away);  // else it lies in the middle, as the objective does
    }
    return 2 * (half - Gap);
}

bool LineRoom::IsFree() const {
    const GUIScreen* screen = GUIScreen::CurrentActiveScreen();
    if (GUIRoot::Instance->HasActiveModalScreens() || !screen || !Host().IsBelow(screen->Host()))
        return false;
    if (std::ranges::any_of(Banners, [](const Part& banner) { return banner->IsActiveInTree(); }))
        return false;
    if (Objective->IsActiveInTree()) return true;
    const engine::Rect place = BoardRoom::PlaceOf(*Strip);
    return std::ranges::none_of(BoardRoom::Figures(engine::Canvas::Above(*Strip)->Host()),
                                [&](const auto& figure) { return BoardRoom::Overlap(figure.Place, place); });
}
