/*
 * Taps through the gear part of the deck editor and checks the places, the card list, the glow and
 * the ids stored in the deck. SetUp adds three weapons and one other piece of gear, sets the owned
 * counts and switches the editor to gear. A test then opens a place of a hero, which fills the
 * list, and chooses a card there by name. The listener added in SetUp counts selection changes
 * over the whole test.
 */
#include "cards/filter/ModalCardFilterBox.h"
#include "cards/widget/CardGlowManager.h"
#include "engine/ui/Image.h"
#include "screens/collection/EditorTest.h"
#include "screens/shared/HeroStatsPanel.h"
#include "support/CardTexts.h"

namespace {

class SubPanelEquipmentTest : public EditorTest {
  protected:
    void SetUp() override {
        EditorTest::SetUp();
        using enum ServerCard::CardType;
        AddCard(201, "Staff", HeroClass::Mage, 1, 0, EquipmentWeapon)
            ->UpdateFromJSON(TextNode(BoltWith({{0, "201"},
                                                {1, "201"},
                                                {2, "Staff"},
                                                {3, "w"},
                                                {4, "e"},
                                                {5, "we"},
                                                {17, "st=DamageMelee:4,Move:-1"}})));
        AddCard(202, "Club", HeroClass::All, 1, 0, EquipmentWeapon);
        AddCard(203, "Knife", HeroClass::Rogue, 2, 0, EquipmentWeapon);
        AddCard(204, "Hood", HeroClass::Rogue, 1, 3, EquipmentOther);
        // These counts are set by hand and have to fit the cards above. Only the rogue has an
        // entry for armor, so the second place of the first hero has nothing to offer.
        Campaign->CardWeaponCountByClass = {{HeroClass::Mage, 1}, {HeroClass::All, 1}, {HeroClass::Rogue, 1}};
        Campaign->CardArmorCountByClass = {{HeroClass::Rogue, 1}};
        Open("");
        Gear = Editor->EquipmentInterface;
        // Added before gear is shown, so a change reported while showing it would be counted as
        // well.
        Gear->SelectionChanged.Add([this] { ++Changes; });
        Editor->ShowMainSelection_Gear();
        Frames(9, 0.05);
    }
    void OpenPlace(int hero, int place) const { Tap(Gear->GetHeroSlot(hero, place)->Host()); }
    bool IsLit(int place) const {  // of the first hero
        return Gear->GetHeroSlot(0, place)->GlowManager->GlowImage->Host().IsActiveInTree();
    }
    void Choose(const std::string& name) const {
        GUICard* card = Shown(*Gear->CardList, name);
        // A failed assertion leaves only this helper; the test that called it goes on.
        ASSERT_TRUE(card) << name;
        Tap(card->Host());
    }

    engine::Ref<SubPanelEquipment> Gear{};
    int Changes = 0;
};

TEST_F(SubPanelEquipmentTest, GearCanBeEquippedUnlessAnotherHeroWearsIt) {
    EXPECT_EQ(Gear->GetHeroSlot(0, 1)->Card->Text, "<size=+25>No Items\nOwned</size>");
    EXPECT_TRUE(IsLit(0) && !IsLit(1)) << "there is something for the first place only";
    EXPECT_TRUE(Gear->SlotWarnings[4]->IsActive());
    EXPECT_TRUE(Slot(2).WarnGear->IsActive());
    // This filter is for ability cards only.
    ModalCardFilterBox::Instance->CurrentFilters = {CardFilterType::Poison};
    OpenPlace(0, 0);
    // The staff is for mages and the knife for rogues, so the first hero is offered only the club,
    // which fits all classes. It is listed although the filter asks for poison.
    EXPECT_EQ(Names(*Gear->CardList), "Club");
    EXPECT_FALSE(Gear->GearFilterRarity->Host().IsActive());
    Choose("Club");
    EXPECT_EQ(Editor->CurrentDeck->GetHeroEquipmentID(0, 0), 202);
    EXPECT_EQ(Gear->GetHeroSlot(0, 0)->Card->Name, "Club");

    OpenPlace(1, 0);
    EXPECT_EQ(Names(*Gear->CardList), "Club, Staff");
    Choose("Club");
    // The refused tap leaves the list open for the second hero, so the staff can be chosen below
    // without opening the place again.
    EXPECT_EQ(Gear->CurrentHeroSlot, 1) << "there is only one";
    const auto note = [this](const std::string& name) {
        const auto* text = Shown(*Gear->CardList, name)->PanelHookIn->GetBelow<engine::Label>();
        return text ? text->Text() : "";
    };
    EXPECT_EQ(note("Club"), "Worn by\n" + Editor->CurrentDeck->Heroes.Get(0)->Name);
    EXPECT_EQ(note("Staff"), "");
    Choose("Staff");
    EXPECT_EQ(Editor->CurrentDeck->GetHeroEquipmentID(1, 0), 201);
    EXPECT_EQ(Changes, 4);
    EXPECT_EQ(Text(Slot(1).InfoPanel->Damage), "3-5") << "he is told what it gives him";
}

TEST_F(SubPanelEquipmentTest, GearCanBeUnequipped) {
    OpenPlace(2, 0);
    Choose("Club");
    // The club was the first hero's only choice for this place, as the other two weapons do not
    // fit his class.
    EXPECT_FALSE(IsLit(0)) << "another wears the only one";
    OpenPlace(2, 0);
    Choose("Knife");
    OpenPlace(2, 0);
    // The entry for unequipping appears because the place holds the knife; an empty place, as in
    // the test above, lists gear alone.
    EXPECT_EQ(Names(*Gear->CardList), "Unequip, Club, Knife");
    Choose("Unequip");
    EXPECT_EQ(Editor->CurrentDeck->GetHeroEquipmentID(2, 0), 0);
    EXPECT_EQ(Gear->GetHeroSlot(2, 0)->Card->Name, "Weapon");

    OpenPlace(2, 1);
    EXPECT_TRUE(Gear->GearFilterRarity->Host().IsActive()) << "there is an epic one";
    // Down and up together make one click. It filters out the hood, the only armor there is for
    // the rogue, so the list shows its message instead.
    Gear->GearFilterRarity->OnPressDown(0);
    Gear->GearFilterRarity->OnPressUp(0);
    EXPECT_EQ(Text(Gear->CardListMessage), "No cards available");
    Tap(Gear->BackButton->Host());
    // -1 means that no place is open.
    EXPECT_EQ(Gear->CurrentHeroSlot, -1);
    EXPECT_TRUE(Gear->PanelEquipmentSlots->IsActiveInTree());
}

}  // namespace
