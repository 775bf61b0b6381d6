#include "screens/flow/tutorials/TutorialHint.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Canvas.h"
#include "screens/shared/BoardRoom.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>
#include <glm/vector_relational.hpp>
#include <limits>

AUTHORED(TutorialHint, GUIFollowTarget, Arrow, Words, Side, Distance, Shift, Beside);

namespace {

constexpr float Margin = 10;  // to the edge of the screen
constexpr float Gap = 24;     // in the place of an arrow
constexpr glm::vec2 ToHisOtherSide{40, 180};
constexpr float OtherWay = 30;  // so much farther away may the hint stand before it changes sides

glm::vec2 WayTo(TutorialHint::SideOption side) {
    using Side = TutorialHint::SideOption;
    if (side == Side::Left) return {-1, 0};
    if (side == Side::Right) return {1, 0};
    return {0, side == Side::Above ? 1 : -1};
}

// From a target that lies so far outside of the screen.
glm::vec2 WayBack(glm::vec2 outside) {
    if (outside.x != 0) return {outside.x > 0 ? -1 : 1, 0};
    return {0, outside.y > 0 ? -1 : 1};
}

glm::vec2 Across(glm::vec2 way) { return glm::abs(glm::vec2(way.y, way.x)); }

bool IsFree(const engine::Rect& box, const std::vector<engine::Rect>& taken, glm::vec2 most) {
    return glm::all(glm::greaterThan(box.Min, -most - 1.F)) &&
           glm::all(glm::lessThan(box.Max(), most + 1.F)) &&
           std::ranges::none_of(taken,
                                [&](const engine::Rect& part) { return BoardRoom::Overlap(box, part); });
}

// From a point below a panel to its edge.
float ToEdge(const std::vector<engine::Rect>& taken, glm::vec2 point, glm::vec2 way) {
    const auto above = std::ranges::find_if(taken, [&](const auto& part) { return part.Contains(point); });
    if (above == taken.end()) return 0;
    return glm::dot(way, glm::dot(way, glm::vec2(1)) > 0 ? above->Max() - point : above->Min - point);
}

}  // namespace

void TutorialHint::OnLateFrame() {
    GUIFollowTarget::OnLateFrame();
    if (TargetRect)
        Host().Transform().SetPosition(
            TargetRect->Transform().ToWorld({TargetRect->Rect()->Local().Center(), 0}));
    const engine::Canvas* canvas = engine::Canvas::Above(Host());
    if (!canvas) return;
    if (TargetRect || Target)
        PlaceAround(canvas->Host());
    else
        StandClear(canvas->Host());
}

// A note stands at the top of the screen, but on no button and on nobody's numbers.
void TutorialHint::StandClear(const engine::Object& screen) {
    engine::RectTransform& words = *Words->Rect();
    if (!_authored) _authored = words.AnchoredPosition();
    const glm::vec2 size = screen.Rect()->Size(), reach = size * 0.5F - Margin;
    const glm::vec2 there = glm::vec2(screen.Transform().ToLocal(Host().Transform().Position())) + *_authored;
    const engine::Rect note{there - words.Size() * 0.5F - Margin, words.Size() + 2 * Margin};
    std::vector<engine::Rect> taken = BoardRoom::Taken(screen);
    const size_t buttons = taken.size();
    for (const BoardRoom::Figure& figure : BoardRoom::Figures(screen)) taken.push_back(figure.Place);
    glm::vec2 way = BoardRoom::WayOut(note, taken, reach);
    if (!IsFree({note.Min + way, note.Size}, taken, size)) {  // then beside the buttons at least
        taken.resize(buttons);
        way = BoardRoom::WayOut(note, taken, reach);
    }
    words.SetAnchoredPosition(*_authored + way);
}

void TutorialHint::PlaceAround(const engine::Object& screen) {
    const glm::vec2 there(screen.Transform().ToLocal(Host().Transform().Position()));
    const glm::vec2 most = screen.Rect()->Size() * 0.5F - Margin;
    Stand stand;
    if (TargetRect)
        stand = BesideWidget(there, most);
    else if (glm::clamp(there, -most, most) != there)
        stand = AtTheRim(there, most, BoardRoom::Taken(screen));
    else
        stand = OnTheBoard(there, most, BoardRoom::Taken(screen));

    const glm::vec2 size = Words->Rect()->Size();
    glm::vec2 words = WordsOf(stand).Center();
    if (Beside && Arrow)
        words = stand.Tip + stand.Way * (Length() / 2) + glm::vec2((Arrow->Rect()->Size().x + size.x) / 2, 0);
    Words->Rect()->SetAnchoredPosition(glm::clamp(words, size * 0.5F - most, most - size * 0.5F) - there);
    if (!Arrow) return;
    Arrow->Rect()->SetAnchoredPosition(stand.Tip + stand.Way * (Length() / 2) - there);
    Arrow->Transform().SetLocalAngles({0, 0, glm::degrees(std::atan2(-stand.Way.x, stand.Way.y))});
}

float TutorialHint::Length() const { return Arrow ? Arrow->Rect()->Size().y : Gap; }

engine::Rect TutorialHint::WordsOf(const Stand& stand) const {
    const glm::vec2 size = Words->Rect()->Size();
    const float along = Length() + glm::dot(glm::abs(stand.Way), size) / 2;
    return {stand.Tip + stand.Way * along + Across(stand.Way) * stand.Aside - size * 0.5F, size};
}

TutorialHint::Stand TutorialHint::BesideWidget(glm::vec2 there, glm::vec2 most) const {
    const glm::vec2 here = glm::clamp(there, -most, most);
    const glm::vec2 scale(TargetRect->Transform().Scale() / Host().Transform().Scale());
    glm::vec2 way = here == there ? WayTo(Side) : WayBack(there - here);
    const float edge = glm::dot(glm::abs(way), TargetRect->Rect()->Size() * scale) / 2;
    const auto fits = [&](glm::vec2 side) {
        return glm::dot(here, side) + edge + Length() + glm::dot(glm::abs(side), Words->Rect()->Size()) <=
               glm::dot(glm::abs(side), most);
    };
    if (!fits(way) && fits(-way)) way = -way;
    return {here + way * edge, way, Shift};
}

// Whoever has left the picture is pointed to from its rim, where no panel can be taken for him.
TutorialHint::Stand TutorialHint::AtTheRim(glm::vec2 there, glm::vec2 most, const Taken& taken) const {
    const glm::vec2 here = glm::clamp(there, -most, most);
    Stand stand{here, WayBack(there - here), 0};
    const engine::Rect words = WordsOf(stand);
    const glm::vec2 low = glm::min(words.Min, here), high = glm::max(words.Max(), here), size = high - low;
    const glm::vec2 held = glm::clamp(low, -most, most - size);
    stand.Tip += held - low + BoardRoom::WayOut({held, size}, taken, most, Across(stand.Way));
    return stand;
}

// The words may slip aside behind their arrow before it changes sides.
TutorialHint::Stand TutorialHint::OnTheBoard(glm::vec2 there, glm::vec2 most, const Taken& taken) const {
    const glm::vec2 first = WayTo(Side), across(first.y, first.x);
    Stand best{there + first * Distance, first, Shift};
    float least = std::numeric_limits<float>::max();
    for (const glm::vec2& way : {first, -first, across, -across}) {
        float edge = Distance;
        if (Distance > 0 && way != first) edge += glm::dot(glm::abs(way), ToHisOtherSide);
        edge = std::max(edge, ToEdge(taken, there, way));
        Stand stand{there + way * edge, way, Shift};
        const engine::Rect words = WordsOf(stand);
        const glm::vec2 held = glm::clamp(words.Min, -most, glm::max(-most, most - words.Size)) - words.Min;
        const glm::vec2 aside =
            held + BoardRoom::WayOut({words.Min + held, words.Size}, taken, most, Across(way));
        stand.Aside += glm::dot(aside, Across(way));
        const float cost = edge + (way == first ? 0 : OtherWay);
        if (cost >= least || std::abs(stand.Aside) > glm::dot(Across(way), words.Size) / 2 ||
            !IsFree(WordsOf(stand), taken, most))
            continue;
        best = stand;
        least = cost;
    }
    return best;
}
