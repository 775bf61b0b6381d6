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
    SubscribeHandler<> SubscribeChatMessagesDropped{};  // of people whom the player ignores
    SubscribeHandler<> SubscribeChatMessagesTold{};     // AwaitsMessages may have changed, even if none came
    // Arguments: whether the messages are new or history; those that are kept, newest first; all that have
    // come, oldest first. New messages are announced once a frame.
    SubscribeHandler<bool, const MessagesByChannel&, const Messages&> SubscribeChatMessageReceived{};

    float PublicChannelTimeOut = 120;  // seconds without a look, after which the public channel is left
    float ReconnectTimer = 30;         // seconds
    std::string ChatServer{};          // sent by the server

    ConnectionStatus Status() const { return _status; }
    bool IsConnected() const { return _socket && _socket->IsOpen(); }

    // ---- channels and messages ----
    static constexpr const char* ChannelPublic = "P";
    static std::string ChannelClan();         // empty without a clan
    static std::string ChannelClanOfficer();  // empty unless the player is an officer
    bool HasChannel(std::string_view channel) const;
    std::optional<std::string> GetClanChannel() const;
    std::string GetPreferredChannel() const;
    const Messages* GetMessages(std::string_view channel) const { return _messages.Find(channel); }
    bool AwaitsMessages(std::string_view channel) const;  // the server has not answered yet

    bool HasNewMessages(std::string_view channel) const;
    bool HasNewNonGlobalMessages(std::string_view ignoreChannel) const;
    int CountNewMessages(std::string_view channel) const;
    void MarkAsViewed(const std::string& channel);

    // ---- frames ----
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
    static std::string Query();  // of the address, without its signature: this much may be logged
    void Open(const std::string& query, double pingInterval);
    void Drop();  // closes the socket; its last events are only logged
    bool SendFrame(const std::string& frame);
    void LeavePublicAfter(float seconds);
    void ReadFrame(const std::string& text);
    void HandleNewMessages(bool isNewMessages, const engine::Json& node);
    void FollowIgnored();  // the list of ignored players may come after their messages

    virtual bool MaySend() const { return IsConnected(); }
    virtual void OnOpen() = 0;
    virtual void OnError(const std::string& error) = 0;
    virtual void OnClosed(int code, const std::string& text) = 0;
    virtual void OnMessage(const ChatMsg& /*message*/) {}     // each that comes, new or not
    virtual void OnCommand(const engine::Json& command) = 0;  // of the server, such as another address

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
    // ---- of this socket ----
    bool _hasList = false;
    bool _hasAskedAnyway = false;                        // for lines, after a list without new channels
    engine::OrderedMap<std::string, int32_t> _newest{};  // times up to which lines have been asked for
    engine::OrderedMap<std::string, double> _awaited{};  // since when, by channel
    GrowingPause _joinsPublic{5, 300};
    // ---- of all ----
    MessagesByChannel _messages{};  // newest first
    MessagesByChannel _news{};      // kept and not announced yet, oldest first
    Messages _heard{};              // all that have come, also those that are not kept
    using Dates = engine::OrderedMap<std::string, engine::Clock::Ticks>;
    Dates _lastMessage{};  // of others
    std::optional<Dates> _lastViewed{};
    float _publicChannelTimeout = 0;
};
ENUM_NAMES(ChatClient::ConnectionStatus, Disconnected, Connecting, Connected, Disconnecting)
