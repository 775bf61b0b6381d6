/*
 * Swaps each opening mark for `before` and each closing one for `after`, without checking that
 * they pair.
 */
#include "screens/shared/StoryMarks.h"

#include "engine/data/Pattern.h"

std::string WithMarks(std::string_view text, std::string_view before, std::string_view after) {
    static const engine::Pattern Mark("<(/?)m>");
    return Mark.Replace(text, [&](const engine::PatternMatch& mark) {
        return std::string(mark[1].empty() ? before : after);
    });
}
