#include "net/connector/ReplyCheck.h"

#include "engine/core/Log.h"
#include "foundation/text/Util.h"
#include "net/connector/VaneConnector.h"

#include <algorithm>
#include <array>
#include <string_view>

namespace {

bool HasText(const engine::Json& reply, const char* key) { return !reply[key].TextOr("").empty(); }

// If the reply lacks any of these keys, the server would refuse all later orders of the player.
bool HasSession(const engine::Json& reply) {
    const engine::Json player = reply["uid"];
    return (player.Int() > 0 || player.View() == "0") && HasText(reply, "sid") && HasText(reply, "skey");
}

// The login of a new player on this device, without which he would never find his account again.
bool HasLogin(const engine::Json& reply) {
    return HasText(reply, "lServiceID") && HasText(reply, "lServiceKey");
}

// The players of a load test have sessions of another kind.
bool IsOfLoadTest(const VanePackage& package) {
    const auto& asked = package.QueryValues();
    return asked.Has("trt") || asked.Has("seskey") || asked.Get("a") == "startSession";
}

// An answer may also announce a maintenance: then it has more keys than those of a server status.
bool HasMoreThanStatus(const engine::Json& reply) {
    constexpr std::array<std::string_view, 8> OfStatus{
        "serverstatus", "title", "text", "textpre", "statuschangetime", "statusduration", "t", "gt"};
    for (const auto& [key, value] : reply.Members())
        if (std::ranges::find(OfStatus, key) == OfStatus.end()) return true;
    return false;
}

bool HoldsAnswer(const VanePackage& package) {
    const auto& asked = package.QueryValues();
    const engine::Json& reply = package.ResponseJSON;
    if (ReplyCheck::IsStatus(reply) && !HasMoreThanStatus(reply)) return false;
    if (IsOfLoadTest(package)) return true;
    const std::string action = asked.Get("a");
    if (package.Page == "play" && action == "fullinfo") return reply["campaign"].Size() > 0;
    if (package.Page != "register" || action == "updateCredentials") return true;
    const bool isNewDevice = asked.Get("service") == "device" && !asked.Has("lServiceID");
    return HasSession(reply) && (!isNewDevice || HasLogin(reply));
}

}  // namespace

void ReplyCheck::RefuseEmpty(VanePackage& package) {
    if (package.Error || HoldsAnswer(package)) return;
    engine::LogError("The reply to " + package.Page + " lacks what was asked for");
    package.Error = package.IsNonsense = true;
    package.ErrorCode = "JSON";
    package.ErrorText = "Response syntax invalid.";
    package.AddError(package.ErrorCode);
}

bool ReplyCheck::IsStatus(const engine::Json& page) {
    const engine::Json status = page["serverstatus"];
    return status.Int() != 0 || status.View() == "0";
}

bool ReplyCheck::IsRefusal(const engine::Json& reply) {
    if (!IsStatus(reply) || SaysAvailable(reply)) return false;
    const int64_t written = reply["t"].Long(), change = reply["statuschangetime"].Long();
    return Util::FromEpoch(change) <=
           (written > 0 ? Util::FromEpoch(written) : ServerWatcher::Instance().ServerTime());
}

bool ReplyCheck::SaysAvailable(const engine::Json& page) { return page["serverstatus"].Int() == 1; }
