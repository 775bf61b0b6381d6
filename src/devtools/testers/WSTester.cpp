/*
 * Enabling the component starts one routine that launches a further routine per connection,
 * TesterNumber times in all. Each connection owns its socket, waits until the socket has stopped
 * connecting, then takes at most one text per frame until an error text appears.
 */
#include "devtools/testers/WSTester.h"

#include "devtools/testers/DevelopmentServer.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/net/WebSocket.h"
#include "net/connector/VaneConnectorWS.h"
#include "net/package/Secrets.h"

AUTHORED(WSTester, Component, TesterNumber, HostName);

namespace {

constexpr double BetweenConnections = 0.2;

}  // namespace

void WSTester::OnEnabled() { StartRoutine(MakeAllConnections()); }

engine::Routine WSTester::MakeAllConnections() {
    for (int32_t i = 0; i < TesterNumber; ++i) {
        co_await engine::Seconds(BetweenConnections);
        // Started without co_await, so connections overlap: with TesterNumber 5, the last begins
        // after 5 * 0.2 = 1 second.
        StartRoutine(MakeConnection());
    }
}

engine::Routine WSTester::MakeConnection() {
    engine::WebSocket socket("ws://" + DevelopmentServer::Named(HostName) + ":" +
                             std::to_string(VaneConnectorWS::Port));
    socket.Open();
    while (socket.IsConnecting()) co_await engine::NextFrame();
    while (socket.Error().empty()) {
        if (const std::optional<std::string> text = socket.Receive())
            engine::LogInfo("Received: " + MaskSecrets(*text));
        co_await engine::NextFrame();
    }
    engine::LogError("Error: " + socket.Error());
}
