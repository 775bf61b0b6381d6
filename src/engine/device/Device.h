#pragma once
#include <string>
#include <string_view>

namespace engine::Device {

// An id of this device. It is made once and kept in the client's data folder, so that clients with
// different data folders count as different devices. The environment variable QUILLVANE_DEVICE replaces it.
std::string Id();
std::string Name();
// Opens an http or https address in the player's browser. Returns false for any other address, and if no
// browser could be started.
bool OpenLink(std::string_view address);
bool IsDebugBuild();

}  // namespace engine::Device
