#pragma once
#include <string>
#include <vector>

// The logins that game servers have given to this device. Each opens an account that nothing else opens, so
// one that a server refuses is kept: the same server may know it again, or another one does.
namespace DeviceLogins {

struct Login {
    std::string ID{}, Secret{};
    bool operator==(const Login&) const = default;
};

std::vector<Login> All();  // the one in use first
void Use(const Login& login);

}  // namespace DeviceLogins
