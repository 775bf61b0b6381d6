/*
 * Runs a shop inside a battle, between the shared `StoreLists` widget and the callbacks that the
 * battle passes to `Show`. A purchase goes from `StoreLists` through `BuyCard` to the battle,
 * whose answer comes back as `CardBought` or `CardRefused`. Leaving goes through `ClickDone`,
 * perhaps a question, and the hide animation; only at its end does `OnAnimateHideDone` close the
 * shop and tell the battle. `_doneClicked` marks that a leave is under way, and both `Show` and
 * `Hide` reset it.
 */
#include "screens/battle/overlays/ShopInterface.h"

#include "cards/lists/GUICardList.h"
#include "content/AssetBundleManager.h"
#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "gui/boxes/MessageBox.h"
#include "gui/buttons/GUIButton.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"

#include <utility>

AUTHORED(ShopInterface, GUIElement, Content, StoreLists, CardList, DoneButton, TitleLabel, SubtitleLabel,
         TextLabel, PayCardOwnedImage, PayCardOwnedLabel, ClickDone, ClickOutside);

engine::Ref<ShopInterface> ShopInterface::Instance;

void ShopInterface::DoAwake() {
    if (!engine::BecomeInstance(*this)) return;
    Content->SetActive(false);
    // The callbacks are set once here and serve each later shop; what differs between shops is
    // kept in `_buyCallback`. A failed purchase only needs the owned number refreshed.
    StoreLists->BuyCardCallback = [this](const Transaction& transaction) { BuyCard(transaction); };
    StoreLists->BuyCardStartedCallback = [this](const Transaction&) { BuyCardStarted(); };
    StoreLists->BuyCardFailedCallback = [this](const Transaction&) { ShowPayCard(); };
}

// ---- opening and closing ----------------------------------------------------------------------------------

void ShopInterface::Show(const BattleBoxes::Shop& shop) {
    Host().SetActive(true);
    Content->SetActive(true);
    _buyCallback = shop.Buy;
    _doneCallback = shop.Done;

    TitleLabel->Host().Parent()->SetActive(!shop.Title.empty());
    TitleLabel->SetText(shop.Title);
    // The subtitle needs a title as well: with an empty title it stays hidden even if the shop has
    // a subtitle.
    SubtitleLabel->Host().SetActive(!shop.Title.empty() && !shop.Subtitle.empty());
    SubtitleLabel->SetText(shop.Subtitle);
    TextLabel->Host().SetActive(!shop.Text.empty());
    TextLabel->SetText(shop.Text);

    StoreLists->Clear();
    StoreLists->SetCardsOnList(*CardList, shop.Offered, shop.PayCardID, shop.PayCardImage);
    StoreLists->PayCardErrorTitle = shop.PayCardErrorTitle;
    StoreLists->PayCardErrorMessage = shop.PayCardErrorMessage;
    // Both this switch and `_doneEnabled` may still be off from the previous shop, so each opening
    // sets them again.
    StoreLists->AllowBuying = true;
    Host().Get<engine::Animator>()->SetTrigger("Show");
    ShowPayCard();
    _doneEnabled = true;
    // Also cancels a leave whose hide animation is still running: `OnAnimateHideDone` then finds
    // false and does nothing.
    _doneClicked = false;
    RefreshDone();
}

// Closes the shop at once: while its screen is hidden, a hide animation would never end.
void ShopInterface::Hide() {
    StoreLists->TakeBackWaiting();
    _buyCallback = nullptr;
    _doneClicked = false;
    Content->SetActive(false);
    _doneCallback = nullptr;
}

// A shop that was opened again during the hide animation stays.
void ShopInterface::OnAnimateHideDone() {
    if (!_doneClicked) return;
    // Taken out before `Hide`, which clears `_doneCallback`. It is called last, when the shop is
    // already closed, so it may open another shop without that one being closed here.
    const BattleBoxes::Callback done = std::exchange(_doneCallback, nullptr);
    Hide();
    if (done) done();
}

// ---- purchases --------------------------------------------------------------------------------------------

void ShopInterface::BuyCard(const Transaction& transaction) {
    ShowPayCard();
    // Empty once `Hide` has run. Otherwise the package is moved out of the transaction into
    // `Paid`, and the battle hands it back to `CardRefused` if the purchase fails.
    if (_buyCallback)
        _buyCallback({.Slot = transaction->SlotID,
                      .Card = transaction->Card,
                      .Number = transaction->NumberBought,
                      .Paid = std::move(transaction->Package)});
}

void ShopInterface::BuyCardStarted() {
    ShowPayCard();
    // The player can't leave while a purchase is under way; the button works again when
    // `EnableDone(true)` is called.
    EnableDone(false);
}

void ShopInterface::CardBought(int32_t slot, const BattleBoxes::Cards& cards) {
    _anyBought = true;
    StoreLists->CardBought(*CardList, slot, cards);
}

// Copies the server's refusal into `purchase.Paid`. That package is never sent: it records what the player
// has paid, and CardBoughtError gives it back to him.
void ShopInterface::CardRefused(const BattleBoxes::Purchase& purchase, const VanePackage& reply) {
    // `Paid` must not be null here. The transaction for the list is built anew from the purchase,
    // with the same slot, card and number.
    purchase.Paid->ErrorText = reply.ErrorText;
    purchase.Paid->DisplayToUserError = reply.DisplayToUserError;
    StoreLists->CardBoughtError(*purchase.Paid,
                                std::make_shared<::StoreLists::StoreTransaction>(
                                    ::StoreLists::StoreTransaction{.List = CardList,
                                                                   .SlotID = purchase.Slot,
                                                                   .Card = purchase.Card,
                                                                   .NumberBought = purchase.Number}));
}

void ShopInterface::ShowPayCard() {
    engine::Object& frame = *PayCardOwnedImage->Host().Parent();
    // A negative ID means that this shop has no pay card, so the frame with image and number is
    // hidden; 0 counts as a card.
    frame.SetActive(StoreLists->PayCardID >= 0);
    if (StoreLists->PayCardID < 0) return;
    const int32_t owned = Quillvane::GameManager::Campaign()->GetCardCount(StoreLists->PayCardID);
    PayCardOwnedLabel->SetText(Util::ToGUI(owned));
    const auto icon = AssetBundleManager::GetImage("Icons/" + StoreLists->PayCardImage);
    PayCardOwnedImage->SetSprite(icon);
    // Without an icon only the image is turned off, and the owned number stays readable.
    PayCardOwnedImage->SetOn(icon != nullptr);
}

// ---- leaving ----------------------------------------------------------------------------------------------

void ShopInterface::EnableDone(bool enable) {
    _doneEnabled = enable;
    RefreshDone();
}

// Both conditions have their own flag, so `EnableDone(true)` during the hide animation does not
// make the button clickable again.
void ShopInterface::RefreshDone() { DoneButton->SetInteractable(_doneEnabled && !_doneClicked); }

void ShopInterface::ClickDone() {
    // The question comes up only if a card is selected and nothing has been bought yet. With no
    // selection, or after a purchase, the shop closes without asking.
    if (!StoreLists->CurrentSelection() || _anyBought) return DoClickDone();
    MessageBox::Instance->Show("Leave?", "Are you certain you wish to leave?", true,
                               [this] { DoClickDone(); });
}

// The battle may have closed the shop while the question was open.
void ShopInterface::DoClickDone() {
    if (!IsVisible() || _doneClicked) return;
    // Set before the animation starts, because `OnAnimateHideDone` closes the shop only if this
    // flag is still true.
    _doneClicked = true;
    RefreshDone();
    Host().Get<engine::Animator>()->SetTrigger("Hide");
}
