#pragma once
#include "engine/core/Component.h"
#include "engine/core/Routine.h"
#include "foundation/records/JSONSerializable.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

class BuyButton;
class GUICard;
class GUICardList;
class ListItem;
class PriceTag;
class ServerCard;
class VanePackage;

// The shelves of a shop. The first tap on a card selects it, the second buys it. The player's records change
// at once; the shop's screen sends the purchase and reports whether the server has accepted it.
//
// Its source files: StoreLists (the shelves), StoreListsPurchase (from the tap to the purchase).
class StoreLists : public engine::Component {
  public:
    using Cards = RecordList<ServerCard>;
    struct StoreTransaction {
        std::string Key{};  // list and slot: quick taps on one slot are one purchase
        engine::Ref<GUICardList> List{};
        int32_t SlotID = 0;
        std::shared_ptr<ServerCard> Card{};
        int32_t NumberBought = 1;
        double PurchaseTime = -1;  // unscaled time of the last tap, in seconds; -1: sent without waiting
        // Records what the taps of this purchase cost, and the cards that they gave, to undo both after a
        // refusal. The shop adds its own values and sends the package.
        std::shared_ptr<VanePackage> Package{};
        std::weak_ptr<VanePackage> Sent{};
        bool IsAnswered() const;  // whether new data of the server contain this purchase
    };
    using Purchase = std::shared_ptr<StoreTransaction>;
    using BuyCardFunction = std::function<void(const Purchase&)>;

    // ---- set in the layout ----
    std::vector<engine::Ref<GUICardList>> CardLists{};
    engine::Ref<engine::Object> ShopContent{};  // parent of the banner over the selected card
    engine::Ref<PriceTag> PriceTagTemplate{};
    engine::Ref<BuyButton> BuyButtonTemplate{};

    // set by the shop's screen
    BuyCardFunction BuyCardStartedCallback{}, BuyCardCallback{}, BuyCardFailedCallback{};
    bool AllowBuying = true;
    int32_t PayCardID = -1;  // the id of a card that serves as money; -1: prices are in money
    std::string PayCardImage{}, PayCardErrorTitle{}, PayCardErrorMessage{};

    // The selection is kept if the same card is still offered in its place.
    void SetCardsOnList(const std::string& listIdentifier, const Cards& cards);
    void SetCardsOnList(GUICardList& list, const Cards& cards, int32_t payCardID,
                        const std::string& payCardImage);
    // For a shop that is not open: lowers its new stock, `told`, by the purchases that the server has not
    // answered yet.
    void CountUntold(const std::string& listIdentifier, const Cards& told);
    void Clear();  // clears the selection, and the texts for a missing pay card
    void ClearSelection();
    GUICard* CurrentSelection() const { return _currentSelection.Get(); }
    void RefreshAllDynamicContent();

    // Reports a successful purchase. `cards`: the shop's new stock, by slot; may be empty.
    void CardBought(const std::string& listIdentifier, int32_t slot, const Cards& cards);
    void CardBought(GUICardList& list, int32_t slot, const Cards& cards);
    // Undoes a refused purchase. `failedPackage`: the package that recorded its changes.
    void CardBoughtError(VanePackage& failedPackage, const Purchase& purchase);
    void SendWaiting();      // sends purchases that wait for more taps
    void TakeBackWaiting();  // undoes purchases that still wait for more taps

    void OnCreated() override;

  private:
    GUICardList* FindList(const std::string& listIdentifier) const;
    void CountUntold(const GUICardList& list, const Cards& told) const;
    bool AddPrice(ListItem& item);
    void UpdateRegularCardInfo(GUICard& card);
    static int32_t StockOf(ServerCard& offer);  // how many this player can buy; below 0: any number
    void ClickCard(GUICardList& list, ListItem& item, bool promptOK);
    bool CanPay(const ServerCard& offer) const;
    void Select(GUICard& card);
    void MoveOverNeighbours(engine::Object& card) const;
    void TellMissingMoney(const ServerCard& offer) const;
    bool AskFirst(GUICardList& list, GUICard& card);
    void Buy(GUICardList& list, GUICard& card);
    Purchase Begin(GUICardList& list, const std::shared_ptr<ServerCard>& offer);
    void Pay(const ServerCard& offer, VanePackage& package) const;
    static void Grant(const ServerCard& offer, VanePackage& package);
    void HandOutLast(GUICard& card, VanePackage& package);
    static void HandOutOneOfMany(GUICard& card, VanePackage& package);
    void HandOver(const Purchase& purchase);
    static void TakeBack(VanePackage& package, const StoreTransaction& transaction);
    engine::Routine SendLater(Purchase waiting);
    // the purchases from this list that the server's stock does not count yet
    std::vector<Purchase> Untold(const GUICardList& list) const;

    std::map<std::string, engine::Ref<GUICardList>> _cardLists{};
    std::vector<Purchase> _currentTransactions{};              // purchases that wait for more taps
    std::vector<std::weak_ptr<StoreTransaction>> _underWay{};  // purchases without an answer
    engine::Ref<GUICard> _currentSelection{};
    engine::Ref<BuyButton> _buyButton{};
};
