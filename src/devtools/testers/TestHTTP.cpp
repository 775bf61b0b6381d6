/*
 * Sends one request in either of two ways and logs the outcome. Both buttons build the address
 * with MakeURL, ask MaySend and end in LogReply. One uses the game's shared client, the other a
 * client made for this single request. Addresses, bodies and errors pass through Masked before
 * they reach the log.
 */
#include "devtools/testers/TestHTTP.h"

#include "devtools/testers/DevelopmentServer.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/data/Pattern.h"
#include "engine/net/Http.h"
#include "net/package/Secrets.h"

AUTHORED(TestHTTP, Component, URL, ClickTest_HTTPClient, ClickTest_WebRequest);

namespace {

// Hides a user and password in an address, and all that the game keeps secret.
std::string Masked(const std::string& text) {
    static const engine::Pattern credentials("(://)[^/?#@]*@");
    return MaskSecrets(credentials.Replace(text, "$1***@"));
}

}  // namespace

std::string TestHTTP::MakeURL(bool secure) const {
    return (secure ? "https://" : "http://") + DevelopmentServer::Named(URL);
}

bool TestHTTP::MaySend(const std::string& address) const {
    static const engine::Pattern ownScheme("^[^/?#]*://");
    // Tests URL and not the address, which has a scheme by now. A "://" after the first slash is
    // part of the path or query and is allowed.
    if (!URL.empty() && !ownScheme.IsIn(URL)) {
        engine::LogInfo("SEND: " + Masked(address));
        return true;
    }
    engine::LogInfo("NOT SENT: the address is a host and a path, for http and https only");
    return false;
}

void TestHTTP::LogReply(const engine::HttpReply& reply) {
    engine::LogInfo(reply.HasReply() ? "RESPONSE: " + Masked(reply.Body) : "ERROR: " + Masked(reply.Error));
}

void TestHTTP::ClickTest_HTTPClient(bool secure) {
    const std::string address = MakeURL(secure);
    if (!MaySend(address)) return;
    engine::HttpClient::Shared().Send({.Url = address}, [](engine::HttpReply& reply) { LogReply(reply); });
}

void TestHTTP::ClickTest_WebRequest(bool secure) {
    const std::string address = MakeURL(secure);
    if (MaySend(address)) StartRoutine(DoSendWebRequest(address));
}

// Takes the address by value, since the routine goes on after the caller's string is gone.
engine::Routine TestHTTP::DoSendWebRequest(std::string address) {
    engine::HttpSettings settings = engine::HttpClient::Shared().Settings();
    // Copies the shared settings and changes only this one, so the two ways stay comparable.
    settings.KeepAlive = false;
    // Lives in the routine until the call is done, as the loop below waits for it.
    engine::HttpClient client;
    client.Configure(settings);
    const std::shared_ptr<engine::HttpCall> call = client.Send({.Url = address});
    while (!call->IsDone()) co_await engine::NextFrame();
    LogReply(call->Reply());
}
