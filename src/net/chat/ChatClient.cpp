/*
 * Turns the JSON frames of a web socket into a list of channels with their latest messages, and
 * tells subscribers what has changed. ReadFrame hands a typed frame to ReadKind, which updates the
 * channels and gathers in a ChannelNews what is to be asked for or removed. Messages pass through
 * Merge, Take and Keep into `_messages`, and wait in `_news` and `_heard` until TellNews announces
 * them. Requests for lines are timed in `_awaited`, and OnLateFrame ends those that get no answer.
 * Dates of the last look are stored per user and compared with message dates to find what is
 * unread.
 */
#include "net/chat/ChatClient.h"

#include "engine/core/Clock.h"
#include "engine/data/JsonWriter.h"
#include "engine/data/Unicode.h"
#include "engine/net/HttpClient.h"
#include "foundation/device/PanelDB.h"
#include "foundation/device/SaveObject.h"
#include "foundation/text/Util.h"
#include "net/chat/ChatPlayer.h"
#include "net/connector/VaneLogger.h"
#include "net/messages/MessageNetwork.h"
#include "net/reporting/ErrorReporter.h"
#include "net/session/VaneNetwork.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>

namespace {

// The limit for each channel, both for stored lines and for those announced in one event.
constexpr size_t KeptMessages = 50;
constexpr size_t MostChannels = 20;        // usually a player is in three
constexpr size_t LoggedCharacters = 1000;  // how much of an unreadable frame is logged
// Seconds to wait for the lines of a channel. The server may not answer for an empty channel.
constexpr double LongestWait = 8;

// The user id is part of the key, so that two accounts on one device do not share their dates.
std::string RecordKey() { return "chat" + std::to_string(VaneNetwork::GetUserID()); }

// Builds a frame that has nothing but a type: "rcs" gives {"t":"rcs"}.
std::string Frame(const char* kind) {
    return engine::JsonWriter().BeginObject().Member("t", kind).EndObject().Text();
}

bool Contains(const std::vector<std::string>& list, std::string_view item) {
    return std::ranges::find(list, item) != list.end();
}

}  // namespace

// ---- the socket -------------------------------------------------------------------------------------------

void ChatClient::Note(const std::string& line) const { PanelDB::AddLine(_debugChannel, line); }

void ChatClient::SetStatus(ConnectionStatus status) {
    // The exchange returns the old status, so setting the same one again logs nothing.
    if (std::exchange(_status, status) != status) engine::LogInfo("STATUS: " + engine::EnumName(status));
}

std::string ChatClient::Query() {
    return fmt::format("u={}&t={}", VaneNetwork::GetUserID(), Util::GetEpoch());
}

void ChatClient::Open(const std::string& query, double pingInterval) {
    const std::string key = VaneNetwork::Instance ? VaneNetwork::Instance->SharedKey : "";
    // The hash covers the query exactly as it is sent, followed by the session's key. The query
    // must therefore not be changed or reordered after this.
    _socket = std::make_unique<engine::WebSocket>(
        ChatServer + "?" + query + "&h=" + Util::Md5Sum(query + key),
        engine::WebSocketSettings{.PingInterval = pingInterval,
                                  .CaFile = engine::HttpClient::Shared().Settings().CaFile});
    // Set before the socket is opened, so that no event is missed. The handlers capture `this`,
    // which is why Drop has to replace them before the client goes.
    _socket->Handlers = {
        .Open =
            [this](engine::WebSocket&) {
                // Comes before OnOpen: whatever the client or its subscribers ask for on
                // connecting would otherwise be forgotten again.
                MeetServer();
                OnOpen();
            },
        .Text = [this](engine::WebSocket&, const std::string& text) { ReadFrame(text); },
        .Error = [this](engine::WebSocket&, const std::string& error) { OnError(error); },
        .Closed = [this](engine::WebSocket&, int code, const std::string& text) { OnClosed(code, text); }};
    // Precedes the call, so that a handler that runs early finds Connecting and not the older
    // status.
    SetStatus(ConnectionStatus::Connecting);
    _socket->Open();
}

// Gives the socket new handlers that capture only the debug channel, then hands it over to be
// released. Late events can then neither reach a destroyed client nor change the status while a
// newer socket is in use. The status itself stays as it is, so a caller that wants to connect
// again has to set it.
void ChatClient::Drop() {
    if (!_socket) return;
    _socket->Handlers = {
        .Error = [channel = _debugChannel](
                     engine::WebSocket&,
                     const std::string& error) { PanelDB::AddLine(channel, "DISPOSED WS ERROR: " + error); },
        .Closed =
            [channel = _debugChannel](engine::WebSocket&, int code, const std::string& text) {
                PanelDB::AddLine(channel,
                                 fmt::format("DISPOSED OnWebSocketClosed: code={} | {}", code, text));
            }};
    engine::WebSocket::Release(std::move(_socket));
}

void ChatClient::OnDestroyed() { Drop(); }

// False if sending is not allowed or the socket refuses; the frame is not kept for later. An
// override of MaySend must return false without a socket, because the socket is used here
// unchecked.
bool ChatClient::SendFrame(const std::string& frame) { return MaySend() && _socket->Send(frame); }

// Forgets what was asked over the last socket: the new one may lead to another server.
void ChatClient::MeetServer() {
    _hasList = _hasAskedAnyway = false;
    _newest.Clear();
    _awaited.Clear();
    // Takes the public channel off the list as well. If it stayed, JoinPublicChannel would think
    // the player is in it and not ask the new server.
    ForgetPublicChannel();
}

void ChatClient::RequestChannelListUpdate() {
    // Lets the answer lead to a request for all lines once more, even if its list has no new
    // channel.
    _hasAskedAnyway = false;
    SendFrame(Frame("rcs"));
}

// For the channel C7 this sends {"t":"r","c":["C7"]}. Without channels the key "c" is left out,
// which asks for the lines of all.
void ChatClient::RequestChannelUpdate(const std::vector<std::string>& channels) {
    engine::JsonWriter frame;
    frame.BeginObject().Member("t", "r");
    if (!channels.empty()) {
        frame.Key("c").BeginArray();
        for (const std::string& channel : channels) frame.Value(channel);
        frame.EndArray();
    }
    SendFrame(frame.EndObject().Text());
}

// An empty list asks for all channels but marks none of them as awaited. Asking again for a
// channel restarts its wait.
void ChatClient::AskForLines(const std::vector<std::string>& channels) {
    RequestChannelUpdate(channels);
    for (const std::string& channel : channels) _awaited[channel] = engine::Clock::UnscaledTime();
}

bool ChatClient::AwaitsMessages(std::string_view channel) const { return _awaited.Has(channel); }

void ChatClient::OnLateFrame() {
    // Announces as new what came in frames without a type. Several such frames within one frame of
    // the game are told together.
    TellNews(true);
    const size_t before = _awaited.size();
    // A channel asked for at second 100 is given up once the clock has passed 108. The event is
    // raised only if a wait has ended, since nothing changes for AwaitsMessages otherwise.
    _awaited.RemoveIf(
        [](const std::string&, double since) { return engine::Clock::UnscaledTime() - since > LongestWait; });
    if (_awaited.size() < before) SubscribeChatMessagesTold.Raise();
}

// ---- the public channel -----------------------------------------------------------------------------------

void ChatClient::JoinPublicChannel() {
    // The pause is checked last, so only when the request could really be sent.
    if (HasChannel(ChannelPublic) || !MaySend() || !_joinsPublic.IsOver()) return;
    SendFrame(Frame("pj"));
    // An answer with messages ends this wait. If the answer has none, the lines are asked for
    // separately and the wait starts anew.
    _awaited[ChannelPublic] = engine::Clock::UnscaledTime();
}
void ChatClient::LeavePublicChannel() {
    // The channel is forgotten only once the frame is sent; after a failed attempt the player
    // still counts as being in it.
    if (HasChannel(ChannelPublic) && SendFrame(Frame("pl"))) ForgetPublicChannel();
}
// Keeps the channel's lines, since the player may come back.
void ChatClient::ForgetPublicChannel() {
    _joinsPublic.Reset();
    if (_channels) std::erase(*_channels, ChannelPublic);
}
void ChatClient::ResetPublicChannelTimeout() {
    if (HasChannel(ChannelPublic)) _publicChannelTimeout = PublicChannelTimeOut;
}
// Leaves the channel in the call that brings the countdown to 0: from 120 with steps of 0.5, that
// is the 240th. Afterwards it rests until a join or a look sets it again.
void ChatClient::LeavePublicAfter(float seconds) {
    if (_publicChannelTimeout <= 0) return;
    _publicChannelTimeout -= seconds;
    if (_publicChannelTimeout <= 0) LeavePublicChannel();
}

// ---- channels ---------------------------------------------------------------------------------------------

std::string ChatClient::ChannelClan() {
    // Id 0 stands for no clan; clan 7 gives "C7", and "CO7" for its officers.
    const int32_t clan = ChatPlayer::Instance().ClanID();
    return clan ? "C" + std::to_string(clan) : "";
}
std::string ChatClient::ChannelClanOfficer() {
    const int32_t clan = ChatPlayer::Instance().ClanID();
    return clan && ChatPlayer::Instance().MayJoinOfficers() ? "CO" + std::to_string(clan) : "";
}
// False for all channels until a list or a join of the public channel has created `_channels`.
bool ChatClient::HasChannel(std::string_view channel) const {
    return _channels && Contains(*_channels, channel);
}

std::optional<std::string> ChatClient::GetClanChannel() const {
    if (_channels)
        for (const std::string& channel : *_channels)
            if (channel.starts_with('C')) return channel;
    return {};
}
std::string ChatClient::GetPreferredChannel() const {
    const std::string clan = ChannelClan();
    // Goes by the player's clan and does not check that the server has listed its channel. Before
    // `_channels` exists the answer is the public one.
    return _channels && !clan.empty() ? clan : ChannelPublic;
}

// ---- frames of the server ---------------------------------------------------------------------------------

void ChatClient::ReadFrame(const std::string& text) {
    engine::Json frame;
    try {
        frame = engine::Json::Parse(text);
    } catch (const engine::JsonError& fault) {
        // An unreadable frame is skipped with its beginning logged, and the connection goes on.
        return engine::LogInfo(std::string("PARSE EXCEPTION: ") + fault.what() + "\n" +
                               engine::Substring(text, 0, LoggedCharacters));
    }
    // Returns before the waits are touched: such messages are no answer to a request. They are
    // announced by OnLateFrame, or earlier by HandleNewMessages.
    if (!frame.Has("t")) return Merge(frame);  // a message without a type, or a list of such
    ChannelNews news;
    // Requests and removals are only noted in `news`; they are carried out below, after the
    // frame's own messages have been stored.
    ReadKind(frame, news);
    // Has to follow ReadKind, because only the dates of listed channels are loaded.
    if (!_lastViewed && _channels) LoadLastViewed();
    if (const engine::Json messages = frame["msgs"]) {
        // A join brings lines of the public channel alone, so the others go on waiting. Other
        // frames with messages end all waits.
        if (frame["t"].View() == "pj")
            _awaited.Remove(ChannelPublic);
        else
            _awaited.Clear();
        // Told as history. This comes before the removals, so that lines of a channel that is no
        // longer listed are thrown out again.
        HandleNewMessages(false, messages);
        SubscribeChatMessagesTold.Raise();
    }
    // Finds stored channels that the new list lacks, even if no earlier list had them. The names
    // are collected first, since removing entries would disturb this loop. ReadChannels may have
    // noted the same name, so a second removal must do no harm.
    if (news.HasList)  // without a list, the channel of a message may be one that the server names later
        for (const auto& [channel, kept] : _messages)
            if (!HasChannel(channel) && channel != ChannelPublic) news.Removed.push_back(channel);
    for (const std::string& channel : news.Removed) {
        _messages.Remove(channel);
        _news.Remove(channel);
        _lastMessage.Remove(channel);
        if (_lastViewed) _lastViewed->Remove(channel);
    }
    // ReadChannels sets HasList and `_channels` together, so the list can be used here without a
    // check.
    if (news.HasList) {
        engine::LogInfo(fmt::format("CHANNELS: {}", fmt::join(*_channels, ",")));
        // If no channel is new, asks for the lines of all channels, but only once: the server may answer with
        // the same list again.
        if (!news.Added.empty() || !std::exchange(_hasAskedAnyway, true)) AskForLines(news.Added);
        // Raised after the requests, so that a subscriber who calls AwaitsMessages already gets
        // the new waits.
        SubscribeChatChannelsUpdated.Raise();
    }
    // The check matters: an empty list would ask for the lines of all channels.
    if (!news.Outdated.empty()) AskForLines(news.Outdated);
}

// Applies a frame by its type and notes in `news` what ReadFrame has to do next. An unknown type
// changes nothing here, but its messages are still read.
void ChatClient::ReadKind(const engine::Json& frame, ChannelNews& news) {
    const std::string_view kind = frame["t"].View();
    if (kind == "info") {
        // The list goes first: ReadNewest skips channels that are not listed, and those already
        // noted as added.
        if (frame["chs"].IsArray()) ReadChannels(frame, news);
        ReadNewest(frame["chl"], news);
    } else if (kind == "data") {
        ReadData(frame);
    } else if (kind == "pj") {
        // The join may be confirmed before any list has come. `_hasList` stays false, so the list
        // that follows still counts as the socket's first.
        if (!_channels) _channels.emplace();
        if (!HasChannel(ChannelPublic)) _channels->emplace_back(ChannelPublic);
        _publicChannelTimeout = PublicChannelTimeOut;
        // Without lines in the answer they have to be requested.
        if (!frame.Has("msgs")) news.Outdated.emplace_back(ChannelPublic);
    }
}

// `_newest` has the times up to which lines were asked for. Without it, lines that are never kept, such as
// those of ignored players, would be asked for again and again.
void ChatClient::ReadNewest(const engine::Json& times, ChannelNews& news) {
    for (const auto& [channel, newest] : times.Members()) {
        if (!HasChannel(channel)) continue;
        const Messages* kept = _messages.Find(channel);
        // Lines are stored newest first, so the front one has the latest time.
        const int32_t known = kept && !kept->empty() ? kept->front()->Time : 0;
        int32_t& asked = _newest[channel];
        // With a newest line of 100 and nothing asked for, a server time of 130 leads to a request
        // and is remembered. If the answer brings nothing that is kept, 130 is skipped the next
        // time, while 140 asks again.
        if (std::max(asked, known) >= newest.Int()) continue;
        asked = newest.Int();
        // Lines of an added channel are requested with the list, so here only the time is
        // remembered.
        if (!Contains(news.Added, channel)) news.Outdated.emplace_back(channel);
    }
}

// The socket's first list may not say which channels have new lines: asks for the lines of all.
void ChatClient::ReadChannels(const engine::Json& frame, ChannelNews& news) {
    std::vector<std::string> channels;
    for (const engine::Json& channel : frame["chs"].Elements()) channels.push_back(channel.TextOr(""));
    // The exchange stands first so that it runs for each list. A first list that does come with
    // times or messages then still uses up the flag.
    const bool areAllNew = !std::exchange(_hasList, true) && !frame.Has("chl") && !frame.Has("msgs");
    // Compares both lists before the old one is replaced below. Going from P and C7 to P and C8
    // gives C8 as added and C7 as removed; if all count as new, P is added too.
    for (const std::string& channel : channels)
        if (areAllNew || !HasChannel(channel)) news.Added.push_back(channel);
    if (_channels)
        for (const std::string& channel : *_channels)
            if (!Contains(channels, channel)) news.Removed.push_back(channel);
    _channels = std::move(channels);
    news.HasList = true;
}

void ChatClient::ReadData(const engine::Json& frame) {
    const std::string_view kind = frame["dt"].View();
    const engine::Json data = frame["data"];
    // Private messages come as a list, all other data as an object.
    if (data.Size() == 0 || data.IsArray() != (kind == "umsg")) return;
    engine::Guard("a notice over the chat", [&] {
        if (kind == "clan") ChatPlayer::Instance().UpdateClan(data);
        if (kind == "quest") ChatPlayer::Instance().UpdateQuests(data);
        if (kind == "umsg" && MessageNetwork::Instance)
            MessageNetwork::Instance->UpdateMessagesFromJSON(data);
        // Of the commands, only one that names a chat server is passed on to the client.
        if (kind == "command" && data.Has("chatServer")) OnCommand(data);
    });
}

// ---- messages ---------------------------------------------------------------------------------------------

void ChatClient::HandleNewMessages(bool isNewMessages, const engine::Json& node) {
    // Empties what is waiting first. Otherwise live messages would be announced together with
    // those of `node` and under its flag.
    TellNews(true);
    Merge(node);
    TellNews(isNewMessages);
}

void ChatClient::Merge(const engine::Json& node) {
    Messages all = JSONSerializable::ListFromJSON<ChatMsg>(node);
    std::erase_if(all, [](const auto& message) { return message->Channel.empty(); });  // not a chat message
    // With the oldest first, `_news` grows in order of time and OnMessage sees a conversation as
    // it went. Messages of the same second stay in the order in which they were sent.
    std::ranges::stable_sort(all, {}, [](const auto& message) { return message->Time; });
    for (size_t i = 0; i < all.size(); ++i) {
        // Each message has its own handler, so that one that fails does not cost the rest.
        try {
            Take(all[i]);
        } catch (const std::exception& fault) {
            Note(std::string("Message Read Error: ") + fault.what());
            if (!VaneLogger::ReportErrors) continue;
            engine::JsonWriter report;
            // The index counts in the filtered and sorted list, so it may differ from the position
            // in `node`.
            report.BeginObject().Member("i", i).Member("exc", fault.what());
            report.Member("tm", std::to_string(all[i]->Time)).Member("msgs", node).EndObject();
            ErrorReporter::SendErrorLog("WS Msg Handle Error", report.Text());
        }
    }
    // Includes messages that were refused or have failed above.
    _heard.insert(_heard.end(), all.begin(), all.end());
}

void ChatClient::Take(const std::shared_ptr<ChatMsg>& message) {
    // Comes before Keep, so the client also sees repeated messages and those of ignored players.
    OnMessage(*message);
    if (!Keep(message)) return;
    Messages& news = _news[message->Channel];
    news.push_back(message);
    // Trims in one go: at 100 waiting messages the oldest 50 are erased. That way the front of the
    // vector is not moved for each message, and enough remain for TellNews.
    if (news.size() == 2 * KeptMessages) news.erase(news.begin(), news.begin() + KeptMessages);
}

void ChatClient::TellNews(bool isNewMessages) {
    // Both lists are taken out before the event, so messages that come in while subscribers are
    // called go into fresh ones. If nothing was kept, those only heard are dropped without an
    // event.
    Messages all = std::exchange(_heard, {});
    if (_news.empty()) return;
    MessagesByChannel kept = std::exchange(_news, {});
    for (auto& [channel, news] : kept) {
        // Turned round before the cut, so that the oldest fall away: of 70 messages the newest 50
        // remain. A list may also be empty, if DropIgnored has removed its messages.
        std::ranges::reverse(news);
        news.resize(std::min(news.size(), KeptMessages));
    }
    // Several merged groups may have gathered here, each sorted only within itself.
    std::ranges::stable_sort(all, {}, [](const auto& message) { return message->Time; });
    engine::LogInfo("READ MSGS: " + std::to_string(all.size()));
    SubscribeChatMessageReceived.Raise(isNewMessages, kept, all);
}

// Stores a message at its place and returns true only if it is new and still there at the end.
// Take announces a message as kept by this result.
bool ChatClient::Keep(const std::shared_ptr<ChatMsg>& message) {
    // A further channel is refused once 20 are stored; known ones still take messages.
    if (!_messages.Has(message->Channel) && _messages.size() >= MostChannels) return false;
    if (MessageNetwork::Instance && MessageNetwork::Instance->IsIgnoring(message->UserID)) return false;
    Messages& list = _messages[message->Channel];
    // Finds the first message that is not newer. With stored times 30, 20 and 10, a new 20 goes
    // right after 30, so that of equal times the last to come stands first.
    const auto place =
        std::ranges::find_if(list, [&](const auto& other) { return other->Time <= message->Time; });
    // Lines that are asked for again come a second time. Equal times are neighbours, so only those
    // have to be compared.
    for (auto other = place; other != list.end() && (*other)->Time == message->Time; ++other)
        if (**other == *message) return false;
    list.insert(place, message);
    if (list.size() > KeptMessages) {
        // Searches from the oldest end for an idle message; without one, the oldest of all has to
        // go.
        const auto idle =
            std::find_if(list.rbegin(), list.rend(), [](const auto& other) { return other->IsIdle; });
        // The base of a reverse iterator points one past its element, so one step back gives the
        // idle message itself.
        const auto least = std::prev(idle == list.rend() ? list.end() : idle.base());
        // Compares the pointers, and does so before erasing makes the iterator invalid. An old
        // line put into a full channel may be the very one that goes, and is then not announced.
        const bool isIt = *least == message;
        list.erase(least);
        if (isIt) return false;
    }
    // The player's own lines do not make a channel unread. The maximum is needed because history
    // may come after newer messages.
    engine::Clock::Ticks& last = _lastMessage[message->Channel];
    if (message->UserID != VaneNetwork::GetUserID()) last = std::max(last, message->RealTime);
    return true;
}

void ChatClient::FollowIgnored() {
    if (!MessageNetwork::Instance) return;
    MessageNetwork::Instance->SubscribeIgnoredUpdated.Subscribe(*this, [this] { DropIgnored(); });
    MessageNetwork::Instance->SubscribeIgnoreLifted.Subscribe(*this, [this] {
        // Loads the lines of the player who is no longer ignored.
        if (_channels) RequestChannelUpdate(*_channels);
    });
}

void ChatClient::DropIgnored() {
    const auto isIgnored = [](const auto& message) {
        // Relies on being called from an event of MessageNetwork, whose instance is used
        // unchecked.
        return MessageNetwork::Instance->IsIgnoring(message->UserID);
    };
    size_t dropped = 0;
    // Cleans the waiting messages too, or a player just ignored would still be announced among the
    // kept ones.
    for (auto& [channel, news] : _news) std::erase_if(news, isIgnored);
    for (auto& [channel, kept] : _messages) {
        const size_t before = dropped;
        dropped += std::erase_if(kept, isIgnored);
        // Only a channel that has lost a message needs a new date.
        if (dropped == before) continue;
        // The first line by somebody else is the latest one. If there is none, the date becomes 0
        // and the channel no longer counts as unread.
        const auto last = std::ranges::find_if(
            kept, [](const auto& message) { return message->UserID != VaneNetwork::GetUserID(); });
        _lastMessage[channel] = last == kept.end() ? 0 : (*last)->RealTime;
    }
    if (dropped > 0) SubscribeChatMessagesDropped.Raise();
}

bool ChatClient::HasNewMessages(std::string_view channel) const {
    const engine::Clock::Ticks last = _lastMessage.Get(channel);
    // A date of 0 means that nobody else has written. Until the stored dates are loaded, a channel
    // with a message from another player counts as unread.
    return last > 0 && (!_lastViewed || _lastViewed->Get(channel) < last);
}

bool ChatClient::HasNewNonGlobalMessages(std::string_view ignoreChannel) const {
    return std::ranges::any_of(_lastMessage, [&](const auto& entry) {
        // The player can't read a channel that he is not in.
        return entry.first != ChannelPublic && entry.first != ignoreChannel && HasChannel(entry.first) &&
               HasNewMessages(entry.first);
    });
}

// Counts among the stored lines only, so it never exceeds 50. The player's own lines are counted
// too, unlike in HasNewMessages.
int ChatClient::CountNewMessages(std::string_view channel) const {
    const Messages* kept = GetMessages(channel);
    if (!kept) return 0;
    const engine::Clock::Ticks viewed = _lastViewed ? _lastViewed->Get(channel) : 0;
    return static_cast<int>(
        std::ranges::count_if(*kept, [&](const auto& message) { return message->RealTime > viewed; }));
}

void ChatClient::LoadLastViewed() {
    // Created even if nothing is stored, so that the record is read only once and MarkAsViewed can
    // write the whole map from then on.
    _lastViewed.emplace();
    const std::optional<SaveObject> record = SaveObject::Load(RecordKey());
    if (!record || !_channels) return;
    for (const std::string& channel : *_channels)
        if (record->HasKey(channel)) _lastViewed->Set(channel, record->GetDateTime(channel).Ticks);
}

void ChatClient::MarkAsViewed(const std::string& channel) {
    if (_status != ConnectionStatus::Connected) return;
    // The server's times are whole seconds, so a message that is here already may have a time that is still
    // to come.
    const Messages* read = GetMessages(channel);
    const engine::Clock::Ticks newest = read && !read->empty() ? read->front()->RealTime : 0;
    // If it is second 10.4 and the newest line has second 11, then 11 is stored. With 10.4 that
    // line would still count as unread.
    const DateTime now{std::max(engine::Clock::LocalNow(), newest), DateTime::Kind::Local};
    if (!_lastViewed) {
        // Keeps the other channels' stored dates: they are read once the server has listed the channels.
        SaveObject record = SaveObject::Load(RecordKey()).value_or(SaveObject(RecordKey()));
        record.SetDateTime(channel, now);
        record.Save();
        // `_lastViewed` stays unset on purpose: filled here, it would keep LoadLastViewed from
        // reading the other dates.
        return;
    }
    _lastViewed->Set(channel, now.Ticks);
    // Written from the map instead of being loaded and changed, so channels that were removed do
    // not come back.
    SaveObject record(RecordKey());
    for (const auto& [name, time] : *_lastViewed) record.SetDateTime(name, {time, DateTime::Kind::Local});
    if (_channels) record.SetList("cs", *_channels);
    record.Save();
}
