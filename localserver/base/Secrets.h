#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

std::string Md5(std::string_view text);     // 32 lower-case hex digits
std::string Sha256(std::string_view text);  // 64 lower-case hex digits
std::string Base64(std::string_view bytes);
// So many random bytes in hex: identities and keys go into records that allow neither ";" nor "=".
std::string RandomHex(int bytes);
std::int64_t RandomNumber();  // above 0
// Equality that takes the same time wherever the texts differ.
bool IsSameSecret(std::string_view a, std::string_view b);

// A salted, slow hash with its salt.
std::string HashPassword(std::string_view password);
bool IsPassword(std::string_view password, const std::string& hash);
// A caller who is about to take a lock computes it before: afterwards these two know it on this thread, until
// the next call. Passwords are compared with the hashes; without one that of a new password is made. Before
// each one the caller may let others go first.
struct Password {
    std::string Text{}, Hash{};
};
void PreparePasswords(const std::vector<Password>& passwords, const std::function<void()>& pause);
