/*
 * Turns a `CardPick` into an offer for the shared `ModalCardList` and passes the player's choice
 * back through `picked`. A null card means that nothing was chosen. A second box asks whether a
 * failed clan request should be repeated, and `HidePick` takes back both.
 */
#include "cards/filter/ModalCardList.h"
#include "cards/hookins/HookIn.h"
#include "cards/widget/GUICard.h"
#include "foundation/look/CardConfig.h"
#include "gui/boxes/MessageBox.h"
#include "screens/battle/overlays/ShownBattleBoxes.h"
#include "state/cards/ServerCard.h"

// The box in which the player picks one card: of those found, those owned, or those that clan members lend.

namespace {

// Both the title of the question and the key by which `HidePick` takes it back, so the two uses
// must stay equal.
constexpr const char* ClanSupport = "Clan Support";

void ShowOwnedNumber(ListItem& item) {
    auto* card = dynamic_cast<GUICard*>(&item);
    // An item of another type, or a widget without a card, is skipped.
    if (card && card->Card) card->UpdateCardNumber(card->Card->MainType != CardMainType::Hero, true);
}

// Adds the lender's name to a card widget. Called before the widget gets its card.
void ShowLender(ListItem& item) {
    if (auto* card = dynamic_cast<GUICard*>(&item))
        HookIn::AddToCard(*CardConfig::Instance->ReinforceCardHookInTemplate, *card);
}

}  // namespace

void ShownBattleBoxes::PickCard(const CardPick& pick, std::function<void(const CardPointer&)> picked) {
    ModalCardList& list = *ModalCardList::Instance;
    ModalCardList::Offer offer{
        .Cards = pick.Offered,
        .Title = pick.Title,
        .Text = pick.Text,
        .CardSelected = [picked](GUICard* card) { picked(card ? card->Card : nullptr); },
        .NoCardsMessage = pick.NoCardsMessage};
    if (pick.ShowNumbers) offer.RefreshCard = ShowOwnedNumber;
    if (pick.Clan) offer.InitializeCard = ShowLender;
    list.ShowCastSingleCard(offer);
    // Cancelling gives the same answer as a selection without a card: `picked` receives null.
    list.ClickCancelCallback = [picked] { picked(nullptr); };
    list.ClickFindClanCallback = pick.FindClan;
    // With a clan the panel for lenders is used, and the lower panel's texts and `AllowSkip` are
    // not read.
    if (pick.Clan)
        list.EnableClanPanel(*pick.Clan);
    else
        list.EnableLowerPanel(pick.TextLeft, pick.TextRight, pick.TextCancel, pick.AllowSkip);
}

void ShownBattleBoxes::HidePick() {
    if (ModalCardList::Instance->Host().IsActive()) ModalCardList::Instance->Hide();
    // Needed too when the list is already closed, since the clan question may be open on its own.
    if (MessageBox::Instance) MessageBox::Instance->TakeBack(ClanSupport);
}

void ShownBattleBoxes::AskClanAgain(const std::string& reason, std::function<void(bool)> answered) {
    // OK answers true, to ask again; cancel answers false, to fight alone. The reason goes on a
    // line of its own if there is one.
    MessageBox::Instance->Show(
        ClanSupport, "Your clan could not be asked." + (reason.empty() ? "" : "\n" + reason), false,
        [answered] { answered(true); }, [answered] { answered(false); },
        {.ShowCancelButton = true, .OKButtonLabel = "Ask again", .CancelButtonLabel = "Fight alone"});
}
