/*
 * Gives heroes directly to a slot and to an entry of the hero list, without a campaign, and checks
 * the figures, labels and buttons that result. The figures come from MakeFigure and end up in the
 * container of the ModelDisplayer, where Figures and Brightness find them whether the slot or the
 * list asked for them. Most changes need frames to pass before they can be read, so the tests run
 * some between an action and its check.
 */
#include "engine/ui/Label.h"
#include "foundation/scene/BattleAbove.h"
#include "gui/buttons/GUIButton.h"
#include "gui/models/ModelDisplay.h"
#include "gui/models/ModelDisplayer.h"
#include "screens/collection/HeroListItem.h"
#include "screens/collection/HeroSlot.h"
#include "screens/shared/HeroStatsPanel.h"
#include "screens/shared/InjuryPanel.h"
#include "state/cards/ServerHero.h"
#include "support/UiTest.h"

namespace {

// A slot and an entry of the hero list with their figures.
class HeroSlotTest : public UiTest, private BattleAbove {
  protected:
    // The prefix shows in the name of the finished figure, which proves that it was made here.
    engine::Object* MakeFigure(const std::string& model) const override {
        return &engine::Object::Create("Figure of " + model);
    }
    void SetUp() override {
        UiTest::SetUp();
        BattleAbove::Use(this);
        Slot = Load(R"(<use template="config/GameConfig"/><use template="gui/models/ModelDisplayer"/>
                       <use template="screens/collection/HeroSlot"/><use template="screens/collection/HeroListItem"/>)")
                   .GetBelow<HeroSlot>(engine::Parts::All);
        Slot->DoStart();
    }
    // The hook stays in place until UiTest has torn down, and is removed before the fixture that
    // it points to is gone.
    void TearDown() override {
        UiTest::TearDown();
        BattleAbove::Use(nullptr);
    }
    static std::shared_ptr<ServerHero> MakeHero(int32_t id, const std::string& name) {
        const auto hero = std::make_shared<ServerHero>();
        hero->HeroID = id;
        hero->Name = name;
        hero->Model = name;
        hero->Class = HeroClass::Mage;
        return hero;
    }
    static std::vector<ModelDisplay*> Figures() {
        return ModelDisplayer::Instance->ModelContainer->GetAllBelow<ModelDisplay>(engine::Parts::All);
    }
    // Sixty frames pass first, so that a gradual change of the shade has ended. At least one
    // figure must exist, or at() throws.
    static float Brightness() {
        Frames(60);
        return Figures().at(0)->Brightness();
    }
    HeroSlot* Slot = nullptr;
};

TEST_F(HeroSlotTest, StarsFitTheirPlate) {
    Slot->SetHero(MakeHero(1, "Wyn"));
    for (const int32_t highest : {0, 4}) {
        Slot->InfoPanel->SetRarityStars(0, highest);
        Frames(2);
        const engine::Label& stars = *Slot->InfoPanel->LabelRarityStars;
        // More than 20 units of the plate's width must stay free beside the text.
        EXPECT_LT(stars.PreferredWidth() + 20, stars.Host().Parent()->Rect()->Size().x) << highest;
    }
}

TEST_F(HeroSlotTest, ShowsOneFigureAndDimsAnInjuredHero) {
    const auto mage = MakeHero(1, "Wyn");
    Slot->SetHero(mage);
    const ModelDisplay* figure = Figures().at(0);
    EXPECT_EQ(figure->Host().Name(), "Model: Figure of Wyn");
    EXPECT_FALSE(Slot->NoHeroLabel->Host().IsActive());
    for (const int32_t highest : {0, 4}) {  // 0: no cards of the hero's class; 4: mythic ones only
        Slot->InfoPanel->SetRarityStars(4, highest);
        EXPECT_EQ(Slot->InfoPanel->LabelRarityStars->Host().Parent()->IsActive(), highest == 4);
    }
    Slot->SetHero(mage);
    // Compares addresses: setting the same hero again must keep the display and not build a new
    // one. The const_cast is there because both vectors need the same element type.
    EXPECT_EQ(Figures(), std::vector{const_cast<ModelDisplay*>(figure)}) << "the same hero stays";

    mage->Injuries = 3;
    // The mage already has three injuries here, but this update names hero 2. The slot has to
    // ignore it and stay at full brightness until an update for its own hero arrives.
    Slot->HeroUpdated(*MakeHero(2, "Other"));
    EXPECT_EQ(Brightness(), 1);
    Slot->HeroUpdated(*mage);
    EXPECT_EQ(Brightness(), Slot->InjuredModelShade);
    // The hero is still injured, so this also shows that dimming takes the place of the shade for
    // injuries.
    Slot->DimModel(true);
    EXPECT_NEAR(Brightness(), 0.3F, 1e-4);

    Slot->SetHero(nullptr);
    Frame();
    // The display itself outlives the hero. It stays in the container without a model, so the
    // count is one and not zero.
    ASSERT_EQ(Figures().size(), 1U);
    EXPECT_FALSE(Figures()[0]->Model);
    EXPECT_TRUE(Slot->NoHeroLabel->Host().IsActive());
    EXPECT_FALSE(Slot->InfoPanel->Host().IsActive());
}

TEST_F(HeroSlotTest, TheShadowShowsTheStateOfTheHerosButton) {
    GUIButton& button = *Slot->ButtonSelectHeroModel;
    // Disabled before there is a figure, so that the new shadow has to take over a state that was
    // set earlier.
    button.SetInteractable(false);
    Slot->SetHero(MakeHero(1, "Wyn"));
    const engine::Ref<engine::Graphic> shadow = button.TargetGraphic;
    EXPECT_EQ(shadow->Tint(), button.Colors().Disabled) << "a new figure is marked like the last one";
    Slot->Select(true);
    button.SetInteractable(true);
    Frames(20);
    // Selection wins over the button's own colours. Once it ends, the shadow goes back to the
    // normal colour.
    EXPECT_EQ(shadow->Tint(), Slot->ShadowSelectColor);
    Slot->Select(false);
    Frames(20);
    EXPECT_EQ(shadow->Tint(), button.Colors().Normal);
}

TEST_F(HeroSlotTest, ADisabledHeroIsDimInTheList) {
    auto* item = engine::Object::FindActive("HeroListItem")->Get<HeroListItem>();
    item->SetDisplayObject(MakeHero(1, "Wyn"), 0, 1);
    EXPECT_EQ(item->Name->Text(), "Wyn");
    item->SetEnabled(false);
    EXPECT_NEAR(Brightness(), 0.3F, 1e-4);
    EXPECT_EQ(item->Name->Color(), item->DisabledColor);
    EXPECT_FALSE(item->Button->Interactable());
    item->SetEnabled(true);
    EXPECT_EQ(Brightness(), 1);
    // Hides the figure of the list by its tag. The display still exists, so Figures()[0] can be
    // read.
    ModelDisplayer::Instance->ShowTag("selectList", false);
    EXPECT_FALSE(Figures()[0]->Host().IsActiveInTree());
}

TEST_F(HeroSlotTest, SlotAndListShowHowLongAHeroHasToRest) {
    auto* item = engine::Object::FindActive("HeroListItem")->Get<HeroListItem>();
    const auto hurt = MakeHero(1, "Wyn"), well = MakeHero(2, "Ada");
    hurt->Injuries = 3;
    // 3725 seconds are 1 hour, 2 minutes and 5 seconds. The test compares the first five
    // characters, "01:02", so the five spare seconds may run down without changing the result.
    hurt->InjuryTimer->StartTimer(3725, 3725);
    const auto shown = [](const InjuryPanel& marks) {
        return marks.Host().IsActiveInTree() ? marks.Counter->Text().substr(0, 5) : "";
    };
    // The healthy hero stands between two turns of the injured one, so the marks have to vanish
    // and come back in the same slot and entry.
    for (const auto& [hero, time] : {std::pair(hurt, "01:02"), {well, ""}, {hurt, "01:02"}}) {
        Slot->SetHero(hero);
        item->SetDisplayObject(hero, 0, 1);
        Frame();
        EXPECT_EQ(shown(*Slot->Injuries), time);
        EXPECT_EQ(shown(*item->Injuries), time);
    }
    Slot->SetHero(nullptr);
    EXPECT_EQ(shown(*Slot->Injuries), "");
}

}  // namespace
