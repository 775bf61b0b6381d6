/*
 * Answers what players ask about clans: finding, founding, joining, leaving and running one.
 * Answer picks a function from Pages by the request's "type". Pages for members get their clan
 * from OwnClan, which also checks rights, and they test the request before they change the clan.
 * Changes are marked with Touch, so that ClanNews can pass them on to the other members, while the
 * asking player usually gets the new state at once through Section. What a page refuses is thrown
 * as a Refusal, except in Apply, which answers with a code and a text.
 */
#include "people/ClanPages.h"

#include "base/Call.h"
#include "base/Letters.h"
#include "base/Names.h"
#include "people/ClanNews.h"
#include "people/ClanQuest.h"
#include "people/PeopleRecords.h"
#include "people/Ranking.h"
#include "people/Support.h"
#include "play/Events.h"
#include "play/Request.h"
#include "play/World.h"
#include "state/Clans.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <map>
#include <set>
#include <string_view>
#include <vector>

namespace {

constexpr std::size_t MostListed = 20, ShortestSearch = 3;
constexpr std::size_t ShortestName = 6, LongestName = 32, LongestText = 256;  // letters

std::string Lower(std::string text) {
    // tolower is undefined for negative values, which a plain char may have outside ASCII, hence
    // the unsigned char.
    std::ranges::transform(text, text.begin(),
                           [](unsigned char letter) { return char(std::tolower(letter)); });
    return text;
}

std::size_t MostMembers(const World& world) { return std::size_t(world.Rules["clan_max_members"].Int()); }

// The player's clan. Refuses a player without this right.
Clan& OwnClan(const Request& request, const std::string& right = {}) {
    Clans& clans = *request.Game.Clans;
    Clan* clan = clans.OfMember(request.Player.UserID);
    if (!clan) throw Refusal("CLAN", "You are in no clan.");
    // The client may still show another clan, in which the player was before.
    if (request.Call.Has("ofClan") && request.Int("ofClan") != clan->ID)
        throw Refusal("CLAN", "You have since joined another clan.");
    // Without a named right, membership alone is enough. Some callers want just this check and
    // ignore the clan that is returned.
    if (!right.empty() && !clans.May(request.Player.UserID, right))
        throw Refusal("CLAN", "Your rank in the clan does not allow this.");
    return *clan;
}

// The member whose id stands under `key`. Refuses a rank that is not below the player's.
int LowerMember(const Request& request, const Clan& clan, const char* key) {
    const Clans& clans = *request.Game.Clans;
    const int userID = request.Int(key);
    if (!clan.Members.contains(userID)) throw Refusal("CLAN", "This player is not in your clan.");
    // A smaller place is a higher rank. A player at place 1 may act on a member at place 2, but
    // not on one at place 1, and so never on himself.
    if (clans.PlaceOf(clans.RankOf(userID)) <= clans.PlaceOf(clans.RankOf(request.Player.UserID)))
        throw Refusal("CLAN", "This player's rank is not below yours.");
    return userID;
}

// Callers use this before they store anything, so a text that is too long leaves the clan as it
// was.
void RefuseLong(const std::string& text) {
    if (!Letters::AreAtMost(LongestText, text)) throw Refusal("CLAN", "This text is too long.");
}

// ---- finding ----------------------------------------------------------------------------------------------

// Clans without a place in the war come last.
std::vector<const Clan*> ByPlace(const World& world) {
    std::map<int, std::size_t> places;
    const Ranking ranking = Ranking::OfClans(world);
    // The size is read before the row is added, so the first clan gets place 0, the second 1, and
    // so on.
    for (const Ranking::Row& row : ranking.Rows()) places.emplace(row.Clan, places.size());
    std::vector<const Clan*> clans;
    for (const auto& [id, clan] : world.Clans->All()) clans.push_back(&clan);
    std::ranges::stable_sort(clans, {}, [&](const Clan* clan) {
        const auto place = places.find(clan->ID);
        // With three clans in the ranking, these have places 0 to 2 and all others get 3. The
        // stable sort leaves those others in the order of the store.
        return place == places.end() ? places.size() : place->second;
    });
    return clans;
}

// The order of `clans` decides which ones are listed, as only the first 20 are taken. The sort by
// "wr" afterwards decides merely how these are shown, so callers must put the clans they prefer in
// front.
Json List(const Request& request, const std::vector<const Clan*>& clans) {
    const PeopleRecords records(request.Game, request.Now);
    std::vector<Json> listed;
    for (const Clan* clan : clans)
        if (listed.size() < MostListed) listed.push_back(records.Listed(*clan));
    std::ranges::stable_sort(listed, {}, [](const Json& clan) { return clan["wr"].Int(); });
    return {{"clans", Json::ListOf(listed)}};
}

// Chooses 20 clans: those that take new members before closed ones, and these before full ones. The list has
// them by their places in the war.
Json Suggest(Request& request) {
    std::vector<const Clan*> clans = ByPlace(request.Game);
    // The sort is stable, so within each group the order of ByPlace remains and the best placed
    // clans are taken first. Clans that ask for approval count as open. A full clan is in the last
    // group even if it is closed too.
    std::ranges::stable_sort(clans, {}, [&](const Clan* clan) {
        return clan->Members.size() >= MostMembers(request.Game) ? 2 : clan->Invite == "closed" ? 1 : 0;
    });
    return List(request, clans);
}

Json Search(Request& request) {
    const std::string wanted = Lower(Names::Tidy(request.Text("name")));
    // Counted after tidying, so added blanks do not help a short search. An empty text would
    // otherwise be found in every name.
    if (wanted.size() < ShortestSearch) return List(request, {});
    std::vector<const Clan*> clans = ByPlace(request.Game);
    std::erase_if(clans,
                  [&](const Clan* clan) { return Lower(clan->Name).find(wanted) == std::string::npos; });
    return List(request, clans);
}

// ---- joining ----------------------------------------------------------------------------------------------

Json Create(Request& request) {
    const std::string name = Names::Tidy(request.Text("cname")), description = request.Text("cdesc");
    // Allows only ASCII, where each letter is one byte; the size of the name below is therefore
    // its number of letters. The test for 128 comes first, because isalnum depends on the locale
    // above that.
    const bool isPlain = std::ranges::all_of(
        name, [](unsigned char letter) { return letter < 128 && (std::isalnum(letter) || letter == ' '); });
    if (name.size() < ShortestName || name.size() > LongestName || !isPlain)
        throw Refusal("CLAN", "The name of a clan has 6 to 32 letters, digits and spaces.");
    RefuseLong(description);
    if (request.Game.Clans->OfMember(request.Player.UserID))
        throw Refusal("CLAN", "You are in a clan already.");
    // Older clan letters are out of date once the player takes a step himself. Apply and Leave
    // withdraw them for the same reason.
    request.Player.Notes.Withdraw(ClanNews::Letter);
    Clan& clan = request.Game.Clans->Found(name, request.Player.UserID, request.Now);
    clan.Description = description;
    request.Game.Clans->Touch(clan.ID);
    // Section looks up the player's clan at the time of the call, so it has to follow Found.
    // Before that it would answer {"leave": 1}.
    return {{"create", {{"ok", 1}}}, {"clan", ClanPages::Section(request)}};
}

// An empty result means that nothing stands in the way; Apply still has to see whether the clan
// wants to approve. With a least score of 1500, a player with 1499 is refused and one with 1500 is
// not. A player whom People::Find does not know passes only if no score is asked.
std::string WhyNotJoin(const Request& request, const Clan& clan) {
    const auto self = People::Find(request.Game, request.Player.UserID);
    if (clan.Members.size() >= MostMembers(request.Game)) return "This clan is full.";
    if (clan.Invite == "closed") return "This clan is closed to new members.";
    if (clan.LeastScore > 0 && (!self || self->Score < clan.LeastScore))
        return "This clan wants a war score of " + std::to_string(clan.LeastScore) + ".";
    return {};
}

Json Apply(Request& request) {
    Clans& clans = *request.Game.Clans;
    // The code in "ok" is 0 for a refusal, 1 for a new member and 2 for an application that waits.
    const auto answer = [](int ok, const std::string& text) {
        return Json{{"apply", {{"ok", ok}, {"msg", text}}}};
    };
    Clan* clan = clans.Find(request.Int("cid"));
    if (!clan) return answer(0, "This clan does not exist any more.");
    if (clans.OfMember(request.Player.UserID)) return answer(0, "You are in a clan already.");
    if (const std::string reason = WhyNotJoin(request, *clan); !reason.empty()) return answer(0, reason);
    if (clan->Invite == "approve") {
        constexpr std::size_t MostApplicants = 100;  // the clan's page shows all of them
        // Asked before the limit, so that a player who is among 100 applicants already hears that
        // he must wait, not that there are too many.
        if (clan->Applicants.contains(request.Player.UserID))
            return answer(2, "You have already applied to this clan. Wait for its answer.");
        if (clan->Applicants.size() >= MostApplicants)
            return answer(0, "This clan has too many open applications. Try again later.");
        // The player is no member yet, so his letters stay and the reply has no "clan" section.
        clan->Applicants[request.Player.UserID] = request.Now;
        clans.Touch(clan->ID);
        return answer(2, "You have applied. The clan will answer you.");
    }
    request.Player.Notes.Withdraw(ClanNews::Letter);
    clans.Touch(clan->ID);
    clans.Join(*clan, request.Player.UserID, request.Now);
    Json reply = answer(1, "Welcome to the clan!");
    reply["clan"] = ClanPages::Section(request);
    return reply;
}

Json Approve(Request& request) {
    Clans& clans = *request.Game.Clans;
    Clan& clan = OwnClan(request, "approve");
    const int userID = request.Int("auid");
    if (!clan.Applicants.contains(userID))
        throw Refusal("CLAN", "This application has been withdrawn or answered.");
    // Any status other than "approve" turns the application down.
    const bool isTaken = request.Text("status") == "approve";
    // The clan may have filled up since the player applied. Turning him down remains possible
    // then.
    if (isTaken && clan.Members.size() >= MostMembers(request.Game))
        throw Refusal("CLAN", "Your clan is full.");
    if (isTaken)
        ClanNews::TakeIn(request.Game, clan, userID, request.Now);
    else if (clan.Applicants.erase(userID) == 1)
        ClanNews::WriteTo(request.Game, userID, clan.Name + " has turned down your application.");
    clans.Touch(clan.ID);
    return {{"apply", {{"msg", isTaken ? "The clan has a new member." : "The application was turned down."}}},
            {"clan", ClanPages::Section(request)}};
}

// ---- in the clan ------------------------------------------------------------------------------------------

void SaveSettings(const Request& request, Clan& clan) {
    constexpr std::array<std::string_view, 3> Invites{"open", "approve", "closed"};
    constexpr std::array Scores{0, 1200, 1500, 1800, 2100, 2400};
    const bool hasInvite = request.Call.Has("invite"), hasScore = request.Call.Has("reqWarScore");
    if (request.Call.Has("msg")) OwnClan(request, "message");
    // The message has a right of its own; the description and the rules for joining share another.
    // A request with both kinds needs both rights.
    if (request.Call.Has("desc") || hasInvite || hasScore) OwnClan(request, "settings");
    // All refusals come before the first assignment below, so a request is saved as a whole or not
    // at all.
    if ((hasInvite && std::ranges::find(Invites, request.Text("invite")) == Invites.end()) ||
        (hasScore && std::ranges::find(Scores, request.Int("reqWarScore")) == Scores.end()))
        throw Refusal("CLAN", "There is no such rule for joining a clan.");
    RefuseLong(request.Text("msg"));
    RefuseLong(request.Text("desc"));
    // Refuses to replace a message that has changed since this member loaded it.
    const std::set<std::string> harmless{"", request.Text("msgBefore"), request.Text("msg")};
    // If a member loaded "A" and another has saved "B" since, sending "C" is refused, and the
    // refusal carries "B" as its text. An empty message or one that equals the new text may be
    // replaced. Without "msgBefore" there is no such test.
    if (request.Call.Has("msgBefore") && !harmless.contains(clan.Message))
        throw Refusal("CLANMSG", clan.Message);
    if (request.Call.Has("msg")) clan.Message = request.Text("msg");
    if (request.Call.Has("desc")) clan.Description = request.Text("desc");
    if (hasInvite) clan.Invite = request.Text("invite");
    if (hasScore) clan.LeastScore = request.Int("reqWarScore");
    request.Game.Clans->Touch(clan.ID);
}

Json Save(Request& request) {
    // Asks for no right, because any member may lend a hero; SaveSettings checks the rights for
    // the rest.
    Clan& clan = OwnClan(request);
    const int hero = request.Int("heroid");
    // Tested before the settings are saved, so a wrong hero stops the whole request. An id of 0 or
    // less means that no hero is to be lent.
    if (hero > 0 && !request.Player.Heroes.contains(hero))
        throw Refusal("CLAN", "You do not have this hero.");
    if (request.Call.Has("settings")) SaveSettings(request, clan);
    if (hero > 0) Support::Lend(request, hero);
    return {{"clan", ClanPages::Section(request)}};
}

Json Leave(Request& request) {
    Clans& clans = *request.Game.Clans;
    Clan& clan = OwnClan(request);
    // The id is copied because the clan may be gone after Leave, while Touch still needs it.
    const int id = clan.ID, self = request.Player.UserID;
    const bool isOwn = request.Text("luid") == "self" || request.Int("luid") == self;
    // A leader may go only as the last member; otherwise the clan would be left without one.
    if (isOwn && clan.Leader() == self && clan.Members.size() > 1)
        throw Refusal("CLAN", "Make another member the leader before you leave the clan.");
    // The comma first checks the right to remove members, then yields the id from LowerMember.
    // Neither runs for a player who leaves by himself.
    const int userID = isOwn ? self : (OwnClan(request, "remove"), LowerMember(request, clan, "luid"));
    if (!isOwn)
        ClanNews::WriteTo(request.Game, userID,
                          People::NameOf(request.Game, self) + " has removed you from " + clan.Name + ".");
    // The clan ends with its last member, so its applicants must be told now, while their list and
    // the clan's name can still be read.
    if (clan.Members.size() == 1)
        for (const auto& [applicant, since] : clan.Applicants)
            ClanNews::WriteTo(request.Game, applicant,
                              clan.Name + " no longer exists: its last member has left.");
    if (isOwn) request.Player.Notes.Withdraw(ClanNews::Letter);
    clans.Leave(userID);
    // Needed even if the clan has ended: Tell then finds no clan for this id and closes its
    // channels.
    clans.Touch(id);
    // Follows Leave, because the channels are set from the clan that the player has at this
    // moment.
    ClanNews::TellOutcast(request.Game, userID);
    if (isOwn) return {{"clan", ClanPages::Section(request)}};
    return {{"apply", {{"msg", "The player has been removed from the clan."}}},
            {"clan", ClanPages::Section(request)}};
}

Json Promote(Request& request) {
    Clans& clans = *request.Game.Clans;
    Clan& clan = OwnClan(request, "promote");
    const int self = request.Player.UserID, userID = LowerMember(request, clan, "puid");
    const std::string rank = request.Text("rank");
    const int place = clans.PlaceOf(rank);
    // PlaceOf is negative for an unknown rank. A player can give his own rank or a lower one: from
    // place 1 he may give 1 or 2, but not 0.
    if (place < 0 || place < clans.PlaceOf(clans.RankOf(self)))
        throw Refusal("CLAN", "You cannot give this rank.");
    // GiveRank changes only the member it is given, so the old leader steps down here; otherwise
    // the clan would have two.
    if (rank == Clans::Leader) clan.Members[self].Rank = Clans::Officer;
    ClanNews::GiveRank(request.Game, clan, userID, rank);
    return {{"apply", {{"msg", "The player has a new rank."}}}, {"clan", ClanPages::Section(request)}};
}

// ---- help between members ---------------------------------------------------------------------------------

// Gives the player's lent hero the renown that he has earned by helping others.
Json ClaimRenown(Request& request) {
    // No clan is asked for here, as the renown is read from the player's own profile.
    if (Support::RenownOf(request.Player) < 1) throw Refusal("CLAN", "There is no renown to claim.");
    Support::PayRenown(request);
    return Json::Object();
}

Json Participation(Request& request) {
    const Clan& clan = OwnClan(request, "participation");
    if (request.Text("stype") == "event")
        return {{"scores", Events::ScoresOf(request, clan, request.Text("id"))}};
    // Here "id" is the number of an area, whereas events take it as text. ClanQuest gives an empty
    // list if no quest is running in that area.
    return {{"scores", ClanQuest::Scores(request.Game, clan, request.Int("id"), request.Now)}};
}

// The keys are the values of "type" in requests. A new page can be reached only when it is entered
// here.
const std::map<std::string, Json (*)(Request&)> Pages{
    {"suggest", Suggest},     {"search", Search},
    {"create", Create},       {"apply", Apply},
    {"approve", Approve},     {"save", Save},
    {"leave", Leave},         {"promote", Promote},
    {"claimXP", ClaimRenown}, {"infoClanParticipate", Participation},
};

}  // namespace

namespace ClanPages {

Json Answer(Request& request) {
    const auto page = Pages.find(request.Text("type"));
    if (page == Pages.end())
        throw Refusal("REQUEST", "The server does not know this request.", Refusal::Shown::No);
    return page->second(request);
}

// Reads the stored state anew, so pages call it after their changes.
Json Section(Request& request) {
    const Clan* clan = request.Game.Clans->OfMember(request.Player.UserID);
    if (!clan) return {{"leave", 1}};
    return PeopleRecords(request.Game, request.Now).Own(*clan, request.Player.UserID);
}

}  // namespace ClanPages
