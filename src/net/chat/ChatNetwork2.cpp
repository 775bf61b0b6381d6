/*
 * Keeps one chat socket open and sends the player's lines as ordinary requests. Replies and chat
 * commands bring the server's address to UpdateChatServer, which starts the countdown that OnFrame
 * runs down to Connect. When the socket fails or closes, ConnectLater sets the next countdown. A
 * line whose answer was lost is kept in _lost under the sync lock, while OnFrame asks for the
 * channel's messages until OnMessage recognises the line or the time is up.
 */
#include "net/chat/ChatNetwork2.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "foundation/device/PanelDB.h"
#include "foundation/text/Util.h"
#include "net/boxes/NetBoxes.h"
#include "net/connector/VaneLogger.h"
#include "net/reporting/ErrorReporter.h"
#include "net/session/VaneNetwork.h"

#include <fmt/format.h>

#include <algorithm>

AUTHORED(ChatNetwork2, Component, PublicChannelTimeOut, ReconnectTimer);

namespace {

constexpr float SoonAgain = 1;  // seconds before the first attempt to open a new socket
constexpr double PingInterval = 5;
constexpr int MostTriesCounted = 300;
constexpr const char* Lock = "chatMsg";
constexpr int64_t ClockTolerance = 2;  // seconds
constexpr float HistoryPause = 2;      // seconds between two searches for a lost line
constexpr float LongestWay = 12;       // seconds in which a lost line may still arrive
// Seconds after which a socket counts as steady: if lost, it is soon opened again.
constexpr float Steady = 30;

void TellFailure() { NetBoxes::Instance().ShowConnectionError("Failed to send message"); }

}  // namespace

engine::Ref<ChatNetwork2> ChatNetwork2::Instance;

void ChatNetwork2::OnCreated() { engine::BecomeInstance(*this); }

void ChatNetwork2::OnStarted() {
    FollowIgnored();
    if (VaneNetwork::Instance && VaneNetwork::Instance->Connector)
        VaneNetwork::Instance->Connector->SubscribePackageReceived.Subscribe(
            *this, [this](VanePackage& reply) { UpdateChatServer(reply.ResponseJSON); });
}

// Takes a new address of the chat server. An open socket stays: the next one uses the address.
void ChatNetwork2::UpdateChatServer(const engine::Json& reply) {
    if (!reply.Has("chatServerSSL")) return;
    const std::string address = reply["chatServerSSL"].TextOr("");
    // Replies may repeat the known address. Starting the countdown anew for each of them would put
    // off the next attempt.
    if (!address.empty() && address == ChatServer && _readyToConnect) return;
    ChatServer = address;
    // An empty address stops further attempts, since OnFrame and Connect both check this flag.
    _readyToConnect = !address.empty();
    if (!_readyToConnect) return;
    Note("chatServer=" + address);
    _reconnectTimer = _pause = SoonAgain;
}

void ChatNetwork2::OnFrame() {
    AskForLostLine();
    if (!_readyToConnect) return;
    // The countdown stands still while a socket exists, so the old one must be gone before a new
    // attempt can come.
    if (_socket) {
        if (IsConnected()) _stood += engine::Clock::UnscaledDelta();
        return LeavePublicAfter(engine::Clock::UnscaledDelta());
    }
    if (_reconnectTimer <= 0) return;
    _reconnectTimer -= engine::Clock::UnscaledDelta();
    if (_reconnectTimer > 0) return;
    // Set before Connect, so that a pause chosen by ConnectLater during or after it replaces this
    // value. Three attempts without an opened socket make it ReconnectTimer + 3 seconds at the
    // fourth.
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

void ChatNetwork2::ConnectLater() {
    // The pause doubles with each loss up to ReconnectTimer: with a limit of 10 the waits are 1,
    // 2, 4, 8, 10, 10 seconds. A socket that stood for 30 seconds starts the row again at 1. The
    // exchange also resets the count for the next socket.
    if (std::exchange(_stood, 0) >= Steady) _pause = SoonAgain;
    _reconnectTimer = _pause;
    _pause = std::min(2 * _pause, std::max(ReconnectTimer, SoonAgain));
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
    ConnectLater();
    Drop();
}

void ChatNetwork2::OnError(const std::string& error) {
    Note("ERROR: " + error);
    if (VaneLogger::ReportErrors) ErrorReporter::SendErrorLog("WS Error", ChatServer + " : " + error);
    Note("ERROR: CLEAR the websocket");
    // Keeps the status: MarkAsViewed works only while it is Connected.
    ConnectLater();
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
    _reconnectTimer = _pause = SoonAgain;
}

void ChatNetwork2::SendChatMessage(const std::string& channel, const std::string& text,
                                   const std::function<void(bool)>& done) {
    // Only one line may be under way: a second one is refused at once and not queued.
    if (!IsConnected() || VanePackage::IsSyncLocked(Lock)) {
        TellFailure();
        if (done) done(false);
        return;
    }
    const PackagePointer package = VanePackage::Make("play", OrderKind::Words);
    package->AddValue("a", "chat");
    package->AddValue("do", "send");
    package->AddValue("channel", channel);
    package->AddValue("text", text);
    package->SyncLockKey = Lock;
    // Shared by the callbacks below, which outlive this call: Over has to know which of them ran
    // before it.
    const auto taken = std::make_shared<bool>(false), lost = std::make_shared<bool>(false);
    package->CallbackSuccess = [self = engine::Ref(*this), taken](VanePackage& reply) {
        *taken = true;
        if (self && reply.ResponseJSON.Has("msg")) self->HandleNewMessages(true, reply.ResponseJSON["msg"]);
    };
    package->CallbackError = [](VanePackage&) { TellFailure(); };
    package->CallbackUnknown = [self = engine::Ref(*this), lost, done,
                                since = Util::ToEpoch(VaneNetwork::ServerNow())](VanePackage& order) {
        // Without the chat nobody can look for the line, so `lost` stays false and Over reports a
        // failure.
        if (!self) return;
        *lost = true;
        // The connector has released the lock before it calls this. Taking it again keeps the
        // player from sending another line while this one is sought.
        order.TakeSyncLock();
        self->_lost =
            LostLine{.Order = order.shared_from_this(), .Since = since, .Done = done, .GiveUp = LongestWay};
    };
    package->Over = [taken, lost, done] {
        // For a lost line the answer is still open, and SettleLostLine calls `done` later. Calling
        // it here too would report twice.
        if (done && !*lost) done(*taken);
    };
    VaneNetwork::Instance->SessionSend(package);
}

// ---- a line whose answer was lost -------------------------------------------------------------------------

void ChatNetwork2::AskForLostLine() {
    if (!_lost || !IsConnected()) return;
    const float passed = engine::Clock::UnscaledDelta();
    // Both limits run only while the socket is connected. AskAgain starts at 0, so the first
    // search comes at once and others follow every 2 seconds until the 12 seconds are over.
    if ((_lost->GiveUp -= passed) <= 0) return SettleLostLine(false);
    if ((_lost->AskAgain -= passed) > 0) return;
    _lost->AskAgain = HistoryPause;
    RequestChannelUpdate({_lost->Order->QueryValues().Get("channel")});
}

// If the player's line comes back from the server, it has arrived.
void ChatNetwork2::OnMessage(const ChatMsg& message) {
    if (!_lost) return;
    const auto& said = _lost->Order->QueryValues();
    // The line is recognised by its sender, channel, text and time, so that an older equal line
    // doesn't count. One sent at 1000 is accepted with a time of 998 or later.
    if (message.UserID == VaneNetwork::GetUserID() && message.Channel == said.Get("channel") &&
        message.Text == said.Get("text") && message.Time >= _lost->Since - ClockTolerance)
        SettleLostLine(true);
}

void ChatNetwork2::SettleLostLine(bool wasHeard) {
    // Needs a line in _lost, which both callers have checked. It is taken out and the lock
    // released before Done runs, so that Done may send the next line.
    const LostLine line = *std::exchange(_lost, std::nullopt);
    line.Order->ClearSyncLock();
    if (!wasHeard) TellFailure();
    if (line.Done) line.Done(wasHeard);
}
