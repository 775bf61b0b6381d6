/*
 * Checks what the box about a hero shows of him: stats, skills with their locks, injuries and the
 * view at his highest level. The fixture keeps one hero, whom Become fills from JSON as the server
 * would send him; Show then opens the box on him, and Skills turns the drawn skill cards into a
 * short string to compare. After each change to the hero or the rules the tests call Show again
 * before they read the box.
 */
#include "../../shared/ShopTest.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "gui/elements/ColorGroup.h"
#include "screens/flow/boxes/ModalHeroInfoBox.h"
#include "screens/shared/InjuryPanel.h"
#include "screens/shared/ModalCardDisplay.h"
#include "state/cards/ServerHero.h"

namespace {

class ModalHeroInfoBoxTest : public ShopTest {
  protected:
    void SetUp() override {
        ShopTest::SetUp();
        Load(
            R"(<use template="screens/flow/boxes/ModalHeroInfoBox"/><use template="screens/shared/ModalCardDisplay"/>)");
        Hero->Owned = true;
        Become(7, 1, R"("lc":["102|2|0","103|1|0","104|1|0"],"statsm":"300|8|4|9|1|30|0|1|4|3")");
    }
    // The default for more is a harmless entry and not an empty string, because the format puts a
    // comma before it and the JSON would end in a stray one.
    void Become(int level, int renown, const std::string& more = R"("i":0)") const {
        Hero->UpdateFromJSON(engine::Json::Parse(
            fmt::format(R"({{"ID":11,"n":"Mira\nof Ash","m":"mage","hc":"mage","l":{},"l2":{},)"
                        R"("stats":"120|8|2|3|1|10|0|1|3|2",{}}})",
                        level, renown, more)));
        // The version at the highest level may be missing. Where it exists it counts as owned,
        // even when the hero himself does not.
        if (Hero->MaxLevelVersion) Hero->MaxLevelVersion->Owned = true;
    }
    void Show(HeroCard::ShowAs showAs = HeroCard::ShowAs::Actual) const { Box().Show(Hero, showAs); }
    static ModalHeroInfoBox& Box() { return *ModalHeroInfoBox::Instance; }
    static bool IsShown(const ModalHeroInfoBox::Part& part) { return part->IsActiveInTree(); }

    // For each skill: U upgraded, u not upgraded yet, L locked; g behind it if it is grey.
    static std::string Skills() {
        // A lock outranks a missing upgrade, and "?" stands for a card that fits no case. "ULgLg"
        // means one upgraded skill and two locked, grey ones; places out of sight add nothing.
        std::string all;
        for (size_t i = 0; i < Box().SkillCardAnchors.size(); ++i) {
            if (!IsShown(Box().SkillCardAnchors[i])) continue;
            const auto* card = Box().SkillCardAnchors[i]->GetBelow<GUICard>();
            all += IsShown(Box().SkillCardLocks[i])         ? "L"
                   : IsShown(Box().SkillCardUpgradeReqs[i]) ? "u"
                   : card->Card->ShowUpgradedIfAny          ? "U"
                                                            : "?";
            if (card->CardBackground->Color() != engine::Color::White()) all += "g";
        }
        return all;
    }

    std::shared_ptr<ServerHero> Hero = std::make_shared<ServerHero>();
};

TEST_F(ModalHeroInfoBoxTest, ShowsThatAHeroHasToRest) {
    // The second 0 proves that the panel also goes away again once it has been shown.
    for (const int32_t injuries : {0, 3, 0}) {
        Hero->Injuries = injuries;
        Show();
        EXPECT_EQ(IsShown(Box().Injuries->Host()), injuries > 0);
    }
}

TEST_F(ModalHeroInfoBoxTest, SkillsComeWithLevelsAndGrowWithRenown) {
    EXPECT_FALSE(IsShown(Box().Host()));
    Show();
    EXPECT_EQ(Skills(), "ULgLg");
    EXPECT_EQ(Box().StatArmor->Text(), "3/1");
    EXPECT_EQ(Box().StatMove->Text(), "3+2");
    EXPECT_FALSE(Box().StatRange->Host().IsActiveInTree()) << "he strikes beside him";
    EXPECT_EQ(Box().ClanCardText->Text(), "[missing]");

    // Switches to the version with its own stats, 300 life instead of 120, and the second click
    // must bring back exactly what was there.
    Box().ClickToggleMaxLevel();
    EXPECT_EQ(Skills(), "UUU");
    EXPECT_EQ(Box().StatLife->Text(), "300");
    Box().ClickToggleMaxLevel();
    EXPECT_EQ(Skills(), "ULgLg");
    EXPECT_EQ(Box().StatLife->Text(), "120");

    // At level 15 all three skills are open, but without renown none is upgraded.
    Become(15, 0);
    Show();
    EXPECT_EQ(Skills(), "uuu");
}

TEST_F(ModalHeroInfoBoxTest, TheHighestLevelIsShownOnlyForOwnHeroesWhoCanStillGrow) {
    const auto canToggle = [] { return Box().ButtonToggleMaxLevel->Host().IsActive(); };
    Become(15, 2);
    Show();
    EXPECT_TRUE(canToggle());
    EXPECT_FALSE(Box().LabelDisclaimer->Host().IsActive());
    // One more renown than before, and nothing is left to gain, so the button goes.
    Become(15, 3);
    Show();
    EXPECT_FALSE(canToggle());

    Hero->Owned = false;
    Become(7, 0);
    for (const auto showAs : {HeroCard::ShowAs::Area, HeroCard::ShowAs::Max}) {
        Show(showAs);
        EXPECT_FALSE(canToggle());
        EXPECT_TRUE(Box().LabelDisclaimer->Host().IsActive());
        EXPECT_EQ(Skills(), "LLL");
    }
}

TEST_F(ModalHeroInfoBoxTest, AHeroWithFewerSkillsLeavesTheirPlacesEmpty) {
    Hero->LevelSkills.pop_back();
    Show();
    EXPECT_EQ(Skills(), "ULg");
    // The hero still has two skills, but the rules now name only one level that brings a skill, so
    // one place is left. Level 7 is past 5, hence it is open.
    Rules->HeroSkillLevels = {5};
    Show();
    EXPECT_EQ(Skills(), "U");
    Hero->LevelSkills.clear();
    Show();
    EXPECT_EQ(Skills(), "");
}

TEST_F(ModalHeroInfoBoxTest, ATappedSkillIsShownLargeAndBackLeadsToTheHero) {
    Campaign->Heroes.Set(11, Hero);
    // The box looks the ID up among the campaign's heroes, where only 11 was set, and stays closed
    // for an unknown one.
    Box().Show(12);
    EXPECT_FALSE(IsShown(Box().Host())) << "nobody has heard of him";
    Box().Show(11);
    Box().SkillCardAnchors[0]->GetBelow<GUICard>()->Click();
    EXPECT_TRUE(IsShown(ModalCardDisplay::Instance->Host()));
    GUIRoot::Instance->ClickBackKey();
    EXPECT_TRUE(IsShown(Box().Host()));
    GUIRoot::Instance->ClickBackKey();
    EXPECT_FALSE(IsShown(Box().Host()));
}

}  // namespace
