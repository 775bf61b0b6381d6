/*
 * Tests three boxes over the board: the shuffle of new cards into a deck, the introduction to a
 * raid and the merchant's shop. Each is opened through BattleBoxes with a callback from Counted,
 * so Done tells how often the battle was told to go on. The tests let frames pass, tap, pause or
 * leave, and check that a finished box calls back once while a box that is left does not call back
 * at all. LeaveBattle and Pause both switch the parent of the boxes off and on, but just
 * LeaveBattle hides the boxes themselves.
 */
#include "../shared/ShopTest.h"
#include "battle/board/BattleBoard.h"
#include "battle/figures/units/GameHero.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "gui/boxes/MessageBox.h"
#include "gui/buttons/GUIButton.h"
#include "gui/counters/GUILevelBadge.h"
#include "net/boxes/NetBoxes.h"
#include "screens/battle/overlays/DeckShuffle.h"
#include "screens/battle/overlays/ModalWarInfo.h"
#include "screens/battle/overlays/ShopInterface.h"

// The boxes that lie over the board until the player has seen them, opened as a battle opens them.
class OverlaysTest : public ShopTest {
  protected:
    void SetUp() override {
        ShopTest::SetUp();
        Load(R"(<use template="screens/shared/PackCards"/><widget name="Overlays"><ShownBattleBoxes/>
            <use template="screens/battle/overlays/ShopInterface"/><use template="screens/battle/overlays/DeckShuffle"/>
            <use template="screens/battle/overlays/ModalWarInfo"/></widget>)");
    }
    static BattleBoxes& Boxes() { return BattleBoxes::Instance(); }
    static engine::Object& Overlays() { return *engine::Object::FindActive("Overlays"); }
    // Hides the boxes, as the panel does when the player leaves the battle.
    static void LeaveBattle() {
        engine::Object& overlays = Overlays();
        overlays.SetActive(false);
        // The parent is already switched off, so the search has to include inactive parts. The
        // test on the parent limits Hide to the boxes themselves and leaves out elements nested
        // inside them.
        for (GUIElement* overlay : overlays.GetAllBelow<GUIElement>(engine::Parts::All))
            if (overlay->Host().Parent() == &overlays) overlay->Hide();
        // The parent must be active again, since the tests open further boxes after leaving.
        overlays.SetActive(true);
    }
    // Switches the boxes off and on, as the panel does when the pause menu opens and closes.
    static void Pause() {
        engine::Object& overlays = Overlays();
        overlays.SetActive(false);
        Frames(3);
        overlays.SetActive(true);
        Frames(3);
    }
    BattleBoxes::Callback Counted() {
        // The callback keeps a pointer to the fixture, so it must not be called after the test has
        // ended.
        return [this] { ++Done; };
    }
    int Done = 0;
};

// ---- the shuffle ----

TEST_F(OverlaysTest, CardsFlyIntoTheDeckUntilItIsLargeEnough) {
    Boxes().ShuffleDeck(
        {.DeckSize = 10, .DeckSizeReq = 15, .Added = {Potion(7, 0, 3, 0), Potion(8, 1, 2, 0)}}, Counted());
    DeckShuffle& shuffle = *DeckShuffle::Instance;
    std::string counts = shuffle.DeckCount->Text();
    for (int i = 0; i < 60; ++i) {
        Frames();
        // The leading space separates the numbers and keeps a short one from matching the end of a
        // longer one. It is also why 10 stands twice at the start: "10" does not end with " 10".
        // After that, a number is added just when it changes.
        const std::string now = " " + shuffle.DeckCount->Text();
        if (!counts.ends_with(now)) counts += now;
    }
    EXPECT_EQ(counts, "10 10 11 12 13 15") << "the last ones are still on their way";
    EXPECT_EQ(shuffle.BasicText->Text(), "5\n<size=-150>Basic Cards\nAdded");
    EXPECT_EQ(Done, 0) << "the player reads it";
    // The second click falls on a box that is already closing and must not count again.
    shuffle.Click();
    shuffle.Click();
    Frames(10);
    EXPECT_EQ(Done, 1);
    EXPECT_FALSE(shuffle.Content->IsActive());
}

TEST_F(OverlaysTest, ATapCutsTheShuffleShortAndLeavingTheBattleEndsIt) {
    const BattleBoxes::Shuffle many{.DeckSize = 0, .DeckSizeReq = 30, .Added = {Potion(7, 0, 30, 0)}};
    Boxes().ShuffleDeck(many, Counted());
    Frames(12);
    // After 12 frames most of the 30 cards cannot have been seen yet; one click ends the shuffle,
    // and the callback still comes.
    DeckShuffle::Instance->Click();
    Frames(30);
    EXPECT_EQ(Done, 1);

    Boxes().ShuffleDeck(many, Counted());
    Frames(12);
    LeaveBattle();
    EXPECT_FALSE(DeckShuffle::Instance->Content->IsActive());
    Frames(60);
    EXPECT_EQ(Done, 1);
    // A shuffle that was broken off must not block the next one, and one without cards calls back
    // as well.
    Boxes().ShuffleDeck({}, Counted());  // no cards
    Frames(30);
    DeckShuffle::Instance->Click();
    Frames(10);
    EXPECT_EQ(Done, 2);
}

// ---- the raid ----

TEST_F(OverlaysTest, ARaidBeginsAfterThePlayerHasSeenTheDefenders) {
    Boxes().ShowWarIntro({.Defender = "<b>Ann", .Defence = {Potion(7, 0, 1, 0)}}, Counted());
    ModalWarInfo& box = *ModalWarInfo::Instance;
    Frames(5);
    // This click comes too early and is ignored. The same click after the pause is accepted.
    box.Click();
    Frames(10);
    EXPECT_EQ(Done, 0) << "the heroes have not entered yet";
    // Switching the box off and on must keep its contents. The name is expected with its "<b>", so
    // markup in a player's name is shown as plain characters.
    Pause();
    EXPECT_EQ(box.LabelDefenderName->ShownText(), "<b>Ann");
    EXPECT_EQ(box.CardContainer->ChildCount(), 1);
    EXPECT_FALSE(box.LevelBadges.front()->Host().IsActiveInTree()) << "nobody defends";
    box.Click();
    Frames(100);  // past the time after which the box closes by itself
    EXPECT_EQ(Done, 1);

    // Without a tap the box closes by itself and calls back, even if there are neither defenders
    // nor cards.
    Boxes().ShowWarIntro({}, Counted());
    Frames(120);
    EXPECT_EQ(Done, 2) << "nobody has tapped";
    Boxes().ShowWarIntro({}, Counted());
    Frames(20);
    // Leaving also stops the timer, otherwise Done would become 3 during the next 120 frames.
    LeaveBattle();
    Frames(120);
    EXPECT_EQ(Done, 2);
}

TEST_F(OverlaysTest, FramesShowTheRarityOfADefendersGear) {
    struct Board : BattleBoard {
        RecordList<ServerCard> Worn{};
        const RecordList<ServerCard>& CardsInPlay() const override { return Worn; }
    } board;
    const auto wear = [&](CardSubType kind, RarityType rarity, int32_t hero) {
        board.Worn.push_back(Potion(7, 0, 1, 0));
        board.Worn.back()->MainType = CardMainType::Equipment;
        board.Worn.back()->SubType = kind;
        board.Worn.back()->Rarity = static_cast<int32_t>(rarity);
        board.Worn.back()->InPlayTargetID = hero;
    };
    // Hero 4 wears a mythic weapon and common armor. The epic armor belongs to hero 9 and must not
    // reach the second frame.
    wear(CardSubType::Weapon, RarityType::Mythic, 4);
    wear(CardSubType::Armor, RarityType::Common, 4);
    wear(CardSubType::Armor, RarityType::Epic, 9);  // worn by another hero
    BattleBoard::Use(&board);
    auto& hero = engine::Object::Create("Hero").Add<GameHero>();
    hero.HeroID = 4;
    hero.Level = 12;
    Boxes().ShowWarIntro({.Heroes = {hero}}, {});
    // The board lives on the stack and must be withdrawn before the test ends. The box has read
    // the gear when it opened, so the checks below no longer need it.
    BattleBoard::Forget(board);

    const ModalWarInfo& box = *ModalWarInfo::Instance;
    // The weapon is first and gets the gold frame. Common armor has the same default frame as the
    // two empty places, so IsOn is what tells them apart.
    const std::vector frames{box.FrameGold, box.FrameDefault, box.FrameDefault, box.FrameDefault};
    for (size_t i = 0; i < frames.size(); ++i) {
        EXPECT_EQ(box.HeroEquipmentFrames[i]->Sprite(), frames[i]) << i;
        EXPECT_EQ(box.HeroEquipment[i]->IsOn(), i < 2) << i;
    }
}

// ---- the merchant ----

TEST_F(OverlaysTest, AMerchantSellsOneThingAtATimeAndAsksBeforeThePlayerGoes) {
    std::vector<BattleBoxes::Purchase> bought;
    const BattleBoxes::Shop offer{.Offered = {Potion(7, 0, 1, 10), Potion(8, 1, 5, 10)},
                                  .Subtitle = "unread",
                                  .Buy = [&](const auto& purchase) { bought.push_back(purchase); },
                                  .Done = Counted()};
    Boxes().ShowShop(offer);
    ShopInterface& shop = *ShopInterface::Instance;
    Frames(5);
    Pause();
    EXPECT_TRUE(Boxes().IsShopOpen());
    EXPECT_EQ(shop.Content->Get<engine::CanvasGroup>()->Alpha(), 1);
    EXPECT_FALSE(shop.SubtitleLabel->Host().IsActive()) << "without a title";
    EXPECT_FALSE(shop.PayCardOwnedLabel->Host().IsActiveInTree());

    Tap(*shop.CardList, 1);
    // Nothing has been bought yet, so leaving brings up a question. Cancelling it keeps the shop
    // open, and the next tap on the card buys it.
    shop.ClickDone();
    EXPECT_EQ(MessageBox::Instance->Title->Text(), "Leave?");
    MessageBox::Instance->ClickCancel();
    Tap(*shop.CardList, 1);
    // The way out is closed while a purchase is under way.
    EXPECT_FALSE(shop.DoneButton->IsInteractable());
    // Buy is called some frames after the tap. The last test of this file leaves the battle within
    // that gap.
    Frames(12);
    ASSERT_EQ(bought.size(), 1U);
    const auto reply = VanePackage::Make("play", OrderKind::Once);
    reply->DisplayToUserError = true;
    reply->ErrorText = "You cannot pay for that.";
    struct Banner : NetBoxes {
        std::string Text{};
        void ShowConnectionError(const std::string& text) override { Text = text; }
    } banner;
    // The banner is put in place just for this call, because it lives on the stack. It catches the
    // text that the player would see.
    NetBoxes::Use(&banner);
    Boxes().ShopRefused(bought[0], *reply);
    NetBoxes::Forget(banner);
    EXPECT_EQ(banner.Text, "Purchase Failed: You cannot pay for that.");
    Boxes().EnableShop(true, true);
    // The refused purchase has given back its price of 10.
    EXPECT_EQ(Campaign->Gold, 100);

    Boxes().ShopBought(0, offer.Offered);
    // After a purchase the shop closes without the question, and two clicks still call back once.
    shop.ClickDone();
    shop.ClickDone();
    Frames(10);
    EXPECT_EQ(Done, 1);
    EXPECT_FALSE(Boxes().IsShopOpen());
}

TEST_F(OverlaysTest, APurchaseThatWasNotSentIsUndoneWhenTheBattleIsLeft) {
    int bought = 0;
    Boxes().ShowShop(
        {.Offered = {Potion(7, 0, 5, 10)}, .Buy = [&](const auto&) { ++bought; }, .Done = Counted()});
    GUICardList& shelf = *ShopInterface::Instance->CardList;
    Tap(shelf, 0);
    Tap(shelf, 0);
    // The price is taken at once, before the purchase is sent: 100 - 10 = 90.
    EXPECT_EQ(Campaign->Gold, 90);
    LeaveBattle();
    Frames(20);
    EXPECT_EQ(Campaign->Gold, 100);
    EXPECT_EQ(Owned(7), 0);
    // Both counters start at 0 and can just rise, so a sum of 0 means that neither callback has
    // run.
    EXPECT_EQ(bought + Done, 0);
}
