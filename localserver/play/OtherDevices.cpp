#include "play/OtherDevices.h"

OtherDevices::Device& OtherDevices::Open(int userID, const std::string& session) {
    constexpr std::size_t MostDevices = 10;
    auto& devices = _devices[userID];
    if (devices.size() >= MostDevices && !devices.contains(session)) devices.clear();  // they load anew
    return devices[session];
}

void OtherDevices::NoteLoad(int userID, const std::string& session) {
    Device& device = Open(userID, session);
    device.HasLoaded = true;
    device.Missed.clear();
}

void OtherDevices::NoteChange(int userID, const std::string& session, const Things& changed) {
    for (auto& [other, device] : _devices[userID])
        if (other != session) device.Missed.insert(changed.begin(), changed.end());
}

void OtherDevices::NoteBattle(int userID, const std::string& session) {
    for (auto& [other, device] : _devices[userID]) device.HasOldBoard = other != session;
}

const OtherDevices::Device* OtherDevices::Find(int userID, const std::string& session) const {
    const auto devices = _devices.find(userID);
    if (devices == _devices.end()) return nullptr;
    const auto device = devices->second.find(session);
    return device == devices->second.end() ? nullptr : &device->second;
}

std::optional<OtherDevices::Things> OtherDevices::MissedBy(int userID, const std::string& session) const {
    const Device* device = Find(userID, session);
    return device && device->HasLoaded ? std::optional(device->Missed) : std::nullopt;
}

bool OtherDevices::HasOldBoard(int userID, const std::string& session) const {
    const Device* device = Find(userID, session);
    return device && device->HasOldBoard;
}
