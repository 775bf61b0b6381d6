/*
 * Checks how JSON entries become cards, crates, packs and store shelves, and how rewards given
 * ahead are taken back. CreateCardFromReward() turns an entry into a card, AwardRewardCard() books
 * it on the campaign, and a rollback of the claim's package undoes the booking.
 */
#include "state/cards/HeroCard.h"
#include "state/cards/ServerCardCrate.h"
#include "state/rules/PackInfo.h"
#include "state/store/ServerStore.h"
#include "state/upward/CurrencyBar.h"
#include "support/CardTexts.h"
#include "support/Hub.h"

namespace {

class RewardTest : public HubTest {
  protected:
    static std::shared_ptr<ServerCard> Reward(const std::string& json) {
        return ServerCard::CreateCardFromReward(engine::Json::Parse(json));
    }
};

TEST_F(RewardTest, EveryKindOfRewardIsACard) {
    using Type = ServerCard::CardType;
    // The amount of goldw comes from n, so 3 and not 7. A random entry of an unknown type still
    // becomes a gold card, with 666 as its amount.
    struct {
        const char* Entry;
        Type CardType;
        const char* Name;
        int32_t Amount;
    } cases[] = {
        {R"({"t":"gems","v":50})", Type::Gems, "Pouch of Gems", 50},
        {R"({"t":"gold","v":20})", Type::Gold, "", 20},
        {R"({"t":"goldw","v":7,"n":3})", Type::WarToken, "", 3},
        {R"({"t":"hero","d":{"n":"Mira"}})", Type::Hero, "Mira", 0},
        {R"({"t":"crate","d":{"n":"Chest"}})", Type::Crate, "Chest", 0},
        {R"({"t":"random","d":{"t":"classGem"}})", Type::ResourceCraft, "", 0},
        {R"({"t":"random","d":{"t":"thing"}})", Type::Gold, "", 666},
        {R"({"t":"merchant"})", Type::Merchant, "", 0},
    };
    for (const auto& c : cases) {
        const auto card = Reward(c.Entry);
        ASSERT_TRUE(card) << c.Entry;
        EXPECT_EQ(card->Type, c.CardType) << c.Entry;
        EXPECT_EQ(card->Name, c.Name);
        EXPECT_EQ(card->TextNumberValue, c.Amount);
        // The number shown on a card is separate from the number owned, which stays 0 unless the
        // entry has an a.
        EXPECT_EQ(card->Number, 0);
    }
    EXPECT_EQ(Reward(R"({"t":"random","d":{"t":"gear","r":3}})")->Text,
              "Random piece of <b>Epic</b> equipment.");
    EXPECT_EQ(Reward(R"({"t":"pack","tt":"eq"})")->Text, "eq");
    // An unknown kind yields no card, so callers have to expect null.
    EXPECT_FALSE(Reward(R"({"t":"luck","a":1})"));
}

TEST_F(RewardTest, AnEntryTellsAmountPriceAndChance) {
    const std::string bolt = Bolt;
    // Here a becomes the number owned, n the number shown, the second element of c the price, o
    // the odds and rCard the replacement card.
    const auto card = Reward(R"({"t":"card","d":")" + bolt +
                             R"(","a":2,"n":3,"c":["G",40],"o":0.5,"rCard":")" + bolt + "\"}");
    EXPECT_EQ(card->Name, "Bolt");
    EXPECT_EQ(card->Number, 2);
    EXPECT_EQ(card->TextNumberValue, 3);
    EXPECT_EQ(card->NumberString, "3");
    EXPECT_EQ(card->Price(), 40);
    EXPECT_EQ(card->Odds, 0.5f);
    EXPECT_EQ(card->ReplaceCard->Name, "Bolt");
}

TEST_F(RewardTest, ARefusalTakesBackRewardsThatWereGivenAhead) {
    // Adds up only the gold the bar is told of. The amounts are optional, and a missing one counts
    // as 0.
    struct Bar : CurrencyBar {
        void AddCurrencies(const Amounts& amounts) override { Gold += amounts.Gold.value_or(0); }
        int Gold = 0;
    } bar;
    CurrencyBar::Use(&bar);
    NetRollback::Use(Campaign);
    // All awards below are recorded on this one package, so a single rollback has to undo every
    // one of them.
    const PackagePointer claim = VanePackage::Make("play", OrderKind::Once);
    for (const std::string& entry :
         {std::string(R"({"t":"gold","v":60,"a":1})"), std::string(R"({"t":"gold","v":40,"a":1})"),
          std::string(R"({"t":"gems","v":5})"), std::string(R"({"t":"goldw","v":6})"),
          R"({"t":"card","d":")" + std::string(Bolt) + R"(","n":2})", std::string(R"({"t":"merchant"})")}) {
        const auto card = Reward(entry);
        Campaign->AwardRewardCard(*card, claim.get());
        EXPECT_EQ(card->Number, 0);
    }
    const auto has = [&] {
        return std::array{Campaign->Gold, Campaign->Gold2, Campaign->GoldWar,
                          Campaign->GetCard(101, true)->Number};
    };
    // The two gold entries add up to 60 + 40 = 100. Gems go to Gold2, goldw to GoldWar, and the
    // merchant adds nothing here.
    EXPECT_EQ(has(), (std::array{100, 5, 6, 2}));
    EXPECT_EQ(bar.Gold, 100);
    claim->DoRollback();
    EXPECT_EQ(has(), (std::array{0, 0, 0, 0}));
    // Without a package the award is booked all the same, only with nothing to roll it back.
    Campaign->AwardRewardCard(*Reward(R"({"t":"gold","v":1})"), nullptr);
    EXPECT_EQ(Campaign->Gold, 1);
    NetRollback::Use(nullptr);
    // The bar is a local variable, so it must be unregistered before the test returns.
    CurrencyBar::Use(nullptr);
}

TEST_F(RewardTest, AMerchantBringsHisShelves) {
    auto& store = Hub->Host().Add<ServerStore>();
    // The merchant's stock is delivered through this pointer, so it has to be set before the
    // reward is read.
    Hub->ServerStore = &store;
    Reward(R"({"t":"merchant","s":{"cards":{"G":[{"t":"pack","tt":"eq"}]},"rcost":{"G":5}}})");
    EXPECT_EQ(store.RefreshCostGeneral, 5);
    EXPECT_EQ(store.StoreCards.size(), 1u);
}

TEST_F(RewardTest, CratesHoldSlotsOfCards) {
    ServerCardCrate crate(ServerCard::CardType::Crate);
    crate.ReadJSON(
        engine::Json::Parse(R"({"n":"Chest","show":"pack","c":[[{"t":"gold","v":5},{"t":"luck"}],[]]})"));
    EXPECT_EQ(crate.MainType, CardMainType::Pack);
    EXPECT_TRUE(crate.ShowAsPack);
    EXPECT_EQ(crate.SlotMultiplier, 1);
    // The unknown luck entry is dropped from its slot, but the empty second slot stays, because
    // slots keep their positions.
    ASSERT_EQ(crate.Contents.size(), 2u);
    EXPECT_EQ(crate.Contents[0].size(), 1u);
    // The comparison with "pack" is case-sensitive. As this entry has no c, the earlier contents
    // are cleared rather than kept.
    crate.ReadJSON(engine::Json::Parse(R"({"show":"Pack","multi":3})"));
    EXPECT_FALSE(crate.ShowAsPack);
    EXPECT_EQ(crate.SlotMultiplier, 3);
    EXPECT_TRUE(crate.Contents.empty());
}

TEST_F(RewardTest, PacksTellTheirRates) {
    PackInfo pack("eq",
                  engine::Json::Parse(
                      R"({"name":"Gear","cards":5,"type":"equip","rates":{"1":"12.5"},"streak":{"3":10}})"));
    EXPECT_EQ(pack.ID, "eq");
    EXPECT_EQ(pack.CardType, CardMainType::Equipment);
    EXPECT_EQ(pack.Rates.Get("1"), "12.5");
    EXPECT_EQ(pack.Streaks.Get("3"), 10);
    pack.UpdateStreaksUsers(engine::Json::Parse(R"({"3":4})"));
    EXPECT_EQ(pack.StreaksUser.Get("3"), 4);
    // Type names are case-sensitive too: "Equip" gives NA instead of keeping the old type. The
    // streaks are missing from this update and stay.
    pack.UpdateFromJSON(engine::Json::Parse(R"({"type":"Equip"})"));
    EXPECT_EQ(pack.CardType, CardMainType::NA);
    EXPECT_EQ(pack.Streaks.Get("3"), 10);
}

}  // namespace
