#include "net/chat/ChatNetwork2.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "foundation/device/PanelDB.h"
#include "net/boxes/NetBoxes.h"
#include "net/connector/VaneLogger.h"
#include "net/reporting/ErrorReporter.h"
#include "net/session/VaneNetwork.h"

#include <fmt/format.h>

#include <algorithm>

AUTHORED(ChatNetwork2, Component, PublicChannelTimeOut, ReconnectTimer);

namespace {

constexpr float SoonAgain = 1;  // seconds
constexpr double PingInterval = 5;
constexpr int MostTriesCounted = 300;
constexpr const char* Lock = "chatMsg";

}  // namespace

engine::Ref<ChatNetwork2> ChatNetwork2::Instance;

void ChatNetwork2::OnCreated() { engine::BecomeInstance(*this); }

void ChatNetwork2::OnStarted() {
    if (VaneNetwork::Instance && VaneNetwork::Instance->Connector)
        VaneNetwork::Instance->Connector->SubscribePackageReceived.Subscribe(
            *this, [this](VanePackage& reply) { UpdateChatServer(reply.ResponseJSON); });
}

// An open socket stays; the new address serves the next one.
void ChatNetwork2::UpdateChatServer(const engine::Json& reply) {
    if (!reply.Has("chatServerSSL")) return;
    const std::string address = reply["chatServerSSL"].TextOr("");
    if (!address.empty() && address == ChatServer && _readyToConnect) return;
    ChatServer = address;
    _readyToConnect = !address.empty();
    if (!_readyToConnect) return;
    Note("chatServer=" + address);
    _reconnectTimer = SoonAgain;
}

void ChatNetwork2::OnFrame() {
    if (!_readyToConnect) return;
    if (_socket) return LeavePublicAfter(engine::Clock::UnscaledDelta());
    if (_reconnectTimer <= 0) return;
    _reconnectTimer -= engine::Clock::UnscaledDelta();
    if (_reconnectTimer > 0) return;
    _reconnectTimer = ReconnectTimer + static_cast<float>(std::min(_reconnectTries, MostTriesCounted));
    Connect();
}

void ChatNetwork2::Connect() {
    if (_socket) return PanelDB::AddLine("Chat2", "Connect: ws already exists");
    if (!_readyToConnect) return PanelDB::AddLine("Chat2", "Connect: not ready to connect");
    const std::string query = Query();
    Note("Connect: " + ChatServer + "?" + query);
    ++_reconnectTries;
    Open(query, PingInterval);
}

void ChatNetwork2::Disconnect() {
    if (_socket)
        _socket->Close();
    else
        SetStatus(ConnectionStatus::Disconnected);
}

void ChatNetwork2::OnOpen() {
    SetStatus(ConnectionStatus::Connected);
    _reconnectTries = 0;
    SubscribeChatConnected.Raise();
}

void ChatNetwork2::OnClosed(int code, const std::string& text) {
    Note(fmt::format("OnWebSocketClosed: code={} | {}", code, text));
    SetStatus(ConnectionStatus::Disconnected);
    _reconnectTimer = SoonAgain;
    Drop();
}

void ChatNetwork2::OnError(const std::string& error) {
    Note("ERROR: " + error);
    if (VaneLogger::ReportErrors) ErrorReporter::SendErrorLog("WS Error", ChatServer + " : " + error);
    Note("ERROR: CLEAR the websocket");
    // The status stays: what the player reads in the second until the next attempt counts as read.
    _reconnectTimer = SoonAgain;
    Drop();
}

void ChatNetwork2::OnPaused(bool paused) {
    if (paused) return Note("Pause");
    _reconnectTries = 0;
    if (IsConnected()) {
        Note("OK after pause");
        return SetStatus(ConnectionStatus::Connected);
    }
    Note(_socket ? "CLOSED after pause, clear it" : "NULL after pause");
    Drop();
    _reconnectTimer = SoonAgain;
}

void ChatNetwork2::SendChatMessage(const std::string& channel, const std::string& text,
                                   const std::function<void(bool)>& done) {
    const auto tellPlayer = [] { NetBoxes::Instance().ShowConnectionError("Failed to send message"); };
    if (!IsConnected() || VanePackage::IsSyncLocked(Lock)) {
        tellPlayer();
        if (done) done(false);
        return;
    }
    const PackagePointer package = VanePackage::Make("play");
    package->AddValue("a", "chat");
    package->AddValue("do", "send");
    package->AddValue("channel", channel);
    package->AddValue("text", text);
    package->SyncLockKey = Lock;
    package->IgnoreAutoResync = true;
    package->NetCodeAutoRetry = true;  // said once, also when the reply is lost
    const auto taken = std::make_shared<bool>(false);
    package->CallbackSuccess = [self = engine::Ref(*this), taken](VanePackage& reply) {
        *taken = true;
        if (self && reply.ResponseJSON.Has("msg")) self->HandleNewMessages(true, reply.ResponseJSON["msg"]);
    };
    package->CallbackError = [tellPlayer](VanePackage&) { tellPlayer(); };
    package->Over = [taken, done] {
        if (done) done(*taken);
    };
    VaneNetwork::Instance->SessionSend(package);
}
