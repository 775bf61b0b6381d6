#pragma once
#include "engine/data/EnumNames.h"
#include "gui/follow/GUIFollowTarget.h"

#include <glm/vec2.hpp>
#include <optional>

class GameHero;

// A pointer or a note. It stands on its target, where the player is to tap; what is seen of it stands beside
// the target, and on the screen. Without a target it stays where it was authored.
class TutorialHint : public GUIFollowTarget {
  public:
    enum class SideOption { Above, Below, Left, Right };

    engine::Ref<engine::Object> Arrow{}, Words{};  // a note has no arrow
    SideOption Side = SideOption::Above;           // or the other one, if there is no room
    float Distance = 0;                            // from a target on the board: room for his numbers
    float Shift = 0;                               // of the words, to the right or up: what they would cover
    bool Beside = false;                           // the words stand to the right of the arrow, not behind it

    void OnLateFrame() override;

  private:
    void PlaceAround(const engine::Object& screen);
    void StandClearOf(const GameHero& hero, const engine::Object& screen);

    std::optional<glm::vec2> _authored{};  // where the words of a note stand
};
ENUM_NAMES(TutorialHint::SideOption, Above, Below, Left, Right)
