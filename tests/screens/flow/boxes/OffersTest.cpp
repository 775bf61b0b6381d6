// The boxes for purchases with real money, for missing money, for videos and for the rating.
#include "../../shared/Platform.h"
#include "../../shared/ShopTest.h"
#include "engine/data/Preferences.h"
#include "engine/ui/Control.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/look/CardConfig.h"
#include "gui/boxes/MessageBox.h"
#include "gui/buttons/GUIButton.h"
#include "screens/flow/boxes/MessageBoxOffer.h"
#include "screens/flow/boxes/ModalBuyGems.h"
#include "screens/flow/boxes/ModalRatePromptBox.h"
#include "screens/flow/boxes/ModalRewardedAdBox.h"
#include "screens/flow/boxes/NoMoneyBox.h"
#include "screens/shared/PriceTagIAP.h"
#include "state/ads/ServerAds.h"

namespace {

// Loads the boxes with a store that the test fills itself: Sell gives it goods as the server
// would, and Bought reports a purchase without any payment.
class OffersTest : public ShopTest {
  protected:
    void SetUp() override {
        ShopTest::SetUp();
        Store = &Platform::AddStore(*Hub);
        Load(
            R"(<use template="screens/flow/boxes/NoMoneyBox"/><use template="screens/flow/boxes/ModalBuyGems"/>
            <use template="screens/flow/boxes/MessageBoxOffer"/><use template="screens/flow/boxes/ModalRewardedAdBox"/>
            <use template="screens/flow/boxes/ModalRatePromptBox"/>)");
        Connect();
    }
    // Takes the inside of the "iap" object, so callers name the group themselves, such as "GMS"
    // for gems or "MSC" for offers.
    void Sell(const std::string& products) const {
        Store->UpdateFromJSON(engine::Json::Parse(R"({"iap":{)" + products + "}}"));
    }
    void Bought(int product) const {
        ServerIAPOrder order;
        order.ProductID = product;
        // The order lives only until this method returns, so listeners may use the pointer only
        // during the call.
        Store->OnPurchaseSucces.Raise(&order);
    }

    Platform Device{};
    // Belongs to the hub's side, not to the test; set in SetUp.
    ServerStore* Store = nullptr;
};

// ---- money ------------------------------------------------------------------------------------------------

TEST_F(OffersTest, TheGemsThatCoverAShortageAreOffered) {
    Sell(R"("GMS":[)" + Platform::Gems(1, 100) + "," + Platform::Gems(2, 300) + "," + Platform::Gems(3, 500) +
         "," + Platform::Gems(4, 1200) + "," + Platform::Gems(5, 2500) + "]");
    ModalBuyGems& box = *ModalBuyGems::Instance;
    // Opens the box, lists the gems of its cards from left to right and closes it by a purchase.
    // The back key must not close it. Product 1 need not be among the cards shown: any bought gems
    // end the question.
    const auto offered = [&](int32_t missing) {
        box.Show(missing);
        // Must not replace the list of the first call, or the shortage of 250 would also be
        // offered the pack of 100.
        box.Show(0);  // a second call while the box appears
        Frames(5);
        EXPECT_TRUE(box.Host().IsActive());
        std::string shown;
        for (const engine::Object* card : box.ListIAP->Host().Children())
            if (const auto* gems = dynamic_cast<const ServerIAPProduct*>(card->Get<GUICard>()->Card.get()))
                shown += std::to_string(gems->GemsTotal) + " ";
        GUIRoot::Instance->ClickBackKey();
        EXPECT_TRUE(box.Host().IsActive());
        Bought(1);
        EXPECT_FALSE(GUIRoot::Instance->HasActiveModalScreens());
        return shown;
    };
    // The three smallest packs that cover the shortage are shown, the largest first. For 250 those
    // are 300, 500 and 1200, so 2500 is left out; for 1000 only two packs are large enough, and
    // for 9000 none is.
    EXPECT_EQ(offered(250), "1200 500 300 ");
    EXPECT_EQ(offered(1000), "2500 1200 ");
    EXPECT_EQ(offered(9000), "");
    EXPECT_EQ(offered(0), "500 300 100 ");
}

TEST_F(OffersTest, TheBoxForMissingMoneyTellsHowToEarnMore) {
    NoMoneyBox& box = *NoMoneyBox::Instance;
    // Picture and blocker are read before the back key closes the box. That key works even where
    // the blocker is on, as it is for gems.
    const auto shown = [&] {
        const std::string picture = box.BackImage->Host().IsActive() ? " pictured" : "";
        const bool blocks = box.ButtonBackBlocker->IsOn();
        GUIRoot::Instance->ClickBackKey();
        EXPECT_FALSE(box.Host().IsActive());
        return box.Title->Text() + picture + (blocks ? " blocks" : "");
    };
    box.Show(MoneyType::Gem, 5);
    EXPECT_EQ(shown(), "Short on Gems! pictured blocks");
    box.Show(MoneyType::Gold, 5);
    EXPECT_EQ(shown(), "Short on Gold! pictured");
    box.Show(MoneyType::Resource, 5);
    EXPECT_EQ(shown(), "Short on resources!");
    box.ShowInfoWarTokens();
    EXPECT_EQ(shown(), "War Tokens pictured");
}

// ---- price tags -------------------------------------------------------------------------------------------

TEST_F(OffersTest, AProductSaysWhatItCostsAndWhatIsLeftOfIt) {
    struct Case {
        const char* Product;
        const char* Shown;
    };
    // The times are in seconds: 3725 is 1 hour, 2 minutes and 5 seconds, and 302400 is three and a
    // half days, shown as 3. The two products without "cb" show no price.
    const Case cases[] = {
        {R"("t":"starter","cb":1,"exp":3725)", "1,99 EUR|<size=-10>Limited Time!</size>\n01:02:05|"},
        {R"("t":"starter","cb":1,"xtr":30)", "1,99 EUR|30%|"},
        {R"("t":"gemsTime","exp":302400)",
         "Active\n\n<size=+80>3</size>\nDays Left\n\n<size=-20>Log in every day to claim your gems.|"},
        {R"("t":"starter","exp":60)", ""},
    };
    const auto* source = &engine::Template("screens/shared/PriceTagIAP");
    for (const Case& one : cases) {
        // The doubled braces of the format print single ones, and the pair within them takes the
        // case's entries.
        const auto product = std::make_shared<ServerIAPProduct>(
            engine::Json::Parse(fmt::format(R"({{{},"ID":1,"name":"P","idGP":"p"}})", one.Product)));
        GUICard* card = GUICard::InstantiateCardOnObjectAndInit(*CardConfig::Instance->CardTemplateBase,
                                                                *engine::Object::FindActive("Canvas"), 300,
                                                                product, 0, {}, {});
        const auto& tag = dynamic_cast<PriceTagIAP&>(*HookIn::AddToCard(*source, *card));
        std::string shown;
        // The order is fixed as price, timer, star, info. Hidden labels leave no bar behind, so
        // the 30% of the second case follows the price directly.
        for (const auto& label : {tag.LabelPrice, tag.LabelTimer, tag.LabelStar, tag.LabelInfo})
            if (label->Host().IsActiveInTree()) shown += label->Text() + "|";
        EXPECT_EQ(shown, one.Shown);
    }
}

// ---- offers -----------------------------------------------------------------------------------------------

TEST_F(OffersTest, AnOfferClosesWhenItsOwnProductIsBought) {
    // Product 9 has a kind for which the box has no page, so ShowProduct must return false and
    // leave the box closed.
    Sell(R"("MSC":[)" + Platform::Product(7, R"("t":"starter","is":{"pack":5})") + "," +
         Platform::Product(8, R"("t":"gemsTime","gems":900,"is":{"gemsDay":30})") + "," +
         Platform::Product(9, R"("t":"riddle")") + "]");
    MessageBoxOffer& box = *MessageBoxOffer::Instance;
    int bought = 0;
    const auto show = [&](int product, bool byItself = false) {
        return box.ShowProduct(
            Store->GetProduct(product), [&] { ++bought; }, byItself);
    };
    EXPECT_FALSE(show(9)) << "it has no page";
    EXPECT_FALSE(box.Host().IsActive());

    ASSERT_TRUE(show(7));
    EXPECT_EQ(box.Note->Text(), "25 cards, 5 rare or\nbetter guaranteed");
    EXPECT_EQ(box.Price->Text(), "1,99 EUR");
    EXPECT_FALSE(box.PanelButtonDoNotShowAgain->IsActive());
    // Neither the purchase of another product nor an event without an order may close this offer.
    Bought(8);
    Store->OnPurchaseSucces.Raise(nullptr);
    EXPECT_TRUE(box.Host().IsActive());
    Bought(7);
    // The box has closed by now, so a repeated event must not call back a second time.
    Bought(7);
    EXPECT_EQ(bought, 1);
    EXPECT_FALSE(box.Host().IsActive());

    // The product's data gives the gems for a day but no number of days, hence the question mark
    // in the text.
    ASSERT_TRUE(show(8, true));
    EXPECT_TRUE(box.GemsTimeMainLabel->Text().ends_with("Get 30 gems every day for ? days."));
    box.ClickDoNotShowAgain();
    // The key ends in the product's ID, so other offers are not hidden with this one.
    EXPECT_EQ(engine::DevicePreferences().GetInt("hideIAP_55_8"), 1);
    EXPECT_EQ(bought, 1);

    // With no premium product on sale a message comes instead of the offer. Once the store has one
    // it is found by its group "PRM", though its kind is "account".
    box.ShowPremium({});
    EXPECT_EQ(MessageBox::Instance->Title->Text(), "Product Owned");
    Sell(R"("PRM":)" + Platform::Product(9, R"("t":"account","cb":1)"));
    box.ShowPremium({});
    EXPECT_EQ(box.Title->Text(), "Premium Account") << "whatever its kind is called";
}

TEST_F(OffersTest, AnOfferThatIsOverIsSoldNoMore) {
    Sell(R"("MSC":[)" + Platform::Product(7, R"("t":"starter","cb":1,"exp":60,"is":{"pack":5})") + "]");
    MessageBoxOffer& box = *MessageBoxOffer::Instance;
    const auto sells = [&] { return box.Price->Host().GetAbove<engine::Button>()->Interactable(); };
    ASSERT_TRUE(box.ShowProduct(Store->GetProduct(7), {}, true));
    EXPECT_TRUE(sells());
    // A single frame of 61 seconds passes the 60 that the offer had left; two more let the box
    // take notice.
    Frames(1, 61);
    Frames(2, 1);
    EXPECT_FALSE(sells());
    EXPECT_EQ(box.TimeLabel->Text(), "Over");
    // The product itself must be over too, not just the page that showed it.
    box.Hide();
    EXPECT_TRUE(Store->GetProduct(7)->IsOver());
}

// ---- videos -----------------------------------------------------------------------------------------------

TEST_F(OffersTest, ALockedCardOpensOnlyWhenTheServerHasConfirmedTheVideo) {
    using Outcome = engine::RewardedVideoService::Outcome;
    Hub->ServerAds = &engine::Object::Create("Ads").Add<ServerAds>();
    Hub->ServerAds->UpdateFromJSON(engine::Json::Parse(R"({"slots":["rwc"]})"));
    Store->Ready = true;  // no request for its stock comes between those of the video
    ModalRewardedAdBox& box = *ModalRewardedAdBox::Instance;
    // Collects the callbacks in their order, so one that comes too early, twice or not at all
    // shows up in the text.
    std::string answers;
    const auto offer = [&] {
        box.Show_UnlockRewardCard(
            31, [&] { answers += "open "; }, [&] { answers += "declined "; });
    };
    // Plays one attempt: OK is tapped twice, the server names a video, it ends with the given
    // outcome, and a back key in between must not count as declining. The confirmation is the
    // server's last answer; null leaves the client without one. The outcome is set first, because
    // the video can start as soon as the server has named it.
    const auto watch = [&](Outcome outcome, const char* confirmation) {
        Platform::VideosEnd(outcome);
        box.ClickOK();
        box.ClickOK();
        EXPECT_EQ(Sent("type", "reqShowVid")->QueryValues().Get("gid"), "31");
        Answer(R"({"rewardVid":"v1"})");
        GUIRoot::Instance->ClickBackKey();
        Frames(2);
        EXPECT_EQ(answers, "");
        if (confirmation) Refuse(confirmation);
        Frames();
    };
    offer();
    box.ClickOK();
    // An ID of "0" brings no video, and the box must still take the next OK.
    Answer(R"({"rewardVid":"0"})");
    Frames();
    watch(Outcome::Skipped, nullptr);
    watch(Outcome::Failed, nullptr);
    watch(Outcome::Finished, R"({"error":"ADS"})");
    EXPECT_TRUE(box.ButtonShowAd->IsInteractable()) << "he may try again";
    // The video was seen to its end but the server stays silent, so the button stays locked until
    // the 31 frames of one second below have passed.
    watch(Outcome::Finished, nullptr);
    EXPECT_FALSE(box.ButtonShowAd->IsInteractable());
    Frames(31, 1);
    EXPECT_TRUE(box.ButtonShowAd->IsInteractable()) << "nobody waits for ever";
    // This answer comes after the waiting was given up and must decide nothing.
    Refuse(R"({"error":"ADS"})");
    EXPECT_EQ(answers, "");
    // An answer without an error is the confirmation, and only now does the card open.
    watch(Outcome::Finished, "{}");
    EXPECT_EQ(answers, "open ");
    EXPECT_FALSE(box.Host().IsActive());
    offer();
    // With no video under way, the same key does decline.
    GUIRoot::Instance->ClickBackKey();
    EXPECT_EQ(answers, "open declined ");
}

// ---- rating -----------------------------------------------------------------------------------------------

TEST_F(OffersTest, RateLaterHidesTheQuestionForAWhile) {
    ModalRatePromptBox& box = *ModalRatePromptBox::Instance;
    EXPECT_FALSE(box.Show());
    Campaign->NeedRate = true;
    EXPECT_FALSE(box.Show()) << "there is no store to rate it in";
    box.StorePage = "https://store.example/quillvane";
    ASSERT_TRUE(box.Show());
    box.ClickScreen();
    ASSERT_TRUE(box.Show()) << "a tap beside it decides nothing";
    box.ClickLater();
    EXPECT_FALSE(box.Show());
    // One second more than 22 hours. Time alone is not enough: two more calls are still refused
    // before the third asks again, so each call of Show here counts.
    Frames(1, 22 * 3600 + 1);
    EXPECT_FALSE(box.Show());
    EXPECT_FALSE(box.Show());
    ASSERT_TRUE(box.Show());
    box.ClickNo();
    EXPECT_EQ(Sent("a", "ratePrompt")->QueryValues().Get("choice"), "2");
    // The wish to ask and the player are both new, so only what the device remembers of the
    // refusal can hold the question back.
    Campaign->NeedRate = true;
    Network->UserID = 56;
    EXPECT_FALSE(box.Show()) << "nobody on this device is asked again";
}

}  // namespace
