/*
 * Gives board tests a LevelManager that is filled in memory and player orders that a test can read
 * back. SetUp registers TheOrders with PlayerOrders, so a move, an attack, an end of turn or a
 * card play that the board asks for becomes a TestOrder or a TestCardPlay with plain request
 * parameters. Tests put heroes on the board with AddHero, make cards with MakeCard and then drive
 * the board through the helpers inherited from TurnTest.
 */
#pragma once
#include "TurnTest.h"
#include "battle/board/CardPlay.h"
#include "battle/board/PlayerOrders.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "state/cards/ServerCard.h"

#include <set>
#include <string>
#include <vector>

struct TestCardPlay : CardPlay {
    std::shared_ptr<ServerCard> Card{};
    std::optional<RecordList<ServerCard>> Discard{};
    engine::Ref<GameHero> Target{};
    std::optional<Coordinate> Tile{};

    bool CanStartBeforeResponse() const override { return true; }
    // The play is not over when it has been performed: it completes in the callback of
    // WaitForServerData.
    void OnPerform(bool) override {
        WaitForServerData([this] { ActionCompleted(); });
    }
    std::shared_ptr<ServerCard> PlayedCard() const override { return Card; }
    // With PlayDiscard 2 exactly two chosen cards will do. No choice yet and a choice of the wrong
    // size both fail; with PlayDiscard 0 the choice is not looked at.
    bool PlayDiscardOk() const override {
        return Card->PlayDiscard == 0 ||
               (Discard && static_cast<int32_t>(Discard->size()) == Card->PlayDiscard);
    }
    // Cards aimed at Self or at a Tile need no hero; for the other target types Target must be
    // set.
    bool PlayTargetHeroOk() const override {
        using Type = ServerCard::TargetType;
        return Card->Target == Type::Self || Card->Target == Type::Tile || Target;
    }
    bool PlayTargetTileOk() const override { return Card->Target != ServerCard::TargetType::Tile || Tile; }
    void SetReqDiscard(const std::optional<RecordList<ServerCard>>& cards) override { Discard = cards; }
    void SetReqTargetHero(GameHero* hero) override { Target = hero; }
    void SetReqTargetTile(const std::optional<Coordinate>& tile) override { Tile = tile; }
};

// The real board. Fill() takes the place of a load.
struct TestBoard : LevelManager {
    using LevelManager::_gameUnitsMap;
    using LevelManager::_hasStarted;
    using LevelManager::_objectContainer;
    using LevelManager::_obstacleContainer;
    using LevelManager::_obstacles;
    using LevelManager::PutOnBoard;

    void OnCreated() override {
        Host().Add<::TileManager>();
        LevelManager::OnCreated();
    }
    void Fill(const std::shared_ptr<ServerGame>& game) {
        Clear();
        // A second Fill in the same test counts as another load, even with the same game.
        ++_load;
        _game = game;
        _gameID = game->GameID;
        Table.Clear();
        // Both flags are set at once, so the board counts as loaded and started without a request
        // or a frame.
        _isLevelLoaded = _hasStarted = true;
    }
};

class BoardTest : public TurnTest<TestBoard> {
  protected:
    struct Orders : PlayerOrders {
        ClientAction* Move(GameHero&, const PathNode& destination) override {
            return TestOrder::Make("mv", destination.Pos.ToString());
        }
        // The parameter is the character of the attack type followed by the target's ID, so a
        // melee attack on hero 2 reads "m2". The tile is ignored.
        ClientAction* Attack(GameHero&, AttackType type, GameHero& target,
                             const std::optional<Coordinate>&) override {
            return TestOrder::Make("atk", static_cast<char>(type) + std::to_string(target.HeroID));
        }
        ClientAction* EndTurn(const RecordList<ServerCard>& discards) override {
            return TestOrder::Make("eti", std::to_string(discards.size()));
        }
        CardPlay* PlayCard(GameHero&, const std::shared_ptr<ServerCard>& card) override {
            TestCardPlay& play = ClientAction::CreateAction<TestCardPlay>();
            play.Card = card;
            // In the request these two appear as A0t and A0p, which is where tests look for them.
            play.Parameters = {{"t", "plc"}, {"p", std::to_string(card->CardID)}};
            return &play;
        }
    };
    void SetUp() override {
        // Registered before the base SetUp and forgotten only after the base TearDown, so the
        // orders are there for as long as the base fixture works.
        PlayerOrders::Use(&TheOrders);
        TurnTest::SetUp();
    }
    void TearDown() override {
        TurnTest::TearDown();
        PlayerOrders::Forget(TheOrders);
    }

    GameHero& AddHero(int32_t id, int32_t user, const Coordinate& pos, int32_t life = 10) {
        GameHero& hero = engine::Object::Create("Hero", Board->HeroContainer()).Add<GameHero>();
        hero.HeroID = id;
        hero.UserID = user;
        // The position must be set before the two board calls below, since they are given only the
        // hero.
        hero.SetPos(pos);
        hero.UpdateStat(Stat::Life, life);
        hero.UpdateStat(Stat::PowerCost, 0);
        Board->PutOnBoard(hero);
        Board->MoveGameUnit(hero);
        return hero;
    }
    static std::shared_ptr<ServerCard> MakeCard(int32_t id, int32_t target = -1) {
        const auto card = std::make_shared<ServerCard>();
        card->CardID = id;
        // Real IDs differ from card IDs so that tests can tell them apart: card 12 has the real ID
        // 120.
        card->RealCardID = id * 10;
        card->InPlayTargetID = target;
        card->OwnerUserID = 55;
        return card;
    }

    Orders TheOrders{};
};
