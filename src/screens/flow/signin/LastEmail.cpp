/*
 * Keeps the last used e-mail address in the player preferences, under a name made from "lun" and a
 * hash of the server address.
 */
#include "screens/flow/signin/LastEmail.h"

#include "engine/data/Preferences.h"
#include "foundation/device/VQPlayerPrefs.h"
#include "net/session/VaneNetwork.h"

#include <fmt/format.h>

std::string LastEmail::Key() {
    // This is 32-bit FNV-1a, whose product wraps by design. Without a network or connector the
    // start value remains, so the key is "811C9DC5".
    uint32_t hash = 2166136261;
    if (VaneNetwork::Instance && VaneNetwork::Instance->Connector)
        for (const char letter : VaneNetwork::Instance->Connector->ServerAddress())
            hash = (hash ^ static_cast<unsigned char>(letter)) * 16777619;
    return fmt::format("{:X}", hash);
}

std::string LastEmail::Load() { return VQPlayerPrefs::GetString("lun" + Key()); }

void LastEmail::Save(const std::string& email) {
    VQPlayerPrefs::SetString("lun" + Key(), email);
    engine::DevicePreferences().Save();
}
