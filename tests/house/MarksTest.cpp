// Each mark on the board does what it stands for when its middle is tapped: a crosshair, a tile to walk to,
// the target of a card, and the arrow on a tile that was tapped once. The positions come from battles of the
// local server, in which units stand before and behind each other. scripts/marks measures more of them.
#include "battle/board/CardPlay.h"
#include "battle/board/PlayerOrders.h"
#include "battle/figures/units/TileIcon.h"
#include "battle/scene/camera/LevelCamera.h"
#include "battle/scene/tiles/HoverGUI.h"
#include "battle/scene/tiles/OverlayTile.h"
#include "engine/core/Screen.h"
#include "engine/input/Input.h"
#include "engine/scene/Camera.h"
#include "engine/ui/Canvas.h"
#include "gui/screens/PressCatcher.h"
#include "net/boxes/NetBoxes.h"
#include "screens/battle/panel/PanelInGame.h"
#include "state/cards/ServerCard.h"
#include "support/LookFirst.h"
#include "support/MadeBattle.h"
#include "support/OwnFolder.h"
#include "support/Program.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <glm/geometric.hpp>
#include <set>
#include <sstream>

namespace {

namespace fs = std::filesystem;
using Action = OverlayTile::ClickAction;
using CardPointer = std::shared_ptr<ServerCard>;

// Notes what the player orders. Nothing is carried out, so that the position stays as it is.
class NotedOrders : public PlayerOrders, public NetBoxes {
  public:
    // Separate from construction, so that `MarkedBoard` can load the battle first and take over
    // the orders only when the board is at rest.
    void Begin() {
        PlayerOrders::Use(this);
        NetBoxes::Use(this);
    }
    // Withdraws from both places, so that neither is left with a destroyed object.
    ~NotedOrders() override {
        PlayerOrders::Forget(*this);
        NetBoxes::Forget(*this);
    }
    // Notes the order in the same words that the marks use for what they expect. Returning no
    // action leaves the hero where he stands.
    ClientAction* Move(GameHero&, const PathNode& destination) override {
        Last = "goes " + destination.Pos.ToString();
        return nullptr;
    }
    ClientAction* Attack(GameHero&, AttackType, GameHero& target, const std::optional<Coordinate>&) override {
        Last = "hits " + std::to_string(target.HeroID);
        return nullptr;
    }
    // Unlike a move or an attack, a card needs a real action, because the board asks it which
    // target is still missing.
    CardPlay* PlayCard(GameHero&, const CardPointer& card) override {
        auto& play = ClientAction::CreateAction<Aimed>();
        play.Card = card;
        play.Into = this;
        return &play;
    }
    // Agrees at once, so that an order that asks first is noted within the same tap.
    void ShowMessage(const Message& message) override { message.Done(true); }  // "Attack?"

    // The latest order, "goes" with a position or "hits" with a hero's number. `Tap` empties it
    // before each tap, so empty means that nothing was ordered.
    std::string Last{};

  private:
    // A card that waits for its target, also after one was chosen.
    struct Aimed : CardPlay {
        CardPointer Card{};
        NotedOrders* Into = nullptr;
        CardPointer PlayedCard() const override { return Card; }
        bool PlayDiscardOk() const override { return true; }
        // Exactly one of the two targets is open at any time: a card for a tile has its hero
        // settled and waits for a tile, every other card the reverse. The setters below only note
        // the choice, so the answers do not change.
        bool PlayTargetHeroOk() const override { return Card->Target == ServerCard::TargetType::Tile; }
        bool PlayTargetTileOk() const override { return !PlayTargetHeroOk(); }
        void SetReqDiscard(const std::optional<RecordList<ServerCard>>&) override {}
        void SetReqTargetHero(GameHero* hero) override {
            Into->Last = "hits " + std::to_string(hero->HeroID);
        }
        void SetReqTargetTile(const std::optional<Coordinate>& tile) override {
            Into->Last = "goes " + tile->ToString();
        }
    };
};

// `Costly` is part of `Other`, and `Other` is part of `All`.
struct Taps {
    int All = 0, Other = 0;  // Other: they do another thing than the mark stands for, or nothing
    int Costly = 0;          // of these, those that strike, walk or play a card
};
using Table = std::map<std::string, Taps>;

// A unit can have a crosshair that is switched off, so its existence alone is not enough.
bool IsMarked(const GameUnit& unit) { return unit.Crosshair && unit.Crosshair->Host().IsActive(); }

// Loads one recorded position and taps its marks. `Marks` lists what should happen, `Tap` finds
// out what does happen, and `Note` counts both in the table, which belongs to the test and gathers
// the results of all boards.
class MarkedBoard {
  public:
    MarkedBoard(const engine::Json& position, Table& table) : _table(table) {
        // The scene has to be there before the battle, as the code below uses
        // `PanelInGame::Instance`.
        engine::Prototype::Enter(engine::Build(engine::ParseNode(Scene, "panel")), nullptr, true);
        MadeBattle::Frames(3);
        GameOptions::Instance->Longpress = LongpressOption::Inspect;
        // The first user of the position becomes the player, and this is set before the board is
        // built from it. A missing entry gives 0.
        VaneNetwork::Instance->UserID = std::atoi(position["game"]["us"][0].TextOr("").c_str());
        _board.Init(position);
        Wait([&] { return _board.IsLevelLoaded(); });
        PanelInGame::Instance->Show();
        Wait([&] {
            // Clicks in every round, until the panel is visible and the board has no more actions
            // to perform.
            PanelInGame::Instance->ModalClick();
            return PanelInGame::Instance->IsVisible() && !_board.PerformingActions();
        });
        // Comes last, so that nothing which happens during the start is taken for an order.
        _orders.Begin();
    }
    // Whether two or more units stand right behind others.
    bool IsCrowded() const {
        // Behind means one higher in Y: a hero on (3, 5) stands behind one on (3, 4). Three in a
        // row on Y 4, 5 and 6 count as two.
        const auto heroes = Living();
        return std::ranges::count_if(heroes, [&](const GameHero* hero) {
                   return std::ranges::any_of(heroes, [&](const GameHero* other) {
                       return other->Pos() == Coordinate(hero->Pos().X, hero->Pos().Y - 1);
                   });
               }) >= 2;
    }
    // Taps all marks that one of the player's heroes has, without a card and with cards of several kinds.
    void Measure(size_t which) {
        auto heroes = Living();
        std::erase_if(heroes, [](const GameHero* hero) { return !hero->IsAlly(); });
        // Needs at least one living hero of the player. `which` grows from board to board, so
        // different heroes get their turn.
        _hero = heroes[which % heroes.size()];
        _hero->UpdateStat(Stat::Power, 20);
        using enum ServerCard::AttackType;
        using enum ServerCard::TargetType;
        // The round without a card has to come first, because `_card` stays set from the loop on.
        TapAll();
        // Two kinds of card aim at a hero and two at a tile, so both branches of `Aimed` are used.
        for (const auto& [attack, target] :
             {std::pair(Range, Enemy), {No, Ally}, {No, Tile}, {RangeTile, Tile}}) {
            _card = std::make_shared<ServerCard>();
            _card->Attack = attack;
            _card->Target = target;
            _card->OwnerUserID = _hero->UserID;
            TapAll();
        }
    }

  private:
    // `Kind` is the row in the table. `Does` is the expected result, worded exactly as `Tap`
    // returns it, since the two are compared as text.
    struct Mark {
        std::string Kind{}, Does{};
        glm::vec3 Middle{0};
        const GameUnit* Unit = nullptr;  // the marked unit, if there is one
    };

    template <class Until>
    static void Wait(const Until& until) {
        // Asks before the first frame, so a condition that already holds costs no time. The limit
        // turns a battle that hangs into a failed test.
        for (int frames = 0; !until(); ++frames) {
            if (frames > 2000) throw std::runtime_error("it does not end");
            MadeBattle::Frames(1, 0.1);
        }
    }
    LevelManager::Heroes Living() const {
        LevelManager::Heroes heroes = _board.GetHeroes();
        std::erase_if(heroes, [](const GameHero* hero) { return hero->Life() < 1; });
        return heroes;
    }
    // Brings back the same start before each tap, as the tap before may have selected another hero
    // or used the card. The old card is put away before the hero is selected, and the new one is
    // played after that. The frame takes no time, so nothing moves on.
    void Reset() {
        if (_board.Choice.IsPlayingCard()) _board.Choice.PutCardsAway();
        _hero->Select();
        if (_card) _board.Table.PlayCard(_card);
        MadeBattle::Frames(1, 0);
    }

    // ---- marks ----
    std::vector<Mark> Marks() const {
        const std::string card = _card ? "card: " : "";
        std::vector<Mark> marks;
        for (const GameHero* hero : Living()) {
            const std::string id = std::to_string(hero->HeroID);
            const glm::vec3 feet = hero->Host().Transform().Position();
            // A crosshair comes before the ally mark, so a hero who can be targeted is listed only
            // once. Allies are marks only without a card, and the selected hero is not one, since
            // selecting him again would show no change.
            if (IsMarked(*hero))
                marks.push_back(
                    {card + "crosshair", "hits " + id, hero->Crosshair->Host().Transform().Position(), hero});
            else if (!_card && hero->IsAlly() && hero != _hero.Get())
                marks.push_back({"ally", "selects " + id, feet + glm::vec3(0, 0.9F, 0), hero});
        }
        const TileManager& grid = *_board.TileManager;
        std::set<const OverlayTile*> known;  // a tile can be listed twice
        int free = 0;
        for (const auto& tile : grid.ShownTiles()) {
            const bool isMark = tile->Action2 == Action::Move || tile->Action2 == Action::TargetTile;
            if (!isMark || !known.insert(tile.Get()).second) continue;
            // The unit one lower in Y, the same direction as in `IsCrowded`.
            const GameUnit* before = grid.GameUnits().Get({tile->Pos.X, tile->Pos.Y - 1}).Get();
            // Of the tiles with no unit in front, the first, fifth, ninth and so on are kept.
            // Those with one are all kept.
            if (!before && free++ % 4 != 0) continue;  // nothing can go wrong there, and there are many
            const std::string where = !before             ? ""
                                      : IsMarked(*before) ? " behind a target"
                                                          : " behind a unit";
            // A first tap should only show the arrow. That the hero then walks is checked in
            // `TapAgain`.
            marks.push_back(
                {card + "tile" + where, "shows " + tile->Pos.ToString(), grid.GetTilePosition(tile->Pos)});
        }
        return marks;
    }
    // The middle of the part of the mark that no figure hides. Almost hidden marks have none.
    std::optional<glm::vec3> MiddleOfSeen(const Mark& mark) const {
        if (mark.Unit && IsMarked(*mark.Unit)) return mark.Middle;  // crosshairs are drawn over figures
        // Gives 7 by 7 points, 0.3 apart, from -0.9 to 0.9 around the middle in X and Z.
        constexpr int Steps = 3;
        const glm::vec3 eye = _board.CameraTarget->GameCam->Host().Transform().Position();
        std::vector<glm::vec3> seen;
        glm::vec3 sum{0};
        for (int x = -Steps; x <= Steps; ++x)
            for (int z = -Steps; z <= Steps; ++z) {
                const glm::vec3 point = mark.Middle + glm::vec3(x, 0, z) * (0.9F / Steps), way = point - eye;
                // A figure hides the point if the ray from the camera meets it before it reaches
                // the point. The marked unit itself is left out, or an ally would hide his own
                // mark.
                const bool isHidden = std::ranges::any_of(_board.GetHeroes(), [&](const GameHero* hero) {
                    const auto hit =
                        hero == mark.Unit ? std::nullopt : hero->Cast({eye, glm::normalize(way)});
                    return hit && *hit < glm::length(way);
                });
                if (!isHidden) seen.push_back(point), sum += point;
            }
        // Fewer than 6 of the 49 points count as almost hidden.
        if (seen.size() < 6) return {};
        sum /= static_cast<float>(seen.size());
        // The average can itself be hidden, for instance when a figure covers the centre and the
        // visible points lie around it. So the visible point nearest to it is taken.
        return *std::ranges::min_element(seen, {},
                                         [&](glm::vec3 point) { return glm::distance(point, sum); });
    }

    // ---- taps ----
    void TapAll() {
        // The marks depend on the selected hero and the card, so both must be set before `Marks`
        // is called. The list is made once, and holds for all taps because no order is carried
        // out.
        Reset();
        MadeBattle::Frames(20, 0.1);  // until the camera has arrived
        int tiles = 0;
        for (const Mark& mark : Marks()) {
            const auto seen = MiddleOfSeen(mark);
            Reset();
            // Taps the plain middle, even if a figure covers it. The test knows these rows by
            // their ending "not": they must not be costly, but are left out of the limit for other
            // mistakes.
            Note(mark.Kind + ", hidden or not", mark.Does, Tap(mark.Middle));
            if (!seen) continue;
            Reset();
            Note(mark.Kind, mark.Does, Tap(*seen));
            // Only the first, fourth, seventh and so on of the visible tiles are tapped a second
            // time, to save time.
            if (mark.Does.starts_with("shows ") && tiles++ % 3 == 0) TapAgain(mark, *seen);
        }
    }
    void TapAgain(const Mark& mark, glm::vec3 place) {
        // Each round starts afresh with a first tap, then taps either the same place or the arrow.
        for (const bool onArrow : {false, true}) {
            Reset();
            // Without the arrow there is nothing to tap twice. `TapAll` has already counted that
            // first tap.
            if (Tap(place) != mark.Does) return;
            const std::string kind = (_card ? "card: " : "") + std::string(onArrow ? "arrow" : "second tap");
            // "shows " has six characters, so "shows X" turns into "goes X". The arrow's place is
            // read only here, after the first tap has put it there.
            Note(kind, "goes " + mark.Does.substr(6),
                 Tap(onArrow ? _board.TileManager->HoverGUI->MarkerPlace() : place));
        }
    }
    // What a tap on this place does; nothing if it is out of sight, or a widget lies over it.
    std::optional<std::string> Tap(glm::vec3 place) {
        const engine::Camera& eye = *_board.CameraTarget->GameCam;
        LookFirst(glm::vec2(eye.WorldToScreen(place)));
        // Computed again after `LookFirst`, as the point may no longer be at the same spot on the
        // screen.
        const glm::vec2 at(eye.WorldToScreen(place)), size(engine::Screen::Size());
        const engine::Object* hit = engine::Canvas::HitAny(at);
        if (!hit || !hit->Get<PressCatcher>() || at.x < 0 || at.y < 0 || at.x >= size.x || at.y >= size.y)
            return {};
        _orders.Last.clear();
        // Press and release each get a frame of their own, but no time passes between them, so
        // this cannot turn into a long press.
        for (const auto what : {engine::InputEvent::Kind::Press, engine::InputEvent::Kind::Release}) {
            engine::Input::Feed({.What = what, .Position = at});
            MadeBattle::Frames(1, 0);
        }
        // An order counts most, then a shown tile, then a newly selected hero. "nothing" is a
        // result and counts as a mistake, whereas an empty return means that no tap was made.
        if (!_orders.Last.empty()) return _orders.Last;
        if (const auto tile = _board.Choice.Now().Tile) return "shows " + tile->Pos.ToString();
        const GameHero* selected = GameUnit::SelectedHero();
        return selected && selected != _hero.Get() ? "selects " + std::to_string(selected->HeroID)
                                                   : "nothing";
    }
    // If a tile should be shown but hero 5 is hit, `All`, `Other` and `Costly` all go up. If
    // another hero is selected instead, `Costly` stays. With MARKS set, each mistake is also
    // printed.
    void Note(const std::string& kind, const std::string& wanted, const std::optional<std::string>& does) {
        if (!does) return;
        Taps& taps = _table[kind];
        ++taps.All;
        if (*does == wanted) return;
        ++taps.Other;
        taps.Costly += does->starts_with("hits") || does->starts_with("goes");
        if (std::getenv("MARKS"))
            std::printf("%s of %s, who stands on %s: %s, not %s\n", kind.c_str(),
                        _hero->Host().Name().c_str(), _hero->Pos().ToString().c_str(), does->c_str(),
                        wanted.c_str());
    }

    static constexpr const char* Scene = R"(<scene>
        <use template="cards/CardPool"/><object name="FarCorner" at="-50 0 0"/>
        <widget name="Canvas"><Canvas/><use template="gui/screens/GUIRoot"><at path="Screens">
            <use template="Screen" name="MainGUI"><GUIScreen ScreenContent="Content" DefaultChildScreen="Menu"/>
                <use template="Screen" name="Menu"><GUIScreen ScreenContent="Content"/></use>
                <use template="screens/battle/panel/PanelInGame"><PanelInGame NextHeroFarCorner="FarCorner"/></use>
            </use>
        </at></use></widget>
    </scene>)";

    Table& _table;
    // The order of these members matters: `_board` refers into `_battle`, so it comes after it.
    // `_orders` is destroyed before the battle, and so withdraws while the board still exists.
    MadeBattle _battle{};
    LevelManager& _board = *_battle.Board;
    NotedOrders _orders{};
    engine::Ref<GameHero> _hero{};
    // Empty as long as the marks are measured without a card.
    CardPointer _card{};
};

// The positions of recorded battles on these levels; without a level, on all.
std::vector<engine::Json> Positions(const std::vector<std::string>& levels) {
    const OwnFolder folder;
    std::vector<std::string> selfplay{SELFPLAY, "1", "--record", folder};
    for (const std::string& level : levels) selfplay.insert(selfplay.end(), {"--level", level});
    EXPECT_EQ(Program(selfplay).End(), 0);
    // A directory is listed in no fixed order. The set sorts the paths, so that the same
    // recordings give the same sequence of positions.
    std::set<fs::path> files;
    for (const auto& file : fs::directory_iterator(fs::path(folder))) files.insert(file);
    std::vector<engine::Json> positions;
    for (const fs::path& file : files) {
        std::ostringstream recorded;
        recorded << std::ifstream(file).rdbuf();
        const engine::Json battle = engine::Json::Parse(recorded.str());
        for (const engine::Json& position : battle["positions"].Elements()) positions.push_back(position);
    }
    return positions;
}

struct Display {
    glm::ivec2 Size;
    float Dpi;
};

class Marks : public testing::TestWithParam<Display> {};

TEST_P(Marks, DoWhatTheyStandForWhenTheirMiddleIsTapped) {
    const char* more = std::getenv("MARKS");
    // MARKS holds the number of positions to measure, so MARKS=40 takes forty from all levels.
    // Without it, five positions from three levels are enough.
    const size_t wanted = more ? std::strtoul(more, nullptr, 10) : 5;
    const auto positions =
        Positions(more ? std::vector<std::string>() : std::vector<std::string>{"1.1", "1.3", "8.6"});
    Table table;
    constexpr size_t Step = 97;  // spreads the measured positions over all battles
    size_t measured = 0;
    for (size_t i = 0; i < positions.size() && measured < wanted; ++i) {
        engine::Screen::Set(GetParam().Size, GetParam().Dpi);
        // With 1000 positions this takes 0, 97, 194 and so on. As 97 is prime, no position comes
        // twice unless their number is a multiple of 97.
        MarkedBoard board(positions[i * Step % positions.size()], table);
        // Boards that are not crowded are passed over and do not count towards `wanted`.
        if (board.IsCrowded()) board.Measure(measured++);
    }
    // Fails if the recordings have too few crowded positions, so that the test cannot pass with
    // less than it should measure.
    EXPECT_EQ(measured, wanted);
    Taps seen;
    for (const auto& [kind, taps] : table) {
        // `All` is at least 1 here, because a row is created only when a tap is counted.
        std::printf("%-40s %5d, another thing %4.1f%%, costly %d\n", kind.c_str(), taps.All,
                    100.0 * taps.Other / taps.All, taps.Costly);
        EXPECT_EQ(taps.Costly, 0) << kind;
        if (!kind.ends_with("not")) seen.All += taps.All, seen.Other += taps.Other;
    }
    // Allows one mistake in a hundred over all kinds together: of 450 taps, 4 may do another
    // thing, but not 5.
    EXPECT_LE(seen.Other * 100, seen.All);
}

INSTANTIATE_TEST_SUITE_P(PhoneAndTablet, Marks,
                         testing::Values(Display{{1560, 720}, 320}, Display{{960, 720}, 120}));

}  // namespace
