#pragma once
#include "engine/core/RectTransform.h"

#include <glm/vec2.hpp>
#include <vector>

class GameHero;

// Where there is room over a battle's board. Whatever stands there asks here for its place, and makes room
// for each other by rank; BoardHint finds the places of pointers and notes.
namespace BoardRoom {

using Places = std::vector<engine::Rect>;  // in a canvas's own units from its middle

Places Taken(const engine::Object& canvas);  // by what covers the board
Places Signs(const engine::Object& canvas);  // and by what else is read there
engine::Rect PlaceOf(const engine::Object& widget);

// Each stands clear of all of a higher rank, and of those of its own that came before it. Signs only name a
// number, and those of an open card have no other place than beside it. What points at the card goes with it.
enum class Rank { Speech, Toast, Pointer, CardPointer, CardSign, Sign, Note, Card };
// They tell in each frame what they cover; what is switched off stands nowhere.
void Stand(const engine::Object& sign, Rank rank, Places covered);
Places Before(const engine::Object& sign, Rank rank);
int32_t Comers();  // grows whenever another one begins to stand here

// The way for words from where they would like to stand. They stand there from now on.
glm::vec2 MakeRoom(const engine::Object& words, Rank rank, const engine::Rect& wanted);
struct CardWay {
    float Cost = 0;  // of what it covers there
    float Right = 0;
};
// The way of an open card to the right: it covers as little as can be of those whom it may be about, and of
// what was read before, and leaves room beside it for its signs. Its parts, if it lay in the middle: the card
// itself, and what lies around it.
CardWay WayForCard(const engine::Object& display, const Places& parts);

// A unit on the board, from its feet to the numbers over its head.
struct Figure {
    const GameHero* Hero = nullptr;
    engine::Rect Place{};
    engine::Rect Body() const;  // without numbers, and what is free beside the unit
};
std::vector<Figure> Figures(const engine::Object& canvas);

// The shortest way for a box to where it covers nothing taken, as little as can be of the others, and is no
// farther than `reach` from the middle; with `along` only in that direction. None where there is no such
// place. It goes `wayAround` farther rather than on one of the others.
glm::vec2 WayOut(const engine::Rect& box, const Places& taken, glm::vec2 reach, glm::vec2 along = {1, 1},
                 const Places& others = {}, float wayAround = 3000);
glm::vec2 Inwards(const engine::Rect& box, glm::vec2 reach);  // the shortest way onto the screen
bool Overlap(const engine::Rect& a, const engine::Rect& b);
float Hidden(const engine::Rect& place, const engine::Rect& box);  // the part of a place that a box covers
float Hidden(const Places& places, const engine::Rect& box);       // the sum

}  // namespace BoardRoom
