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

// The game server: finds the page for a request, checks the sender, and spoils replies when a test orders it.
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
    // Answers a request that came as a frame of a WebSocket.
    HttpReply AnswerFrame(const std::string& frame, const std::string& peer);
    // Tells the server its port, which the system may have chosen.
    void NotePort(int port);
    // From then on, tests can also spoil the replies and the certificate of the content server.
    void ControlContent(BundleSite& bundles, Certificate& certificate);

  private:
    class ChatConversation;
    class FrameConversation;

    bool GivesOrders(const HttpRequest& request) const;  // whether the request may use the control address
    HttpReply AnswerCall(const Call& call);
    // Runs a request only once when the client repeats it after a lost reply, and not at all when the client
    // has given it up.
    Json RunOnce(const Call& call);
    Json RunPage(const Call& call);
    struct GamePage;
    static const GamePage* FindPage(std::string_view name);
    Json Register(const Call& call);
    Json Play(const Call& call);
    Json ShowProfile(const Call& call);
    Json ShowRanking(const Call& call);
    HttpReply Retry(const Call& call);
    void Prepare(const Call& call);  // hashes passwords, which takes long, before the caller's turn
    // The names in the queue (`Turns`) to which the request's work is counted. The player's name is among
    // them only if he has signed the request.
    std::vector<std::string> SenderOf(const Call& call) const;
    void ForgetEndedSessions();  // deletes the data of sessions that have ended
    HttpReply AnswerDataPage(const std::string& name);
    HttpReply Control(const std::string& operation, const std::string& body);
    // For tests: merges `wish` without its "uid" into the record of the player "uid".
    Json ChangeProfile(const Json& wish);
    void ClearFaults();
    // The session that the request names; the signature is not checked.
    const Session* FindSession(const Call& call) const;
    const Session& CheckSession(const Call& call);  // refuses a request without a valid session
    const Session& CheckNamed(const Call& call);    // also refuses players without a name
    std::unique_ptr<Conversation> OpenChat(const HttpRequest& request, std::shared_ptr<Socket> socket);

    Turns _turns;      // requests take turns to use the members below
    Turns _passwords;  // for hashing passwords, which takes long: on a quarter of the processors
    Settings _settings;
    const std::unique_ptr<WorldParts> _parts;
    World& _world;
    // Requests to /control/ have to bring this word. Tests read it from the file "control" in the data
    // folder.
    std::string _controlWord;
    Faults _faults{};
    Replies _replies;
    Maintenance _maintenance{};
    BundleSite* _bundles = nullptr;
    Certificate* _certificate = nullptr;
};
