#pragma once
#include <string>

// The servers that testers talk to: those which this run was given, else some on this machine.
namespace DevelopmentServer {

std::string Host();  // the game server's host, without its port
// Replaces "{game}" and "{content}" by a host with its port, and "{server}" by the host alone.
std::string Named(std::string address);

}  // namespace DevelopmentServer
