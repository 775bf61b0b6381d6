#include "battle/scene/PlayerChoice.h"

#include "battle/board/BattlePanel.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/tiles/HoverGUI.h"
#include "cards/hand/GUICardListDisplay.h"
#include "cards/widget/GUICard.h"

namespace {

using Step = PlayerChoice::Step;

PlayerChoice Among(const GUICardListDisplay& display) {
    const std::vector<GUICard*> cards = display.GetCards();
    if (display.DisplayType != GUICardListDisplay::DisplayTypeOption::Cast || cards.empty())
        return {.What = Step::Watches};
    GUICard& first = *cards.front();
    return {.What = Step::ReadsCard,
            .Card = first.Card,
            .Open = first,
            .IsReady = display.CardToCast() != nullptr};
}

}  // namespace

PlayerChoice PlayerChoice::Now() {
    const LevelManager* board = LevelManager::Instance.Get();
    if (!board) return {};
    if (const GUICardListDisplay* display = BattlePanel::Instance().CardDisplay()) {
        using Shows = GUICardListDisplay::DisplayTypeOption;
        if (display->Host().IsActive() && display->DisplayType == Shows::Discard)
            return {.What = Step::Discards};
        if (display->Visible()) return Among(*display);
    }
    if (auto card = board->CardBeingPlayed()) return {.What = Step::AimsCard, .Card = std::move(card)};
    const HoverGUI* preview = board->TileManager ? board->TileManager->HoverGUI.Get() : nullptr;
    const bool walks = preview && preview->Host().IsActiveInTree() && preview->CurrentTile &&
                       preview->CurrentTile->Action2 == OverlayTile::ClickAction::Move;
    return walks ? PlayerChoice{.What = Step::ConfirmsWalk, .Tile = preview->CurrentTile} : PlayerChoice{};
}
