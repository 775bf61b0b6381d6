/*
 * Percent-encodes a text for use inside a path.
 */
#include "engine/net/HttpRequest.h"

#include <fmt/format.h>

#include <cctype>

namespace engine {

std::string EscapePathPart(std::string_view part) {
    std::string escaped;
    // Bytes are escaped singly: "/" becomes %2F, and "é" in UTF-8 becomes %C3%A9.
    for (const char c : part)
        escaped += std::isalnum(static_cast<unsigned char>(c)) ||
                           std::string_view("._-~").find(c) != std::string_view::npos
                       ? std::string(1, c)
                       : fmt::format("%{:02X}", static_cast<unsigned char>(c));
    return escaped;
}

}  // namespace engine
