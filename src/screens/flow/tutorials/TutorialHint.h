#pragma once
#include "gui/follow/GUIFollowTarget.h"
#include "screens/flow/tutorials/BoardHint.h"

#include <glm/vec2.hpp>
#include <optional>

// A pointer or a note. Its object lies on the target, where the player is to tap; its visible parts stand
// beside the target and inside the screen. Without a target it stays where it was authored.
class TutorialHint : public GUIFollowTarget {
  public:
    engine::Ref<engine::Object> Arrow{}, Words{};  // a note has no arrow
    float Lower = 0;  // how far below the middle of a widget it points, in the widget's units, so that the
                      // widget's neighbours stay visible
    // BoardHint explains these wishes.
    BoardHint::SideOption Side = BoardHint::SideOption::Above;
    float Distance = 0, Shift = 0;
    bool IsSpare = false;

    void OnEnabled() override;
    void OnLateFrame() override;

  private:
    BoardHint Wish() const;
    void Point(const BoardHint& wish);

    std::optional<glm::vec2> _authored{};  // the authored place of a note's words
};
