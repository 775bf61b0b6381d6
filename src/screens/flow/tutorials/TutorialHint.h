#pragma once
#include "engine/core/RectTransform.h"
#include "engine/data/EnumNames.h"
#include "gui/follow/GUIFollowTarget.h"
#include "screens/shared/BoardRoom.h"

#include <glm/vec2.hpp>
#include <optional>
#include <vector>

// A pointer or a note. It stands on its target, where the player is to tap; what is seen of it stands beside
// the target, and on the screen. Without a target it stays where it was authored.
class TutorialHint : public GUIFollowTarget {
  public:
    enum class SideOption { Above, Below, Left, Right };

    engine::Ref<engine::Object> Arrow{}, Words{};  // a note has no arrow
    SideOption Side = SideOption::Above;           // or the other one, if there is no room
    float Distance = 0;                            // from a target on the board: room for his numbers
    float Shift = 0;                               // of the words, to the right or up: what they would cover
    float Lower = 0;       // below the middle of a widget, in its own units: beside it is what must be seen
    bool IsSpare = false;  // not seen where there is no room next to its target
    bool Beside = false;   // the words stand to the right of the arrow, not behind it

    void OnLateFrame() override;

  private:
    struct Room {
        glm::vec2 Most{0, 0};                           // to the right and up, from the middle of the screen
        std::vector<engine::Rect> Taken{}, Own{};       // the last: what its target lies on
        bool LiesOnCard = false;                        // an open one
        std::vector<engine::Rect> Figures{}, Others{};  // the last: whom an arrow must not mean
    };
    struct Stand {
        glm::vec2 Tip{0, 0}, Way{0, 1};  // of the arrow, and from there to the words
        float Aside = 0;                 // of the words behind it
    };
    Room RoomOn(const engine::Object& screen, glm::vec2 there) const;
    // They return what they cover.
    BoardRoom::Places Explain(glm::vec2 there, const Room& room);
    BoardRoom::Places Point(glm::vec2 there, const Room& room);
    Stand AtTheRim(glm::vec2 there, const Room& room) const;
    std::optional<Stand> BesideTarget(glm::vec2 there, const Room& room) const;
    float Misleads(const Stand& stand, glm::vec2 there, const Room& room) const;
    BoardRoom::Rank Rank() const { return Arrow ? BoardRoom::Rank::Pointer : BoardRoom::Rank::Note; }
    void Vanish();
    void SlipAside(Stand& stand, float way) const;
    glm::vec2 TargetSize() const;                                          // of a widget
    float ToEdge(glm::vec2 there, glm::vec2 way, const Room& room) const;  // of the target
    engine::Rect ArrowOf(const Stand& stand) const;
    engine::Rect WordsOf(const Stand& stand) const;
    float Length() const;  // of the arrow

    std::optional<glm::vec2> _authored{};  // where the words of a note stand
};
ENUM_NAMES(TutorialHint::SideOption, Above, Below, Left, Right)
