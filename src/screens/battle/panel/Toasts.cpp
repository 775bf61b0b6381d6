#include "screens/battle/panel/Toasts.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "gui/screens/InGameMessage.h"
#include "screens/shared/BoardRoom.h"

namespace {

constexpr float AtEdge = -12, BelowButtons = -130;  // usual heights of banners, from the upper edge

// Puts the banner at this height, or as near to it as there is a place where it lies on no panel and hides
// little of the units. `along`: the directions in which it may move. `viewLeaves`: the units do not count.
void PlaceBanner(const InGameMessage& banner, float height, glm::vec2 along, bool viewLeaves) {
    constexpr float WayAroundUnit = 400;
    engine::RectTransform& rect = *banner.Host().Rect();
    rect.SetAnchoredPosition({0, height});
    engine::Layout::Now(banner.Host());
    const engine::Object& canvas = engine::Canvas::Above(banner.Host())->Host();
    BoardRoom::Places units;
    if (!viewLeaves)
        for (const BoardRoom::Figure& unit : BoardRoom::Figures(canvas)) units.push_back(unit.Place);
    rect.SetAnchoredPosition(rect.AnchoredPosition() +
                             BoardRoom::WayOut(BoardRoom::PlaceOf(*banner.Host().Child(0)),
                                               BoardRoom::Taken(canvas), canvas.Rect()->Size() * 0.5F, along,
                                               units, WayAroundUnit));
}

}  // namespace

InGameMessage* Toasts::Of(BattlePanel::ToastKind kind) const {
    using enum BattlePanel::ToastKind;
    switch (kind) {
        case Message:
            return _screen.Message.Get();
        case Wave:
            return _screen.WaveMessage.Get();
        case Blood:
            return _screen.BloodMessage.Get();
        case Rules:
            return _screen.RulesMessage.Get();
        case Glow:
            return _screen.GlowMessage.Get();
        case Card:
            return _screen.CardMessage.Get();
        case Victory:
            return _screen.VictoryMessage.Get();
        case Defeat:
            return _screen.DefeatMessage.Get();
    }
    return nullptr;
}

std::vector<Toasts::Screen::ToastPart> Toasts::All() const {
    return {_screen.Message,      _screen.CardMessage, _screen.WaveMessage,    _screen.BloodMessage,
            _screen.RulesMessage, _screen.GlowMessage, _screen.VictoryMessage, _screen.DefeatMessage};
}

void Toasts::Show(const BattlePanel::Toast& toast) {
    using enum BattlePanel::ToastKind;
    InGameMessage* message = Of(toast.Kind);
    if (!message) return;
    const bool isBanner = toast.Kind != Card && toast.Kind != Rules;
    // Banners share one place, so only the last one shows.
    if (isBanner)
        for (const auto kind : {Message, Wave, Blood, Glow, Victory, Defeat})
            if (kind != toast.Kind) Of(kind)->HideNow();
    if (toast.Kind == Card) PlaceNote(true);
    message->Show(toast.Title, toast.Text, toast.Seconds, 1);
    if (toast.Kind == Message) PlaceBanner(*message, BelowButtons, {1, 1}, toast.ViewLeaves);
    if (toast.Kind == Wave || toast.Kind == Blood || toast.Kind == Glow)
        PlaceBanner(*message, AtEdge, {0, 1}, toast.ViewLeaves);
    if (toast.Sound) message->PlaySound(*toast.Sound);
}

void Toasts::ShowInPlaceOfHand(const std::string& text) {
    PlaceNote(false);
    _screen.CardMessage->Show(text, 1);
}

// Puts CardMessage over the hand, or back to its place in the layout, where the hand lies while it is open.
void Toasts::PlaceNote(bool isOverHand) {
    engine::RectTransform& rect = *_screen.CardMessage->Host().Rect();
    if (!_inPlaceOfHand) _inPlaceOfHand = rect.AnchoredPosition().y;
    rect.SetAnchoredPosition({0, isOverHand ? _screen.HandRoom->Rect()->Size().y : *_inPlaceOfHand});
}

void Toasts::Hide(BattlePanel::ToastKind kind) {
    if (InGameMessage* message = Of(kind)) message->Hide();
}

void Toasts::Clear() {
    for (const auto& toast : All()) toast->HideNow();
}

void Toasts::ClearPassing() {
    for (const auto& toast : All()) toast->HidePassing();
}

void Toasts::MakeRoom() {
    for (const auto& toast : All()) {
        if (!toast->Host().IsActiveInTree()) continue;
        engine::RectTransform& content = *toast->Host().Child(0)->Rect();
        engine::Rect wanted = BoardRoom::PlaceOf(*toast->Host().Child(0));
        wanted.Min -= content.AnchoredPosition();
        content.SetAnchoredPosition(BoardRoom::MakeRoom(toast->Host(), BoardRoom::Rank::Toast, wanted));
    }
}
