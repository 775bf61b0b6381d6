#pragma once
#include "engine/data/EnumNames.h"
#include "engine/data/OrderedMap.h"
#include "engine/net/WebSocket.h"
#include "net/connector/VaneConnector.h"

#include <memory>

// Sends all packages over one WebSocket, not as HTTP requests. A reply names its package by "rpID".
// No asset uses it yet.
class VaneConnectorWS : public VaneConnector {
  public:
    enum class ConnectionStatus { Disconnected, Connecting, Connected, Disconnecting };

    void DoSend(const PackagePointer& package) override;
    void Connect();
    void Disconnect();
    ConnectionStatus Status() const { return _status; }

    void OnFrame() override;

    static int Port;

  private:
    void SetStatus(ConnectionStatus status);
    void SendPackage(const PackagePointer& package);
    void Receive(const std::string& text);
    void Lost(const std::string& error);

    ConnectionStatus _status = ConnectionStatus::Disconnected;
    std::unique_ptr<engine::WebSocket> _socket{};
    engine::OrderedMap<int32_t, PackagePointer> _packages{};  // sent and not answered, by number
    std::vector<PackagePointer> _waiting{};                   // packages that wait for the connection
};
ENUM_NAMES(VaneConnectorWS::ConnectionStatus, Disconnected, Connecting, Connected, Disconnecting)
