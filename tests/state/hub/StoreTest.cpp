/*
 * Checks the store's shelves, offers and promotions, and above all the path of a purchase.
 * PurchaseIAP() asks the server for an order, the platform is told to buy, its receipt goes to the
 * server for validation, and only a settled purchase is confirmed to the platform. Platform
 * records what it is asked but reports nothing by itself: a test calls OnBought() or OnBuyFailed()
 * on the Purchaser. Boxes records loading covers and messages, so that tests can see whether the
 * screen is free again.
 */
#include "engine/data/Preferences.h"
#include "engine/device/Purchases.h"
#include "net/boxes/NetBoxes.h"
#include "state/store/ServerStore.h"
#include "support/ExpectedLog.h"
#include "support/Hub.h"

#include <fmt/format.h>

namespace {

using engine::PurchaseService;

// A platform's store whose answers the test gives.
struct Platform : PurchaseService {
    static inline std::map<std::string, double> Prices{};
    static inline std::vector<Purchase> Bought{}, Confirmed{};
    static inline bool Ready = true;
    void Initialise(std::vector<Product>) override { Ready = true; }
    bool IsReady() const override { return Ready; }
    void Add(std::vector<Product>) override {}
    Price PriceOf(const std::string& product) const override {
        const auto price = Prices.find(product);
        // A product without a price is answered with a default Price, which is how a test makes it
        // unknown to the platform.
        return price == Prices.end() ? Price() : Price{true, "1", price->second, "EUR"};
    }
    uint64_t Buy(const std::string& product, const std::string& payload) override {
        // Handles count from 1, as the size is read before the entry is added. The purchase stays
        // open until the test reports its outcome.
        Bought.push_back({Bought.size() + 1, product, payload, "receipt"});
        return Bought.back().Handle;
    }
    void Confirm(const Purchase& purchase) override { Confirmed.push_back(purchase); }
    void TellUnconfirmed() override { ++Asked; }
    void Restore() override {}
    static inline int Asked = 0;
};

struct Boxes : NetBoxes {
    std::string Told{};
    std::vector<std::string> Covers{};
    std::function<void()> ShowLoading(const std::string& text) override {
        Covers.push_back(text);
        // The returned function removes the first cover with the same text. It may run only once
        // per cover: with none left, erase would be given the end of the list.
        return [this, text] { Covers.erase(std::ranges::find(Covers, text)); };
    }
    void ShowMessage(const Message& message) override { Told = message.Title + ": " + message.Text; }
    std::string Banner{};
    void ShowConnectionError(const std::string& text) override { Banner = text; }
};

class StoreTest : public HubTest {
  protected:
    void SetUp() override {
        HubTest::SetUp();
        Connect();
        Platform::Prices.clear();
        Platform::Bought.clear();
        Platform::Confirmed.clear();
        Platform::Ready = true;
        PurchaseService::Use(std::make_unique<Platform>());
        NetBoxes::Use(&Shown);
        engine::Object& object = engine::Object::Create("Store");
        // The object stays inactive while both components are added, so that neither starts before
        // the other is in place.
        object.SetActive(false);
        Buyer = &object.Add<Purchaser>();
        Store = &object.Add<ServerStore>();
        object.SetActive(true);
        Hub->ServerStore = Store;
        Frames();
        Store->OnPurchaseSucces.Add([this](const ServerIAPOrder* order) {
            ++Succeeded;
            // An order may be missing, for which 0 is noted.
            Bought = order ? order->ProductID : 0;
        });
    }
    void TearDown() override {
        NetBoxes::Use(nullptr);
        // The objects go first, while the platform's service is still there for them.
        HubTest::TearDown();
        PurchaseService::Use(nullptr);
    }
    // Also sets the platform's price for the product, so an offer built here can be bought. Text
    // in more goes inside the object after its last field and has to begin with a comma.
    static std::string Gems(int id, int gems, double price, const std::string& more = "") {
        Platform::Prices["g" + std::to_string(id)] = price;
        return fmt::format(
            R"({{"ID":{0},"name":"P","t":"gems","cb":1,"c":1,"gems":{1},"idGP":"g{0}","is":{{"gems":{1}}}{2}}})",
            id, gems, more);
    }
    void Read(const std::string& section) { Store->UpdateFromJSON(engine::Json::Parse(section)); }
    void Sell() {
        // The products are deliberately out of order by price, so that a test can see them sorted.
        Read(R"({"iap":{"GMS":[)" + Gems(3, 1000, 7) + "," + Gems(1, 100, 1) + "," + Gems(2, 500, 4) + "]}}");
    }
    // Orders the first product: now the platform has to sell it.
    void Order() {
        // Needs the products of Sell(). The order always has the ID and payload o1, even when it
        // is placed again or by another player.
        Store->PurchaseIAP([this] { ++CalledBack; }, 1);
        Answer(R"({"order":{"ID":"o1","prodID":1,"st":"active","vendID":"g1","dpl":"o1"}})");
        Frames();
    }

    ServerStore* Store = nullptr;
    Purchaser* Buyer = nullptr;
    Boxes Shown{};
    int Succeeded = 0, CalledBack = 0, Bought = 0;
};

TEST_F(StoreTest, ShelvesKeepTheirPlacesAndAreStockedAnew) {
    const std::string entry = R"({"t":"gold","v":5,"a":1,"c":["G",3]})";
    Read(R"({"cards":{"G":[)" + entry + R"(,{"t":"new kind"}],"W":[)" + entry +
         R"(]},"refresh":3600,"rcost":{"G":5}})");
    const auto& general = *Store->StoreCards.Find("G");
    // The general shelf is filled up to five places: the unknown entry leaves an empty one at
    // index 1, and text cards follow. The other shelf keeps its single card.
    ASSERT_EQ(general.size(), 5u);
    EXPECT_EQ(general[1], nullptr);
    EXPECT_EQ(general[2]->Type, ServerCard::CardType::Text);
    EXPECT_EQ(Store->StoreCards.Find("W")->size(), 1u);

    Frames(1, 3601);
    Frames();
    ASSERT_NE(Sent("a", "storeupdate"), nullptr);
    // A request is already on its way, so a second one is refused.
    EXPECT_FALSE(Store->RefreshStore());
    // After a reply without new stock or without a new time, the client waits before it asks again.
    for (const char* reply : {"{}", R"({"store":{}})"}) {
        Answer(reply);
        Frames(3);
        const size_t sent = Connector->Sent.size();
        Frames(1, 601);
        Frames();
        EXPECT_EQ(Connector->Sent.size(), sent + 1) << reply;
    }
}

TEST_F(StoreTest, OffersTellHowMuchMoreTheyGive) {
    Sell();
    EXPECT_EQ(Store->Products_Gems[0]->ProductID, 1);
    // The cheapest offer is the measure, with 100 gems for a price of 1. The second gives 500 / 4
    // = 125 per unit, 25 percent more; the third 1000 / 7 = 142.9, rounded to 43.
    EXPECT_EQ(Store->GetProduct(1)->Extra, 0);
    EXPECT_EQ(Store->GetProduct(2)->Extra, 25);
    EXPECT_EQ(Store->GetProduct(3)->Extra, 43);
    Store->SmallUpdateFromJSON(engine::Json::Parse(R"({"iap":{"new":{"2":{"cb":1,"gems":600}}}})"));
    EXPECT_EQ(Store->GetProduct(2)->ProductID, 2) << "news of a product need not repeat what it is";
    EXPECT_EQ(Store->GetProduct(2)->VendorID, "g2");
    Store->SmallUpdateFromJSON(engine::Json::Parse(
        R"({"iap":{"new":{"9":{"ID":9,"t":"starter","cb":1,"exp":60}},"showAfterWin":9,"rm":[1]}})"));
    EXPECT_EQ(Store->GetProduct(1), nullptr);
    // The offer after a win is handed out once; asking again gives nothing.
    EXPECT_EQ(Store->GetProductAfterWin()->ProductID, 9);
    EXPECT_EQ(Store->GetProductAfterWin(), nullptr);

    Campaign->CampaignProgress = 5;
    Store->IAPInterstitialMinScreensShown = 2;
    // With a minimum of two screens the first two calls only count. The third returns the offer,
    // and the fourth has to wait again.
    EXPECT_EQ(Store->GetProductInterstitial("main"), nullptr);
    EXPECT_EQ(Store->GetProductInterstitial("main"), nullptr);
    EXPECT_EQ(Store->GetProductInterstitial("main")->ProductID, 9);
    EXPECT_EQ(Store->GetProductInterstitial("main"), nullptr);
    Frames(1, 601);
    // The key holds the player's id and the product's, so an offer is hidden for one player only.
    engine::DevicePreferences().SetInt("hideIAP_55_9", 1);
    EXPECT_EQ(Store->GetProductInterstitial("main"), nullptr);
}

TEST_F(StoreTest, TheStarterPackIsPromotedForSomeMinutesOfEachHalfHour) {
    Platform::Prices["starter"] = 3;
    const auto sell = [this](int canBuy) {
        Read(fmt::format(R"({{"iap":{{"STP":{{"ID":8,"t":"starter","cb":{},"exp":60,"idGP":"starter"}}}}}})",
                         canBuy));
    };
    sell(1);
    Campaign->CampaignProgress = Store->PromotionProgressMin;
    EXPECT_EQ(Store->LowestTimer(), Store->GetProduct(8)->ExpireTimer);
    int promoted = 0;
    // Eleven minutes of each half hour qualify, 0 to 10 inclusive. Sixty minutes in a row cover
    // two such windows wherever the clock starts, which makes 22.
    for (int minute = 0; minute < 60; ++minute) {
        promoted += Store->GetFrontPromotionProduct() != nullptr;
        engine::Clock::Advance(60);
    }
    EXPECT_EQ(promoted, 22) << "0 to 10, twice";
    // A duration of 30 fills the whole half hour, so the offer shows at any minute.
    Store->PromotionDurationMins = 30;
    EXPECT_EQ(Store->GetFrontPromotionProduct()->ProductID, 8);
    --Campaign->CampaignProgress;
    EXPECT_EQ(Store->GetFrontPromotionProduct(), nullptr);
    ++Campaign->CampaignProgress;
    sell(0);
    EXPECT_EQ(Store->GetFrontPromotionProduct(), nullptr);
    EXPECT_EQ(Store->LowestTimer(), nullptr);
}

TEST_F(StoreTest, TheCountdownGoesOnWithTheNextOffer) {
    Platform::Prices["a"] = Platform::Prices["b"] = 3;
    Read(R"({"iap":{"MSC":[{"ID":8,"t":"progress","cb":1,"exp":60,"idGP":"a"},
                           {"ID":9,"t":"progress","cb":1,"exp":600,"idGP":"b"}]}})");
    for (const int next : {8, 9}) {
        EXPECT_EQ(Store->LowestTimer(), Store->GetProduct(next)->ExpireTimer);
        // The first offer lasts 60 seconds and is over after 61. The timer must then pass to the
        // second, which has 539 left.
        engine::Clock::Advance(61);
    }
}

TEST_F(StoreTest, WhatThePlayerHasSeenIsRemembered) {
    Read(R"({"r":2})");
    EXPECT_EQ(Store->LastNewInventory, 0);
    Read(R"({"r":1})");
    // Only r 1 marks the stock as new; r 2 above left the time at 0.
    const auto stocked = Store->LastNewInventory;
    EXPECT_EQ(stocked, Store->LastUpdated);
    engine::Clock::Advance(60);
    Store->MarkAsViewed();
    const auto viewed = Store->LastViewed;
    // Both times are wiped so that Initialize() can only get them back from storage.
    Store->LastNewInventory = Store->LastViewed = 0;
    Store->Initialize();
    EXPECT_EQ(Store->LastNewInventory, stocked);
    EXPECT_EQ(Store->LastViewed, viewed);
}

TEST_F(StoreTest, APurchaseGoesFromTheOrderToTheGoods) {
    Sell();
    Order();
    ASSERT_EQ(Platform::Bought.size(), 1u);
    EXPECT_EQ(Platform::Bought[0].Payload, "o1");
    // The reply to an unrelated request must not lift the cover while the platform is still busy
    // with the purchase.
    Network->SessionSend(VanePackage::Make("play", OrderKind::Once));
    AnswerWithoutNews();
    Frames();
    EXPECT_EQ(Shown.Covers, (std::vector<std::string>{"Purchasing..."}));
    Buyer->OnBought(Platform::Bought[0]);
    EXPECT_EQ(Shown.Covers.back(), "Processing purchase...");
    EXPECT_EQ(Sent("action", "val")->PostValues().Get("receipt"), "receipt");
    // Validation confirms the purchase, joins the messages with a line break, runs both callbacks
    // and lifts the covers.
    Answer(R"({"orderValidated":1,"orderMsgs":["A","B"]})");
    Frames();
    EXPECT_EQ(Platform::Confirmed.size(), 1u);
    EXPECT_EQ(Shown.Told, "Purchase: A\nB");
    EXPECT_EQ(Succeeded, 1);
    EXPECT_EQ(CalledBack, 1);
    EXPECT_EQ(Store->CurrentOrder, nullptr);
    EXPECT_TRUE(Shown.Covers.empty());
}

TEST_F(StoreTest, AFailedPurchaseLeavesTheWayFreeForTheNext) {
    Sell();
    // Each way breaks the purchase at a different step, from the server's first reply to the check
    // of the receipt. They run one after another on the same store, so anything one leaves behind
    // would block the next.
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"no order",
         [&] {
             Store->PurchaseIAP({}, 1);
             AnswerWithoutNews();
             Frames();
         }},
        {"unknown state",
         [&] {
             ExpectedLog::AllowExceptions(1);
             Store->PurchaseIAP({}, 1);
             Answer(R"({"order":{"ID":"o1","vendID":"g1","st":"odd"}})");
             Frames();
         }},
        {"refused",
         [&] {
             Store->PurchaseIAP({}, 1);
             Answer(R"({"error":"IAP","errortext":"No more"})");
             Frames();
         }},
        {"platform gone",
         [&] {
             Store->PurchaseIAP({}, 1);
             // The platform drops out after the order was requested and before it can be told to
             // buy.
             Platform::Ready = false;
             Answer(R"({"order":{"ID":"o1","vendID":"g1","st":"Active"}})");
             Frames();
             Platform::Ready = true;
         }},
        {"unknown product",
         [&] {
             Store->PurchaseIAP({}, 1);
             Answer(R"({"order":{"ID":"o1","vendID":"x","st":"Active"}})");
             Frames();
         }},
        {"cancelled",
         [&] {
             Order();
             Buyer->OnBuyFailed(Platform::Bought.back(), PurchaseService::Failure::Cancelled);
         }},
        {"signed out",
         [&] {
             Store->PurchaseIAP({}, 1);
             Answer(R"({"error":"SESSION"})");
             Frames();
             Network->SharedID = "ab12";
             Network->SharedKey = "00ff";
             // The session has ended, so the test signs in again; the next way could not order
             // otherwise.
             Connect();
         }},
        {"not genuine",
         [&] {
             Order();
             Buyer->OnBought(Platform::Bought.back());
             // A plain rejection is not confirmed to the platform, unlike one with rejectAction
             // "complete", which counts as settled.
             Answer(R"({"orderValidated":0})");
             Frames();
         }},
    };
    for (const auto& [name, fail] : ways) {
        fail();
        EXPECT_EQ(Store->CurrentOrder, nullptr) << name;
        EXPECT_TRUE(Shown.Covers.empty()) << name;
    }
    EXPECT_TRUE(Platform::Confirmed.empty());
    EXPECT_EQ(Succeeded + CalledBack, 0);
}

TEST_F(StoreTest, APurchaseWhoseAnswerIsLostIsNoFailure) {
    Sell();
    // After a lost answer the player's data is loaded again and the receipt is sent once more. By
    // then the server may have handed out the goods already and reject the receipt with
    // "complete"; this has to end like a success, with no message to the player.
    for (const char* settled :
         {R"({"orderValidated":1})", R"({"orderValidated":0,"rejectAction":"complete"})"}) {
        Order();
        Buyer->OnBought(Platform::Bought.back());
        Answer(R"({"error":"WWW"})");
        Frames();
        AnswerWithoutNews();  // the player's data, loaded again
        Frames();
        Answer(settled);
        Frames();
    }
    EXPECT_EQ(Shown.Told, "");
    EXPECT_EQ(Platform::Confirmed.size(), 2u);
    EXPECT_EQ(Succeeded, 2);
    EXPECT_EQ(CalledBack, 2);
}

TEST_F(StoreTest, APaidPurchaseIsValidatedUntilTheServerAnswers) {
    Sell();
    Order();
    Buyer->OnBought(Platform::Bought.back());
    // Counts how often a receipt was sent for validation, over the whole test.
    const auto proofs = [&] {
        return std::ranges::count_if(Connector->Sent, [](const PackagePointer& package) {
            return package->QueryValues().Get("action") == "val";
        });
    };
    for (int lost = 1; lost <= 5; ++lost) {
        ASSERT_EQ(proofs(), lost);
        Answer(R"({"error":"WWW"})");
        Frames();
        AnswerWithoutNews();  // the player's data, loaded again
        // The first loss is passed over in silence. From the second on the player is told that he
        // has paid, and his order is released while validation continues in the background.
        EXPECT_EQ(Shown.Told.starts_with("Purchase: You have paid"), lost > 1) << Shown.Told;
        if (lost == 2) {
            EXPECT_EQ(Store->CurrentOrder, nullptr) << "he can buy something else";
            EXPECT_TRUE(Shown.Covers.empty());
            Buyer->OnBought(Platform::Bought.back());  // the platform reports the purchase again
        }
        // Steps second by second until the next receipt goes out, for at most 30 seconds. Requests
        // for the player's full data are answered on the way, as they would otherwise hold up the
        // queue.
        for (int seconds = 0; seconds < 30 && proofs() == lost; ++seconds) {
            Frames(1, 1);
            if (Connector->Sent.back()->QueryValues().Get("a") == "fullinfo") AnswerWithoutNews();
        }
    }
    Answer(R"({"orderValidated":1,"orderMsgs":["100 gems"]})");
    Frames();
    EXPECT_EQ(Shown.Told, "Purchase: 100 gems");
    EXPECT_EQ(Platform::Confirmed.size(), 1u);
    // The order was released long ago, yet the product and the caller's callback must still be
    // known when the validation succeeds.
    EXPECT_EQ(Bought, 1) << "which its offer waits to hear";
    EXPECT_EQ(CalledBack, 1);
}

TEST_F(StoreTest, AfterAMinuteWithoutThePlatformAnotherPurchaseIsPossible) {
    Sell();
    Order();
    // While the first order is open, a second purchase sends nothing and shows no error banner.
    Store->PurchaseIAP({}, 2);
    EXPECT_EQ(Sent("prodid", "2"), nullptr);
    EXPECT_EQ(Shown.Banner, "");
    Frames(61, 1);
    EXPECT_TRUE(Shown.Covers.empty());
    Store->PurchaseIAP({}, 2);
    EXPECT_NE(Sent("prodid", "2"), nullptr);
    // The platform reports the first purchase late. It is validated and credited as product 1,
    // while the order for product 2 stays open.
    Buyer->OnBought(Platform::Bought.back());
    Answer(R"({"orderValidated":1})");
    Frames();
    EXPECT_EQ(Bought, 1);
    EXPECT_NE(Store->CurrentOrder, nullptr);
}

TEST_F(StoreTest, APurchaseWaitsForThePlayerWhoHasPaidIt) {
    Sell();
    Network->Username = "Ann";
    Order();
    // The purchase as the platform reports it at the next start.
    const PurchaseService::Purchase bought{0, "g1", "o1", "receipt"};
    Network->UserID = 56;
    Read(R"({"iap":{"OWN":{"a":["g1"]}}})");  // the new player has bought the same product
    // Emptied so that the check below sees only what the report causes.
    Connector->Sent.clear();
    // Nothing may be sent or confirmed under user 56. Owning the same product does not make the
    // purchase his, and confirming it would lose the goods for Ann, who paid.
    Buyer->OnBought(bought);
    EXPECT_TRUE(Connector->Sent.empty());
    EXPECT_TRUE(Platform::Confirmed.empty());

    Store->CurrentOrder = nullptr;
    Sell();
    Store->PurchaseIAP({}, 1);
    Answer(R"({"order":{"ID":"o2","prodID":1,"st":"active","vendID":"g1","dpl":"o2"}})");
    Frames();
    // The platform refuses because Ann's purchase is still open. The message names her, so that
    // the player knows who has to sign in, and his own order is released.
    Buyer->OnBuyFailed(Platform::Bought.back(), PurchaseService::Failure::Duplicate);
    EXPECT_NE(Shown.Told.find("Ann"), std::string::npos) << Shown.Told;
    EXPECT_EQ(Store->CurrentOrder, nullptr);

    Network->UserID = 55;
    Read(R"({"iap":{"OWN":{"a":[]}}})");
    // The payer is back, so the same report is now validated and confirmed.
    Buyer->OnBought(bought);
    ASSERT_NE(Sent("action", "val"), nullptr);
    Answer(R"({"orderValidated":1})");
    Frames();
    EXPECT_EQ(Platform::Confirmed.size(), 1u);
}

TEST_F(StoreTest, AnUnpaidOrderDoesNotClaimAnotherPlayersPurchase) {
    Sell();
    Order();
    Store->CurrentOrder = nullptr;  // the player's game has crashed
    Network->UserID = 56;
    Order();  // with the same payload
    // The payload also fits the order of user 55, but he never paid. The purchase must count as
    // that of user 56, who is ordering now, and be validated at once.
    Buyer->OnBought(Platform::Bought.back());
    EXPECT_NE(Sent("action", "val"), nullptr);
}

TEST_F(StoreTest, UnsettledPurchasesAreRequestedOnce) {
    // SetUp() leaves this counter alone, and it is static, so it has to be reset here.
    Platform::Asked = 0;
    for (int i = 0; i < 2; ++i) Sell();
    EXPECT_EQ(Platform::Asked, 1);
}

TEST_F(StoreTest, APurchaseOfAnEarlierRunIsSettledDuringAnotherOrder) {
    Sell();
    Order();
    // Product and payload differ from the open order o1, so this purchase is settled by itself and
    // the open order stays.
    Buyer->OnBought({0, "g2", "old", "old receipt"});
    Answer(R"({"orderValidated":0,"rejectAction":"complete"})");
    Frames();
    EXPECT_EQ(Platform::Confirmed.size(), 1u);
    EXPECT_NE(Store->CurrentOrder, nullptr);
    EXPECT_EQ(Shown.Told, "") << "he has it already";
    Read(R"({"iap":{"OWN":{"a":["g2"]}}})");
    const size_t sent = Connector->Sent.size();
    // The server has already listed g2 as owned by this player, so the purchase is confirmed
    // without asking again.
    Buyer->OnBought({0, "g2", "old", "old receipt"});
    EXPECT_EQ(Connector->Sent.size(), sent);
    EXPECT_EQ(Platform::Confirmed.size(), 2u);
}

}  // namespace
