/*
 * Plays a recorded battle by taps on the board and answers from a JSON file. A tap becomes an
 * order, which starts at once and goes out as a request; the first element of the answer completes
 * it, and the others become Told actions behind it. After each step the test compares the state of
 * the grid, the shown tiles, the order sent and the digest of the board. The steps build on each
 * other, so their order matters.
 */
#include "BoardTest.h"
#include "battle/figures/units/TileIcon.h"
#include "battle/scene/tiles/HoverGUI.h"
#include "battle/scene/tiles/OverlayTile.h"
#include "engine/app/Engine.h"
#include "engine/core/Screen.h"
#include "engine/core/Surely.h"
#include "engine/input/Input.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Collider.h"
#include "foundation/look/GameConfig.h"

#include <fstream>
#include <sstream>

// The first turn of a recorded battle, played by taps on the real board. Small actions of this test take the
// place of the client's own ones.
namespace {

// Reads the outcome that the server gives: "left" holds the moves and attacks left, in this order,
// under the number of each hero, and "gone" lists the cards that leave the hand. The heroes named
// must be on the board, as the result of GetHero is used unchecked.
void ReadLeft(const engine::Json& node) {
    for (const auto& [id, left] : node["left"].Members()) {
        GameHero& hero = *BattleBoard::Instance().GetHero(std::stoi(std::string(id)));
        hero.UpdateStat(Stat::MovesLeft, left[0].Int());
        hero.UpdateStat(Stat::AttacksLeft, left[1].Int());
    }
    for (const engine::Json& card : node["gone"].Elements())
        CardTable::Instance().RemoveCardFromHand(card.Int());
}

// Walks before the answer is there, then waits for it. JSONNode may be read only after that wait,
// since RecordedKinds fills it from the answer.
struct Walk : TestOrder {
    engine::Ref<GameHero> Hero{};
    std::vector<int32_t> Steps{};
    Coordinate From{};

    void OnPerform(bool) override {
        // The move changes the position, and a refusal has to bring the hero back: to {1, 2} after
        // 555 has led to {4, 2}.
        From = Hero->Pos();
        Hero->DoMove(Steps, engine::Surely(*this, [this] {
                         WaitForServerData([this] {
                             ReadLeft(JSONNode);
                             ActionCompleted();
                         });
                     }));
    }
    bool OnActionRejected() override {
        Hero->SkipMoveAndFace(From, Hero->Facing);
        return true;
    }
};

struct Strike : TestOrder {
    engine::Ref<GameHero> Hero{};
    // Goes to DoAttack through a shared pointer while it may still have no targets. DoReadJSON
    // adds the hits of the answer to the same record.
    AttackPointer Attack = std::make_shared<AttackRecord>();

    void DoReadJSON(const engine::Json& node) override {
        TestOrder::DoReadJSON(node);
        for (const auto& [id, damage] : node["hits"].Members()) {
            const auto& entry =
                Attack->TargetAttacks.emplace_back(std::make_shared<AttackRecord::TargetAttack>());
            entry->TargetID = std::stoi(std::string(id));
            entry->FinalDamage = damage.Int();
        }
    }
    void OnPerform(bool) override {
        Hero->DoAttack(Attack, Confirmed(), engine::Surely(*this, [this] {
                           ReadLeft(JSONNode);
                           ActionCompleted();
                       }));
    }
};

engine::Json ReadRecorded() {
    std::ostringstream text;
    // The stream is a temporary that lives to the end of this statement, long enough to copy its
    // buffer. A file that cannot be opened leaves the text empty.
    text << std::ifstream(SOURCE_DIR "/tests/battle/recorded/road.json").rdbuf();
    return engine::Json::Parse(text.str());
}

// Any action of the server except the answer to the player's own order.
struct Told : TestAction {
    void OnPerform(bool) override {
        ReadLeft(JSONNode);
        if (JSONNode.Has("turn")) Game->GoToNextTurn(JSONNode["turn"].Int(), JSONNode["au"].Int());
        // Comes after the other changes, so that the comparison sees the board as this action
        // leaves it.
        if (JSONNode.Has("sync")) LevelManager::Instance->Link.VerifyGameSync(JSONNode["sync"].View());
        ActionCompleted();
    }
};

}  // namespace

class RecordedBattleTest : public BoardTest {
  protected:
    struct RecordedKinds : ActionKinds {
        Actions Read(const std::shared_ptr<ServerGame>& game, engine::Object& container,
                     const engine::Json& node, ClientAction* own) override {
            Actions actions;
            for (const engine::Json& element : node["actions"].Elements()) {
                ClientAction& action = own ? *own : ClientAction::CreateAction<Told>(&container);
                action.Game = game;
                action.JSONNode = element;
                action.DoReadJSON(element);
                action.ValidFromServer = true;
                // The player's order takes the first element and is not returned, as it is already
                // running. exchange then clears own, so the next elements get actions of their
                // own: three elements give two Told actions with an order and three without.
                if (!std::exchange(own, nullptr)) actions.emplace_back(action);
            }
            return actions;
        }
    };
    struct RecordedOrders : Orders {
        ClientAction* Move(GameHero& hero, const PathNode& destination) override {
            Walk& walk = ClientAction::CreateAction<Walk>();
            walk.Hero = hero;
            walk.Steps = destination.Steps();
            // The steps are sent as digits without a gap: from {1, 2} to {4, 2} they are 555.
            walk.Parameters = {{"t", "mv"}, {"p", fmt::format("{}", fmt::join(walk.Steps, ""))}};
            return &walk;
        }
        ClientAction* Attack(GameHero& hero, AttackType, GameHero& target,
                             const std::optional<Coordinate>&) override {
            Strike& strike = ClientAction::CreateAction<Strike>();
            strike.Hero = hero;
            strike.Parameters = {{"t", "atk"}, {"p", std::to_string(target.HeroID)}};
            return &strike;
        }
    };

    void SetUp() override {
        BoardTest::SetUp();
        ActionKinds::Use(&TheRecordedKinds);
        PlayerOrders::Use(&TheRecordedOrders);
        engine::StartEngine();
        engine::Screen::Set({1280, 720}, 160);
        Board->Host().Add<engine::BoxCollider>();
        engine::Object& eye = engine::Object::Create("Camera");
        // Looks straight down with z towards the top of the screen, so that Tap can turn a tile
        // into a point on it.
        eye.Transform().SetPosition({0, 30, 0});
        eye.Transform().LookAt({0, 0, 0}, {0, 0, 1});
        Eye = &eye.Add<engine::Camera>();
        engine::Object& tile = engine::Object::Create("Tile");
        tile.Add<OverlayTile>();
        engine::Object& hover = engine::Object::Create("Hover");
        hover.Add<HoverGUI>();
        engine::Object& icon = engine::Object::Create("Icon");
        icon.Add<TileIcon>();
        engine::Object::Create("Look").Add<GameConfig>().HeroHUDCrosshair = icon;
        Board->TileManager->TileTemplate = tile;
        Board->TileManager->HoverGUITemplate = hover;
    }
    void TearDown() override {
        BoardTest::TearDown();
        ActionKinds::Forget(TheRecordedKinds);
        PlayerOrders::Forget(TheRecordedOrders);
    }

    void Tap(const Coordinate& pos) {
        // Goes through the camera, so the tap takes the way of real input. Press and release get a
        // frame each, and ClickDown is called by hand between them.
        const glm::vec2 at = Eye->WorldToScreen(Board->TilePosition(pos));
        engine::Input::Feed({.What = engine::InputEvent::Kind::Press, .Position = at});
        Frames(1, 0.02);
        Board->Choice.ClickDown();
        engine::Input::Feed({.What = engine::InputEvent::Kind::Release, .Position = at});
        Frames(1, 0.02);
    }
    void Reply(const char* name) {
        Answer(Recorded["answers"][name].ToCompact());
        // Leaves time for the walk, the strike and the actions behind them to end before the step
        // is checked.
        Frames(60);
    }
    // The shown tiles, row by row from the top. m: walk there, x: strike, r: shoot, t: aim a card.
    std::string ShownTiles() const {
        std::string rows;
        for (int32_t y = Board->LevelBounds.MaxY; y >= Board->LevelBounds.MinY; --y) {
            for (int32_t x = Board->LevelBounds.MinX; x <= Board->LevelBounds.MaxX; ++x) {
                const OverlayTile* tile = Board->TileManager->GetTile({x, y});
                // The number of Action2 picks the letter, from 0 for the dot to 4 for t. A tile
                // that is missing or hidden is a dot too.
                rows += tile && tile->IsVisible ? ".mxrt"[static_cast<size_t>(tile->Action2)] : '.';
            }
            rows += ' ';
        }
        // A grid of nothing but dots becomes an empty string, whatever the size of the board.
        return rows.find_first_not_of(". ") == std::string::npos ? "" : rows;
    }
    std::string LastSent() {
        // Seen makes each request count once, so a step that sends nothing gives an empty string.
        // Of several new requests the last is shown.
        if (Requests() == Seen) return "";
        Seen = Requests();
        const auto& values = Connector->Sent.back()->QueryValues();
        return values.Get("A0t") + " " + values.Get("A0p");
    }

    RecordedKinds TheRecordedKinds{};
    RecordedOrders TheRecordedOrders{};
    engine::Json Recorded = ReadRecorded();
    engine::Camera* Eye = nullptr;
    size_t Seen = 0;
};

TEST_F(RecordedBattleTest, ABattlePlaysFromItsLoadToTheEndOfATurn) {
    Quillvane::GameManager::Instance->Battles.ReadGameJSON(Recorded["load"]["game"]);
    Board->Init(Recorded["load"]);
    int frames = 0;
    // The limit of 99 keeps a load that does not end from hanging the test; 13 frames are
    // expected.
    for (; !Board->IsLevelLoaded() && frames < 99; ++frames) Frames();
    EXPECT_EQ(frames, 9 + 1 /*obstacle*/ + 2 /*heroes*/ + 1 /*cards in play*/);
    Frames(2);
    // What was sent during the load is no order of the player, so the count starts here.
    Seen = Requests();
    for (const auto& card : Board->Table.PlayerHand()) card->OwnerUserID = 55;

    using State = TileManager::TileGridState;
    // Five rows of seven tiles, from y 4 down to 0. In the third, y 2, Ann herself is the dot at x
    // 1, and the m at x 4 is where she is sent. In strikes the x at place 5 of that row is {5, 2},
    // next to her new tile.
    const std::string walks = "mmm.... mm.m... m.mmm.. mmmm... mmmm... ";
    const std::string strikes = "....... ....... .....x. ....... ....... ";
    const std::string aims = "ttttttt tt.ttt. tttt.t. tttttt. ttttttt ";
    const auto playCard = [&] {
        const auto card = Board->Table.PlayerHand()[0];
        // Makes it a card that needs a tile, so that playing it first shows where it can be aimed
        // and sends nothing yet.
        card->Target = ServerCard::TargetType::Tile;
        card->PlayDiscard = 1;
        Board->Table.PlayCard(card);
        Frames(2);
    };
    // A walk and an aimed card take two taps on the same tile, one to show and one to send, while
    // a strike goes out with the first. The digest changes as soon as she walks and returns to its
    // old value with the refusal; for the strike and the card it changes with the answer.
    const struct {
        const char* Name;
        std::function<void()> Do;
        State Grid;
        std::string Tiles, Sent, Digested;
    } steps[]{
        {"loaded", [] {}, State::NoSelected, "", "", "1220521071172-1818283"},
        {"Ann is picked",
         [&] {
             Tap({1, 2});
         },
         State::HeroSelected, walks, "", "1220521071172-1818283"},
        {"a way is shown",
         [&] {
             Tap({4, 2});
         },
         State::HeroMoving, walks, "", "1220521071172-1818283"},
        {"she goes",
         [&] {
             Tap({4, 2});
         },
         State::NoSelected, "", "mv 555", "4220521071172-1818283"},
        {"refused", [&] { Reply("refused"); }, State::HeroSelected, walks, "", "1220521071172-1818283"},
        {"she goes again",
         [&] {
             Tap({4, 2}), Tap({4, 2});
         },
         State::NoSelected, "", "mv 555", "4220521071172-1818283"},
        {"she is there", [&] { Reply("move"); }, State::HeroSelected, strikes, "", "4220521071172-1818283"},
        {"she strikes",
         [&] {
             Tap({5, 2});
         },
         State::NoSelected, "", "atk 2", "4220521071172-1818283"},
        {"she has struck", [&] { Reply("attack"); }, State::HeroSelected, "", "", "422052671172-1818283"},
        {"a card wants a tile", playCard, State::HeroSelected, aims, "", "422052671172-1818283"},
        {"it is aimed",
         [&] {
             Tap({0, 0});
         },
         State::HeroTargetingTile, aims, "", "422052671172-1818283"},
        {"it is played",
         [&] {
             Tap({0, 0});
         },
         State::NoSelected, "", "plc 81", "422052671172-1818283"},
        {"it is gone", [&] { Reply("card"); }, State::HeroSelected, "", "", "422052671172-183"},
        {"the turn ends", [&] { Board->EndTurn(); }, State::NoSelected, "", "eti 0", "422052671172-183"},
        {"the other's turn", [&] { Reply("turn"); }, State::NoSelected, "", "", "422052671172-183"},
    };
    for (const auto& step : steps) {
        SCOPED_TRACE(step.Name);
        step.Do();
        EXPECT_EQ(engine::EnumName(Board->TileManager->GridState()), engine::EnumName(step.Grid));
        EXPECT_EQ(ShownTiles(), step.Tiles);
        EXPECT_EQ(LastSent(), step.Sent);
        EXPECT_EQ(Board->DescribeState().Digested, step.Digested);
    }
    EXPECT_TRUE(ExpectedLog::Has("GAME SYNC: OK"));
}
