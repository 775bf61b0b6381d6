#pragma once
#include "battle/board/ClientAction.h"
#include "foundation/records/JSONSerializable.h"

class ServerCard;

// Shows whom the player raids, and which heroes and cards defend.
class ActionWarIntro : public ClientAction {
  public:
    void DoReadJSON(const engine::Json& element) override;
    void OnPerform(bool activeTurn) override;
    float DelayAfter() const override { return 0; }

  private:
    int32_t _opponentID = 0;
    std::vector<int32_t> _heroIDs{};
    RecordList<ServerCard> _warCards{};
};
