#include "play/OtherDevices.h"

OtherDevices::Device& OtherDevices::Open(int userID, const std::string& session) {
    constexpr std::size_t MostDevices = 10;
    auto& devices = _devices[userID];
    // An eleventh device makes the server forget the other ten: each of them has to load the game anew before
    // its next order.
    if (devices.size() >= MostDevices && !devices.contains(session)) {
        for (const auto& [other, device] : devices) _purse.Remove({userID, other});
        devices.clear();
    }
    return devices[session];
}

void OtherDevices::MakeRoom() {
    while (const auto oldest = _purse.TakeSurplus()) Forget(oldest->first, oldest->second);
}

void OtherDevices::NoteLoad(int userID, const std::string& session) {
    Device& device = Open(userID, session);
    device.HasLoaded = true;
    device.HasMissedMuch = false;
    device.Missed.clear();
    _purse.Put({userID, session}, 0);
    MakeRoom();
}

void OtherDevices::NoteBoard(int userID, const std::string& session) {
    Open(userID, session).HasOldBoard = false;
    _purse.Grow({userID, session}, 0);
    MakeRoom();
}

void OtherDevices::NoteChange(int userID, const std::string& session, const Things& changed) {
    constexpr std::size_t OfThing = 100, MostMissed = 200;
    const auto devices = _devices.find(userID);
    if (devices == _devices.end()) return;
    for (auto& [other, device] : devices->second) {
        if (other == session || !device.HasLoaded || device.HasMissedMuch) continue;
        for (const std::string& thing : changed)
            if (device.Missed.insert(thing).second) _purse.Grow({userID, other}, thing.size() + OfThing);
        if (device.Missed.size() <= MostMissed) continue;
        // The device has to load the game anew. So one player's many changes don't take the room of others.
        device.HasMissedMuch = true;
        device.Missed.clear();
        _purse.Put({userID, other}, 0);
    }
    MakeRoom();
}

void OtherDevices::NoteBattle(int userID, const std::string& session) {
    const auto devices = _devices.find(userID);
    if (devices == _devices.end()) return;
    for (auto& [other, device] : devices->second) device.HasOldBoard = other != session;
}

void OtherDevices::Forget(int userID, const std::string& session) {
    _purse.Remove({userID, session});
    const auto devices = _devices.find(userID);
    if (devices == _devices.end()) return;
    devices->second.erase(session);
    if (devices->second.empty()) _devices.erase(devices);
}

const OtherDevices::Device* OtherDevices::Find(int userID, const std::string& session) const {
    const auto devices = _devices.find(userID);
    if (devices == _devices.end()) return nullptr;
    const auto device = devices->second.find(session);
    return device == devices->second.end() ? nullptr : &device->second;
}

std::optional<OtherDevices::Things> OtherDevices::MissedBy(int userID, const std::string& session) const {
    const Device* device = Find(userID, session);
    return device && device->HasLoaded && !device->HasMissedMuch ? std::optional(device->Missed)
                                                                 : std::nullopt;
}

bool OtherDevices::HasMissedMuch(int userID, const std::string& session) const {
    const Device* device = Find(userID, session);
    return device && device->HasMissedMuch;
}

bool OtherDevices::HasOldBoard(int userID, const std::string& session) const {
    const Device* device = Find(userID, session);
    return device && device->HasOldBoard;
}
