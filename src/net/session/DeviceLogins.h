#pragma once
#include <string>
#include <vector>

// The logins that game servers have given to this device. Each opens an account that nothing else opens, so
// one that a server refuses is kept: the same server may know it again, or another one does.
namespace DeviceLogins {

struct Login {
    std::string ID{}, Secret{};
    std::string Player{};  // the player's name, as it was last seen here; empty for somebody without one
    bool IsWhole() const { return !ID.empty() && !Secret.empty(); }  // else it signs nobody in
};

std::vector<Login> All();  // the one in use first
void Use(const Login& login);
void NameUsed(const std::string& player);

}  // namespace DeviceLogins
