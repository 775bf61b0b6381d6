#pragma once
#include <string>
#include <vector>

// The logins that game servers have given to this device. Each is the only way into its account, so a refused
// one is kept: the server may accept it later, or another server may know it.
namespace DeviceLogins {

struct Login {
    std::string ID{}, Secret{};
    std::string Player{};  // the player's name, as it was last seen here; empty without a name
    // False if the ID or the secret is missing: such a login is useless.
    bool IsWhole() const { return !ID.empty() && !Secret.empty(); }
};

std::vector<Login> All();  // all logins, the last used first
void Use(const Login& login);
void NameUsed(const std::string& player);

}  // namespace DeviceLogins
