/*
 * Sends a thousand small requests through the network session and the same number straight through
 * the HTTP client, and compares the times. A test server gives both the same fixed reply. Replies
 * are counted in callbacks while frames of the world run, and each side ends when its count
 * reaches 1000.
 */
#include "engine/core/Object.h"
#include "engine/core/World.h"
#include "engine/net/Http.h"
#include "net/connector/VaneConnectorHTTP.h"
#include "net/session/VaneNetwork.h"
#include "support/Measure.h"
#include "support/TestServer.h"

#include <cstdlib>

namespace {

constexpr int Count = 1000;

void Frame() { engine::World::Instance().Frame(0.001); }

// The success callbacks hold a reference to the local counter, so the function may not return
// before the last reply has come.
void Through(VaneNetwork& network) {
    int answered = 0;
    for (int i = 0; i < Count; ++i) {
        const PackagePointer package = VanePackage::Make("play", OrderKind::Once);
        package->AddValue("a", "messages");
        package->AddValue("n", i);
        package->CallbackSuccess = [&](VanePackage&) { ++answered; };
        package->CallbackError = [](VanePackage&) { std::abort(); };
        network.SessionSend(package);
    }
    while (answered < Count) Frame();
}

void Beside(const std::string& address) {
    int answered = 0;
    for (int i = 0; i < Count; ++i)
        engine::HttpClient::Shared().Send({.Url = address + "/play.php?a=messages&n=" + std::to_string(i)},
                                          [&](engine::HttpReply& reply) {
                                              if (!reply.IsSuccess()) std::abort();
                                              ++answered;
                                          });
    while (answered < Count) Frame();
}

const bench::Measurement Requests("requests", [] {
    TestServer server;
    server.Answer("/play.php", {.Body = R"({"t":1767225600,"gt":0.001,"umsg":{"c":[3,1]}})"});
    const std::string address = server.Url("");
    VaneConnector::OverrideAddress = address;
    VaneNetwork::UsedBehaviour = LoginBehaviourType::autoLogin;
    engine::Object& object = engine::Object::Create("Network");
    // Kept inactive until the network has its connector, so it does not become active half built.
    object.SetActive(false);
    auto& network = object.Add<VaneNetwork>();
    network.Connector = &object.Add<VaneConnectorHTTP>();
    object.SetActive(true);
    network.UserID = 55;
    network.SharedID = "ab12";
    network.SharedKey = "00ff";
    network.SetupConnection();
    bench::PrintRatio(
        "requests: a thousand small ones go through the session, in times of the HTTP client alone",
        [&] { Through(network); }, [&] { Beside(address); }, {.Rounds = 5});
    // Resets the world while the test server still exists; the server is destroyed only when this
    // function ends.
    engine::World::Instance().Reset();
});

}  // namespace
