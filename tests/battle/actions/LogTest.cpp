/*
 * Calls the log's record functions directly and compares the text they add, colours included.
 * Logged() returns only what is new since its last call, so each expectation sees a single entry,
 * and a line break at its start shows that it was added to an older one. The order of the calls
 * therefore matters within a test.
 */
#include "ActionTest.h"
#include "battle/actions/log/LogActionCards.h"
#include "battle/actions/log/LogActionCombat.h"
#include "battle/actions/log/LogActionMisc.h"

class LogTest : public ActionTest {
  protected:
    void SetUp() override {
        ActionTest::SetUp();
        // The markup in the name lets the tests see that it is removed: the log must say plain
        // Mason.
        Hero(11).Name = "<b>Mason</b>";
        // Drops what the log already holds, so that the first test line starts at an empty record.
        Logged();
    }
    // The lines since the last call.
    std::string Logged() {
        const std::string all = Board->Log.GetLog();
        // If 120 characters were read and the log now has 150, the last 30 are returned. The
        // minimum covers a log that has become shorter, for which substr would throw.
        const std::string lines = all.substr(std::min(all.size(), _read));
        _read = all.size();
        return lines;
    }
    static RecordList<ServerCard> Cards(std::initializer_list<const char*> names) {
        RecordList<ServerCard> cards;
        for (const char* name : names) cards.emplace_back(std::make_shared<ServerCard>())->Name = name;
        return cards;
    }
    static AttackRecord::Entry Hit(int32_t target, int32_t damage) {
        AttackRecord::TargetAttack hit;
        hit.TargetID = target;
        hit.FinalDamage = damage;
        return std::make_shared<AttackRecord::TargetAttack>(hit);
    }

  private:
    size_t _read = 0;
};

TEST_F(LogTest, DrawnAndReturnedCardsAreLogged) {
    LogActionCards::RecordDrawCards(55, Cards({"Rope", "Torch"}));
    EXPECT_EQ(Logged(), "<#77FF77>YOU</color> draw <b><#ffffff>Rope, Torch</color></b>.");
    LogActionCards::RecordDrawCardsFromDiscard(900, Cards({"Rope"}));
    EXPECT_EQ(Logged(), "\n<#FF7777>ENEMY</color> draws <b><#ffffff>Rope</color></b> from discard pile.");
    LogActionCards::RecordCardsToDeck(900, Cards({"Rope"}));
    EXPECT_EQ(Logged(), "\n<#FF7777>ENEMY</color> shuffle <b><#ffffff>Rope</color></b> into the deck.");
}

TEST_F(LogTest, AnAttackNamesItsTargetsAndTheDead) {
    AttackRecord attack;
    attack.HeroID = 1;
    LogActionCombat::RecordAttack(attack);
    // An attack without targets still gets a line.
    EXPECT_EQ(Logged(), "<#77FF77>Aldwen</color> attacks no one...");

    attack.TargetAttacks = {Hit(11, 5)};
    LogActionCombat::RecordAttack(attack);
    EXPECT_EQ(
        Logged(),
        "\n<#77FF77>Aldwen</color> attacks <#FF7777>Mason</color> for <b><#FF0000>5 damage!</color></b>");

    // No unit has the ID 99, so the log shows a question mark for it. The deflected hit on Mason
    // gives no number, although its damage is 5.
    attack.TargetAttacks.push_back(Hit(99, 7));
    attack.TargetAttacks[1]->Critical = true;
    attack.TargetAttacks[1]->Elements = {ElementType::Fire, ElementType::Ice};
    attack.TargetAttacks[0]->Deflect = true;
    // With no life left Mason is also reported as killed, on a line of his own after the hits.
    Hero(11).UpdateStat(Stat::Life, 0);
    CardPlayRecord play;
    play.HeroID = play.TargetHeroID = 1;
    play.Card = Cards({"Volley"})[0];
    play.Discards = Cards({"Rope", "Torch"});
    LogActionCombat::RecordAttack(attack, &play);
    EXPECT_EQ(
        Logged(),
        "\n<#77FF77>Aldwen</color> plays <b><#ffffff>Volley</color></b>, discarding "
        "<b><#ffffff>Rope</color></b>, "
        "<b><#ffffff>Torch</color></b>, and hits\n     <#FF7777>Mason</color>: <b>DEFLECTED!</b>"
        "\n     ? for <b><#FF0000>7 CRIT Fire, Ice damage!</color></b>\n<#FF7777>Mason</color> was KILLED!");
    // The same play without its attack ends after the discarded cards.
    LogActionCombat::RecordPlayCard(play);
    EXPECT_EQ(Logged(),
              "\n<#77FF77>Aldwen</color> plays <b><#ffffff>Volley</color></b>, discarding "
              "<b><#ffffff>Rope</color></b>, <b><#ffffff>Torch</color></b>.");

    attack.TargetAttacks = {Hit(11, 5)};
    // His life is still 0 here, so only this flag keeps the line about his death out.
    attack.TargetAttacks[0]->NoKill = true;
    LogActionCombat::RecordAttack(attack);
    EXPECT_EQ(Logged().find("KILLED"), std::string::npos);
}

TEST_F(LogTest, MarkupIsRemovedAndUnknownUnitsAreNotLogged) {
    LogActionMisc::RecordNewTurn(true);
    EXPECT_EQ(Logged(), "\nENEMY TURN");
    // An unknown unit adds nothing at all, not even an empty line.
    LogActionMisc::RecordKill(99);
    EXPECT_EQ(Logged(), "");
    // The plain and the marked-up message must give the same entry.
    for (const char* message : {"The <b>river</b> rises", "The river rises."}) {
        LogActionMisc::RecordRuleMessage(message);
        EXPECT_EQ(Logged(), "\n<#ff0000>The river rises.</color>");
    }
}
