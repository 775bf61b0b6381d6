#pragma once
#include "engine/core/Component.h"
#include "engine/data/EnumNames.h"
#include "engine/data/OrderedMap.h"
#include "engine/net/WebSocket.h"
#include "foundation/events/SubscribeHandler.h"
#include "foundation/time/GrowingPause.h"
#include "net/chat/ChatMsg.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

// What both chat clients share: channels and their latest messages, what the player has not read yet, and the
// frames of the socket. Each client decides how the socket is opened and kept.
//
// Channels: "P" is for everybody, "C" with the clan's id for the clan, "CO" likewise for its officers.
class ChatClient : public engine::Component {
  public:
    enum class ConnectionStatus { Disconnected, Connecting, Connected, Disconnecting };
    using Messages = RecordList<ChatMsg>;
    using MessagesByChannel = engine::OrderedMap<std::string, Messages>;

    SubscribeHandler<> SubscribeChatConnected{}, SubscribeChatChannelsUpdated{};
    SubscribeHandler<> SubscribeChatMessagesDropped{};  // messages of ignored players were removed
    SubscribeHandler<> SubscribeChatMessagesTold{};     // the result of AwaitsMessages may have changed
    // Raised when messages have come, at the end of the frame at the latest. Arguments:
    // 1. true for new messages, false for history,
    // 2. the messages that are kept, by channel, newest first,
    // 3. all messages, also those that are not kept, oldest first.
    SubscribeHandler<bool, const MessagesByChannel&, const Messages&> SubscribeChatMessageReceived{};

    float PublicChannelTimeOut = 120;  // seconds without a look, after which the public channel is left
    float ReconnectTimer = 30;         // seconds between attempts to connect, once the first few have failed
    std::string ChatServer{};          // address of the chat server, as the game server sends it

    ConnectionStatus Status() const { return _status; }
    bool IsConnected() const { return _socket && _socket->IsOpen(); }

    // ---- channels and messages ----
    static constexpr const char* ChannelPublic = "P";
    static std::string ChannelClan();         // name of the clan's channel; empty without a clan
    static std::string ChannelClanOfficer();  // empty unless the player is an officer
    bool HasChannel(std::string_view channel) const;
    std::optional<std::string> GetClanChannel() const;
    std::string GetPreferredChannel() const;
    const Messages* GetMessages(std::string_view channel) const { return _messages.Find(channel); }
    // The channel's messages were asked for and may still come. After 8 seconds they count as missing.
    bool AwaitsMessages(std::string_view channel) const;

    bool HasNewMessages(std::string_view channel) const;
    bool HasNewNonGlobalMessages(std::string_view ignoreChannel) const;
    int CountNewMessages(std::string_view channel) const;
    void MarkAsViewed(const std::string& channel);

    // ---- requests to the chat server ----
    void JoinPublicChannel();
    void LeavePublicChannel();
    void ResetPublicChannelTimeout();
    void RequestChannelListUpdate();
    void RequestChannelUpdate(const std::vector<std::string>& channels);

    void OnLateFrame() override;
    void OnDestroyed() override;

  protected:
    explicit ChatClient(const char* debugChannel) : _debugChannel(debugChannel) {}

    void Note(const std::string& line) const;
    void SetStatus(ConnectionStatus status);
    static std::string Query();  // the address's query without the signature, so that it can be logged
    void Open(const std::string& query, double pingInterval);
    void Drop();  // closes the socket; its last events are only logged
    bool SendFrame(const std::string& frame);
    void LeavePublicAfter(float seconds);
    void ReadFrame(const std::string& text);
    void HandleNewMessages(bool isNewMessages, const engine::Json& node);
    void FollowIgnored();  // drops a player's messages once he is ignored, and loads them if that is undone

    virtual bool MaySend() const { return IsConnected(); }
    virtual void OnOpen() = 0;
    virtual void OnError(const std::string& error) = 0;
    virtual void OnClosed(int code, const std::string& text) = 0;
    virtual void OnMessage(const ChatMsg& /*message*/) {}  // called for each message that comes, new or not
    // A command of the server, such as another address.
    virtual void OnCommand(const engine::Json& command) = 0;

    std::unique_ptr<engine::WebSocket> _socket{};

  private:
    struct ChannelNews {
        std::vector<std::string> Added{}, Removed{}, Outdated{};
        bool HasList = false;
    };
    void MeetServer();
    void ForgetPublicChannel();
    void ReadKind(const engine::Json& frame, ChannelNews& news);
    void ReadChannels(const engine::Json& frame, ChannelNews& news);
    void ReadNewest(const engine::Json& times, ChannelNews& news);
    void AskForLines(const std::vector<std::string>& channels);
    void ReadData(const engine::Json& frame);
    void Merge(const engine::Json& node);
    void Take(const std::shared_ptr<ChatMsg>& message);
    bool Keep(const std::shared_ptr<ChatMsg>& message);
    void DropIgnored();
    void TellNews(bool isNewMessages);
    void LoadLastViewed();

    const char* _debugChannel;
    ConnectionStatus _status = ConnectionStatus::Disconnected;
    std::optional<std::vector<std::string>> _channels{};  // none until the server has sent them
    // ---- forgotten with each socket ----
    bool _hasList = false;
    bool _hasAskedAnyway = false;  // lines were asked for after a list without new channels
    engine::OrderedMap<std::string, int32_t> _newest{};  // by channel: time up to which lines were asked for
    engine::OrderedMap<std::string, double> _awaited{};  // by channel: when its lines were asked for
    GrowingPause _joinsPublic{5, 300};
    // ---- kept from socket to socket ----
    MessagesByChannel _messages{};  // newest first
    MessagesByChannel _news{};      // still to be announced, and accepted by `Keep`; oldest first
    Messages _heard{};              // all that are still to be announced, also those that `Keep` has refused
    using Dates = engine::OrderedMap<std::string, engine::Clock::Ticks>;
    Dates _lastMessage{};  // when another player last wrote, by channel
    std::optional<Dates> _lastViewed{};
    float _publicChannelTimeout = 0;
};
ENUM_NAMES(ChatClient::ConnectionStatus, Disconnected, Connecting, Connected, Disconnecting)
