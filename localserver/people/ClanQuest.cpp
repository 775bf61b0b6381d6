#include "people/ClanQuest.h"

#include "frame/World.h"
#include "people/People.h"
#include "play/Gifts.h"
#include "play/Request.h"

#include <algorithm>
#include <optional>
#include <utility>

namespace {

constexpr std::int64_t Day = std::int64_t{24} * 3600, Week = 7 * Day;
constexpr int LifeOfBattle = 3, LifeOfVillager = 2;

// What a clan has begun.
struct Run {
    const Clan& Of;
    std::int64_t Start = 0;
    int Area = 0;
};

std::optional<Run> RunOf(const World& world, const Clan& clan, std::int64_t now, std::int64_t lasts = Week) {
    const int area = world.Campaign.ClanArea();
    std::int64_t start = clan.Quest["start"].Int();
    if (clan.Quest["weekly"].Int() == 1 && start + Week <= now) start = now - now % Week;
    if (area == 0 || start == 0 || start + lasts <= now) return {};
    return Run{clan, start, area};
}

// A player's notes of it: the clan, its start, what he has added, and whether he has had his share.
bool IsOf(const Json& notes, const Run& run) {
    return notes["clan"].Int() == run.Of.ID && notes["start"].Int() == run.Start;
}

int AddedBy(const Profile& player, const Run& run) {
    const Json& notes = player.Notes.ClanQuest;
    return IsOf(notes, run) ? int(notes["added"].Int()) : 0;
}

// One villager goes there on the first day, the next on the second.
int AddedByVillager(int place, const Run& run, std::int64_t now) {
    return run.Start + place * Day <= now ? LifeOfVillager : 0;
}

// By user; also of those who have left since. The player who is answered is not in the table yet.
std::map<int, int> AddedTo(const World& world, const Run& run, std::int64_t now,
                           const Profile* player = nullptr) {
    std::map<int, int> added;
    for (const auto& [userID, profile] : world.Profiles.All())
        if (const int life = AddedBy(player && player->UserID == userID ? *player : profile, run); life > 0)
            added[userID] = life;
    int place = 0;
    for (const auto& [userID, member] : run.Of.Members)
        if (Villagers::IsOne(userID))
            if (const int life = AddedByVillager(place++, run, now); life > 0) added[userID] = life;
    return added;
}

int LifeOf(const World& world, const Run& run, std::int64_t now, const Profile* player = nullptr) {
    int life = 0;
    for (const auto& [userID, added] : AddedTo(world, run, now, player)) life += added;
    return std::min(life, world.Campaign.LifeOf(run.Area));
}

}  // namespace

namespace ClanQuest {

Json Section(const World& world, const Clan& clan, std::int64_t now) {
    const auto run = RunOf(world, clan, now);
    if (!run) return Json::List();
    return Json::List({{{"ID", run->Area},
                        {"name", (*world.Campaign.Find(run->Area))["name"]},
                        {"lvl", world.Campaign.LevelOf(run->Area)},
                        {"life", LifeOf(world, *run, now)},
                        {"lifet", world.Campaign.LifeOf(run->Area)},
                        {"time", run->Start + Week - now},
                        {"timet", Week}}});
}

Json Scores(const World& world, const Clan& clan, int area, std::int64_t now) {
    Json scores = Json::List();
    const auto run = RunOf(world, clan, now);
    if (!run || run->Area != area) return scores;
    for (const auto& [userID, added] : AddedTo(world, *run, now))
        scores.Add({{"id", userID}, {"un", People::NameOf(world, userID)}, {"s", added}});
    return scores;
}

void CheckEntry(const Request& request, int area) {
    const World& world = request.Game;
    const Clan* clan = world.Clans.OfMember(request.Player.UserID);
    if (!clan) throw Refusal("Clan Quest", "Only clans can enter this place.");
    const auto run = RunOf(world, *clan, request.Now);
    const int life = run ? LifeOf(world, *run, request.Now) : 0;
    if (life == 0 && !world.Clans.May(request.Player.UserID, "initiateQuest"))
        throw Refusal("Clan Quest", "Only full clan members can initiate Clan Quests.");
    if (life >= world.Campaign.LifeOf(area)) throw Refusal("Clan Quest", "Your clan has won here already.");
    if (Attacks.Left(request.Player, request.Now) < world.Campaign.ClanCostOf(area))
        throw Refusal("Clan Quest", "You have no attacks left. Wait for the next one.");
}

std::string Count(Request& request, int area) {
    World& world = request.Game;
    Clan* clan = world.Clans.OfMember(request.Player.UserID);
    if (!clan) return "You have no clan any more.";
    // He has had them when he went in, and nobody takes them anywhere else.
    Attacks.Take(request.Player,
                 std::min(world.Campaign.ClanCostOf(area), Attacks.Left(request.Player, request.Now)),
                 request.Now);
    if (!RunOf(world, *clan, request.Now)) clan->Quest["start"] = request.Now;
    const Run run = *RunOf(world, *clan, request.Now);
    const int added = AddedBy(request.Player, run);
    request.Player.Notes.ClanQuest = {
        {"clan", clan->ID}, {"start", run.Start}, {"added", added + LifeOfBattle}};
    world.Clans.Touch(clan->ID);
    const int life = LifeOf(world, run, request.Now, &request.Player), total = world.Campaign.LifeOf(area);
    return life < total ? "Clan quest: " + std::to_string(life) + " of " + std::to_string(total)
                        : "Clan Quest Won!";
}

void Share(Request& request) {
    const World& world = request.Game;
    const Clan* clan = world.Clans.OfMember(request.Player.UserID);
    // It waits for those who were away when the others won.
    const auto run = clan ? RunOf(world, *clan, request.Now, 4 * Week) : std::nullopt;
    if (!run) return;
    const bool isOld = clan->Members.at(request.Player.UserID).Since <= run->Start;
    Json& notes = request.Player.Notes.ClanQuest;
    if ((!isOld && AddedBy(request.Player, *run) == 0) || (IsOf(notes, *run) && notes["shared"].Int() == 1))
        return;
    if (LifeOf(world, *run, request.Now, &request.Player) < world.Campaign.LifeOf(run->Area)) return;
    notes = {
        {"clan", clan->ID}, {"start", run->Start}, {"added", AddedBy(request.Player, *run)}, {"shared", 1}};
    Gifts::Add(request, "Clan quest won: your clan's share, less the drinks.",
               (*world.Campaign.Find(run->Area))["rewards"]);
}

}  // namespace ClanQuest
