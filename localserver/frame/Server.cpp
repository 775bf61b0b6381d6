/*
 * Turns a request into a reply, whether it comes over HTTP or as a frame of a WebSocket. Passwords
 * are hashed first; then the request waits for its turn, and while it holds that it may use the
 * world, the kept replies and the faults. A page request passes from AnswerCall through RunOnce,
 * which looks for a settled order, to RunPage, which runs the page from the table and turns
 * exceptions into error replies. Planned faults are applied last, to the finished reply. The chat
 * keeps a conversation for each socket, which takes a turn of its own for each message.
 */
#include "frame/Server.h"

#include "accounts/Register.h"
#include "base/Calendar.h"
#include "base/Call.h"
#include "base/Files.h"
#include "base/Secrets.h"
#include "bundles/BundleSite.h"
#include "frame/Plain.h"
#include "frame/PlayPages.h"
#include "frame/WorldParts.h"
#include "net/Certificate.h"
#include "people/ClanNews.h"
#include "people/People.h"
#include "people/PeopleRecords.h"
#include "people/Ranking.h"
#include "people/Village.h"
#include "people/VillagerControl.h"
#include "play/Battles.h"
#include "play/Events.h"
#include "tools/ToolPages.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <iterator>
#include <thread>

namespace {

// Changes the text only if the prefix is there, so Answer can try one prefix after the other on
// the same path. "/control/fault" becomes "fault", the name of the operation.
bool TakePrefix(std::string& text, std::string_view prefix) {
    if (!text.starts_with(prefix)) return false;
    text.erase(0, prefix.size());
    return true;
}

bool TakeSuffix(std::string& text, std::string_view suffix) {
    if (!text.ends_with(suffix)) return false;
    text.resize(text.size() - suffix.size());
    return true;
}

HttpReply Refused(int status, const char* text) {
    HttpReply reply;
    reply.Status = status;
    reply.Type = "text/plain";
    reply.Body = text;
    return reply;
}
HttpReply Lost() {
    HttpReply reply;
    reply.IsLost = true;
    return reply;
}
HttpReply NotFound() { return Refused(404, "not found"); }
HttpReply Forbidden() { return Refused(403, "the word of the file \"control\" is missing"); }

HttpReply Reply(std::string body) {
    HttpReply reply;
    reply.Body = std::move(body);
    return reply;
}

// Callers wait longer if they have lately caused more seconds of work than this. A player's requests cause
// less; the limit for passwords is the work of about ten sign-ins.
constexpr double Much = 0.05, MuchForPasswords = 0.25;

// The names under which a caller waits in the queue (`Turns`): the player's, and his network address, which
// others may share.
std::vector<std::string> NamesOf(int userID, const std::string& address) {
    // User 7 gives "player 7" and his address. With 0 or a negative number, the first name is
    // "strangers at" and the address, so all unknown callers from one address wait under the same
    // two names.
    return {userID > 0 ? "player " + std::to_string(userID) : "strangers at " + address, address};
}

}  // namespace

// The pages that players ask for as /<name>.php or in a frame.
struct Server::GamePage {
    std::string_view Name;
    Json (Server::*Answer)(const Call&);
    bool Changes = false;  // whether the page changes stored data
};

const Server::GamePage* Server::FindPage(std::string_view name) {
    // Static, because FindPage returns a pointer into the table that is used after it has
    // returned.
    static constexpr GamePage Pages[] = {
        {"register", &Server::Register, true},
        {"play", &Server::Play, true},  // its own table is in PlayPages.cpp
        {"objectInfo", &Server::ShowProfile},
        {"rankList", &Server::ShowRanking},
    };
    const auto page = std::ranges::find(Pages, name, &GamePage::Name);
    return page == std::end(Pages) ? nullptr : page;
}

// Members are initialised in the order of their declaration: `_parts` has to stand before
// `_world`, which refers to something inside it, and `_world` before `_replies`, which reads its
// clock. The number of password turns is rounded down but is at least 1: 8 processors give 2, and
// 2 processors give 1, as does a count of 0, which the library returns if it doesn't know.
Server::Server(const Settings& settings)
    : _turns(Much),
      _passwords(MuchForPasswords, std::max(1, int(std::thread::hardware_concurrency()) / 4)),
      _settings(settings),
      _parts(std::make_unique<WorldParts>(settings)),
      _world(_parts->World),
      _controlWord(RandomHex(16)),
      _replies(_world.Clock.Now()) {
    // The word is drawn anew at each start and replaces the one in the file, so tests have to read
    // the file after the server has started.
    WriteFile(settings.Data / "control", _controlWord);
    _world.Chat->NameOf = [this](int userID) { return People::NameOf(_world, userID); };
    for (const auto& [userID, account] : _world.Accounts->All()) {
        if (account.Name.empty())
            _world.Clans->Leave(userID);  // a clan's list cannot show players without a name
        // Comes after the player may have left his clan, so that it already finds the corrected
        // list.
        ClanNews::SetChannels(_world, userID);
    }
}

// Defined here because the header only declares WorldParts, and a unique_ptr can delete only a
// complete type.
Server::~Server() = default;

// Takes a turn of `_passwords` first and a short one of `_turns` within it. Nothing here may take
// them the other way round, or two requests could wait for each other for ever. The password turn
// ends when this returns, before the caller waits for its own turn.
void Server::Prepare(const Call& call) {
    if (call.Page != "register") return;
    if (!call.Has("password") && !call.Has("newpassword")) return PreparePasswords({}, {});
    // If many players sign up from a network address, a player who signs in from there goes before them.
    const std::string name = call.Text("a") == "registerNewDevice"
                                 ? "sign-in " + call.Peer + " " + Accounts::PlainEmail(call.Text("email"))
                                 : "sign-ups at " + call.Peer;
    // A sign-in has the address and the e-mail address in its name, so sign-ins for different
    // accounts from one place queue separately. The second name, the address, is still common to
    // them.
    Turns::Turn turn(_passwords, {name, call.Peer});
    std::vector<Password> passwords;
    {
        // The block ends this turn before the hashing starts; otherwise all other requests would
        // wait for the hashes.
        const Turns::Turn question(_turns);
        passwords = PasswordsOf(*_world.Accounts, call);
    }
    PreparePasswords(passwords, [&] { turn.LetOthersGo(); });
}

// Looks into the accounts, so the caller must already hold a turn. If no session is found or the
// signature doesn't fit, the number is 0 and the work counts for the strangers at the address.
std::vector<std::string> Server::SenderOf(const Call& call) const {
    const Session* session = FindSession(call);
    return NamesOf(session && session->HasSent(call) ? session->UserID : 0, call.Peer);
}

// Needs no turn: the word doesn't change after the constructor.
bool Server::GivesOrders(const HttpRequest& request) const {
    return IsSameSecret(request.Authorization, "Bearer " + _controlWord);
}

std::size_t Server::LongestBody(const HttpRequest& request) const {
    // Players send forms of a few kilobytes, and a trace with the report of an error.
    constexpr std::size_t OfAnybody = 128 << 10, OfDevelopers = 8 << 20;
    // Asked without a turn, so this may look only at the settings and the control word, not at the
    // world.
    const bool isKnown = GivesOrders(request) || ToolPages::MayUpload(_settings, request.Authorization);
    return isKnown ? OfDevelopers : OfAnybody;
}

HttpReply Server::Answer(const HttpRequest& request) {
    // Long forms are read before the turn begins, so that other requests don't wait.
    Call call = request.Path.ends_with(".php") ? Call::FromHttp(request) : Call{.Peer = request.Peer};
    if (_settings.IsPlain) Plain::Understand(call);
    // Has to come before the turn: Prepare waits for turns itself, and a request that already held
    // one would wait for itself.
    Prepare(call);
    // The request queues under the number that it claims, since checking the signature already
    // needs a turn. The next line then counts the work for the sender who is proven.
    Turns::Turn turn(_turns, NamesOf(call.Int("uid"), call.Peer));
    turn.BelongsTo(SenderOf(call));
    // Requests with the control word are exempt, so that a test can still clear a fault that loses
    // replies.
    if (!GivesOrders(request) && _faults.Loses(call.Page, call.Text("a"))) return Lost();
    std::string path = request.Path;
    if (TakeSuffix(path, "/serverstatus.json")) return Reply(_maintenance.Status().Print());
    if (TakePrefix(path, "/control/")) {
        if (!GivesOrders(request)) return Forbidden();
        HttpReply reply;
        // The whole operation is one transaction, so the branches of Control that change stored
        // data need none of their own.
        _world.Vault->Transact([&] { reply = Control(path, request.Body); });
        return reply;
    }
    if (TakePrefix(path, "/data/")) return AnswerDataPage(path);
    if (TakePrefix(path, "/tools/")) return ToolPages::Answer(_world, _settings, path, request);
    if (!path.ends_with(".php")) return NotFound();

    // Doesn't pass through AnswerCall: a client can ask for a lost reply even during maintenance,
    // and the question doesn't appear among the journal's requests.
    if (call.Page == "retry") return Retry(call);
    // These two pages are not in the table. After the note in the journal, RunPage finds no page
    // for them and normally answers with just "t" and "gt".
    if (call.Page == "logStats") _world.Journal->AddStatistics(call);
    if (call.Page == "logError") _world.Journal->AddError(call);
    return AnswerCall(call);
}

HttpReply Server::AnswerFrame(const std::string& frame, const std::string& peer) {
    Call call = Call::FromFrame(frame, peer);
    if (_settings.IsPlain) Plain::Understand(call);
    Prepare(call);
    Turns::Turn turn(_turns, NamesOf(call.Int("uid"), call.Peer));
    turn.BelongsTo(SenderOf(call));
    // A frame has no path, only a page name. One that isn't in the table is taken for a data page:
    // "rules" becomes "rules.json".
    HttpReply answer = FindPage(call.Page) ? AnswerCall(call) : AnswerDataPage(call.Page + ".json");
    // Frames on one socket have nothing that pairs an answer with its question, so the client's
    // own number goes back with it.
    Json reply{{"rpID", call.Int("rpID")}};
    reply.Merge(Json::Parse(answer.Body));
    answer.Body = reply.Print();
    return answer;
}

HttpReply Server::AnswerCall(const Call& call) {
    const std::int64_t now = _world.Clock.Now();
    // Returns before a fault is taken or the request is noted, so a planned fault is still there
    // when maintenance ends.
    if (_maintenance.IsDown(now)) {
        Json status = _maintenance.Status();
        status.Merge({{"t", now}, {"gt", 0.0}});
        return Reply(status.Print());
    }
    const Json fault = _faults.Take(call.Page, call.Text("a"));
    // A fault can also keep the page from running. The journal records which it was, and the reply
    // then has just the time and a duration of 0.
    const bool isCarriedOut = Faults::IsCarriedOut(fault);
    _world.Journal->AddRequest(call, isCarriedOut);
    Json reply = isCarriedOut ? RunOnce(call) : Json{{"t", now}, {"gt", 0.0}};
    // Translated before the fault is applied, so that the fault spoils what the client would
    // really have got.
    if (_settings.IsPlain) reply = Plain::Say(call, reply);
    return Faults::Spoil(fault, std::move(reply));
}

// Only signed orders of the page "play" with a "netID" take part; the rest go straight to RunPage.
// The signature is checked first, so that a reply is stored for a player only if the order is his.
Json Server::RunOnce(const Call& call) {
    const bool isKept = call.Page == "play" && call.Has("netID") && !_settings.IsPlain;
    const Session* session = isKept ? FindSession(call) : nullptr;
    if (!session || !session->HasSent(call)) return RunPage(call);
    // Copied because the page may change the accounts, into which `session` points; nothing after
    // RunPage should need the pointer.
    const int userID = session->UserID;
    if (const auto reply = _replies.FindSettled(*session, call, _world.Clock.Now()))
        return Json::Parse(*reply);
    Json reply = RunPage(call);
    // RunPage turns exceptions into replies, so refusals and failures are handed over as well, and
    // a repeated order can get the same error again.
    _replies.Keep(userID, call, reply, _world.Clock.Now());
    return reply;
}

Json Server::RunPage(const Call& call) {
    // A steady clock, since a test may move the game's clock forward while "gt" has to be real
    // time.
    const auto start = std::chrono::steady_clock::now();
    Json reply = Json::Object();
    try {
        // Stands inside the `try`, so that a failure here also becomes an error reply.
        Village::Wake(_world);
        if (const GamePage* page = FindPage(call.Page)) {
            const auto answer = [&] { reply = (this->*page->Answer)(call); };
            // A page without the mark `Changes` runs outside a transaction. A new page that stores
            // something needs the mark in the table.
            page->Changes ? _world.Vault->Transact(answer) : answer();
            reply["chatServerSSL"] =
                "ws://" + _settings.Address + ":" + std::to_string(_settings.Port) + "/chat";
        }
    } catch (const Refusal& refusal) {
        reply = {{"error", refusal.Code}, {"errortext", refusal.what()}};
        if (refusal.IsShown) reply["errorShow"] = 1;
        // A new Clock instead of the world's, so that the seconds which a test has added by
        // "clock" are not in it.
        if (dynamic_cast<const WrongClock*>(&refusal)) reply["st"] = Clock().Now();
    } catch (const std::exception& fault) {
        // The details go only to the server's error output; the client gets a general text.
        std::fprintf(stderr, "%s %s failed: %s\n", call.Page.c_str(), call.Text("a").c_str(), fault.what());
        reply = {{"error", "SERVER"}, {"errortext", "The game server has failed at this request."}};
    }
    if (call.Page == "register") ForgetEndedSessions();
    const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
    // Set after everything else, so that error replies have both values too.
    reply["t"] = _world.Clock.Now();
    reply["gt"] = taken.count();
    return reply;
}

void Server::ForgetEndedSessions() {
    for (const Session& session : _world.Accounts->TakeEnded()) {
        // The request that ended the session was refused, so the session goes on.
        if (_world.Accounts->FindSession(session.UserID, session.ID)) continue;
        // Each store that keeps data by session has its line here; a new one needs its own, or its
        // entries stay after the session's end.
        _world.Chat->HangUp(session.UserID, session.ID);
        _world.News->Forget(session.UserID, session.ID);
        _world.OtherDevices->Forget(session.UserID, session.ID);
        _replies.ForgetLoad(session.ID);
    }
}

Json Server::Register(const Call& call) { return AnswerRegister(*_world.Accounts, call); }

Json Server::Play(const Call& call) {
    // Answered before CheckSession, because LinkService works on the accounts and the call without
    // a session.
    if (call.Text("a") == "loginService") return LinkService(*_world.Accounts, call);
    const Session& session = CheckSession(call);
    // Must come before NoteLoad. A load that also brings "st" first deletes the entry made by the
    // old clock and then leaves its own; the other way round, it would delete its own.
    if (call.Has("st")) _replies.ForgetLoad(session.ID);
    // "fullinfo" counts twice, as the start of a run and as a load; "gamedata" is a load only.
    if (call.Text("a") == "fullinfo") _replies.StartRun(session.UserID);
    if (call.Text("a") == "fullinfo" || call.Text("a") == "gamedata")
        _replies.NoteLoad(session, call, _world.Clock.Now());
    return PlayPages::Answer(_world, session, call);
}

Json Server::ShowProfile(const Call& call) {
    // Called only for its refusal, which leaves as an exception; the session isn't needed.
    CheckNamed(call);
    return AnswerObjectInfo(_world, call, _world.Clock.Now());
}

Json Server::ShowRanking(const Call& call) {
    return AnswerRankList(_world, CheckNamed(call).UserID, call, _world.Clock.Now());
}

const Session& Server::CheckSession(const Call& call) {
    // FindSession may return null, and Check gets it as it is. Since this returns a reference, a
    // refusal can only be an exception, which RunPage catches.
    const Session& session = _world.Accounts->Check(FindSession(call), call);
    _world.Accounts->NoteEntered(session.UserID);
    return session;
}

const Session& Server::CheckNamed(const Call& call) {
    const Session& session = CheckSession(call);
    People::CheckName(_world, session.UserID);
    return session;
}

const Session* Server::FindSession(const Call& call) const {
    // Without "uid" the search is for player -1. If a request has "seskey", its "sid" is not
    // looked at.
    const int userID = call.Int("uid", -1);
    return call.Has("seskey") ? _world.Accounts->FindGenerated(userID, call.Text("seskey"))
                              : _world.Accounts->FindSession(userID, call.Text("sid"));
}

HttpReply Server::Retry(const Call& call) {
    const std::int64_t now = _world.Clock.Now();
    const int userID = call.Int("userID");
    const bool isKnown = !_settings.IsPlain && _world.Accounts->Find(userID) != nullptr;
    // A missing age is not the same as 0: without one, Tell doesn't know when the order was sent.
    const auto age = call.Has("age") ? std::optional(call.Int("age")) : std::nullopt;
    HttpReply reply = Reply(isKnown ? _replies.Tell(userID, call.Text("netID"), now, age) : "0");
    return Faults::Spoil(_faults.Take(call.Page, {}), std::move(reply));
}

HttpReply Server::AnswerDataPage(const std::string& name) {
    // The coming events change with time, so this page is made anew for each request. It has to be
    // set before Find looks for it.
    if (name == "events_future.json") _parts->DataPages.Set(name, Events::Coming(_world));
    const DataPages::Page* page = _parts->DataPages.Find(name);
    if (!page) return NotFound();
    HttpReply reply = Reply(page->Body);
    reply.Type = page->Type;
    if (_settings.IsPlain && name.ends_with(".json"))
        reply.Body = Plain::Say({}, Json::Parse(page->Body)).Print();
    return Faults::Spoil(_faults.Take(name, {}), std::move(reply));
}

// Runs within the turn and the transaction that Answer has opened. A branch whose condition fails
// falls through to "not found": so do "bundles" before ControlContent was called, and "villager"
// with a number that is no villager's. Operations without a result of their own end at the "{}".
HttpReply Server::Control(const std::string& operation, const std::string& body) {
    const Json wish = Json::Parse(body);
    if (operation == "journal") return Reply(_world.Journal->Content().Print());
    if (operation == "fault" && wish.IsObject())
        _faults.Add(wish);
    else if (operation == "bundles" && _bundles)
        _bundles->AddFault(wish);
    else if (operation == "certificate" && _certificate)
        _certificate->SetTrusted(wish["trusted"].Int() == 1);
    else if (operation == "clear")
        ClearFaults();
    else if (operation == "forget")
        _world.Accounts->EndSessions();
    else if (operation == "maintenance") {
        // The seconds of the maintenance so far are taken before Set replaces its state. The
        // battles stand still for that time, so that players don't lose it.
        Battles::StandStill(_world, _maintenance.TakeSecondsDown(_world.Clock.Now()));
        _maintenance.Set(wish);
    } else if (operation == "clock") {
        _world.Clock.Advance(wish["seconds"].Int());
        const std::int64_t now = _world.Clock.Now();
        return Reply(Json{{"t", now}, {"day", Calendar::Day.NumberAt(now)}}.Print());
    } else if (operation == "battle")
        _world.NextEnd = wish["end"].Text() == "won" ? Outcome::Won : Outcome::Lost;
    else if (operation == "villager" && Villagers::IsOne(int(wish["id"].Int())))
        ChangeVillager(_world, wish);
    else if (operation == "profile")
        return Reply(ChangeProfile(wish).Print());
    else
        return NotFound();
    return Reply("{}");
}

Json Server::ChangeProfile(const Json& wish) {
    const int userID = int(wish["uid"].Int());
    const auto known = _world.Profiles->Find(userID);
    // A player without a stored profile starts from a new player's, so a test can set one up with
    // just the values it cares about.
    Json profile = (known ? *known : _world.Campaign->NewPlayer(userID)).Save();
    profile.Patch(wish);
    // Patch has copied "uid" from the wish, where it only says whose profile is meant.
    profile.Remove("uid");
    _world.Profiles->Keep(Profile(userID, profile));
    return profile;
}

void Server::NotePort(int port) {
    // RunPage reads the port for the chat's address, so it may change only within a turn.
    const Turns::Turn turn(_turns);
    _settings.Port = port;
}

// The server keeps plain pointers and owns neither object: both have to live at least as long as
// it uses them.
void Server::ControlContent(BundleSite& bundles, Certificate& certificate) {
    _bundles = &bundles;
    _certificate = &certificate;
}

// Also makes the certificate trusted again, but leaves the maintenance and the clock as they are.
void Server::ClearFaults() {
    _faults.Clear();
    if (_bundles) _bundles->ClearFaults();
    if (_certificate) _certificate->SetTrusted(true);
}

// A player's chat over a WebSocket. It is destroyed when the socket has ended.
class Server::ChatConversation : public Conversation {
  public:
    ChatConversation(Server& server, int userID, std::string peer, std::shared_ptr<Socket> socket)
        : _server(server), _userID(userID), _peer(std::move(peer)), _socket(std::move(socket)) {}
    // Waits for a turn, so a conversation must not be destroyed by a thread that holds one. The
    // chat knows its member by the address of the socket object.
    ~ChatConversation() override {
        const Turns::Turn turn(_server._turns);
        _server._world.Chat->Leave(_socket.get());
    }
    void Receive(const std::string& text) override {
        const Turns::Turn turn(_server._turns, NamesOf(_userID, _peer));
        World& world = _server._world;
        // Looked up for each message, so a changed name shows at once. If the account is gone, the
        // name is empty.
        const Account* account = std::as_const(*world.Accounts).Find(_userID);
        try {
            world.Vault->Transact([&] {
                world.Chat->Receive(_userID, account ? account->Name : "", *_socket, text, world.Clock.Now());
            });
        } catch (const Refusal&) {
            // The sender of a chat message gets no reply over the socket.
        }
        Village::Wake(world);
    }
    // Keeps the village going while the player only listens.
    void Tick() override {
        const Turns::Turn turn(_server._turns, NamesOf(_userID, _peer));
        Village::Wake(_server._world);
    }

  private:
    Server& _server;
    int _userID;
    std::string _peer;
    std::shared_ptr<Socket> _socket;
};

// Takes no turn itself: AnswerFrame does, and has given it back by the time the answer is sent, so
// a slow socket holds nobody up.
class Server::FrameConversation : public Conversation {
  public:
    FrameConversation(Server& server, std::shared_ptr<Socket> socket, std::string peer)
        : _server(server), _socket(std::move(socket)), _peer(std::move(peer)) {}
    void Receive(const std::string& text) override { _socket->Send(_server.AnswerFrame(text, _peer).Body); }

  private:
    Server& _server;
    std::shared_ptr<Socket> _socket;
    std::string _peer;
};

// Returns null if the path isn't the chat's and frames are switched off.
std::unique_ptr<Conversation> Server::Open(const HttpRequest& request, std::shared_ptr<Socket> socket) {
    if (request.Path == "/chat") return OpenChat(request, std::move(socket));
    if (_settings.HasFrameTransport)
        return std::make_unique<FrameConversation>(*this, std::move(socket), request.Peer);
    return {};
}

std::unique_ptr<Conversation> Server::OpenChat(const HttpRequest& request, std::shared_ptr<Socket> socket) {
    // Declared before the turn, since the destructor of a conversation waits for a turn of its own.
    std::unique_ptr<ChatConversation> conversation;
    const Call call = Call::FromHttp(request);
    const Turns::Turn turn(_turns, NamesOf(0, request.Peer));
    // Wrapped before anything keeps the socket: the conversation and the chat must hold the same
    // object, or Leave would not find it.
    if (_settings.IsPlain) socket = Plain::ChatBehind(std::move(socket));
    const int userID = call.Int("u", -1);
    if (People::NameOf(_world, userID).empty()) return {};
    // The request names the player but no session, so his sessions are tried until the signature
    // fits one. If none fits, the result is null.
    for (const Session& session : _world.Accounts->SessionsOf(userID)) {
        if (!session.HasSent(call, "t")) continue;
        // Takes a copy of the pointer; only the next line may move it away.
        conversation = std::make_unique<ChatConversation>(*this, userID, request.Peer, socket);
        _world.Chat->Join(userID, session.ID, std::move(socket));
        break;
    }
    return conversation;
}
