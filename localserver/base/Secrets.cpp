/*
 * Makes digests, random ids and salted password hashes with OpenSSL. A stored password is
 * "salt$hash": HashPassword makes it, and IsPassword takes it apart to hash the given text with
 * the same salt. The slow part can be done beforehand: PreparePasswords fills a list that belongs
 * to the thread, and the other two look there first. On another thread they do not find the
 * results and hash again.
 */
#include "base/Secrets.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <algorithm>
#include <array>
#include <limits>
#include <stdexcept>
#include <utility>

namespace {

// The number of rounds is not part of the stored "salt$hash", so with another number the hashes
// already stored would no longer match their passwords.
constexpr int PasswordRounds = 60'000;
constexpr int SaltBytes = 16;

std::string Hex(const unsigned char* bytes, std::size_t count) {
    static constexpr char Digits[] = "0123456789abcdef";
    std::string text;
    for (std::size_t i = 0; i < count; ++i) {
        text += Digits[bytes[i] >> 4];
        text += Digits[bytes[i] & 15];
    }
    return text;
}

std::string Digest(const EVP_MD* kind, std::string_view text) {
    std::array<unsigned char, EVP_MAX_MD_SIZE> bytes{};
    unsigned count = 0;
    if (!EVP_Digest(text.data(), text.size(), bytes.data(), &count, kind, nullptr))
        throw std::runtime_error("no digest");
    return Hex(bytes.data(), count);
}

std::string SlowHash(std::string_view password, std::string_view salt) {
    std::array<unsigned char, 32> bytes{};
    if (!PKCS5_PBKDF2_HMAC(password.data(), int(password.size()),
                           reinterpret_cast<const unsigned char*>(salt.data()), int(salt.size()),
                           PasswordRounds, EVP_sha256(), int(bytes.size()), bytes.data()))
        throw std::runtime_error("no password hash");
    return Hex(bytes.data(), bytes.size());
}

struct Known {
    std::string Password{}, Salt{}, Hash{};
    bool IsNew = false;
};
thread_local std::vector<Known> Prepared;

}  // namespace

std::string Md5(std::string_view text) { return Digest(EVP_md5(), text); }
std::string Sha256(std::string_view text) { return Digest(EVP_sha256(), text); }

std::string Base64(std::string_view bytes) {
    // Four letters for every three bytes begun, and one byte for the zero that EVP_EncodeBlock
    // writes at the end: 4 bytes need (4 + 2) / 3 * 4 + 1 = 9. The returned length, here 8, leaves
    // out the zero, so resize cuts it off.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    const int length =
        EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                        reinterpret_cast<const unsigned char*>(bytes.data()), int(bytes.size()));
    text.resize(std::size_t(length));
    return text;
}

std::string RandomHex(int bytes) {
    std::string random(std::size_t(bytes), '\0');
    auto* data = reinterpret_cast<unsigned char*>(random.data());
    if (RAND_bytes(data, bytes) != 1) throw std::runtime_error("no random bytes");
    return Hex(data, random.size());
}

std::int64_t RandomNumber() {
    std::int64_t random = 0;
    if (RAND_bytes(reinterpret_cast<unsigned char*>(&random), sizeof random) != 1)
        throw std::runtime_error("no random bytes");
    // The mask clears the sign bit and | 1 sets the lowest, so the result is neither negative nor
    // 0.
    return (random & std::numeric_limits<std::int64_t>::max()) | 1;
}

// CRYPTO_memcmp reads a.size() bytes of both texts, so the sizes must be found equal first.
bool IsSameSecret(std::string_view a, std::string_view b) {
    return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

std::string HashPassword(std::string_view password) {
    // Entries made for a stored hash are passed over: a new hash gets a salt of its own.
    for (const Known& known : Prepared)
        if (known.IsNew && known.Password == password) return known.Salt + "$" + known.Hash;
    const std::string salt = RandomHex(SaltBytes);
    return salt + "$" + SlowHash(password, salt);
}

bool IsPassword(std::string_view password, const std::string& hash) {
    const auto mark = hash.find('$');
    if (mark == std::string::npos || password.empty()) return false;  // no account has an empty password
    const std::string salt = hash.substr(0, mark);
    const auto known = std::ranges::find_if(
        Prepared, [&](const Known& one) { return one.Salt == salt && one.Password == password; });
    return IsSameSecret(hash.substr(mark + 1),
                        known == Prepared.end() ? SlowHash(password, salt) : known->Hash);
}

void PreparePasswords(const std::vector<Password>& passwords, const std::function<void()>& pause) {
    Prepared.clear();
    for (const auto& [text, hash] : passwords) {
        pause();
        // A stored hash lends its salt, as IsPassword looks for that salt; a new password gets a
        // fresh one.
        const std::string salt = hash.empty() ? RandomHex(SaltBytes) : hash.substr(0, hash.find('$'));
        Prepared.push_back({text, salt, SlowHash(text, salt), hash.empty()});
    }
}
