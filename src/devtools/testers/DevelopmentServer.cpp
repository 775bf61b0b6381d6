/*
 * Works out the servers' places from the override addresses of the game connector and the asset
 * bundles, and fills them into address templates. The overrides are read at each call, so a later
 * change counts from the next call on.
 */
#include "devtools/testers/DevelopmentServer.h"

#include "content/AssetBundleManager.h"
#include "engine/data/Pattern.h"
#include "net/connector/VaneConnector.h"

#include <utility>

namespace DevelopmentServer {
namespace {

// The host and port of "http://host:port/path".
std::string PlaceIn(const std::string& address, const char* usual) {
    // Takes what lies between the scheme and the first slash, question mark or hash. An address
    // without a lower-case scheme doesn't match and yields the usual place.
    static const engine::Pattern place("^[a-z]+://([^/?#]+)");
    const auto match = place.Find(address);
    return match ? std::string((*match)[1]) : usual;
}
std::string Game() { return PlaceIn(VaneConnector::OverrideAddress, "localhost:8081"); }
std::string Content() { return PlaceIn(AssetBundleManager::OverrideAddress, "localhost:8443"); }

}  // namespace

std::string Host() {
    const std::string game = Game();
    // Without a colon, find returns npos and substr keeps the whole text. "localhost:8081" gives
    // "localhost".
    return game.substr(0, game.find(':'));
}

std::string Named(std::string address) {
    const std::pair<std::string, std::string> places[] = {
        {"{game}", Game()}, {"{content}", Content()}, {"{server}", Host()}};
    // Replaces the first occurrence of each placeholder; other text stays as it is.
    for (const auto& [place, server] : places)
        if (const size_t at = address.find(place); at != std::string::npos)
            address.replace(at, place.size(), server);
    return address;
}

}  // namespace DevelopmentServer
