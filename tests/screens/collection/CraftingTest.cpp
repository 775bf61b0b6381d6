/*
 * Checks the workshop, in which a player crafts, upgrades and dismantles cards in two slots. The
 * fixture builds a hub with cards, recipes and a ServerCrafting, then a scene with the panel. A
 * test opens a type of work, chooses a card from the list and clicks the result card of a slot,
 * which takes the ingredients at once and sends a request. Tell and AnswerAction play the server
 * and set the state of the jobs, and a refusal has to give back what was taken. Taps for more
 * copies are held back and sent together, so many tests watch when that request goes out.
 */
#include "cards/filter/ScrollListFilter.h"
#include "cards/widget/GUICard.h"
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/core/Screen.h"
#include "engine/ui/Label.h"
#include "gui/boxes/MessageBox.h"
#include "gui/buttons/GUIButton.h"
#include "gui/lists/ScrollInfinite.h"
#include "screens/collection/CraftingJob.h"
#include "screens/collection/PanelCrafting.h"
#include "screens/shared/Offers.h"
#include "state/campaign/ServerArea.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerCard.h"
#include "state/codes/ServerConst.h"
#include "state/crafting/ServerCrafting.h"
#include "state/crafting/ServerRecipes.h"
#include "support/CardTexts.h"
#include "support/Hub.h"

namespace {

using Status = ServerCraftingJob::JobStatus;
using Type = ServerCraftingJob::JobType;
// The JSON below uses the bare numbers: Flame is 1, Mace 2, Tonic 3, Vellum 40, Iron 41 and Spirit
// 42.
enum Cards { Flame = 1, Mace, Tonic, Vellum = 40, Iron, Spirit };

// The workshop of a premium player, who has 20 of each ingredient and 1000 gold. A flame costs 2 vellum, a
// mace 3 iron and 25 gold, a tonic 2 spirits. Crafting and upgrading take a minute, dismantling 30 seconds.
class CraftingTest : public HubTest {
  protected:
    void SetUp() override {
        engine::StartEngine();
        engine::Screen::Set({1920, 1080}, 160);
        HubTest::SetUp();
        Connect();
        // Hands Campaign to NetRollback, which TearDown has to undo.
        NetRollback::Use(Campaign);
        Campaign->IsPremium = true;
        Campaign->Gold = 1000;
        Campaign->Gold2 = 50;
        // At 60 gems per hour, skipping a whole minute costs one gem.
        Rules->SkipCraftingGemsPerHourFirst = 60;
        for (const int part : {Vellum, Iron, Spirit})
            Own(part, 20, ServerCard::CardType::ResourceCraft, CardMainType::Resource);
        Own(Flame, 0, ServerCard::CardType::Ability, CardMainType::Ability);
        Own(Mace, 0, ServerCard::CardType::EquipmentWeapon, CardMainType::Equipment);
        Own(Tonic, 0, ServerCard::CardType::Consumable, CardMainType::Consumable);
        Hub->ServerRecipes = Recipes = std::make_shared<ServerRecipes>();
        // The flame has no recipe of its own and takes its cost from the base card 40, two of it.
        // Mace and tonic are listed with 3 of card 41 and 2 of card 42.
        Recipes->UpdateFromJSON(engine::Json::Parse(
            R"({"rules":{"ability":{"basecard":40,"basecost":[2],"time":[60]},"equip":{"goldcost":[25],"time":[60]},
                "potion":{"time":[60]},"upgrade":{"time":[60]},"dismantle":{"time":30,"ability":[3]}},
                "recipes":[{"ID":2,"in":[[41,3]]},{"ID":3,"in":[[42,2]]}]})"));
        // The recipes refer to the cards in Campaign, so those must be entered before.
        for (const int card : {Flame, Mace, Tonic})
            Recipes->CraftingCards["global"].push_back(Campaign->Cards.Get(card));
        Hub->ServerCrafting = Workshop = &engine::Object::Create("Workshop").Add<ServerCrafting>();
        Tell(R"({"st":"Idle"},{"st":"Idle"})");

        const std::string scene =
            R"(<scene><use template="config/Battle"/><use template="gui/models/ModelDisplayer"/><widget name="Canvas"><Canvas/>
            <use template="gui/screens/GUIRoot"><at path="Screens"><use template="Screen" name="Menu"><GUIScreen ScreenContent="Content"/>
                <use template="screens/collection/PanelCrafting"/></use></at></use></widget></scene>)";
        engine::Prototype::Enter(engine::Build(engine::ParseNode(scene, "test.xml")), nullptr, true);
        Frames(2);
        Panel = PanelCrafting::Instance;
        Panel->Show();
        Frames(10);
    }
    // Undoes SetUp in reverse: NetRollback lets go of Campaign before the hub is torn down, and
    // the engine goes last.
    void TearDown() override {
        NetRollback::Use(nullptr);
        HubTest::TearDown();
        engine::ResetEngine();
    }

    // Enters a new card under the ID and replaces one that is there, so tests call it again to
    // change a number. A pointer taken earlier keeps showing the old card. The returned card can
    // be altered further, for instance its upgraded copies.
    std::shared_ptr<ServerCard> Own(int32_t id, int32_t number, ServerCard::CardType type,
                                    CardMainType main) {
        const auto card = std::make_shared<ServerCard>(type);
        card->CardID = card->RealCardID = id;
        card->Name = "Card " + std::to_string(id);
        card->MainType = main;
        card->Class = HeroClass::Archer;
        card->Number = number;
        card->HasUpgradeData = true;
        Campaign->Cards.Set(id, card);
        return card;
    }
    void Tell(const std::string& jobs) {
        Workshop->UpdateFromJSON(engine::Json::Parse(R"({"cj":[)" + jobs + "]}"));
    }
    // A job that makes a tonic out of spirits, with 600 seconds to go. That is long enough for
    // held-back taps to keep waiting for a while.
    static std::string Working(const std::string& more) {
        return R"({"st":"Working","ty":"Craft","t":600,"ct":60,"m":1,"c":[")" +
               BoltWith({{0, "42"}, {27, "2"}}) + R"("],"rc":")" + BoltWith({{0, "3"}, {27, "1"}}) + "\"" +
               more + "}";
    }
    void AnswerAction(int slot, const std::string& job) {
        Answer(R"({"craftaction":{"s":)" + std::to_string(slot) + R"(,"cj":)" + job + "}}");
        Frames();
    }

    // `cards` is the panel's function for a group of cards. It is null for upgrades, which the
    // tests open without choosing a group. The frames after each step let the screens change
    // before the next click.
    void Open(Type type, void (PanelCrafting::*cards)()) const {
        Panel->ClickMainType(static_cast<int>(type));
        Frames(10);
        if (cards) (Panel.Get()->*cards)();
        Frames(10);
    }
    // Searches the visible cards of the list and throws if the card is not among them. One test
    // relies on that to show that a card is not offered.
    GUICard& Shown(int32_t id) const {
        for (ListItem* item : Panel->CardList->GetListItems())
            if (auto* card = dynamic_cast<GUICard*>(item);
                card->Host().IsActiveInTree() && card->Card->CardID == id)
                return *card;
        throw std::runtime_error("card " + std::to_string(id) + " is not shown");
    }
    void Choose(int32_t id) const {
        Shown(id).Click();
        Frames();
    }
    CraftingJob& Slot(size_t slot) const { return *Panel->CraftingJobs.at(slot); }
    std::shared_ptr<ServerCraftingJob> Job(int slot) const { return Workshop->Jobs.at(slot); }
    int32_t Owned(int32_t card) const { return Campaign->GetCardCount(card); }
    // Counts over everything sent since the test began, so a second request of the same kind shows
    // as 2.
    size_t Requests(std::string_view action) const {
        return static_cast<size_t>(std::ranges::count_if(Connector->Sent, [&](const auto& package) {
            return package->QueryValues().Get("action") == action;
        }));
    }

    std::shared_ptr<ServerRecipes> Recipes{};
    ServerCrafting* Workshop = nullptr;
    engine::Ref<PanelCrafting> Panel{};
};

TEST_F(CraftingTest, ACraftedCardIsFinishedForGemsAndClaimed) {
    Open(Type::Craft, &PanelCrafting::ClickCraftSubType_Ability);
    Choose(Flame);
    EXPECT_EQ(Slot(0).BannerLabel->Text(), "<size=-30>01:00</size>");
    Slot(0).ClickResultCard();
    Frames();
    ASSERT_EQ(Requests("craft"), 1u);
    EXPECT_EQ(Sent("action", "craft")->QueryValues().Get("cards"), "1");
    // The two vellum are gone before the server has answered.
    EXPECT_EQ(Owned(Vellum), 18);
    EXPECT_FALSE(Slot(0).SkipButton->Host().IsActiveInTree()) << "the server has not begun yet";

    AnswerAction(
        0, R"({"st":"Working","ty":"Craft","t":60,"ct":60,"rc":")" + BoltWith({{0, "1"}, {27, "1"}}) + "\"}");
    Frames();
    EXPECT_TRUE(Slot(0).SkipButton->Host().IsActiveInTree());
    Slot(0).ClickSkip();
    // The second click comes before the answer and must not send or cost anything: 50 gems become
    // 49, not 48.
    Slot(0).ClickSkip();
    Frames();
    EXPECT_EQ(Requests("skip"), 1u);
    EXPECT_EQ(Campaign->Gold2, 49);
    AnswerAction(0, R"({"st":"Done","ty":"Craft","rc":")" + BoltWith({{0, "1"}, {27, "1"}}) + "\"}");
    EXPECT_EQ(Slot(0).BannerLabel->Text(), "Claim");

    Slot(0).ClickResultCard();
    // The card is the player's with the click. The answer below must not add it a second time.
    EXPECT_EQ(Owned(Flame), 1);
    Panel->ClickBack();  // the animation goes on although the panel is closed
    AnswerAction(0, R"({"st":"Idle"})");
    Frames(60);
    EXPECT_EQ(Owned(Flame), 1);
    EXPECT_FALSE(Slot(0).Banner->Host().IsActive()) << "the place is free";
}

TEST_F(CraftingTest, ARefusedJobGivesAllBackAndKeepsTheChoice) {
    Open(Type::Craft, &PanelCrafting::ClickCraftSubType_Gear);
    Choose(Mace);
    // The refund below has to match what the mace cost, not the recipe that was looked up last.
    Recipes->GetCardRecipe(*Campaign->Cards.Get(Flame));  // the player has looked at another recipe
    Slot(0).ClickResultCard();
    Frames();
    // The mace takes 25 gold and 3 iron at once, and the refusal gives back both.
    EXPECT_EQ(Campaign->Gold, 975);
    EXPECT_EQ(Owned(Iron), 17);
    Answer(R"({"error":"CRAFT"})");
    Frames();
    EXPECT_EQ(Campaign->Gold, 1000);
    EXPECT_EQ(Owned(Iron), 20);
    EXPECT_EQ(Job(0)->Status, Status::Idle);
    // The chosen card stays in the slot, so the player can try again without searching for it.
    ASSERT_NE(Job(0)->TargetCard, nullptr);
    EXPECT_EQ(Job(0)->TargetCard->CardID, Mace);
}

// ---- more copies ------------------------------------------------------------------------------------------

TEST_F(CraftingTest, TapsOnMoreAreOneRequestAlsoWhenThePlayerLeaves) {
    Tell(R"({"st":"Idle"},)" + Working(""));
    for (int tap = 0; tap < 3; ++tap) Slot(1).ClickAdd();
    // Each tap takes two spirits at once: 20 less 6 leaves 14.
    EXPECT_EQ(Owned(Spirit), 14);
    Frames(45);
    EXPECT_EQ(Requests("incr"), 0u) << "another tap may follow";
    // Closing the panel ends the wait. The request names the new total, which is the one copy of
    // the job and the three taps.
    Panel->ClickBack();
    ASSERT_EQ(Requests("incr"), 1u);
    EXPECT_EQ(Sent("action", "incr")->QueryValues().Get("newNumber"), "4");
}

TEST_F(CraftingTest, WaitingTapsAreSentBeforeAPauseAndBeforeARefresh) {
    Tell(Working("") + "," + Working(""));
    Slot(0).ClickAdd();
    engine::World::Instance().TellPaused(true);
    // The pause sends the tap without any frame in between, since none may follow.
    EXPECT_EQ(Requests("incr"), 1u);
    AnswerAction(0, Working(""));
    Slot(1).ClickAdd();
    Workshop->RefreshCrafting();
    Frames();
    // The count covers the whole test: one request from the pause and one that goes out because of
    // the refresh.
    EXPECT_EQ(Requests("incr"), 2u);
}

TEST_F(CraftingTest, AJobThatTheServerSendsAgainUndoesWaitingTaps) {
    Tell(Working("") + R"(,{"st":"Idle"})");
    Slot(0).ClickAdd();
    Slot(0).ClickAdd();
    EXPECT_EQ(Owned(Spirit), 16);
    EXPECT_EQ(Job(0)->ResultCard->Number, 3);
    // The server's job knows nothing of the two taps, so its word replaces them: the four spirits
    // come back and the result falls from 3 to 1.
    Tell(Working("") + R"(,{"st":"Idle"})");
    EXPECT_EQ(Owned(Spirit), 20);
    EXPECT_EQ(Job(0)->ResultCard->Number, 1);
    // Long enough for a held-back request to go out, if one were left.
    Frames(80);
    EXPECT_EQ(Requests("incr"), 0u);
    Slot(0).RefreshTimers();
    Slot(0).ClickSkip();
    EXPECT_EQ(Requests("skip"), 1u) << "nothing waits any more";
}

TEST_F(CraftingTest, TapsOnMoreAreSentBeforeTheWorkIsOver) {
    std::string last = Working("");
    // Shortens the time left from 600 to 8 seconds. With 600 the taps still wait after 45 frames,
    // while here they have to be sent within 35, or the job could end first.
    last.replace(last.find("600"), 3, "8");
    Tell(last + R"(,{"st":"Idle"})");
    Slot(0).ClickAdd();
    Frames(35);
    EXPECT_EQ(Requests("incr"), 1u);
}

// ---- two places -------------------------------------------------------------------------------------------

TEST_F(CraftingTest, AJobCanOnlyUseWhatTheOtherHasLeft) {
    Campaign->Gold = 30;
    Tell(Working("") + R"(,{"st":"Idle"})");
    Open(Type::Craft, &PanelCrafting::ClickCraftSubType_Gear);
    // The first slot is busy, so the mace goes to the second. When the first becomes idle, the
    // next choice lands there, and both slots then hold a mace.
    Choose(Mace);
    EXPECT_EQ(Slot(1).BannerLabel->Text(), "<size=-30>01:00</size>");
    Workshop->UpdateJobFromJSON(0, engine::Json::Parse(R"({"st":"Idle"})"));
    Choose(Mace);
    Slot(0).ClickResultCard();
    Frames();
    // 30 gold are enough for one mace. The 5 left over do not pay for the other, which the second
    // slot has to notice although its own choice has not changed.
    EXPECT_EQ(Campaign->Gold, 5);
    EXPECT_EQ(Slot(1).BannerLabel->Text(), "Components\nMissing");
    Slot(1).ClickResultCard();
    // The click on the second slot explains what is missing and sends nothing.
    EXPECT_EQ(Requests("craft"), 1u);
    EXPECT_EQ(MessageBox::Instance->Text->Text(), "You do not have enough for this yet.\nGold: 5 of 25");
}

TEST_F(CraftingTest, ACopyCannotBeChosenForBothJobs) {
    Own(Flame, 2, ServerCard::CardType::Ability, CardMainType::Ability);
    Tell(Working("") + R"(,{"st":"Idle"})");
    Open(Type::Dismantle, &PanelCrafting::ClickCraftSubType_Ability);
    // Two copies are owned and both go to the second slot, as the first is busy.
    Choose(Flame);
    Choose(Flame);
    Workshop->UpdateJobFromJSON(0, engine::Json::Parse(R"({"st":"Idle"})"));
    Panel->RefreshCards();
    // With the first slot free again there is room for another copy, but none is left to choose.
    EXPECT_FALSE(Shown(Flame).Button->Interactable());
}

TEST_F(CraftingTest, ATapThatCanDoNothingSaysWhy) {
    const auto title = [] { return MessageBox::Instance->Title->Text(); };
    // The single copy lies in a deck, so it cannot be dismantled, and the message has to name that
    // deck.
    Own(Mace, 1, ServerCard::CardType::EquipmentWeapon, CardMainType::Equipment)->UsedInDecks = 1;
    const auto deck = std::make_shared<ServerDeck>();
    deck->Name = "Wolves";
    deck->HeroEquipment[0].SetCardID(0, Mace);
    Campaign->Decks.Set(1, deck);
    Open(Type::Dismantle, &PanelCrafting::ClickCraftSubType_Gear);
    Choose(Mace);
    EXPECT_NE(MessageBox::Instance->Text->Text().find("Wolves"), std::string::npos);
    MessageBox::Instance->ClickOK();
    // With both slots at work there is no place for the choice, which is the second reason a tap
    // can fail.
    Tell(Working("") + "," + Working(""));
    Open(Type::Craft, &PanelCrafting::ClickCraftSubType_Ability);
    Choose(Flame);
    EXPECT_EQ(title(), "Workshop Busy");
}

// ---- the list ---------------------------------------------------------------------------------------------

TEST_F(CraftingTest, ShowPotionsLeadsBackToTheScreenBefore) {
    Panel->ClickBack();
    Frames(20);
    // Remembers the screen from which the potions are opened, as the way back must lead there and
    // not to the choice of work.
    GUIScreen* before = GUIScreen::CurrentActiveScreen();
    Panel->ShowPotions();
    Frames(20);
    EXPECT_EQ(GUIScreen::CurrentActiveScreen(), Panel->ScreenCardList.Get());
    EXPECT_TRUE(Shown(Tonic).Button->Interactable());
    Panel->ScreenCardList->ClickBack();
    Frames(20);
    EXPECT_EQ(GUIScreen::CurrentActiveScreen(), before);
    EXPECT_FALSE(Panel->IsVisible());
    // The same list opened in the usual way must have forgotten the detour.
    Open(Type::Upgrade, nullptr);
    Panel->ScreenCardList->ClickBack();
    Frames(20);
    EXPECT_EQ(GUIScreen::CurrentActiveScreen(), Panel->ScreenMainSelect.Get()) << "back is as it always is";
}

TEST_F(CraftingTest, ATypeChosenWhileTheOldListFadesOutIsKept) {
    Open(Type::Upgrade, nullptr);
    Panel->ScreenCardList->ClickBack();
    // One short frame leaves the list in the middle of its fading. The choice made now must
    // outlive the end of that fading.
    Frames(1, 0.02);
    Panel->ClickMainType(static_cast<int>(Type::Craft));
    Frames(20);
    EXPECT_EQ(Panel->CurrentMainType(), Type::Craft);
    Panel->ClickCraftSubType_Potion();
    Frames(10);
    EXPECT_TRUE(Shown(Tonic).Button->Interactable());
}

TEST_F(CraftingTest, SpareCopiesCanBeTakenBackUntilTheyAreDismantled) {
    const auto bolt = Own(Flame, 4, ServerCard::CardType::Ability, CardMainType::Ability);
    // Of four copies two are upgraded, which leaves two to choose.
    bolt->NumberUpgraded = 2;
    Open(Type::Dismantle, &PanelCrafting::ClickCraftSubType_Ability);
    Choose(Flame);
    EXPECT_TRUE(Shown(Flame).Button->Interactable());
    Choose(Flame);
    EXPECT_FALSE(Shown(Flame).Button->Interactable()) << "the others are upgraded";
    // Takes one copy out of the slot, and the card in the list can be chosen once more.
    Slot(0).ClickInCard(0);
    EXPECT_TRUE(Shown(Flame).Button->Interactable());
    Choose(Flame);
    // News of idle jobs must not clear what the player has laid into the slot.
    Tell(R"({"st":"Idle"},{"st":"Idle"})");  // as when the job in the other slot has ended
    Slot(0).ClickResultCard();
    Frames();
    ASSERT_EQ(Requests("craft"), 1u);
    // Each copy is listed by itself, so two flames read "1,1".
    EXPECT_EQ(Sent("action", "craft")->QueryValues().Get("cards"), "1,1");
    EXPECT_EQ(Owned(Flame), 2);
    EXPECT_EQ(Slot(0).AnchorResultCard->GetBelow<GUICard>(engine::Parts::All)->Card->CardID, Vellum)
        << "what they become stays in sight";
}

TEST_F(CraftingTest, TheButtonForAllSpareCopiesShowsWhileOneIsLeft) {
    Own(Flame, 6, ServerCard::CardType::Ability, CardMainType::Ability)->NumberUpgraded = 4;
    Open(Type::Dismantle, &PanelCrafting::ClickCraftSubType_Ability);
    const engine::Object& button = *Panel->ButtonDismantleSelectAuto;
    EXPECT_TRUE(button.IsActive());
    Panel->ClickDismantleSelectAuto();
    // Six copies less four upgraded ones leave two, and with both chosen the button has nothing
    // more to do.
    EXPECT_EQ(Slot(0).GetCardsUsed(Flame), 2);
    EXPECT_FALSE(button.IsActive());
    Slot(0).ClickInCard(0);
    EXPECT_TRUE(button.IsActive());
    Choose(Flame);
    EXPECT_FALSE(button.IsActive());
    // Without upgrade data for the flame, the copies that a deck can hold are kept: 10 less 4 is
    // 6. The mace is entered as an ability here, to fall under the group that is open, and as a
    // mythic card keeps two: 5 less 2 is 3.
    Own(Flame, 10, ServerCard::CardType::Ability, CardMainType::Ability)->HasUpgradeData = false;
    Own(Mace, 5, ServerCard::CardType::Ability, CardMainType::Ability)->NumberUpgraded = 2;
    Campaign->Cards.Get(Mace)->Rarity = ServerConst::Mythic;
    Panel->ClickDismantleSelectAuto();
    EXPECT_EQ(Slot(0).GetCardsUsed(Flame), 6) << "a deck holds four";
    EXPECT_EQ(Slot(0).GetCardsUsed(Mace), 3) << "and two mythic ones";
}

TEST_F(CraftingTest, AnUpgradeDoesNotUseTheCopyThatIsBeingUpgraded) {
    Own(Flame, 5, ServerCard::CardType::Ability, CardMainType::Ability);
    Open(Type::Upgrade, nullptr);
    // An upgrade uses up two copies and needs a third to work on. Of five copies the first upgrade
    // leaves three, but one of them is still being upgraded, so the second lacks a copy.
    for (const size_t slot : {0u, 1u}) {
        Choose(Flame);
        Slot(slot).ClickResultCard();
        Frames();
    }
    EXPECT_EQ(Owned(Flame), 3);
    EXPECT_EQ(Requests("craft"), 1u);
    EXPECT_EQ(MessageBox::Instance->Title->Text(), "Crafting Problem");
}

TEST_F(CraftingTest, NoMoreCopiesAreUpgradedThanADeckHolds) {
    // There are plenty of copies, so the limit must come from the upgraded ones. The first job
    // makes them four, as many as a deck holds, and the second is turned down.
    Own(Flame, 11, ServerCard::CardType::Ability, CardMainType::Ability)->NumberUpgraded = 3;
    Open(Type::Upgrade, nullptr);
    for (const size_t slot : {0u, 1u}) {
        Choose(Flame);
        Slot(slot).ClickResultCard();
        Frames();
    }
    EXPECT_EQ(Requests("craft"), 1u);
    EXPECT_EQ(MessageBox::Instance->Title->Text(), "Components Missing");
    Open(Type::Upgrade, nullptr);
    EXPECT_ANY_THROW(Shown(Flame)) << "it is not offered any more";
}

TEST_F(CraftingTest, WithoutUpgradeDataEveryCardMayBeUpgraded) {
    Own(Flame, 9, ServerCard::CardType::Ability, CardMainType::Ability);
    // The mark is taken from every card, not just from the flame.
    for (const auto& [id, card] : Campaign->Cards) card->HasUpgradeData = false;
    Open(Type::Upgrade, nullptr);
    EXPECT_EQ(Shown(Flame).Card->CardID, Flame);
    EXPECT_EQ(Workshop->SpareCopies(*Campaign->Cards.Get(Flame)), 0) << "its plain copies are of use";
}

TEST_F(CraftingTest, UsingUpCardsOfAPartyHasToBeConfirmed) {
    // The upgrade would leave three of five copies while the decks use four, so the player is
    // asked first. The request goes out with his OK.
    Own(Flame, 5, ServerCard::CardType::Ability, CardMainType::Ability)->UsedInDecks = 4;
    Open(Type::Upgrade, nullptr);
    Choose(Flame);
    Slot(0).ClickResultCard();
    Frames();
    EXPECT_EQ(Requests("craft"), 0u);
    MessageBox::Instance->ClickOK();
    EXPECT_EQ(Requests("craft"), 1u);
}

TEST_F(CraftingTest, DismantlingTheLastCopyThatAnAreaRequiresHasToBeConfirmed) {
    const auto market = std::make_shared<ServerArea>();
    market->Name = "Market";
    market->RequiredCards = Campaign->Cards.Get(Mace);
    Campaign->Areas.Set(11, market);
    // With one copy the area's needs are at stake and the box asks. With two, one remains for the
    // area and the request goes out without a question. The expected count, copies less one, is
    // therefore 0 and then 1.
    for (const int copies : {1, 2}) {
        Own(Mace, copies, ServerCard::CardType::EquipmentWeapon, CardMainType::Equipment);
        Tell(R"({"st":"Idle"},{"st":"Idle"})");
        Open(Type::Dismantle, &PanelCrafting::ClickCraftSubType_Gear);
        Choose(Mace);
        Slot(0).ClickResultCard();
        Frames();
        EXPECT_EQ(Requests("craft"), copies - 1u);
        if (copies == 1) {
            EXPECT_NE(MessageBox::Instance->Text->Text().find("You need one to enter Market."),
                      std::string::npos);
        }
        // Dismisses the question without agreeing, so the first pass sends nothing.
        MessageBox::Instance->ClickScreen();
    }
}

TEST_F(CraftingTest, TheLastCopyIsNoSpareWhileItIsBeingUpgraded) {
    Own(Flame, 3, ServerCard::CardType::Ability, CardMainType::Ability);
    Open(Type::Upgrade, nullptr);
    Choose(Flame);
    Slot(0).ClickResultCard();
    Frames();
    // Two of three copies are used up, and the one left is the one being worked on. It counts as
    // owned but must not be offered for dismantling.
    ASSERT_EQ(Owned(Flame), 1);
    Open(Type::Dismantle, &PanelCrafting::ClickCraftSubType_Ability);
    EXPECT_FALSE(Shown(Flame).Button->Interactable());
}

// Stands in for the offers while it lives: it registers itself when made and withdraws when it
// goes. ShowPremium keeps the callback and returns true, so a test can complete the purchase
// whenever it likes.
struct Shop : Offers {
    Callback Bought{};
    Shop() { Use(this); }
    ~Shop() override { Forget(*this); }
    bool ShowPremium(int32_t, Callback bought) override { return Bought = std::move(bought), true; }
};

TEST_F(CraftingTest, TheChosenCraftingSlotSlidesToTheMiddleOnlyAsFarAsTheOtherStaysVisible) {
    // Returns how far the two slots have moved sideways on a screen of this size. The frames first
    // let the layout follow the new size and at the end let the sliding finish.
    const auto slid = [&](glm::vec2 screen) {
        engine::Screen::Set(screen, 160);
        Frames(2);
        Open(Type::Craft, &PanelCrafting::ClickCraftSubType_Ability);
        Choose(Flame);
        Frames(100);
        return Panel->CraftingJobsContainer->Transform().LocalPosition().x;
    };
    // The wider the screen, the more room beside the slots: the full 490 at 2340, half of it at
    // 1920 and nothing at 1440.
    EXPECT_FLOAT_EQ(slid({2340, 1080}), 490);
    EXPECT_NEAR(slid({1920, 1080}), 245, 1) << "the chat's tab is there";
    EXPECT_EQ(slid({1440, 1080}), 0);
}

TEST_F(CraftingTest, TheSecondPlaceIsForSale) {
    Shop shop;
    Campaign->IsPremium = false;
    Tell(Working("") + R"(,{"st":"Idle"})");
    Open(Type::Craft, &PanelCrafting::ClickCraftSubType_Ability);
    Choose(Flame);
    // The free slot is locked without premium, so it does not count as a place for the card.
    EXPECT_EQ(MessageBox::Instance->Title->Text(), "Workshop Busy") << "nothing can lie there yet";
    Slot(1).ClickResultCard();
    ASSERT_TRUE(shop.Bought);
    EXPECT_EQ(Requests("craft"), 0u);
    // The purchase has to be entered before the callback runs, since the callback is what makes
    // the panel look again and remove the lock.
    Campaign->IsPremium = true;
    shop.Bought();
    EXPECT_FALSE(Slot(1).ImageLock->IsActive());
    Choose(Flame);
    Slot(1).ClickResultCard();
    Frames();
    EXPECT_EQ(Requests("craft"), 1u);
}

}  // namespace
