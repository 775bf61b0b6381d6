#include "screens/flow/tutorials/BoardHint.h"

#include "battle/figures/units/GameHero.h"
#include "cards/hand/GUICardListDisplay.h"
#include "engine/ui/Canvas.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/vector_relational.hpp>
#include <limits>

namespace {

using BoardRoom::Places, BoardRoom::Rank;

constexpr float Margin = 10;  // distance to the edge of the screen
constexpr float Gap = 24;     // between target and words, if there is no arrow
constexpr glm::vec2 ToHisOtherSide{40, 180};
constexpr float OtherWay = 30;  // cost of a side that is not the preferred one, as a distance
constexpr float WayAroundFigure = 2000;
constexpr float WayOffOwn = 1200, Corner = 0.35F;  // Corner: the part of a sign that may lie on a card
constexpr float WayOffOthers = 4000, WayOffTarget = 3, OverNumbers = 90;

glm::vec2 WayTo(BoardHint::SideOption side) {
    using Side = BoardHint::SideOption;
    if (side == Side::Left) return {-1, 0};
    if (side == Side::Right) return {1, 0};
    return {0, side == Side::Above ? 1 : -1};
}

// The direction from a target outside the screen back to the screen.
glm::vec2 WayBack(glm::vec2 outside) {
    if (outside.x != 0) return {outside.x > 0 ? -1 : 1, 0};
    return {0, outside.y > 0 ? -1 : 1};
}

glm::vec2 Across(glm::vec2 way) { return glm::abs(glm::vec2(way.y, way.x)); }

bool IsFree(const engine::Rect& box, const Places& taken, glm::vec2 most) {
    return glm::all(glm::greaterThan(box.Min, -most - 1.F)) &&
           glm::all(glm::lessThan(box.Max(), most + 1.F)) &&
           std::ranges::none_of(taken,
                                [&](const engine::Rect& part) { return BoardRoom::Overlap(box, part); });
}

engine::Rect Around(glm::vec2 middle, glm::vec2 size) { return {middle - size * 0.5F, size}; }

float PartUnder(const Places& boxes, const engine::Rect& place) {
    float part = 0;
    for (const engine::Rect& box : boxes) part += BoardRoom::Hidden(place, box);
    return part;
}

Rank RankOf(const BoardHint& hint) {
    if (!hint.Arrow) return Rank::Note;
    const bool isOnCard = hint.Widget && hint.Widget->GetAbove<GUICardListDisplay>();
    if (!hint.IsSpare) return isOnCard ? Rank::CardPointer : Rank::Pointer;
    return isOnCard ? Rank::CardSign : Rank::Sign;
}

// Tries each side of the target.
class Search {
  public:
    explicit Search(const BoardHint& hint);
    std::optional<BoardHint::Stand> Find() const;
    engine::Rect FirstPlace() const;  // where a note would lie if nothing else needed the room

  private:
    struct Try {
        glm::vec2 Tip{0, 0}, Way{0, 1};  // the arrow's tip, and the direction from there to the words
        float Aside = 0;                 // how far the words are moved sideways, behind the arrow
    };
    Try AtTheRim() const;
    std::optional<Try> BesideTarget() const;
    void Consider(glm::vec2 way, const Places& figures, float mostNearer, std::optional<Try>& best,
                  float& least) const;
    float Misleads(const Try& stand) const;
    void SlipAside(Try& stand, float way) const;
    float ToEdge(glm::vec2 way) const;  // the distance from the target's middle to its edge
    float Length() const { return _hint.Arrow ? _hint.Arrow->y : Gap; }
    engine::Rect ArrowOf(const Try& stand) const {
        return Around(stand.Tip + stand.Way * (Length() / 2), *_hint.Arrow);
    }
    engine::Rect WordsOf(const Try& stand) const;

    const BoardHint& _hint;
    glm::vec2 _most{0, 0};         // half the screen's size, less the margin
    Places _taken{}, _own{};       // _own: the card or panel that the target lies on
    bool _liesOnCard = false;      // _own is an open card
    Places _figures{}, _others{};  // _others: figures that the arrow must not seem to point at
};

// If the target is a widget, finds the open card that it lies on, or else the panel. The pointer may cover
// that card or panel if there is no other room.
Search::Search(const BoardHint& hint) : _hint(hint) {
    const engine::Object& screen = engine::Canvas::Above(hint.Sign)->Host();
    _most = screen.Rect()->Size() * 0.5F - Margin;
    for (const Places& places : {BoardRoom::Signs(screen), BoardRoom::Taken(screen)}) {
        _liesOnCard = !_own.empty();
        const bool mayHold = hint.Arrow && hint.Widget && _own.empty();
        for (const engine::Rect& place : places)
            (mayHold && place.Contains(hint.There) ? _own : _taken).push_back(place);
    }
    const Places before = BoardRoom::Before(hint.Sign, RankOf(hint));
    _taken.insert(_taken.end(), before.begin(), before.end());
    for (const BoardRoom::Figure& figure : BoardRoom::Figures(screen)) {
        _figures.push_back(figure.Place);
        if (hint.Thing && !hint.Thing->IsBelow(figure.Hero->Host())) _others.push_back(figure.Body());
    }
}

engine::Rect Search::FirstPlace() const {
    const glm::vec2 way = WayTo(_hint.Side);
    return WordsOf({_hint.There + way * ToEdge(way), way, _hint.Shift});
}

std::optional<BoardHint::Stand> Search::Find() const {
    const bool isSeen = glm::clamp(_hint.There, -_most, _most) == _hint.There;
    const std::optional<Try> found = isSeen ? BesideTarget() : AtTheRim();
    if (!found) return {};
    const engine::Rect arrow = ArrowOf(*found);
    engine::Rect words = WordsOf(*found);
    words.Min += BoardRoom::Inwards(words, _most);
    return BoardHint::Stand{words, arrow, found->Way};
}

engine::Rect Search::WordsOf(const Try& stand) const {
    const float along = Length() + glm::dot(glm::abs(stand.Way), _hint.Words) / 2;
    return Around(stand.Tip + stand.Way * along + Across(stand.Way) * stand.Aside, _hint.Words);
}

// How far the arrow's tip stays from the target's middle. For a unit: off its numbers and a panel that covers
// the unit. For a widget: off the widget and, unless the hint may be left out (`IsSpare`), also off the open
// card on which the widget lies.
float Search::ToEdge(glm::vec2 way) const {
    const glm::vec2 there = _hint.There;
    const bool isForwards = glm::dot(way, glm::vec2(1)) > 0;
    const auto toEdgeOf = [&](const engine::Rect& part) {
        return glm::dot(way, isForwards ? part.Max() - there : part.Min - there);
    };
    if (_hint.Widget) {
        const float edge = glm::dot(glm::abs(way), _hint.WidgetSize) / 2;
        return _liesOnCard && !_hint.IsSpare ? std::max(edge, toEdgeOf(_own.front())) : edge;
    }
    float edge = _hint.Distance;
    if (edge > 0 && way != WayTo(_hint.Side)) edge += glm::dot(glm::abs(way), ToHisOtherSide);
    const auto above =
        std::ranges::find_if(_taken, [&](const engine::Rect& part) { return part.Contains(there); });
    return above == _taken.end() ? edge : std::max(edge, toEdgeOf(*above));
}

// Points from the edge of the screen to a unit outside of it.
Search::Try Search::AtTheRim() const {
    const glm::vec2 here = glm::clamp(_hint.There, -_most, _most);
    Try stand{here, WayBack(_hint.There - here), 0};
    const engine::Rect words = WordsOf(stand);
    const glm::vec2 low = glm::min(words.Min, here), size = glm::max(words.Max(), here) - low;
    const glm::vec2 held = BoardRoom::Inwards({low, size}, _most);
    stand.Tip += held + BoardRoom::WayOut({low + held, size}, _taken, _most, Across(stand.Way), _figures);
    return stand;
}

// Moves the words sideways behind their arrow. If that is not enough, the arrow also moves along the edge of
// its widget.
void Search::SlipAside(Try& stand, float way) const {
    stand.Aside += way;
    if (!_hint.Widget) return;
    const glm::vec2 across = Across(stand.Way);
    const float mostBehind = glm::dot(across, _hint.Words) / 2;
    const float mostAlong = glm::dot(across, _hint.WidgetSize) / 2;
    const float behind = std::clamp(stand.Aside, -mostBehind, mostBehind);
    const float along = std::clamp(stand.Aside - behind, -mostAlong, mostAlong);
    stand.Tip += across * along;
    stand.Aside -= along;
}

// How much of the area between the arrow and its target is covered by other figures.
float Search::Misleads(const Try& stand) const {
    const engine::Rect arrow = ArrowOf(stand);
    const glm::vec2 low = glm::min(arrow.Min, _hint.There);
    return PartUnder(_others, {low, glm::max(arrow.Max(), _hint.There) - low});
}

std::optional<Search::Try> Search::BesideTarget() const {
    const glm::vec2 first = WayTo(_hint.Side), across(first.y, first.x);
    std::optional<Try> best;
    if (!_hint.IsSpare) best = {_hint.There + first * ToEdge(first), first, _hint.Shift};
    float least = std::numeric_limits<float>::max();
    for (const glm::vec2& way : {first, -first, across, -across}) {
        Consider(way, _figures, 0, best, least);
        Consider(way, {}, 0, best, least);  // the way around the figures may be too long
        if (!_hint.Widget) Consider(way, {}, OverNumbers, best, least);
    }
    return best;
}

void Search::Consider(glm::vec2 way, const Places& figures, float mostNearer, std::optional<Try>& best,
                      float& least) const {
    const float edge = ToEdge(way);
    Try stand{_hint.There + way * edge, way, _hint.Shift};
    const engine::Rect words = WordsOf(stand);
    const glm::vec2 held = BoardRoom::Inwards(words, _most);
    const glm::vec2 aside = held + BoardRoom::WayOut({words.Min + held, words.Size}, _taken, _most,
                                                     mostNearer > 0 ? glm::vec2(1) : Across(way), figures);
    SlipAside(stand, glm::dot(aside, Across(way)));
    const float nearer = mostNearer > 0 ? -glm::dot(aside, way) : 0;
    if (nearer < 0 || nearer > mostNearer) return;
    stand.Tip -= way * nearer;
    const engine::Rect place = WordsOf(stand);
    const float hidden = BoardRoom::Hidden(_figures, place) + BoardRoom::Hidden(_taken, ArrowOf(stand));
    const float beside = _hint.Widget ? glm::dot(glm::abs(way), _hint.WidgetSize) / 2 : 0;
    const float onOwn = PartUnder(_own, place);
    float cost = edge - beside + (way == WayTo(_hint.Side) ? 0 : OtherWay) + hidden * WayAroundFigure;
    cost += onOwn * WayOffOwn + nearer * WayOffTarget;
    if (_hint.IsArrowSeen) cost += Misleads(stand) * WayOffOthers;
    if (cost >= least || (_hint.IsSpare && onOwn > Corner) ||
        std::abs(stand.Aside) > glm::dot(Across(way), words.Size + *_hint.Arrow) / 2 ||
        !IsFree(place, _taken, _most))
        return;
    best = stand;
    least = cost;
}

}  // namespace

std::optional<BoardHint::Stand> BoardHint::Point() const {
    const std::optional<Stand> found = Search(*this).Find();
    Places covered;
    if (found) covered.push_back(found->Words);
    if (found && IsArrowSeen) covered.push_back(found->Arrow);
    BoardRoom::Stand(Sign, RankOf(*this), covered);
    return found;
}

engine::Rect BoardHint::Explain(glm::vec2 authored) const {
    const engine::Rect wanted =
        Widget || Thing ? Search(*this).FirstPlace() : Around(There + authored, Words);
    return {wanted.Min + BoardRoom::MakeRoom(Sign, RankOf(*this), wanted), wanted.Size};
}
