/*
 * Fills a message from the server's short JSON keys. Without a VaneNetwork instance its local date
 * is 0, which never counts as unread.
 */
#include "net/chat/ChatMsg.h"

#include "net/session/VaneNetwork.h"

void ChatMsg::UpdateFromJSON(const engine::Json& node, const JSONOptions&) {
    UserID = node["id"].Int();
    Username = node["un"].TextOr("");
    Channel = node["c"].TextOr("");
    Text = node["tx"].TextOr("");
    Time = node["tm"].Int();
    RealTime = VaneNetwork::Instance ? VaneNetwork::Instance->GetServerDateTime(Time) : 0;
    ServerMessage = UserID < 1;
    IsIdle = node["idle"].Int() == 1;
}
