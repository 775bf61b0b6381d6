/*
 * Checks the box that shows a single card in large: its extra information, the explanations of the
 * card's signs, the second card beside it and the button to consume it. The box is one shared
 * instance that is filled anew by each Show(), so the tests call it repeatedly and look for
 * remains of the previous card. A list passed along with the card decides by its tag whether the
 * second card appears.
 */
#include "engine/authored/Loader.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "foundation/look/CardConfig.h"
#include "gui/GuiTest.h"
#include "gui/lists/IItemList.h"
#include "screens/shared/ModalCardDisplay.h"
#include "state/cards/ServerCard.h"
#include "support/CardTexts.h"

namespace {

struct TaggedList : IItemList {
    std::string Tag{};
    // The getters return references, so the empty list has to live as long as the object.
    std::vector<AdjustItemFunction> None{};
    explicit TaggedList(std::string tag) : Tag(std::move(tag)) {}
    const std::vector<AdjustItemFunction>& GetAdjustPre() const override { return None; }
    const std::vector<AdjustItemFunction>& GetAdjustPost() const override { return None; }
    void ClickItem(ListItem&) override {}
    bool HasTag(std::string_view tag) const override { return tag == Tag; }
    void SetTag(const std::vector<std::string>&) override {}
    void ClearTags() override {}
};

class ModalCardDisplayTest : public GuiTest {
  protected:
    void SetUp() override {
        GuiTest::SetUp();
        LoadGui(R"(<use template="config/All"/><use template="screens/shared/ModalCardDisplay"/>)");
        CardConfig::Instance->CardTemplateBase = engine::Template("cards/widget/GUICard");
    }
    static ModalCardDisplay& Box() { return *ModalCardDisplay::Instance; }
    // A card with one ally slot and no landmark set, so the box should fill the ally line and
    // leave the landmark line hidden.
    static std::shared_ptr<ServerCard> Battlefield() {
        auto card = std::make_shared<ServerCard>();
        card->MainType = CardMainType::War;
        card->SubType = CardSubType::Level;
        card->Text = "A muddy ford.";
        card->WarLevelAllySlot = 1;
        return card;
    }
};

TEST_F(ModalCardDisplayTest, TheNextCardKeepsNothingOfTheLast) {
    EXPECT_FALSE(Box().Host().IsActive());
    const TaggedList upgrades("upgrade");
    // The tag "upgrade" brings up the arrow and the second anchor. The list is passed by address
    // and therefore stays alive until the end of the test.
    Box().Show(std::make_shared<ServerCard>(), &upgrades);
    EXPECT_TRUE(Box().ArrowImage->IsActive());
    EXPECT_TRUE(Box().CardAnchorB0->IsActive());

    // Without a list, the arrow and the second anchor from the call before must disappear.
    Box().Show(Battlefield());
    Frames(3);
    EXPECT_FALSE(Box().ArrowImage->IsActive());
    EXPECT_FALSE(Box().CardAnchorB0->IsActive());
    EXPECT_EQ(Box().PanelExtraInfoTitle->Text(), "Battlefield");
    EXPECT_EQ(Box().PanelExtraInfoBattlefieldAlly->Text(), "<line-indent=5%>1 Ally slot.");
    EXPECT_FALSE(Box().PanelExtraInfoBattlefieldLandmark->Host().IsActiveInTree());
    EXPECT_EQ(Box().TooltipContainer->ChildCount(), 2);

    // A plain card has nothing to explain, so the battlefield's panel and tooltips must not
    // linger.
    Box().Show(std::make_shared<ServerCard>());
    Frames(3);
    EXPECT_FALSE(Box().PanelExtraInfo->IsActive());
    EXPECT_FALSE(Box().TooltipContainer->IsActive());
    Tap(Box().CardAnchor->Transform().Position());
    EXPECT_FALSE(Box().Host().IsActive()) << "whoever taps on the card itself wants to go on";

    Box().Show(std::make_shared<ServerCard>());
    GUIRoot::Instance->ClickBackKey();
    EXPECT_FALSE(Box().Host().IsActive());
}

TEST_F(ModalCardDisplayTest, TellsWhatTheSignsOfACardMean) {
    // Joins the texts of the visible rows in their order on screen. A separator follows each text,
    // so the expected string ends with one as well.
    const auto told = [] {
        std::string signs;
        for (const engine::Object* row : Box().Signs->Children())
            if (row->IsActiveInTree()) signs += row->Find("Text")->Get<engine::Label>()->Text() + "; ";
        return signs;
    };
    // The signs come from the bolt's own data and from the fields set below: the class Archer
    // yields "Only for Archers", for example, and a rarity of 2 "Rare".
    const auto shot = std::make_shared<ServerCard>(TextNode(BoltWith({{17, "ed=2"}})));
    shot->MainType = CardMainType::Ability;
    shot->SubType = CardSubType::Ability;
    shot->Class = HeroClass::Archer;
    shot->Attack = ServerCard::AttackType::Range;
    shot->ScopeNeg = true;
    shot->Text = "Hit all adjacent enemies. Remove one POS card each.";
    shot->Rarity = 2;
    Box().Show(shot);
    EXPECT_EQ(told(),
              "Mana cost; Extra damage; Ranged attack; Ice damage; Area of effect; Only for "
              "Archers; Harmful effect; Helpful effect; Rare; ");
    const TaggedList upgrades("upgrade");
    // The same card again, so the missing signs can only be due to the list.
    Box().Show(shot, &upgrades);
    EXPECT_EQ(told(), "") << "the other card stands there";
}

TEST_F(ModalCardDisplayTest, ACardWithoutCopiesCannotBeConsumed) {
    int consumed = 0;
    const auto card = std::make_shared<ServerCard>();
    // Show() comes first because it sets up the box for the card; the button is then added to it.
    // The callback counts a use only if it receives this very card.
    const auto offer = [&] {
        Box().Show(card);
        Box().ShowConsumeButton([&](const auto& used) { consumed += used == card; });
    };
    offer();
    EXPECT_FALSE(Box().ButtonConsume->Get<engine::Button>()->IsInteractable());
    card->Number = 1;
    // The card is offered anew after its number has changed, so the button is judged by the new
    // count.
    offer();
    EXPECT_TRUE(Box().ButtonConsume->Get<engine::Button>()->IsInteractable());
    Box().ClickConsume();
    // The second click must have no effect: the first has already used the card and closed the
    // box.
    Box().ClickConsume();
    EXPECT_EQ(consumed, 1);
    EXPECT_FALSE(Box().Host().IsActive());
}

}  // namespace
