/*
 * Checks how a shop shelf sells cards: taps select and buy, the client changes stock, gold and
 * owned cards at once, and the purchase goes out later through BuyCardCallback. The fixture
 * collects those purchases in Sent instead of sending them, so a test plays the server itself by
 * calling CardBought or CardBoughtError. Time passes only through Frames, which decides whether
 * taps end up in one purchase.
 */
#include "ShopTest.h"
#include "cards/face/GUICardTextContent.h"
#include "engine/ui/Label.h"
#include "foundation/scene/UtilScene.h"
#include "gui/boxes/MessageBox.h"
#include "gui/buttons/GUIButton.h"
#include "screens/shared/Offers.h"
#include "screens/shared/PriceTag.h"

namespace {

struct Money : Offers {
    std::string Missing{};
    // Keeps the full price, not the part that is missing: a card for 101 gold gives "101 Gold"
    // though the player lacks only 1.
    bool ShowMissingMoney(MoneyType money, int32_t price, const StoreLists*) override {
        Missing = fmt::format("{} {}", price, engine::EnumName(money));
        return true;
    }
};

}  // namespace

class StoreListsTest : public ShopTest {
  protected:
    void SetUp() override {
        ShopTest::SetUp();
        Load(R"(<widget name="Shop">
            <StoreLists CardLists="Shelf" ShopContent="." PriceTagTemplate="template:screens/shared/PriceTag" BuyButtonTemplate="template:screens/shared/BuyButton"/>
            <widget name="Shelf"><GUICardList ListIdentifier="G" ListItemTemplate="template:cards/widget/GUICard" CardAnimateLevel="NoFloat"/></widget>
        </widget>)");
        Shop = engine::Object::FindActive("Shop")->Get<StoreLists>();
        Shelf = engine::Object::FindActive("Shelf")->Get<GUICardList>();
        Shop->BuyCardCallback = [this](const auto& purchase) { Sent.push_back(purchase); };
    }
    void Offer(const StoreLists::Cards& cards) { Shop->SetCardsOnList("G", cards); }
    // The first tap selects the card and the second one buys it. On a card that is already
    // selected, both taps would buy.
    void Buy(int slot) {
        Tap(*Shelf, slot);
        Tap(*Shelf, slot);
    }

    engine::Ref<StoreLists> Shop{};
    engine::Ref<GUICardList> Shelf{};
    std::vector<StoreLists::Purchase> Sent{};
};

TEST_F(StoreListsTest, QuickTapsAreOnePurchaseWhichARefusalTakesBackWhole) {
    const auto potion = Potion(7, 0, 5, 10);
    potion->SetPurchaseAmountPerBuy(2);
    Offer({potion});
    Tap(*Shelf, 0);
    EXPECT_EQ(Campaign->Gold, 100) << "the first tap only selects";
    // Pauses of five frames are short enough for the three taps to stay one purchase. The price is
    // for a whole buy of two cards: stock 5 - 3 = 2, gold 100 - 3 * 10 = 70, and 3 * 2 = 6 cards
    // owned.
    for (int i = 0; i < 3; ++i) {
        Tap(*Shelf, 0);
        Frames(5);
    }
    EXPECT_EQ(potion->Number, 2);
    EXPECT_EQ(Campaign->Gold, 70);
    EXPECT_EQ(Owned(7), 6);
    EXPECT_TRUE(Sent.empty());
    Shop->Host().SetActive(false);  // the player leaves the shop: the purchase is still sent
    Frames(8);
    ASSERT_EQ(Sent.size(), 1U);
    EXPECT_EQ(Sent[0]->NumberBought, 3);

    // Refusing the one purchase undoes all three taps: 3 in stock, 30 gold and 6 cards.
    Shop->CardBoughtError(*Sent[0]->Package, Sent[0]);
    EXPECT_EQ(potion->Number, 5);
    EXPECT_EQ(Campaign->Gold, 100);
    EXPECT_EQ(Owned(7), 0);
}

TEST_F(StoreListsTest, TheBuyButtonDoesNotCoverTheStock) {
    Offer({Potion(7, 0, 5, 10)});
    Frames(2);
    Tap(*Shelf, 0);
    Frames(120);  // the card has grown
    const engine::Object& left = Shelf->GetCards()[0]->NumberDeck->Host();
    const engine::Object* buy = engine::Object::FindActive("BuyButton/Banner");
    ASSERT_TRUE(buy && left.IsActiveInTree());
    const float apart = buy->Transform().Position().y - left.Transform().Position().y;
    // More than half the height of the banner must lie between the two positions, or the banner
    // would reach down to the number.
    EXPECT_GT(apart, buy->Rect()->Size().y / 2) << "it covers the number";
}

TEST_F(StoreListsTest, TheStockStandsAboveATitleOfTwoLines) {
    const auto potion = Potion(7, 0, 5, 10);
    potion->Name = "Ferryman's Broth";
    Offer({potion});
    Frames(2);
    const GUICard& card = *Shelf->GetCards()[0];
    const engine::Object& plate = *card.CurrentTextContent()->Title->Host().Parent();
    // Without this the title might fit on one line, and the check below would pass without testing
    // the tall plate.
    ASSERT_GT(plate.Rect()->Size().y, 100) << "two lines";
    const engine::Rect number = Util::PixelsOf(card.NumberDeck->Host());  // the digits fill 70% of its height
    // Digits that fill 70% of the height leave 15% free below them, so their lower edge is 0.15 of
    // the height above Min.y.
    EXPECT_GT(number.Min.y + 0.15F * number.Size.y, Util::PixelsOf(plate).Max().y);
}

TEST_F(StoreListsTest, TheLastCopyIsSentAtOnceAndCanNotBeBoughtAgain) {
    Offer({Potion(7, 0, 1, 10), Potion(8, 1, -1, 10)});
    // No frame runs before the check of Sent: a purchase that empties the stock does not wait for
    // more taps. The third tap finds nothing to buy, so gold stays at 90.
    Buy(0);
    Tap(*Shelf, 0);
    EXPECT_EQ(Sent.size(), 1U);
    EXPECT_EQ(Campaign->Gold, 90);
    EXPECT_FALSE(Shelf->GetCard(7)->Enabled());
    Buy(1);
    // A stock of -1 does not run down when a card is bought, and no number is shown for it.
    EXPECT_EQ(Shelf->GetCard(8)->Card->Number, -1);
    EXPECT_FALSE(Shelf->GetCard(8)->NumberDeck->Host().IsActive());
}

TEST_F(StoreListsTest, MissingMoneyIsReported) {
    Money money;
    Offers::Use(&money);
    Offer({Potion(7, 0, 3, 101), Potion(8, 1, 3, 5)});
    Buy(0);
    EXPECT_EQ(money.Missing, "101 Gold");
    // The local object must be forgotten before it goes out of scope. From here on nobody takes
    // the report, so the next tap opens a message box instead.
    Offers::Forget(money);
    Tap(*Shelf, 0);
    EXPECT_EQ(MessageBox::Instance->Title->Text(), "Short on Gold!") << "nobody offers him any";
    EXPECT_EQ(Campaign->Gold, 100);
    // The selection left by slot 0 has to go first, or the last check could not show that a tap
    // selects nothing while AllowBuying is false.
    Shop->ClearSelection();
    Shop->AllowBuying = false;
    Buy(1);
    EXPECT_FALSE(Shop->CurrentSelection());
}

TEST_F(StoreListsTest, ARefilledShelfKeepsTheSelectionOfTheSameOfferOnly) {
    Offer({Potion(7, 0, 2, 10)});
    Tap(*Shelf, 0);
    // The first offer differs from the selected one in its card, the second differs from the first
    // only in its price. Either is enough to drop the selection, so that a tap can't buy something
    // the player has not looked at.
    for (const auto& other : {Potion(8, 0, 2, 10), Potion(8, 0, 2, 90)}) {
        Offer({other});  // in the same widget
        Tap(*Shelf, 0);
        EXPECT_EQ(Campaign->Gold, 100);
        EXPECT_EQ(Shop->CurrentSelection(), Shelf->GetCard(8)) << "the tap has selected it";
    }
    // Card 8 for 90 gold is a new object but the same offer, so it is still selected and a single
    // tap buys it: 100 - 90 = 10.
    Offer({Potion(8, 0, 2, 90), Potion(7, 1, 2, 10)});
    Tap(*Shelf, 0);
    EXPECT_EQ(Campaign->Gold, 10);
}

// The server may send its stock and the player's money before it gets a purchase.
TEST_F(StoreListsTest, NewStockIsReducedByUnansweredPurchases) {
    // Each call puts a new card object on the shelf, as a fresh list from the server would.
    const auto told = [this](int32_t stock) {
        const auto potion = Potion(7, 0, stock, 10);
        Offer({potion});
        return potion;
    };
    told(5);
    Buy(0);
    Tap(*Shelf, 0);
    EXPECT_EQ(told(5)->Number, 3) << "two wait for more taps";
    Shop->SendWaiting();
    ASSERT_EQ(Sent.size(), 1U);
    const auto newest = told(5);
    EXPECT_EQ(newest->Number, 3) << "they are under way";
    // Taking the two unanswered purchases from a stock of 1 would give -1, the number of a stock
    // that never runs down. The told number is kept instead.
    EXPECT_EQ(told(1)->Number, 1) << "it will refuse them";

    // The client had counted down to 100 - 20 = 80 gold. Once the server has told 55, the refusal
    // must not add the 20 again, which would give 75.
    Campaign->UpdateFromJSON(engine::Json::Parse(R"({"gold":55})"), false);
    Shop->CardBoughtError(*Sent[0]->Package, Sent[0]);
    EXPECT_EQ(newest->Number, 5);
    EXPECT_EQ(Campaign->Gold, 55) << "the true amount, told since";
    EXPECT_EQ(Owned(7), 0);
}

// The stock in the answer to a purchase does not count a purchase that was not sent yet.
TEST_F(StoreListsTest, PurchasesFromTwoPlacesGoOneAfterTheOther) {
    const auto first = Potion(7, 0, 9, 10), second = Potion(8, 1, 9, 10);
    Offer({first, second});
    // Buying is blocked as soon as a purchase leaves, so the one from slot 1 has to wait until the
    // test allows it again.
    Shop->BuyCardCallback = [this](const auto& purchase) {
        Sent.push_back(purchase);
        Shop->AllowBuying = false;
    };
    Buy(0);
    Frames(3);
    Buy(1);
    Frames(20);
    EXPECT_EQ(Sent.size(), 1U);
    Shop->CardBought("G", 0, {Potion(7, 0, 8, 10), Potion(8, 1, 9, 10)});
    // The answer says 9 for slot 1, but one unit is bought and not yet sent, so the card shows 9 -
    // 1 = 8.
    EXPECT_EQ(second->Number, 8);
    Shop->AllowBuying = true;
    Frames();
    ASSERT_EQ(Sent.size(), 2U);
    EXPECT_EQ(Sent[1]->SlotID, 1);

    // The callback has blocked buying again when the second purchase left.
    Shop->AllowBuying = true;
    Buy(0);
    Shop->TakeBackWaiting();
    Frames(20);
    EXPECT_EQ(Sent.size(), 2U);
    // Two purchases of 10 gold were sent. The third was taken back before it left, so its gold has
    // returned.
    EXPECT_EQ(Campaign->Gold, 80);
}

TEST_F(StoreListsTest, ACardOfNoUseIsSoldOnlyAfterAQuestion) {
    const auto sword = Potion(7, 0, 1, 10), ally = Potion(8, 1, 1, 10);
    sword->MainType = CardMainType::Equipment;
    sword->Class = HeroClass::Archer;
    ally->MainType = CardMainType::War;
    ally->SubType = CardSubType::Ally;
    Offer({sword, ally});
    Buy(0);
    EXPECT_EQ(MessageBox::Instance->Title->Text(), "Card Class");
    // A click beside the question declines it. The card stays selected, so one more tap is enough
    // to ask again.
    MessageBox::Instance->ClickScreen();
    EXPECT_TRUE(Sent.empty());
    Tap(*Shelf, 0);
    MessageBox::Instance->ClickOK();
    EXPECT_EQ(Sent.size(), 1U);
    Frames(40);
    Buy(1);
    EXPECT_EQ(MessageBox::Instance->Title->Text(), "War Ally");
}

TEST_F(StoreListsTest, ARefilledShelfDoesNotOfferADefenceThatThePlayerHas) {
    const auto keep = [] {
        const auto card = Potion(7, 0, 1, 10);
        card->MainType = CardMainType::War;
        return card;
    };
    Offer({keep()});
    EXPECT_TRUE(Shelf->GetCard(7)->Button->IsInteractable());
    Buy(0);
    Frames(40);
    Shop->CardBought("G", 0, {keep()});
    ASSERT_EQ(Owned(7), 1);
    // Refilled twice, because the button must stay off on a card object that replaces one whose
    // button was already off.
    for (int i = 0; i < 2; ++i) {
        Offer({keep()});
        EXPECT_FALSE(Shelf->GetCard(7)->Button->IsInteractable());
    }
}

TEST_F(StoreListsTest, PricesAreGreyWhenNothingIsLeft) {
    // Both prices are far above the player's 100 gold, so grey can only come from the stock of 0,
    // not from missing money.
    Offer({Potion(7, 0, 2, 12500), Potion(8, 1, 0, 12500)});
    const auto price = [&](int id) {
        const auto& tag = dynamic_cast<const PriceTag&>(*Shelf->GetCard(id)->Price);
        EXPECT_TRUE(tag.PriceGold->Host().IsActiveInTree());
        EXPECT_FALSE(tag.PriceGems->Host().IsActiveInTree());
        return tag.PriceGold->Text();
    };
    EXPECT_EQ(price(7), "12.500");
    EXPECT_EQ(price(8), "<#393939>12.500</color>");
    EXPECT_EQ(Shelf->GetCard(7)->NumberDeck->Text(), "x 2");
}
