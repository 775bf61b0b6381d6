#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <string>

class Json;
struct Call;

// The last replies to requests that carry a number ("netID"), for clients that have not received them. The
// numbers restart with every run of a client, so a reply is kept for a minute and never beyond a login.
class Replies {
  public:
    void Keep(int userID, const Call& call, const Json& reply, std::int64_t now);
    // For the page "retry".
    std::optional<std::string> Find(int userID, const std::string& number, std::int64_t now) const;
    // The reply to this very request, when the client sends it once more because the first answer was lost:
    // it must not take effect twice.
    std::optional<std::string> FindRepeated(int userID, const Call& call, std::int64_t now) const;
    void Forget(int userID) { _replies.erase(userID); }
    // The client has started anew: what it asks from now on is no repetition.
    void StartRun(int userID);

  private:
    struct Reply {
        std::string Request{};
        std::string Body{};
        std::int64_t Time = 0;
        bool MayRepeat = true;
    };
    std::map<int, std::map<std::string, Reply>> _replies{};
};
