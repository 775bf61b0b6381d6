#include "play/Pages.h"

#include "base/Call.h"
#include "base/Secrets.h"
#include "frame/World.h"
#include "people/ClanNews.h"
#include "people/ClanPages.h"
#include "people/ClanQuest.h"
#include "people/People.h"
#include "people/Support.h"
#include "play/Battles.h"
#include "play/Claims.h"
#include "play/Daily.h"
#include "play/Debts.h"
#include "play/Decks.h"
#include "play/Gauntlet.h"
#include "play/Identity.h"
#include "play/Info.h"
#include "play/Packs.h"
#include "play/Potions.h"
#include "play/Request.h"
#include "play/Videos.h"
#include "war/Prizes.h"
#include "war/Raiders.h"
#include "war/Standing.h"
#include "war/WarPages.h"

#include <algorithm>
#include <iterator>
#include <set>
#include <string_view>
#include <utility>

namespace {

// ---- the player's data ------------------------------------------------------------------------------------

// What clients explain once.
constexpr std::string_view Helps[] = {
    "Cards",       "Cards0",  "ChestOpen",   "ChestFound", "ClanQuest",        "Classes",
    "DeckSize",    "EndTurn", "Enemies",     "Equipment",  "Equipment0",       "HeroDamaged",
    "HeroDead",    "HeroNew", "Inspect",     "MoveAttack", "OutOfCards",       "PlayCards",
    "RangeAttack", "Renown",  "ScreenCraft", "ScreenDeck", "SelectClassCraft", "Skill"};

Json UserData(Request& request) {
    std::vector<std::string>& seen = request.Player.Notes.Tutorials;
    if (request.Text("action") == "load") return {{"udata", {{"tu", Json::ListOf(seen)}}}};
    const std::string help = request.Text("val");
    if (request.Text("type") != "tutorial" || std::ranges::find(Helps, help) == std::end(Helps))
        throw Refusal("USERDATA", "There is no such help.", Refusal::Shown::No);
    if (std::ranges::find(seen, help) == seen.end()) seen.push_back(help);
    return Json::Object();
}

Json ClanSupport(Request& request) { return {{"clanSupport", Support::Section(request)}}; }

Json ChangeIdentity(Request& request) {
    const std::string type = request.Text("type");
    if (type == "nameChange") return Identity::Rename(request);
    if (type == "resetStory") return Identity::ResetStory(request);
    return {{"friendsFB", {{"count", 0}}}};
}

// Whoever runs this server is told already.
Json Feedback(Request&) { return Json::Object(); }

// ---- decks ------------------------------------------------------------------------------------------------

Json ChangeDeck(Request& request) {
    if (request.Text("deckAction") == "buyPage") {
        BuyDeckPage(request);
        return Json::Object();
    }
    const int id = SaveDeck(request.Player, request.Call, request.Game);
    return {{"deck", request.Game.Campaign.Deck(request.Player, id)}};
}

// ---- store, workshop, videos ------------------------------------------------------------------------------

Json StoreSection(Request& request) { return {{"store", request.Game.Store.Section(request)}}; }

Json CraftSection(Request& request) {
    return {{"craft", request.Game.Workshop.Section(request.Player, request.Now)}};
}

Json Craft(Request& request) { return request.Game.Workshop.Act(request); }

Json Trade(Request& request) { return request.Game.Store.Trade(request); }

Json Sell(Request& request) { return request.Game.Store.Sell(request); }

// He is asked no more, whatever he thinks of the game.
Json Rate(Request& request) {
    request.Player.Notes.Rating = request.Int("choice");
    return Json::Object();
}

Json NewQuests(Request& request) { return {{"quest", Info::Quests(request)}}; }

Json ClaimQuest(Request& request) {
    const std::string kind = request.Text("t"), id = request.Text("id");
    if (request.Text("action") != "claim") throw Refusal("QUEST", "Quests are claimed, nothing else.");
    const Json reward = request.Player.Quests.Claim(kind, id, request.Now);
    Json reply{{"qUpd", request.Player.Quests.AfterClaim(kind, id)}};
    if (reward["t"].Text() == "pack")
        reply["packItems"] = request.Game.Campaign.Rewards(Packs::Open(request, reward["tt"].Text()));
    else
        request.Game.Campaign.Give(request.Player, reward);
    return reply;
}

Json PrivateMessages(Request& request) {
    return request.Game.Messages.Answer(request.Player.UserID, request.Call, request.Now);
}

Json Say(Request& request) {
    const Account* account = request.Game.Accounts.Find(request.Player.UserID);
    const Chat::Sender sender{request.Player.UserID, account->Name, request.Sender.ID};
    return {
        {"msg", request.Game.Chat.Say(sender, request.Text("channel"), request.Text("text"), request.Now)}};
}

// Whoever joins a clan sees where it fights.
void KnowClan(Request& request) {
    Profile& player = request.Player;
    const Clan* clan = request.Game.Clans.OfMember(player.UserID);
    if (clan && ClanNews::Succeed(request.Game, clan->ID, player.UserID, request.Now))
        ClanNews::WriteTo(player, ClanNews::WordsOfLeader(*clan));
    player.Clan = clan ? clan->ID : 0;
    player.WhyNoClanShare = ClanQuest::WhyNoShare(request.Game, player, request.Now);
    if (player.Notes.Clan == player.Clan) return;
    player.Notes.Clan = player.Clan;
    player.ChangedAreas.insert(request.Game.Campaign.ClanArea());
}

// What others have done for him meanwhile.
void Meet(Request& request) {
    KnowClan(request);
    Debts::EndOwn(request);
    Gauntlet::Meet(request);
    Prizes::TakeOver(request);
    Debts::Pay(request);
    Raiders::Come(request);
    Standing::Rank(request);
}

struct Page {
    Json (*Answer)(Request&);
    bool ConcernsOthers = false;  // so that he needs a name
};

const std::map<std::string, Page> Pages{
    {"actions", {Battles::Act}},
    {"ads", {Videos::Answer}},
    {"cancelgame", {Battles::Cancel}},
    {"chat", {Say, true}},
    {"clan", {ClanPages::Answer, true}},
    {"claim", {Claims::Claim}},
    {"clanSupport", {ClanSupport, true}},
    {"consume", {Potions::Drink}},
    {"crafting", {Craft}},
    {"craftupdate", {CraftSection}},
    {"deck", {ChangeDeck}},
    {"feedback", {Feedback}},
    {"fullinfo", {Info::Full}},
    {"gamedata", {Battles::Load}},
    {"iap", {Sell}},
    {"infoRefresh", {Info::News}},
    {"messages", {PrivateMessages, true}},
    {"newgame", {Battles::Start}},
    {"profile", {ChangeIdentity}},
    {"quest", {ClaimQuest}},
    {"questupdate", {NewQuests}},
    {"ratePrompt", {Rate}},
    {"store", {Trade}},
    {"storeupdate", {StoreSection}},
    {"timedEvent", {Daily::Claim}},
    {"userdata", {UserData}},
    {"war", {WarPages::Answer, true}},
};

// All others are orders, which change something for whoever plays.
const std::set<std::string_view> Questions{
    "ads",         "chat",     "clanSupport", "craftupdate", "feedback",    "fullinfo", "gamedata",
    "infoRefresh", "messages", "questupdate", "ratePrompt",  "storeupdate", "userdata"};

bool IsOrder(const Call& call) {
    static const std::set<std::string> Looks{"suggest", "search", "infoClanParticipate", "find"};
    return !Questions.contains(call.Text("a")) && !Looks.contains(call.Text("type"));
}

// Whoever begins a battle has to know what he owns; in it he goes on, whatever his other device does.
bool IsWithinBattle(const Call& call) { return call.Text("a") == "actions" || call.Text("a") == "claim"; }

bool ConcernsBattle(const Call& call) {
    const std::string page = call.Text("a");
    return IsWithinBattle(call) || page == "newgame" || page == "cancelgame" ||
           (page == "war" && call.Text("type").starts_with("start"));
}

}  // namespace

namespace PlayPages {

Json Answer(World& world, const Session& session, const Call& call) {
    const auto page = Pages.find(call.Text("a"));
    if (page == Pages.end())
        throw Refusal("REQUEST", "The server does not know this request.", Refusal::Shown::No);
    if (page->second.ConcernsOthers) People::CheckName(world, session.UserID);
    using enum OtherDevices::Matter;
    const bool isOrder = IsOrder(call);
    const auto matter = IsWithinBattle(call) ? Battle : Goods;
    const bool isBehind = world.OtherDevices.HaveChanged(session.UserID, session.ID, matter) ||
                          (!world.OtherDevices.IsKnown(session.UserID, session.ID) &&
                           world.Accounts.SessionsOf(session.UserID).size() > 1);
    // The chat tells all devices of the clan.
    if (isOrder && isBehind && page->first != "clan")
        throw Refusal("RESYNC", "You have played on another device.", Refusal::Shown::No);
    const std::int64_t now = world.Clock.Now();
    const auto known = world.Profiles.Find(session.UserID);
    Profile player = known ? *known : world.Campaign.NewPlayer(session.UserID);
    if (const Account* account = world.Accounts.Find(player.UserID); account && account->IsGenerated)
        player.Notes.IsTester = true;
    if (player.Notes.Luck == 0 && !world.IsRepeatable) player.Notes.Luck = RandomNumber();
    player.Quests.Cards = &world.Cards;
    player.Quests.MayRaid = Standing::MayRaid(player);
    Request request{world, session, call, player, now};
    Meet(request);
    Packs::NoteSeen(request, isOrder);
    const auto owned = player.Possessions();
    const auto arranged = player.Arrangements();
    const bool waitsForLetters = !player.Notes.Messages.IsNull();
    Json reply = page->second.Answer(request);
    // What he has brought about himself he reads where he is. Older letters come first, with the news.
    if (!waitsForLetters && !player.Notes.Messages.IsNull() && !reply.Has("msgs"))
        reply["msgs"] = Daily::Messages(request);
    if (player.Possessions() != owned) world.Journal.AddEffect(call);
    const bool hasChanged = player.Possessions() != owned || player.Arrangements() != arranged;
    KnowClan(request);
    if (player.HasChanged() && !reply.Has("campaign"))
        reply["campaign"] = world.Campaign.Changes(player, now);
    if (page->second.Answer != Info::News) Info::Answered(request, reply);
    player.Notes.There = now / 3600;
    world.Profiles.Keep(std::move(player));
    if (ConcernsBattle(call)) world.OtherDevices.NoteChange(session.UserID, session.ID, Battle);
    if (isOrder && hasChanged) world.OtherDevices.NoteChange(session.UserID, session.ID, Goods);
    if (page->second.Answer == Info::Full) world.OtherDevices.NoteLoad(session.UserID, session.ID);
    ClanNews::Tell(world, now);
    return reply;
}

}  // namespace PlayPages
