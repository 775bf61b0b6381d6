#pragma once
#include "engine/data/EnumNames.h"
#include "screens/shared/BoardRoom.h"

#include <glm/vec2.hpp>
#include <optional>

// Where a pointer or note has to stand over a board: beside its target, on the screen, and off everything
// that the player reads there.
struct BoardHint {
    enum class SideOption { Above, Below, Left, Right };
    struct Stand {
        engine::Rect Words{}, Arrow{};
        glm::vec2 Way{0, 1};  // from the target to the words
    };

    const engine::Object& Sign;                                // the pointer or note itself
    const engine::Object *Thing = nullptr, *Widget = nullptr;  // its target on the board, or on the screen
    // the target's position, in the canvas's own units
    glm::vec2 There{0, 0};
    glm::vec2 WidgetSize{0, 0}, Words{0, 0};
    std::optional<glm::vec2> Arrow{};  // size of the arrow; a note has none
    bool IsArrowSeen = true;           // false: the arrow is hidden, but its room is kept

    SideOption Side = SideOption::Above;  // preferred; another side if there is no room
    float Distance = 0;                   // from a target on the board: room for the unit's numbers
    float Shift = 0;                      // moves the words to the right or up, off what they would cover
    bool IsSpare = false;                 // hidden if there is no room next to its target

    std::optional<Stand> Point() const;  // none: there is no room, so it is hidden
    // The place of a note: beside its target, or as authored if it has none; moved off what it would cover.
    engine::Rect Explain(glm::vec2 authored) const;
};
ENUM_NAMES(BoardHint::SideOption, Above, Below, Left, Right)
