#include "play/OtherDevices.h"

void OtherDevices::NoteLoad(int userID, const std::string& session) {
    constexpr std::size_t MostDevices = 10;
    Player& player = _players[userID];
    if (player.Known.size() >= MostDevices) player.Known.clear();  // the others load once more than they need
    player.Known[session] = player.Changes;
}

void OtherDevices::NoteChange(int userID, const std::string& session) {
    Player& player = _players[userID];
    player.Known[session] = ++player.Changes;
}

bool OtherDevices::HaveChanged(int userID, const std::string& session) const {
    const auto player = _players.find(userID);
    if (player == _players.end()) return false;
    const auto known = player->second.Known.find(session);
    return known != player->second.Known.end() && known->second < player->second.Changes;
}
