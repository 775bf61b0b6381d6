#pragma once
#include "engine/core/Component.h"
#include "foundation/records/JSONSerializable.h"

#include <vector>

class GUICard;
class GUICardList;
class ListItem;
class PriceTagIAP;
class ServerIAPProduct;

// Lists of products for real money. A tap buys gems at once and opens the offer of anything else.
class ProductLists : public engine::Component {
  public:
    std::vector<engine::Ref<GUICardList>> Lists{};
    engine::Ref<PriceTagIAP> PriceTagTemplate{};

    // The last product comes first.
    void Fill(GUICardList& list, const RecordList<ServerIAPProduct>& products);
    void RefreshIAP();

    void OnCreated() override;

  private:
    bool AddIAPPrice(ListItem& item) const;
    static void RefreshIAPCardFunction(GUICard& card);
    void BuyIAPCardFunction(const ListItem& item);
};
