#pragma once
#include "base/Call.h"
#include "base/Files.h"
#include "base/Json.h"
#include "base/Secrets.h"
#include "base/vault/Sql.h"
#include "frame/Server.h"
#include "support/FirstMoment.h"
#include "support/OwnFolder.h"
#include "support/Riches.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <ctime>
#include <filesystem>
#include <memory>
#include <sstream>
#include <string>
#include <utility>
#include <vector>

using Values = std::vector<std::pair<std::string, std::string>>;

inline std::string Escaped(const std::string& text) {
    std::string escaped;
    char code[4];
    for (const unsigned char letter : text) {
        if (std::isalnum(letter))
            escaped += char(letter);
        else if (letter == ' ')
            escaped += '+';
        else
            escaped += (std::snprintf(code, sizeof code, "%%%02x", letter), code);
    }
    return escaped;
}

// A game server with its own data folder, which can be stopped and started again. Its time stands still
// unless the test advances it.
class ServerTest : public testing::Test {
  protected:
    ServerTest() { Start(); }

    Settings MakeSettings() const {
        Settings settings;
        settings.IsPlain = IsPlain;
        settings.IsRepeatable = true;
        settings.Time = [] { return FirstMoment; };
        settings.Data = Folder;
        settings.Pages = SOURCE_DIR "/localserver/pages";
        settings.World = World;
        settings.Cards = SOURCE_DIR "/content/cards/cards.json";
        return settings;
    }
    void Start() { Running = std::make_unique<Server>(MakeSettings()); }
    void Restart() {
        Running.reset();
        Start();
    }
    void Enrich(const std::string& userID) {
        Control("profile", Json::Parse("{\"uid\":" + userID + "," + Riches + "}"));
    }
    Json Control(const std::string& operation, const Json& wish = {}) {
        const std::string word = "Bearer " + ReadFile(Folder / "control").value_or("");
        return Json::Parse(
            Running->Answer({"POST", "/control/" + operation, "", "", wish.Print(), word}).Body);
    }

    // Lets this many heroes of the player fall in his battle.
    void Fell(const std::string& userID, int heroes) {
        constexpr std::size_t Life = 5;  // its place among the saved numbers of a unit
        Json units = Json::List();
        const Json battle = Control("profile", {{"uid", userID}})["battle"]["battle"];
        for (Json unit : battle["units"].AsItems()) {
            Json::Items numbers = std::as_const(unit)["n"].AsItems();
            if (unit["side"].Int() == 0 && heroes-- > 0) numbers[Life] = 0;
            unit["n"] = std::move(numbers);
            units.Add(std::move(unit));
        }
        Control("profile", {{"uid", userID}, {"battle", {{"battle", {{"units", units}}}}}});
    }

    // The stored record of the player.
    std::string FileOf(const std::string& userID) const { return Kept("players", userID); }
    std::string Kept(const std::string& shelf, const std::string& key) const {
        Sql file(Folder / "server.db", Sql::Access::Read);
        Statement record(file, "SELECT value FROM records WHERE shelf = ? AND key = ?");
        return record.Bind(1, shelf).Bind(2, key).Next() ? std::string(record.Text(0)) : "";
    }
    // Changes a stored record. The server must not be running.
    void Change(const std::string& shelf, const std::string& key, const Json& patch) const {
        Json value = Json::Parse(Kept(shelf, key));
        value.Patch(patch);
        const std::string text = value.Print();
        Sql file(Folder / "server.db");
        Statement record(file, "UPDATE records SET value = ? WHERE shelf = ? AND key = ?");
        record.Bind(1, text).Bind(2, shelf).Bind(3, key).Run();
    }

    const OwnFolder Folder{};
    std::filesystem::path World = SOURCE_DIR "/localserver/world";
    bool IsPlain = false;
    std::unique_ptr<Server> Running{};
};

// The fields of a record of a card, a hero or a user.
inline std::vector<std::string> Fields(const std::string& record) {
    std::vector<std::string> fields;
    std::istringstream text(record);
    for (std::string field; std::getline(text, field, '|');) fields.push_back(field);
    return fields;
}

// The cards of a saved battle that the player has to discard at the end of his turn.
inline std::string SurplusOf(const Json& battle) {
    const Json hand = battle["battle"]["player"]["hand"];
    std::string surplus;
    for (std::size_t i = 7; i < hand.Size(); ++i)
        surplus += (surplus.empty() ? "" : ",") + hand.At(i).At(0).At(0).Text();
    return surplus;
}

// A simple client: signs its requests and remembers its session.
class Player {
  public:
    Player(std::unique_ptr<Server>& server, std::string device)
        : _server(server), _device(std::move(device)) {}

    HttpReply Send(const std::string& page, const Values& values, const std::string& key,
                   const Values& form = {}) {
        HttpRequest request{form.empty() ? "GET" : "POST", "/" + page + ".php", Join(values), "", Join(form)};
        if (!key.empty()) request.Query += "&h=" + Md5(request.Query + key);
        return _server->Answer(request);
    }
    Json Register(Values values, const std::string& key = {}, const Values& form = {}) {
        const bool hasTime =
            std::ranges::any_of(values, [](const auto& value) { return value.first == "ts"; });
        values.insert(values.end(), {{"devtype", "android"}, {"devid", _device}, {"v", "1.0"}});
        if (!hasTime) values.emplace_back("ts", "1");
        const Json reply = Json::Parse(Send("register", values, key, form).Body);
        if (reply.Has("sid")) {
            UserID = reply["uid"].Text();
            SessionID = reply["sid"].Text();
            Key = reply["skey"].Text();
        }
        return reply;
    }
    // Signs up a new player with a login of the device, and gives him a name.
    Json SignUp(const std::string& name) {
        const Json reply = Register({{"a", "loginService"}, {"service", "device"}});
        EXPECT_EQ(Register({{"a", "updateCredentials"}, {"newusername", name}}, Key)["uname"].Text(), name);
        return reply;
    }
    // Sends a request without reading the reply, as if that were lost.
    HttpReply Ask(const std::string& action, const Values& more = {}, const Values& form = {}) {
        Values values{{"a", action}};
        values.insert(values.end(), more.begin(), more.end());
        if (action == "infoRefresh" && _lastArrived > 0)
            values.emplace_back("msid", std::to_string(_lastArrived));
        if (action == "infoRefresh" && _heard > 0) values.emplace_back("heard", std::to_string(_heard));
        values.insert(values.end(),
                      {{"uid", UserID}, {"sid", SessionID}, {"v", "1.0"}, {"ts", std::to_string(Time())}});
        return Send("play", values, Key, form);
    }
    Json Play(const std::string& action, const Values& more = {}, const Values& form = {}) {
        Json reply = Json::Parse(Ask(action, more, form).Body);
        if (reply.Has("msgs")) reply["msgs"] = ReadOnce(std::as_const(reply)["msgs"]);
        const Json news = std::as_const(reply)["news"];
        if (!news.IsNull() && news.At(0).Int() <= _heard) _heard = news.At(1).Int();
        return reply;
    }

    // Takes what is in a chest if `last`, the last action of a battle's reply, asks for it. Returns the last
    // action after that.
    Json OpenChest(const std::string& battle, const Json& last) {
        if (last["t"].Text() != "nacr") return last;
        const Json actions = Play("actions", {{"gameid", battle},
                                              {"aCount", "1"},
                                              {"A0t", "nacr"},
                                              {"A0blockid", last["bid"].Text()},
                                              {"A0claim", "1"}})["actions"];
        return actions.At(actions.Size() - 1);
    }

    std::string UserID{};
    std::string SessionID{};
    std::string Key{};

  private:
    static std::string Join(const Values& values) {
        std::string text;
        for (const auto& [key, value] : values)
            text += (text.empty() ? "" : "&") + key + "=" + Escaped(value);
        return text;
    }
    // The messages that are new: each is sent again until the client has confirmed it.
    Json ReadOnce(const Json& messages) {
        Json unread = Json::List();
        for (const Json& message : messages.AsItems())
            if (message["id"].Int() > _lastArrived) unread.Add(message);
        for (const Json& message : std::as_const(unread).AsItems()) _lastArrived = message["id"].Int();
        return unread;
    }
    // The device's clock, in seconds since this object was made; each call adds one.
    std::int64_t Time() { return ++_time + std::time(nullptr) - _begun; }

    std::unique_ptr<Server>& _server;
    std::string _device;
    std::int64_t _lastArrived = 0, _heard = 0;  // numbers of the last message and change that arrived
    std::int64_t _time = 1, _begun = std::time(nullptr);
};
