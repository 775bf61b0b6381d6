/*
 * Clears a search node, and rebuilds its route by following the links back.
 */
#include "battle/board/PathNode.h"

#include <algorithm>

void PathNode::Reset() {
    Cost = -1;
    StepsHere = 0;
    Blocked = Closed = false;
}

std::vector<int32_t> PathNode::Steps() const {
    std::vector<int32_t> steps;
    // PathBack points backwards, so 8 - d turns it round: 1 becomes 7.
    for (const PathNode* node = this; node; node = node->PathNodeHere.get())
        steps.push_back(8 - node->PathBack);
    std::reverse(steps.begin(), steps.end());
    return steps;
}
