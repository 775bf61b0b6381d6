/*
 * Ties a real ActionQueue and a real BattleLink together and answers their calls back with as
 * little as they need. Fill comes first: it hands over the game and empties both before the queue
 * is set up. From creation to destruction the component is the registered board and BattleAbove,
 * with its link registered for LostMoves, and each frame drives the link's count and expiry.
 */
#pragma once
#include "TurnTest.h"
#include "battle/board/BattleBoard.h"
#include "battle/scene/BattleLink.h"
#include "engine/core/Component.h"
#include "foundation/scene/BattleAbove.h"

// The smallest board with which an action queue and a link to the server work.
struct NoBoard : engine::Component, BattleBoard, BattleAbove, ActionQueue::Stage, BattleLink::Board {
    // Stands before Link, as members are built in this order and Link is given the queue.
    ActionQueue Queue{*this};
    BattleLink Link{*this, Queue};
    BattleLink::BoardState State{};

    // Loads a battle.
    void Fill(const std::shared_ptr<ServerGame>& game) {
        // Rises even if the same game is filled in again, so Load() tells the new board from the
        // one before.
        ++_load;
        _game = game;
        Queue.Forget();
        Link.Forget();
        Queue.SetUp(Host());
    }

    std::shared_ptr<ServerGame> Game() const override { return _game; }
    // Needs a Fill first, as _game is null until then.
    int32_t GameID() const override { return _game->GameID; }
    int32_t Load() const override { return _load; }
    BattleLink::BoardState DescribeState() const override { return State; }
    void HideTiles() override {}
    void ShowCurrencyFor(const ClientAction*) override {}
    void BeginBatch() override {}
    void EndBatch(const Callback& done) override {
        if (done) done();
    }
    void NoteOrder() override {}
    void NoteUndone() override {}
    void ClientActionsPerformed() override {}
    bool PerformingActions() const override { return Queue.PerformingActions(); }
    void ActionCompleted(ClientAction& action) override { Queue.ActionCompleted(action); }
    void SendClientActions(ClientAction& action) override { Link.SendClientActions(action); }

    void OnCreated() override {
        BattleBoard::Use(this);
        LostMoves::Use(&Link);
        BattleAbove::Use(this);
    }
    void OnFrame() override {
        Link.Count();
        Link.CheckExpiry();
    }
    void OnDestroyed() override {
        BattleBoard::Forget(*this);
        LostMoves::Forget(Link);
        BattleAbove::Forget(*this);
    }

  private:
    std::shared_ptr<ServerGame> _game{};
    int32_t _load = 0;
};
