#pragma once
#include "engine/core/RectTransform.h"

#include <glm/vec2.hpp>
#include <vector>

class GameHero;

// The part of a battle's board that buttons, panels and cards leave free, for all that stands over it.
namespace BoardRoom {

using Places = std::vector<engine::Rect>;  // in a canvas's own units from its middle

Places Taken(const engine::Object& canvas);  // by what covers the board
Places Signs(const engine::Object& canvas);  // and by what else is read there

// Words and pointers make room for each other: each for all of a lower rank, and for those of its own that
// came before it. They tell in each frame where they stand; what is switched off stands nowhere.
enum class Rank { Speech, Pointer, Note };
void Stand(const engine::Object& sign, Rank rank, Places covered);
Places Before(const engine::Object& sign, Rank rank);

// Who stands on the board, from his feet to the numbers over his head.
struct Figure {
    const GameHero* Hero = nullptr;
    engine::Rect Place{};
    engine::Rect Body() const;  // without numbers, and what is free beside him
};
std::vector<Figure> Figures(const engine::Object& canvas);
// The shortest way for a box to where it covers nothing taken, as little as can be of the others, and is no
// farther than `reach` from the middle; with `along` only in that direction. None where there is no such
// place. It goes `wayAround` farther rather than on one of the others.
glm::vec2 WayOut(const engine::Rect& box, const Places& taken, glm::vec2 reach, glm::vec2 along = {1, 1},
                 const Places& others = {}, float wayAround = 3000);
bool Overlap(const engine::Rect& a, const engine::Rect& b);
float Hidden(const engine::Rect& place, const engine::Rect& box);  // the part of a place that a box covers
float Hidden(const Places& places, const engine::Rect& box);       // the sum

}  // namespace BoardRoom
