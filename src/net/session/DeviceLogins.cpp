/*
 * Stores the device's logins as a numbered list without gaps in the player preferences. All reads
 * it from place 0, Use rewrites it with the given login in front, and NameUsed changes only the
 * name at place 0.
 */
#include "net/session/DeviceLogins.h"

#include "engine/data/Preferences.h"
#include "foundation/device/VQPlayerPrefs.h"

#include <algorithm>

namespace {

constexpr size_t Most = 100;  // logins that are kept, in case a server gives new ones without end

// The login in use is at place 0, whose key has no number.
std::string Key(const char* name, size_t place) {
    return std::string(name) + (place == 0 ? "" : std::to_string(place));
}
std::string KeyOfID(size_t place) { return Key("android_lServiceDeviceID", place); }
std::string KeyOfSecret(size_t place) { return Key("android_lServiceDeviceSecret", place); }
std::string KeyOfPlayer(size_t place) { return Key("android_lServicePlayer", place); }

}  // namespace

std::vector<DeviceLogins::Login> DeviceLogins::All() {
    std::vector<Login> logins;
    for (size_t place = 0; place < Most; ++place) {
        const Login login{VQPlayerPrefs::GetString(KeyOfID(place)),
                          VQPlayerPrefs::GetString(KeyOfSecret(place)),
                          VQPlayerPrefs::GetString(KeyOfPlayer(place))};
        // The first incomplete place ends the list, and nothing behind it is read.
        if (!login.IsWhole()) break;
        logins.push_back(login);
    }
    return logins;
}

// The login must be whole: without an ID or a secret at place 0, All would find none of the
// others.
void DeviceLogins::Use(const Login& login) {
    std::vector<Login> logins = All();
    // Two servers may give the same ID.
    std::erase_if(logins, [&](const Login& old) { return old.ID == login.ID && old.Secret == login.Secret; });
    // From A, B, C, using C makes C, A, B, and a new D makes D, A, B, C. The name is not compared,
    // so a changed one replaces the old.
    logins.insert(logins.begin(), login);
    // With 100 logins stored, a new one makes 101, and the one unused for longest is dropped.
    for (size_t place = 0; place < std::min(logins.size(), Most); ++place) {
        VQPlayerPrefs::SetString(KeyOfID(place), logins[place].ID);
        VQPlayerPrefs::SetString(KeyOfSecret(place), logins[place].Secret);
        VQPlayerPrefs::SetString(KeyOfPlayer(place), logins[place].Player);
    }
    VQPlayerPrefs::SetInt("android_lServiceUse", 1);
    engine::DevicePreferences().Save();
}

void DeviceLogins::NameUsed(const std::string& player) { VQPlayerPrefs::SetString(KeyOfPlayer(0), player); }
