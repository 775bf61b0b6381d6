#include "battle/actions/orders/ActionEndTurnMiddle.h"

#include "battle/actions/log/LogActionMisc.h"
#include "battle/actions/reading/ActionTable.h"
#include "net/session/VaneNetwork.h"

BATTLE_ACTION("etm", ActionEndTurnMiddle);

void ActionEndTurnMiddle::LogAction() { LogActionMisc::RecordNewTurn(_userID != VaneNetwork::GetUserID()); }
