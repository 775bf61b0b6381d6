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

// The shelves of a shop. The first tap on a card selects it, the second buys it: the player's records change
// at once, and the owner of the shop, who gets the purchase and sends it, says later whether it holds.
//
// Its source files: StoreLists (the shelves), StoreListsPurchase (from the tap to the purchase).
class StoreLists : public engine::Component {
  public:
    using Cards = RecordList<ServerCard>;
    struct StoreTransaction {
        std::string Key{};  // of list and slot: quick taps on one slot are one purchase
        engine::Ref<GUICardList> List{};
        int32_t SlotID = 0;
        std::shared_ptr<ServerCard> Card{};
        int32_t NumberBought = 1;
        double PurchaseTime = -1;  // of the last tap, in unscaled seconds; -1: handed over at once
        // Notes what each tap has taken and given. The owner takes it out, adds his keys and sends it.
        std::shared_ptr<VanePackage> Package{};
        std::weak_ptr<VanePackage> Sent{};
        bool IsAnswered() const;  // what the server tells from then on knows of it
    };
    using Purchase = std::shared_ptr<StoreTransaction>;
    using BuyCardFunction = std::function<void(const Purchase&)>;

    // ---- set in the layout ----
    std::vector<engine::Ref<GUICardList>> CardLists{};
    engine::Ref<engine::Object> ShopContent{};  // the banner of the selected card lies below it
    engine::Ref<PriceTag> PriceTagTemplate{};
    engine::Ref<BuyButton> BuyButtonTemplate{};

    // ---- set by the owner ----
    BuyCardFunction BuyCardStartedCallback{}, BuyCardCallback{}, BuyCardFailedCallback{};
    bool AllowBuying = true;
    int32_t PayCardID = -1;  // a card that pays; -1: money does
    std::string PayCardImage{}, PayCardErrorTitle{}, PayCardErrorMessage{};

    // The selection is kept if the same card is still offered in its place.
    void SetCardsOnList(const std::string& listIdentifier, const Cards& cards);
    void SetCardsOnList(GUICardList& list, const Cards& cards, int32_t payCardID,
                        const std::string& payCardImage);
    // New stock that the server has told lacks the purchases that it has not heard of. Filling a shelf counts
    // them too: this is for a shop that nobody looks at.
    void CountUntold(const std::string& listIdentifier, const Cards& told);
    void Clear();  // the selection, and why a pay card does not do
    void ClearSelection();
    GUICard* CurrentSelection() const { return _currentSelection.Get(); }
    void RefreshAllDynamicContent();

    // What became of a purchase. The cards are the shop's new stock, in the order of its slots; or none.
    void CardBought(const std::string& listIdentifier, int32_t slot, const Cards& cards);
    void CardBought(GUICardList& list, int32_t slot, const Cards& cards);
    // Takes it back. The package is the one that came with the purchase.
    void CardBoughtError(VanePackage& failedPackage, const Purchase& purchase);
    void SendWaiting();      // the owner gets at once what waits for more taps
    void TakeBackWaiting();  // nobody will hear of what the owner has not got yet

    void OnCreated() override;

  private:
    GUICardList* FindList(const std::string& listIdentifier) const;
    void CountUntold(const GUICardList& list, const Cards& told) const;
    bool AddPrice(ListItem& item);
    void UpdateRegularCardInfo(GUICard& card);
    static int32_t StockOf(ServerCard& offer);  // for this player
    void ClickCard(GUICardList& list, ListItem& item, bool promptOK);
    bool CanPay(const ServerCard& offer) const;
    void Select(GUICard& card);
    static void MoveOverNeighbours(engine::Object& card);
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
    std::vector<Purchase> Untold(const GUICardList& list) const;  // what its stock does not know of

    std::map<std::string, engine::Ref<GUICardList>> _cardLists{};
    std::vector<Purchase> _currentTransactions{};              // those that wait for more taps
    std::vector<std::weak_ptr<StoreTransaction>> _underWay{};  // those whose outcome is open
    engine::Ref<GUICard> _currentSelection{};
    engine::Ref<BuyButton> _buyButton{};
};
