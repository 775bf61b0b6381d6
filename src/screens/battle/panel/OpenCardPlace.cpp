/*
 * Finds a sideways position for the open card display so that it covers little of the board.
 * `PartsOf` measures the card, the refusal text and the tooltips; `BoardRoom` turns these
 * rectangles into a position with a cost, and `StepAside` applies it. `Lay` and `LayPlayed` place
 * the display at once, while `MakeRoom` lets it glide when something new has appeared.
 */
#include "screens/battle/panel/OpenCardPlace.h"

#include "battle/scene/choice/BoardChoice.h"
#include "cards/hand/GUICardListDisplay.h"
#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/core/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "foundation/scene/UtilScene.h"
#include "screens/shared/BoardRoom.h"

#include <limits>

namespace {

// The places of the card, of the reason why it can't be played, and of its tooltips, after their animations.
// They are relative to the middle of the display.
std::vector<engine::Rect> PartsOf(GUICardListDisplay& display) {
    // The layout must be up to date before the rectangles are read, above all in `Lay`, which
    // changes the tooltips' alignment before each measurement.
    engine::Layout::Now(display.Host());
    // Adds up the local positions from the part to the display, leaving out the display's own, so
    // moving the display aside doesn't change the result. The part must lie below the display, as
    // the loop ends only there.
    const auto restOf = [&](const engine::Object& part) {
        glm::vec2 low = part.Rect()->Local().Min;
        for (const engine::Object* each = &part; each != &display.Host(); each = each->Parent())
            low += glm::vec2(each->Transform().LocalPosition());
        return engine::Rect{low, part.Rect()->Size()};
    };
    const GUICard& card = *display.GetCards().front();
    const glm::vec2 painted = card.CardAnimator->FrontSide->Rect()->Size();
    const engine::Rect room = restOf(card.Host());
    // Scales the painted front to the width of the card's object and centres it there. A front of
    // 200 by 300 in an object 100 wide becomes 100 by 150.
    const glm::vec2 size = painted * (room.Size.x / painted.x);
    std::vector<engine::Rect> parts{{room.Center() - size * 0.5F, size}};
    const engine::Object& refusal = display.CardLabelBack->Host();
    if (refusal.IsActive()) parts.push_back(restOf(refusal));
    for (const engine::Object* tip : display.TooltipContainer->Children()) parts.push_back(restOf(*tip));
    return parts;
}

}  // namespace

// Also chooses one of three heights for the tooltips beside the card.
void OpenCardPlace::Lay() {
    GUICardListDisplay& display = *_screen.DisplayCard;
    // A glide started by `MakeRoom` would otherwise go on and overwrite the new position.
    engine::Tweens::Stop(display.Host(), "aside");
    auto& tips = *display.TooltipContainer->Get<engine::LayoutGroup>();
    BoardRoom::CardWay best{.Cost = std::numeric_limits<float>::max()};
    engine::Align height = engine::Align::Middle;
    for (const engine::Align along : {engine::Align::Middle, engine::Align::Start, engine::Align::End}) {
        tips.Along = along;
        const BoardRoom::CardWay way = BoardRoom::WayForCard(display.Host(), PartsOf(display));
        // Only a lower cost wins, so on a tie the earlier alignment stays: costs 4, 4, 4 give the
        // middle, and 4, 4, 3 give the end.
        if (way.Cost < best.Cost) best = way, height = along;
    }
    // The loop leaves the last alignment tried in place, so the best one is set again and laid
    // out.
    tips.Along = height;
    engine::Layout::Now(tips.Host());
    display.StepAside(best.Right);
}

void OpenCardPlace::LayPlayed() {
    GUICardListDisplay& display = *_screen.DisplayCard;
    std::vector<engine::Rect> parts = PartsOf(display);
    // The card is measured at the place it takes when played; the other parts stay as they were
    // measured.
    parts.front() = display.GetCards().front()->CardAnimator->PlaceOfPlayed(parts.front());
    display.StepAside(BoardRoom::WayForCard(display.Host(), parts).Right);
}

void OpenCardPlace::MakeRoom() {
    constexpr float Glide = 0.15F;
    if (_comers == BoardRoom::Comers()) return;
    // Stored before the check below, so a change seen while no single card is being read is used
    // up and starts no glide later.
    _comers = BoardRoom::Comers();
    GUICardListDisplay& display = *_screen.DisplayCard;
    if (BoardChoice::OfBoard().What != BoardChoice::Step::ReadsCard || display.GetCards().size() != 1) return;
    const float from = display.Host().Rect()->AnchoredPosition().x;
    const float way = BoardRoom::WayForCard(display.Host(), PartsOf(display)).Right;
    // Starts from the present position, so a glide from 40 to 100 has no jump. If the place is
    // already right, no tween is started.
    if (way != from)
        engine::Tweens::Value(display, "aside", from, way, Glide,
                              [&display](float now) { display.StepAside(now); });
}

std::vector<engine::Rect> OpenCardPlace::Covered() const {
    const GUICardListDisplay& display = *_screen.DisplayCard;
    std::vector<engine::Rect> covered;
    // Only the front side of a card counts: the card's own object is as high as the whole row.
    for (const GUICard* card : display.GetCards())
        if (card->Host().IsActiveInTree()) covered.push_back(Util::PixelsOf(*card->CardAnimator->FrontSide));
    // Tooltips count only while the display is active; the cards above were each checked on their
    // own.
    if (!display.Host().IsActiveInTree()) return covered;
    for (const engine::Object* tip : display.TooltipContainer->Children())
        covered.push_back(Util::PixelsOf(*tip));
    return covered;
}
