/*
 * Compares a local server that holds many players with one that holds few, by the time each takes
 * to answer the same requests. The server object is called directly, with no network between. Each
 * registration leaves the new player's key and session behind, and the calls that follow are made
 * in that player's name, so registering must come first.
 */
#include "base/Json.h"
#include "base/Secrets.h"
#include "frame/Server.h"
#include "support/Measure.h"
#include "support/OwnFolder.h"

#include <cstdlib>
#include <string>

namespace {

// A server with a given number of generated players, each of whom has played.
class Crowd {
  public:
    explicit Crowd(int players) : _server(MakeSettings()) {
        for (int i = 0; i < players; ++i) {
            Register();
            Play("fullinfo");
            Fight();
        }
    }

    // Real players have a password. The players that only fill the server have none, since hashing a password
    // is slow on purpose.
    void Register(const std::string& password = {}) {
        // The counter makes each name unique within the crowd: 100000, then 100001.
        const std::string name = std::to_string(100'000 + _registered++);
        const Json reply =
            Ask("register", "a=initial&devid=bench&trt=1&newusername=B" + name + "&newemail=B" + name +
                                "%40example.org&newpassword=" + password);
        _key = reply["skey"].Text();
        _session = "&uid=" + reply["uid"].Text() + "&seskey=" + reply["sid"].Text();
    }
    Json Play(const std::string& what) { return Ask("play", "a=" + what + _session); }
    void Fight() {
        // Both later calls need the new battle's ID. The last one cancels the battle, so repeated
        // calls do not pile up running ones.
        const std::string battle = Play("newgame&area=6&deckID=1")["game"]["ID"].Text();
        Play("actions&A0t=eti&aCount=1&gameid=" + battle);
        Play("cancelgame&gameid=" + battle);
    }

  private:
    Settings MakeSettings() const {
        Settings settings;
        settings.Data = _folder;
        settings.Pages = SOURCE_DIR "/localserver/pages";
        settings.World = SOURCE_DIR "/localserver/world";
        settings.Cards = SOURCE_DIR "/content/cards/cards.json";
        return settings;
    }
    Json Ask(const std::string& page, const std::string& query) {
        HttpRequest request{"GET", "/" + page + ".php", query, "", ""};
        // The hash covers the query as it was before h is added, followed by the key. The first
        // registration has no key yet and goes without.
        if (!_key.empty()) request.Query += "&h=" + Md5(query + _key);
        Json reply = Json::Parse(_server.Answer(request).Body);
        if (reply.Has("error")) {
            std::fprintf(stderr, "%s: %s\n", page.c_str(), reply["errortext"].Text().c_str());
            std::abort();
        }
        return reply;
    }

    // Stands before _server, whose settings are made from it, and is therefore also destroyed
    // after it.
    const OwnFolder _folder{};
    Server _server;
    int _registered = 0;
    std::string _key{}, _session{};
};

const bench::Measurement Players("400 players of the local server, in times of 10", [] {
    Crowd many(bench::Times(400)), few(bench::Times(10));
    const auto compare = [&](const char* name, const auto& ask) {
        bench::PrintRatio(
            name, [&] { ask(many); }, [&] { ask(few); }, {.Rounds = 200, .Goal = 1.2});
    };
    compare("all about a player", [](Crowd& crowd) { crowd.Play("fullinfo"); });
    compare("the news of a minute", [](Crowd& crowd) { crowd.Play("infoRefresh"); });
    compare("a battle of one turn", [](Crowd& crowd) { crowd.Fight(); });
    // Comes last, since each call adds a player and would change the sizes compared above.
    compare("a new player", [](Crowd& crowd) { crowd.Register("attic"); });
});

}  // namespace
