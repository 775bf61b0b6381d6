#pragma once
#include <string>
#include <string_view>

namespace engine::Device {

// An id that only this device has; made once and kept in the client's data folder, so that two players on one
// machine have two. QUILLVANE_DEVICE sets it.
std::string Id();
std::string Name();
// Opens an http or https address in the player's browser. False for any other address.
bool OpenLink(std::string_view address);
bool IsDebugBuild();

}  // namespace engine::Device
