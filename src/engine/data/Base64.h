/*
 * Declares Base64 encoding of bytes, padded and without line breaks.
 */
#pragma once
#include <string>
#include <string_view>

namespace engine {

std::string Base64(std::string_view bytes);

}  // namespace engine
