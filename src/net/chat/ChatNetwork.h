#pragma once
#include "net/chat/ChatClient.h"

// The older chat: it connects once the player's data is there, waits the longer the more attempts have
// failed, and sends what is written over the socket. No scene has both this and ChatNetwork2.
// No asset uses it yet.
class ChatNetwork : public ChatClient {
  public:
    static engine::Ref<ChatNetwork> Instance;

    ChatNetwork() : ChatClient("chat") {}
    float PingTimer = 30;  // seconds; 0: no pings

    void UpdateChatServer(const engine::Json& reply);
    void Connect();
    void Disconnect();
    void SendChatMessage(const std::string& channel, const std::string& text);
    void SendPing();

    void OnCreated() override;
    void OnStarted() override;
    void OnFrame() override;
    void OnPaused(bool paused) override;
    void OnQuit() override { Disconnect(); }

    static double WaitAfter(int failures);  // seconds before the next attempt

  protected:
    bool MaySend() const override { return Status() == ConnectionStatus::Connected && IsConnected(); }
    void OnOpen() override;
    void OnError(const std::string& error) override;
    void OnClosed(int code, const std::string& text) override;
    void OnCommand(const engine::Json& command) override { UpdateChatServer(command); }

  private:
    engine::Routine DoConnect();
    engine::Routine ChangeServer();

    int _connectionRetries = 0;
    bool _reconnectOnDisconnect = false;
    float _timerPing = 0, _timerReconnect = 0;
};
