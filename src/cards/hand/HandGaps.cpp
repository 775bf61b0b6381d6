/*
 * Decides whether a point lies in a gap between two neighbours of the hand. For each pair in list
 * order, IsHit takes the facing edges of the two front sides in world space, so tilted cards are
 * handled as well, and tests the point against these edges and the line that joins their upper
 * corners.
 */
#include "cards/hand/HandGaps.h"

#include "cards/hand/GUICardListPlayerHand.h"
#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"

AUTHORED(HandGaps, TouchArea);

namespace {

// `part`: (0, 0) is the lower left corner of the card, (1, 1) the upper right one.
glm::vec2 CornerOf(const GUICard& card, glm::vec2 part) {
    const engine::RectTransform& face = *card.CardAnimator->FrontSide->Rect();
    return glm::vec2(face.ToWorld({face.Local().Min + face.Size() * part, 0}));
}

bool IsLeftOf(glm::vec2 point, glm::vec2 from, glm::vec2 to) {
    const glm::vec2 way = to - from, there = point - from;
    // The sign of the cross product: going from (0, 0) to (0, 1), the point (-1, 0) gives 0 > -1,
    // so it is left. A point on the line is not.
    return way.x * there.y > way.y * there.x;
}

}  // namespace

bool HandGaps::IsHit(glm::vec3 world) const {
    const glm::vec2 point(world);
    const std::vector<GUICard*> cards = Host().Get<GUICardListPlayerHand>()->GetCards();
    for (size_t i = 1; i < cards.size(); ++i) {
        const GUICard &left = *cards[i - 1], &right = *cards[i];
        const glm::vec2 from = CornerOf(left, {1, 1}), to = CornerOf(right, {0, 1});
        const auto isRightOfLeft = [&](glm::vec2 at) { return IsLeftOf(at, from, CornerOf(left, {1, 0})); };
        const auto isLeftOfRight = [&](glm::vec2 at) { return IsLeftOf(at, CornerOf(right, {0, 0}), to); };
        // Cards that overlap at their upper corners have no gap between them.
        const bool isOpen = isRightOfLeft(to) && isLeftOfRight(from);
        // The last test keeps out points above the line between the upper corners. Nothing limits
        // the gap downwards.
        if (isOpen && isRightOfLeft(point) && isLeftOfRight(point) && !IsLeftOf(point, from, to)) return true;
    }
    return false;
}
