#pragma once
#include "engine/core/Component.h"

#include <string>

namespace engine {
struct HttpReply;
}

// Asks a server for one page, the way the game does or over a connection of its own, and logs the answer.
// Shows whether the server doesn't answer, or the client doesn't ask.
class TestHTTP : public engine::Component {
  public:
    std::string URL{};  // host and path; see DevelopmentServer

    std::string MakeURL(bool secure) const;
    void ClickTest_HTTPClient(bool secure);
    void ClickTest_WebRequest(bool secure);

  private:
    bool MaySend(const std::string& address) const;
    engine::Routine DoSendWebRequest(std::string address);
    static void LogReply(const engine::HttpReply& reply);
};
