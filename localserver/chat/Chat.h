#pragma once
#include "base/vault/Shelf.h"

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

class Socket;

// The channels of the chat, and the sockets of the players, which also carry the server's own notices.
class Chat {
  public:
    static constexpr const char* Public = "P";

    explicit Chat(Vault& vault);

    std::function<std::string(int userID)> NameOf{};  // the player's present name; empty without one

    // Called when a player's socket has opened. Sends the list of channels, since clients wait for it.
    void Join(int userID, const std::string& sessionID, std::shared_ptr<Socket> socket);
    void Leave(const Socket* socket);
    // Closes the socket of a session that has ended.
    void HangUp(int userID, const std::string& sessionID);
    void Receive(int userID, const std::string& name, Socket& socket, const std::string& frame,
                 std::int64_t now);

    struct Sender {
        int UserID = 0;
        std::string Name{};
        std::string SessionID{};  // this session's socket gets no copy, as the reply has the message
    };
    // Stores a message and sends it to all listeners of the channel. Refuses a sender who is not in it, and
    // an empty or too long text; Add does not.
    Json Say(const Sender& sender, const std::string& channel, const std::string& text, std::int64_t now);
    Json Add(const Sender& sender, const std::string& channel, const std::string& text, std::int64_t now);
    void End(const std::string& channel);  // deletes the messages of a channel that has ended
    bool HasListeners(const std::string& channel) const;
    std::int64_t TimeOfLast(const std::string& channel) const;  // 0 if the channel is empty
    bool IsIn(int userID, const std::string& channel) const;
    bool IsConnected(int userID) const { return _connections.contains(userID); }
    // The channels of a player's clan; none without a clan.
    void SetClanChannels(int userID, std::set<std::string> channels);
    // Sends the player a notice that is no message of the chat. `kind`: "clan", or "umsg" for private
    // messages.
    void Push(int userID, const std::string& kind, const Json& data);

  private:
    struct Connection {
        std::string SessionID{};
        std::shared_ptr<Socket> Far{};
    };

    Json ChannelList(int userID) const;
    Json History(const std::string& channel) const;
    void SendToAll(int userID, const std::string& frame, const std::string& exceptSession = {});

    // The messages of a channel, the oldest first.
    struct Lines {
        std::map<std::string, Json>::const_iterator First, End;
    };
    Lines LinesOf(const std::string& channel) const;

    std::map<int, std::vector<Connection>> _connections{};
    std::map<int, std::set<std::string>> _clans{};
    Shelf<int, Json> _public;  // players who listen to the public channel, also while they are not connected
    Shelf<std::string, Json> _lines;  // all messages, by channel and number
};
