#include "devtools/testers/DevelopmentServer.h"

#include "engine/data/Pattern.h"
#include "net/connector/VaneConnector.h"

namespace DevelopmentServer {

std::string Host() {
    static const engine::Pattern host("^[a-z]+://([^/:?#]+)");
    const auto match = host.Find(VaneConnector::OverrideAddress);
    return match ? std::string((*match)[1]) : "localhost";
}

std::string Named(std::string address) {
    constexpr std::string_view Place = "{server}";
    const size_t at = address.find(Place);
    return at == std::string::npos ? address : address.replace(at, Place.size(), Host());
}

}  // namespace DevelopmentServer
