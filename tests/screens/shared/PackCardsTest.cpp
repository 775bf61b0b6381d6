/*
 * Checks how opened packs are presented: cards are turned by taps, the continue button works once
 * they have been turned, and closing the box calls back to whoever showed the pack. Packs can
 * arrive late, during a battle or while another is open, and then wait their turn. ShowLoading()
 * and StopLoading() keep the box open for packs still on their way. The last two tests follow
 * gained cards through the PanelRewardOverlay instead.
 */
#include "ShopTest.h"
#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/input/Input.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "foundation/scene/UtilScene.h"
#include "gui/buttons/GUIButton.h"
#include "screens/shared/PackCards.h"
#include "screens/shared/PanelRewardOverlay.h"
#include "state/upward/RunningBattle.h"
#include "support/LookFirst.h"

class PackCardsTest : public ShopTest {
  protected:
    void SetUp() override {
        ShopTest::SetUp();
        Load(
            R"(<use template="screens/shared/PackCards"/><use template="screens/shared/PanelRewardOverlay"/>)");
    }
    static PackCards& Box() { return *PackCards::Instance; }
    void Open(const RecordList<ServerCard>& cards) {
        // Done counts the packs that have been closed, and the frames give the cards time to
        // arrive before a test taps on them.
        Box().ShowCards(cards, [this] { ++Done; });
        Frames(20);
    }
    int Done = 0;
};

TEST_F(PackCardsTest, ThePackCanBeClosedOnceAllItsCardsAreTurned) {
    const std::string seen = "seen" + std::to_string(VaneNetwork::GetUserID());
    // A known value to start from: the box writes a different one once the last card has been
    // turned.
    VQPlayerPrefs::SetInt(seen, 7);
    Box().ShowLoading();
    const auto gold = std::make_shared<ServerCard>(DetailedCardType::Gold);
    gold->UniqueID = 2;
    // The empty entry takes up no slot, so the three cards are tapped as 0, 1 and 2.
    Open({Potion(7, 0, 3, 0), nullptr, Potion(8, 1, 0, 0), gold});  // one reward has yielded no card
    Tap(*Box().CardList, 0);
    Tap(*Box().CardList, 2);
    Frames(10);
    EXPECT_FALSE(Box().ButtonContinue->IsInteractable());
    EXPECT_EQ(VQPlayerPrefs::GetInt(seen), 7) << "one is news still";
    Tap(*Box().CardList, 1);
    EXPECT_NE(VQPlayerPrefs::GetInt(seen), 7);
    Frames(10);
    EXPECT_TRUE(Box().ButtonContinue->IsInteractable());
    std::string lit;
    // An enabled card is one the player gains something of; the potion with an amount of 0 goes
    // dark when turned.
    for (const GUICard* card : Box().CardList->GetCards()) lit += card->Enabled() ? "x" : "-";
    EXPECT_EQ(lit, "x-x") << "he gets nothing of the second one";
    // The back key must not close the box, even though the continue button is already usable.
    GUIRoot::Instance->ClickBackKey();
    EXPECT_TRUE(Box().Host().IsActive());
    Box().ClickDone();
    EXPECT_EQ(Done, 1);
    EXPECT_FALSE(GUIRoot::Instance->HasActiveModalScreens());
}

TEST_F(PackCardsTest, QuickTapsTurnTheCardsOneAfterAnother) {
    const auto epic = Potion(7, 0, 1, 0), another = Potion(9, 1, 1, 0);
    epic->Rarity = another->Rarity = 3;
    Open({epic, another, Potion(8, 2, 0, 0)});
    // No frames are run between these taps, so they pile up and must be worked off in order.
    for (const int slot : {0, 1, 2}) Tap(*Box().CardList, slot);
    Frames(15);
    // The third card goes dark only when it is turned. After 15 frames it is still waiting, and 25
    // frames later its turn has come.
    EXPECT_TRUE(Box().CardList->GetCard(8)->Enabled());
    Frames(25);
    EXPECT_FALSE(Box().CardList->GetCard(8)->Enabled()) << "he gets nothing of it";
    EXPECT_TRUE(Box().ButtonContinue->IsInteractable());
}

TEST_F(PackCardsTest, ATapBesideTheCardsTurnsOverTheNextOne) {
    Open({Potion(7, 0, 1, 0), Potion(8, 1, 1, 0)});
    Tap(*Box().CardList, 0);
    LookFirst({5, 5});
    // Press and release go into separate frames, so that they arrive as a real tap.
    for (const auto what : {engine::InputEvent::Kind::Press, engine::InputEvent::Kind::Release}) {
        engine::Input::Feed({.What = what, .Position = {5, 5}});
        Frames(1);
    }
    Frames(20);
    EXPECT_TRUE(Box().ButtonContinue->IsInteractable());
}

TEST_F(PackCardsTest, APackWithoutCardsClosesAtOnce) {
    Box().ShowLoading();
    // There is nothing to turn, so the callback runs without a tap or ClickDone().
    Open({nullptr});
    EXPECT_EQ(Done, 1);
    EXPECT_FALSE(Box().Host().IsActive());
}

TEST_F(PackCardsTest, OnePackLeadsToTheNext) {
    // The first callback opens the second pack itself, so closing the first must not shut the box
    // that has just been refilled. Only the second pack raises Done.
    Box().ShowCards({Potion(7, 0, 1, 0)}, [this] { Open({Potion(8, 0, 1, 0)}); });
    Frames(20);
    Box().ClickDone();
    Frames(20);
    ASSERT_TRUE(Box().Host().IsActive());
    EXPECT_TRUE(Box().CardList->GetCard(8));
    Box().ClickDone();
    EXPECT_EQ(Done, 1);
}

TEST_F(PackCardsTest, TheBoxStaysOpenWhileAnotherPackIsAwaited) {
    // Loading is counted, not just switched: two calls need two StopLoading() before the box
    // closes.
    for (int pack = 0; pack < 2; ++pack) Box().ShowLoading();
    Box().StopLoading();
    EXPECT_TRUE(Box().Host().IsActive());
    Box().StopLoading();
    EXPECT_FALSE(Box().Host().IsActive());
}

TEST_F(PackCardsTest, ALatePackWaitsForTheEndOfTheBattle) {
    struct : RunningBattle {
        int32_t Battle = 5;
        int32_t CurrentBattle() override { return Battle; }
    } running;
    // The battle is a local object registered by its address, hence the reset to nullptr at the
    // end.
    RunningBattle::Use(&running);
    Open({Potion(7, 0, 1, 0)});
    Open({Potion(8, 0, 1, 0)});
    EXPECT_FALSE(Box().Host().IsActive());
    // ShowLoading() marks the next pack as asked for, so it is shown despite the battle, while 7
    // and 8 go on waiting.
    Box().ShowLoading();
    Open({Potion(9, 0, 1, 0)});
    EXPECT_TRUE(Box().CardList->GetCard(9)) << "the player has opened it in the battle";
    Box().ClickDone();
    Frames(20);
    EXPECT_FALSE(Box().Host().IsActive());
    // With 0 no battle is running, and the waiting packs come up in the order of their arrival.
    running.Battle = 0;
    for (const int card : {7, 8}) {
        Frames(20);
        EXPECT_TRUE(Box().CardList->GetCard(card));
        Box().ClickDone();
    }
    EXPECT_EQ(Done, 3);
    RunningBattle::Use(nullptr);
}

TEST_F(PackCardsTest, APackThatComesWhileAnotherIsOpenIsShownAfterIt) {
    Open({Potion(7, 0, 1, 0)});
    Box().ShowLoading();
    Open({Potion(8, 0, 1, 0)});
    // Ends the wait, but must neither close the open pack nor drop the one queued behind it.
    Box().StopLoading();  // a third pack was refused
    for (const int card : {7, 8}) {
        Frames(20);
        ASSERT_TRUE(Box().CardList->GetCard(card)) << card;
        Box().ClickDone();
    }
    EXPECT_EQ(Done, 2);
    EXPECT_FALSE(Box().Host().IsActive());
}

TEST_F(PackCardsTest, GainedCardsFlyOffOneAfterTheOther) {
    PanelRewardOverlay& overlay = *PanelRewardOverlay::Instance;
    overlay.ShowCards({Potion(7, 0, 1, 0), Potion(8, 1, 1, 0)}, GUIRoot::Instance->Host());
    const auto flying = [&] { return overlay.Host().GetAllBelow<GUICard>().size(); };
    // The starts are staggered: one card after 2 frames, both after 7, and none left after 37.
    Frames(2);
    EXPECT_EQ(flying(), 1U);
    Frames(5);
    EXPECT_EQ(flying(), 2U);
    Frames(30);
    EXPECT_EQ(flying(), 0U);
}

TEST_F(PackCardsTest, ACardThatFliesUpFromTheUpperEdgeStaysOnTheScreen) {
    PanelRewardOverlay& overlay = *PanelRewardOverlay::Instance;
    engine::Object& edge = engine::Object::Create("Edge", &GUIRoot::Instance->Host(), true);
    // y grows upwards, so this point lies 20 below the upper edge at 1080, and a card rising from
    // it would leave the screen unless held back.
    edge.Transform().SetPosition({960, 1060, 0});
    overlay.ShowCards({Potion(7, 0, 1, 0)}, edge);
    Frames(8);
    const GUICard& card = *overlay.Host().GetBelow<GUICard>();
    EXPECT_LT(Util::PixelsOf(*card.CardAnimator->FrontSide).Max().y, 1080);
}
