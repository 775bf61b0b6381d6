/*
 * Joins the values of repeated reply headers into one text.
 */
#include "engine/net/HttpReply.h"

#include <strings.h>

namespace engine {

std::string HttpReply::Header(std::string_view name) const {
    std::string values;
    for (const auto& [key, value] : Headers) {
        // Sizes come first: strncasecmp alone would let "Set" match "Set-Cookie".
        if (key.size() != name.size() || strncasecmp(key.data(), name.data(), name.size()) != 0) continue;
        if (!values.empty()) values += ", ";
        values += value;
    }
    return values;
}

}  // namespace engine
