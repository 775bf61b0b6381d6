#pragma once
#include <string>

// The host that testers talk to: that of the server which this run was given, else this machine.
namespace DevelopmentServer {

std::string Host();
std::string Named(std::string address);  // with the host in the place of "{server}"

}  // namespace DevelopmentServer
