/*
 * Feeds heroes with records and with short JSON changes, and checks the values, numbers and
 * animation orders that come out. Make passes the record text to Init; UpdateFromShortJSON then
 * changes the same hero. Shown and Ordered empty their recordings when read, so a check sees what
 * the latest step caused. A new hero is put into his state at once, as "dead " without a number,
 * while a later change is played, as "die " with one.
 */
#include "HeroTest.h"
#include "engine/scene/Collider.h"

using HeroRecordTest = HeroTest;

TEST_F(HeroRecordTest, EveryFieldOfARecordIsRead) {
    // Model is split at the colon into the name and ModelOptions. The effect xx is unknown and is
    // passed over.
    const GameHero& hero = Make({.ID = 7,
                                 .User = 900,
                                 .Model = "knight:helmet=horned;cape=red",
                                 .Pos = "3,4",
                                 .Size = 2,
                                 .Effects = "st=1;xx=4;io=2",
                                 .Narration = "state=die;idle=casual",
                                 .Elements = "ew2,ep13"});
    EXPECT_EQ(hero.Model, "knight");
    EXPECT_EQ(hero.ModelOptions, "helmet=horned;cape=red");
    // The record holds a backslash and an n; the hero's name has a line break in their place.
    EXPECT_EQ(static_cast<const IHeroBaseInfo&>(hero).Name, "Ann\nof Arden");
    EXPECT_EQ(hero.Class, HeroClass::Fighter);
    EXPECT_EQ(hero.Types, (std::set<std::string, std::less<>>{"living", "knight"}));
    EXPECT_EQ(hero.PrintStats(),
              "\n  Life: 20\n  LifeMax: 20\n  Power: 5\n  PowerPerTurn: 100\n  Move: 2\n  Sprint: 1\n  "
              "ArmorMelee: 2\n  ArmorMissile: 1\n  Range: 0\n  Reach: 1\n  DamageMelee: 4\n  DamageMissile: "
              "0\n  Crit: 5\n  Evade: 0\n  PowerCost: 0\n  MovesLeft: 2\n  AttacksLeft: 1\n  AttacksPerTurn: "
              "1\n  PotionsLeftInTurn: 1");
    EXPECT_EQ(hero.PrintEffects(), "\n  Stealth: 1\n  IgnoreObstacles: 2");
    EXPECT_EQ(hero.GetBaseStat(Stat::DamageMelee), 4);
    EXPECT_EQ(hero.GetInitialStat(Stat::ArmorMelee), 2);
    EXPECT_EQ(hero.GetInitialStat(Stat::Range), -1);
    // An element entry is e, a status letter and the digits of its elements: ew2 gives w to 2, and
    // ep13 gives p to 1 and 3. Element 4 has no entry and reads as a space.
    const std::string elements{hero.ElementStatus(1), hero.ElementStatus(2), hero.ElementStatus(3),
                               hero.ElementStatus(4)};
    EXPECT_EQ(elements, "pwp ");
    EXPECT_EQ(Ordered(hero), "dead ");
    // Size 2 at 3,4 covers X 3 to 4 and Y 4 to 5, so 5,5 and 2,4 lie outside.
    EXPECT_TRUE(hero.IsOnPos({4, 5}));
    EXPECT_FALSE(hero.IsOnPos({5, 5}) || hero.IsOnPos({2, 4}));
    EXPECT_EQ(Shown(), "") << "a record is no news";
}

TEST_F(HeroRecordTest, AHiddenOrDeadHeroIsCreatedHiddenOrDead) {
    EXPECT_FALSE(Make({.Hidden = 1}).Host().IsActive());
    GameHero& dead = Make({.ID = 2, .Life = 0});
    EXPECT_EQ(Ordered(dead), "dead ");

    // Below an inactive board, OnCreated comes after the record was read, and keeps its values.
    engine::Object& board = engine::Object::Create("Board");
    board.SetActive(false);
    const GameHero& hero = Make({.ID = 3, .Life = 9}, &board);
    EXPECT_NE(hero.Animator(), nullptr);
    board.SetActive(true);
    Frames();
    EXPECT_EQ(hero.Life(), 9);
}

TEST_F(HeroRecordTest, ADamagedRecordIsRefused) {
    const std::string whole = Record({}).TextOr("");
    // In turn: no text, the last field missing, an ID that is no number, a position without Y, and
    // a size below and far above what is accepted.
    const std::string cases[]{"",
                              whole.substr(0, whole.rfind('|')),
                              "x" + whole,
                              Record({.Pos = "2"}).TextOr(""),
                              Record({.Size = 0}).TextOr(""),
                              Record({.Size = 100'000'000}).TextOr("")};
    for (const std::string& record : cases) {
        SCOPED_TRACE(record);
        GameHero& hero = engine::Object::Create("Hero").Add<GameHero>();
        EXPECT_THROW(hero.Init(41, engine::Json::Parse(
                                       engine::JsonWriter().BeginArray().Value(record).EndArray().Text())[0]),
                     std::exception);
    }
}

TEST_F(HeroRecordTest, AChangeOfLifeShowsNumbersAndAnimations) {
    // One hero goes through the rows in order, starting at 20, so a row depends on the one before.
    // From 12 to -2 the whole 14 is shown; from -2 to 0 and to -3 he stays dead and nothing shows;
    // the rise from -3 to 5 counts from 0 and shows +5, not +8. Text that is no number counts as
    // 0.
    const struct {
        const char* Changes;
        std::string Texts, Orders;
        int32_t Life;
    } cases[]{{R"({"l":8})", "12 ", "hit ", 8},    {R"({"l":5,"lm":"30"})", "3 ", "hit ", 5},
              {R"({"l":12})", "+7 ", "", 12},      {R"({"l":12})", "", "", 12},
              {R"({"l":-2})", "14 ", "die ", -2},  {R"({"l":0})", "", "", 0},
              {R"({"l":-3})", "", "", -3},         {R"({"l":5})", "+5 ", "rise ", 5},
              {R"({"l":"nine"})", "5 ", "die ", 0}};
    GameHero& hero = Make();
    const engine::BoxCollider& touch = hero.Host().Add<engine::BoxCollider>();
    for (const auto& change : cases) {
        SCOPED_TRACE(change.Changes);
        hero.UpdateFromShortJSON(engine::Json::Parse(change.Changes));
        EXPECT_EQ(Shown(), change.Texts);
        EXPECT_EQ(Ordered(hero), change.Orders);
        EXPECT_EQ(hero.Life(), change.Life);
        EXPECT_EQ(hero.BlockMovement(), change.Life > 0);
        EXPECT_EQ(touch.IsOn(), change.Life > 0);
    }
    EXPECT_EQ(hero.LifeMax(), 30);

    // The key e has two meanings: text sets the effects, while a number sets Evade and clears
    // them, as below. Crit answers 20 for a c of 35.
    hero.UpdateFromShortJSON(engine::Json::Parse(R"({"e":"st=1","el":"ei2","c":35})"));
    EXPECT_EQ(hero.PrintEffects(), "\n  Stealth: 1");
    EXPECT_EQ(hero.GetStat(Stat::Evade), 0);
    EXPECT_EQ(hero.ElementStatus(2), 'i');
    EXPECT_EQ(hero.Crit(), 20);
    hero.UpdateFromShortJSON(engine::Json::Parse(R"({"e":7})"));
    EXPECT_EQ(hero.PrintEffects(), "");
    EXPECT_EQ(hero.GetStat(Stat::Evade), 7);
    hero.UpdateStat(Stat::Armor, 3);
    EXPECT_TRUE(ExpectedLog::Has("UNKNOWN STAT: Armor"));
}

TEST_F(HeroRecordTest, EffectsDecideWhatAHeroCanDoAndWhoMayTargetHim) {
    GameHero& own = Make();
    const GameHero& foe = Make({.ID = 2, .User = 900});
    // The effects of a row replace those of the row before, so own needs no reset. nto=1 shuts out
    // the other side alone; na=1 shuts out attacks from both sides, but no cards.
    const struct {
        const char* Effects;
        std::string Allows;  // A: attacks, C: cards of his own side may target him; a, c: of the other
        std::string Does;    // w: walks, s: strikes, p: plays cards
    } cases[]{{"", "ACac", "wsp"},   {"nt=1", "", "wsp"},  {"nto=1", "AC", "wsp"},
              {"na=1", "Cc", "wsp"}, {"ca=1", "ACac", ""}, {"cm=1", "ACac", "sp"}};
    for (const auto& has : cases) {
        SCOPED_TRACE(has.Effects);
        own.UpdateFromShortJSON(engine::Json::Parse(
            engine::JsonWriter().BeginObject().Member("e", has.Effects).EndObject().Text()));
        std::string allows;
        if (own.CanBeTargetedBy(own, true)) allows += 'A';
        if (own.CanBeTargetedBy(own, false)) allows += 'C';
        if (own.CanBeTargetedBy(foe, true)) allows += 'a';
        if (own.CanBeTargetedBy(foe, false)) allows += 'c';
        EXPECT_EQ(allows, has.Allows);
        std::string does;
        if (own.CanMove() && own.CanSprint()) does += 'w';
        if (own.CanAttack()) does += 's';
        if (own.PlayCardAllowed()) does += 'p';
        EXPECT_EQ(does, has.Does);
    }
    EXPECT_FALSE(Make({.ID = 3, .User = 0}).CanBeTarget());

    // The empty text lifts cm=1 first. After this change his turn counts as done, until a unit in
    // TargetsMissile gives him something to do.
    own.UpdateFromShortJSON(engine::Json::Parse(R"({"e":"","ml":1})"));
    EXPECT_TRUE(own.IsTurnDone());
    own.TargetsMissile = {Make({.ID = 4, .User = 900})};
    EXPECT_FALSE(own.IsTurnDone());
}
