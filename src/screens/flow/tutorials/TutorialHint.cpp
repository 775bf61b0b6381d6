#include "screens/flow/tutorials/TutorialHint.h"

#include "battle/figures/units/GameHero.h"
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

AUTHORED(TutorialHint, GUIFollowTarget, Arrow, Words, Side, Distance, Shift, Lower, IsSpare, Beside);

namespace {

constexpr float Margin = 10;  // to the edge of the screen
constexpr float Gap = 24;     // in the place of an arrow
constexpr glm::vec2 ToHisOtherSide{40, 180};
constexpr float OtherWay = 30;  // so much farther away may the hint stand before it changes sides
constexpr float WayAroundFigure = 2000;
constexpr float WayOffOwn = 1200, Corner = 0.35F;  // a leaning card does not fill its corners
constexpr float WayOffOthers = 4000, WayOffTarget = 3, OverNumbers = 90;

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

bool IsFree(const engine::Rect& box, const BoardRoom::Places& taken, glm::vec2 most) {
    return glm::all(glm::greaterThan(box.Min, -most - 1.F)) &&
           glm::all(glm::lessThan(box.Max(), most + 1.F)) &&
           std::ranges::none_of(taken,
                                [&](const engine::Rect& part) { return BoardRoom::Overlap(box, part); });
}

// The shortest way for a box onto the screen.
glm::vec2 Inwards(const engine::Rect& box, glm::vec2 most) {
    return glm::clamp(box.Min, -most, glm::max(-most, most - box.Size)) - box.Min;
}

engine::Rect Around(glm::vec2 middle, glm::vec2 size) { return {middle - size * 0.5F, size}; }

}  // namespace

void TutorialHint::OnLateFrame() {
    GUIFollowTarget::OnLateFrame();
    if (TargetRect)
        Host().Transform().SetPosition(
            TargetRect->Transform().ToWorld({TargetRect->Rect()->Local().Center() - glm::vec2(0, Lower), 0}));
    const engine::Canvas* canvas = engine::Canvas::Above(Host());
    if (!canvas) return;
    const glm::vec2 there(canvas->Host().Transform().ToLocal(Host().Transform().Position()));
    const Room room = RoomOn(canvas->Host(), there);
    BoardRoom::Stand(Host(), Rank(), Arrow ? Point(there, room) : Explain(there, room));
}

// A widget lies on an open card, or else on the panels below it. Rather than nowhere its pointer stands
// there.
TutorialHint::Room TutorialHint::RoomOn(const engine::Object& screen, glm::vec2 there) const {
    Room room{screen.Rect()->Size() * 0.5F - Margin};
    for (const BoardRoom::Places& places : {BoardRoom::Signs(screen), BoardRoom::Taken(screen)}) {
        room.LiesOnCard = !room.Own.empty();
        const bool mayHold = Arrow && TargetRect && room.Own.empty();
        for (const engine::Rect& place : places)
            (mayHold && place.Contains(there) ? room.Own : room.Taken).push_back(place);
    }
    const BoardRoom::Places before = BoardRoom::Before(Host(), Rank());
    room.Taken.insert(room.Taken.end(), before.begin(), before.end());
    for (const BoardRoom::Figure& figure : BoardRoom::Figures(screen)) {
        room.Figures.push_back(figure.Place);
        if (Target && !Target->IsBelow(figure.Hero->Host())) room.Others.push_back(figure.Body());
    }
    return room;
}

// A note stands at the top of the screen or beside its target, or wherever there is room.
BoardRoom::Places TutorialHint::Explain(glm::vec2 there, const Room& room) {
    engine::RectTransform& words = *Words->Rect();
    if (!_authored) _authored = words.AnchoredPosition();
    engine::Rect note = Around(there + *_authored, words.Size());
    if (TargetRect || Target) {
        const glm::vec2 way = WayTo(Side);
        note = WordsOf({there + way * ToEdge(there, way, room), way, Shift});
        note.Min += Inwards(note, room.Most);
    }
    note.Min += BoardRoom::WayOut(Around(note.Center(), note.Size + 2 * Margin), room.Taken, room.Most,
                                  {1, 1}, room.Figures);
    words.SetAnchoredPosition(note.Center() - there);
    return {note};
}

BoardRoom::Places TutorialHint::Point(glm::vec2 there, const Room& room) {
    const bool isSeen = glm::clamp(there, -room.Most, room.Most) == there;
    const std::optional<Stand> found = isSeen ? BesideTarget(there, room) : AtTheRim(there, room);
    if (!found) {
        Vanish();
        return {};
    }
    const Stand& stand = *found;
    const engine::Rect arrow = ArrowOf(stand);
    engine::Rect words = WordsOf(stand);
    if (Beside) words = Around(arrow.Center() + glm::vec2((arrow.Size.x + words.Size.x) / 2, 0), words.Size);
    words.Min += Inwards(words, room.Most);
    Words->Rect()->SetAnchoredPosition(words.Center() - there);
    Arrow->Rect()->SetAnchoredPosition(arrow.Center() - there);
    Arrow->Transform().SetLocalAngles({0, 0, glm::degrees(std::atan2(-stand.Way.x, stand.Way.y))});
    return Arrow->IsActive() ? BoardRoom::Places{words, arrow} : BoardRoom::Places{words};
}

// Switched off, its words would not know their size.
void TutorialHint::Vanish() {
    constexpr glm::vec2 FarAway{0, 20000};
    Words->Rect()->SetAnchoredPosition(FarAway);
    Arrow->Rect()->SetAnchoredPosition(FarAway);
}

float TutorialHint::Length() const { return Arrow ? Arrow->Rect()->Size().y : Gap; }

engine::Rect TutorialHint::ArrowOf(const Stand& stand) const {
    return Around(stand.Tip + stand.Way * (Length() / 2), Arrow->Rect()->Size());
}

engine::Rect TutorialHint::WordsOf(const Stand& stand) const {
    const glm::vec2 size = Words->Rect()->Size();
    const float along = Length() + glm::dot(glm::abs(stand.Way), size) / 2;
    return Around(stand.Tip + stand.Way * along + Across(stand.Way) * stand.Aside, size);
}

glm::vec2 TutorialHint::TargetSize() const {
    return TargetRect->Rect()->Size() *
           glm::vec2(TargetRect->Transform().Scale() / Host().Transform().Scale());
}

// A figure has numbers over its head, and may stand below a panel. An open card is read as a whole.
float TutorialHint::ToEdge(glm::vec2 there, glm::vec2 way, const Room& room) const {
    const bool isForwards = glm::dot(way, glm::vec2(1)) > 0;
    const auto toEdgeOf = [&](const engine::Rect& part) {
        return glm::dot(way, isForwards ? part.Max() - there : part.Min - there);
    };
    if (TargetRect) {
        const float edge = glm::dot(glm::abs(way), TargetSize()) / 2;
        return room.LiesOnCard && !IsSpare ? std::max(edge, toEdgeOf(room.Own.front())) : edge;
    }
    float edge = Distance;
    if (Distance > 0 && way != WayTo(Side)) edge += glm::dot(glm::abs(way), ToHisOtherSide);
    const auto above =
        std::ranges::find_if(room.Taken, [&](const engine::Rect& part) { return part.Contains(there); });
    return above == room.Taken.end() ? edge : std::max(edge, toEdgeOf(*above));
}

// Whoever has left the picture is pointed to from its rim, where no panel can be taken for him.
TutorialHint::Stand TutorialHint::AtTheRim(glm::vec2 there, const Room& room) const {
    const glm::vec2 here = glm::clamp(there, -room.Most, room.Most);
    Stand stand{here, WayBack(there - here), 0};
    const engine::Rect words = WordsOf(stand);
    const glm::vec2 low = glm::min(words.Min, here), size = glm::max(words.Max(), here) - low;
    const glm::vec2 held = Inwards({low, size}, room.Most);
    stand.Tip +=
        held + BoardRoom::WayOut({low + held, size}, room.Taken, room.Most, Across(stand.Way), room.Figures);
    return stand;
}

// The words may slip aside behind their arrow, and the arrow along the edge of a widget, before it changes
// sides.
void TutorialHint::SlipAside(Stand& stand, float way) const {
    stand.Aside += way;
    if (!TargetRect) return;
    const glm::vec2 across = Across(stand.Way);
    const float mostBehind = glm::dot(across, Words->Rect()->Size()) / 2;
    const float mostAlong = glm::dot(across, TargetSize()) / 2;
    const float behind = std::clamp(stand.Aside, -mostBehind, mostBehind);
    const float along = std::clamp(stand.Aside - behind, -mostAlong, mostAlong);
    stand.Tip += across * along;
    stand.Aside -= along;
}

// The part of the way from the arrow's end to its target on which somebody else stands.
float TutorialHint::Misleads(const Stand& stand, glm::vec2 there, const Room& room) const {
    const engine::Rect arrow = ArrowOf(stand);
    const glm::vec2 low = glm::min(arrow.Min, there);
    const engine::Rect way{low, glm::max(arrow.Max(), there) - low};
    float part = 0;
    for (const engine::Rect& other : room.Others) part += BoardRoom::Hidden(way, other);
    return part;
}

std::optional<TutorialHint::Stand> TutorialHint::BesideTarget(glm::vec2 there, const Room& room) const {
    const glm::vec2 first = WayTo(Side), across(first.y, first.x);
    std::optional<Stand> best;
    if (!IsSpare) best = {there + first * ToEdge(there, first, room), first, Shift};
    float least = std::numeric_limits<float>::max();
    const auto consider = [&](glm::vec2 way, const BoardRoom::Places& figures, float mostNearer = 0) {
        const float edge = ToEdge(there, way, room);
        Stand stand{there + way * edge, way, Shift};
        const engine::Rect words = WordsOf(stand);
        const glm::vec2 held = Inwards(words, room.Most);
        const glm::vec2 aside =
            held + BoardRoom::WayOut({words.Min + held, words.Size}, room.Taken, room.Most,
                                     mostNearer > 0 ? glm::vec2(1) : Across(way), figures);
        SlipAside(stand, glm::dot(aside, Across(way)));
        const float nearer = mostNearer > 0 ? -glm::dot(aside, way) : 0;
        if (nearer < 0 || nearer > mostNearer) return;
        stand.Tip -= way * nearer;
        const engine::Rect place = WordsOf(stand);
        const float hidden =
            BoardRoom::Hidden(room.Figures, place) + BoardRoom::Hidden(room.Taken, ArrowOf(stand));
        const float beside = TargetRect ? glm::dot(glm::abs(way), TargetSize()) / 2 : 0;
        float cost = edge - beside + (way == first ? 0 : OtherWay) + hidden * WayAroundFigure;
        float onOwn = 0;
        for (const engine::Rect& own : room.Own) onOwn += BoardRoom::Hidden(place, own);
        cost += onOwn * WayOffOwn + nearer * WayOffTarget;
        if (Arrow->IsActive()) cost += Misleads(stand, there, room) * WayOffOthers;
        if (cost >= least || (IsSpare && onOwn > Corner) ||
            std::abs(stand.Aside) > glm::dot(Across(way), words.Size + Arrow->Rect()->Size()) / 2 ||
            !IsFree(place, room.Taken, room.Most))
            return;
        best = stand;
        least = cost;
    };
    for (const glm::vec2& way : {first, -first, across, -across}) {
        consider(way, room.Figures);
        consider(way, {});  // the way around them may be too far
        if (!TargetRect) consider(way, {}, OverNumbers);
    }
    return best;
}
