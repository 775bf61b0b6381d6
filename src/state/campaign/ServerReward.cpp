/*
 * Fills a reward from JSON, and lets a later, shorter answer update it without losing its id, text
 * or cards.
 */
#include "state/campaign/ServerReward.h"

#include "engine/core/Clock.h"
#include "state/cards/ServerCard.h"

void ServerReward::UpdateFromJSON(const engine::Json& node, const JSONOptions&) {
    // The answer to a claim may contain the amounts only.
    if (node.Has("ID")) ID = node["ID"].Int();
    if (node.Has("t")) Text = node["t"].TextOr("");
    // The field is an age in seconds: at clock time 500, an age of 20 gives 480.
    if (node.Has("d") || TimeAdded == 0)
        TimeAdded = static_cast<float>(engine::Clock::UnscaledTime() - node["d"].Int());
    Claimed = node["c"].Int() == 1;
    size_t place = 0;
    for (const engine::Json& entry : node["rw"].Elements()) {
        if (place == Cards.size()) Cards.push_back(ServerCard::CreateCardFromReward(entry));
        if (Cards[place]) Cards[place]->Number = entry.Has("a") ? entry["a"].Int() : 1;
        ++place;
    }
}
