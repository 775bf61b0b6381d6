/*
 * Hashes the bytes in one OpenSSL call and writes the digest as text.
 */
#include "engine/data/Digest.h"

#include "engine/core/Log.h"

#include <fmt/format.h>
#include <openssl/evp.h>

namespace engine {

std::string Md5Hex(std::string_view bytes) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    Check(EVP_Digest(bytes.data(), bytes.size(), digest, &length, EVP_md5(), nullptr) == 1,
          "MD5 is not available");
    std::string text;
    // Two digits for each byte keep the length fixed: 10 becomes "0a".
    for (unsigned i = 0; i < length; ++i) text += fmt::format("{:02x}", digest[i]);
    return text;
}

}  // namespace engine
