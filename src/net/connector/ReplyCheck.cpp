#include "net/connector/ReplyCheck.h"

#include "engine/core/Log.h"
#include "net/package/VanePackage.h"

namespace {

bool HasText(const engine::Json& reply, const char* key) { return !reply[key].TextOr("").empty(); }

// Without each of these no order of the player would be taken.
bool HasSession(const engine::Json& reply) {
    return reply["uid"].Int() > 0 && HasText(reply, "sid") && HasText(reply, "skey");
}

// A player without another login would never find his account again.
bool HasLogin(const engine::Json& reply) {
    return HasText(reply, "lServiceID") && HasText(reply, "lServiceKey");
}

// The players of a load test have sessions of another kind.
bool IsOfLoadTest(const VanePackage& package) {
    const auto& asked = package.QueryValues();
    return asked.Has("trt") || asked.Has("seskey") || asked.Get("a") == "startSession";
}

bool HoldsAnswer(const VanePackage& package) {
    const auto& asked = package.QueryValues();
    const engine::Json& reply = package.ResponseJSON;
    if (ReplyCheck::IsStatus(reply)) return false;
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

bool ReplyCheck::SaysAvailable(const engine::Json& page) { return page["serverstatus"].Int() == 1; }
