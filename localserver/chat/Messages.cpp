/*
 * Serves the play request "messages" and writes the villagers' replies. Letters and ignore lists
 * live on two shelves, while `_lettersOf` and `_unanswered` are indexes in memory, filled by Note.
 * An index entry may be stale, so LettersOf and AnswerForVillagers look each id up on the shelf
 * again. A letter is one record shared by both sides, and Sees decides who is shown it. Send
 * checks its limits, makes room with ClearInbox and stores through Add, which also notes the
 * letter and pushes it to the receiver.
 */
#include "chat/Messages.h"

#include "accounts/Accounts.h"
#include "base/Calendar.h"
#include "base/Call.h"
#include "base/Letters.h"
#include "base/Names.h"
#include "chat/Chat.h"
#include "state/Villagers.h"

#include <algorithm>
#include <cstdlib>
#include <ranges>
#include <sstream>
#include <utility>

namespace {

constexpr int FirstPlayer = 1000;         // lower ids are the server's own
constexpr std::size_t LongestText = 300;  // letters of a message
constexpr int LongestPage = 20;
constexpr std::size_t MostRead = 200;  // read messages kept for a player, and as many ignored ones
constexpr int MostUnread = 50;         // from one sender, so that messages from others stay in sight
// Bytes that one player can write within a day: enough for 20 short messages to each of 60 players.
constexpr std::size_t MostWritten = 512 << 10;
constexpr std::size_t MostIgnored = 500;

}  // namespace

Messages::Messages(Vault& vault, const Accounts& accounts, const Villagers& villagers, Chat& chat)
    : _accounts(accounts),
      _villagers(villagers),
      _chat(chat),
      _messages(
          vault, "letters",
          [](const int& id, const Json& kept) {
              return Message{id,
                             int(kept["from"].Int()),
                             int(kept["to"].Int()),
                             kept["text"].Text(),
                             kept["time"].Int(),
                             kept["read"].Int() == 1,
                             kept["ignored"].Int() == 1};
          },
          [](const Message& message) {
              return Json{{"from", message.From}, {"to", message.To},       {"text", message.Text},
                          {"time", message.Time}, {"read", message.IsRead}, {"ignored", message.IsIgnored}};
          }),
      _ignored(
          vault, "ignored",
          [](const int&, const Json& kept) {
              std::set<int> others;
              for (const Json& other : kept.AsItems()) others.insert(int(other.Int()));
              return others;
          },
          [](const std::set<int>& others) { return Json::ListOf(others); }) {
    // The indexes are not stored, so they are rebuilt here. Ids that the shelf reports as taken
    // back are noted anew, since ClearInbox and AnswerForVillagers drop ids from the indexes.
    for (const auto& [id, message] : _messages.All()) Note(id);
    _messages.WhenTakenBack([this](int id) { Note(id); });
}

void Messages::Note(int id) {
    const Message* message = std::as_const(_messages).Find(id);
    if (!message) return;
    for (const int userID : {message->From, message->To}) _lettersOf[userID].insert(id);
    // Letters already read are left out, so that villagers do not answer them again after a
    // restart.
    if (!message->IsRead && Villagers::IsOne(message->To)) _unanswered.emplace(message->Time, id);
}

std::set<int> Messages::People() const {
    std::set<int> people;
    for (const auto& [id, message] : _messages.All()) people.insert({message.From, message.To});
    return people;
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
    size = std::clamp(size, 1, LongestPage);
    // In 64 bits, since a huge page number times 20 would overflow an int. Page 1 of size 5 starts
    // at 5 and takes places 5 to 9; a page past the end is an empty list.
    const std::int64_t first = std::int64_t(std::max(page, 0)) * size;
    std::int64_t index = 0;
    for (const Message* message : LettersOf(userID) | std::views::reverse) {
        if (!Sees(userID, *message)) continue;
        if (index >= first && index < first + size) section["m"].Add(ToJson(userID, *message));
        ++index;
    }
    return section;
}

Json Messages::Send(int userID, int toUserID, const std::string& text, std::int64_t now) {
    if (NameOf(toUserID).empty() || toUserID == userID)
        throw Refusal("MESSAGE", "This player cannot be written to.");
    if (!Letters::AreAtMost(LongestText, text) || Names::Tidy(text).empty())
        throw Refusal("MESSAGE", "This message is empty or too long.");
    if (Ignores(userID, toUserID))
        throw Refusal("MESSAGE",
                      "You ignore this player. To write to him, tap \"Ignore\" in his profile again.");
    if (CountUnread(userID, toUserID) >= MostUnread)
        throw Refusal("MESSAGE",
                      "This player has not read your last letters yet. Wait before you write more.");
    if (WrittenLately(userID, now) + text.size() > MostWritten)
        throw Refusal("MESSAGE", "You have written too many letters today. Go on tomorrow.");
    std::string written = text;
    // Compared as unsigned, since bytes of letters beyond ASCII would be negative as signed chars
    // and turn into spaces.
    std::ranges::replace_if(
        written, [](unsigned char letter) { return letter < ' ' && letter != '\n'; }, ' ');
    // Done before Add, so the new message is not weighed; ignored ones can thus number 201 until
    // the next clearing.
    ClearInbox(toUserID);
    const Message& message = Add(userID, toUserID, written, now);
    return {{"c", Counts(userID)}, {"m", Json::List({ToJson(userID, message)})}};
}

// Ids are compared as text, so nothing has to be parsed: "12,x,12" names message 12 once, and "x"
// matches nothing. Messages that were read before are listed in the reply too.
Json Messages::MarkRead(int userID, const std::string& ids) {
    std::set<std::string> named;  // the ids in the request, each once
    std::istringstream list(ids);
    for (std::string id; std::getline(list, id, ',');) named.insert(id);
    Json changed = Json::List();
    for (const Message* message : LettersOf(userID)) {
        if (message->To != userID || message->IsIgnored || !named.contains(std::to_string(message->ID)))
            continue;
        _messages.Open(message->ID)->IsRead = true;
        changed.Add(ToJson(userID, *message));
    }
    return {{"c", Counts(userID)}, {"m", changed}};
}

// Affects only messages that come from now on, as those stored keep the mark that Add gave them.
Json Messages::Ignore(int userID, int otherID, bool isIgnored) {
    std::set<int>* ignored = _ignored.Open(userID);
    if (!ignored) ignored = &_ignored.Put(userID, {});
    if (isIgnored && ignored->size() >= MostIgnored && !ignored->contains(otherID))
        throw Refusal("MESSAGE", "You ignore too many players. Stop ignoring one of them first.");
    if (isIgnored)
        ignored->insert(otherID);
    else
        ignored->erase(otherID);
    return {{"i", Json::ListOf(*ignored)}};
}

// The ignore mark is settled here and stays, whatever the receiver changes later. The id is one
// above the highest stored, so it can be given out again once the top message is gone.
const Messages::Message& Messages::Add(int from, int to, const std::string& text, std::int64_t now) {
    const int id = _messages.All().empty() ? 1 : _messages.All().rbegin()->first + 1;
    const bool isIgnored = Ignores(to, from);
    const Message& message = _messages.Put(id, {id, from, to, text, now, false, isIgnored});
    Note(id);
    if (!isIgnored) _chat.Push(to, "umsg", Json::List({ToJson(to, message)}));
    return message;
}

// Say 50 unread letters have come and the receiver then ignores the sender: their mark differs
// from the present state, so the count falls to 0 and 50 more can come in as ignored. When he
// stops ignoring, the first 50 count again.
bool Messages::IsUnread(const Message& message) const {
    return !message.IsRead && message.IsIgnored == Ignores(message.To, message.From);
}

std::ptrdiff_t Messages::CountUnread(int from, int to) const {
    return std::ranges::count_if(
        LettersOf(to), [&](const Message* message) { return message->From == from && IsUnread(*message); });
}

std::size_t Messages::WrittenLately(int userID, std::int64_t now) const {
    // A text of 100 bytes counts as 400, so about 1310 such messages fit into the 524288 bytes of
    // a day.
    constexpr std::size_t OfEach = 300;  // bytes that each message takes besides its text
    std::size_t bytes = 0;
    for (const Message* message : LettersOf(userID))
        if (message->From == userID && std::abs(now - message->Time) < Calendar::Day.Length)
            bytes += message->Text.size() + OfEach;
    return bytes;
}

// Unread messages that were not ignored stay. The sender loses a deleted message too, since both
// sides share the record.
void Messages::ClearInbox(int userID) {
    std::vector<const Message*> read, ignored;  // the two lists have limits of their own
    for (const Message* message : LettersOf(userID))
        if (message->To == userID && (message->IsRead || message->IsIgnored))
            (message->IsIgnored ? ignored : read).push_back(message);
    for (const auto& letters : {read, ignored})
        for (std::size_t place = 0; place + MostRead < letters.size(); ++place) {
            const auto [id, from] = std::pair(letters[place]->ID, letters[place]->From);
            for (const int player : {from, userID}) _lettersOf[player].erase(id);
            _messages.Remove(id);
        }
}

// Ids ascend in the set, which gives the order by age. The pointers lead into the shelf, so they
// must not be used after their message is removed.
std::vector<const Messages::Message*> Messages::LettersOf(int userID) const {
    std::vector<const Message*> letters;
    const auto known = _lettersOf.find(userID);
    if (known == _lettersOf.end()) return letters;
    for (const int id : known->second)
        if (const Message* message = _messages.Find(id);
            message && (message->From == userID || message->To == userID))
            letters.push_back(message);
    return letters;
}

// Takes the sender of the first due letter; due letters of other players stay queued for a later
// call.
void Messages::AnswerForVillagers(std::int64_t now) {
    constexpr std::int64_t Patience = 20;   // seconds until villagers answer
    constexpr std::size_t MostAtOnce = 50;  // messages of one player; more would hold up other requests
    std::vector<Message> letters;
    // The set is sorted by time, so the first letter that is not yet due ends the search; one
    // written at 100 is due at 120.
    for (auto next = _unanswered.begin();
         next != _unanswered.end() && next->first + Patience <= now && letters.size() < MostAtOnce;) {
        const Message* message = std::as_const(_messages).Find(next->second);
        // The time must match too, as the id may belong to a newer message by now.
        const bool waits =
            message && message->Time == next->first && !message->IsRead && Villagers::IsOne(message->To);
        if (waits && !letters.empty() && message->From != letters.front().From) {
            ++next;
            continue;
        }
        if (waits) letters.push_back(*message);
        next = _unanswered.erase(next);
    }
    if (letters.empty()) return;
    const int player = letters.front().From;
    ClearInbox(player);
    std::map<int, int> unread;  // the player's unread messages by their sender
    for (const Message* message : LettersOf(player))
        if (message->To == player) unread[message->From] += IsUnread(*message);
    const Json& answers = _villagers.Answers();
    for (const Message& letter : letters) {
        _messages.Open(letter.ID)->IsRead = true;
        // The size check also guards the modulo below. With 49 unread, one more reply is written
        // and the next is not, though its letter is still marked read. Letter 17 with 5 answers
        // gets the one at place 2.
        if (answers.Size() > 0 && unread[letter.To]++ < MostUnread)
            Add(letter.To, player, answers.At(std::size_t(letter.ID) % answers.Size()).Text(), now);
    }
}

// Skips the limits and the clearing of Send; a count of 0 or less writes nothing.
void Messages::Write(int from, int to, const std::string& text, int times, std::int64_t now) {
    while (times-- > 0) Add(from, to, text, now);
}

std::string Messages::NameOf(int userID) const {
    if (Villagers::IsOne(userID)) return _villagers.NameOf(userID);
    const Account* account = _accounts.Find(userID);
    return account ? account->Name : "";
}

bool Messages::Ignores(int userID, int otherID) const {
    const std::set<int>* ignored = _ignored.Find(userID);
    return ignored && ignored->contains(otherID);
}

Json Messages::IgnoredBy(int userID) const {
    const std::set<int>* ignored = _ignored.Find(userID);
    return ignored ? Json::ListOf(*ignored) : Json::List();
}

// The sender sees an ignored message like any other, still unread, since MarkRead passes over it.
bool Messages::Sees(int userID, const Message& message) {
    return message.From == userID || (message.To == userID && !message.IsIgnored);
}

// Goes by the mark of each message alone, unlike IsUnread, which also asks whether the receiver
// ignores the sender now.
Json Messages::Counts(int userID) const {
    int total = 0;
    int unread = 0;
    for (const Message* message : LettersOf(userID)) {
        total += Sees(userID, *message);
        unread += message->To == userID && !message->IsIgnored && !message->IsRead;
    }
    return Json::List({total, unread});
}

// "un" names the other side, so it depends on the reader: of a message from 1001 to 1002, player
// 1001 gets the name of 1002.
Json Messages::ToJson(int userID, const Message& message) const {
    const int other = message.From == userID ? message.To : message.From;
    return {
        {"ID", message.ID},        {"fID", message.From},
        {"tID", message.To},       {"un", other < FirstPlayer ? std::string(Names::OfServer) : NameOf(other)},
        {"txt", message.Text},     {"d", message.Time},
        {"r", int(message.IsRead)}};
}
