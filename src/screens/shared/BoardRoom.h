#pragma once
#include "engine/core/RectTransform.h"

#include <glm/vec2.hpp>
#include <vector>

class GameHero;

// The part of a battle's board that buttons, panels and cards leave free, for all that stands over it.
namespace BoardRoom {

// What covers the board, in a canvas's own units from its middle.
std::vector<engine::Rect> Taken(const engine::Object& canvas);
// Who stands on the board, from his feet to the numbers over his head.
struct Figure {
    const GameHero* Hero = nullptr;
    engine::Rect Place{};
};
std::vector<Figure> Figures(const engine::Object& canvas);
// The shortest way for a box to where it covers none of them and is no farther than `reach` from the middle;
// with `along` only in that direction. None where there is no such place.
glm::vec2 WayOut(const engine::Rect& box, const std::vector<engine::Rect>& taken, glm::vec2 reach,
                 glm::vec2 along = {1, 1});
bool Overlap(const engine::Rect& a, const engine::Rect& b);

}  // namespace BoardRoom
