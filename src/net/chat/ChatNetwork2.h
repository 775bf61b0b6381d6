#pragma once
#include "net/chat/ChatClient.h"

class VanePackage;

// The game's chat: one socket, opened anew a second after it was lost. What the player writes goes out as an
// ordinary request.
class ChatNetwork2 : public ChatClient {
  public:
    static engine::Ref<ChatNetwork2> Instance;

    ChatNetwork2() : ChatClient("chat2") {}
    bool ReadyToConnect() const { return _readyToConnect; }
    void UpdateChatServer(const engine::Json& reply);
    void Connect();
    void Disconnect();
    // `done` hears once whether the server has taken it, also when it could not be sent at all: while the
    // socket is closed, or another message is on its way.
    void SendChatMessage(const std::string& channel, const std::string& text,
                         const std::function<void(bool)>& done);

    void OnCreated() override;
    void OnStarted() override;
    void OnFrame() override;
    void OnPaused(bool paused) override;
    void OnQuit() override { Disconnect(); }

  protected:
    void OnOpen() override;
    void OnError(const std::string& error) override;
    void OnClosed(int code, const std::string& text) override;
    void OnCommand(const engine::Json& command) override { UpdateChatServer(command); }

  private:
    bool _readyToConnect = false;
    float _reconnectTimer = 0;
    int _reconnectTries = 0;
};
