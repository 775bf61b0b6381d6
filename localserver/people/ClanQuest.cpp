#include "people/ClanQuest.h"

#include "base/Calendar.h"
#include "people/People.h"
#include "play/Areas.h"
#include "play/Debts.h"
#include "play/Request.h"
#include "play/World.h"
#include "state/Clans.h"
#include "state/Profile.h"
#include "state/Villagers.h"

#include <algorithm>
#include <optional>
#include <set>
#include <utility>
#include <vector>

namespace {

using Calendar::Day, Calendar::Week;

// The latest weeks with a reward are stored for each player, so that no week pays him twice.
constexpr std::size_t Remembered = 3;
constexpr int LifeOfBattle = 1;  // life that a victory adds, as clients show
constexpr const char* Won = "Your clan has won here. The next quest can begin when the time is up.";

// A clan's quest.
struct Run {
    const Clan& Of;
    std::int64_t Start = 0;
    const Area& Place;

    bool IsNoted() const { return Of.Quest.Start == Start; }  // whether the clan's record is of this quest
};

// In clans that a villager leads, a quest begins each week.
bool IsWeekly(const Clan& clan) { return Villagers::IsOne(clan.Leader()); }

std::optional<Run> RunOf(const World& world, const Clan& clan, std::int64_t now) {
    const Area& area = world.Areas->OfClans();
    std::int64_t start = clan.Quest.Start;
    // A quest that begins more than a day ahead was started by a wrong clock, and counts as over. If the
    // clock was set back by less, the quest goes on.
    const auto isOver = [&] { return start + Week.Length <= now || start > now + Day.Length; };
    if (IsWeekly(clan) && isOver()) start = now - Week.Passed(now);
    if (area.ID == 0 || start == 0 || isOver()) return {};
    return Run{clan, start, area};
}

// The first villager wins a battle on the first day, each further one two days later.
int AddedByVillager(int place, const Run& run, std::int64_t now) {
    return run.Start + 2 * place * Day.Length <= now ? LifeOfBattle : 0;
}

// What each member has added, also those who have left since.
std::map<int, int> AddedTo(const Run& run, std::int64_t now) {
    std::map<int, int> added;
    if (run.IsNoted()) added = run.Of.Quest.Added;
    int place = 0;
    for (const auto& [userID, member] : run.Of.Members)
        if (Villagers::IsOne(userID))
            if (const int life = AddedByVillager(place++, run, now); life > 0) added[userID] = life;
    return added;
}

int LifeOf(const Run& run, std::int64_t now) {
    int life = 0;
    for (const auto& [userID, added] : AddedTo(run, now)) life += added;
    return std::min(life, run.Place.Life);
}

bool IsWon(const Run& run, std::int64_t now) { return LifeOf(run, now) >= run.Place.Life; }

bool HasHadShare(const Profile& player, std::int64_t begun) {
    return player.Notes.SharedWeeks.contains(std::to_string(Week.NumberAt(begun)));
}

// Players who still have to get the reward. It is for all who have won a battle for the quest, even if they
// have left, and for all who were members when it began.
std::set<int> WinnersOf(const World& world, const Run& run, std::int64_t now) {
    std::set<int> winners;
    if (!IsWon(run, now)) return winners;
    for (const auto& [userID, life] : AddedTo(run, now)) winners.insert(userID);
    for (const auto& [userID, member] : run.Of.Members)
        if (member.Since <= run.Start) winners.insert(userID);
    std::erase_if(winners, [&](int userID) {
        return !world.Profiles->All().contains(userID) ||
               (run.IsNoted() && run.Of.Quest.Shared.contains(userID));
    });
    return winners;
}

void Share(World& world, const Run& run, std::int64_t now) {
    const std::set<int> winners = WinnersOf(world, run, now);
    if (winners.empty()) return;
    const Json& rewards = run.Place.Authored["rewards"];
    Clan::QuestRun& quest = world.Clans->Find(run.Of.ID)->Quest;
    if (!run.IsNoted()) quest = {.Start = run.Start};
    const std::string week = std::to_string(Week.NumberAt(run.Start));
    for (const int userID : winners) {
        quest.Shared.insert(userID);
        Profile player = *world.Profiles->Find(userID);
        std::set<std::string>& weeks = player.Notes.SharedWeeks;
        if (!weeks.insert(week).second) continue;  // one reward a week, even if the player has changed clans
        if (weeks.size() > Remembered) weeks.erase(weeks.begin());
        Debts::Note(player, now, "Clan quest won: your reward.", rewards);
        world.Profiles->Keep(std::move(player));
    }
    world.Clans->Touch(run.Of.ID);
}

}  // namespace

namespace ClanQuest {

Json Section(const World& world, const Clan& clan, std::int64_t now) {
    const auto run = RunOf(world, clan, now);
    if (!run) return Json::List();
    return Json::List({{{"ID", run->Place.ID},
                        {"name", run->Place.Authored["name"]},
                        {"lvl", run->Place.Level},
                        {"life", LifeOf(*run, now)},
                        {"lifet", run->Place.Life},
                        {"time", run->Start + Week.Length - now},
                        {"timet", Week.Length}}});
}

Json Scores(const World& world, const Clan& clan, int area, std::int64_t now) {
    Json scores = Json::List();
    const auto run = RunOf(world, clan, now);
    if (!run || run->Place.ID != area) return scores;
    for (const auto& [userID, added] : AddedTo(*run, now))
        scores.Add({{"id", userID}, {"un", People::NameOf(world, userID)}, {"s", added}});
    return scores;
}

std::string WhyNoShare(const World& world, const Profile& player, std::int64_t now) {
    const Clan* clan = world.Clans->OfMember(player.UserID);
    const auto run = clan ? RunOf(world, *clan, now) : std::nullopt;
    if (run && IsWon(*run, now)) return Won;
    return HasHadShare(player, run ? run->Start : now)
               ? "You already got this week's clan reward. Your wins still help your clan."
               : "";
}

Json Enter(const Request& request, const Area& area) {
    const World& world = request.Game;
    const Clan* clan = world.Clans->OfMember(request.Player.UserID);
    if (!clan) throw Refusal("Clan Quest", "You must be part of a clan to enter this place.");
    const auto run = RunOf(world, *clan, request.Now);
    const bool hasBegun = run && LifeOf(*run, request.Now) > 0;
    if (!hasBegun && !world.Clans->May(request.Player.UserID, "initiateQuest"))
        throw Refusal("Clan Quest", "Only full clan members can initiate Clan Quests.");
    if (hasBegun && IsWon(*run, request.Now)) throw Refusal("Clan Quest", Won);
    if (Attacks.Left(request.Player, request.Now) < area.Attacks)
        throw Refusal("Clan Quest", "You have no attacks left. Wait for the next one.");
    return {{"clan", clan->ID}, {"start", run ? run->Start : 0}};
}

std::string Count(Request& request, const Area& area, const Json& stakes) {
    World& world = request.Game;
    Clan* clan = world.Clans->OfMember(request.Player.UserID);
    if (!clan) return "You have no clan any more.";
    if (stakes["clan"].Int(clan->ID) != clan->ID) return "You fought for another clan";
    const auto known = RunOf(world, *clan, request.Now);
    if (const std::int64_t start = stakes["start"].Int(); start != 0 && (!known || known->Start != start))
        return "This clan quest is over";
    // The player had these attacks when he entered. Some may be missing if the clock was set back since.
    Attacks.Take(request.Player, std::min(area.Attacks, Attacks.Left(request.Player, request.Now)),
                 request.Now);
    if (!known || !known->IsNoted()) clan->Quest = {.Start = known ? known->Start : request.Now};
    clan->Quest.Added[request.Player.UserID] += LifeOfBattle;
    world.Clans->Touch(clan->ID);
    const Run run = *RunOf(world, *clan, request.Now);
    const int life = LifeOf(run, request.Now);
    const int total = area.Life;
    const std::string state = life < total
                                  ? "Clan quest: " + std::to_string(life) + " of " + std::to_string(total)
                                  : "Clan Quest Won!";
    return HasHadShare(request.Player, run.Start) ? state + " (You already got this week's reward.)" : state;
}

void TakeOver(World& world) {
    std::vector<int> players;
    for (const auto& [userID, profile] : world.Profiles->All())
        if (!profile.Notes.ClanQuest.IsNull()) players.push_back(userID);
    for (const int userID : players) {
        Profile player = *world.Profiles->Find(userID);
        const Json own = std::exchange(player.Notes.ClanQuest, {});
        world.Profiles->Keep(std::move(player));
        Clan* clan = world.Clans->Find(int(own["clan"].Int()));
        if (!clan) continue;
        Clan::QuestRun& quest = clan->Quest;
        const std::int64_t start = own["start"].Int();
        if (IsWeekly(*clan) && quest.Start < start) quest = {.Start = start};
        if (quest.Start != start) continue;
        if (own["added"].Int() > 0) quest.Added[userID] = int(own["added"].Int());
        if (own["shared"].Int() == 1) quest.Shared.insert(userID);
        world.Clans->Touch(clan->ID);
    }
}

void Decide(World& world, std::int64_t now) {
    for (const auto& [id, clan] : std::as_const(*world.Clans).All()) {
        // The last quest may have been won in its last hours, without a request to the server since.
        const std::int64_t end = clan.Quest.Start + Week.Length;
        if (const auto last = RunOf(world, clan, end - 1); end <= now && last) Share(world, *last, end - 1);
        if (const auto run = RunOf(world, clan, now)) Share(world, *run, now);
    }
}

}  // namespace ClanQuest
