#pragma once
#include "engine/core/Ref.h"
#include "foundation/records/JSONSerializable.h"
#include "net/connector/LostOrders.h"
#include "net/package/OrderKind.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

class ActionQueue;
class ClientAction;
class ServerGame;

// Sends the player's orders to the server, one at a time, and plays the answers. A refused order is undone.
// If an order was lost, or the board differs from the server's, the battle loads again.
class BattleLink : public engine::Referable, public LostMoves {
  public:
    struct BoardState {
        // The place and life of each hero, the ids of the cards in play and of their targets, and the ids of
        // the cards in hand, all without separators. The hash of this text is compared with the server's.
        std::string Digested{};
        std::string Readable{};
        std::string Spent{};  // what orders use up: the turn, moves, attacks, mana and potions
    };
    // The board that the link keeps equal to the server's.
    class Board {
      public:
        virtual ~Board() = default;
        virtual std::shared_ptr<ServerGame> Game() const = 0;
        virtual int32_t GameID() const = 0;
        virtual int32_t Load() const = 0;  // changes when a battle is loaded or left
        virtual BoardState DescribeState() const = 0;
        virtual void NoteOrder() = 0;               // called when the player gives an order
        virtual void NoteUndone() = 0;              // the order was refused, and is undone
        virtual void ClientActionsPerformed() = 0;  // an answer has played, or a refused order is undone
    };
    BattleLink(Board& board, ActionQueue& queue) : _board(board), _queue(queue) {}
    void Forget();  // called when a battle is loaded or left
    void Count();   // called in each frame

    // ---- what the player sends (BattleLink.cpp) ----
    void SendClientActions(ClientAction& action);
    // Sends a choice for which the current action asks. `choice` only carries it, and is destroyed. Without
    // `failed` a box tells of a failure.
    void QueueClientActions(ClientAction& choice, std::function<void(VanePackage&)> failed,
                            OrderKind kind = OrderKind::Move);
    static void TellFailedChoice(const VanePackage& reply);
    bool SendingActions() const { return _sending; }
    void ShowLoading();
    void LoadAnew(VanePackage& lost, double seconds) override;
    // Wraps a callback for answers of the server and of the player: it does nothing if the player has left
    // the battle meanwhile, or if a battle has been loaded.
    template <class Then>
    auto InThisBattle(Then then) {
        return [self = engine::Ref(*this), load = _board.Load(), then](auto&&... answer) {
            if (self && self->_board.Load() == load) then(answer...);
        };
    }

    // ---- in step with the server (BattleLinkSync.cpp) ----
    // With a "#" before the hash a difference loads the battle again.
    void VerifyGameSync(std::string_view serverHash);
    // True: the battle loads again after the current actions.
    bool NeedsResync() const { return _needsResync; }
    void CheckExpiry();  // called in each frame, once the player sees the board
    // False while something that the player has not seen yet may have decided the battle.
    bool MayBeGivenUp() const;

  private:
    void Send(const std::shared_ptr<VanePackage>& package, const ClientAction& action);
    void EndSending();
    void ReceiveClientActionsResponse(const VanePackage& reply);
    void ReceiveClientActionsResponseError(const VanePackage& refused);
    void QueueClientActionsResponse(const VanePackage& reply, ClientAction* asker);
    void PerformAnswer(const engine::Json& answer, ClientAction* own = nullptr);
    void RollBack(const VanePackage& refused);
    void LoadAnew();
    bool LoadedAnewFor(const VanePackage& refused, bool isInDoubt = false);

    void TryExpireGame();
    void AskForEndAgain();
    void TryExpireGameResponse(const VanePackage& reply);

    Board& _board;
    ActionQueue& _queue;
    bool _sending = false;
    float _untilLoading = -1;  // seconds until the loading fader shows; below 0: it will not

    std::string _orderedOn{};      // the board on which the last order was given
    std::string _loadedAnewFor{};  // the refusal and the board for which the last load was made
    int _refusals = 0;             // refused orders in a row, since the battle was loaded
    bool _needsResync = false, _expires = false;
};
