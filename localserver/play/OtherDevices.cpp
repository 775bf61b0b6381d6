#include "play/OtherDevices.h"

void OtherDevices::NoteLoad(int userID, const std::string& session) {
    constexpr std::size_t MostDevices = 10;
    for (const Matter matter : {Matter::Battle, Matter::Goods}) {
        Changes& changes = _changes[{userID, matter}];
        if (changes.Known.size() >= MostDevices) changes.Known.clear();  // they are taken for up to date
        changes.Known[session] = changes.Number;
    }
}

void OtherDevices::NoteChange(int userID, const std::string& session, Matter matter) {
    Changes& changes = _changes[{userID, matter}];
    changes.Known[session] = ++changes.Number;
}

bool OtherDevices::IsKnown(int userID, const std::string& session) const {
    const auto changes = _changes.find({userID, Matter::Goods});
    return changes != _changes.end() && changes->second.Known.contains(session);
}

bool OtherDevices::HaveChanged(int userID, const std::string& session, Matter matter) const {
    const auto changes = _changes.find({userID, matter});
    if (changes == _changes.end()) return false;
    const auto known = changes->second.Known.find(session);
    return known != changes->second.Known.end() && known->second < changes->second.Number;
}
