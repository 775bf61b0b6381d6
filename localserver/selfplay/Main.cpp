#include "base/Files.h"
#include "battle/story/Levels.h"
#include "play/CardList.h"
#include "play/Companies.h"
#include "selfplay/Journey.h"
#include "selfplay/Player.h"

#include <array>
#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <set>
#include <sstream>
#include <thread>

namespace {

struct Wish {
    int Battles = 100;  // of each level, by each kind of player
    std::filesystem::path World = "localserver/world", Pages = "localserver/pages",
                          Cards = "content/cards/cards.json", Record{};
    std::set<std::string> Levels{};  // all when it is empty
};

constexpr const char* Usage = "selfplay [BATTLES] [--level 6.1]... [--record FOLDER]\n";

Json ReadJson(const std::filesystem::path& file) {
    Json content = Json::Parse(ReadFile(file).value_or(""));
    if (content.IsNull()) throw std::runtime_error("not JSON: " + file.string());
    return content;
}

Wish Read(int count, char** words) {
    Wish wish;
    for (int i = 1; i < count; ++i) {
        const std::string word = words[i];
        if (word[0] != '-') {
            wish.Battles = std::stoi(word);
            continue;
        }
        if (i + 1 == count) throw std::runtime_error(Usage);
        const std::string value = words[++i];
        if (word == "--level")
            wish.Levels.insert(value);
        else if (word == "--record")
            wish.Record = value;
        else
            throw std::runtime_error(Usage);
    }
    return wish;
}

// One level of the campaign with who comes to it.
struct Stop {
    std::string Name{};
    int Area = 0;
    const Level* Place = nullptr;
    Journey Comes;
};

struct Tally {
    std::atomic<int> Won = 0, Fought = 0, Rounds = 0, Errors = 0;
};

class Campaigns {
  public:
    explicit Campaigns(const Wish& wish)
        : _wish(wish),
          _cards(wish.Cards),
          _rules(Companies::ReadRules(wish.World, _cards)),
          _levels(wish.World) {
        Journey journey(_rules, _cards, ReadJson(wish.Pages / "rules.json"));
        for (const Json& area : ReadJson(wish.World / "areas.json").AsItems()) {
            const int id = int(area["id"].Int());
            for (int number = 1; number <= area["levels"].Int(); ++number) {
                const std::string name = std::to_string(id) + "." + std::to_string(number);
                const Level* level = _levels.Find(id, number);
                if (!level) throw std::runtime_error("there is no level " + name);
                if (wish.Levels.empty() || wish.Levels.contains(name))
                    _stops.push_back({name, id, level, journey});
                journey.Pass(name, int(area["level"].Int()), (*level)["won"]);
            }
            journey.Give(area["rewards"]);
        }
    }

    bool Play() {
        std::printf("level  careful  plain  rounds\n");
        bool isClean = true;
        for (const Stop& stop : _stops) {
            std::array<Tally, 2> tallies;
            std::atomic<int> next = 0;
            std::vector<std::thread> threads;
            for (unsigned i = 0; i < Threads(); ++i)
                threads.emplace_back([&] {
                    for (int battle = next++; battle < 2 * _wish.Battles; battle = next++)
                        Play(stop, Player::Kind(battle % 2), battle / 2, tallies[std::size_t(battle % 2)]);
                });
            for (std::thread& thread : threads) thread.join();
            const auto percent = [&](const Tally& tally) {
                return 100.0 * tally.Won / std::max(1, int(tally.Fought));
            };
            std::printf("%-5s  %7.1f  %5.1f  %6.1f\n", stop.Name.c_str(), percent(tallies[0]),
                        percent(tallies[1]), double(tallies[0].Rounds) / _wish.Battles);
            std::fflush(stdout);
            isClean &= tallies[0].Errors + tallies[1].Errors == 0;
        }
        return isClean;
    }

  private:
    static unsigned Threads() {
        const char* jobs = std::getenv("QUILLVANE_JOBS");
        return jobs ? unsigned(std::atoi(jobs)) : std::max(std::thread::hardware_concurrency(), 1u);
    }

    void Play(const Stop& stop, Player::Kind kind, int battle, Tally& tally) {
        const std::uint64_t seed = std::hash<std::string>()(stop.Name) + std::uint64_t(battle);
        const bool isRecorded = !_wish.Record.empty() && battle == 0 && kind == Player::Kind::Careful;
        try {
            Journey journey = stop.Comes;
            Occasion where;
            where.Battle = 1 + battle;
            where.Player = 1000;
            where.Area = stop.Area;
            Fight fight(_rules, _cards, *stop.Place, journey.Company(), where, seed);
            const Course course = Player(kind, seed).Play(fight, journey, isRecorded);
            tally.Won += course.Ended == Outcome::Won;
            tally.Fought += course.Ended == Outcome::Won || course.Ended == Outcome::Lost;
            tally.Rounds += course.Rounds;
            if (isRecorded)
                WriteFile(_wish.Record / (stop.Name + ".json"),
                          Json{{"load", course.Load}, {"answers", course.Answers}}.Print());
        } catch (const std::exception& error) {
            ++tally.Errors;
            std::fprintf(stderr, "%s, %s player, battle %d: %s\n", stop.Name.c_str(),
                         kind == Player::Kind::Careful ? "careful" : "plain", battle, error.what());
        }
    }

    const Wish& _wish;
    CardList _cards;
    Rulebook _rules;
    Levels _levels;
    std::vector<Stop> _stops{};
};

}  // namespace

int main(int count, char** words) {
    try {
        const Wish wish = Read(count, words);
        return Campaigns(wish).Play() ? 0 : 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 2;
    }
}
