#pragma once
#include "engine/data/EnumNames.h"
#include "screens/shared/BoardRoom.h"

#include <glm/vec2.hpp>
#include <optional>

// What a pointer or a note asks of the room over a board: a place beside its target, on the screen, and clear
// of all that is read there.
struct BoardHint {
    enum class SideOption { Above, Below, Left, Right };
    struct Stand {
        engine::Rect Words{}, Arrow{};
        glm::vec2 Way{0, 1};  // from the target to the words
    };

    const engine::Object& Sign;                                // who asks
    const engine::Object *Thing = nullptr, *Widget = nullptr;  // its target on the board, or on the screen
    glm::vec2 There{0, 0};                                     // where that is, in the canvas's own units
    glm::vec2 WidgetSize{0, 0}, Words{0, 0};
    std::optional<glm::vec2> Arrow{};  // its size; a note has none
    bool IsArrowSeen = true;           // else there is only room for one

    SideOption Side = SideOption::Above;  // or the other one, if there is no room
    float Distance = 0;                   // from a target on the board: room for the unit's numbers
    float Shift = 0;                      // of the words, to the right or up: what they would cover
    bool IsSpare = false;                 // not seen where there is no room next to its target
    bool Beside = false;                  // the words stand to the right of the arrow, not behind it

    std::optional<Stand> Point() const;  // none: it is not seen
    // Beside its target; without one around the place that it would like to have.
    engine::Rect Explain(glm::vec2 authored) const;
};
ENUM_NAMES(BoardHint::SideOption, Above, Below, Left, Right)
