#pragma once
#include "base/Files.h"

#include <cstdint>
#include <map>
#include <set>
#include <vector>

class Accounts;
class Chat;
struct Call;

// Private messages between players, and whom each of them ignores.
class Messages {
  public:
    Messages(Document document, Accounts& accounts, Chat& chat);

    // The play request "messages".
    Json Answer(int userID, const Call& call, std::int64_t now);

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

    Message& Add(int from, int to, const std::string& text, std::int64_t now);
    static bool Sees(int userID, const Message& message);
    Json Counts(int userID) const;
    Json ToJson(int userID, const Message& message) const;
    void Save();

    Document _document;
    Accounts& _accounts;
    Chat& _chat;
    std::vector<Message> _messages{};
    std::map<int, std::set<int>> _ignored{};
};
