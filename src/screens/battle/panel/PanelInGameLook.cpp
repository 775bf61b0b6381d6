#include "battle/board/BattleBoard.h"
#include "cards/hand/GUICardListDisplay.h"
#include "cards/hand/GUICardListPlayerHand.h"
#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "foundation/scene/UtilScene.h"
#include "gui/elements/UIFader.h"
#include "gui/screens/InGameMessage.h"
#include "screens/battle/panel/PanelInGame.h"
#include "screens/shared/BoardRoom.h"
#include "screens/shared/HeroStatsPanel.h"

#include <algorithm>
#include <array>

// Parts of the screen that the board shows and hides.

namespace {

std::vector<engine::Rect> PlacesOf(const std::vector<PanelInGame::Part>& parts) {
    std::vector<engine::Rect> places;
    for (const PanelInGame::Part& part : parts)
        if (part->IsActiveInTree()) places.push_back(Util::PixelsOf(*part));
    return places;
}

constexpr float AtEdge = -12, BelowButtons = -130;  // usual heights of banners, from the upper edge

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

InGameMessage* PanelInGame::ToastOf(ToastKind kind) const {
    switch (kind) {
        case ToastKind::Message:
            return Message.Get();
        case ToastKind::Wave:
            return WaveMessage.Get();
        case ToastKind::Blood:
            return BloodMessage.Get();
        case ToastKind::Rules:
            return RulesMessage.Get();
        case ToastKind::Glow:
            return GlowMessage.Get();
        case ToastKind::Card:
            return CardMessage.Get();
        case ToastKind::Victory:
            return VictoryMessage.Get();
        case ToastKind::Defeat:
            return DefeatMessage.Get();
    }
    return nullptr;
}

void PanelInGame::ShowToast(const Toast& toast) {
    InGameMessage* message = ToastOf(toast.Kind);
    if (!message) return;
    // Banners share one place, so only the last one shows.
    const std::array banners{Message, WaveMessage, BloodMessage, GlowMessage, VictoryMessage, DefeatMessage};
    if (std::ranges::count(banners, message) > 0)
        for (const ToastPart& banner : banners)
            if (banner != message) banner->HideNow();
    if (toast.Kind == ToastKind::Card)
        CardMessage->Host().Rect()->SetAnchoredPosition({0, HandRoom->Rect()->Size().y});
    message->Show(toast.Title, toast.Text, toast.Seconds, 1);
    if (message == Message) PlaceBanner(*message, BelowButtons, {1, 1});
    if (message == WaveMessage || message == BloodMessage || message == GlowMessage)
        PlaceBanner(*message, AtEdge, {0, 1});
    if (toast.Sound) message->PlaySound(*toast.Sound);
}

// Puts the banner at this height, or as near to it as there is a place where it lies on no panel and hides
// little of the units. `along`: the directions in which it may move.
void PanelInGame::PlaceBanner(const InGameMessage& banner, float height, glm::vec2 along) {
    constexpr float WayAroundUnit = 400;
    engine::RectTransform& rect = *banner.Host().Rect();
    rect.SetAnchoredPosition({0, height});
    engine::Layout::Now(banner.Host());
    const engine::Object& canvas = engine::Canvas::Above(banner.Host())->Host();
    BoardRoom::Places units;
    for (const BoardRoom::Figure& unit : BoardRoom::Figures(canvas)) units.push_back(unit.Place);
    rect.SetAnchoredPosition(rect.AnchoredPosition() +
                             BoardRoom::WayOut(BoardRoom::PlaceOf(*banner.Host().Child(0)),
                                               BoardRoom::Taken(canvas), canvas.Rect()->Size() * 0.5F, along,
                                               units, WayAroundUnit));
}

void PanelInGame::HideToast(ToastKind kind) {
    if (InGameMessage* message = ToastOf(kind)) message->Hide();
}

void PanelInGame::ClearToasts() {
    for (const ToastPart& toast : Toasts()) toast->HideNow();
}

void PanelInGame::ClearPassingToasts() {
    for (const ToastPart& toast : Toasts()) toast->HidePassing();
}

std::vector<PanelInGame::ToastPart> PanelInGame::Toasts() const {
    return {Message,      CardMessage, WaveMessage,    BloodMessage,
            RulesMessage, GlowMessage, VictoryMessage, DefeatMessage};
}

void PanelInGame::MakeRoomForSpeech() {
    for (const ToastPart& toast : Toasts()) {
        if (!toast->Host().IsActiveInTree()) continue;
        engine::RectTransform& content = *toast->Host().Child(0)->Rect();
        engine::Rect wanted = BoardRoom::PlaceOf(*toast->Host().Child(0));
        wanted.Min -= content.AnchoredPosition();
        content.SetAnchoredPosition(BoardRoom::MakeRoom(toast->Host(), BoardRoom::Rank::Toast, wanted));
    }
    if (_comers != BoardRoom::Comers()) LayOpenCard();
}

std::vector<engine::Rect> PanelInGame::Signs() const {
    std::vector<engine::Rect> places = PlacesOf(SmallOverBoard);
    // Only the front side of a card counts: the card's own object is as high as the whole row.
    for (const GUICard* card : DisplayCard->GetCards())
        if (card->Host().IsActiveInTree()) places.push_back(Util::PixelsOf(*card->CardAnimator->FrontSide));
    if (!DisplayCard->Host().IsActiveInTree()) return places;
    for (const engine::Object* tip : DisplayCard->TooltipContainer->Children())
        places.push_back(Util::PixelsOf(*tip));
    return places;
}

std::vector<engine::Rect> PanelInGame::Covered() const {
    constexpr float Sunk = 0.24F;  // part of the hand's height that is still seen in the enemies' turn
    std::vector<engine::Rect> covered = PlacesOf(OverBoard);
    // The hero's panel opens as soon as the player can give orders: the view needs no change then.
    const engine::Object& heroPanel = SelectInfoPanel->Host();
    if (IsHandNeeded() && !heroPanel.IsActive()) covered.push_back(Util::PixelsOf(heroPanel));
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
