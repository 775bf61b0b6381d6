/*
 * Keeps a socket to the chat server while there is a session with the game server. Replies of the
 * game server bring the address, and UpdateChatServer moves the connection there. Connect starts a
 * routine that waits for the player to be ready and then for a pause that grows with the failures.
 * OnOpen, OnError and OnClosed move the status on, and a timer in OnFrame tries again when the
 * socket is no longer open. `_reconnectOnDisconnect` makes the next close lead straight to a new
 * connection.
 */
#include "net/chat/ChatNetwork.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/data/JsonWriter.h"
#include "net/chat/ChatPlayer.h"
#include "net/connector/VaneLogger.h"
#include "net/reporting/ErrorReporter.h"
#include "net/session/VaneNetwork.h"

#include <fmt/format.h>

AUTHORED(ChatNetwork, Component, PublicChannelTimeOut, ReconnectTimer, PingTimer);

namespace {

// Counts `left` down. Returns true once, when it reaches 0.
bool IsOver(float& left, float passed) {
    // A timer that has run out stays silent until the caller sets `left` again.
    if (left <= 0) return false;
    left -= passed;
    return left <= 0;
}

bool HasSession() {
    return VaneNetwork::Instance && VaneNetwork::Instance->Status() == ServerStatus::connected;
}

}  // namespace

engine::Ref<ChatNetwork> ChatNetwork::Instance;

void ChatNetwork::OnCreated() { engine::BecomeInstance(*this); }

void ChatNetwork::OnStarted() {
    FollowIgnored();
    _timerPing = PingTimer;
    _timerReconnect = ReconnectTimer;
    if (VaneNetwork::Instance && VaneNetwork::Instance->Connector)
        VaneNetwork::Instance->Connector->SubscribePackageReceived.Subscribe(
            *this, [this](VanePackage& reply) { UpdateChatServer(reply.ResponseJSON); });
    // Ends at once in DoConnect if no address is known yet; the reply that brings one connects
    // later.
    if (HasSession()) Connect();
}

void ChatNetwork::UpdateChatServer(const engine::Json& reply) {
    if (!reply.Has("chatServer")) return;
    std::string address = "ws://" + reply["chatServer"].TextOr("");
    // The last address found wins: the SSL one before the full one, and that before the plain one.
    for (const auto& [key, name] :
         {std::pair("chatServerFull", "SERVERFULL: "), {"chatServerSSL", "chatServerSSL: "}}) {
        const std::string better = reply[key].TextOr("");
        if (better.empty()) continue;
        engine::LogInfo(name + better);
        address = better;
    }
    // Without a connection even the same address goes on, as a chance to try again.
    if (address == ChatServer && Status() == ConnectionStatus::Connected) return;
    engine::LogInfo("CHATSERVER: " + address);
    Note("UpdateChatServer: server=" + address);
    ChatServer = address;
    StartRoutine(ChangeServer());
}

engine::Routine ChatNetwork::ChangeServer() {
    if (Status() == ConnectionStatus::Connected) {
        Disconnect();
        // DoConnect starts only from Disconnected, so the close gets half a second to arrive. If
        // it takes longer, the timer in OnFrame connects later.
        co_await engine::RealSeconds(0.5);
    }
    Connect();
}

// No failure means no wait; 3 give 12 seconds, 5 give 20, 6 to 10 give 30 and more give 120.
double ChatNetwork::WaitAfter(int failures) { return failures > 10 ? 120 : failures > 5 ? 30 : 4 * failures; }

void ChatNetwork::Connect() { StartRoutine(DoConnect()); }

engine::Routine ChatNetwork::DoConnect() {
    Note(fmt::format("DoConnect: status={} rstatus={}", engine::EnumName(Status()),
                     VaneNetwork::Instance ? engine::EnumName(VaneNetwork::Instance->Status()) : ""));
    if (Status() != ConnectionStatus::Disconnected || !HasSession() || ChatServer.empty()) co_return;
    // Set before the waits, so that another Connect in the meantime ends above and no second
    // attempt runs.
    SetStatus(ConnectionStatus::Connecting);
    while (!ChatPlayer::Instance().IsReadyToPlay()) co_await engine::RealSeconds(1);
    if (const double wait = WaitAfter(_connectionRetries); wait > 0) {
        const std::string line = fmt::format("WS reconnect wait {}", wait);
        engine::LogInfo(line);
        Note(line);
        co_await engine::RealSeconds(wait);
    }
    // A socket that failed may still be here; its late events must not change the status of the
    // new one.
    Drop();
    // Built after the waits, so that the time in it is current.
    const std::string query = Query();
    engine::LogInfo("WS CONNECT: " + ChatServer + "?" + query);
    Note("DoConnect: uri=" + ChatServer + "?" + query);
    Open(query, 0);
}

void ChatNetwork::Disconnect() {
    Note("Disconnect: Status=" + engine::EnumName(Status()));
    if (Status() == ConnectionStatus::Disconnected) return;
    SetStatus(ConnectionStatus::Disconnecting);
    // Only begins the close. The socket stays with its handlers, since OnClosed has to set
    // Disconnected.
    if (_socket) _socket->Close();
}

void ChatNetwork::SendChatMessage(const std::string& channel, const std::string& text) {
    SendFrame(engine::JsonWriter()
                  .BeginObject()
                  .Member("t", "m")
                  .Member("c", channel)
                  .Member("tx", text)
                  .EndObject()
                  .Text());
}
void ChatNetwork::SendPing() { SendFrame(R"({"t":"pi"})"); }

void ChatNetwork::OnFrame() {
    const float passed = engine::Clock::UnscaledDelta();
    if (HasSession() && IsOver(_timerReconnect, passed)) {
        _timerReconnect = ReconnectTimer;
        // An attempt is left alone while Connecting, because it may be waiting with the old socket
        // still in place.
        if (_socket && !_socket->IsOpen() && Status() != ConnectionStatus::Connecting) {
            Drop();
            // Drop has cut off the event that would set this, and DoConnect would refuse any other
            // status.
            SetStatus(ConnectionStatus::Disconnected);
            Connect();
        }
    }
    if (Status() != ConnectionStatus::Connected) return;
    LeavePublicAfter(passed);
    // A PingTimer of 0 turns these pings off.
    if (PingTimer > 0 && IsOver(_timerPing, passed)) {
        _timerPing = PingTimer;
        SendPing();
    }
}

void ChatNetwork::OnOpen() {
    SetStatus(ConnectionStatus::Connected);
    _connectionRetries = 0;
    Note("OnWebSocketOpen: Status=" + engine::EnumName(Status()));
    SubscribeChatConnected.Raise();
}

void ChatNetwork::OnError(const std::string& error) {
    engine::LogInfo(
        fmt::format("WS An error occured ({}): {}", VaneLogger::ReportErrors ? "LOG" : "NoLOG", error));
    Note("OnError: " + error);
    // Reports only the first of several failures in a row.
    if (VaneLogger::ReportErrors && _connectionRetries == 0)
        ErrorReporter::SendErrorLog("WS Error", ChatServer + " : " + error);
    // A working connection is closed and opened again at once by OnClosed. A failed attempt is
    // only counted, and the timer in OnFrame starts the next one.
    if (Status() == ConnectionStatus::Connected) {
        _reconnectOnDisconnect = true;
        Disconnect();
    } else if (Status() == ConnectionStatus::Connecting) {
        SetStatus(ConnectionStatus::Disconnected);
        ++_connectionRetries;
    }
}

void ChatNetwork::OnClosed(int, const std::string& text) {
    SetStatus(ConnectionStatus::Disconnected);
    Note("OnWebSocketClosed: " + text + " - Status=" + engine::EnumName(Status()));
    // The exchange clears the flag, so one request gives one reconnect. Any other close counts as
    // a failure and is left to the timer.
    if (std::exchange(_reconnectOnDisconnect, false))
        Connect();
    else
        ++_connectionRetries;
}

void ChatNetwork::OnPaused(bool paused) {
    if (paused) {
        if (Status() == ConnectionStatus::Connected) Disconnect();
        return;
    }
    // Failures from before the pause should not delay the player who comes back.
    _connectionRetries = 0;
    if (Status() == ConnectionStatus::Disconnected) {
        Connect();
    } else if (Status() == ConnectionStatus::Disconnecting) {
        // The close begun by the pause is still under way, so connecting is left to OnClosed.
        _reconnectOnDisconnect = true;
        Disconnect();
    }
}
