#pragma once
#include <string>

// The e-mail address that was last used on this device, for each game server.
namespace LastEmail {

std::string Key();  // a key for the current server address, the same in every run
std::string Load();
void Save(const std::string& email);

}  // namespace LastEmail
