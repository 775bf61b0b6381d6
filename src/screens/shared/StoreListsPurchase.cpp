// From the tap on a card until the shop's screen gets the purchase.
#include "cards/lists/GUICardList.h"
#include "cards/widget/CardExtraEffect.h"
#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "foundation/look/CardConfig.h"
#include "foundation/sound/SoundConfig.h"
#include "gui/boxes/MessageBox.h"
#include "net/connector/VaneConnector.h"
#include "net/package/VanePackage.h"
#include "screens/shared/BuyButton.h"
#include "screens/shared/Offers.h"
#include "screens/shared/PackCards.h"
#include "screens/shared/StoreLists.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"
#include "state/upward/CurrencyBar.h"

#include <algorithm>

namespace {

constexpr double Pause = 1;  // seconds without a tap, after which a purchase is sent

// Needs a campaign to be there; the screens that use the shop have to see to that.
ServerCampaign& Campaign() { return *Quillvane::GameManager::Campaign(); }

}  // namespace

// ---- the selection ----------------------------------------------------------------------------------------

void StoreLists::Clear() {
    // Only the texts go; PayCardID and PayCardImage stay until SetCardsOnList sets new ones.
    PayCardErrorTitle = PayCardErrorMessage = {};
    ClearSelection();
}

// Can be called without a selection: it then only hides the banner.
void StoreLists::ClearSelection() {
    if (_currentSelection) {
        _currentSelection->SetSelected(false);
        _currentSelection->CardAnimator->Enlarge(false);
    }
    _currentSelection = {};
    if (_buyButton) _buyButton->Host().SetActive(false);
}

void StoreLists::Select(GUICard& card) {
    ClearSelection();
    _currentSelection = card;
    // Comes before the button is placed, because it settles the row's layout and only then is the
    // card's position final.
    MoveOverNeighbours(card.Host());
    card.SetSelected(true);
    card.CardAnimator->Enlarge(true);
    engine::Transform& place = _buyButton->Host().Transform();
    place.SetPosition(card.Host().Transform().Position());
    if (card.NumberDeck->Host().IsActive()) {  // the button would cover the number of copies
        constexpr float Above = 0.42F;
        // A card 200 wide moves the button up by 84.
        place.SetLocalPosition(place.LocalPosition() + glm::vec3(0, Above * card.Host().Rect()->Size().x, 0));
    }
    _buyButton->Host().SetActive(true);
    _buyButton->Text->SetText(card.Card->IsFree() ? "Claim" : "Buy");
    // The button also appears if the player can't pay; a tap on the card then explains what is
    // missing.
    _buyButton->SetRed(!CanPay(*card.Card));
}

// Draws the card over its neighbours, as the last of its row, and its row over the other rows. The row's
// layout is off from then on: it would move the cards.
void StoreLists::MoveOverNeighbours(engine::Object& card) const {
    auto* row = card.Parent()->Get<engine::LayoutGroup>();
    if (row && row->IsOn()) {
        // Applies a layout that is still pending. Turned off without this, the row could leave its
        // cards where they happened to be.
        engine::Layout::Now(row->Host());
        row->SetOn(false);
    }
    card.MoveToLast();
    const auto own =
        std::ranges::find_if(CardLists, [&](const auto& list) { return list && card.IsBelow(list->Host()); });
    if (own == CardLists.end()) return;
    engine::Object& shelf = (*own)->Host();
    // Raises the shelf step by step to the highest place among its siblings. From place 0 of three
    // it passes 1 and ends at 2, drawn last. Lists under another parent have an order of their own
    // and are left out.
    for (const auto& other : CardLists)
        if (other && other->Host().Parent() == shelf.Parent())
            shelf.SetSiblingIndex(std::max(shelf.SiblingIndex(), other->Host().SiblingIndex()));
}

// Runs the tap through selection, stock, money and question, in this order. The question's box
// calls it again with promptOK, which skips only the question. If the player has selected another
// card meanwhile, that call selects this card again and buys nothing.
void StoreLists::ClickCard(GUICardList& list, ListItem& item, bool promptOK) {
    auto* card = dynamic_cast<GUICard*>(&item);
    if (!AllowBuying || !card || !card->Card) return;
    if (!(_currentSelection == card)) {
        Select(*card);
        return SoundConfig::Play(&SoundConfig::ShopSelectCard);
    }
    // A negative stock passes, as it means any number.
    if (StockOf(*card->Card) == 0) return;
    if (!CanPay(*card->Card)) return TellMissingMoney(*card->Card);
    if (promptOK || !AskFirst(list, *card)) Buy(list, *card);
}

// ---- checks and questions before a purchase ---------------------------------------------------------------

bool StoreLists::CanPay(const ServerCard& offer) const {
    if (offer.IsFree()) return true;
    const bool byCard = offer.PriceType == MoneyType::Resource;
    // If the price is in cards, the copies of PayCardID are counted: 3 copies don't pay a price of
    // 5, while 5 do.
    return (byCard ? Campaign().GetCardCount(PayCardID) : Campaign().GetCurrency(offer.PriceType)) >=
           offer.Price();
}

void StoreLists::TellMissingMoney(const ServerCard& offer) const {
    // If an offer was shown for the missing money, no message follows.
    if (Offers::Instance().ShowMissingMoney(offer.PriceType, offer.Price(), this)) return;
    if (offer.PriceType == MoneyType::Resource)
        return MessageBox::Instance->Show(
            PayCardErrorTitle.empty() ? "Short on resources!" : PayCardErrorTitle,
            PayCardErrorMessage.empty() ? "You cannot afford to buy this card." : PayCardErrorMessage, true);
    const char* money = offer.PriceType == MoneyType::Gold  ? "Gold"
                        : offer.PriceType == MoneyType::Gem ? "Gems"
                                                            : "Tokens";
    MessageBox::Instance->Show(fmt::format("Short on {}!", money), "You cannot afford to buy this card.",
                               true);
}

// If the player can't use the card yet, asks whether he wants it. False if there is nothing to ask.
bool StoreLists::AskFirst(GUICardList& list, GUICard& card) {
    const ServerCard& offer = *card.Card;
    // Takes the slot field as a parameter, so that one search through the player's battlefields
    // serves allies and landmarks alike.
    const auto hasBattlefield = [](int32_t ServerCard::*slots) {
        return std::ranges::any_of(Campaign().Cards, [slots](const auto& entry) {
            return entry.second->SubType == CardSubType::Level && (*entry.second).*slots > 0;
        });
    };
    const bool ofClass = offer.SubType == CardSubType::Ability || offer.MainType == CardMainType::Equipment;
    std::string title, text;
    // A card for all classes needs no question.
    if (ofClass && offer.Class != HeroClass::All && !Campaign().HasHeroOfClass(offer.Class)) {
        title = "Card Class";
        text = fmt::format(
            "The card you are buying is only usable by heroes of the {} class, which you have not yet "
            "recruited.",
            engine::EnumName(offer.Class));
    } else if (offer.SubType == CardSubType::Ally && !hasBattlefield(&ServerCard::WarLevelAllySlot)) {
        title = "War Ally";
        text =
            "War allies can be assigned to battlefields that have Ally slots.\n"
            "You do not currently own a battlefield of this type.";
    } else if (offer.SubType == CardSubType::Landmark && !hasBattlefield(&ServerCard::WarLevelLandmarkSlot)) {
        title = "War Landmark";
        text =
            "War landmarks can be assigned to battlefields that have Landmark slots.\n"
            "You do not currently own a battlefield of this type.";
    } else {
        return false;
    }
    // The method returns before the player answers; the purchase then comes from the box's
    // callback.
    MessageBox::Instance->Show(
        title, text + "\nProceed with purchase?", true,
        [this, list = engine::Ref(list), widget = engine::Ref(card), offered = card.Card] {
            // The shelf may be filled anew while the box is open. Comparing the record makes sure
            // that the player buys the card he was asked about, and not its successor in the same
            // widget.
            if (list && widget && widget->Card == offered) ClickCard(*list, *widget, true);
        });
    return true;
}

// ---- the purchase -----------------------------------------------------------------------------------------

void StoreLists::Buy(GUICardList& list, GUICard& card) {
    const std::shared_ptr<ServerCard> offer = card.Card;
    const Purchase purchase = Begin(list, offer);
    Pay(*offer, *purchase->Package);
    // Reads the stock before it is lowered, with the same test as in Begin. With 2 copies left,
    // the first tap opens a waiting purchase and the second joins it, although it takes the last
    // copy; both are then sent together.
    if (offer->MainType == CardMainType::Pack || offer->Number == 1)
        HandOutLast(card, *purchase->Package);
    else
        HandOutOneOfMany(card, *purchase->Package);
    _buyButton->SetRed(!CanPay(*offer));  // red if the player can't pay for one more
    if (offer->PriceType == MoneyType::Gold || offer->PriceType == MoneyType::Gem)
        SoundConfig::Play(&SoundConfig::PayCoinsSound);

    const bool waits = purchase->PurchaseTime > 0;
    // A purchase that is sent at once skips BuyCardStartedCallback, which announces those that
    // wait.
    if (!waits && BuyCardCallback) return HandOver(purchase);
    if (BuyCardStartedCallback) BuyCardStartedCallback(purchase);
}

// Adds the tap to a waiting purchase of the same card, or begins one. The last copy and a pack don't wait for
// more taps.
StoreLists::Purchase StoreLists::Begin(GUICardList& list, const std::shared_ptr<ServerCard>& offer) {
    const std::string key = list.ListIdentifier + std::to_string(offer->UniqueID);
    for (const Purchase& one : _currentTransactions) {
        // The key alone is not enough: the slot may hold another offer by now, and its price must
        // not be added to the old purchase.
        if (one->Key != key || one->Card != offer) continue;
        ++one->NumberBought;
        // Each tap starts the pause again: after taps at 10.0 and 10.6 seconds the purchase goes
        // out at 11.6 at the earliest.
        one->PurchaseTime = engine::Clock::UnscaledTime();
        return one;
    }
    const auto purchase = std::make_shared<StoreTransaction>(
        StoreTransaction{.Key = key,
                         .List = list,
                         .SlotID = offer->UniqueID,
                         .Card = offer,
                         .Package = VanePackage::Make("play", OrderKind::Payment)});
    // PurchaseTime stays at -1 here, which tells Buy not to wait.
    if (offer->MainType == CardMainType::Pack || offer->Number == 1) return purchase;
    purchase->PurchaseTime = engine::Clock::UnscaledTime();
    // Entered before the routine starts, since SendLater takes a missing entry as a sign that the
    // purchase was sent or undone elsewhere.
    _currentTransactions.push_back(purchase);
    engine::StartRoutineFor(*this, SendLater(purchase));
    return purchase;
}

void StoreLists::Pay(const ServerCard& offer, VanePackage& package) const {
    if (offer.IsFree()) return;
    const int32_t price = offer.Price();
    if (offer.PriceType == MoneyType::Resource) {
        Campaign().AddCard(PayCardID, -price);
        // The rollback holds the opposite of the change: 5 cards paid are 5 cards to give back.
        return package.AddRollbackCard(PayCardID, price);
    }
    // Taps on one purchase share its package, so the amounts add up: three taps at 30 gold leave
    // 90 in RollbackGold. Money other than gold and gems is noted in RollbackWar.
    Campaign().ModifyCurrency(offer.PriceType, -price);
    (offer.PriceType == MoneyType::Gold  ? package.RollbackGold
     : offer.PriceType == MoneyType::Gem ? package.RollbackGems
                                         : package.RollbackWar) += price;
    CurrencyBar::Instance().RefreshCurrencies();
}

void StoreLists::Grant(const ServerCard& offer, VanePackage& package) {
    // A tap can give several copies, while the offer's stock and NumberBought count the tap as
    // one.
    Campaign().AddCard(offer, offer.PurchaseAmountPerBuy());
    package.AddRollbackCard(offer.CardID, -offer.PurchaseAmountPerBuy());
}

void StoreLists::HandOutLast(GUICard& card, VanePackage& package) {
    const std::shared_ptr<ServerCard> offer = card.Card;
    _buyButton->Host().SetActive(false);
    // An endless stock is negative and must not be counted down.
    if (offer->Number > 0) --offer->Number;
    // A pack is not added to the player's cards here, so a refusal only has to give back the
    // payment. The loading display stays until the purchase is settled.
    if (offer->MainType == CardMainType::Pack) {
        ClearSelection();
        card.Refresh();
        PackCards::Instance->ShowLoading(&card);
    } else {
        Grant(*offer, package);
        card.Refresh();
        // The player may have selected another card by then.
        CardExtraEffect::AddToCard(*CardConfig::Instance->GlowExtraEffectHookIn, card)
            ->PlayFlareUp({}, [shop = engine::Ref(*this), widget = engine::Ref(card)] {
                if (shop && widget && shop->_currentSelection == widget) shop->ClearSelection();
            });
    }
    SoundConfig::Play(&SoundConfig::ShopBuyCard);
}

// Leaves the selection and the button in place, so that the next tap buys one more.
void StoreLists::HandOutOneOfMany(GUICard& card, VanePackage& package) {
    ServerCard& offer = *card.Card;
    CardExtraEffect::AddToCard(*CardConfig::Instance->GlowExtraEffectHookIn, card)->PlayFlareUpMinor();
    SoundConfig::Play(&SoundConfig::ShopBuyConsumable, 0.5F);
    if (offer.Number > 0) --offer.Number;
    Grant(offer, package);
    card.Refresh();
}

// ---- handing purchases to the shop ------------------------------------------------------------------------

// Waits for further taps, and until the shop is done with another purchase.
engine::Routine StoreLists::SendLater(Purchase waiting) {
    // SendWaiting or TakeBackWaiting may have taken the purchase out while this routine slept;
    // sending it then would charge it twice or after it was undone.
    const auto hasGone = [&] {
        return std::ranges::find(_currentTransactions, waiting) == _currentTransactions.end();
    };
    // Reads PurchaseTime anew each frame, so later taps put off the sending. While AllowBuying is
    // false it waits on, even after the pause is over.
    while (!AllowBuying || engine::Clock::UnscaledTime() < waiting->PurchaseTime + Pause) {
        co_await engine::NextFrame();
        if (hasGone()) co_return;
    }
    // Taken out before it is handed over, as Untold would otherwise find it in both lists and
    // lower the stock twice.
    std::erase(_currentTransactions, waiting);
    HandOver(waiting);
}

void StoreLists::SendWaiting() {
    // AllowBuying is tested before each purchase, because the callback may turn it off. Those left
    // over stay with their own routines.
    while (AllowBuying && !_currentTransactions.empty()) {
        const Purchase next = _currentTransactions.front();
        _currentTransactions.erase(_currentTransactions.begin());
        HandOver(next);
    }
}

void StoreLists::HandOver(const Purchase& purchase) {
    std::erase_if(_underWay, [](const auto& one) { return one.expired(); });
    // Entered before the callback, so that an answer finds it even if it comes at once. The entry
    // is weak: the shop's screen has to hold the purchase for as long as it should count as open.
    _underWay.push_back(purchase);
    if (BuyCardCallback) BuyCardCallback(purchase);
}

// ---- undoing a purchase -----------------------------------------------------------------------------------

void StoreLists::TakeBackWaiting() {
    // Empties the list first, so that each waiting SendLater finds its purchase gone and ends.
    for (const Purchase& one : std::exchange(_currentTransactions, {})) TakeBack(*one->Package, *one);
}

void StoreLists::CardBoughtError(VanePackage& failedPackage, const Purchase& purchase) {
    engine::LogInfo(fmt::format("CARD BUY ERROR: {}", purchase->NumberBought));
    // Goes first, so that a refused purchase no longer lowers the stock that arrives from the
    // server.
    std::erase_if(_underWay, [&](const auto& one) { return one.lock() == purchase; });
    VaneConnector::ShowRefusal(failedPackage, "Purchase Failed");
    TakeBack(failedPackage, *purchase);
    // Called last: the screen then finds money, cards and stock as they were before the purchase.
    if (BuyCardFailedCallback) BuyCardFailedCallback(purchase);
}

// Undoes a purchase that was refused or not sent. If its slot shows another card by now, that stays as it is.
void StoreLists::TakeBack(VanePackage& package, const StoreTransaction& transaction) {
    package.DoRollback();
    CurrencyBar::Instance().RefreshCurrencies();
    // This may be a newer record than the one tapped, if CountUntold has moved the purchase to it.
    ServerCard& offer = *transaction.Card;
    // Gives back all taps at once: a stock of 5 that 3 taps lowered to 2 is 5 again. An endless
    // stock was never lowered.
    if (offer.Number >= 0) offer.Number += transaction.NumberBought;
    if (offer.MainType == CardMainType::Pack) PackCards::Instance->StopLoading();
    GUICard* card = transaction.List ? transaction.List->GetItemCast<GUICard>(transaction.SlotID) : nullptr;
    if (card && card->Card == transaction.Card) card->Refresh();
}
