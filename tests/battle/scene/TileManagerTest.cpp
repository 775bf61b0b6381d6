/*
 * Checks which tiles and units a hero on 4,4 of a 9 by 9 board can reach, and how the board marks,
 * explains and carries out the player's choice. Tests place units, ask the grid to show a kind of
 * action, then read the tiles, the crosshairs or the hint that a fake panel has caught. The tap
 * tests go further and feed touches through a camera into the grid or the board's choice. A show
 * call works on the units present at that moment, so units are added before it. Callbacks write to
 * one shared record, which reading empties.
 */
#include "TilesTest.h"
#include "battle/figures/units/TileIcon.h"
#include "battle/scene/level/GameMapObjectZone.h"
#include "battle/scene/tiles/OverlayTile.h"
#include "engine/app/Engine.h"
#include "engine/input/Input.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Camera.h"
#include "engine/scene/MeshRenderer.h"
#include "engine/scene/SpriteRenderer.h"
#include "state/player/GameOptions.h"

namespace {

using Action = OverlayTile::ClickAction;
using State = TileManager::TileGridState;

class TileManagerTest : public TilesTest {
  protected:
    // Stands in for the panel and keeps only the latest message, whether it came as a hint in
    // place of the cards or as a toast. Showing the cards again clears it, so an empty text means
    // that no message is left.
    struct Hints : Panel {
        std::string Text{};
        void HidePlayerCards(const std::string& message) override { Text = message; }
        void ShowToast(const Toast& toast) override { Text = toast.Title; }
        void ShowPlayerCards() override { Text.clear(); }
    };

    void SetUp() override {
        TilesTest::SetUp();
        // The panel is registered by address and belongs to the fixture, so TearDown has to
        // withdraw it.
        BattlePanel::Use(&Hint);
        // Each kind of tile gets a sprite object of its own, because the tests tell a move from a
        // sprint by comparing pointers.
        for (auto* sprite : {&Grid->TileMoveSprite, &Grid->TileSprintSprite, &Grid->TileAttackSprite})
            *sprite = std::make_shared<engine::Sprite>();
        Grid->TileMoveColorEnemy = {1, 0, 0, 1};
        Hero->UpdateStat(Stat::AttacksLeft, 1);
        // One tile per move and one more for a sprint: with two moves left, 4,5 is a plain move
        // and 4,6 a sprint.
        Hero->UpdateStat(Stat::MovesLeft, 2);
        Hero->UpdateStat(Stat::Move, 1);
        Hero->UpdateStat(Stat::Sprint, 1);
        // A bow of range 3 reaches tiles 2 to 3 away; neighbours are too close for it.
        Hero->UpdateStat(Stat::Range, 3);
        Game->ActiveUserID = 55;
        BringsSomebody.UpdateFromJSON(engine::Json::Parse(
            R"(["7|128|Elsewhere|a|a|ab|0||0|1|2|f|No|0|Tile||55|room=1|2|0|0|||||||0|0||0"])")[0]);
    }
    void TearDown() override {
        // The base class is torn down while the fake panel is still registered, so a message sent
        // on the way still finds a receiver.
        TilesTest::TearDown();
        BattlePanel::Forget(Hint);
    }
    // The result is dereferenced unchecked, so the position must lie on the board.
    OverlayTile& At(const Coordinate& pos) { return *Grid->GetTile(pos); }
    size_t CountShown(Action action) const {
        size_t count = 0;
        // Walks the board row by row: index 40 is 40 % 9 = 4 and 40 / 9 = 4, the hero's own tile.
        // Hidden tiles are skipped, whatever action they still carry.
        for (int32_t i = 0; i < 81; ++i) {
            const OverlayTile& tile = *Grid->GetTile({i % 9, i / 9});
            if (tile.IsVisible && tile.Action2 == action) ++count;
        }
        return count;
    }
    // Records the tile of each action and adds an exclamation mark if a unit stands there, for
    // example "5,4! " for a strike and "3,4 " for a walk. It reports success but moves nobody, so
    // the hero stays on 4,4 and the ways stay valid for the next tap.
    TileManager::TileClicked Clicked = [this](const Coordinate& pos, OverlayTile&, GameUnit* unit, bool) {
        Played += pos.ToString() + (unit ? "! " : " ");
        return true;
    };

    Hints Hint{};
    ServerCard BringsSomebody{};
};

TEST_F(TileManagerTest, ACardReachesTilesInACircle) {
    // The counts follow from a rounded area around 4,4. Range 2 takes the 24 other tiles of a 5 by
    // 5 square less its 4 corners, which is 20. Range 3 takes 48 less the 12 at and beside the
    // corners, which is 36. Range 0 is a case of its own, with all 8 neighbours, more than the 4
    // of range 1.
    const struct {
        const char* Name;
        int32_t Range;
        std::function<void()> Stands;
        bool OnlyFree;
        size_t Tiles;
    } cases[]{{"no archer: all neighbours", 0, [] {}, false, 8},
              {"1", 1, [] {}, false, 4},
              {"2", 2, [] {}, false, 20},
              {"3", 3, [] {}, false, 36},
              {"a low thing", 1,
               [this] {
                   AddObstacles({{5, 4}}, false);
               },
               false, 4},
              {"nobody stands on it", 1,
               [this] {
                   // The low obstacle does not hide anything, but its tile is no longer free, so 4
                   // becomes 3.
                   AddObstacles({{5, 4}}, false);
               },
               true, 3},
              {"a high one hides what is behind", 2,
               [this] {
                   // The obstacle's own tile and three behind it are lost: 20 - 4 = 16.
                   AddObstacles({{5, 4}});
               },
               false, 16},
              {"a unit is a target, and hides too", 2,
               [this] {
                   // The same three tiles are hidden, but the unit's own tile remains a target: 20
                   // - 3 = 17.
                   AddHero(2, 900, {5, 4});
               },
               false, 17}};
    for (const auto& aimed : cases) {
        SCOPED_TRACE(aimed.Name);
        // Removes what the previous case has placed, so that each count starts from an empty
        // board.
        ClearBoard();
        aimed.Stands();
        Hero->UpdateStat(Stat::Range, aimed.Range);
        EXPECT_EQ(Grid->Reach.ComputeTargetTiles(*Hero, {}, {}, aimed.OnlyFree).size(), aimed.Tiles);
    }
    // With neither range nor sight checked, the whole board counts except one tile: 81 - 1 = 80.
    EXPECT_EQ(
        Grid->Reach
            .ComputeTargetTiles(*Hero, Coordinate(0, 0), {.LineOfSight = false, .CheckRange = false}, false)
            .size(),
        80U);
}

TEST_F(TileManagerTest, ALargeEnemyIsListedForEachOfItsTilesUnlessItIsHidden) {
    GameHero& giant = AddHero(2, 900, {5, 4});
    SetSize(giant, {2, 2});
    AddHero(3, 0, {3, 4});       // neutral
    AddHero(4, 900, {3, 5}, 0);  // fallen
    AddHero(5, 55, {3, 3});      // an ally
    // Four references to the same giant, one for each tile of its 2 by 2 body. Equality with this
    // list also proves that the neutral, the fallen and the allied hero are left out.
    const HeroReach::Heroes once(4, giant);
    EXPECT_EQ(Grid->Reach.GetPossibleMeleeTargets(*Hero, TileManager::Faction::Enemy, true), once);
    EXPECT_EQ(Grid->Reach.GetPossibleRangedTargets(*Hero, {}), once);
    // The ranged search leaves the tile to aim at in the unit itself. It is 6,4, two tiles away,
    // since 5,4 is too close for a bow. This is read at once, before another search can change it.
    EXPECT_EQ(giant.TmpPos, Coordinate(6, 4));
    EXPECT_EQ(Grid->Reach.GetPossibleMeleeTargets(*Hero, TileManager::Faction::All, true).size(), 5U);

    // The obstacles close off the side towards the giant. Ignoring one obstacle or dropping the
    // sight check opens the way again.
    AddObstacles({{5, 4}, {5, 5}, {4, 5}});
    EXPECT_TRUE(Grid->Reach.GetPossibleRangedTargets(*Hero, {}).empty());
    EXPECT_FALSE(Grid->Reach.GetPossibleRangedTargets(*Hero, {.IgnoreObstaclesMod = 1}).empty());
    EXPECT_FALSE(Grid->Reach.GetPossibleRangedTargets(*Hero, {.LineOfSight = false}).empty());
    // Range 0 means no ranged attack at all, so dropping the sight check does not help.
    Hero->UpdateStat(Stat::Range, 0);
    EXPECT_TRUE(Grid->Reach.GetPossibleRangedTargets(*Hero, {.LineOfSight = false}).empty());
}

TEST_F(TileManagerTest, AnOpenCardMarksOnlyItsTargets) {
    using Attack = ServerCard::AttackType;
    AddHero(2, 900, {5, 4});  // beside the hero
    AddHero(3, 900, {4, 7});
    AddHero(4, 900, {7, 4});  // behind the first one
    AddHero(5, 55, {3, 4});
    // A mark is an active crosshair, so each unit needs one before the grid can mark it.
    for (const int32_t id : {2, 3, 4, 5})
        Board->GetHero(id)->Crosshair = engine::Object::Create("Crosshair").Add<TileIcon>();
    // Returns the numbers of the marked heroes in rising order, for example "23". The crosshairs
    // stay as they are between calls, so a shorter result after a longer one also shows that old
    // marks are removed.
    const auto marked = [&](Attack attack, int32_t ignores) {
        ServerCard card;
        card.Attack = attack;
        card.PlayIgnoreObstacles = ignores;
        Grid->MarkTargetsOf(*Hero, &card);
        std::string heroes;
        for (const int32_t id : {2, 3, 4, 5})
            if (Board->GetHero(id)->Crosshair->Host().IsActive()) heroes += std::to_string(id);
        return heroes;
    };
    // Hero 4 is hidden behind hero 2. Letting the card ignore one obstacle brings him in, and the
    // unit in between counts as that obstacle.
    EXPECT_EQ(marked(Attack::RangeAll, 0), "23");
    EXPECT_EQ(marked(Attack::RangeAll, 1), "234");
    EXPECT_EQ(marked(Attack::Range, 0), "3") << "a bow does not reach a neighbour";
    EXPECT_EQ(marked(Attack::MeleeAll, 0), "2");
    EXPECT_EQ(marked(Attack::No, 0), "");
}

TEST_F(TileManagerTest, AnOpenCardForFriendsMarksThemAsFriends) {
    GameHero& friendly = AddHero(5, 55, {3, 4});
    for (GameHero* hero : {Hero, &friendly}) {
        hero->Crosshair = engine::Object::Create("Crosshair").Add<TileIcon>();
        hero->Crosshair->IconSprite = engine::Object::Create("Ring").Add<engine::SpriteRenderer>();
        hero->Crosshair->ColorHelp = {0, 1, 0, 1};
        // Switched off beforehand, so that an active crosshair can only come from the marking.
        hero->Crosshair->Host().SetActive(false);
    }
    ServerCard card;
    card.Target = ServerCard::TargetType::Ally;
    Grid->MarkTargetsOf(*Hero, &card);
    EXPECT_EQ(friendly.Crosshair->IconSprite->Color, friendly.Crosshair->ColorHelp);
    // A card for allies includes the hero who plays it, until a rule takes him out.
    EXPECT_TRUE(Hero->Crosshair->Host().IsActive());
    card.PlaySpecialRules = {"others"};
    Grid->MarkTargetsOf(*Hero, &card);
    EXPECT_TRUE(friendly.Crosshair->Host().IsActive());
    EXPECT_FALSE(Hero->Crosshair->Host().IsActive()) << "he cannot change places with himself";
}

// The local server refuses a card without effect for the same reasons.
TEST_F(TileManagerTest, ACardWithoutEffectTellsWhy) {
    GameHero& friendly = AddHero(7, 55, {4, 5});
    friendly.UserID = Hero->UserID;
    for (GameHero* hero : {Hero, &friendly}) {
        hero->UpdateStat(Stat::LifeMax, 10);
        hero->UpdateStat(Stat::Life, 10);
        hero->UpdateStat(Stat::Power, 10);
    }
    const auto wound = MakeCard(8, 1);
    wound->ScopeNeg = true;
    // The same effect text as an update from the server would carry; it makes healing useless.
    const auto poison = [](GameHero& hero) {
        hero.UpdateFromShortJSON(engine::Json::Parse(R"({"e":"sick=1"})"));
    };
    // The cases build on each other. Each one asks for the reason, changes the board and asks
    // again, so the reason before a change also depends on what earlier cases left behind.
    const struct {
        std::set<std::string, std::less<>> Rules;
        std::function<void()> Change;
        std::string Before, After;
    } cases[]{{{"things"},
               [&] {
                   // Diagonal neighbours count as next to the hero.
                   AddObstacles({{5, 5}});
               },
               "Nothing next to the hero to break",
               ""},
              {{"things"},
               [&] {
                   // The obstacle of the case before is gone, so now the chest alone keeps the
                   // card useful.
                   Board->_obstacles.Clear();
                   AddHero(8, 900, {3, 3}).Types = {"chest"};
               },
               "",
               ""},
              {{"harm"},
               [&] { wound->ExpireCount = 2, Board->Table.AddCardToPlay(wound, true); },
               "Nothing to remove",
               ""},
              {{"hurt", "harm"}, [] {}, "", ""},
              {{"mana"}, [&] { friendly.UpdateStat(Stat::Power, 9); }, "Mana is full", "Mana is full"},
              {{"mana", "all"}, [&] { Hero->UpdateStat(Stat::Power, 9); }, "", ""},
              {{"hurt"}, [&] { Hero->UpdateStat(Stat::Life, 5); }, "Hero is not hurt", ""},
              {{"hurt"}, [&] { poison(*Hero); }, "", "Poisoned: cannot be healed"}};
    const auto card = MakeCard(7);
    card->Target = ServerCard::TargetType::Self;
    // Rules that the check does not know give no reason, so the card is not held back.
    card->PlaySpecialRules = {"005", "009"};
    EXPECT_EQ(Grid->Reach.WhyNobodyHasUse(*Hero, *card), "") << "other servers have rules of their own";
    for (const auto& [rules, change, before, after] : cases) {
        card->PlaySpecialRules = rules;
        // A card with several rules is useful if one of them is: with "hurt" and "harm" the hero
        // has full life, but the harmful card on him can be removed. For a card on himself a
        // friend's missing mana does not count, unless "all" is among the rules.
        EXPECT_EQ(Grid->Reach.WhyNobodyHasUse(*Hero, *card), before) << *rules.begin();
        change();
        EXPECT_EQ(Grid->Reach.WhyNobodyHasUse(*Hero, *card), after) << *rules.begin();
    }
    card->Target = ServerCard::TargetType::Ally;
    // The hero is hurt but poisoned and the friend is unhurt; poison is the reason that gets
    // named.
    EXPECT_EQ(Grid->Reach.WhyNobodyHasUse(*Hero, *card), "Poisoned: cannot be healed");
    friendly.UpdateStat(Stat::Life, 5);
    EXPECT_EQ(Grid->Reach.WhyNobodyHasUse(*Hero, *card), "");
    Board->_obstacles.Clear();
    // The row of obstacles hides the friend on 4,7. He is still hurt, so the reason speaks of
    // sight and not of need.
    AddObstacles({{3, 5}, {4, 5}, {5, 5}});
    friendly.SetPosition(4, 7);
    EXPECT_EQ(Grid->Reach.WhyNobodyHasUse(*Hero, *card), "No ally in sight needs it");

    card->PlaySpecialRules = {"help"};
    card->Target = ServerCard::TargetType::Enemy;
    const GameHero& enemy = AddHero(9, 900, {4, 8});
    const auto help = MakeCard(10, 1);
    help->ScopePos = true, help->ExpireCount = 2;
    Board->Table.AddCardToPlay(help, true);
    EXPECT_EQ(Grid->Reach.WhyNobodyHasUse(*Hero, *card), "Nothing to remove") << "but from a friend";
    // Moves the helpful card from the hero to the enemy. Now there is something to remove, but the
    // enemy on 4,8 is still hidden.
    help->InPlayTargetID = enemy.HeroID;
    EXPECT_EQ(Grid->Reach.WhyNobodyHasUse(*Hero, *card), "Nothing to remove in sight");
    Board->_obstacles.Clear();
    // The friend on 4,7 would stand in the line to 4,8, so clearing the obstacles alone is not
    // enough. The enemy is 4 tiles away, beyond the bow, but a card without an attack only needs
    // sight.
    friendly.SetPosition(3, 5);
    EXPECT_EQ(Grid->Reach.WhyNobodyHasUse(*Hero, *card), "");
    EXPECT_EQ(Grid->Reach.WhyNotHit(*Hero, enemy, card.get()), "");
    // With a count of 0 the card cannot be removed, and the enemy is no target any more.
    help->ExpireCount = 0;
    EXPECT_EQ(Grid->Reach.WhyNotHit(*Hero, enemy, card.get()), "Nothing to remove");
}

TEST_F(TileManagerTest, AShootingCardNeedsARangedAttack) {
    using Attack = ServerCard::AttackType;
    // The hero's own range and the range added by the card are summed, so 0 + 4 is enough for a
    // shot. No enemy is on the board: the reason is about the hero's ability alone. A card that
    // hits a tile needs no bow.
    const struct {
        Attack Kind;
        int32_t Range, Added;
        std::string Reason;
    } cases[]{{Attack::Range, 0, 0, "Hero has no ranged attack"},
              {Attack::Range, 0, 4, ""},
              {Attack::Range, 2, 0, ""},
              {Attack::RangeAll, 0, 0, "Hero has no ranged attack"},
              {Attack::RangeTile, 0, 0, ""},
              {Attack::Melee, 0, 0, ""}};
    for (const auto& [kind, range, added, reason] : cases) {
        ServerCard card;
        card.Attack = kind;
        card.PlayRange = added;
        Hero->UpdateStat(Stat::Range, range);
        EXPECT_EQ(Grid->Reach.WhyNobodyHasUse(*Hero, card), reason) << engine::EnumName(kind) << range;
    }
}

TEST_F(TileManagerTest, AHintNamesTheRangeWhenNobodyIsInRange) {
    // The far end is the hero's range plus the modifier, 2 + 2 = 4 in the last case. When both
    // ends are 2, a single number is named. Once obstacles are ignored the words about sight are
    // dropped; the "<" at the end proves that the sentence stops there.
    const struct {
        int32_t Range;
        TileManager::Aim Aim;
        std::string Text;
    } cases[]{{3, {}, "must be 2 to 3 tiles away and in sight"},
              {2, {}, "must be 2 tiles away and in sight"},
              {2, {.RangeMod = 2, .IgnoreObstaclesMod = 9}, "must be 2 to 4 tiles away<"}};
    for (const auto& [range, aim, text] : cases) {
        Hero->UpdateStat(Stat::Range, range);
        Grid->ShowRangedAttack(*Hero, aim, Clicked);
        EXPECT_NE(Hint.Text.find("\n<size=-30>" + text), std::string::npos) << Hint.Text;
    }
}

TEST_F(TileManagerTest, AHintSaysThatSomebodyStandsInTheWay) {
    // An ally blocks the view just as an enemy does. The target on 7,4 is 3 tiles away, so range
    // cannot be the reason.
    AddHero(7, 55, {5, 4});
    AddHero(2, 900, {7, 4});
    ServerCard rope;
    rope.Attack = ServerCard::AttackType::No;
    rope.Target = ServerCard::TargetType::Enemy;
    for (const auto& ask : std::initializer_list<std::function<void()>>{
             [&] { Grid->ShowRangedAttack(*Hero, {}, Clicked); },
             [&] { Grid->ShowCardTargetHero(*Hero, rope, false, {}, Clicked); }}) {
        ask();
        EXPECT_EQ(Hint.Text,
                  "No targets in range\n<size=-30>line of sight is blocked</size>\n"
                  "<size=-30>tap to take the card back");
    }
}

TEST_F(TileManagerTest, ATargetThatCannotBeHitHasAReason) {
    using Attack = ServerCard::AttackType;
    using Target = ServerCard::TargetType;
    AddHero(2, 900, {5, 4});  // beside the hero
    AddHero(3, 900, {7, 4});  // behind the first one
    AddHero(4, 900, {4, 8});
    AddHero(5, 900, {4, 7});
    AddHero(6, 900, {1, 4}).Types = {"chest"};
    GameHero& friendly = AddHero(7, 55, {4, 5});
    for (GameHero* hero : {Hero, &friendly}) hero->UpdateStat(Stat::LifeMax, 10);
    // Makes a card with one special rule; each call returns a card of its own, so the cases do not
    // influence each other.
    const auto card = [](Attack attack, Target target, const char* rule = "") {
        const auto made = MakeCard(7);
        made->Attack = attack;
        made->Target = target;
        made->PlaySpecialRules = {rule};
        return made;
    };
    const auto blow = card(Attack::Melee, Target::Enemy), shot = card(Attack::Range, Target::Enemy),
               rope = card(Attack::No, Target::Enemy), nudge = card(Attack::No, Target::AnyAdjacent),
               potion = card(Attack::No, Target::Ally, "hurt"), own = card(Attack::No, Target::Self);
    const std::string hidden = "Line of sight is blocked", far = "Target is not adjacent";
    // A null card stands for the hero's plain attack. An empty reason does not always mean a hit:
    // it is also the answer for a friend without a card, or for a card that is not aimed at
    // others.
    const struct {
        std::shared_ptr<ServerCard> Card;
        int32_t Target;
        std::string Reason;
    } cases[]{{nullptr, 2, ""},
              {nullptr, 3, hidden},
              {nullptr, 4, "Out of range"},
              {nullptr, 7, ""},
              {blow, 2, ""},
              {blow, 3, far},
              {shot, 2, "Too close for a ranged attack"},
              {shot, 3, hidden},
              {shot, 6, ""},
              {rope, 2, ""},
              {rope, 3, hidden},
              {rope, 6, "Has no effect on chests"},
              {nudge, 3, far},
              {own, 3, ""},
              {potion, 2, ""},
              {potion, 7, "Hero is not hurt"}};
    for (const auto& one : cases)
        EXPECT_EQ(Grid->Reach.WhyNotHit(*Hero, *Board->GetHero(one.Target), one.Card.get()), one.Reason)
            << (one.Card ? engine::EnumName(one.Card->Attack) : "no card") << " at " << one.Target;

    EXPECT_TRUE(Grid->Reach.GetTargetsOf(*Hero, *potion).empty());
    // One point of missing life turns the friend into a target. The hero himself is not listed,
    // since he is not hurt.
    friendly.UpdateStat(Stat::Life, 9);
    EXPECT_EQ(Grid->Reach.GetTargetsOf(*Hero, *potion), HeroReach::Heroes{friendly});
    Hero->UpdateStat(Stat::AttacksLeft, 0);
    // Having no attacks left is named only for a target that could be hit otherwise; the hidden
    // hero 3 gives no reason. A card does not use up the hero's attacks, so the rope still works.
    EXPECT_EQ(Grid->Reach.WhyNotHit(*Hero, *Board->GetHero(2), nullptr), "No attacks left");
    EXPECT_EQ(Grid->Reach.WhyNotHit(*Hero, *Board->GetHero(3), nullptr), "");
    EXPECT_EQ(Grid->Reach.WhyNotHit(*Hero, *Board->GetHero(2), rope.get()), "");
    Hero->UpdateStat(Stat::AttacksLeft, 1);
    Hero->UpdateStat(Stat::Range, 0);
    // Without a bow, a plain attack on a distant enemy counts as looking at him and gives no
    // reason, while a shooting card still has to explain itself.
    EXPECT_EQ(Grid->Reach.WhyNotHit(*Hero, *Board->GetHero(3), nullptr), "")
        << "whoever has no bow looks at him";
    EXPECT_EQ(Grid->Reach.WhyNotHit(*Hero, *Board->GetHero(4), shot.get()), "Hero has no ranged attack");
}

TEST_F(TileManagerTest, WaysAndTargetsAreShown) {
    Finder();
    AddHero(2, 900, {5, 4});
    AddHero(3, 900, {4, 7});
    Grid->ShowMovementAndAttack(*Hero, Clicked);
    EXPECT_EQ(Grid->GridState(), State::HeroSelected);
    EXPECT_EQ(At({5, 4}).Action2, Action::Melee);
    EXPECT_EQ(At({4, 7}).Action2, Action::Ranged);
    EXPECT_EQ(At({4, 7}).Action2Pos, Coordinate(4, 7));
    // A tile under a ranged target is usable, though its own picture is off.
    EXPECT_FALSE(At({4, 7}).Host().Get<engine::SpriteRenderer>()->IsOn()) << "the crosshair marks it";
    const auto picture = [this](const Coordinate& pos) {
        return At(pos).Host().Get<engine::SpriteRenderer>()->Sprite;
    };
    EXPECT_EQ(picture({4, 5}), Grid->TileMoveSprite);
    EXPECT_EQ(picture({4, 6}), Grid->TileSprintSprite);
    EXPECT_EQ(Grid->GetActiveTilesNextToEnemies().size(), 5U);

    Hero->UpdateStat(Stat::MovesLeft, 1);
    // Drops the ways found with two moves left, so that the next call has to find them with one.
    // The first step is then already a sprint.
    Hero->Paths = nullptr;
    Grid->ShowMovementAndAttack(*Hero, Clicked);
    EXPECT_EQ(picture({4, 5}), Grid->TileSprintSprite);

    // Shows the ways as for an enemy, though the unit is the player's own hero: the call decides,
    // not the owner. Such tiles offer no attacks and take no clicks.
    Grid->ShowFullMovement(*Hero, {});
    EXPECT_EQ(Grid->GridState(), State::EnemySelected);
    EXPECT_FALSE(At({4, 5}).CanClick);
    EXPECT_EQ(CountShown(Action::Melee), 0U);

    Grid->HideTiles();
    EXPECT_EQ(Grid->GridState(), State::NoSelected);
    EXPECT_EQ(CountShown(Action::Move), 0U);
    // Hiding also gives back the ability to take clicks, which the view of an enemy had switched
    // off.
    EXPECT_TRUE(At({4, 5}).CanClick);
}

TEST_F(TileManagerTest, BurningTilesWithinReachHaveTheirOwnColor) {
    Finder();
    Grid->TileMoveColor = {0, 0, 1, 1};
    Grid->TileBurningColor = {1, 0, 0, 1};
    Board->_objectContainer = engine::Object::Create("Objects", &Board->Host());
    auto& zone = engine::Object::Create("zone", Board->_objectContainer.Get()).Add<GameMapObjectZone>();
    // Shows the ways anew before each reading, because the color is given when a tile is shown and
    // a changed zone would go unnoticed otherwise.
    const auto color = [&] {
        Grid->ShowMovementAndAttack(*Hero, Clicked);
        return At({4, 5}).Host().Get<engine::SpriteRenderer>()->Color;
    };
    // The zone covers 4,5 but not 4,3, so one reachable tile burns while another keeps the usual
    // color.
    zone.Init(engine::Json::Parse(R"([3, 5, 2, 1, "r"])"), true);
    EXPECT_EQ(color(), Grid->TileBurningColor);
    EXPECT_EQ(At({4, 3}).Host().Get<engine::SpriteRenderer>()->Color, Grid->TileMoveColor);
    // The zone stays in place and only its kind changes, so the burning color has to go with it.
    zone.Refresh(engine::Json::Parse(R"([3, 5, 2, 1, "g"])"));
    EXPECT_EQ(color(), Grid->TileMoveColor);
}

TEST_F(TileManagerTest, ALargeUnitGoesWhereItCoversTheTile) {
    // He now covers 4,4 to 5,5. One step to 5,4 makes him cover 5,4 to 6,5, so a click on 6,5 has
    // to lead to 5,4, the corner he is placed by.
    SetSize(*Hero, {2, 2});
    Hero->UpdateStat(Stat::Sprint, 0);
    Finder();
    Grid->ShowMovementAndAttack(*Hero, Clicked);
    ASSERT_TRUE(At({6, 5}).IsVisible);
    EXPECT_EQ(At({6, 5}).PathNode->Pos, Coordinate(5, 4));
    EXPECT_FALSE(At({5, 5}).IsVisible) << "it stands there";
}

TEST_F(TileManagerTest, AHintTellsWhichTargetToSelectOrWhyThereIsNone) {
    engine::Object::Create("Options").Add<GameOptions>().Longpress = LongpressOption::Attack;
    ServerCard card;
    card.RealCardID = 70;
    const auto atHero = [&](bool adjacent) {
        // The flag is a parameter of the outer function, so the inner one must copy it; the hero,
        // the card and the callback outlive both.
        return [&, adjacent] { Grid->ShowCardTargetHero(*Hero, card, adjacent, {}, Clicked); };
    };
    const auto atTile = [&] { Grid->ShowCardTargetTile(*Hero, card, {}, 0, Clicked); };
    const auto strike = [&] { Grid->ShowMeleeAttack(*Hero, Clicked); };
    const auto shoot = [&] { Grid->ShowRangedAttack(*Hero, {}, Clicked); };
    const std::string pressed = "\n<size=-30>with Long press";
    const std::string takenBack = "\n<size=-30>tap to take the card back";
    const auto none = [&](const std::string& reason) {
        return "No targets in range\n<size=-30>" + reason + "</size>" + takenBack;
    };
    const std::string noneNear = none("must be 2 to 3 tiles away and in sight");
    const struct {
        const char* Name;
        std::function<void()> Ask;
        // The hint without a foe, and with one on 5,4. For the bow the two are equal, since a
        // neighbour is closer than its 2 to 3 tiles.
        std::string Alone, WithFoe;
    } cases[]{{"melee", strike, "No adjacent targets" + takenBack, "Select Target" + pressed},
              {"ranged", shoot, noneNear, noneNear},
              {"beside him", atHero(true), "No adjacent targets" + takenBack, "Select Target" + pressed},
              {"anywhere", atHero(false), none("no enemy in sight"), "Select Target" + pressed},
              {"a tile", atTile, "Select Target Tile\n<size=-30>confirm with Long press",
               "Select Target Tile\n<size=-30>confirm with Long press"}};
    for (const auto& asked : cases) {
        SCOPED_TRACE(asked.Name);
        ClearBoard();
        asked.Ask();
        EXPECT_EQ(Hint.Text, asked.Alone);
        // The reference is valid only until the board is cleared at the start of the next case.
        GameHero& foe = AddHero(2, 900, {5, 4});
        asked.Ask();
        EXPECT_EQ(Hint.Text, asked.WithFoe);
        // A card that already lies on the foe cannot be laid on him again. Only the search without
        // the need for adjacency names this as the reason.
        foe.RealCardIDsOnHero = {70};
        atHero(true)();
        EXPECT_EQ(Hint.Text, "No adjacent targets" + takenBack) << "he has that card already";
        atHero(false)();
        EXPECT_EQ(Hint.Text, none("Card already on hero"));
    }
    ClearBoard();
    card.PlaySpecialRules = {"others"};
    Grid->ShowCardTargetHero(*Hero, card, false, {.Whom = TileManager::Faction::Ally}, Clicked);
    EXPECT_EQ(Hint.Text, none("no other ally in sight")) << "the last hero has nobody to swap with";
    // Fills the ring around the hero so that no free tile is in sight. The numbers stay unique, as
    // X counts in steps of 9: 3,4 becomes 10 + 27 + 4 = 41.
    for (const Coordinate& pos : Coordinates::GetCoords({3, 3}, {3, 3}))
        if (pos != Hero->Pos()) AddHero(10 + pos.X * 9 + pos.Y, 55, pos);
    Grid->ShowCardTargetTile(*Hero, BringsSomebody, {}, 0, Clicked);
    EXPECT_EQ(Hint.Text, none("no free tile in sight"));
    Hero->UpdateStat(Stat::AttacksLeft, 0);
    shoot();
    EXPECT_EQ(Hint.Text, "Select Target" + pressed);
    EXPECT_EQ(CountShown(Action::Ranged), 0U);
}

// ---- taps -------------------------------------------------------------------------------------------------

class TapTest : public TileManagerTest {
  protected:
    void SetUp() override {
        TileManagerTest::SetUp();
        engine::StartEngine();  // so that the screen takes touches
        engine::Object& eye = engine::Object::Create("Camera");
        eye.Transform().SetPosition({0, 30, 0});
        // The camera looks straight down, so the usual upward direction would be parallel to its
        // view; the z axis serves as up instead.
        eye.Transform().LookAt({0, 0, 0}, {0, 0, 1});
        Eye = &eye.Add<engine::Camera>();
        Finder();
        Hero->Select();
        Frames(1);
        // Comes after the selection, so that taps reach the recording callback. Tests that select
        // the hero again get the board's own handling instead, and an attack then appears as "atk?
        // ".
        Grid->ShowMovementAndAttack(*Hero, Clicked);
        // Throws away what the preparation has recorded.
        Happened();
    }
    // Presses on the middle of a tile, lets one frame pass so that the touch is known, and runs
    // the function while the finger is still down. A function run after the release would find no
    // touch.
    void Touch(const Coordinate& pos, const std::function<void()>& touched) {
        const glm::vec2 at = Eye->WorldToScreen(Grid->GetTilePosition(pos));
        engine::Input::Feed({.What = engine::InputEvent::Kind::Press, .Position = at});
        Frames(1);
        touched();
        engine::Input::Feed({.What = engine::InputEvent::Kind::Release, .Position = at});
        Frames(2);
    }
    TileManager::Tap Tap(const Coordinate& pos) {
        TileManager::Tap tap;
        Touch(pos, [&] { tap = Grid->Click(false); });
        return tap;
    }
    // Names the tile that a first tap has chosen and a second one would confirm, or gives an empty
    // text if there is none.
    std::string Waiting() const {
        return Grid->HoverGUI->CurrentTile ? Grid->HoverGUI->CurrentTile->Pos.ToString() : "";
    }
    // The number of tiles that are marked as hit.
    size_t Overlays() {
        size_t count = 0;
        for (int32_t i = 0; i < 81; ++i) {
            const auto* picture = At({i % 9, i / 9}).Host().Get<engine::SpriteRenderer>();
            // Tiles are recognized by their color, so a test must first give the attack color a
            // value that other tiles do not have.
            if (picture->Host().IsActive() && picture->Color == Grid->HoverGUI->TileAttackTileColor) ++count;
        }
        return count;
    }
    engine::Camera* Eye = nullptr;
};

TEST_F(TapTest, TheFirstTapShowsAWalkAndTheSecondOneStartsIt) {
    AddHero(2, 900, {5, 4});
    // The ways are shown anew because the enemy arrived after SetUp had shown them.
    Grid->ShowMovementAndAttack(*Hero, Clicked);
    // The taps follow each other on the same board. A walk needs two taps on the same tile, and a
    // tap elsewhere only moves the preview. After a walk the count starts again. An enemy within
    // reach is struck at the first tap.
    const struct {
        const char* Name;
        Coordinate Pos;
        std::string Called, Waits;
    } taps[]{{"shows", {4, 5}, "", "4,5"},
             {"shows another one", {3, 4}, "", "3,4"},
             {"goes", {3, 4}, "3,4 ", ""},
             {"shows again", {3, 4}, "", "3,4"},
             {"strikes at once", {5, 4}, "5,4! ", ""}};
    for (const auto& tap : taps) {
        SCOPED_TRACE(tap.Name);
        const TileManager::Tap result = Tap(tap.Pos);
        EXPECT_EQ(result.Pos, tap.Pos);
        EXPECT_TRUE(result.VisibleTile);
        EXPECT_EQ(result.WasAction, !tap.Called.empty());
        EXPECT_EQ(Happened(), tap.Called);
        EXPECT_EQ(Waiting(), tap.Waits);
    }
    Tap({4, 5});
    EXPECT_EQ(Grid->GridState(), State::HeroMoving);
    EXPECT_TRUE(Grid->HoverGUI->RendererArrow->Host().IsActiveInTree()) << "the marker";
    // Confirms the waiting tile without a touch. The second call returns false, as nothing waits
    // any more.
    EXPECT_TRUE(Grid->ClickHovertile(false));
    EXPECT_FALSE(Grid->HoverGUI->RendererArrow->Host().IsActiveInTree());
    EXPECT_FALSE(Grid->ClickHovertile(false));
    EXPECT_EQ(Happened(), "4,5 ");

    GameHero& friendly = AddHero(3, 1000, {2, 6});
    Grid->ShowMovementAndAttack(*Hero, Clicked);
    Tap({4, 5});
    // Only the figure is moved onto 4,5; in the game the friend still stands on 2,6. The second
    // tap must confirm the walk and not pick him.
    friendly.Host().Transform().SetPosition(Grid->GetTilePosition({4, 5}));
    friendly.Host().Add<engine::MeshRenderer>().Mesh = engine::Mesh::Box();
    Tap({4, 5});
    EXPECT_EQ(Happened(), "4,5 ") << "a friend who leans over the tile is not meant";
}

TEST_F(TapTest, OnlyACostlyWalkChangesTheMeaningOfTheSecondTap) {
    const auto meaning = [this](const Coordinate& pos) {
        return Board->Choice.MeaningOfNextTap(Eye->WorldToScreen(Grid->GetTilePosition(pos)));
    };
    // Read while no walk is shown, as the value to compare with.
    const size_t before = meaning({4, 6});
    // 4,5 is a plain move, 4,6 needs the sprint, which is the costly one.
    for (const auto& [pos, costsMore] : {std::pair(Coordinate(4, 5), false), {{4, 6}, true}}) {
        Tap(pos);
        EXPECT_EQ(Waiting(), pos.ToString());
        EXPECT_EQ(meaning(pos) != before, costsMore) << pos.ToString();
        EXPECT_EQ(Board->Choice.ConfirmsCostlyWalk(), costsMore) << "he need only see the way";
    }
    // The costly walk to 4,6 is still waiting, but a tap on another tile would not confirm it and
    // keeps its usual meaning.
    EXPECT_EQ(meaning({5, 6}), before) << "he may think better of it";
}

TEST_F(TapTest, TheFirstTapMarksTargetsOfTheNewPlace) {
    const GameHero& foe = AddHero(2, 900, {8, 4});
    Grid->ShowMovementAndAttack(*Hero, Clicked);
    // The foe on 8,4 is 4 tiles from the hero and so out of range. From 5,4 it is 3 tiles and he
    // can be hit, from 3,4 it is 5.
    for (const auto& [pos, isHit] : {std::pair(Coordinate(5, 4), true), {{3, 4}, false}}) {
        Tap(pos);
        EXPECT_EQ(Grid->HoverGUI->Marks(foe), isHit) << pos.ToString();
    }
}

TEST_F(TapTest, APressOnAnEnemyEndsThePreviewOfAMoveAndTheNextOneStrikes) {
    engine::Object::Create("Options").Add<GameOptions>().Longpress = LongpressOption::Attack;
    AddHero(2, 900, {5, 4}).Crosshair = engine::Object::Create("Crosshair").Add<TileIcon>();
    // Selecting again puts the board's own handling in place of the recording callback, so the
    // attack is seen as an order.
    Hero->Select();
    Tap({4, 5});
    const auto press = [this] { Board->Choice.ClickDownLong(); };
    Touch({5, 4}, press);
    // The first press only takes back the preview of the walk: the state is that of a selected
    // hero again and nothing has been ordered.
    EXPECT_EQ(Grid->GridState(), State::HeroSelected);
    EXPECT_EQ(Happened(), "");
    Touch({5, 4}, press);
    EXPECT_EQ(Happened(), "atk? ");
}

TEST_F(TapTest, ALongPressIsTakenOnlyWhereItHasAMeaning) {
    auto& options = engine::Object::Create("Options").Add<GameOptions>();
    AddHero(2, 900, {5, 4}).Crosshair = engine::Object::Create("Crosshair").Add<TileIcon>();
    Hero->UpdateStat(Stat::Power, 3);
    const auto card = MakeCard(7);
    card->Target = ServerCard::TargetType::Tile;
    // A press is heard only if it does something. On a way it does nothing, whatever long presses
    // are set to mean, so no walk starts or waits. A card being aimed must survive the press.
    const struct {
        const char* Name;
        LongpressOption Option;
        Coordinate Pos;
        bool AimsCard, IsHeard;
    } presses[]{{"an enemy is looked at", LongpressOption::Inspect, {5, 4}, false, true},
                {"nothing is there", LongpressOption::Inspect, {8, 8}, false, false},
                {"a card waits for a tap", LongpressOption::Inspect, {4, 5}, true, false},
                {"a way", LongpressOption::Inspect, {4, 5}, false, false},
                {"a way, where long presses strike", LongpressOption::Attack, {4, 5}, false, false}};
    for (const auto& press : presses) {
        SCOPED_TRACE(press.Name);
        options.Longpress = press.Option;
        Hero->Select();
        if (press.AimsCard) Board->Table.PlayCard(card);
        bool isHeard = false;
        Touch(press.Pos, [&] { isHeard = Board->Choice.ClickDownLong(); });
        EXPECT_EQ(isHeard, press.IsHeard);
        EXPECT_EQ(Happened(), "") << "nobody walks unseen";
        EXPECT_EQ(Waiting(), "");
        EXPECT_EQ(Board->Choice.IsPlayingCard(), press.AimsCard);
        // Takes the aimed card back, so that it does not reach into the next case.
        Board->Choice.PutCardsAway();
    }
}

TEST_F(TapTest, AHeroTappedDuringAWalkIsSelectedAfterwards) {
    GameHero& other = AddHero(3, 55, {6, 6});
    Hero->Select();
    Order();
    // The order is still under way, so the tap is only remembered and the old selection stays
    // until the answer has been played.
    Touch({6, 6}, [&] { Board->Choice.NoteTap(); });
    EXPECT_TRUE(Hero->IsSelected());
    Answer(R"({"actions":[{"t":"x"}]})");
    Frames(5);
    EXPECT_TRUE(other.IsSelected());
    Play("");
    Frames(2);
    // The remembered tap is used up: the next turn must not select the other hero again.
    Hero->Select();
    Play("");
    Frames(2);
    EXPECT_TRUE(Hero->IsSelected()) << "once";
}

TEST_F(TapTest, ATapOnAFigureBesideTheShownTileMeansTheFigure) {
    Tap({4, 5});
    Happened();
    GameHero& friendly = AddHero(3, 55, {6, 7});
    auto& figure = friendly.Host().Add<engine::MeshRenderer>();
    figure.Mesh = engine::Mesh::Box();
    // The figure is drawn beside the middle of 4,5 and made narrow, while in the game he stands on
    // 6,7. The touch hits the figure, so his own tile must be returned, although the waiting tile
    // lies next to it.
    friendly.Host().Transform().SetPosition(Grid->GetTilePosition({4, 5}) + glm::vec3(0.7F, 0, 0));
    friendly.Host().Transform().SetLocalScale({0.4F, 1, 0.4F});
    const glm::vec2 at = Eye->WorldToScreen(friendly.Host().Transform().Position());
    engine::Input::Feed({.What = engine::InputEvent::Kind::Press, .Position = at});
    Frames(1);
    EXPECT_EQ(Grid->GetMousePosition(false), Coordinate(6, 7));
}

TEST_F(TapTest, ALongPressOnTheSelectedHeroMeansHimAlsoWhereHeHidesAWay) {
    engine::Object::Create("Options").Add<GameOptions>().Longpress = LongpressOption::Inspect;
    Hero->Select();
    Hero->Host().Add<engine::MeshRenderer>().Mesh = engine::Mesh::Box();
    // Draws the hero over 4,5, which is a way. A long press on a way would go unheard, so being
    // heard proves that the hero was meant.
    Hero->Host().Transform().SetPosition(Grid->GetTilePosition({4, 5}));
    bool isHeard = false;
    Touch({4, 5}, [&] { isHeard = Board->Choice.ClickDownLong(); });
    EXPECT_TRUE(isHeard);
}

TEST_F(TapTest, ATapOnAnEnemyInReachOfTheShownWalkTellsWhatToTapNext) {
    engine::Object::Create("Options").Add<GameOptions>().Longpress = LongpressOption::Inspect;
    AddHero(2, 900, {5, 5}).Crosshair = engine::Object::Create("Crosshair").Add<TileIcon>();
    AddHero(3, 900, {8, 4});
    Hero->Select();
    const auto tap = [this] { Board->Choice.ClickDown(); };
    // Clears the text first, so that an empty result means that this touch said nothing.
    const auto told = [&](Coordinate foe) {
        Hint.Text.clear();
        Touch(foe, tap);
        return Hint.Text;
    };
    // From 5,4 the enemy on 8,4 is 3 tiles away and in reach, but from where the hero stands it is
    // 4. So he has to walk first, and the preview stays.
    Tap({5, 4});
    EXPECT_EQ(told({8, 4}), "<size=-20>Move there first: tap the tile again");
    EXPECT_EQ(Waiting(), "5,4") << "the walk is still shown";
    Tap({4, 5});
    // The enemy on 5,5 already touches the hero diagonally. The first tap gives up the walk and
    // says so, and the second one strikes.
    EXPECT_EQ(told({5, 5}), "<size=-20>Tap again to attack from here");
    EXPECT_EQ(Happened(), "");
    EXPECT_EQ(told({5, 5}), "");
    EXPECT_EQ(Happened(), "atk? ");
}

TEST_F(TapTest, AnImpossibleAttackIsRefusedWithItsReason) {
    auto& options = engine::Object::Create("Options").Add<GameOptions>();
    AddHero(2, 900, {4, 8});
    Hero->UpdateStat(Stat::Power, 3);
    const std::string far = "<size=-20>Out of range";
    const auto tap = [this] { Board->Choice.ClickDown(); };
    const auto press = [this] { Board->Choice.ClickDownLong(); };
    const auto told = [&](const std::function<void()>& gesture) {
        Hint.Text.clear();
        Touch({4, 8}, gesture);
        return Hint.Text;
    };
    // Only the gesture that is set to attack gives the reason; the other one just looks. The enemy
    // on 4,8 is 4 tiles away, one more than the range.
    for (const auto longpress : {LongpressOption::Attack, LongpressOption::Inspect}) {
        options.Longpress = longpress;
        const bool pressAttacks = longpress == LongpressOption::Attack;
        Hero->Select();
        EXPECT_EQ(told(press), pressAttacks ? far : "");
        // The gesture before has selected the enemy, so the hero must be selected again for the
        // next one to count as an attack.
        Hero->Select();
        EXPECT_EQ(told(tap), pressAttacks ? "" : far);
        EXPECT_EQ(GameUnit::SelectedHero()->HeroID, 2) << "he is looked at all the same";
        EXPECT_EQ(told(tap), "") << "nobody is about to strike";
    }
    const auto card = MakeCard(7);
    card->Attack = ServerCard::AttackType::Range;
    Hero->Select();
    Board->Table.PlayCard(card);
    // A card is aimed by a tap even though the loop has left long presses on another meaning. The
    // refusal also takes the card back.
    EXPECT_EQ(told(tap), far);
    EXPECT_FALSE(Board->Choice.IsPlayingCard());
}

TEST_F(TapTest, TheButtonConfirmsACardsTileWhateverALongPressMeans) {
    auto& options = engine::Object::Create("Options").Add<GameOptions>();
    Hero->UpdateStat(Stat::Power, 3);
    const auto card = MakeCard(7);
    card->Target = ServerCard::TargetType::Tile;
    for (const auto longpress : {LongpressOption::Attack, LongpressOption::Inspect}) {
        options.Longpress = longpress;
        Board->Table.PlayCard(card);
        // The tap only chooses the tile: the card is still being played until the button confirms
        // it.
        Tap({4, 5});
        EXPECT_TRUE(Board->Choice.IsPlayingCard());
        Board->Choice.ConfirmTile();
        EXPECT_FALSE(Board->Choice.IsPlayingCard());
        // Ends the order that the card has sent, so that the card can be played again in the next
        // pass.
        Answer(R"({"actions":[{"t":"x"}]})");
        Frames(3);
    }
}

TEST_F(TapTest, AnOpenCardMarksItsTargetsThoughAWalkIsShown) {
    GameHero& foe = AddHero(2, 900, {5, 5});
    foe.Crosshair = engine::Object::Create("Crosshair").Add<TileIcon>();
    const auto card = MakeCard(7);
    card->Attack = ServerCard::AttackType::Melee;
    Hero->Select();
    Tap({4, 5});
    // Removes a mark that the shown walk may have set, so that the one checked below comes from
    // the card.
    foe.ShowCrosshair(false);
    Board->Choice.MarkTargetsOf(card.get());
    // The walk is given up as soon as a card marks its targets.
    EXPECT_EQ(Waiting(), "");
    EXPECT_TRUE(foe.Crosshair->Host().IsActive());
}

TEST_F(TapTest, OnlyACardThatTargetsATileUsesTheTappedTile) {
    const auto card = MakeCard(7);
    const auto isMeant = [&] {
        bool meant = false;
        // Asked while the finger is down, since without a touch the answer is false even for a
        // card that targets a tile.
        Touch({4, 5}, [&] { meant = Board->Choice.IsTileTappedFor(*card, false); });
        return meant;
    };
    EXPECT_FALSE(isMeant());
    card->Target = ServerCard::TargetType::Tile;
    EXPECT_TRUE(isMeant());
    EXPECT_FALSE(Board->Choice.IsTileTappedFor(*card, false)) << "nobody touches the screen";
}

TEST_F(TapTest, ATapBesideTheShownTilesStartsNothing) {
    EXPECT_FALSE(Grid->Click(false).Pos) << "nobody touches the screen";
    const TileManager::Tap hidden = Tap({8, 8});
    // A hidden tile on the board still gives its position, only marked as not visible. Column 9 is
    // outside of columns 0 to 8 and gives none.
    EXPECT_EQ(hidden.Pos, Coordinate(8, 8));
    EXPECT_FALSE(hidden.VisibleTile);
    EXPECT_FALSE(Tap({9, 4}).Pos);
    Grid->ShowFullMovement(*Hero, {});
    EXPECT_FALSE(Tap({4, 5}).Pos) << "an enemy's ways are only looked at";
    EXPECT_EQ(Happened(), "");
}

TEST_F(TapTest, ATappedTileMarksAllThatTheCardWillHit) {
    // A color of its own is what lets Overlays count the marked tiles.
    Grid->HoverGUI->TileAttackTileColor = {0, 0, 1, 1};
    Grid->HoverGUI->TileAttackSprite = Grid->TileAttackSprite;
    AddHero(3, 900, {6, 6});
    AddObstacles({{7, 7}}, false);
    ServerCard blast;
    blast.Attack = ServerCard::AttackType::RangeTile;
    // Radius 1 around 6,6 covers 9 tiles less the obstacle on 7,7, which is 8. Radius 2 covers 25,
    // from 4,4 to 8,8, less the obstacle and the player's hero on 4,4, which is 23. With radius 0
    // nothing is marked.
    for (const auto& [radius, hit] : {std::pair(0, 0U), {1, 8U}, {2, 23U}}) {
        Grid->ShowCardTargetTile(*Hero, blast, {}, radius, Clicked);
        Tap({6, 6});
        EXPECT_EQ(Grid->GridState(), State::HeroTargetingTile);
        EXPECT_EQ(Overlays(), hit) << "neither his own heroes nor obstacles";
        // The second tap on the tile plays the card, and the marks have to go with it.
        Tap({6, 6});
        EXPECT_EQ(Happened(), "6,6! ");
        EXPECT_EQ(Overlays(), 0U);
    }
}

// A card that brings a unit needs a free tile; one that is laid on the ground hits all units there.
TEST_F(TapTest, ACardForAUnitNeedsAFreeTileAndOneForTheGroundHitsFriendsToo) {
    Grid->HoverGUI->TileAttackTileColor = {0, 0, 1, 1};
    Grid->HoverGUI->TileAttackSprite = Grid->TileAttackSprite;
    AddHero(3, 900, {6, 6});
    Grid->ShowCardTargetTile(*Hero, BringsSomebody, {}, 0, Clicked);
    EXPECT_FALSE(At({6, 6}).IsVisible);
    EXPECT_TRUE(At({6, 5}).IsVisible);
    // A card that brings nobody can be aimed at the occupied tile, with or without a radius.
    Grid->ShowCardTargetTile(*Hero, {}, {}, 0, Clicked);
    EXPECT_TRUE(At({6, 6}).IsVisible);
    Grid->ShowCardTargetTile(*Hero, {}, {}, 1, Clicked);
    EXPECT_TRUE(At({6, 6}).IsVisible);
    AddHero(4, 55, {7, 6});
    Tap({6, 6});
    // All 9 tiles around 6,6 are marked, including 7,6 where a friend stands; the shooting card in
    // the test before leaves out the player's own.
    EXPECT_EQ(Overlays(), 9U);
}

TEST_F(TapTest, CardsThatDependOnTheTileSayWhetherTheyWorkThere) {
    AddHero(3, 900, {7, 5});
    AddHero(4, 900, {7, 4});
    const auto card = MakeCard(7, 1);
    card->Inactive = true;
    Board->Table.AddCardToPlay(card, true);
    // A status of 1 says that the card works on the tile, -1 that it does not, and 0 that its rule
    // does not depend on the tile. The tile 6,5 touches both enemies, 6,6 only the one on 7,5, and
    // 5,5 neither.
    const struct {
        const char* Rule;
        Coordinate Pos;
        int32_t Status;
    } cases[]{{"001", {3, 4}, 1}, {"001", {5, 5}, -1}, {"002", {6, 5}, 1}, {"002", {6, 6}, -1},
              {"003", {5, 5}, 1}, {"003", {6, 5}, -1}, {"009", {3, 4}, 0}};
    for (const auto& expected : cases) {
        SCOPED_TRACE(std::string(expected.Rule) + " on " + expected.Pos.ToString());
        card->PlaySpecialRules = {expected.Rule};
        // The status is worked out for the tile given here, so this call must come before each
        // question about the card.
        Grid->HoverGUI->ShowTargetingForTile(At(expected.Pos), *Hero);
        EXPECT_EQ(Grid->HoverGUI->SpecialRuleCardStatus(7), expected.Status);
    }
}

}  // namespace
