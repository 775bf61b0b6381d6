#pragma once
#include "base/vault/Shelf.h"

#include <cstddef>
#include <cstdint>
#include <map>
#include <set>
#include <utility>
#include <vector>

class Accounts;
class Chat;
class Villagers;
struct Call;

// Private messages between players, and whom each of them ignores.
class Messages {
  public:
    Messages(Vault& vault, const Accounts& accounts, const Villagers& villagers, Chat& chat);

    // The play request "messages".
    Json Answer(int userID, const Call& call, std::int64_t now);
    // Villagers read their letters, and write back.
    void AnswerForVillagers(std::int64_t now);
    // The same letter, so many times.
    void Write(int from, int to, const std::string& text, int times, std::int64_t now);
    // Who has written or been written to.
    std::set<int> People() const;
    // How many letters there are, and whom the player ignores: without that clients ask for none.
    Json Summary(int userID) const;

  private:
    struct Message {
        int ID = 0;
        int From = 0;
        int To = 0;
        std::string Text{};
        std::int64_t Time = 0;
        bool IsRead = false;
        bool IsIgnored = false;  // kept for the sender only
    };

    Json Page(int userID, int page, int size) const;
    Json Send(int userID, int toUserID, const std::string& text, std::int64_t now);
    Json MarkRead(int userID, const std::string& ids);
    Json Ignore(int userID, int otherID, bool isIgnored);

    std::string NameOf(int userID) const;  // empty for nobody
    Json IgnoredBy(int userID) const;
    bool Ignores(int userID, int otherID) const;
    // Puts it where it is found again.
    void Note(int id);
    // All that this player has written or been written, the oldest first.
    std::vector<const Message*> LettersOf(int userID) const;
    // What came while its reader ignored the sender counts only while the sender is ignored, and the rest
    // only while not.
    bool IsUnread(const Message& message) const;
    std::ptrdiff_t CountUnread(int from, int to) const;
    // Bytes that are kept of what this player has written within a day.
    std::size_t WrittenLately(int userID, std::int64_t now) const;
    // Of the letters that their owner has read the oldest go.
    void ClearInbox(int userID);
    // Puts it into both inboxes.
    const Message& Add(int from, int to, const std::string& text, std::int64_t now);
    static bool Sees(int userID, const Message& message);
    Json Counts(int userID) const;
    Json ToJson(int userID, const Message& message) const;

    const Accounts& _accounts;
    const Villagers& _villagers;
    Chat& _chat;
    Shelf<int, Message> _messages;
    Shelf<int, std::set<int>> _ignored;
    std::map<int, std::set<int>> _lettersOf{};             // by player; some may be gone, or another's by now
    std::set<std::pair<std::int64_t, int>> _unanswered{};  // when villagers were written, and what
};
