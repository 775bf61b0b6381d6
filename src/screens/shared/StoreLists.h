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
// at once, and the owner of the shop, who gets the purchase, says later whether it holds.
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
    };
    using BuyCardFunction = std::function<void(const StoreTransaction&)>;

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

    void SetCardsOnList(const std::string& listIdentifier, const Cards& cards);
    void SetCardsOnList(GUICardList& list, const Cards& cards, int32_t payCardID,
                        const std::string& payCardImage);
    void Clear();  // the selection, and why a pay card does not do
    void ClearSelection();
    GUICard* CurrentSelection() const { return _currentSelection.Get(); }
    void RefreshAllDynamicContent();

    // What became of a purchase. The cards are the shop's new stock, in the order of its slots; or none.
    void CardBought(const std::string& listIdentifier, int32_t slot, const Cards& cards);
    void CardBought(GUICardList& list, int32_t slot, const Cards& cards);
    void CardBoughtError(VanePackage& failedPackage, const StoreTransaction& transaction);  // takes it back
    void TakeBackWaiting();  // nobody will hear of what the owner has not got yet

    void OnCreated() override;

  private:
    using Waiting = std::shared_ptr<StoreTransaction>;

    GUICardList* FindList(const std::string& listIdentifier) const;
    void FixPlaces(const GUICardList& list);
    bool AddPrice(ListItem& item);
    void UpdateRegularCardInfo(GUICard& card);
    static int32_t StockOf(ServerCard& offer);  // for this player
    void ClickCard(GUICardList& list, ListItem& item, bool promptOK);
    bool CanPay(const ServerCard& offer) const;
    void Select(GUICard& card);
    void TellMissingMoney(const ServerCard& offer) const;
    bool AskFirst(GUICardList& list, GUICard& card);
    void Buy(GUICardList& list, GUICard& card);
    Waiting Begin(GUICardList& list, const std::shared_ptr<ServerCard>& offer);
    void Pay(const ServerCard& offer, int32_t times);  // below 0: gives the money back
    void HandOutLast(GUICard& card);
    static void HandOutOneOfMany(GUICard& card);
    void TakeBack(const StoreTransaction& transaction);
    engine::Routine SendLater(Waiting waiting);
    int32_t WaitingFor(const GUICardList& list, int32_t slot) const;  // how many

    std::map<std::string, engine::Ref<GUICardList>> _cardLists{};
    std::vector<Waiting> _currentTransactions{};  // those that wait for more taps
    engine::Ref<GUICard> _currentSelection{};
    engine::Ref<BuyButton> _buyButton{};
};
