/*
 * Picks a text from the rules' LastOnline list by number: below 0 gives the first, beyond the end
 * the last, and no list an empty text.
 */
#include "state/codes/ServerConst.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"

#include <algorithm>

std::string ServerConst::LastOnIntervalString(int32_t interval) {
    const ServerRules* rules = Quillvane::GameManager::Rules();
    if (!rules || rules->LastOnline.empty()) return {};
    const size_t last = rules->LastOnline.size() - 1;
    return rules->LastOnline[std::min(static_cast<size_t>(std::max(interval, 0)), last)];
}
