/*
 * Works out from the screen what the player is choosing, and closes cards. No step is stored: Now
 * looks at the card display first, then at the card in _play, then at the tile tapped once, and
 * the first match wins. TurnFromCards and TakeCardsBack ask Now for the step and leave the closing
 * to PutCardsAway.
 */
#include "battle/scene/choice/BoardChoice.h"

#include "battle/board/BattlePanel.h"
#include "battle/board/CardPlay.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "battle/scene/tiles/HoverGUI.h"
#include "battle/scene/tiles/OverlayTile.h"
#include "cards/hand/GUICardListDisplay.h"
#include "cards/widget/GUICard.h"

#include <utility>

// ---- what the player is choosing now ----------------------------------------------------------------------

BoardChoice::State BoardChoice::OfBoard() {
    const LevelManager* board = LevelManager::Instance.Get();
    return board ? board->Choice.Now() : State{};
}

BoardChoice::State BoardChoice::Now() const {
    if (const GUICardListDisplay* display = BattlePanel::Instance().CardDisplay()) {
        using Shows = GUICardListDisplay::DisplayTypeOption;
        // _play is also set while its discards are picked. This test therefore has to come before
        // the one for _play, or the step would be AimsCard.
        if (display->Host().IsActive() && display->DisplayType == Shows::Discard)
            return {.What = Step::Discards};
        if (display->Visible()) return Among(*display);
    }
    OverlayTile* tile = TileTappedOnce();
    if (_play)
        return {.What = IsComplete(*_play) ? Step::CastsCard : Step::AimsCard,
                .Card = _play->PlayedCard(),
                .Tile = tile};
    // A tile tapped once for anything but a move leaves the step Free, and the state then carries
    // no tile.
    const bool walks = tile && tile->Action2 == OverlayTile::ClickAction::Move;
    return walks ? State{.What = Step::ConfirmsWalk, .Tile = tile} : State{};
}

BoardChoice::State BoardChoice::Among(const GUICardListDisplay& display) {
    const std::vector<GUICard*> cards = display.GetCards();
    if (display.DisplayType != GUICardListDisplay::DisplayTypeOption::Cast || cards.empty())
        return {.What = Step::Watches};
    GUICard& first = *cards.front();
    return {.What = Step::ReadsCard,
            .Card = first.Card,
            .Open = first,
            .IsReady = display.CardToCast() != nullptr};
}

OverlayTile* BoardChoice::TileTappedOnce() const {
    const HoverGUI* preview = _board.TileManager ? _board.TileManager->HoverGUI.Get() : nullptr;
    return preview && preview->Host().IsActiveInTree() ? preview->CurrentTile.Get() : nullptr;
}

BoardChoice::CardPointer BoardChoice::CardBeingPlayed() const {
    return _play ? _play->PlayedCard() : nullptr;
}

bool BoardChoice::IsMyTurn() const { return _board.Game() && _board.Game()->IsMyTurn(); }

// ---- putting cards away -----------------------------------------------------------------------------------

void BoardChoice::PutCardsAway() {
    // Empties _play before the object goes, so callbacks wrapped by WhileItIsPlayed for this card
    // do nothing from here on.
    if (const auto play = std::exchange(_play, nullptr)) engine::Destroy(play->Host());
    BattlePanel& panel = BattlePanel::Instance();
    if (GUICardListDisplay* display = panel.CardDisplay(); display && display->Host().IsActive())
        display->Hide();
    // While actions play or are being sent, the hand, the button and the marks on the board stay
    // as they are.
    if (!_board.PerformingActions() && !_board.Link.SendingActions()) {
        panel.ShowPlayerCards();
        panel.RefreshEndTurnButton(true);
        SelectHero();
    }
    panel.UpdateSelectInfo(false);
}

bool BoardChoice::TurnFromCards() {
    switch (Now().What) {
        case Step::CastsCard:
            return false;
        case Step::ReadsCard:
        case Step::AimsCard:
        case Step::Discards:
        case Step::Watches:
            PutCardsAway();
            return true;
        case Step::Free:
        case Step::ConfirmsWalk:
            return true;
    }
    return true;
}

bool BoardChoice::TakeCardsBack() {
    const Step now = Now().What;
    // Watches passes this test too, so the back key also closes cards that are only shown. Unlike
    // TurnFromCards, this refuses while actions play or are being sent.
    const bool hasCards = now != Step::Free && now != Step::ConfirmsWalk && now != Step::CastsCard;
    if (!hasCards || _board.PerformingActions() || _board.Link.SendingActions()) return false;
    PutCardsAway();
    return true;
}
