#include "engine/device/Device.h"

#include "engine/core/Log.h"
#include "engine/data/Preferences.h"
#include "engine/data/Random.h"

#include <SDL.h>
#include <unistd.h>

#include <cstdlib>

namespace engine::Device {
namespace {

constexpr std::string_view Key = "deviceId";

}  // namespace

std::string Id() {
    if (const char* given = std::getenv("QUILLVANE_DEVICE")) return given;
    Preferences& preferences = DevicePreferences();
    if (!preferences.Has(Key)) {
        preferences.SetString(Key, Random::Secret(16));
        preferences.Save();
    }
    return preferences.GetString(Key);
}

std::string Name() {
    char name[256] = "";
    return gethostname(name, sizeof name - 1) == 0 && name[0] != '\0' ? name : "desk";
}

bool OpenLink(std::string_view address) {
    if (!address.starts_with("https://") && !address.starts_with("http://")) {
        LogWarning("This is no address to open: " + std::string(address.substr(0, 80)));
        return false;
    }
    return SDL_OpenURL(std::string(address).c_str()) == 0;
}

bool IsDebugBuild() {
#ifdef QUILLVANE_STORE
    return false;
#else
    return true;
#endif
}

}  // namespace engine::Device
