/*
 * Checks which texts and parts a HeroStatsPanel shows for heroes whose stats are made up by the
 * test. The fixture builds a small panel from markup, and Show() hands it the shared hero with a
 * fresh set of stats; the tests then read labels and active flags. The result also depends on the
 * panel's own switches and on the card being played on the registered BattleBoard, so tests set
 * those before they call Show().
 */
#include "battle/board/BattleBoard.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/look/GameConfig.h"
#include "screens/shared/HeroStatsPanel.h"
#include "state/cards/ServerCard.h"
#include "support/UiTest.h"

#include <cmath>
#include <map>

namespace {

struct SomeHero : IHeroBaseInfo {
    // A stat missing from either map reads as 0, so a test names just the stats it is about.
    std::map<Stat, int32_t> Now{}, Before{};
    // One character per element, indexed by the element's number without a range check, so a test
    // must supply enough of them for the elements the panel asks about.
    std::string Elements = "     ";
    int32_t ServerHeroID() const override { return 7; }
    int32_t GetStat(Stat stat) const override { return Now.contains(stat) ? Now.at(stat) : 0; }
    // The base value follows the current one, so only GetInitialStat() can differ from it.
    int32_t GetBaseStat(Stat stat) const override { return GetStat(stat); }
    int32_t GetInitialStat(Stat stat) const override { return Before.contains(stat) ? Before.at(stat) : 0; }
    float InjuryTime() const override { return -1; }
    char ElementStatus(int32_t element) const override { return Elements[static_cast<size_t>(element)]; }
};

class HeroStatsPanelTest : public UiTest {
  protected:
    void SetUp() override {
        UiTest::SetUp();
        std::string parts;
        // These names must match the attributes of the panel below, which finds its labels by
        // them.
        for (const char* label : {"Life", "Armor", "Damage", "Crit", "Move", "More", "Stars"})
            parts += std::string("<widget name=\"") + label + "\"><Label/></widget>";
        Panel = Load(R"(<use template="config/GameConfig"/><widget name="Panel">
                <HeroStatsPanel Life="Life" Armor="Armor" Damage="Damage" Crit="Crit" Move="Move" ExtraAttacks="More"
                    Range="RangeText" LabelRarityStars="Stars" DamageObject="Strikes" CritObject="Crit"
                    DamageObjectMelee="Sword" DamageObjectRanged="Bow" ElementsContainer="Elements" ElementContainers="Fire; Holy"/>
                <widget name="Strikes"><widget name="Sword"/><widget name="Bow"/></widget>
                <widget name="RangeRow"><widget name="RangeText"><Label/></widget></widget>
                <widget name="Elements">
                    <widget name="Fire"><widget><Image/></widget><widget><Image/></widget></widget>
                    <widget name="Holy"><widget><Image/></widget><widget><Image/></widget></widget>
                </widget>)" +
                     parts + "</widget>")
                    .GetBelow<HeroStatsPanel>(engine::Parts::All);
    }
    // Replaces the whole map, so nothing carries over from an earlier call in the same test: a
    // stat left out falls back to 0.
    void Show(std::map<Stat, int32_t> stats) {
        Hero->Now = std::move(stats);
        Panel->SetHero(Hero);
    }
    static bool IsShown(const engine::Ref<engine::Object>& part) { return part->IsActive(); }

    HeroStatsPanel* Panel = nullptr;
    std::shared_ptr<SomeHero> Hero = std::make_shared<SomeHero>();
};

TEST_F(HeroStatsPanelTest, ArmorIsOneNumberUnlessItsKindsDiffer) {
    struct Case {
        int32_t Melee, Missile;
        bool Highest, Icons;
        const char* Text;
    };
    // Equal kinds give a single number even with icons on. For 3 and 5, ArmorShowHighestOnly wins
    // over the icons and leaves "5".
    for (const Case& one :
         {Case{4, 4, false, true, "4"}, Case{3, 5, false, false, "3/5"}, Case{3, 5, true, true, "5"},
          Case{3, 5, false, true, "<sprite name=\"melee\">3\n<sprite name=\"ranged\">5"}}) {
        Panel->ArmorShowHighestOnly = one.Highest;
        Panel->ArmorShowIcons = one.Icons;
        Show({{Stat::ArmorMelee, one.Melee}, {Stat::ArmorMissile, one.Missile}});
        EXPECT_EQ(Panel->Armor->Text(), one.Text);
    }
}

TEST_F(HeroStatsPanelTest, ShowsTheHerosDamageOnlyIfHeCanStrike) {
    // Three attacks left appear as two pluses, one for each attack beyond the first. Crit counts
    // 5% a point, so 3 becomes 15%.
    Show({{Stat::DamageMelee, 10},
          {Stat::DamageMissile, 10},
          {Stat::Crit, 3},
          {Stat::AttacksLeft, 3},
          {Stat::Range, 4}});
    EXPECT_TRUE(IsShown(Panel->DamageObjectRanged));
    EXPECT_FALSE(IsShown(Panel->DamageObjectMelee));
    EXPECT_EQ(Panel->Crit->Text(), "15%");
    EXPECT_EQ(Panel->ExtraAttacks->Text(), "++");
    // One plus per extra attack would need about two billion characters here, so the text must be
    // capped.
    Show({{Stat::AttacksLeft, 2'000'000'000}});
    EXPECT_LT(Panel->ExtraAttacks->Text().size(), 20u);
    // Gives the hero his damage and range back, so that the next Show() has something to hide.
    Show({{Stat::DamageMelee, 10}, {Stat::DamageMissile, 10}, {Stat::AttacksLeft, 3}, {Stat::Range, 4}});
    // The row around the number is switched, not just the label, hence the look at the parent of
    // its host.
    EXPECT_TRUE(Panel->Range->Host().Parent()->IsActive());
    Show({{Stat::AttacksLeft, 1}});
    EXPECT_FALSE(IsShown(Panel->DamageObject));
    EXPECT_FALSE(IsShown(Panel->CritObject));
    EXPECT_FALSE(Panel->ExtraAttacks->Host().IsActive());
    EXPECT_FALSE(Panel->Range->Host().Parent()->IsActive());
}

TEST_F(HeroStatsPanelTest, DamageThatDependsOnTheTargetShowsItsMinimum) {
    struct : BattleBoard {
        std::shared_ptr<ServerCard> Played = std::make_shared<ServerCard>();
        CardPointer CardBeingPlayed() const override { return Played; }
    } board;
    // The board is a local object registered by its address, so Forget() must run before the test
    // returns. An ASSERT in between could return early and leave a dangling pointer.
    BattleBoard::Use(&board);
    board.Played->Attack = ServerCard::AttackType::Melee;
    Hero->Before = {{Stat::DamageMelee, 8}};
    struct Case {
        const char* Rule;
        int32_t Value;
        const char *Damage, *Crit;
    };
    // The card's value is added to the hero's 8 and the range reaches one to either side: 8 + 2
    // gives 9-11. With "harder" the upper end is open, so just the minimum 9 and a plus remain.
    // With "critical" it is the crit chance that gets the plus, while 8 + 6 still shows as 13-15.
    for (const Case& one :
         {Case{"", 0, "7-9", "20%"}, Case{"", 2, "9-11", "20%"}, Case{"harder", 0, "7+", "20%"},
          Case{"harder", 2, "9+", "20%"}, Case{"critical", 6, "13-15", "20%+"}}) {
        board.Played->PlaySpecialRules = {one.Rule};
        board.Played->AttackValue = one.Value;
        Show({{Stat::DamageMelee, 8}, {Stat::Crit, 4}});
        EXPECT_EQ(Panel->Damage->Text(), one.Damage);
        EXPECT_EQ(Panel->Crit->Text(), one.Crit);
    }
    BattleBoard::Forget(board);
}

TEST_F(HeroStatsPanelTest, NegativeLifeShowsAsZero) {
    Panel->LifeShowBoth = true;
    Show({{Stat::Life, -4}, {Stat::LifeMax, 20}});
    EXPECT_EQ(Panel->Life->Text(), "0/20");
}

TEST_F(HeroStatsPanelTest, ShowsOnlyElementsThatAffectTheHeroDifferently) {
    // The first character belongs to Fire and the second to Holy. A blank hides the element, and
    // when both are blank the container around them goes too.
    Hero->Elements = "i ";
    Show({});
    EXPECT_TRUE(IsShown(Panel->ElementsContainer));
    EXPECT_TRUE(IsShown(Panel->ElementContainers[0]));
    EXPECT_FALSE(IsShown(Panel->ElementContainers[1]));
    Hero->Elements = "  ";
    Show({});
    EXPECT_FALSE(IsShown(Panel->ElementsContainer));
}

TEST_F(HeroStatsPanelTest, ASpeakerWithoutAHeroShowsOnlyHisName) {
    // The fixture's small panel has no name, portrait or boss marker, so this test loads the full
    // template.
    HeroStatsPanel& panel =
        *Load("<use template=\"config/GameConfig\"/><use template=\"screens/shared/HeroStatsPanel\"/>")
             .GetBelow<HeroStatsPanel>(engine::Parts::All);
    Hero->StarBoss = true;
    Hero->Elements = "wwwww";
    panel.SetHero(Hero);
    // The marks must be seen on first; otherwise their absence after the speaker is set would
    // prove nothing.
    EXPECT_TRUE(IsShown(panel.MarkerRareBoss) && IsShown(panel.ElementsContainer));
    panel.SetHero("The Lamp", {}, "");
    EXPECT_EQ(panel.Name->Text(), "The Lamp");
    EXPECT_FALSE(IsShown(panel.MarkerRareBoss) || IsShown(panel.ElementsContainer));
    // Asks about the whole tree, since the portrait may also be hidden by switching off something
    // above it.
    EXPECT_FALSE(panel.Portrait->Host().IsActiveInTree());
    panel.SetHero(Hero);
    EXPECT_TRUE(panel.Portrait->Host().IsActiveInTree());
}

TEST_F(HeroStatsPanelTest, FadedNumbersKeepEnoughContrast) {
    Show({{Stat::DamageMelee, 10}});
    Panel->AttackFade(true);
    const engine::Color faded = Panel->Damage->Tint();
    const auto brightness = [](engine::Color color) {
        // Relative luminance with a gamma of 2.2. The weights add up to 1, and the 0.05 keeps the
        // divisor above zero: white on black gives 1.05 / 0.05 = 21.
        return 0.2126 * std::pow(color.R, 2.2) + 0.7152 * std::pow(color.G, 2.2) +
               0.0722 * std::pow(color.B, 2.2) + 0.05;
    };
    const GameConfig& look = *GameConfig::Instance;
    // The fade is a tint multiplied onto the text colour, so one tint has to leave enough contrast
    // for normal, buffed and debuffed numbers alike.
    for (const auto& [text, back] : {std::pair(look.ColorStat, look.ColorStatBack),
                                     {look.ColorStatBuff, look.ColorStatBuffBack},
                                     {look.ColorStatDebuff, look.ColorStatDebuffBack}})
        EXPECT_GT(brightness(text * faded) / brightness(back), 2.5);
}

TEST_F(HeroStatsPanelTest, StarsTellARangeOfRarities) {
    // Rarities count from 0 but are shown from 1, so 2 reads as "3" and the range 0 to 3 as "1 -
    // 4".
    Panel->SetRarityStars(2, 2);
    EXPECT_EQ(Panel->LabelRarityStars->Text(), "3<sprite name=\"cstar\" tint>");
    Panel->SetRarityStars(0, 3);
    EXPECT_EQ(Panel->LabelRarityStars->Text(),
              "1<sprite name=\"cstar\" tint>  - 4<sprite name=\"cstar\" tint>");
    // A range whose lower end lies above its upper end is empty and hides the label.
    Panel->SetRarityStars(4, 0);
    EXPECT_FALSE(Panel->LabelRarityStars->Host().IsActive());
}

}  // namespace
