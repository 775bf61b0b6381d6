/*
 * Checks the shop panel: buying from a shelf, restocking it, and the countdown. Stock places a
 * card on the first shelf and raises StoreUpdated, through which the panel learns of it. The first
 * tap on a card selects it and each further tap buys one, with the gold gone at once. The
 * purchases are gathered into one request, which must go out before the player leaves for long,
 * the game pauses or new stock is asked for.
 */
#include "../shared/Platform.h"
#include "../shared/ShopTest.h"
#include "engine/ui/Label.h"
#include "engine/ui/PointerEvents.h"
#include "gui/buttons/GUIButton.h"
#include "screens/campaign/PanelStoreParent.h"
#include "screens/shared/Offers.h"
#include "screens/shared/PackCards.h"

namespace {

class PanelStoreParentTest : public ShopTest {
  protected:
    void SetUp() override {
        ShopTest::SetUp();
        Store = &Platform::AddStore(*Hub);
        Load(
            R"(<use template="screens/shared/PackCards"/><use template="screens/campaign/PanelStoreParent"/>)");
        Connect();
        // The goods are there before the panel is shown. Of this potion 12 lie on the shelf, at 5
        // gold each.
        Stock(Potion(7, 0, 12, 5));
        Panel().Show();
        Frames(10);
    }
    static PanelStoreParent& Panel() { return *PanelStoreParent::Instance; }
    void Stock(const std::shared_ptr<ServerCard>& card) const {
        // 3725 seconds are 1 hour, 2 minutes and 5 seconds. The restock costs are 5 for "G" and 20
        // for "W".
        Store->UpdateFromJSON(engine::Json::Parse(R"({"refresh":3725,"rcost":{"G":5,"W":20}})"));
        Store->StoreCards.Set("G", {card});
        Store->StoreUpdated.Raise();
    }
    static GUICardList& Shelf() { return *Panel().StoreLists->CardLists[0]; }
    static void TapShelf(int times) {
        for (int i = 0; i < times; ++i) Tap(Shelf(), 0);
    }
    size_t Requests() const { return Connector->Sent.size(); }

    Platform Device{};
    ServerStore* Store = nullptr;
};

TEST_F(PanelStoreParentTest, TheShelfWithTheSelectedCardLiesOverTheOthers) {
    GUICardList& lower = *Panel().StoreLists->CardLists[1];
    Store->StoreCards.Set("GE", {Potion(8, 0, 12, 5)});
    Store->StoreUpdated.Raise();
    Frames(5);
    // The first shelf comes up twice, so it also has to rise again after the other was on top.
    for (GUICardList* shelf : {&Shelf(), &lower, &Shelf()}) {
        const GUICardList& other = shelf == &lower ? Shelf() : lower;
        Tap(*shelf, 0);
        EXPECT_GT(shelf->Host().SiblingIndex(), other.Host().SiblingIndex());
        // However far a shelf rises, it stays below the shade that covers the goods during a
        // restock.
        EXPECT_LT(shelf->Host().SiblingIndex(), Panel().RefreshShadeGeneral->SiblingIndex());
    }
}

TEST_F(PanelStoreParentTest, ManyTapsAreOneRequestAlsoWhenThePlayerLeaves) {
    const size_t before = Requests();
    // One tap to select and ten to buy: 10 pieces at 5 gold take the 100 gold down to 50.
    TapShelf(1 + 10);
    Panel().Hide();
    Frames(15);
    ASSERT_EQ(Requests(), before + 1);
    const auto& query = Sent("type", "Buy")->QueryValues();
    // List "G", slot 0, and the sum of all ten taps as the number.
    EXPECT_EQ(query.Get("li") + query.Get("slot") + " " + query.Get("number"), "G0 10");
    EXPECT_EQ(Campaign->Gold, 50);
    Answer(R"({"error":"STORE"})");
    Frames();
    EXPECT_EQ(Campaign->Gold, 100);
    EXPECT_EQ(Owned(7), 0);
    EXPECT_EQ(Sent("a", "storeupdate"), Connector->Sent.back().get()) << "other goods may lie there by now";
}

TEST_F(PanelStoreParentTest, PurchasesAreSentBeforeNewStockIsAskedFor) {
    TapShelf(3);
    Store->RefreshStore();
    // Three taps are two purchases. They go out first, and the request for new stock waits until
    // they are answered, because the slot may hold other goods afterwards.
    EXPECT_EQ(Connector->Sent.back()->QueryValues().Get("number"), "2");
    Answer(R"({"storeaction":{"li":"G","slot":0}})");
    Frames();
    EXPECT_EQ(Connector->Sent.back()->QueryValues().Get("a"), "storeupdate");
}

TEST_F(PanelStoreParentTest, PurchasesAreSentBeforeAPause) {
    TapShelf(3);
    // Leaving and five frames are not yet relied on to send anything; the pause has to do it at
    // the latest.
    Panel().Hide();
    Frames(5);
    engine::World::Instance().TellPaused(true);
    Frames();
    ASSERT_NE(Sent("type", "Buy"), nullptr);
}

TEST_F(PanelStoreParentTest, NewStockIsReducedByPurchasesUnderWay) {
    TapShelf(3);
    Panel().Hide();
    Frames(5);
    Stock(Potion(7, 0, 12, 5));  // with the reply to another request
    // The server's 12 do not yet include the two purchases on their way, so 10 are left to buy.
    EXPECT_EQ(Store->StoreCards.Get("G")[0]->Number, 10);
}

TEST_F(PanelStoreParentTest, ASecondTapDoesNotRestockAShelfBeforeTheServerAnswers) {
    struct Money : Offers {
        // The assignment is meant: it notes whether gems were missing and returns the same value.
        bool ShowMissingMoney(MoneyType money, int32_t, const StoreLists*) override {
            return IsAsked = money == MoneyType::Gem;
        }
        bool IsAsked = false;
    } money;
    Offers::Use(&money);
    const size_t before = Requests();
    Panel().ClickRefresh("W");
    EXPECT_TRUE(money.IsAsked) << "he has 10 gems";
    // `money` lives on this stack, so it is withdrawn as soon as it has served.
    Offers::Forget(money);
    Panel().ClickRefresh("G");
    Panel().ClickRefresh("G");
    // Two clicks on "G" make one request, and the click on "W" made none, since 20 gems were
    // needed.
    EXPECT_EQ(Requests(), before + 1);
    EXPECT_TRUE(Panel().RefreshShadeGeneral->IsActive());
    EXPECT_FALSE(Panel().RefreshButtonGeneral->IsInteractable());
    Answer(R"({"error":"STORE"})");
    Frames();
    EXPECT_TRUE(Panel().RefreshButtonGeneral->IsInteractable());
    EXPECT_FALSE(Panel().RefreshShadeGeneral->IsActive());
}

TEST_F(PanelStoreParentTest, RestockIgnoresTapsRightAfterNewStockCame) {
    const engine::Object& button = Panel().RefreshButtonGeneral->Host();
    // The centre of the button in world coordinates serves as the place of a tap.
    const glm::vec2 at(button.Transform().ToWorld({button.Rect()->Local().Center(), 0}));
    // The fixture has just stocked the shelf, so the time in which taps are ignored has to run out
    // first.
    Frames(100);
    EXPECT_FALSE(engine::Pointer::IsTooSoon(at));
    Stock(Potion(7, 0, 11, 5));
    EXPECT_FALSE(engine::Pointer::IsTooSoon(at)) << "somebody has bought one";
    // Another card means new stock, and a tap meant for the old goods could hit the button. One
    // piece less of the same card, as above, does not count as new.
    Stock(Potion(9, 0, 12, 5));
    EXPECT_TRUE(engine::Pointer::IsTooSoon(at));
    Frames(100);
    EXPECT_FALSE(engine::Pointer::IsTooSoon(at));
}

TEST_F(PanelStoreParentTest, APackWithoutCardsDoesNotWaitForEver) {
    for (const char* answer :
         {R"({"storeaction":{"li":"G"}})", R"({"storeaction":{"li":"G","pack":"cp"}})"}) {
        const auto pack = Potion(0, 0, 1, 5);
        // The goods start as a potion and are turned into a pack, whose box opens with the
        // purchase.
        pack->MainType = CardMainType::Pack;
        Stock(pack);
        TapShelf(2);
        EXPECT_TRUE(PackCards::Instance->Host().IsActive());
        Answer(answer);
        Frames(2);
        EXPECT_FALSE(PackCards::Instance->Host().IsActive());
    }
}

TEST_F(PanelStoreParentTest, TheCountdownShowsWhileTheStockIsKnown) {
    Panel().OnTimerEachSecond();
    // The text is compared up to "01:0", so the seconds that have passed since 01:02:05 do not
    // matter.
    EXPECT_TRUE(Panel().RefreshTimer->Text().starts_with("<size=-10>Shop Restock</size>\n01:0"));
    Store->RefreshStore();
    Panel().OnTimerEachSecond();
    // Once new stock is asked for, the old time says nothing any more and the countdown hides
    // until it is known again.
    EXPECT_FALSE(Panel().RefreshTimer->Host().IsActive());
}

}  // namespace
