#pragma once
#include <string>
#include <string_view>

namespace engine::Device {

// Tells this device from others; made once and kept in the client's data folder, so that two players on one
// machine have two. QUILLVANE_DEVICE sets it.
std::string Id();
std::string Name();
// In the player's browser: http and https addresses only. False for anything else.
bool OpenLink(std::string_view address);
bool IsDebugBuild();

}  // namespace engine::Device
