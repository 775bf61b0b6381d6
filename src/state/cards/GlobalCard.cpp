/*
 * Reads the card from a nested node and its deadline beside it.
 */
#include "state/cards/GlobalCard.h"

void GlobalCard::UpdateFromJSON(const engine::Json& node, const JSONOptions& options) {
    ServerCard::UpdateFromJSON(node["c"], options);
    Deadline = std::make_shared<Timer>(node["t"].Float());
}
