#pragma once
#include "base/Json.h"

#include <string>
#include <vector>

struct Call;
struct HttpReply;

// What the server does wrong on purpose, for the tests of the client. A rule is an object:
//   page, a           which requests; without them every page, every request
//   times             how often, 1 when missing
//   every             10: only each tenth of these requests
//   do                late | lost | drop | refuse | status | body | cut | error | add
//   seconds           late: how long, by the client's clock; refuse: how long the port stays closed
//   status            status: the HTTP status
//   body              body: what is sent in place of the reply; when missing, a text that is no JSON
//   code, text, show  error: "error", "errortext", "errorShow"
//   values            add: keys that are merged into the reply
//   carriedOut        1: the request takes effect and its reply is kept, but the client gets a wrong one.
//                     "late" and "add" always carry it out.
// "cut" sends half of the reply. A "lost" request has never arrived: the client sends it again, as the system
// does with lost packets.
class Faults {
  public:
    void Add(const Json& rule);
    void Clear() { _rules.clear(); }
    // The first rule for this request, or null; rules with "lost" only count for Loses. Both take one off the
    // number of requests that the rule still spoils.
    Json Take(const std::string& page, const std::string& action) { return Take(page, action, false); }
    bool Loses(const std::string& page, const std::string& action) {
        return !Take(page, action, true).IsNull();
    }

    static bool IsCarriedOut(const Json& rule);
    static HttpReply Spoil(const Json& rule, HttpReply reply);
    static HttpReply Spoil(const Json& rule, Json reply);

  private:
    Json Take(const std::string& page, const std::string& action, bool isLost);

    std::vector<Json> _rules{};
};
