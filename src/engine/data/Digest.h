#pragma once
#include <string>
#include <string_view>

namespace engine {

// The MD5 digest of the bytes, as 32 lower-case hexadecimal digits.
std::string Md5Hex(std::string_view bytes);

}  // namespace engine
