/*
 * Carries packages over one shared socket that is opened when needed. A package sent before the
 * connection stands waits in `_waiting`; `OnFrame` sends it on once the socket is open. After that
 * it stays in `_packages` under its number until a reply with the same "rpID" arrives or the
 * connection is lost. Both ways end in `ProcessReceivedPackage`.
 */
#include "net/connector/VaneConnectorWS.h"

#include "engine/authored/Registry.h"
#include "engine/net/HttpClient.h"
#include "net/package/Secrets.h"

AUTHORED(VaneConnectorWS, VaneConnector);

namespace {

// The host in an address such as "http://host:port/path".
std::string HostOf(const std::string& address) {
    const size_t scheme = address.find("://");
    const size_t start = scheme == std::string::npos ? 0 : scheme + 3;
    return address.substr(start, address.find_first_of(":/", start) - start);
}

}  // namespace

int VaneConnectorWS::Port = 8080;

void VaneConnectorWS::SetStatus(ConnectionStatus status) {
    _status = status;
    engine::LogInfo("STATUS: " + engine::EnumName(status));
}

void VaneConnectorWS::DoSend(const PackagePointer& package) {
    engine::LogInfo("WS SEND: " + engine::EnumName(_status));
    if (_status == ConnectionStatus::Connected) return SendPackage(package);
    _waiting.push_back(package);
    Connect();
}

void VaneConnectorWS::Connect() {
    // Several packages may call this while the connection is being made; only the first opens a
    // socket.
    if (_status != ConnectionStatus::Disconnected) return;
    SetStatus(ConnectionStatus::Connecting);
    const std::string address = "ws://" + HostOf(ServerAddress()) + ":" + std::to_string(Port);
    engine::LogInfo("WS CONNECT: " + address);
    _socket = std::make_unique<engine::WebSocket>(
        address, engine::WebSocketSettings{.CaFile = engine::HttpClient::Shared().Settings().CaFile});
    _socket->Open();
}

void VaneConnectorWS::Disconnect() {
    // Only begins to close. `OnFrame` later finds the socket closed and calls `Lost`, which sets
    // the final status.
    if (!_socket) return;
    SetStatus(ConnectionStatus::Disconnecting);
    _socket->Close();
}

void VaneConnectorWS::SendPackage(const PackagePointer& package) {
    _packages.Set(package->PackageNumber, package);
    _socket->Send(package->MakeJSON());
}

void VaneConnectorWS::OnFrame() {
    if (!_socket) return;
    if (_socket->IsOpen() && _status == ConnectionStatus::Connecting) {
        SetStatus(ConnectionStatus::Connected);
        // The status is already Connected, so `DoSend` doesn't queue these packages again. The
        // exchange empties the queue first, so the loop runs over a list that nothing else
        // changes.
        for (const PackagePointer& package : std::exchange(_waiting, {})) Send(package);
    }
    // Reads one reply in each frame.
    if (const std::optional<std::string> text = _socket->Receive())
        Receive(*text);
    else if (!_socket->IsOpen() && !_socket->IsConnecting())
        Lost(_socket->Error());
}

void VaneConnectorWS::Receive(const std::string& text) {
    engine::LogInfo("Received: " + MaskSecrets(text));
    PackagePointer package;
    engine::Json reply;
    try {
        reply = engine::Json::Parse(text);
        package = _packages.Get(reply["rpID"].Int());
    } catch (const engine::JsonError&) {
        package = nullptr;
    }
    if (!package) return engine::LogInfo("PARSE EXCEPTION:\n" + MaskSecrets(text));
    // Removed before processing: if that sends the package again, its new entry must not be
    // deleted here.
    _packages.Remove(package->PackageNumber);
    package->ResponseString = text;
    package->ResponseJSON = reply;
    ProcessReceivedPackage(package);
}

// Requests that wait for an answer end with an error, and may be sent again over a new connection.
void VaneConnectorWS::Lost(const std::string& error) {
    if (!error.empty()) engine::LogError("Error: " + error);
    // Status, socket and both lists are reset before any package is processed, so a package sent
    // again from there finds a clean start and opens a new connection.
    SetStatus(ConnectionStatus::Disconnected);
    _socket.reset();
    std::vector<PackagePointer> lost = std::exchange(_waiting, {});
    for (const auto& [number, package] : std::exchange(_packages, {})) lost.push_back(package);
    for (const PackagePointer& package : lost) {
        package->Error = true;
        package->ErrorCode = "WWW";
        package->ErrorText = "No response received.";
        ProcessReceivedPackage(package);
    }
}
