#pragma once
#include "battle/board/ClientAction.h"
#include "foundation/records/JSONSerializable.h"

#include <cstdint>

class GameUnit;
class ServerCard;

// A player ends his turn, and discards the cards that are too many for his hand.
class ActionEndTurnInitial : public ClientAction {
  public:
    // Makes an order of the player.
    static ActionEndTurnInitial* Create(const RecordList<ServerCard>& discards);

    bool CanStartBeforeResponse() const override { return true; }
    float DelayBeforeResponse() const override { return 0; }
    bool HandlesLoadingCircle() const override { return true; }
    void DoReadJSON(const engine::Json& element) override;
    bool OnActionRejected() override;
    void OnPerform(bool activeTurn) override;
    void OnEnded() override;
    void LogAction() override;
    float DelayAfter() const override { return 0; }

  private:
    engine::Routine HandOver();
    void ReplayDiscards();

    int32_t _userID = 0;
    engine::Ref<GameUnit> _chosen{};  // the unit that was selected when the player ended his turn
    RecordList<ServerCard> _discards{};
};
