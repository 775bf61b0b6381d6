/*
 * Keeps the lines of chat channels in a vault and passes new ones to connected players. Receive
 * answers a client's frame on its own socket or hands a message to Say, which checks it before Add
 * stores and sends it. IsIn decides who reads and writes where: listeners of the public channel
 * are stored, while clan channels are known only after SetClanChannels. Lines are keyed by channel
 * and number, so those of one channel lie together from oldest to newest.
 */
#include "chat/Chat.h"

#include "base/Call.h"
#include "base/Letters.h"
#include "base/Names.h"
#include "base/Site.h"
#include "state/Villagers.h"

#include <algorithm>
#include <iterator>

namespace {

constexpr int KeptMessages = 50;
// The most messages kept of one player in a channel, so that he cannot push out all others.
constexpr int KeptOfOne = 20;
// A message may have up to 1,000 bytes, or more bytes if it has at most 200 letters.
constexpr std::size_t LongestText = 200;
constexpr std::size_t ShortText = 1000;
// Bytes of a frame: has room for a text of 1,000 bytes with each letter as a JSON escape.
constexpr std::size_t LargestFrame = 8192;

// The number has ten digits, so that keys sort by number.
std::string KeyOf(const std::string& channel, int number) {
    // The number 42 in the channel "a" gives "a/0000000042". The largest int has ten digits, so
    // the count of zeros cannot fall below 0 as long as the number is not negative.
    const std::string digits = std::to_string(number);
    return channel + "/" + std::string(10 - digits.size(), '0') + digits;
}
// Looks for the last slash, so the channel's name may contain slashes, too.
int NumberOf(const std::string& key) { return std::stoi(key.substr(key.rfind('/') + 1)); }

// Lines and listeners are kept as plain JSON, so the vault needs no conversion in either
// direction.
Json Print(const Json& kept) { return kept; }

template <class Key>
Json Read(const Key&, const Json& kept) {
    return kept;
}

}  // namespace

Chat::Chat(Vault& vault) : _public(vault, "listeners", Read, Print), _lines(vault, "chat", Read, Print) {}

void Chat::Join(int userID, const std::string& sessionID, std::shared_ptr<Socket> socket) {
    socket->Send(ChannelList(userID).Print());
    // Has to come before the new connection is added: that one has the same session and would be
    // closed as well.
    HangUp(userID, sessionID);  // one connection a device: the old one may be dead without the server knowing
    _connections[userID].push_back({sessionID, std::move(socket)});
}

void Chat::Leave(const Socket* socket) {
    for (auto& [userID, connections] : _connections)
        std::erase_if(connections,
                      [&](const Connection& connection) { return connection.Far.get() == socket; });
    // Players without a connection are removed entirely, because HasListeners counts everyone who
    // has an entry.
    std::erase_if(_connections, [](const auto& entry) { return entry.second.empty(); });
}

void Chat::HangUp(int userID, const std::string& sessionID) {
    const auto connections = _connections.find(userID);
    if (connections == _connections.end()) return;
    // Only closes the sockets. The entries stay until Leave is called for them.
    for (const Connection& connection : connections->second)
        if (connection.SessionID == sessionID) connection.Far->Close();
}

void Chat::Receive(int userID, const std::string& name, Socket& socket, const std::string& text,
                   std::int64_t now) {
    // Checked before parsing, so that no work goes into oversized frames.
    if (text.size() > LargestFrame) return;
    const Json frame = Json::Parse(text);
    const std::string kind = frame["t"].Text();
    if (kind == "pj") {
        // Stored before the reply, so the player is a listener from here on, also after he has
        // disconnected.
        _public.Put(userID, 1);
        socket.Send(Json{{"t", "pj"}, {"msgs", History(Public)}}.Print());
    } else if (kind == "pl") {
        _public.Remove(userID);
        socket.Send(ChannelList(userID).Print());
    } else if (kind == "rcs") {
        socket.Send(ChannelList(userID).Print());
    } else if (kind == "r" && frame.Has("c")) {
        std::set<std::string> channels;  // each channel is sent only once
        // Channels that the player is not in are passed over without an error.
        for (const Json& channel : frame["c"].AsItems())
            if (IsIn(userID, channel.Text())) channels.insert(channel.Text());
        Json messages = Json::List();
        for (const std::string& channel : channels)
            for (const Json& message : History(channel).AsItems()) messages.Add(message);
        socket.Send(Json{{"t", "r"}, {"msgs", messages}}.Print());
    } else if (kind == "m" && IsIn(userID, frame["c"].Text()) && !Names::Tidy(frame["tx"].Text()).empty()) {
        // Empty texts and foreign channels were dropped by the condition, so what Say can still
        // refuse here is a text that is too long. No session is given, so the sender's own
        // connections get the message as well.
        Say({userID, name}, frame["c"].Text(), frame["tx"].Text(), now);
    }
}

Json Chat::Say(const Sender& sender, const std::string& channel, const std::string& text, std::int64_t now) {
    if (!IsIn(sender.UserID, channel)) throw Refusal("CHAT", "You are not in this channel.");
    // Letters are counted only for texts above 1,000 bytes: 300 plain letters pass by their size
    // alone.
    if ((text.size() > ShortText && !Letters::AreAtMost(LongestText, text)) || Names::Tidy(text).empty())
        throw Refusal("CHAT", "This message is empty or too long.");
    return Add(sender, channel, text, now);
}

Json Chat::Add(const Sender& sender, const std::string& channel, const std::string& text, std::int64_t now) {
    Json message{{"id", sender.UserID}, {"un", sender.Name}, {"c", channel}, {"tx", text}, {"tm", now}};
    if (Villagers::IsOne(sender.UserID)) message["idle"] = 1;
    const auto [first, end] = LinesOf(channel);
    // Counts on from the newest line; an empty channel starts with 1.
    const int next = first == end ? 1 : NumberOf(std::prev(end)->first) + 1;
    const auto isHis = [&](const auto& line) { return line.second["id"].Int() == sender.UserID; };
    const auto isOfVillager = [](const auto& line) { return Villagers::IsOne(int(line.second["id"].Int())); };
    // At most one line goes for each that comes, which keeps both limits. A player with 20 lines
    // loses his oldest, even if the channel has room; otherwise a full channel gives up one line.
    if (std::count_if(first, end, isHis) >= KeptOfOne) {
        // The key is copied, because the original lies in the line that is being removed.
        _lines.Remove(std::string(std::find_if(first, end, isHis)->first));
    } else if (std::distance(first, end) >= KeptMessages) {
        // Messages of villagers are deleted before those of players.
        const auto idle = std::find_if(first, end, isOfVillager);
        _lines.Remove(std::string((idle == end ? first : idle)->first));
    }
    _lines.Put(KeyOf(channel, next), message);
    const std::string frame = message.Print();
    for (const auto& [listener, connections] : _connections)
        if (IsIn(listener, channel)) SendToAll(listener, frame, sender.SessionID);
    return message;
}

void Chat::End(const std::string& channel) {
    // Steps on before the removal, which would leave the iterator without a valid line.
    for (auto [line, end] = LinesOf(channel); line != end;) _lines.Remove(std::string((line++)->first));
}

bool Chat::HasListeners(const std::string& channel) const {
    return std::ranges::any_of(_connections, [&](const auto& player) { return IsIn(player.first, channel); });
}

std::int64_t Chat::TimeOfLast(const std::string& channel) const {
    const auto [first, end] = LinesOf(channel);
    // A channel without lines gives 0, which ChannelList takes as "no entry".
    return first == end ? 0 : std::prev(end)->second["tm"].Int();
}

Chat::Lines Chat::LinesOf(const std::string& channel) const {
    // For the channel "a" the range runs from "a/0000000000" up to "a/:", which takes in every
    // number and no line of another channel.
    const auto& lines = _lines.All();
    return {lines.lower_bound(KeyOf(channel, 0)), lines.upper_bound(channel + "/:")};  // ":" sorts after "9"
}

bool Chat::IsIn(int userID, const std::string& channel) const {
    if (channel == Public) return _public.Find(userID) != nullptr;
    const auto clan = _clans.find(userID);
    return clan != _clans.end() && clan->second.contains(channel);
}

void Chat::SetClanChannels(int userID, std::set<std::string> channels) {
    // Clients hear of their channels only when something changes. For a player not seen before, an
    // empty set counts as no change.
    if (_clans[userID] == channels) return;
    _clans[userID] = std::move(channels);
    SendToAll(userID, ChannelList(userID).Print());
}

void Chat::Push(int userID, const std::string& kind, const Json& data) {
    SendToAll(userID, Json{{"t", "data"}, {"dt", kind}, {"data", data}}.Print());
}

Json Chat::ChannelList(int userID) const {
    Json list{{"t", "info"}, {"chs", Json::List()}, {"chl", Json::Object()}};
    const auto clan = _clans.find(userID);
    if (clan != _clans.end())
        for (const std::string& channel : clan->second) list["chs"].Add(channel);
    if (_public.Find(userID)) list["chs"].Add(Public);
    // A copy, since the loop writes to the list while it goes through the channels.
    const Json channels = list["chs"];
    for (const Json& channel : channels.AsItems()) {
        if (const std::int64_t last = TimeOfLast(channel.Text()); last > 0)
            list["chl"][channel.Text()] = last;
    }
    return list;
}

Json Chat::History(const std::string& channel) const {
    Json messages = Json::List();
    const auto [first, end] = LinesOf(channel);
    for (auto line = first; line != end; ++line) {
        Json message = line->second;
        // Shows the sender's present name, also on old lines. If NameOf is not set or finds none,
        // the name stored with the line stays. Only the copy is changed.
        if (std::string name = NameOf ? NameOf(int(message["id"].Int())) : ""; !name.empty())
            message["un"] = std::move(name);
        messages.Add(std::move(message));
    }
    return messages;
}

void Chat::SendToAll(int userID, const std::string& frame, const std::string& exceptSession) {
    const auto found = _connections.find(userID);
    if (found == _connections.end()) return;
    // An empty session excludes nobody; otherwise the device that sent the message is left out,
    // and the player's other devices still get it.
    for (const Connection& connection : found->second)
        if (exceptSession.empty() || connection.SessionID != exceptSession) connection.Far->Send(frame);
}
