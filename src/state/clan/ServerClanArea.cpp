/*
 * Fills a clan area from the server's record and runs its deadline: the timer is made at the first
 * read and kept, so that later reads restart or stop the same object.
 */
#include "state/clan/ServerClanArea.h"

void ServerClanArea::UpdateFromJSON(const engine::Json& node, const JSONOptions&) {
    AreaID = node["ID"].Int();
    Name = node["name"].TextOr("");
    DiffLevel = node["lvl"].Int();
    LifeTotal = node["lifet"].Int();
    Life = node["life"].Int();
    if (!DeadlineTimer) DeadlineTimer = std::make_shared<Timer>();
    if (const float left = node["time"].Float(); left > 0)
        DeadlineTimer->StartTimer(node["timet"].Float(), left);
    else
        DeadlineTimer->StopTimer();
    if (!node.Has("lfu")) return;
    LockedForUser = true;
    LockedMessage = node["lfu"].TextOr("");
}
