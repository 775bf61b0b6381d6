#include "frame/PlayPages.h"

#include "accounts/Accounts.h"
#include "base/Call.h"
#include "base/Secrets.h"
#include "battle/cards/CardList.h"
#include "chat/Chat.h"
#include "chat/Messages.h"
#include "frame/DeviceCheck.h"
#include "frame/Least.h"
#include "people/ClanNews.h"
#include "people/ClanPages.h"
#include "people/ClanQuest.h"
#include "people/People.h"
#include "people/Support.h"
#include "play/Areas.h"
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
    player.ChangedAreas.insert(request.Game.Areas->OfClans().ID);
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
    {"fullinfo", {.Answer = Info::Full, .Is = Page::Loads}},
    {"gamedata", {.Answer = Battles::Load, .Is = Page::Asks}},
    {"iap", {.Answer = Sell, .Knows = {"action", "gid"}, .HoldsAlways = true}},
    {"infoRefresh", {.Answer = Info::News, .Is = Page::Refreshes}},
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

// ---- one request ------------------------------------------------------------------------------------------

const Page& PageOf(const Call& call) {
    const auto found = Pages.find(call.Text("a"));
    if (found == Pages.end())
        throw Refusal("REQUEST", "The server does not know this request.", Refusal::Shown::No);
    return found->second;
}

Profile StoredProfile(const World& world, int userID) {
    auto known = world.Profiles->Find(userID);
    return known ? std::move(*known) : world.Campaign->NewPlayer(userID);
}

// Sets what the rules need to know of the player, and takes over what has changed for him.
void Prepare(Request& request, bool goesOn) {
    const World& world = request.Game;
    Profile& player = request.Player;
    if (const Account* account = world.Accounts->Find(player.UserID); account && account->IsGenerated)
        player.Notes.IsTester = true;
    if (player.Notes.Luck == 0 && !world.IsRepeatable) player.Notes.Luck = RandomNumber();
    player.Quests.Cards = &*world.Cards;
    player.Quests.MayRaid = Standing::MayRaid(player);
    Meet(request);
    Packs::NoteSeen(request, goesOn);
}

// What the request itself changes is told to the player's other devices; what Prepare has changed is not.
Json CarryOut(Request& request, const DeviceCheck& device, const Profile& before, bool isBrief) {
    const Profile& player = request.Player;
    const auto owned = player.Possessions();
    const auto arranged = player.Arrangements();
    const bool waitsForLetters = !player.Notes.Messages.IsNull();
    Json reply = device.Answer(request);
    // Messages that the player's own order has caused come with its reply, unless older ones wait for the
    // next news.
    if (!isBrief && !waitsForLetters && !player.Notes.Messages.IsNull() && !reply.Has("msgs"))
        reply["msgs"] = Daily::Messages(request);
    device.Confirm(request, before);
    const bool hasEffect = player.Possessions() != owned;
    if (hasEffect) request.Game.Journal->AddEffect(request.Call);
    device.Note(request, before, hasEffect || player.Arrangements() != arranged, reply);
    return reply;
}

// Adds what else has changed for the player.
void Complete(Request& request, Json& reply, bool isBrief, News::Number lastNews) {
    KnowClan(request);
    if (isBrief)
        Least::KeepAsked(request.Call, reply);
    else if (request.Player.HasChanged() && !reply.Has("campaign"))
        reply["campaign"] = request.Game.Campaign->Changes(request.Player, request.Now);
    Info::Answered(request, reply, lastNews);
    request.Player.Notes.There = request.Now / 3600;
}

}  // namespace

namespace PlayPages {

Json Answer(World& world, const Session& session, const Call& call) {
    const Page& page = PageOf(call);
    if (page.ConcernsOthers) People::CheckName(world, session.UserID);
    const DeviceCheck device(world, session, call, page);
    const bool isBrief = world.IsPlain && !page.HasAllNews();
    const News::Number lastNews = world.News->LastOf(session.UserID);
    const Profile before = StoredProfile(world, session.UserID);
    Profile player = before;
    Request request{world, session, call, player, world.Clock.Now()};
    Prepare(request, page.IsOrder(call) || page.Is == Page::Moves);
    Json reply = CarryOut(request, device, before, isBrief);
    Complete(request, reply, isBrief, lastNews);
    world.Profiles->Keep(std::move(player));
    device.Close(reply);
    ClanNews::Tell(world, request.Now);
    return reply;
}

}  // namespace PlayPages
