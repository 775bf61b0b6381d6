#pragma once
#include "gui/follow/GUIFollowTarget.h"
#include "screens/flow/tutorials/BoardHint.h"

#include <glm/vec2.hpp>
#include <optional>

// A pointer or a note. It stands on its target, where the player is to tap; what is seen of it stands beside
// the target, and on the screen. Without a target it stays where it was authored.
class TutorialHint : public GUIFollowTarget {
  public:
    engine::Ref<engine::Object> Arrow{}, Words{};  // a note has no arrow
    float Lower = 0;  // below the middle of a widget, in its own units: beside it is what must be seen
    // As BoardHint names them.
    BoardHint::SideOption Side = BoardHint::SideOption::Above;
    float Distance = 0, Shift = 0;
    bool IsSpare = false, Beside = false;

    void OnEnabled() override;
    void OnLateFrame() override;

  private:
    BoardHint Wish() const;
    void Point(const BoardHint& wish);

    std::optional<glm::vec2> _authored{};  // where the words of a note stand
};
