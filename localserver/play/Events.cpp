/*
 * Runs a series of timed events whose schedule is computed: the present time divided by the length
 * of a cycle is the event's number, and its start, end and entry follow from that. During an
 * event, Count turns deeds into points in the player's record and notes the milestones reached.
 * After the end, Decide ranks everyone and writes place and prize into the records still open.
 * Section, News and Current tell clients, with a live ranking until the place is settled. Section
 * also drops records older than the last event, so Decide has to settle them before.
 */
#include "play/Events.h"

#include "people/People.h"
#include "play/Campaign.h"
#include "play/Debts.h"
#include "play/HeroList.h"
#include "play/Request.h"
#include "play/World.h"
#include "state/Clans.h"
#include "state/Profile.h"
#include "state/Villagers.h"
#include "war/Standing.h"

#include <algorithm>
#include <map>
#include <set>
#include <sstream>
#include <string_view>
#include <utility>

namespace {

constexpr std::int64_t Hour = 3600;
constexpr std::size_t Podium = 3;

// One event: its number, its times, and its entry in events.json. On a server without a world the only event
// is an empty one, which was over in 1970.
struct Run {
    // With everyHours 72 and lastsHours 48, a cycle takes 259200 seconds. At 600000 the number is
    // 2, the start 518400 and the end 691200; a pause follows until 777600. Entries repeat: with
    // three of them, number 7 uses entry 1. The max prevents a division by 0 if there are none.
    Run(const World& world, std::int64_t number)
        : Number(number),
          Start(number * Pause(world)),
          End(Start + world.Events["lastsHours"].Int(1) * Hour),
          Event(world.Events["events"].At(std::size_t(number) %
                                          std::max<std::size_t>(world.Events["events"].Size(), 1))) {}
    static Run At(const World& world, std::int64_t now) { return {world, now / Pause(world)}; }
    // Seconds from the start of one event to the start of the next.
    static std::int64_t Pause(const World& world) {
        constexpr std::int64_t Never = 1'000'000'000;
        return world.Events["everyHours"].Int(Never) * Hour;
    }
    std::string ID() const { return std::string(Name) + std::to_string(Number); }
    static std::int64_t NumberOf(const std::string& id) { return Json(id.substr(Name.size())).Int(); }

    static constexpr std::string_view Name = "event";
    std::int64_t Number = 0, Start = 0, End = 0;
    const Json& Event;
};

// ---- deeds and points -------------------------------------------------------------------------------------

using Deeds = std::map<std::string, std::int64_t>;

// The player's record of an event; an empty one if he has none. Only the last two events have records.
const EventRecord& NotesOf(const Profile& player, const std::string& event) {
    // Static, because a reference to it is returned. Reading a missing record this way does not
    // create one.
    static const EventRecord None{};
    const auto own = player.Notes.Events.find(event);
    return own == player.Notes.Events.end() ? None : own->second;
}
const EventRecord& NotesOf(const Profile& player, const Run& run) { return NotesOf(player, run.ID()); }

std::int64_t CountOf(const Deeds& deeds, const Json& goal) {
    const auto deed = deeds.find(goal["deed"].Text());
    return deed == deeds.end() ? 0 : deed->second;
}

// Adds up afresh from all deeds. Goals pay for each time, extras once: 3 deeds at 10 points, and
// an extra of 50 for 3 times, give 80.
std::int64_t PointsFor(const Json& event, const Deeds& deeds) {
    std::int64_t points = 0;
    for (const Json& goal : event["goals"].AsItems()) points += CountOf(deeds, goal) * goal["points"].Int();
    for (const Json& goal : event["extras"].AsItems())
        if (CountOf(deeds, goal) >= goal["times"].Int()) points += goal["points"].Int();
    return points;
}

// ---- places -----------------------------------------------------------------------------------------------

// `answered`: the player of the running request, whose new points are not stored yet.
Ranking RankingOf(const World& world, const Run& run, std::int64_t now, const Profile* answered = nullptr) {
    std::vector<Ranking::Row> rows;
    // Kept between 0 and the event's length, so villagers have all their points once it is over.
    const std::int64_t elapsed = std::clamp<std::int64_t>(now - run.Start, 0, run.End - run.Start);
    // The product comes before the division, so that little is lost by rounding: a villager with
    // 90 points has 22 after 12 of 48 hours. People without a profile get 0.
    const auto pointsOf = [&](int userID) -> std::int64_t {
        // Villagers get their points evenly over the time of the event.
        if (Villagers::IsOne(userID))
            return Villagers::PointsOf(userID, run.Number) * elapsed / (run.End - run.Start);
        if (answered && answered->UserID == userID) return NotesOf(*answered, run).Points;
        const auto player = world.Profiles->All().find(userID);
        return player == world.Profiles->All().end() ? 0 : NotesOf(player->second, run).Points;
    };
    for (const Person& person : People::All(world, answered ? answered->UserID : 0))
        rows.push_back({person.UserID, person.Clan, pointsOf(person.UserID)});
    return Ranking(std::move(rows));
}

Json Winners(const World& world, const Ranking& ranking) {
    Json winners = Json::List();
    for (const Ranking::Row& row : ranking.Rows()) {
        if (winners.Size() == Podium) break;
        const auto person = People::Find(world, row.UserID);
        const Clan* clan = world.Clans->Find(row.Clan);
        winners.Add({{"un", person->Name},
                     {"cn", clan ? clan->Name : ""},
                     {"p", world.Heroes->FigureOf(person->Hero)},
                     {"s", row.Score}});
    }
    return winners;
}

// ---- prizes -----------------------------------------------------------------------------------------------

const Json& TierOf(const Json& event, int place) {
    static const Json None{};
    const auto& tiers = event["tiers"].AsItems();
    // Finds the first tier that reaches down to the place, so tiers must be listed from best to
    // worst. With "worst" at 1, 3 and 10, place 2 gets the second tier and place 11 nothing. Place
    // 0 means not ranked.
    const auto tier =
        std::ranges::find_if(tiers, [&](const Json& one) { return place <= one["worst"].Int(); });
    return place == 0 || tier == tiers.end() ? None : (*tier)["rewards"];
}

// Notes the rewards for all sums of points that the player has reached, each once.
void PayMilestones(Profile& player, const Run& run, std::int64_t when) {
    EventRecord& own = player.Notes.Events[run.ID()];
    for (const Json& milestone : run.Event["milestones"].AsItems()) {
        const std::int64_t points = milestone["points"].Int();
        // Milestone holds the highest sum already noted. With 100 noted and 350 points, milestones
        // at 100, 300 and 500 yield just the one at 300. They have to be listed in rising order,
        // or a lower one after a higher one would be skipped.
        if (points > own.Points || points <= own.Milestone) continue;
        own.Milestone = points;
        Debts::Note(player, when, run.Event["name"].Text() + ": " + std::to_string(points) + " points.",
                    milestone["rewards"]);
    }
}

// Whether the player has taken part and has no final place yet.
bool IsOpen(const EventRecord& own) { return own.Points > 0 && !own.Place && !own.HasPrize; }

void End(World& world, const Run& run) {
    // Ranked as of the end, so that a late call gives the same points to villagers. Done once,
    // before any record changes.
    const Ranking ranking = RankingOf(world, run, run.End);
    for (const Ranking::Row& row : ranking.Rows()) {
        auto player = world.Profiles->Find(row.UserID);
        // People without a profile and players whose place is already set are skipped, so ending
        // an event twice adds nothing.
        if (!player || !IsOpen(NotesOf(*player, run))) continue;
        PayMilestones(*player, run, run.End);
        const int place = ranking.SharedPlaceOf(row.UserID);
        const Json& prize = TierOf(run.Event, place);
        // Setting Place closes the record for IsOpen. HasPrize is false if no tier reaches down to
        // the place.
        EventRecord& own = player->Notes.Events[run.ID()];
        own.Place = place;
        own.HasPrize = !prize.IsNull();
        Debts::Note(*player, run.End, run.Event["name"].Text() + ": place " + std::to_string(place) + ".",
                    prize);
        world.Profiles->Keep(std::move(*player));
    }
}

// ---- records for clients ----------------------------------------------------------------------------------

// Raids are locked to beginners: their goal tells what opens them.
std::string TextOf(const Json& goal, const Profile& player) {
    const bool isLocked = goal["deed"].Text() == "raid" && !Standing::MayRaid(player);
    return goal["text"].Text() +
           (isLocked ? " (needs three heroes of level " + std::to_string(Villagers::LeastLevel) + ")" : "");
}

Json Goals(const Json& authored, const Deeds& deeds, const Profile& player) {
    Json goals = Json::List();
    for (const Json& goal : authored.AsItems()) {
        // A goal without "times" gets -1: it is never done, and its bare count is shown. With 5
        // times and 7 deeds, 5 is shown.
        const std::int64_t times = goal["times"].Int(-1), count = CountOf(deeds, goal);
        const bool isDone = times > 0 && count >= times;
        Json told{{"ID", goal["deed"].Text() + goal["times"].Text()},
                  {"tx", TextOf(goal, player)},
                  {"t", times},
                  {"p", isDone ? times : count},
                  {"co", Json::List({int(isDone), 1})},
                  {"rw", Json::List({goal["points"].Text()})}};
        if (isDone) told["uo"] = Json::List({player.UserID});
        goals.Add(std::move(told));
    }
    return goals;
}

Json Table(const Request& request, const Json& authored, const char* key) {
    Json table = Json::Object();
    for (const Json& entry : authored.AsItems())
        table[entry[key].Text()] = request.Game.Campaign->Rewards(entry["rewards"]);
    return table;
}

Json Tell(const Request& request, const Run& run) {
    const Ranking ranking = RankingOf(request.Game, run, request.Now, &request.Player);
    const EventRecord& own = NotesOf(request.Player, run);
    // A settled place stays as it is, even if the ranking would now come out differently. Until
    // then the live one is used.
    const int place = own.Place.value_or(ranking.SharedPlaceOf(request.Player.UserID));
    Json told{{"ID", run.ID()},
              {"n", run.Event["name"]},
              {"d", run.Event["text"]},
              {"s", "user"},
              {"a", int(request.Now < run.End)},
              {"sc", own.Points},
              {"usc", own.Points},
              {"urw", int(own.HasPrize)},
              {"mo", Goals(run.Event["goals"], own.Deeds, request.Player)},
              {"eo", Goals(run.Event["extras"], own.Deeds, request.Player)},
              {"rrw", Table(request, run.Event["tiers"], "worst")},
              {"ms", Table(request, run.Event["milestones"], "points")},
              {"tr", Winners(request.Game, ranking)}};
    if (request.Now < run.End) told["dl"] = run.End - request.Now;
    // Without a place, both keys are left out. "r" counts from 0: place 3 gives "r" 2 and "rs" 3.
    if (place > 0) told.Merge({{"r", place - 1}, {"rs", place}});
    return told;
}

}  // namespace

namespace Events {

void Decide(World& world, std::int64_t now) {
    const Run current = Run::At(world, now);
    // During an event, the one before it is the last that has ended; in the pause afterwards, it
    // is the event itself.
    const std::int64_t last = now < current.End ? current.Number - 1 : current.Number;
    if (std::exchange(world.LastEvent, last) == last) return;
    // Open records can come from several events if no call came in between. The numbers are
    // collected first, since End writes profiles back, which must not happen while their records
    // are looped over.
    std::set<std::int64_t> ended;
    for (const int userID : world.Profiles->Competitors())
        for (const auto& [id, own] : world.Profiles->All().at(userID).Notes.Events)
            if (const std::int64_t number = Run::NumberOf(id); number <= last && IsOpen(own))
                ended.insert(number);
    for (const std::int64_t number : ended) End(world, Run(world, number));
}

Json Section(Request& request) {
    const Run now = Run::At(request.Game, request.Now), last(request.Game, now.Number - 1);
    // A record erased here can get no prize any more.
    std::erase_if(request.Player.Notes.Events, [&](const auto& own) {
        // Compared by number, so that it also works after the clock was set back.
        return Run::NumberOf(own.first) < last.Number;
    });
    const auto tookPart = [&](const Run& run) { return NotesOf(request.Player, run).Points > 0; };
    Json told = Json::List();
    if (request.Now < now.End || tookPart(now)) told.Add(Tell(request, now));
    // The last event is told as well while a new one is on. In a pause, the event that has just
    // ended is still the present one by number, and the line above tells it.
    if (request.Now < now.End && tookPart(last)) told.Add(Tell(request, last));
    return told;
}

Json News(Request& request) {
    constexpr std::size_t MostKnown = 50;  // more events than any client remembers
    const Run current = Run::At(request.Game, request.Now), last(request.Game, current.Number - 1);
    Json told = Section(request);
    std::set<std::string> ids;
    for (const Json& one : told.AsItems()) ids.insert(one["ID"].Text());
    std::istringstream known(request.Text("evs"));
    for (std::string id; told.Size() < MostKnown && std::getline(known, id, ',');)
        if (ids.insert(id).second) {
            Json over{{"ID", id}, {"a", 0}, {"sr", 0}};
            // The present event gets here only when it is over, since Section tells it while it is
            // on. Ranking as of the end gives villagers their full points.
            for (const Run* run : {&current, &last})  // the client may be showing this event
                if (run->ID() == id)
                    over["tr"] = Winners(request.Game, ::RankingOf(request.Game, *run, run->End));
            told.Add(std::move(over));
        }
    return told;
}

void Count(Request& request, const std::vector<std::string>& deeds) {
    const Run run = Run::At(request.Game, request.Now);
    if (request.Now >= run.End) return;
    EventRecord& own = request.Player.Notes.Events[run.ID()];
    for (const std::string& deed : deeds) ++own.Deeds[deed];
    // Points have to be derived before the milestones are checked against them, and Pay comes last
    // so that it finds what was just noted.
    own.Points = PointsFor(run.Event, own.Deeds);
    PayMilestones(request.Player, run, request.Now);
    Debts::Pay(request);
}

// Leaves out "dl" and "tr", which change each second: battles store replies that have this record, and may
// send them again later.
Json Current(const Request& request) {
    const Run run = Run::At(request.Game, request.Now);
    if (request.Now >= run.End) return {};
    Json told = Tell(request, run);
    for (const char* key : {"dl", "tr"}) told.Remove(key);
    return Json::List({told});
}

Ranking RankingOf(const World& world, const std::string& event, std::int64_t now) {
    // Older events are not ranked any more.
    const Run current = Run::At(world, now), last(world, current.Number - 1);
    for (const Run* run : {&current, &last})
        if (run->ID() == event) return ::RankingOf(world, *run, now);
    // An ID that is neither of the two gives a ranking without rows.
    return Ranking({});
}

Json ScoresOf(const Request& request, const Clan& clan, const std::string& event) {
    Json scores = Json::List();
    for (const auto& [userID, member] : clan.Members) {
        const auto profile = request.Game.Profiles->All().find(userID);
        // Members without a profile are left out, and so are those without points.
        if (profile == request.Game.Profiles->All().end()) continue;
        if (const std::int64_t points = NotesOf(profile->second, event).Points; points > 0)
            scores.Add({{"id", userID}, {"un", People::NameOf(request.Game, userID)}, {"s", points}});
    }
    return scores;
}

Json Coming(const World& world) {
    const std::int64_t now = world.Clock.Now();
    // With a cycle of 259200 seconds and the clock at 600000, the next number is 3. It starts at
    // 777600, so "dl" is 177600.
    const Run next(world, Run::At(world, now).Number + 1);
    if (next.Event.IsNull()) return {{"ev", Json::List()}};
    return {{"ev", Json::List({{{"ID", next.ID()}, {"n", next.Event["name"]}, {"dl", next.Start - now}}})}};
}

}  // namespace Events
