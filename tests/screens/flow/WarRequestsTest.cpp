// Payments and claims in the war that are refused, late or lose their answer, against the real server.
#include "AccountTest.h"
#include "cards/filter/ModalCardList.h"
#include "cards/widget/GUICard.h"
#include "engine/animation/Animator.h"
#include "engine/app/Finger.h"
#include "gui/boxes/LoadingBox.h"
#include "gui/boxes/MessageBox.h"
#include "gui/boxes/MessageBoxPay.h"
#include "screens/flow/boxes/ModalBuyGems.h"
#include "screens/flow/boxes/NoMoneyBox.h"
#include "screens/shared/DeckSelectItem.h"
#include "screens/shared/DeckSelector.h"
#include "screens/shared/Offers.h"
#include "screens/social/war/PanelWar.h"
#include "state/cards/ServerCard.h"
#include "state/war/ServerWar.h"
#include "support/Riches.h"

#include <functional>

namespace {

// Each test puts the player's profile on the server into a known state, lets the client load it,
// taps in the war panel and then compares what both sides hold.
class WarRequestsTest : public AccountTest {
  protected:
    void SetUp() override {
        AccountTest::SetUp();
        Profile(std::string(",") + Riches);
        // Card 531 is the Bell that PutBell chooses, and 501 is the level that Prepare gives the
        // keep.
        Profile(R"(,"cards":{"501":[1,0],"531":[1,0]})");
    }
    static constexpr int32_t Berry = 401, Bell = 531;
    static PanelWar& Panel() { return *PanelWar::Instance; }
    static ServerWar& War() { return *Quillvane::GameManager::War(); }
    // Gives the player something for each request: 70 gold and some berries to take from the keep, the day's
    // second refill, and a list of opponents that he can replace. Deck 1 defends the keep, where the place
    // for a landmark is free.
    void Prepare(bool hasRations) {
        // The times are written relative to the server's clock. Rations of 0 lie in the past and
        // count as full, while a time five hours ahead counts as none.
        const int64_t now = Server.Now(), day = 86400;
        Profile(fmt::format(
            R"(,"gold":500,"gems":50,"cards":{{"401":[20,0]}},"notes":{{"war":{{"score":1000,"stash":70,"refills":{{"day":{},"n":1}},"offer":{{"until":{},"list":[{{"id":1000016}},{{"id":1000029}}]}}}},
                "rations":{{"war":{}}},"keep":{{"deck":1,"level":501,"cards":[0,0,0],"times":{{"501":{{"spent":900000,"since":{},"paid":null}}}}}}}})",
            now / day, now + 3600, hasRations ? 0 : now + 5 * 3600, now - 10));
        // No profile written here has this value, so the wait below ends only when the new one has
        // arrived. Without it, 500 gold left from the round before would pass at once.
        Campaign().Gold = -1;
        Quillvane::GameManager::Instance->Payments.ReloadInfo();
        // A failed assertion leaves only this method, so callers wrap it in
        // ASSERT_NO_FATAL_FAILURE.
        ASSERT_TRUE(Until([] { return Campaign().Gold == 500; }));
        Panel().ShowWhenFree();
        Frames(60);
    }
    // All that the orders below can change, taken as one snapshot from either side. The last two
    // have defaults, so only the orders that change the keep have to name them.
    struct Books {
        int32_t Gold, Gems, Stash, Rations, Berries;
        int32_t Company = 1, Landmark = 0;  // the deck and the landmark in the keep
        bool operator==(const Books&) const = default;
    };
    friend void PrintTo(const Books& books, std::ostream* out) {
        *out << books.Gold << " gold, " << books.Gems << " gems, " << books.Stash << " in the keep, "
             << books.Rations << " rations, " << books.Berries << " berries, company " << books.Company
             << " and landmark " << books.Landmark;
    }
    // Company and landmark are read from the panel's widgets, so a panel that was not redrawn also
    // counts as a disagreement. An empty place may have a negative card ID, which becomes 0 to
    // match the server's.
    static Books OfClient() {
        return {Campaign().Gold,
                Campaign().Gold2,
                War().DefensekStashGold,
                Campaign().TimePointsWar.Points(),
                Campaign().GetCardCount(Berry),
                Panel().DefenseDeckAnchor->GetBelow<DeckSelectItem>(engine::Parts::All)->DeckID,
                std::max(Landmark().Card->CardID, 0)};
    }
    Books OfServer() const {
        const engine::Json profile = Profile();
        const engine::Json notes = profile["notes"], keep = notes["keep"];
        // The server keeps a time for the rations and not a number. Only the two states used here
        // are told apart: a time still ahead counts as 0, even if some have come back by then, and
        // one that has passed as 5.
        return {profile["gold"].Int(),
                profile["gems"].Int(),
                notes["war"]["stash"].Int(),
                notes["rations"]["war"].Int() > Server.Now() ? 0 : 5,
                profile["cards"][std::to_string(Berry)][0].Int(),
                keep.Has("deck") ? keep["deck"].Int() : 1,  // without an entry, deck 1 defends the keep
                keep["cards"][0].Int()};
    }
    // Looked up at each call, so no reference is kept to a card that the panel may have replaced.
    static GUICard& Landmark() {
        return *Panel().AnchorWarCardMods[0]->GetBelow<GUICard>(engine::Parts::All);
    }
    static void PutBell() {
        Landmark().Click();
        Frames(60);
        // The list can hold items that are no cards, or cards without data; both are passed over.
        for (ListItem* item : ModalCardList::Instance->CardList->GetListItems())
            if (auto* card = dynamic_cast<GUICard*>(item); card && card->Card && card->Card->CardID == Bell)
                return card->Click();
        ADD_FAILURE() << "there is no bell to choose";
    }
    static void SendOtherCompany() {
        Panel().ClickDefenseDeck();
        Frames(30);
        // The second entry of the selector, which the test expects to be deck 2.
        Panel().ClickDeck(*Panel().DeckSelector->Decks.at(1));
    }
};

// Plays six orders with three faults each, 18 rounds in all, and every round starts from a fresh
// profile.
TEST_F(WarRequestsTest, AfterAFailedRequestClientAndServerAgreeAndNothingIsPaidTwice) {
    // Done is the state after the order was carried out exactly once. The stash turns 500 gold
    // into 570 and empties the keep; the refill takes 10 of 50 gems and brings 5 rations. If it
    // were paid twice, 30 gems would be left.
    const struct {
        const char* Name;
        std::function<void()> Tap;
        Books Done;
        bool HasRations = true;
    } orders[] = {
        {"stash", [] { Panel().ClickDefenseStash(); }, {570, 50, 0, 5, 20}},
        {"earnings", [] { Panel().AnchorWarCardLevel->GetBelow<GUICard>()->Click(); }, {500, 50, 70, 5, 30}},
        {"company", &SendOtherCompany, {500, 50, 70, 5, 20, 2}},
        {"landmark", &PutBell, {500, 50, 70, 5, 20, 1, Bell}},
        {"others", [] { Panel().ClickRedraw(); }, {500, 45, 70, 5, 20}},
        {"refill",
         [] {
             Panel().ClickAttack();
             MessageBoxPay::Instance->ClickOK();
         },
         {500, 40, 70, 5, 20},
         false}};
    // The flag tells whether the server carries the order out in spite of the fault. After a
    // refusal both sides must stay as they were; after a late or lost answer both must show it
    // done.
    const std::pair<const char*, bool> faults[] = {{R"("do":"error","code":"WAR")", false},
                                                   {R"("do":"late","seconds":14)", true},
                                                   {R"("do":"cut","carriedOut":1)", true}};
    for (const auto& order : orders)
        for (const auto& [fault, isDone] : faults) {
            SCOPED_TRACE(std::string(order.Name) + " " + fault);
            ASSERT_NO_FATAL_FAILURE(Prepare(order.HasRations));
            const Books before = OfClient(), after = isDone ? order.Done : before;
            // Set after Prepare, right before the tap, so that the tapped order is the one to meet
            // it.
            Server.Control("fault", std::string(R"({"a":"war",)") + fault + "}");
            order.Tap();
            // After a refusal this holds at once, so it proves little alone. The frames that
            // follow leave time for a repeated request or a late answer, and both sides are
            // compared again after them.
            EXPECT_TRUE(Until([&] { return OfServer() == after; }));
            Frames(300);
            EXPECT_TRUE(Until([&] { return OfClient() == after; }));
            Frames(60);
            EXPECT_EQ(OfServer(), after);
            EXPECT_EQ(OfClient(), after);
            ExpectTheSameEverywhere(order.Name);
            EXPECT_FALSE(LoadingBox::Instance->Host().IsActive());
            EXPECT_FALSE(GUIRoot::Instance->InputBlocker->IsActive());
            // Closes what the fault has left open, or the next round would tap beneath it.
            if (MessageBox::Instance->Host().IsActive()) MessageBox::Instance->ClickOK();
            MessageBoxPay::Instance->ClickScreen();
            Frames(30);
        }
}

TEST_F(WarRequestsTest, BoxesForMissingMoneyLieOverThePriceBox) {
    // The ending includes the name of the box, since a name like ButtonOK alone could fit several
    // boxes.
    const auto reaches = [](const char* button) {
        return std::ranges::any_of(engine::Finger::Controls(),
                                   [&](const auto& control) { return control.Path.ends_with(button); });
    };
    ASSERT_NO_FATAL_FAILURE(Prepare(false));
    // Only the client's count is emptied; the server still has 50 gems. So it is the client that
    // has to notice the shortage, before any request.
    Campaign().Gold2 = 0;
    Panel().ClickAttack();
    Frames(60);
    MessageBoxPay::Instance->ClickOK();
    Frames(60);
    EXPECT_TRUE(reaches("NoMoneyBox/Panel/Buttons/ButtonMoneyOK"));
    NoMoneyBox::Instance->Hide();
    // Opened directly, the gem shop lies over the price box and leaves it standing. Opened from
    // NoMoneyBox, as further down, it takes the price box away.
    Offers::Instance().SellGems(10);
    Frames(60);
    EXPECT_TRUE(reaches("ModalBuyGems/Panel/ButtonGemsCancel"));
    ModalBuyGems::Instance->ClickCancel();
    Frames(60);
    EXPECT_TRUE(reaches("MessageBoxPay/Panel/Buttons/ButtonOK")) << "the question still stands";
    MessageBoxPay::Instance->ClickOK();
    NoMoneyBox::Instance->ClickGemShop();
    Frames(60);
    EXPECT_FALSE(reaches("MessageBoxPay/Panel/Buttons/ButtonOK")) << "the shop is free of it";
}

}  // namespace
