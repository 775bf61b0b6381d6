/*
 * Plays the chosen levels of the campaign many times with a careful and a plain simulated player,
 * and prints how often each wins compared with the level's goals. The constructor walks through
 * the areas in order with one Journey and keeps a copy of it at each chosen stop, as it stands on
 * arrival. Play then spreads the battles of one stop over several threads, joins them and prints a
 * row before the next stop begins. The threads share an atomic battle number and two tallies,
 * whose sums are guarded by a lock.
 */
#include "selfplay/Campaigns.h"

#include "base/Files.h"
#include "base/authored/Authored.h"
#include "battle/story/LevelID.h"
#include "play/Parties.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <stdexcept>
#include <thread>

namespace {

const std::filesystem::path WorldFolder = "localserver/world";

unsigned Threads() {
    const char* jobs = std::getenv("QUILLVANE_JOBS");
    // Text that is not a number gives 0, and so does an unknown number of processors; both end up
    // as one thread.
    return std::max(jobs ? unsigned(std::atoi(jobs)) : std::thread::hardware_concurrency(), 1u);
}

}  // namespace

Campaigns::Campaigns(const Wish& wish)
    : _wish(wish),
      _cards("content/cards/cards.json"),
      _rules(Parties::ReadRules(WorldFolder, _cards)),
      _levels(WorldFolder) {
    Journey journey(_rules, _cards, ReadAuthored("localserver/pages/rules.json"));
    const Json areas = ReadAuthored(WorldFolder / "areas.json");
    std::size_t battle = 0;
    for (const Json& area : areas.AsItems()) {
        const int id = int(area["id"].Int()), levels = int(area["levels"].Int());
        for (int number = 1; number <= levels; ++number) {
            const std::string name = LevelID(id, number).Name();
            const Level* level = _levels.Find(id, number);
            if (!level) throw std::runtime_error("there is no level " + name);
            // The battle number rises for levels that are left out too, so a level's goals do not
            // depend on the wish.
            const Goals goals = GoalsOf(++battle, number == 1, number == levels);
            if (wish.Levels.empty() || wish.Levels.contains(name))
                _stops.push_back({name, id, number, goals, level, journey});
            // Levels that are not chosen are passed as well, so later stops start with all that
            // came before. The copy above is taken first and does not contain what this level
            // brings.
            journey.Pass(name, int(area["level"].Int()), (*level)["won"]);
        }
        journey.Give(area["rewards"]);
    }
}

// The first level of an area is easy, its last one needs careful play or luck. Levels of the first hour can
// be won by new players.
Campaigns::Goals Campaigns::GoalsOf(std::size_t battle, bool isFirst, bool isLast) {
    // The first rule that matches decides: battle 3 gets the goals of a lesson even if it begins
    // an area, and the last level of an area gets those of the first hour if it is among the first
    // 11 battles. Each pair holds the least and the most wins in 100, for the careful player
    // first.
    constexpr std::size_t Lessons = 4, FirstHour = 11;
    if (battle <= Lessons) return {{{98, 100}, {95, 100}}};
    if (isFirst) return {{{95, 100}, {80, 100}}};
    if (battle <= FirstHour) return {{{95, 100}, {35, 100}}};
    if (isLast) return {{{70, 95}, {1, 50}}};
    return {};
}

bool Campaigns::Play() {
    std::printf(
        "wins in 100; - and + are below and above what the level is made for\n"
        "own and basic: cards that can be played when a turn begins, of those in hand\n"
        "choice: turns in 100 in which several kinds of cards can be played\n"
        "mana: what each hero has left when a turn ends; hurt: life that is lost, of 100\n"
        "level  careful    plain  rounds         own       basic  choice  mana  hurt\n");
    bool isClean = true;
    for (const Stop& stop : _stops) {
        Tallies tallies;
        std::atomic<int> next = 0;
        std::vector<std::thread> threads;
        for (unsigned i = 0; i < Threads(); ++i)
            threads.emplace_back([&] {
                // Even numbers go to the careful player and odd ones to the plain player: 6 and 7
                // are battle 3 of each, played with the same seed.
                for (int battle = next++; battle < 2 * _wish.Battles; battle = next++)
                    Play(stop, Player::Kind(battle % 2), battle / 2, tallies[std::size_t(battle % 2)]);
            });
        for (std::thread& thread : threads) thread.join();
        Print(stop, tallies);
        // Only errors make the result false; missing a goal does not.
        isClean &= tallies[0].Errors + tallies[1].Errors == 0;
    }
    return isClean;
}

void Campaigns::Play(const Stop& stop, Player::Kind kind, int battle, Tally& tally) const {
    // The seed depends on level and battle alone, not on the thread that plays it. Level 3 of area
    // 2 puts 203 into the upper 32 bits.
    const std::uint64_t seed = (std::uint64_t(100 * stop.Area + stop.Number) << 32) + std::uint64_t(battle);
    const bool isRecorded = !_wish.Record.empty() && battle == 0 && kind == Player::Kind::Careful;
    try {
        Journey journey = stop.Comes;
        Occasion where;
        where.Battle = 1 + battle;
        where.Player = 1000;
        where.Area = stop.Area;
        where.Level = stop.Number;
        Fight fight(_rules, _cards, *stop.Place, journey.Company(), where, seed);
        const Course course = Player(kind, seed).Play(fight, journey, isRecorded);
        tally.Add(course);
        if (isRecorded)
            WriteFile(
                _wish.Record / (stop.Name + ".json"),
                Json{{"load", course.Load}, {"answers", course.Answers}, {"positions", course.Positions}}
                    .Print());
    } catch (const std::exception& error) {
        // Errors are counted here because an exception that left the thread would end the whole
        // program.
        ++tally.Errors;
        std::fprintf(stderr, "%s, %s player, battle %d: %s\n", stop.Name.c_str(),
                     kind == Player::Kind::Careful ? "careful" : "plain", battle, error.what());
    }
}

void Campaigns::Tally::Add(const Course& course) {
    // A course without orders is not counted as a fight, so it does not lower the averages.
    if (course.Orders == 0) return;
    const std::lock_guard lock(Adding);
    ++Fought;
    Won += course.Ended == Outcome::Won;
    Rounds += course.Rounds;
    Hurt += course.Hurt;
    Held.Add(course.Held);
}

double Campaigns::Tally::PerFight(int sum) const { return double(sum) / std::max(1, Fought); }

double Campaigns::Tally::PerTurn(int sum) const { return double(sum) / std::max(1, Held.Turns); }

void Campaigns::Print(const Stop& stop, const Tallies& tallies) {
    std::printf("%-5s", stop.Name.c_str());
    if (tallies[0].Fought + tallies[1].Fought == 0) {
        std::printf("  no battle\n");
        return;
    }
    for (std::size_t kind = 0; kind < tallies.size(); ++kind) {
        const double wins = 100 * tallies[kind].PerFight(tallies[kind].Won);
        const Goal& goal = stop.Aims[kind];
        // For a goal of 70 to 95, 69 wins get '-' and 96 get '+'; the limits themselves count as
        // met.
        std::printf("  %6.1f%c", wins, wins < goal.Least ? '-' : wins > goal.Most ? '+' : ' ');
    }
    // The remaining columns describe the careful player only.
    const Tally& careful = tallies[0];
    const Hands& held = careful.Held;
    std::printf("  %6.1f  %4.1f of %3.1f  %4.1f of %3.1f  %6.0f  %4.1f  %4.0f\n",
                careful.PerFight(careful.Rounds), careful.PerTurn(held.OwnPlayable),
                careful.PerTurn(held.Own), careful.PerTurn(held.BasicPlayable), careful.PerTurn(held.Basic),
                100 * careful.PerTurn(held.Choices), double(held.PowerLeft) / std::max(1, held.Ends),
                careful.PerFight(careful.Hurt));
    std::fflush(stdout);
}
