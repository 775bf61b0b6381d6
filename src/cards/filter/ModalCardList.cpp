/*
 * Shows an offer of cards and reports the one the player picks, in one of three modes. Show resets
 * what the last showing left behind, then wires the list and hands it the cards; callers add a
 * panel and the leave callbacks afterwards, because Show clears them. A tap goes to ClickCard,
 * which reports and stays open, closes and reports, or leads through Read and Cast to the routine
 * PlayCast. IsDone blocks further taps once a cast has begun or the box is leaving.
 */
#include "cards/filter/ModalCardList.h"

#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/authored/Registry.h"
#include "engine/ui/Label.h"
#include "foundation/look/CardConfig.h"
#include "foundation/text/UtilString.h"
#include "gui/elements/UIFader.h"
#include "gui/resolution/StretchScaler.h"
#include "gui/screens/GUIRoot.h"
#include "gui/screens/GUIScreen.h"
#include "state/cards/ServerCard.h"

#include <utility>

AUTHORED(ModalCardList, GUIElement, CardList, ContentFader, LabelTitle, LabelText, LabelMessage, LabelNote,
         LabelSkipButton, ContainerClan, ContainerNoClan, ClanTextLeft, ClanTextRight, SkipButton,
         AnimateCardAnchor, ClanScreen, DefaultNoCardsMessage, ClickScreen, ClickFindClan, ClickCancelClan);

engine::Ref<ModalCardList> ModalCardList::Instance;

namespace {

constexpr float ListFade = 0.75F, FadeAfterCast = 1, FadeAfterPick = 0.1F;

}  // namespace

void ModalCardList::DoAwake() {
    Wake(*this);
    CardList->ScrollListItemClicked.Add(this, [this](ListItem& item) { ClickCard(item); });
    // Kept before anything overwrites the labels, so that EnableClanPanel can put these texts back
    // after another panel has replaced them.
    _ownTextLeft = ClanTextLeft->Text();
    _ownTextRight = ClanTextRight->Text();
    _ownTextSkip = LabelSkipButton->Text();
}

// ---- showing ----------------------------------------------------------------------------------------------

void ModalCardList::Show(const Offer& offer, Mode mode) {
    ResetDisplay();
    _mode = mode;
    CardList->ClearAndReset();
    AllowScreenClickCancel = true;
    ClickCancelCallback = ClickFindClanCallback = {};
    LabelTitle->SetText(offer.Title);
    LabelText->SetText(offer.Text);
    _selectSingleCardCallback = offer.CardSelected;
    LabelMessage->Host().SetActive(offer.Cards.empty());
    LabelMessage->SetText(offer.NoCardsMessage.empty() ? UtilString::WithLineBreaks(DefaultNoCardsMessage)
                                                       : offer.NoCardsMessage);
    LabelNote->Host().SetActive(!offer.Note.empty());
    LabelNote->SetText(offer.Note);
    FadeIn();

    // The caller's refresh runs first, so the enlarged state of the read card is set last and
    // holds.
    CardList->RefreshItemHandler = [this, refresh = offer.RefreshCard](ListItem& item) {
        if (refresh) refresh(item);
        if (auto* card = dynamic_cast<GUICard*>(&item)) ShowWhetherRead(*card);
    };
    CardList->InitializeItemHandler.clear();
    if (offer.InitializeCard) CardList->InitializeItemHandler.push_back(offer.InitializeCard);
    // The assignment drops the adjuster of the last offer, and the tilt stays ahead of the new
    // one.
    CardList->AdjustItemPre = {&GUICard::Adjust_LongList};
    if (offer.AdjustCard) CardList->AdjustItemPre.push_back(offer.AdjustCard);
    CardList->SetList(MakeListObjects(offer.Cards));
}

void ModalCardList::ResetDisplay() {
    // A cast from the last showing may still run. Its routine stops here, and destroying the copy
    // below makes the end of its animation do nothing, so it cannot hide the new showing.
    StopRoutines();
    _picked = false;
    _read = nullptr;
    ContentFader->SetOpacity(1);
    LabelTitle->Host().SetActive(true);
    LabelText->Host().SetActive(true);
    AnimateCardAnchor->Parent()->SetActive(false);
    for (engine::Object* copy : AnimateCardAnchor->Children()) engine::Destroy(*copy);
    ContainerClan->SetActive(false);
    ContainerNoClan->SetActive(false);
}

void ModalCardList::EnableClanPanel(bool inClan) {
    if (inClan) {
        ShowLowerPanel(_ownTextLeft, _ownTextRight, _ownTextSkip);
        SkipButton->SetActive(true);
    } else {
        ContainerNoClan->SetActive(true);
    }
    LabelText->Host().SetActive(false);
    TieToButtons();
}

void ModalCardList::EnableLowerPanel(const std::string& textLeft, const std::string& textRight,
                                     const std::string& cancelButtonText, bool allowSkip) {
    // With a cancel text the label gets two lines; Read tells the two cases apart by that line
    // break.
    ShowLowerPanel(textLeft, textRight,
                   "<size=+20>Continue</size>" + (cancelButtonText.empty() ? "" : "\n" + cancelButtonText));
    SkipButton->SetActive(allowSkip);
    TieToButtons();
}

void ModalCardList::TieToButtons() {
    // HearsBack answers from this flag, so it is cleared before the standard buttons are
    // refreshed.
    AllowScreenClickCancel = false;
    GUIRoot::Instance->RefreshStandardButtons();
}

void ModalCardList::ShowLowerPanel(const std::string& left, const std::string& right,
                                   const std::string& skip) {
    ContainerClan->SetActive(true);
    ClanTextLeft->SetText(left);
    ClanTextRight->SetText(right);
    LabelSkipButton->SetText(skip);
}

// ---- picking ----------------------------------------------------------------------------------------------

void ModalCardList::ClickCard(ListItem& item) {
    if (IsDone()) return;
    auto* card = dynamic_cast<GUICard*>(&item);
    const auto picked = _selectSingleCardCallback;  // a copy: the callback may show the box again
    if (_mode == Mode::Click) {
        ++TimesShown;  // makes taps wait until the player can have seen the result
        if (picked) picked(card);
    } else if (_mode == Mode::Select) {
        if (!picked || !card) return;
        // Hides before the call: a callback that shows the box again would otherwise have it
        // closed right after.
        Hide();
        picked(card);
    } else if (card) {
        // A tap on a card other than the read one only moves the enlargement there and picks
        // nothing.
        card->Card == _read ? Cast(*card) : Read(*card);
    }
}

void ModalCardList::Read(const GUICard& card) {
    _read = card.Card;
    for (ListItem* item : CardList->GetListItems())
        if (auto* other = dynamic_cast<GUICard*>(item)) ShowWhetherRead(*other);
    ClanTextRight->SetText("Tap the card again to choose it.");
    // A plain "Continue" could be taken for the way to the chosen card.
    if (LabelSkipButton->Text().find('\n') == std::string::npos) LabelSkipButton->SetText(_ownTextSkip);
}

void ModalCardList::ShowWhetherRead(GUICard& card) const {
    // The test for _read matters while nothing is read: an item without a card would otherwise
    // equal the null pointer and be enlarged.
    const bool isRead = _read && card.Card == _read;
    card.SetSelected(isRead);
    if (card.CardAnimator) card.CardAnimator->Enlarge(isRead);
    if (isRead) card.Host().MoveToLast();  // the enlarged card lies over its neighbours
}

// Casts a copy of the card, which lies over the list at the same place.
void ModalCardList::Cast(GUICard& card) {
    // From here on IsDone holds, so neither a tap nor a cancel interrupts the cast; the next show
    // clears the flag.
    _picked = true;
    AnimateCardAnchor->Parent()->SetActive(true);
    AnimateCardAnchor->Transform().SetPosition(card.Host().Transform().Position());
    GUICard& copy =
        *GUICard::InstantiateCardOnObjectAndInit(*CardConfig::Instance->CardTemplateBase, *AnimateCardAnchor,
                                                 CardList->ElementSizeActual(), card.Card, 0, {}, {});
    // Stays hidden until PlayCast swaps it for the list's card a frame later, when scale and
    // rotation have been taken over from that card.
    copy.Host().SetActive(false);
    copy.Host().Transform().SetLocalScale(card.Host().Transform().LocalScale());
    copy.Content->Transform().SetRotation(card.Content->Transform().Rotation());
    if (auto* scaler = copy.Host().GetBelow<StretchScaler>(engine::Parts::All)) scaler->Refresh();
    copy.ButtonEnabled(false);
    StartRoutine(PlayCast(card, copy));
}

// Takes its Refs by value, because the routine goes on after Cast has returned. It waits a frame,
// swaps the list's card for the copy and starts the animation, whose end closes the box. The pick
// is reported meanwhile, with the list's card and not the copy.
engine::Routine ModalCardList::PlayCast(engine::Ref<GUICard> card, engine::Ref<GUICard> copy) {
    co_await engine::NextFrame();
    ContentFader->Fade(0, ListFade, 0, true);
    card->Host().SetActive(false);
    copy->Host().SetActive(true);
    copy->CardAnimator->PlayCastCard([box = engine::Ref<ModalCardList>(*this), copy](GUICardAnimator*) {
        if (!box || !copy) return;  // the box has been shown anew meanwhile
        copy->Host().SetActive(false);
        box->Hide();
    });
    for (ListItem* item : CardList->GetListItems())
        if (auto* other = dynamic_cast<GUICard*>(item); other && !(card == other) && other->CardAnimator)
            other->CardAnimator->PlayFadeOut();
    if (const auto picked = _selectSingleCardCallback) picked(card.Get());
}

// ---- leaving ----------------------------------------------------------------------------------------------

void ModalCardList::ClickScreen() {
    if (AllowScreenClickCancel) ClickCancelClan();
}

void ModalCardList::ClickCancelClan() {
    if (IsDone()) return;
    // Copied before hiding: a callback that shows the box anew clears the member while it is still
    // running.
    const auto cancelled = ClickCancelCallback;
    Hide();
    if (cancelled) cancelled();
}

void ModalCardList::ClickFindClan() {
    if (!ClanScreen) return ClickCancelClan();  // without a clan screen it counts as cancelled
    if (IsDone()) return;
    const auto leaves = ClickFindClanCallback;
    Hide();
    if (leaves) leaves();
    ClanScreen->Show();
}

void ModalCardList::Hide() {
    // Keeps touches off the list during the fade; ResetDisplay switches it off again.
    AnimateCardAnchor->Parent()->SetActive(true);
    ContainerClan->SetActive(false);
    ContainerNoClan->SetActive(false);
    // The mode decides, not the outcome: a cancelled Mode::Cast also fades with 1, the other modes
    // with 0.1.
    FadeOut(_mode == Mode::Cast ? FadeAfterCast : FadeAfterPick);
}
