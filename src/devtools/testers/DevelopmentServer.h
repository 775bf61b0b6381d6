#pragma once
#include <string>

// The servers that testers talk to: those which this run was given, else some on this machine.
namespace DevelopmentServer {

std::string Host();  // of the game server
// With a host and its port in the place of "{game}" and "{content}", and the host alone in that of
// "{server}".
std::string Named(std::string address);

}  // namespace DevelopmentServer
