/*
 * Plays several runs of a game against one purchase service and checks what the listener hears. A
 * Buyer collects the reports, which come during frames of the World and not inside Buy. A purchase
 * comes again after each restart until it is confirmed. A second test covers the device id and the
 * links that are refused.
 */
#include "engine/core/World.h"
#include "engine/device/Device.h"
#include "engine/device/Purchases.h"

#include <gtest/gtest.h>

namespace {

using namespace engine;

struct Buyer : PurchaseService::Listener {
    std::vector<PurchaseService::Purchase> Bought{};
    int Ready = 0, Failed = 0;
    void OnStoreReady(bool) override { ++Ready; }
    void OnBought(const PurchaseService::Purchase& purchase) override { Bought.push_back(purchase); }
    void OnBuyFailed(const PurchaseService::Purchase&, PurchaseService::Failure) override { ++Failed; }
    void OnRestored(bool) override {}
};

TEST(Device, UnconfirmedPurchasesComeAgainInTheNextRun) {
    Buyer buyer;
    // Stands for a new run. The listener is set before Initialise, and one frame passes so that
    // purchases left from the run before can be reported.
    const auto start = [&] {
        PurchaseService::Use(nullptr);
        PurchaseService::Instance().SetListener(&buyer);
        PurchaseService::Instance().Initialise({{"gems_100"}});
        World::Instance().Frame(0.1);
    };
    start();
    const uint64_t handle = PurchaseService::Instance().Buy("gems_100", "order 7");
    // This product is not in the list given to Initialise, so it accounts for the one failure
    // below.
    PurchaseService::Instance().Buy("unknown", "");
    EXPECT_TRUE(buyer.Bought.empty());
    World::Instance().Frame(0.1);
    ASSERT_EQ(buyer.Bought.size(), 1u);
    EXPECT_EQ(buyer.Bought[0].Handle, handle);
    EXPECT_EQ(buyer.Failed, 1);
    start();
    // a second call in the same run only adds products
    PurchaseService::Instance().Initialise({{"gems_200"}});
    World::Instance().Frame(0.1);
    EXPECT_TRUE(PurchaseService::Instance().PriceOf("gems_200").Available);
    // Buy was not called again: the second entry is the first order, and its payload has lasted
    // through the restart.
    ASSERT_EQ(buyer.Bought.size(), 2u);
    EXPECT_EQ(buyer.Bought[1].Payload, "order 7");
    PurchaseService::Instance().Confirm(buyer.Bought[1]);
    start();
    EXPECT_EQ(buyer.Bought.size(), 2u);
    PurchaseService::Use(nullptr);
}

TEST(Device, KeepsItsIdAndOpensWebAddressesOnly) {
    EXPECT_EQ(Device::Id().size(), 32u);
    EXPECT_EQ(Device::Id(), Device::Id());
    // The last address has a blank in front, so a check that trims it first would fail here.
    for (const char* address : {"file:///etc/passwd", "javascript:x", "", "ftp://x", " http://x"})
        EXPECT_FALSE(Device::OpenLink(address));
}

}  // namespace
