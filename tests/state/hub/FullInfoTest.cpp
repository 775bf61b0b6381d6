// How the client's records store what the server sends after the sign-in.
#include "engine/core/World.h"
#include "engine/data/Files.h"
#include "net/connector/VaneConnectorHTTP.h"
#include "net/session/VaneNetwork.h"
#include "state/campaign/ConsumeConsumable.h"
#include "state/campaign/ServerArea.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerCard.h"
#include "state/cards/ServerHero.h"
#include "state/crafting/ServerCrafting.h"
#include "state/crafting/ServerRecipes.h"
#include "state/hub/GameManager.h"
#include "state/player/ServerUser.h"
#include "state/quests/ServerQuestEvent.h"
#include "state/quests/ServerQuests.h"
#include "state/rules/PackInfo.h"
#include "state/rules/ServerRules.h"
#include "state/store/ServerStore.h"
#include "state/war/ServerWar.h"
#include "support/ExpectedLog.h"
#include "support/LocalServer.h"
#include "support/Riches.h"
#include "support/Until.h"

#include <random>

namespace {

// Gives each test a local server, a signed-in player and a hub whose records are filled. The
// network sits on one object, the hub and its records on another. Both end with the reset of the
// World in TearDown, so the pointers must not be used after it.
class FullInfoTest : public testing::Test {
  protected:
    void SetUp() override {
        VaneNetwork::UsedBehaviour = LoginBehaviourType::autoLogin;
        // Has to be set before the sign-in, or the first request would go to another address.
        VaneConnector::OverrideAddress = Server.Url();
        engine::Object& object = engine::Object::Create("Network");
        // The object stays inactive until its parts are connected, so that whatever runs on
        // activation finds the connector. The same holds for the records below.
        object.SetActive(false);
        Network = &object.Add<VaneNetwork>();
        Network->Connector = &object.Add<VaneConnectorHTTP>();
        object.SetActive(true);
        engine::Object& records = engine::Object::Create("Player");
        records.SetActive(false);
        Hub = &records.Add<Quillvane::GameManager>();
        Hub->ServerCampaign = &records.Add<ServerCampaign>();
        Hub->ServerQuests = &records.Add<ServerQuests>();
        Hub->ServerStore = &records.Add<ServerStore>();
        Hub->ServerCrafting = &records.Add<ServerCrafting>();
        Hub->ServerWar = &records.Add<ServerWar>();
        records.SetActive(true);
        Network->SignIn.GooglePlay_LoginByDevice();
        // A new player would now be asked for his name.
        ASSERT_TRUE(Until([&] { return Network->UserID >= 1000; }));
        // The riches are given before the name, so that the data loaded after the naming already
        // contain them.
        Server.Control("profile", fmt::format(R"({{"uid":{},{}}})", Network->UserID, Riches));
        Network->SetInitialUsername("Ann");
        ASSERT_TRUE(Until([&] { return Hub->ReadyToPlay() && Hub->ServerStore->Ready; }));
    }
    void TearDown() override {
        engine::World::Instance().Reset();
        // The address is static and would otherwise reach into the tests that follow.
        VaneConnector::OverrideAddress.clear();
    }

    LocalServer Server{};
    VaneNetwork* Network = nullptr;
    Quillvane::GameManager* Hub = nullptr;
};

// The numbers depend on the local server's data and on Riches, so a change to either may have to
// be repeated here.
TEST_F(FullInfoTest, FillsEveryRecord) {
    ServerCampaign& campaign = *Hub->ServerCampaign;
    EXPECT_EQ(Hub->UserData->Name, "Ann");
    EXPECT_EQ(campaign.Gold, 500);
    ASSERT_EQ(campaign.Heroes.size(), 5u);
    EXPECT_EQ(campaign.Heroes.Get(13)->Class, HeroClass::Mage);
    EXPECT_EQ(campaign.Heroes.Get(11)->InjuryTime(), -1);
    EXPECT_EQ(campaign.Cards.Get(103)->AttackValue, 4);
    EXPECT_TRUE(campaign.Cards.Get(103)->HasUpgradeData);
    const ServerDeck& deck = *campaign.Decks.Get(1);
    EXPECT_TRUE(deck.Valid);
    EXPECT_EQ(deck.GetHeroCount(), 3);
    EXPECT_EQ(deck.CardCount, 30);
    EXPECT_EQ(Hub->ServerRules->DeckSizeMinimum, 50);
    EXPECT_TRUE(campaign.GetArea(6)->HasAccess);
    EXPECT_FALSE(campaign.GetArea(2)) << "the road is not open that far";
    EXPECT_EQ(campaign.GetArea(6)->Rewards.size(), 2u);
    EXPECT_EQ(campaign.GetArea(6)->GetChallengeModes().size(), 3u);

    EXPECT_EQ(Hub->ServerRules->PackInfo.at("cp2")->CardCount, 3);
    EXPECT_EQ(Hub->ServerRules->PackInfo.at("cp2")->Rates.Get("4"), "88");
    EXPECT_GT(Hub->ServerRecipes->CardsPack.size(), 4u);
    for (const auto& example : Hub->ServerRecipes->CardsPack)
        EXPECT_GE(example->Rarity, int32_t(RarityType::Epic))
            << example->Name << " never comes in an epic pack";
    EXPECT_GT(ServerCard::StandardCards.size(), 40u);
    const auto ability = campaign.GetCard(121, false);
    const auto recipe = Hub->ServerRecipes->GetCardRecipe(*ability);
    ASSERT_EQ(recipe.size(), 3u);
    for (const auto& part : recipe) EXPECT_EQ(part->SubType, CardSubType::Craft) << part->Name;

    EXPECT_EQ(Hub->ServerQuests->QuestsDaily.size(), 4u);
    // The war's rewards come with the rules and not with the event, so they have to be handed over
    // before they can be counted.
    Hub->ServerQuests->WarEventUser->ReadRewardsExternal(Hub->ServerRules->WarRewardsJSON);
    EXPECT_EQ(Hub->ServerQuests->WarEventUser->Rewards.size(), 3u);
    EXPECT_EQ(Hub->ServerStore->StoreCards.Find("G")->size(), 5u);
    EXPECT_EQ(Hub->ServerStore->Products_Gems.size(), 3u);
    EXPECT_EQ(Hub->ServerCrafting->Jobs.size(), 2u);
    EXPECT_TRUE(Hub->ServerWar->Defense.IsValid());
}

TEST_F(FullInfoTest, AnAreaHasNoMoreRewardsThanItsBoxShows) {
    // With areas 6, 2 and 3 done, the road reaches 4 and 5, so the check below also covers areas
    // that the first load did not bring.
    Server.Control("profile", fmt::format(R"({{"uid":{},"areas":{{"6":{{"done":1,"won":4}},
        "2":{{"done":1,"won":3}},"3":{{"done":1,"won":4}}}}}})",
                                          Network->UserID));
    const PackagePointer question = VanePackage::Make("play", OrderKind::Once);
    question->AddValue("a", "fullinfo");
    question->AddValue("lastUpdate", -1);
    Network->SessionSend(question);
    ASSERT_TRUE(Until([&] { return Hub->ServerCampaign->GetArea(4) && Hub->ServerCampaign->GetArea(5); }));
    constexpr size_t Places = 2;
    for (const auto& [id, area] : Hub->ServerCampaign->Areas) EXPECT_LE(area->Rewards.size(), Places) << id;
}

TEST_F(FullInfoTest, AReplyThatWasOvertakenDoesNotBringBackTheOldMoney) {
    const auto ask = [&](bool& isThere) {
        const PackagePointer question = VanePackage::Make("play", OrderKind::Once);
        question->AddValue("a", "fullinfo");
        question->AddValue("lastUpdate", -1);
        question->CallbackSuccess = [&](VanePackage&) { isThere = true; };
        Network->SessionSend(question);
    };
    Server.Control("fault", R"({"a":"fullinfo","do":"late","seconds":8})");
    // The callbacks keep references to these flags, which therefore have to live until both
    // replies have come.
    bool isLateThere = false, isNewThere = false;
    ask(isLateThere);
    // Lets the first request reach the server before the gold changes, so that its answer is made
    // with the old amount.
    Live(1);
    Server.Control("profile", fmt::format(R"({{"uid":{},"gold":700}})", Network->UserID));
    ask(isNewThere);
    ASSERT_TRUE(Until([&] { return isNewThere; }));
    EXPECT_EQ(Hub->ServerCampaign->Gold, 700);
    EXPECT_FALSE(isLateThere);
    ASSERT_TRUE(Until([&] { return isLateThere; }));
    // Waits instead of comparing at once, since the amount may settle only after a further load.
    EXPECT_TRUE(Until([&] { return Hub->ServerCampaign->Gold == 700; }));
}

TEST_F(FullInfoTest, AcceptedChangesStayAndRefusedOnesAreTakenBack) {
    ServerCampaign& campaign = *Hub->ServerCampaign;
    // Changes one card in a draft, saves the deck and waits for the answer. Returns how many
    // copies the deck has afterwards, which shows whether the change was kept.
    const auto save = [&](int card, int copies) {
        ServerDeck& deck = *campaign.Decks.Get(1);
        deck.StartDraftVersion()->SetCardNumber(card, copies);
        deck.SaveToServer();
        // Waits for the lock as well as for the deck's own flag, so that the next save does not
        // meet this one.
        EXPECT_TRUE(
            Until([&] { return !campaign.Decks.Get(1)->Saving && !VanePackage::IsSyncLocked("deckSave1"); }));
        // Looks the deck up again, because the save may have put another object in its place.
        return campaign.Decks.Get(1)->CardIDs.Get(card);
    };
    EXPECT_EQ(save(121, 2), 2);
    EXPECT_EQ(save(124, 1), 0);  // a card that the player does not own
    // The refusal took back only its own change, not the one accepted before it.
    EXPECT_EQ(campaign.Decks.Get(1)->CardIDs.Get(121), 2);

    // The hero is wounded first, so that the consumable has something to act on.
    Server.Control("profile",
                   fmt::format(R"({{"uid":{},"heroes":{{"11":{{"wounds":1}}}}}})", Network->UserID));
    bool done = false;
    ConsumeConsumable(
        301, [&](VanePackage&) { done = true; }, {}, 11);
    ASSERT_TRUE(Until([&] { return done; }));
    EXPECT_EQ(campaign.GetCardCount(301), 1);

    // DefenseTemp is the version being edited and Defense the one the server has accepted, so the
    // change counts only when it arrives in Defense.
    Hub->ServerWar->DefenseTemp.DefenseModCards[0] = 0;
    Hub->ServerWar->SaveDefenseSetup();
    ASSERT_TRUE(Until([&] { return Hub->ServerWar->Defense.DefenseModCards[0] == 0; }));
    Hub->ServerWar->DefenseTemp.DefenseModCards[1] = 512;  // not the player's
    Hub->ServerWar->SaveDefenseSetup();
    // The two differ from the moment 512 is set, so they are equal again only when the refusal has
    // been handled.
    ASSERT_TRUE(Until([&] { return Hub->ServerWar->DefenseTemp == Hub->ServerWar->Defense; }));
    EXPECT_EQ(Hub->ServerWar->Defense.DefenseModCards[1], 511);
}

// Gems are bought in bursts, and every second answer is late, lost or damaged, whether or not the server has
// done what was asked.
TEST_F(FullInfoTest, ClientAndServerHaveTheSameGemsWhateverAnswersAreLost) {
    // Sets the server's clock ahead, since the client's runs fast in this test.
    Server.Control("clock", R"({"seconds":600})");
    // A refresh that overtakes the answer to a payment would load everything anew.
    Server.Control("fault", R"({"a":"infoRefresh","times":1000,"do":"body","body":"{}"})");
    ServerCampaign& campaign = *Hub->ServerCampaign;
    auto& http = static_cast<VaneConnectorHTTP&>(*Network->Connector);
    // So high that the many lost answers never add up to a resync.
    http.ResyncErrors = 1 << 30;
    int reloads = 0, ended = 0;
    // Counts full loads. One of them would overwrite the gems with the server's amount and so hide
    // a mistake in the client's own reckoning.
    http.SubscribePackageReceived.Subscribe(*Hub->ServerStore, [&](VanePackage& reply) {
        reloads += reply.QueryValues().Get("a") == "fullinfo";
    });
    // Asks for an order and writes its ID to the given string. The string must stay where it is
    // until the reply comes, so the vector in the loop keeps its size.
    const auto order = [&](std::string& id) {
        const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
        package->AddValue("a", "iap");
        package->AddValue("action", "req");
        package->AddValue("prodid", 1);
        package->CallbackSuccess = [&](VanePackage& reply) {
            id = reply.ResponseJSON["order"]["ID"].TextOr("");
        };
        Network->SessionSend(package);
    };
    // Redeems an order. The 100 gems are shown at once, and RollbackGems notes -100, so that
    // DoRollback can take them away if the payment fails.
    const auto buy = [&](const std::string& bought) {
        const PackagePointer package = VanePackage::Make("play", OrderKind::Payment);
        package->AddValue("a", "iap");
        package->AddValue("action", "val");
        package->AddValue("productid", "gems_100");
        package->AddPostValue("receipt", "desk:gems_100:" + bought);
        package->CallbackSuccess = [&](VanePackage&) { ++ended; };
        package->CallbackError = [&](VanePackage& failed) {
            ++ended;
            failed.DoRollback();
        };
        Hub->Payments.Send(package, [&] {
            campaign.Gold2 += 100;
            package->RollbackGems += -100;
        });
    };
    // The fixed seed gives the same sequence of faults in each run.
    std::mt19937 chance(5);
    const auto any = [&](int count) { return static_cast<int>(chance() % static_cast<unsigned>(count)); };
    // The expected amount follows from what the faults let the server do, never from a reply.
    int gems = campaign.Gold2;
    for (int burst = 0; burst < 120; ++burst) {
        std::vector<std::string> orders(static_cast<size_t>(2 + any(4)));
        for (std::string& id : orders) order(id);
        ASSERT_TRUE(Until([&] { return std::ranges::count(orders, "") == 0; }));
        // Each payment gets a fault of its own, set up before any is sent. Those with an odd index
        // get an empty "add", which changes nothing in the answer but keeps the faults in step
        // with the payments.
        for (size_t i = 0; i < orders.size(); ++i) {
            std::string fault = R"("do":"add","values":{})";
            bool carriedOut = true;
            if (i % 2 == 0 && any(4) == 0) {
                // One late answer in twelve takes 14 seconds, the others 3.
                fault = any(12) ? R"("do":"late","seconds":3)" : R"("do":"late","seconds":14)";
            } else if (i % 2 == 0) {
                const char* ways[] = {R"("do":"drop")", R"("do":"cut")", R"("do":"status","status":500)"};
                // Decides whether the server credits the gems before the answer is lost. The
                // client can't see the difference in the damaged answer itself.
                carriedOut = any(2);
                fault = ways[any(3)] + std::string(R"(,"carriedOut":)") + (carriedOut ? "1" : "0");
            }
            Server.Control("fault", R"({"a":"iap",)" + fault + "}");
            // Late and whole answers belong to orders that were carried out. With carriedOut 0 the
            // server credits nothing, and the client has to take back the 100 it has shown.
            gems += carriedOut ? 100 : 0;
        }
        ended = 0;
        for (const std::string& id : orders) buy(id);
        // Gems are shown before they are confirmed, so the amounts can be compared only when each
        // payment has ended, by success or by error.
        ASSERT_TRUE(Until([&] { return ended == static_cast<int>(orders.size()); }));
        ASSERT_EQ(campaign.Gold2, gems) << burst;
        ASSERT_EQ(reloads, 0) << "what becomes of each order is known";
    }
}

}  // namespace
