#pragma once
#include "engine/ui/Signpost.h"
#include "gui/follow/GUIFollowTarget.h"
#include "screens/flow/tutorials/BoardHint.h"

#include <glm/vec2.hpp>
#include <optional>

// A pointer or a note. Its object lies on the target; its visible parts stand beside the target and inside
// the screen. Without a target it stays where it was authored. A tap on a note puts it away: the tap must not
// reach what the note hides.
class TutorialHint : public GUIFollowTarget, public engine::Signpost {
  public:
    engine::Ref<engine::Object> Arrow{}, Words{};  // a note has no arrow
    float Lower = 0;  // how far below the middle of a widget it points, in the widget's units, so that the
                      // widget's neighbours stay visible
    // BoardHint explains these wishes.
    BoardHint::SideOption Side = BoardHint::SideOption::Above;
    float Distance = 0, Shift = 0;
    bool IsSpare = false;
    // For a pointer that asks to tap again: it also hears a second tap where the finger was before.
    bool AsksAgain = false;

    // Set by TutorialController. A pointer that asks for a tap also hears taps on itself. If its words offer
    // a choice, only a tap on its arrow tells what the player has chosen.
    bool AsksForTap = false, OffersChoice = false;

    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateFrame() override;
    std::optional<glm::vec2> PlaceMeant(glm::vec2 finger) const override;
    std::optional<glm::vec2> PlaceToRepeat() const override;
    void PutAway();
    glm::vec2 PlaceToTap() const;  // where the player is to tap, in pixels

  private:
    BoardHint Wish() const;
    void Point(const BoardHint& wish);

    std::optional<glm::vec2> _authored{};  // the authored place of a note's words
};
