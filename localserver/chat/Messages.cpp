#include "chat/Messages.h"

#include "accounts/Accounts.h"
#include "base/Call.h"
#include "base/Names.h"
#include "chat/Chat.h"
#include "people/Villagers.h"

#include <algorithm>
#include <sstream>

namespace {

constexpr int FirstPlayer = 1000;  // lower ids are the server's own
constexpr std::size_t LongestText = 2000;

}  // namespace

Messages::Messages(Document document, const Accounts& accounts, const Villagers& villagers, Chat& chat)
    : _document(std::move(document)), _accounts(accounts), _villagers(villagers), _chat(chat) {
    const Json state = _document.Load();
    for (const Json& entry : state["messages"].AsItems())
        _messages.push_back({int(entry["ID"].Int()), int(entry["from"].Int()), int(entry["to"].Int()),
                             entry["text"].Text(), entry["time"].Int(), entry["read"].Int() == 1,
                             entry["ignored"].Int() == 1});
    for (const auto& [userID, ignored] : state["ignored"].AsMembers())
        for (const Json& other : ignored.AsItems()) _ignored[std::stoi(userID)].insert(int(other.Int()));
}

void Messages::Save() {
    Json state{{"messages", Json::List()}};
    for (const Message& message : _messages)
        state["messages"].Add({{"ID", message.ID},
                               {"from", message.From},
                               {"to", message.To},
                               {"text", message.Text},
                               {"time", message.Time},
                               {"read", message.IsRead},
                               {"ignored", message.IsIgnored}});
    for (const auto& [userID, ignored] : _ignored)
        state["ignored"][std::to_string(userID)] = Json::ListOf(ignored);
    _document.Save(state);
}

Json Messages::Answer(int userID, const Call& call, std::int64_t now) {
    const std::string type = call.Text("type");
    Json section;
    if (type == "get")
        section = Page(userID, call.Int("p"), call.Int("pp", 5));
    else if (type == "send")
        section = Send(userID, call.Int("ruid"), call.Text("txt"), now);
    else if (type == "read")
        section = MarkRead(userID, call.Text("mids"));
    else if (type == "ignore")
        section = Ignore(userID, call.Int("iuid"), call.Int("ignore") == 1);
    else
        throw Refusal("REQUEST", "The game server does not know this request.");
    section["action"] = type;
    return {{"umsg", section}};
}

Json Messages::Summary(int userID) const { return {{"c", Counts(userID)}, {"i", IgnoredBy(userID)}}; }

Json Messages::Page(int userID, int page, int size) const {
    Json section{{"c", Counts(userID)}, {"m", Json::List()}, {"i", IgnoredBy(userID)}};
    const std::int64_t first = std::int64_t(std::max(page, 0)) * std::clamp(size, 1, 100);
    std::int64_t index = 0;
    for (auto message = _messages.rbegin(); message != _messages.rend(); ++message) {
        if (!Sees(userID, *message)) continue;
        if (index >= first && index < first + std::clamp(size, 1, 100))
            section["m"].Add(ToJson(userID, *message));
        ++index;
    }
    return section;
}

Json Messages::Send(int userID, int toUserID, const std::string& text, std::int64_t now) {
    if (NameOf(toUserID).empty() || toUserID == userID)
        throw Refusal("MESSAGE", "This player cannot be written to.");
    if (text.empty() || text.size() > LongestText)
        throw Refusal("MESSAGE", "This message is empty or too long.");
    const Message& message = Add(userID, toUserID, text, now);
    Save();
    return {{"c", Counts(userID)}, {"m", Json::List({ToJson(userID, message)})}};
}

Json Messages::MarkRead(int userID, const std::string& ids) {
    std::set<std::string> named;  // each once, however often it is named
    std::istringstream list(ids);
    for (std::string id; std::getline(list, id, ',');) named.insert(id);
    Json changed = Json::List();
    for (Message& message : _messages) {
        if (message.To != userID || message.IsIgnored || !named.contains(std::to_string(message.ID)))
            continue;
        message.IsRead = true;
        changed.Add(ToJson(userID, message));
    }
    Save();
    return {{"c", Counts(userID)}, {"m", changed}};
}

Json Messages::Ignore(int userID, int otherID, bool isIgnored) {
    if (isIgnored)
        _ignored[userID].insert(otherID);
    else
        _ignored[userID].erase(otherID);
    Save();
    return {{"i", Json::ListOf(_ignored[userID])}};
}

const Messages::Message& Messages::Add(int from, int to, const std::string& text, std::int64_t now) {
    const int id = _messages.empty() ? 1 : _messages.back().ID + 1;
    const auto ignored = _ignored.find(to);
    const bool isIgnored = ignored != _ignored.end() && ignored->second.contains(from);
    _messages.push_back({id, from, to, text, now, false, isIgnored});
    if (!isIgnored) _chat.Push(to, "umsg", Json::List({ToJson(to, _messages.back())}));
    return _messages.back();
}

void Messages::AnswerForVillagers(std::int64_t now) {
    constexpr std::int64_t Patience = 20;
    const Json& answers = _villagers.Answers();
    std::vector<Message> letters;
    for (Message& message : _messages) {
        if (message.IsRead || !Villagers::IsOne(message.To) || message.Time + Patience > now) continue;
        message.IsRead = true;
        letters.push_back(message);
    }
    if (letters.empty()) return;
    for (const Message& letter : letters)
        if (answers.Size() > 0)
            Add(letter.To, letter.From, answers.At(std::size_t(letter.ID) % answers.Size()).Text(), now);
    Save();
}

void Messages::Write(int from, int to, const std::string& text, int times, std::int64_t now) {
    while (times-- > 0) Add(from, to, text, now);
    Save();
}

std::string Messages::NameOf(int userID) const {
    if (Villagers::IsOne(userID)) return _villagers.NameOf(userID);
    const Account* account = _accounts.Find(userID);
    return account ? account->Name : "";
}

Json Messages::IgnoredBy(int userID) const {
    const auto ignored = _ignored.find(userID);
    return ignored == _ignored.end() ? Json::List() : Json::ListOf(ignored->second);
}

bool Messages::Sees(int userID, const Message& message) {
    return message.From == userID || (message.To == userID && !message.IsIgnored);
}

Json Messages::Counts(int userID) const {
    int total = 0;
    int unread = 0;
    for (const Message& message : _messages) {
        total += Sees(userID, message);
        unread += message.To == userID && !message.IsIgnored && !message.IsRead;
    }
    return Json::List({total, unread});
}

Json Messages::ToJson(int userID, const Message& message) const {
    const int other = message.From == userID ? message.To : message.From;
    return {
        {"ID", message.ID},        {"fID", message.From},
        {"tID", message.To},       {"un", other < FirstPlayer ? std::string(Names::OfServer) : NameOf(other)},
        {"txt", message.Text},     {"d", message.Time},
        {"r", int(message.IsRead)}};
}
