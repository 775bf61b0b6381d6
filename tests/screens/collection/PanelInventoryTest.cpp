/*
 * Drives the inventory panel in a built scene and checks what its tabs list and how potions are
 * used up. A test puts cards and heroes straight into the campaign, opens the panel, lets frames
 * pass for the animations, and compares lists as names joined by commas. Using a potion leaves a
 * request in Connector->Sent, and the test then plays the server with Answer, so the request has
 * to come first. What follows is read from the hero list, the popups and the reward overlay.
 */
#include "cards/filter/ModalCardList.h"
#include "cards/filter/ScrollListFilter.h"
#include "cards/hookins/HookInHero.h"
#include "cards/widget/GUICard.h"
#include "engine/app/Engine.h"
#include "engine/authored/Loader.h"
#include "engine/core/Prototype.h"
#include "engine/core/Screen.h"
#include "engine/ui/Label.h"
#include "foundation/look/CardConfig.h"
#include "gui/boxes/MessageBox.h"
#include "gui/boxes/PopupAnimText.h"
#include "gui/buttons/GUIButton.h"
#include "gui/counters/GUILevelBar.h"
#include "gui/lists/ScrollInfinite.h"
#include "gui/screens/GUIRoot.h"
#include "screens/collection/PanelInventory.h"
#include "screens/shared/ModalCardDisplay.h"
#include "screens/shared/PanelRewardOverlay.h"
#include "state/cards/GlobalCard.h"
#include "state/cards/ServerHero.h"
#include "support/CardTexts.h"
#include "support/ExpectedLog.h"
#include "support/Hub.h"

namespace {

using enum CardMainType;

// The inventory of a player who owns nothing yet.
class InventoryTest : public HubTest {
  protected:
    void SetUp() override {
        engine::StartEngine();
        engine::Screen::Set({1920, 1080}, 160);
        HubTest::SetUp();
        // The rollback works on this campaign, which lets a refused request give back what it
        // took. TearDown detaches it before HubTest takes down its own state.
        NetRollback::Use(Campaign);
        // These are the lower bounds of the levels. AddHero starts a hero at 1200 and 40, so he is
        // 200 short of 1400 and 5 short of 45; gains of 300 and 10 cross one bound each.
        Rules->LevelXPTiers = {0, 1000, 1400, 2000};
        Rules->RenownXPTiers = {0, 45, 100};
        const char* scene = R"(<scene><use template="config/All"/><use template="cards/CardPool"/>
            <widget name="Canvas"><Canvas/><use template="gui/screens/GUIRoot">
                <at path="Screens"><use template="Screen" name="Menu"><GUIScreen ScreenContent="Content"/>
                    <use template="screens/collection/PanelInventory"/></use></at>
                <at path="Boxes"><use template="cards/filter/ModalCardList"/><use template="screens/shared/ModalCardDisplay"/></at>
                <at path="OverBoxes"><use template="screens/shared/PanelRewardOverlay" name="PanelRewardOverlay"/></at>
            </use></widget></scene>)";
        engine::Prototype::Enter(engine::Build(engine::ParseNode(scene, "test.xml")), nullptr, true);
        Frames(2);
    }
    void TearDown() override {
        NetRollback::Use(nullptr);
        HubTest::TearDown();
        engine::ResetEngine();
    }
    static PanelInventory& Inventory() { return *PanelInventory::Instance; }
    static void Open() {
        Inventory().Show();
        Frames(20);
    }
    static void Leave() {
        Inventory().ClickBack();
        Frames(20);
    }

    template <class Card = ServerCard>
    static std::shared_ptr<Card> MakeCard(int32_t id, const std::string& name, CardMainType mainType,
                                          CardSubType subType, int32_t number) {
        const auto card = std::make_shared<Card>();
        card->CardID = card->RealCardID = id;
        card->Name = name;
        card->MainType = mainType;
        card->SubType = subType;
        card->Number = number;
        return card;
    }
    std::shared_ptr<ServerCard> Own(int32_t id, const std::string& name, CardMainType mainType,
                                    CardSubType subType, int32_t number = 1) const {
        const auto card = MakeCard(id, name, mainType, subType, number);
        Campaign->Cards.Set(id, card);
        return card;
    }
    // A potion that gives a hero experience.
    std::shared_ptr<ServerCard> OwnTraining(int32_t number) const {
        const auto card = Own(306, "Years", Consumable, CardSubType::Misc, number);
        // Own fills in the basic fields, and the rest comes from a record in the server's form.
        // Field 17 has "hero=1", which potions made by Own alone lack; those are used without
        // choosing a hero. The number is repeated in field 27 so that both sources agree on the
        // count.
        card->UpdateFromJSON(TextNode(BoltWith({{0, "306"},
                                                {2, "Years"},
                                                {3, "c"},
                                                {4, "c"},
                                                {5, "mi"},
                                                {17, "hero=1"},
                                                {27, std::to_string(number)}})));
        return card;
    }
    void AddHero(int32_t id, const std::string& name, HeroClass heroClass) const {
        const auto hero = std::make_shared<ServerHero>();
        hero->HeroID = id;
        hero->Name = hero->Model = name;
        hero->Class = heroClass;
        hero->Owned = true;
        hero->XP = 1200;
        hero->RenownXP = 40;
        Campaign->Heroes.Set(id, hero);
    }

    // Walks the rows until GetListItem has none for the index. A hidden list also gives an empty
    // text, so that result alone does not tell an empty list from a hidden one. Hero rows are read
    // as ServerCard too.
    static std::string Names(const ScrollInfinite& list) {
        std::string names;
        for (int i = 0; list.Host().IsActiveInTree() && list.GetListItem(i); ++i)
            names += (i > 0 ? ", " : "") + list.GetBackingItem<ServerCard>(i)->Name;
        return names;
    }
    static std::string Shown() { return Names(*Inventory().CardList); }
    // The place counts from 0 and must exist, since the row is dereferenced without a test.
    static GUICard& Card(int place) {
        return static_cast<GUICard&>(*Inventory().CardList->GetListItem(place));
    }
    static bool CanBeTapped(int place) { return Card(place).Button->IsOn(); }
    // The button must be visible as well, so a glow on a tab inside a hidden group does not count.
    static bool IsMarked(const engine::Ref<engine::Object>& button) {
        return button->Find("Glow")->IsActive() && button->IsActiveInTree();
    }
    static GUICard& Hero(int place) {
        return static_cast<GUICard&>(*ModalCardList::Instance->CardList->GetListItem(place));
    }
    size_t Requests() const {
        return static_cast<size_t>(std::ranges::count_if(Connector->Sent, [](const PackagePointer& sent) {
            return sent->QueryValues().Get("a") == "consume";
        }));
    }
    // The whole text must match, so a popup with "+100" is not taken for "+10".
    static bool PopsUp(const std::string& text) {
        return std::ranges::any_of(
            GUIRoot::Instance->Host().GetAllBelow<PopupAnimText>(),
            [&](const PopupAnimText* popup) { return popup->TextGUI->Text() == text; });
    }
};

// With no potion owned, the first opening shows the abilities. After that the choice is
// remembered: the flag is added while the panel is closed, and on return the banner tab lists it,
// with both the tab and its group marked.
TEST_F(InventoryTest, OpensWhereThePlayerHasLeftIt) {
    Own(1, "Bolt", Ability, CardSubType::Ability);
    Open();
    EXPECT_EQ(Shown(), "Bolt") << "there is nothing to drink";
    EXPECT_TRUE(IsMarked(Inventory().ButtonAbility));
    Inventory().ShowCardsConsumable();
    EXPECT_TRUE(IsMarked(Inventory().ButtonConsumablePotion));
    Inventory().ShowCardsWarBanner();
    Leave();
    Own(2, "Flag", War, CardSubType::Banner);
    Open();
    EXPECT_EQ(Shown(), "Flag");
    EXPECT_TRUE(IsMarked(Inventory().ButtonWarBanner));
    EXPECT_TRUE(IsMarked(Inventory().ButtonWar));
    EXPECT_FALSE(Inventory().PanelButtonsConsumable->IsActive());
}

// Lost has number 0 and must not be listed. Bolt has ID 1 and Aim has ID 2, yet "Aim, Bolt" is
// expected, so the order is not that of the IDs.
TEST_F(InventoryTest, EachTabListsItsKindAndForgetsTheClassFilter) {
    Own(1, "Bolt", Ability, CardSubType::Ability)->Class = HeroClass::Mage;
    Own(2, "Aim", Ability, CardSubType::Ability)->Class = HeroClass::Archer;
    Own(3, "Lost", Ability, CardSubType::Ability, 0);
    Own(4, "Mace", Equipment, CardSubType::Weapon);
    Own(5, "Mail", Equipment, CardSubType::Armor);
    Own(6, "Broth", Consumable, CardSubType::Misc);
    Own(7, "Tonic", Consumable, CardSubType::Heal);
    Own(8, "Nerve", Consumable, CardSubType::Power);
    Own(9, "Wax", Resource, CardSubType::Craft)->Class = HeroClass::Priest;
    Own(10, "Quill", Resource, CardSubType::Quest);
    Own(11, "Keep", War, CardSubType::Level);
    Own(12, "Widow", War, CardSubType::Ally);
    Own(13, "Bell", War, CardSubType::Landmark);
    AddHero(1, "Ivo", HeroClass::Mage);
    AddHero(2, "Tansy", HeroClass::Rogue);
    Open();
    EXPECT_EQ(Shown(), "Broth") << "the first time he sees what he can drink at once";
    // Member function pointers pair each tab with the names it should list. No banner is owned, so
    // that tab gives an empty text.
    for (const auto& [show, names] :
         std::initializer_list<std::pair<void (PanelInventory::*)(), const char*>>{
             {&PanelInventory::ShowCardsAbility, "Aim, Bolt"},
             {&PanelInventory::ShowCardsEquipment, "Mace, Mail"},
             {&PanelInventory::ShowCardsHero, "Ivo, Tansy"},
             {&PanelInventory::ShowCardsCraft, "Wax"},
             {&PanelInventory::ShowCardsQuest, "Quill"},
             {&PanelInventory::ShowCardsWar, "Keep"},
             {&PanelInventory::ShowCardsWarBanner, ""},
             {&PanelInventory::ShowCardsWarAlly, "Widow"},
             {&PanelInventory::ShowCardsWarLandmark, "Bell"},
             {&PanelInventory::ShowCardsConsumablePotions, "Nerve, Tonic"},
             {&PanelInventory::ShowCardsConsumable, "Broth"}}) {
        (Inventory().*show)();
        Frames(2);
        EXPECT_EQ(Shown(), names);
    }

    Inventory().ShowCardsHero();
    auto& filter = *Inventory().CardList->Host().Get<ScrollListFilter>();
    engine::Object& classes = *filter.ClassFilterButtonBox;
    EXPECT_EQ(classes.Find("All/Number")->GetBelow<engine::Label>()->Text(), "2");
    // The filter is still set to rogue when the tab changes. Wax is a priest's card, so it would
    // be hidden if the filter stayed in force.
    filter.SetFilterByClass(HeroClass::Rogue);
    EXPECT_EQ(Shown(), "Tansy");
    Inventory().ShowCardsCraft();
    EXPECT_EQ(Shown(), "Wax") << "a class that was chosen for heroes hides nothing else";
    Inventory().ShowCardsHero();
    EXPECT_NE(Shown(), "Tansy") << "nor when he comes back";
}

// Broth is owned and idle, Haste is owned and running, and Luck is running but not owned. Haste is
// in both collections and appears once. The row of Luck has number 0, although the effect itself
// was made with 1.
TEST_F(InventoryTest, APotionThatIsActiveCannotBeUsedAgain) {
    for (const auto& [id, name] : {std::pair(1, "Luck"), {2, "Haste"}}) {
        const auto effect = MakeCard<GlobalCard>(id, name, Consumable, CardSubType::Misc, 1);
        effect->Deadline = std::make_shared<Timer>(60.0F);
        Campaign->GlobalCards.Set(id, effect);
    }
    Own(2, "Haste", Consumable, CardSubType::Misc, 3);
    const auto broth = Own(3, "Broth", Consumable, CardSubType::Misc);
    Open();
    ASSERT_EQ(Shown(), "Broth, Haste, Luck");
    EXPECT_TRUE(CanBeTapped(0));
    for (const int place : {1, 2}) {
        EXPECT_FALSE(CanBeTapped(place));
        EXPECT_EQ(Card(place).CardBackground->Color(), CardConfig::Instance->ShadeDarkLightColor);
    }
    EXPECT_EQ(Card(2).Card->Number, 0);
    // The number is changed without the panel being told, so the rows are refreshed by hand. A
    // potion that is used up cannot be tapped either.
    broth->Number = 0;
    Inventory().CardList->RefreshItems();
    EXPECT_FALSE(CanBeTapped(0));
}

// The second use comes before any answer and must send nothing. As this potion needs no hero, the
// request has no heroid and the hero list stays closed. The error that follows must leave the
// player with his one copy.
TEST_F(InventoryTest, APotionWithoutATargetIsUsedAtOnceAndNeverTwice) {
    const auto broth = Own(3, "Broth", Consumable, CardSubType::Misc);
    Open();
    Card(0).Click();
    ASSERT_TRUE(ModalCardDisplay::Instance->ButtonConsume->IsActiveInTree());
    ModalCardDisplay::Instance->ClickConsume();
    Inventory().ConsumeConsumable(broth);  // a second tap, before the answer
    EXPECT_EQ(Requests(), 1U);
    EXPECT_FALSE(Sent("a", "consume")->QueryValues().Has("heroid"));
    EXPECT_FALSE(ModalCardList::Instance->Host().IsActive());
    Answer(R"({"error":"CONSUME","errortext":"Not today.","errorShow":1})");
    EXPECT_EQ(broth->Number, 1) << "a refusal gives it back";
    EXPECT_TRUE(MessageBox::Instance->Host().IsActive());
}

// ConsumeConsumable opens the hero list and leaves the count at 2; the tap on a hero is what sends
// the request. The answer gives pairs of old value and gain: 1200 and 300 for experience, 40 and
// 10 for renown.
TEST_F(InventoryTest, TheListShowsWhatAHeroGains) {
    AddHero(1, "Ivo", HeroClass::Mage);
    AddHero(2, "Tansy", HeroClass::Rogue);
    const auto lesson = OwnTraining(2);
    Open();
    Inventory().ConsumeConsumable(lesson);
    Frames(20);
    ASSERT_EQ(Names(*ModalCardList::Instance->CardList), "Ivo, Tansy");
    EXPECT_NE(ModalCardList::Instance->LabelText->Text().find("Years (x 2):"), std::string::npos);
    Hero(0).Click();
    EXPECT_EQ(Sent("a", "consume")->QueryValues().Get("heroid"), "1");
    Answer(fmt::format(
        R"({{"heroXP":{{"heroID":1,"xp":[1200,300],"xp2":[40,10],"levelcards":["{}","{}"]}}}})", Bolt, Bolt));
    Frames(2);
    EXPECT_NE(ModalCardList::Instance->LabelText->Text().find("Years (x 1):"), std::string::npos);
    EXPECT_TRUE(PopsUp("+300"));
    // The cards wait under the hero's ID, here 1, until their animation has taken them out.
    EXPECT_EQ(Inventory().levelUpCards[1].size(), 2U);
    EXPECT_FALSE(PopsUp("+10")) << "renown comes half a second later";
    Frames(6);
    EXPECT_TRUE(PopsUp("+10"));
    Frames(22);
    const HookInHero& hookIn = *Hero(0).GetHookIn<HookInHero>();
    // 1200 + 300 is 1500, which is 100 past 1400, and that level is 2000 - 1400 = 600 wide. Renown
    // goes the same way: 50 is 5 past 45, with 100 - 45 = 55 to fill.
    EXPECT_EQ(hookIn.SliderXP->CounterXP->Text(), "100 / 600");
    EXPECT_EQ(hookIn.SliderRenown->CounterXP->Text(), "5 / 55");
    for (const char* line : {"LEVEL UP!", "RENOWN UP!"}) EXPECT_TRUE(ExpectedLog::Has(line)) << line;
    EXPECT_TRUE(Inventory().levelUpCards[1].empty()) << "they have flown out";

    // The list stays open. Of two quick taps, the first uses the last copy, the second requests nothing.
    Hero(1).Click();
    Hero(0).Click();
    // One request is from the first tap of the test and one from Hero(1). The last tap on Hero(0)
    // finds no copy and adds none.
    EXPECT_EQ(Requests(), 2U);
    EXPECT_TRUE(ExpectedLog::Has("SELECT HERO CARD: No consumable cards left"));
    EXPECT_EQ(MessageBox::Instance->Text->Text(), "You have none left.");
    AnswerWithoutNews();
    EXPECT_NE(ModalCardList::Instance->LabelText->Text().find("Years (x 0):"), std::string::npos);
}

// The list is closed after the answer in the first round and before it in the second. Either way
// the card must appear in the overlay and be gone after its flight. Each round uses up one of the
// two copies.
TEST_F(InventoryTest, CardsOfANewLevelAreShownWhenTheListIsClosedAtOnce) {
    AddHero(1, "Ivo", HeroClass::Mage);
    const auto lesson = OwnTraining(2);
    const auto flying = [] { return PanelRewardOverlay::Instance->Host().GetAllBelow<GUICard>().size(); };
    Open();
    for (const bool isAnsweredBefore : {true, false}) {
        Inventory().ConsumeConsumable(lesson);
        Frames(20);
        Hero(0).Click();
        // Here the answer arrives when the hero list is already closed, so showing the card must
        // not depend on that list.
        if (!isAnsweredBefore) ModalCardList::Instance->OnBack();
        Answer(fmt::format(R"({{"heroXP":{{"heroID":1,"xp":[1200,300],"levelcards":["{}"]}}}})", Bolt));
        Frames(2);
        if (isAnsweredBefore) ModalCardList::Instance->OnBack();
        Frames(5);
        EXPECT_EQ(flying(), 1u) << isAnsweredBefore;
        Frames(100);
        EXPECT_EQ(flying(), 0u) << isAnsweredBefore;
    }
}

// The potion needs a hero, so the list is used even when there is nobody to put in it, and its
// message takes the place of the rows.
TEST_F(InventoryTest, WithoutHeroesTheListSaysThatNoneIsAvailable) {
    const auto lesson = OwnTraining(1);
    Open();
    Inventory().ConsumeConsumable(lesson);
    EXPECT_EQ(ModalCardList::Instance->LabelMessage->Text(), "There are no available heroes.");
}

}  // namespace
