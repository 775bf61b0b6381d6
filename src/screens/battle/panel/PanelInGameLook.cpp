#include "battle/board/BattleBoard.h"
#include "cards/hand/GUICardListPlayerHand.h"
#include "cards/widget/GUICard.h"
#include "foundation/scene/UtilScene.h"
#include "gui/elements/UIFader.h"
#include "screens/battle/panel/PanelInGame.h"
#include "screens/shared/HeroStatsPanel.h"

#include <algorithm>

// Parts of the screen that the board shows and hides.

namespace {

std::vector<engine::Rect> PlacesOf(const std::vector<PanelInGame::Part>& parts) {
    std::vector<engine::Rect> places;
    for (const PanelInGame::Part& part : parts)
        if (part->IsActiveInTree()) places.push_back(Util::PixelsOf(*part));
    return places;
}

}  // namespace

void PanelInGame::ShowInterfaces(const Interfaces& shown) {
    if (shown.Play) InterfacePanel->SetOpacity(*shown.Play && !_isOver ? 1 : 0);
    if (shown.GameMode) GameModeInterfacePanel->SetOpacity(*shown.GameMode ? 1 : 0);
    if (shown.Tutorial) TutorialIngameContainer->SetActive(*shown.Tutorial);
    if (shown.Dream) DreamOverlay->SetActive(*shown.Dream);
}

void PanelInGame::ShowSkip(bool show) { ButtonSkip->SetActive(show); }

void PanelInGame::ShowLoadingFader(bool show) {
    if (show)
        LoadingFader->Fade(0, 0.5F, 1, true);
    else
        LoadingFader->SetOpacity(0);
}

std::vector<engine::Rect> PanelInGame::Signs() const {
    std::vector<engine::Rect> places = PlacesOf(SmallOverBoard);
    const std::vector<engine::Rect> cards = _openCard.Covered();
    places.insert(places.end(), cards.begin(), cards.end());
    return places;
}

std::vector<engine::Rect> PanelInGame::Covered() const {
    constexpr float Sunk = 0.24F;  // part of the hand's height that is still seen in the enemies' turn
    std::vector<engine::Rect> covered = PlacesOf(OverBoard);
    // As the player's turn begins, his hero's panel is still closed. It opens when he can give orders.
    const engine::Object& heroPanel = SelectInfoPanel->Host();
    if (BattleBoard::Instance().PerformingActions() && IsHandNeeded() && !heroPanel.IsActive())
        covered.push_back(Util::PixelsOf(heroPanel));
    if (OpponentHandCount->Host().IsActiveInTree()) covered.push_back(Util::PixelsOf(*OpponentCards));
    engine::Rect hand = Util::PixelsOf(*HandRoom);
    if (!IsHandNeeded()) hand.Size.y *= Sunk;
    const bool isAside = !!BattleBoard::Instance().CardBeingPlayed();  // while the card waits for its target
    for (const GUICard* card : PlayerCardList->GetCards()) {  // a large hand is broader than HandRoom
        if (isAside || !card->Host().IsActiveInTree()) continue;
        const engine::Rect place = Util::PixelsOf(card->Host());
        const float right = std::max(hand.Max().x, place.Max().x);
        hand.Min.x = std::min(hand.Min.x, place.Min.x);
        hand.Size.x = right - hand.Min.x;
    }
    covered.push_back(hand);
    return covered;
}

engine::Object* PanelInGame::PopupPlace() { return &GameModeInterfacePanel->Host(); }
