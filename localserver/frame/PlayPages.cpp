#include "frame/PlayPages.h"

#include "accounts/Accounts.h"
#include "base/Call.h"
#include "base/Secrets.h"
#include "battle/cards/CardList.h"
#include "chat/Chat.h"
#include "chat/Messages.h"
#include "frame/Least.h"
#include "people/ClanNews.h"
#include "people/ClanPages.h"
#include "people/ClanQuest.h"
#include "people/People.h"
#include "people/Support.h"
#include "play/Battles.h"
#include "play/Campaign.h"
#include "play/Claims.h"
#include "play/ClockAhead.h"
#include "play/Daily.h"
#include "play/Debts.h"
#include "play/Decks.h"
#include "play/Gauntlet.h"
#include "play/Identity.h"
#include "play/Info.h"
#include "play/Journal.h"
#include "play/News.h"
#include "play/OtherDevices.h"
#include "play/Packs.h"
#include "play/Potions.h"
#include "play/Request.h"
#include "play/Rewards.h"
#include "play/Store.h"
#include "play/Videos.h"
#include "play/Workshop.h"
#include "play/World.h"
#include "state/Clans.h"
#include "state/Profile.h"
#include "war/Prizes.h"
#include "war/Raiders.h"
#include "war/Standing.h"
#include "war/WarPages.h"

#include <algorithm>
#include <iterator>
#include <set>
#include <string_view>
#include <utility>
#include <vector>

namespace {

// ---- the player's data ------------------------------------------------------------------------------------

// The tutorials that clients show once.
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

// This server sends feedback to no one.
Json Feedback(Request&) { return Json::Object(); }

// ---- decks ------------------------------------------------------------------------------------------------

Json ChangeDeck(Request& request) {
    if (request.Text("deckAction") == "buyPage") {
        BuyDeckPage(request);
        return Json::Object();
    }
    const int id = SaveDeck(request.Player, request.Call, request.Game);
    return {{"deck", request.Game.Campaign->Deck(request.Player, id)}};
}

// ---- store, workshop, videos ------------------------------------------------------------------------------

Json StoreSection(Request& request) { return {{"store", request.Game.Store->Section(request)}}; }

Json CraftSection(Request& request) { return {{"craft", request.Game.Workshop->Section(request)}}; }

Json Craft(Request& request) { return request.Game.Workshop->Act(request); }

Json Trade(Request& request) { return request.Game.Store->Trade(request); }

Json Sell(Request& request) { return request.Game.Store->Sell(request); }

// The client does not ask for a rating again, whatever the player has answered.
Json Rate(Request& request) {
    request.Player.Notes.Rating = request.Int("choice");
    return Json::Object();
}

Json NewQuests(Request& request) { return {{"quest", Info::Quests(request)}}; }

Json ClaimQuest(Request& request) {
    const std::string kind = request.Text("t"), id = request.Text("id");
    if (request.Text("action") != "claim") throw Refusal("QUEST", "Quests can only be claimed.");
    const Json reward = request.Player.Quests.Claim(kind, id, request.Now);
    Json reply{{"qUpd", request.Player.Quests.AfterClaim(kind, id)}};
    if (const Json inside = Rewards::Give(request, reward); !inside.IsNull())
        reply["packItems"] = request.Game.Campaign->Rewards(inside);
    return reply;
}

Json PrivateMessages(Request& request) {
    return request.Game.Messages->Answer(request.Player.UserID, request.Call, request.Now);
}

Json Say(Request& request) {
    const Account* account = request.Game.Accounts->Find(request.Player.UserID);
    const Chat::Sender sender{request.Player.UserID, account->Name, request.Sender.ID};
    return {
        {"msg", request.Game.Chat->Say(sender, request.Text("channel"), request.Text("text"), request.Now)}};
}

// Updates what the player knows of his clan. A new member sees the clan's area. A leader who has been away
// for weeks is replaced by a member who plays.
void KnowClan(Request& request) {
    Profile& player = request.Player;
    const Clan* clan = request.Game.Clans->OfMember(player.UserID);
    if (clan && ClanNews::Succeed(request.Game, clan->ID, player.UserID, request.Now))
        ClanNews::WriteTo(player, ClanNews::WordsOfLeader(*clan));
    player.Clan = clan ? clan->ID : 0;
    player.WhyNoClanShare = ClanQuest::WhyNoShare(request.Game, player, request.Now);
    if (player.Notes.Clan == player.Clan) return;
    player.Notes.Clan = player.Clan;
    player.ChangedAreas.insert(request.Game.Campaign->ClanArea());
}

// Takes over what other players and the passing time have changed for the player.
void Meet(Request& request) {
    ClockAhead::PutRight(request.Player, request.Now);
    KnowClan(request);
    Debts::EndOwn(request);
    Gauntlet::Meet(request);
    Prizes::TakeOver(request);
    Rewards::TakeOver(request);
    Debts::Pay(request);
    Raiders::Come(request);
    // Called after Raiders::Come, so that raiders don't take the gold that is only given back now.
    Standing::TakeBack(request.Player, request.Now);
    Standing::Rank(request);
}

struct Page {
    // Orders change the player's things. Moves change his battle: they are refused only if another device has
    // changed the battle, too.
    enum Kind { Asks, Orders, Moves };
    Json (*Answer)(Request&);
    Kind Is = Orders;
    bool ConcernsOthers = false;  // refused to a player without a name
    // Two orders with the same values of these keys are the same order; other keys are ignored.
    std::vector<std::string> Knows{};
    std::set<std::string_view> Looks{};  // values of "type" that only ask and change nothing
    // Never refused for changes on another device: the order is already paid, or all devices are told of it
    // at once.
    bool HoldsAlways = false;
};

const std::map<std::string, Page> Pages{
    {"actions", {.Answer = Battles::Act, .Is = Page::Moves}},
    {"ads", {.Answer = Videos::Answer, .Is = Page::Asks}},
    {"cancelgame", {.Answer = Battles::Cancel, .Knows = {"gameid"}}},
    {"chat", {.Answer = Say, .Is = Page::Asks, .ConcernsOthers = true}},
    {"clan",
     {.Answer = ClanPages::Answer,
      .ConcernsOthers = true,
      .Knows = {"type"},
      .Looks = {"suggest", "search", "infoClanParticipate"},
      .HoldsAlways = true}},
    {"claim", {.Answer = Claims::Claim, .Is = Page::Moves}},
    {"clanSupport", {.Answer = ClanSupport, .Is = Page::Asks, .ConcernsOthers = true}},
    {"consume", {.Answer = Potions::Drink, .Knows = {"id", "heroid"}}},
    {"crafting", {.Answer = Craft, .Knows = {"action", "slot", "type", "cards", "newNumber", "c"}}},
    {"craftupdate", {.Answer = CraftSection, .Is = Page::Asks}},
    {"deck",
     {.Answer = ChangeDeck,
      .Knows = {"deckAction", "deckID", "name", "heroes", "heq0", "heq1", "heq2", "cards", "c"}}},
    {"feedback", {.Answer = Feedback, .Is = Page::Asks}},
    {"fullinfo", {.Answer = Info::Full, .Is = Page::Asks}},
    {"gamedata", {.Answer = Battles::Load, .Is = Page::Asks}},
    {"iap", {.Answer = Sell, .Knows = {"action", "gid"}, .HoldsAlways = true}},
    {"infoRefresh", {.Answer = Info::News, .Is = Page::Asks}},
    {"messages", {.Answer = PrivateMessages, .Is = Page::Asks, .ConcernsOthers = true}},
    {"newgame",
     {.Answer = Battles::Start, .Knows = {"area", "chl", "deckID", "fromGameID", "updateDeck", "uddeckID"}}},
    {"profile", {.Answer = ChangeIdentity, .Knows = {"type"}}},
    {"quest", {.Answer = ClaimQuest, .Knows = {"action", "t", "id"}}},
    {"questupdate", {.Answer = NewQuests, .Is = Page::Asks}},
    {"ratePrompt", {.Answer = Rate, .Is = Page::Asks}},
    {"store", {.Answer = Trade, .Knows = {"type", "li", "slot", "cardID", "number", "filling", "c"}}},
    {"storeupdate", {.Answer = StoreSection, .Is = Page::Asks}},
    {"timedEvent", {.Answer = Daily::Claim, .Knows = {"teid", "do"}}},
    {"userdata", {.Answer = UserData, .Is = Page::Asks}},
    {"war",
     {.Answer = WarPages::Answer,
      .ConcernsOthers = true,
      .Knows = {"type", "userID", "deckID", "levelID", "modIDs", "claimCardID", "pay", "c"},
      .Looks = {"find"}}},
};

// ---- two devices ------------------------------------------------------------------------------------------

using Things = OtherDevices::Things;

// A name for the order, the same for all players and devices.
std::string NameOf(const Page& page, const Call& call) {
    std::string order = call.Text("a");
    for (const std::string& key : page.Knows) order += " " + key + "=" + call.Text(key);
    return Sha256(order);  // a digest, as the list of a deck's cards is long
}

Things Changes(const Profile& before, const Profile& now) {
    Things changed;
    for (const auto& [card, copies] : now.Cards)
        if (copies.Number != before.CountOf(card)) changed.insert("card" + std::to_string(card));
    for (const auto& [id, deck] : now.Decks)
        if (const auto had = before.Decks.find(id); had == before.Decks.end() || deck != had->second)
            changed.insert("deck" + std::to_string(id));
    if (now.Notes.Keep != before.Notes.Keep) changed.insert("keep");
    if (now.Notes.Lent != before.Notes.Lent) changed.insert("lent");
    return changed;
}

// Whether the order rests on old data: it touches something that the player's other device has changed. Cards
// that are only added don't count.
bool IsOutdated(const Things& missed, const Request& request, const Profile& before,
                const std::string& name) {
    Things needed = Changes(before, request.Player);
    for (const auto& [card, copies] : request.Player.Cards)
        if (copies.Number > before.CountOf(card)) needed.erase("card" + std::to_string(card));
    needed.merge(Things{name, "deck" + request.Text("deckID")});
    return std::ranges::any_of(needed, [&](const std::string& thing) { return missed.contains(thing); });
}

[[noreturn]] void RefuseOutdated(const std::string& reason) { throw Refusal("BEHIND", reason); }

constexpr const char* Meanwhile = "You played on another device. The game now shows what you did there.";
// After a restart, or after too many changes to note, the server doesn't know what a device has missed.
constexpr const char* Perhaps = "You may have played on another device. The game now shows the latest state.";

// Clients have their own reaction to these refusals.
bool HasMeaning(const Refusal& refusal) { return refusal.Code == "PRICE" || refusal.Code == "CLANMSG"; }

}  // namespace

namespace PlayPages {

Json Answer(World& world, const Session& session, const Call& call) {
    const auto found = Pages.find(call.Text("a"));
    if (found == Pages.end())
        throw Refusal("REQUEST", "The server does not know this request.", Refusal::Shown::No);
    const Page& page = found->second;
    if (page.ConcernsOthers) People::CheckName(world, session.UserID);
    const bool isMove = page.Is == Page::Moves;
    const bool isOrder = page.Is == Page::Orders && !page.Looks.contains(call.Text("type"));
    OtherDevices& devices = *world.OtherDevices;
    if (isMove && call.Has("A0t") && devices.HasOldBoard(session.UserID, session.ID))
        throw Refusal("GAMESYNC", "You continued this battle on another device.");
    auto missed = devices.MissedBy(session.UserID, session.ID);
    if (!missed && !devices.HasMissedMuch(session.UserID, session.ID) &&
        world.Accounts->SessionsOf(session.UserID).size() < 2)
        missed.emplace();
    const bool isBehind = !missed || !missed->empty();
    const bool isJudged = isOrder && isBehind && !page.HoldsAlways;
    if (isJudged && !missed) RefuseOutdated(Perhaps);
    const std::int64_t now = world.Clock.Now();
    const News::Number lastNews = world.News->LastOf(session.UserID);
    auto known = world.Profiles->Find(session.UserID);
    if (!known) known = world.Campaign->NewPlayer(session.UserID);
    const Profile& before = *known;
    Profile player = before;
    if (const Account* account = world.Accounts->Find(player.UserID); account && account->IsGenerated)
        player.Notes.IsTester = true;
    if (player.Notes.Luck == 0 && !world.IsRepeatable) player.Notes.Luck = RandomNumber();
    player.Quests.Cards = &*world.Cards;
    player.Quests.MayRaid = Standing::MayRaid(player);
    Request request{world, session, call, player, now};
    Meet(request);
    Packs::NoteSeen(request, isOrder || isMove);
    const auto owned = player.Possessions();
    const auto arranged = player.Arrangements();
    const bool waitsForLetters = !player.Notes.Messages.IsNull();
    Json reply;
    try {
        reply = page.Answer(request);
    } catch (const Refusal& refusal) {
        if (!isJudged || HasMeaning(refusal)) throw;
        RefuseOutdated(refusal.what());
    }
    const bool isBrief = world.IsPlain && page.Answer != Info::Full && page.Answer != Info::News;
    // Messages that the player's own order has caused come with its reply, unless older ones wait for the
    // next news.
    if (!isBrief && !waitsForLetters && !player.Notes.Messages.IsNull() && !reply.Has("msgs"))
        reply["msgs"] = Daily::Messages(request);
    if (isJudged && IsOutdated(*missed, request, before, NameOf(page, call))) RefuseOutdated(Meanwhile);
    if (player.Possessions() != owned) world.Journal->AddEffect(call);
    const bool hasChanged = player.Possessions() != owned || player.Arrangements() != arranged;
    if ((isOrder || isMove) && hasChanged && !reply.Has("loadGameError")) {
        Things changed = Changes(before, player);
        changed.insert(isMove ? "battle" : NameOf(page, call));
        devices.NoteChange(session.UserID, session.ID, changed);
    }
    if ((isOrder || isMove) && !player.Battle.IsSameAs(before.Battle))
        devices.NoteBattle(session.UserID, session.ID);
    if (reply.Has("game")) devices.NoteBoard(session.UserID, session.ID);
    KnowClan(request);
    if (isBrief)
        Least::KeepAsked(call, reply);
    else if (player.HasChanged() && !reply.Has("campaign"))
        reply["campaign"] = world.Campaign->Changes(player, now);
    Info::Answered(request, reply, lastNews);
    player.Notes.There = now / 3600;
    world.Profiles->Keep(std::move(player));
    if (page.Answer == Info::Full)
        devices.NoteLoad(session.UserID, session.ID);
    else if (isBehind && (isOrder || page.Answer == Info::News))
        reply["behind"] = 1;
    ClanNews::Tell(world, now);
    return reply;
}

}  // namespace PlayPages
