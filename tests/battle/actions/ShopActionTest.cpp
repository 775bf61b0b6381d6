/*
 * Checks buying from a merchant's shop and leaving it, from the offer in a server's list to the
 * request that a tap sends. OpenShop stands for the screen: it keeps the last offer, and Buy and
 * Leave call its callbacks as a player's taps would. The server's replies are given by hand, and a
 * new stock replaces the offer or opens the shop again.
 */
#include "ActionTest.h"

namespace {

struct OpenShop : Twins::Boxes {
    Shop Offer{};
    bool IsOpen = false, Sells = false, LetsGo = false;

    bool IsShopOpen() const override { return IsOpen; }
    void ShowShop(const Shop& shop) override {
        Twins::Tell("shop " + shop.Title);
        Offer = shop;
        IsOpen = true;
    }
    void HideShop() override {
        IsOpen = false;
        Offer = {};
    }
    void EnableShop(bool buying, bool leaving) override { Sells = buying, LetsGo = leaving; }
    void ShopRefused(const Purchase& purchase, VanePackage&) override {
        Twins::Tell(fmt::format("refused {}", purchase.Slot));
    }
    void Buy(int32_t slot, int32_t number) {
        Offer.Buy({.Slot = slot, .Card = Offer.Offered[static_cast<size_t>(slot)], .Number = number});
    }
    void Leave() {
        IsOpen = false;
        // Done is taken out before the call, so a second Leave does nothing, and a new offer shown
        // during the call keeps its own callback.
        if (const Callback done = std::exchange(Offer.Done, nullptr)) done();
    }
};

}  // namespace

class ShopActionTest : public ActionTest {
  protected:
    static std::string Stock(const std::string& more) {
        // `more` follows a comma, so it must hold at least one member.
        return R"({"t":"ns","ttl":"News","cs":["154|154|-1","152|152|-1"],)" + more + "}";
    }
    std::string Asked() const {
        std::string asked;
        // A key that was not sent leaves just its space: "ns 10    1 " has no slot, card or
        // number, but "d" is 1.
        for (const char* key : {"A0t", "A0blockid", "A0s", "A0id", "A0number", "A0d"})
            asked += Connector->Sent.back()->QueryValues().Get(key) + " ";
        return asked;
    }
    void Open(const std::string& more) {
        // An order is sent first, so that the stock can come as its answer.
        Board->SendClientActions(ClientAction::CreateAction<ClientAction>());
        Answer(R"({"actions":[)" + Stock(more) + "]}");
        Wait([&] { return Merchant.IsOpen; });
    }

    OpenShop Merchant{};
};

TEST_F(ShopActionTest, AMerchantSellsUntilThePlayerLeaves) {
    Open(R"("bid":9,"bs":-1,"cl":0,"bas":{"152":5},"p":"CARD","pc":31,"perr":"No coupons:Fish helps.")");
    EXPECT_TRUE(Merchant.Sells);
    EXPECT_FALSE(Merchant.LetsGo);
    EXPECT_EQ(Merchant.Offer.PayCardID, 31);
    EXPECT_EQ(Merchant.Offer.PayCardErrorTitle + "/" + Merchant.Offer.PayCardErrorMessage,
              "No coupons/Fish helps.");
    EXPECT_EQ(Merchant.Offer.Offered[1]->PurchaseAmountPerBuy(), 5);
    EXPECT_EQ(Merchant.Offer.Offered[1]->UniqueID, 1);

    const size_t before = Connector->Sent.size();
    Merchant.Buy(1, 3), Merchant.Buy(0, 1);
    EXPECT_EQ(Connector->Sent.size(), before + 1) << "a second tap in one frame";
    EXPECT_EQ(Asked(), "ns 9 1 152 3  ");
    EXPECT_FALSE(Merchant.Sells);
    Answer(R"({"error":"7","errorShow":1})");
    EXPECT_TRUE(Merchant.Sells);
    Merchant.Buy(0, 1);
    // A number of 1 is left out of the request, unlike the 3 above.
    EXPECT_EQ(Asked(), "ns 9 0 154   ");
    Answer(R"({"actions":[)" + Stock(R"("bid":10,"bs":0)") + "]}");
    Frames(2);
    EXPECT_EQ(Shown(), "shop News\nrefused 1\nbought 0\n");
    EXPECT_TRUE(Merchant.Sells && Merchant.LetsGo);

    Merchant.Leave();
    EXPECT_EQ(Asked(), "ns 10    1 ");
    Answer(R"({"error":"7","errorShow":1})");
    EXPECT_EQ(Shown(), "failed: Combat Action Failed\nshop News\n");
    // The refusal has shown the shop again with a new callback, so the player can leave once more.
    Merchant.Leave();
    Answer(R"({"actions":[]})");
    Wait([&] { return !Board->PerformingActions(); });
    EXPECT_FALSE(Merchant.IsOpen);
}

TEST_F(ShopActionTest, AShopIsOpenAsLongAsAnActionOffersItsStock) {
    Open(R"("bid":9,"dtn":2)");
    Wait([&] { return !Board->PerformingActions(); });
    EXPECT_FALSE(Merchant.IsOpen) << "its time was over";

    Open(R"("bid":9)");
    Merchant.Buy(0, 1);
    AnswerWithoutNews();
    Frames(2);
    EXPECT_FALSE(Merchant.IsOpen) << "no new stock has come";

    Open(R"("bid":9)");
    const size_t before = Connector->Sent.size();
    // HideShop clears the offer and with it the callback for leaving, without calling it. The
    // action then shows the shop again and sends nothing.
    Merchant.HideShop();
    Frames(2);
    EXPECT_TRUE(Merchant.IsOpen) << "the player has not said that he leaves";
    EXPECT_EQ(Connector->Sent.size(), before);
}
