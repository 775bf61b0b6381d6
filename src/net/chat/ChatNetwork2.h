#pragma once
#include "net/chat/ChatClient.h"
#include "net/package/VanePackage.h"

// The game's chat: one socket, opened again a second after it was lost, and after longer pauses if it doesn't
// last. What the player writes goes out as an ordinary request.
class ChatNetwork2 : public ChatClient {
  public:
    static engine::Ref<ChatNetwork2> Instance;

    ChatNetwork2() : ChatClient("chat2") {}
    bool ReadyToConnect() const { return _readyToConnect; }
    void UpdateChatServer(const engine::Json& reply);
    void Connect();
    void Disconnect();
    // `done` is called once: whether the server has accepted the message. False also if it could not be sent,
    // as the socket is closed or another message is on its way.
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
    void OnMessage(const ChatMsg& message) override;

  private:
    // A chat line that the player has sent, and to which no answer came: the server may have received it.
    struct LostLine {
        PackagePointer Order{};
        int64_t Since = 0;
        std::function<void(bool)> Done{};
        float AskAgain = 0, GiveUp = 0;
    };
    void AskForLostLine();
    void SettleLostLine(bool wasHeard);
    void ConnectLater();

    std::optional<LostLine> _lost{};
    bool _readyToConnect = false;
    float _reconnectTimer = 0;
    float _pause = 1,  // seconds before the next socket is opened
        _stood = 0;    // seconds since this socket was opened
    int _reconnectTries = 0;
};
