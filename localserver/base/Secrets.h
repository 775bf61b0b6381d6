#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

std::string Md5(std::string_view text);     // 32 lower-case hex digits
std::string Sha256(std::string_view text);  // 64 lower-case hex digits
std::string Base64(std::string_view bytes);
// `bytes` random bytes in hex: ids and keys go into records that allow neither ";" nor "=".
std::string RandomHex(int bytes);
std::int64_t RandomNumber();  // a random odd number above 0
// Compares in a time that doesn't tell where the texts differ.
bool IsSameSecret(std::string_view a, std::string_view b);

// "salt$hash", from a slow hash function.
std::string HashPassword(std::string_view password);
bool IsPassword(std::string_view password, const std::string& hash);
struct Password {
    std::string Text{}, Hash{};  // the stored hash; empty for a new password
};
// Hashes these passwords, which is slow: call this before the request gets its turn (see Turns), as all other
// requests wait during a turn. HashPassword and IsPassword use the results on this thread, until the next
// PreparePasswords. `pause` runs before each password.
void PreparePasswords(const std::vector<Password>& passwords, const std::function<void()>& pause);
