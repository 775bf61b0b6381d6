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

// Private messages between players, and which players each of them ignores.
class Messages {
  public:
    Messages(Vault& vault, const Accounts& accounts, const Villagers& villagers, Chat& chat);

    // The play request "messages".
    Json Answer(int userID, const Call& call, std::int64_t now);
    // Villagers read messages after 20 seconds, and answer unless the player has 50 unread messages from the
    // same villager. Each call is for up to 50 messages of one player.
    void AnswerForVillagers(std::int64_t now);
    // Writes the same message `times` times.
    void Write(int from, int to, const std::string& text, int times, std::int64_t now);
    // Ids of all players who have written or got a message.
    std::set<int> People() const;
    // How many messages the player has, how many of them are unread, and whom he ignores.
    Json Summary(int userID) const;

  private:
    struct Message {
        int ID = 0;
        int From = 0;
        int To = 0;
        std::string Text{};
        std::int64_t Time = 0;
        bool IsRead = false;
        bool IsIgnored = false;  // the receiver ignored the sender: only the sender sees the message
    };

    Json Page(int userID, int page, int size) const;
    Json Send(int userID, int toUserID, const std::string& text, std::int64_t now);
    Json MarkRead(int userID, const std::string& ids);
    Json Ignore(int userID, int otherID, bool isIgnored);

    std::string NameOf(int userID) const;  // empty for an unknown id or a player without a name
    Json IgnoredBy(int userID) const;
    bool Ignores(int userID, int otherID) const;
    // Adds the message to `_lettersOf` and, if a villager has to answer it, to `_unanswered`.
    void Note(int id);
    // All messages from and to this player, the oldest first.
    std::vector<const Message*> LettersOf(int userID) const;
    // Whether the message is unread and counts for the limit of 50 from one sender to one receiver. While the
    // receiver ignores the sender, only messages that came while he did so count; otherwise only the others.
    bool IsUnread(const Message& message) const;
    std::ptrdiff_t CountUnread(int from, int to) const;
    // Bytes of the stored messages that this player has written within a day.
    std::size_t WrittenLately(int userID, std::int64_t now) const;
    // Deletes the oldest messages to the player that he has read or that were ignored, down to 200 of each.
    void ClearInbox(int userID);
    // Stores a message, and sends it to a receiver who is connected and does not ignore the sender.
    const Message& Add(int from, int to, const std::string& text, std::int64_t now);
    static bool Sees(int userID, const Message& message);
    Json Counts(int userID) const;
    Json ToJson(int userID, const Message& message) const;

    const Accounts& _accounts;
    const Villagers& _villagers;
    Chat& _chat;
    Shelf<int, Message> _messages;
    Shelf<int, std::set<int>> _ignored;
    // Ids of messages by player; some may be deleted, or belong to other players by now.
    std::map<int, std::set<int>> _lettersOf{};
    // Time and id of messages to villagers that wait for an answer.
    std::set<std::pair<std::int64_t, int>> _unanswered{};
};
