/*
 * Queues texts and shows them one at a time in a strip at the objective's place. Show only stores
 * a maker; the frame step takes the oldest one when IsFree allows it, lets it fill the strip, and
 * then fits the strip into the limits from Reach. Once the strip has no children it is switched
 * off, which lets the next text in.
 */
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
    // With five texts waiting a new one is dropped, and the caller is not told.
    if (_waiting.size() < MostWaiting) _waiting.push_back(std::move(make));
}

void LineRoom::OnFrame() {
    if (Strip->ChildCount() == 0) Strip->SetActive(false);
    if (_waiting.empty() || Strip->IsActive() || !IsFree()) return;
    // Taken out of the queue before it runs, so a maker that calls Show or Forget cannot disturb
    // the one in use.
    const auto make = std::move(_waiting.front());
    _waiting.pop_front();
    const float covered = Objective->IsActiveInTree() ? Objective->Rect()->Size().y : 0;
    const glm::vec2 reach = Reach();
    engine::RectTransform& strip = *Strip->Rect();
    // The maker gets the full width to lay out its text; the final width follows from its answer.
    strip.SetSize({reach.y - reach.x, std::max(Height, covered)});
    Strip->SetActive(true);
    // With an objective 300 wide and a reach from -250 to 400, an answer of 200 becomes 300 and
    // one of 900 becomes 650.
    const float width = std::clamp(make(*Strip), Objective->Rect()->Size().x, reach.y - reach.x);
    strip.SetWidth(width);
    // as near to the middle as the neighbours allow
    const float middle = std::min(std::max(0.F, reach.x + width / 2), reach.y - width / 2);
    // For example, a reach from -100 to 500 and a width of 400 move the middle from 0 to 100, so
    // the strip spans -100 to 300.
    strip.SetAnchoredPosition({middle, strip.AnchoredPosition().y});
}

// How far the strip can reach to the left and right of the objective's middle: to the next panel or unit, but
// at least over the objective.
glm::vec2 LineRoom::Reach() const {
    constexpr float Gap = 20;
    const engine::Object& canvas = engine::Canvas::Above(*Strip)->Host();
    const engine::Rect objective = BoardRoom::PlaceOf(*Objective);
    BoardRoom::Places neighbours = BoardRoom::Taken(canvas);
    for (const auto& figure : BoardRoom::Figures(canvas)) neighbours.push_back(figure.Place);
    const float middle = objective.Center().x, least = objective.Size.x / 2;
    float left = -canvas.Rect()->Size().x / 2, right = -left;
    for (const engine::Rect& each : neighbours) {
        // Neighbours wholly above or below the objective do not limit the strip. One that spans
        // the objective's middle passes both tests below without narrowing either side.
        if (each.Min.y > objective.Max().y || each.Max().y < objective.Min.y) continue;
        if (each.Max().x < middle) left = std::max(left, each.Max().x - middle);
        if (each.Min.x > middle) right = std::min(right, each.Min.x - middle);
    }
    // The objective's width wins over the gap: if half of it is 150 and a neighbour ends 160 to
    // the left, the gap gives -140, which is widened to -150.
    return {std::min(left + Gap, -least), std::max(right - Gap, least)};
}

bool LineRoom::IsFree() const {
    const GUIScreen* screen = GUIScreen::CurrentActiveScreen();
    if (GUIRoot::Instance->HasActiveModalScreens() || !screen || !Host().IsBelow(screen->Host()))
        return false;
    if (std::ranges::any_of(Banners, [](const Part& banner) { return banner->IsActiveInTree(); }))
        return false;
    if (Objective->IsActiveInTree()) return true;
    // Though hidden, the objective still marks the place where the strip would open, so a figure
    // there makes the text wait.
    const engine::Rect place = BoardRoom::PlaceOf(*Objective);
    return std::ranges::none_of(BoardRoom::Figures(engine::Canvas::Above(*Strip)->Host()),
                                [&](const auto& figure) { return BoardRoom::Overlap(figure.Place, place); });
}
