#pragma once
#include "engine/core/RectTransform.h"

#include <glm/vec2.hpp>
#include <vector>

class GameHero;

// Finds free room over a battle's board. Words and pointers register the places that they cover, and those of
// a lower rank make room; BoardHint finds the places of pointers and notes.
namespace BoardRoom {

using Places = std::vector<engine::Rect>;  // in a canvas's own units from its middle

Places Taken(const engine::Object& canvas);  // covered by panels
// Covered by messages, the button that confirms a walk, open cards and their tooltips. A tile that waits for
// its second tap counts, too.
Places Signs(const engine::Object& canvas);
engine::Rect PlaceOf(const engine::Object& widget);

// The ranks, the highest first. A widget keeps off widgets of a higher rank, and off widgets of its own rank
// that registered earlier. A Sign explains a number; a CardSign explains a number of an open card, and can
// only stand beside that card. A CardPointer moves with its card.
enum class Rank { Speech, Toast, Pointer, CardPointer, CardSign, Sign, Note, Card };
// Registers what `sign` covers, in place of what it covered before. An inactive object covers nothing.
void Stand(const engine::Object& sign, Rank rank, Places covered);
Places Before(const engine::Object& sign, Rank rank);
// A count that grows by 1 when a widget registers for the first time, with another rank, or after it was
// inactive.
int32_t Comers();

// How far the words have to move from where they would like to be. Registers the new place.
glm::vec2 MakeRoom(const engine::Object& words, Rank rank, const engine::Rect& wanted);
struct CardWay {
    float Cost = 0;   // grows with what the card covers at its new place
    float Right = 0;  // how far the card moves to the right
};
// How far an open card moves to the right, to cover as little as possible of units that it may be about and
// of texts, with room beside it for its signs. `parts`: the card in the middle of the screen, then what lies
// around it.
CardWay WayForCard(const engine::Object& display, const Places& parts);

// A unit on the board, from its feet to the numbers over its head.
struct Figure {
    const GameHero* Hero = nullptr;
    engine::Rect Place{};
    engine::Rect Body() const;  // without the numbers and the free space beside the unit
};
std::vector<Figure> Figures(const engine::Object& canvas);

// The shortest way for a box to a place that covers nothing of `taken`, little of `others`, and lies within
// `reach` of the middle; `along` limits the direction. Zero if there is no such place. It goes up to
// `wayAround` farther to avoid one of the others.
glm::vec2 WayOut(const engine::Rect& box, const Places& taken, glm::vec2 reach, glm::vec2 along = {1, 1},
                 const Places& others = {}, float wayAround = 3000);
glm::vec2 Inwards(const engine::Rect& box, glm::vec2 reach);  // the shortest way onto the screen
bool Overlap(const engine::Rect& a, const engine::Rect& b);
float Hidden(const engine::Rect& place, const engine::Rect& box);  // the part of a place that a box covers
float Hidden(const Places& places, const engine::Rect& box);       // the sum over all places

}  // namespace BoardRoom
