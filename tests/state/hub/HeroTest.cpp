/*
 * Checks how ServerHero reads the server's JSON and what it derives from it: level-ups, injuries,
 * damage ranges, a preview at the highest level, equipment and cards made from a hero. Mira
 * supplies the text of one hero; fields passed to it are appended, and where a name then occurs
 * twice the tests rely on the later value. Read updates the fixture's one Hero, so a second call
 * shows how old and new values are combined.
 */
#include "state/cards/ClanCard.h"
#include "state/cards/HeroCard.h"
#include "state/cards/RewardXP.h"
#include "state/cards/ServerHero.h"
#include "state/cards/ServerHeroEquipment.h"
#include "support/CardTexts.h"
#include "support/ExpectedLog.h"
#include "support/Hub.h"

namespace {

// Mira, a mage of level 2.
std::string Mira(const std::string& more = "") {
    // The values in "stats" are known by their place alone: the first is the life, the second the
    // life per level, the sixth the damage and the last the sprint.
    return R"({"ID":11,"uID":55,"n":"Mira\\nof Ash","m":"mage","hc":"mage","l":2,"l2":1,"xp":600,"xp2":4,"i":0,)"
           R"("stats":"120|8|2|3|1|10|0|1|3|2")" +
           (more.empty() ? "" : "," + more) + "}";
}

class HeroTest : public HubTest {
  protected:
    void Read(const std::string& json) { Hero.UpdateFromJSON(engine::Json::Parse(json)); }
    ServerHero Hero{};
};

TEST_F(HeroTest, AHeroHasTheValuesThatTheServerSends) {
    Read(Mira());
    // The JSON holds a backslash and an "n" here; only the reading of the hero makes a line break
    // of them.
    EXPECT_EQ(Hero.Name, "Mira\nof Ash");
    EXPECT_EQ(Hero.NameShort, Hero.Name);
    EXPECT_EQ(Hero.Class, HeroClass::Mage);
    EXPECT_EQ(Hero.InGamePortrait, "mage_pts");
    EXPECT_EQ(Hero.Life(), 120);
    EXPECT_EQ(Hero.LifeMax(), 120);
    EXPECT_EQ(Hero.LifePerLevel, 8);
    EXPECT_EQ(Hero.GetStat(Stat::PowerPerTurn), 2);
    EXPECT_EQ(Hero.Armor(), 3);
    EXPECT_EQ(Hero.Damage(), 10);
    EXPECT_EQ(Hero.Sprint(), 2);
    // A stat that has no place in "stats" is -1, not 0.
    EXPECT_EQ(Hero.GetStat(Stat::Crit), -1);
    EXPECT_EQ(Hero.Power(), -1);
    EXPECT_EQ(Hero.GenerateDamageString(), "8-12");
}

TEST_F(HeroTest, ALevelUpShowsWhatItChanged) {
    Read(Mira());
    EXPECT_TRUE(Hero.GetLastLevelUpStats().empty());
    const std::string stronger = R"("l":3,"stats":"132|8|2|3|1|12|0|1|3|2")";
    Read(Mira(stronger));
    // Life rises from 120 to 132 and damage from 10 to 12. Reading the same values again must not
    // empty this list.
    EXPECT_EQ(Hero.GetLastLevelUpStats(), (std::vector<std::string>{"+12 Life", "+2 Damage"}));
    Read(Mira(stronger));
    EXPECT_EQ(Hero.GetLastLevelUpStats().size(), 2u);
}

TEST_F(HeroTest, InjuriesEndWithTimeOrWhenTheServerSaysSo) {
    EXPECT_LT(Hero.InjuryTime(), 0);
    Read(Mira(R"("i":3,"it":60)"));
    engine::Clock::Advance(20);
    EXPECT_NEAR(Hero.InjuryTime(), 40, 0.1);
    // Copied with 40 seconds left, which the copy keeps when the next update ends the hero's own
    // injury.
    const auto copy = Hero.Copy();
    Read(Mira(R"("it":0)"));
    EXPECT_LT(Hero.InjuryTime(), 0);
    EXPECT_NEAR(copy->InjuryTime(), 40, 0.1);
}

TEST_F(HeroTest, APreviewShowsTheHeroAtItsBest) {
    Read(Mira(R"("statsm":"300|8|4|9|1|30|0|1|4|3")"));
    // The second update has to reach a preview that exists already.
    Read(Mira(R"("statsm":"310|8|4|9|1|30|0|1|4|3")"));
    const auto best = Hero.MaxLevelVersion;
    ASSERT_TRUE(best);
    EXPECT_FALSE(best->MaxLevelVersion);
    EXPECT_EQ(best->Life(), 310);
    EXPECT_EQ(best->LifeBase, 120);
    EXPECT_EQ(best->Level, 15);
    // The tiers count from 0, so level 15 is at 14.
    EXPECT_EQ(best->XP, Rules->LevelXPTiers.at(14));
    EXPECT_EQ(best->RenownXP, Rules->RenownXPTiers.at(3));
    EXPECT_EQ(Hero.Life(), 120);
}

TEST_F(HeroTest, UnreadableValuesBecomeZeroOrNone) {
    Read(Mira(R"("stats":"90|8|2","hc":"Baker")"));
    EXPECT_EQ(Hero.Life(), 90);
    // A place missing at the end of "stats" counts as 0.
    EXPECT_EQ(Hero.Sprint(), 0);
    EXPECT_EQ(Hero.Class, HeroClass::None);
    EXPECT_TRUE(ExpectedLog::Has("Baker"));
}

TEST_F(HeroTest, AClassHasANameANumberAndALetter) {
    for (const char* priest : {"priest", "Priest", "4", "p"}) {
        Read(Mira(std::string(R"("hc":")") + priest + "\""));
        EXPECT_EQ(Hero.Class, HeroClass::Priest) << priest;
    }
}

TEST_F(HeroTest, DamageIsShownAsARange) {
    // The width follows Base, or Actual if Base is -1, and Extra moves both ends: 12 + 3 with a
    // width of 2 gives "13-17". The lower end stays at 1 or above, so 1 gives "1-2".
    struct {
        int Base, Actual, Extra;
        const char* Text;
    } cases[] = {
        {-1, 12, 0, "10-14"}, {-1, 3, 0, "2-4"}, {-1, 1, 0, "1-2"}, {10, 12, 3, "13-17"}, {-1, 0, 0, "1"}};
    for (const auto& c : cases)
        EXPECT_EQ(ServerHero::GenerateDamageString(c.Base, c.Actual, c.Extra), c.Text);
}

TEST_F(HeroTest, TheCardThatAHeroLendsIsUpgradedWithHisLevel) {
    // Mira is one level below this limit at first and reaches it with the second Read.
    Rules->HeroClanUpgradeLevel = 3;
    const std::string card = R"("cc":")" + std::string(Bolt) + "\"";
    Read(Mira(card));
    EXPECT_EQ(Hero.ClanSupportCard->ClanHeroName, Hero.NameShort);
    EXPECT_EQ(Hero.ClanSupportCard->Image, "mage");
    EXPECT_FALSE(Hero.ClanSupportCard->IsUpgrade);
    Read(Mira(card + R"(,"l":3)"));
    EXPECT_TRUE(Hero.ClanSupportCard->IsUpgrade);

    const auto lent = [](int level, int chance) {
        auto made = std::make_unique<ClanCard>(
            7, engine::Json::Parse(R"({"un":"Ann","h":11,"hl":)" + std::to_string(level) + R"(,"rft":30})"),
            TextNode(Bolt));
        made->RndSort = chance;
        return made;
    };
    const auto first = lent(12, 9), second = lent(15, 5), third = lent(12, 3);
    EXPECT_EQ(first->ClanUsername, "Ann");
    EXPECT_NEAR(first->Cooldown->Remaining(), 30, 0.1);
    // A positive result puts the first card behind the second: level 15 comes before 12, and at
    // equal levels the lower RndSort, 3, before 9.
    EXPECT_GT(ClanCard::Sort(*first, *second), 0);
    EXPECT_GT(ClanCard::Sort(*first, *third), 0);
}

TEST_F(HeroTest, AHeroCanBeShownAsACard) {
    const HeroCard card(engine::Json::Parse(Mira()));
    EXPECT_EQ(card.Image, "mage");
    EXPECT_EQ(card.Class, HeroClass::Mage);
    EXPECT_EQ(card.MainType, CardMainType::Hero);
    // Without the cast this would be the copy constructor and not the one that takes a ServerCard.
    EXPECT_EQ(HeroCard(static_cast<const ServerCard&>(card)).Hero, card.Hero);
}

TEST_F(HeroTest, EquipmentCountsInAHerosNumbers) {
    Read(Mira(R"("statsm":"180|8|2|3|1|14|0|1|3|2")"));
    const auto piece = [](const std::string& mods) {
        return std::make_shared<ServerCard>(TextNode(BoltWith({{17, mods}})));
    };
    // Damage goes from 10 to 15, the move from 3 to 2 and the life from 120 to 130. The preview
    // gets the same 5 on top of its own 14.
    const auto dressed = Hero.Wearing(
        {piece("ep=2;st=DamageMelee:5,Move:-1"), piece("st=ArmorMissile:4,Life:10"), piece("ar=1")});
    EXPECT_EQ(dressed->Damage(), 15);
    EXPECT_EQ(dressed->GenerateDamageString(), "13-17") << "as wide as his own blow, like in a battle";
    EXPECT_EQ(dressed->Move(), 2);
    EXPECT_EQ(dressed->Armor(), 5) << "now the missile armor is the higher one";
    EXPECT_EQ(dressed->LifeMax(), 130);
    EXPECT_EQ(dressed->MaxLevelVersion->Damage(), 19);
    EXPECT_EQ(Hero.Damage(), 10) << "the record stays";
}

TEST_F(HeroTest, EquipmentIsComparedAndWritten) {
    ServerHeroEquipment equipment(5, 0, 9);
    EXPECT_EQ(equipment.ToString(), "5,0,9");
    EXPECT_EQ(equipment.GetCardCount(5), 1);
    EXPECT_EQ(equipment, ServerHeroEquipment(5, 0, 9));
    equipment.SetCardID(1, 5);
    // Places count from 1: the first holds card 5 already, and here it replaces the 9 in the
    // third.
    equipment.SetCardID(3, 5);
    EXPECT_EQ(equipment.GetCardCount(5), 2);
    equipment.Clear();
    EXPECT_EQ(equipment, ServerHeroEquipment());
}

TEST_F(HeroTest, ExperienceComesWithTheLevelBeforeAndAfter) {
    const RewardXP reward(engine::Json::Parse(R"({"h":"7|2|4|5|900|120|30|1|1|40|55"})"));
    EXPECT_EQ(reward.LevelOld, 4);
    EXPECT_EQ(reward.Level, 5);
    EXPECT_EQ(reward.XP, 120);
    EXPECT_EQ(reward.BonusXP, 30);
    EXPECT_EQ(reward.RenownXP, 55);
    EXPECT_TRUE(reward.levelUpCards.empty());
}

}  // namespace
