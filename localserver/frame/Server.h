#pragma once
#include "base/Site.h"
#include "base/Turns.h"
#include "frame/Maintenance.h"
#include "frame/Replies.h"
#include "frame/Settings.h"
#include "net/Faults.h"

#include <memory>
#include <string>
#include <vector>

class BundleSite;
class Certificate;
struct World;
struct WorldParts;

// The game server: finds the page for a request, checks who asks, and spoils answers on demand.
//   /<page>.php: the table in Server.cpp, and /retry.php /logStats.php /logError.php
//   /data/<page>.json, /data/images/<name>.png      /status/<environment>/serverstatus.json
//   /chat (WebSocket)      /control/<operation>, for tests      /tools/<page>, for developers
class Server : public Site {
  public:
    explicit Server(const Settings& settings);
    ~Server() override;

    std::size_t LongestBody(const HttpRequest& request) const override;
    HttpReply Answer(const HttpRequest& request) override;
    std::unique_ptr<Conversation> Open(const HttpRequest& request, std::shared_ptr<Socket> socket) override;
    // One request that came as a frame; the reply goes back the same way.
    HttpReply AnswerFrame(const std::string& frame, const std::string& peer);
    // Where clients find it, if the system has chosen the port.
    void NotePort(int port);
    // The content server takes its faults from the control address too.
    void ControlContent(BundleSite& bundles, Certificate& certificate);

  private:
    class ChatConversation;
    class FrameConversation;

    bool GivesOrders(const HttpRequest& request) const;  // to the control address
    HttpReply AnswerCall(const Call& call);
    // A request that the client repeats, because it has missed the reply, takes effect once; one that it has
    // given up takes none.
    Json RunOnce(const Call& call);
    Json RunPage(const Call& call);
    struct GamePage;
    static const GamePage* FindPage(std::string_view name);
    Json Register(const Call& call);
    Json Play(const Call& call);
    Json ShowProfile(const Call& call);
    Json ShowRanking(const Call& call);
    HttpReply Retry(const Call& call);
    void Prepare(const Call& call);  // what takes long, before the caller's turn
    // Who sends it, for the turns: a player only if it is signed.
    std::vector<std::string> SenderOf(const Call& call) const;
    void ForgetEndedSessions();  // what belongs to them goes with them
    HttpReply AnswerDataPage(const std::string& name);
    HttpReply Control(const std::string& operation, const std::string& body);
    // What a player owns, for tests: {"uid", ...}. The rest is merged into it.
    Json ChangeProfile(const Json& wish);
    void ClearFaults();
    const Session* FindSession(const Call& call) const;  // that the request names; anybody can
    const Session& CheckSession(const Call& call);       // refuses a request without one
    const Session& CheckNamed(const Call& call);         // ... and one of a player without a name
    std::unique_ptr<Conversation> OpenChat(const HttpRequest& request, std::shared_ptr<Socket> socket);

    Turns _turns;      // at all that follows
    Turns _passwords;  // which take long, and leave the other processors to those who play
    Settings _settings;
    const std::unique_ptr<WorldParts> _parts;
    World& _world;
    std::string _controlWord;  // in the file "control" of the folder: who cannot read it gives no orders
    Faults _faults{};
    Replies _replies;
    Maintenance _maintenance{};
    BundleSite* _bundles = nullptr;
    Certificate* _certificate = nullptr;
};
