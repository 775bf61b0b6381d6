#include "play/Gauntlet.h"

#include "base/Calendar.h"
#include "battle/told/Fight.h"
#include "people/People.h"
#include "play/Areas.h"
#include "play/Debts.h"
#include "play/Request.h"
#include "play/Veterans.h"
#include "play/World.h"
#include "state/Profile.h"
#include "state/Villagers.h"
#include "war/Prizes.h"
#include "war/Standing.h"

#include <algorithm>
#include <string>
#include <utility>

namespace {

using Calendar::Day, Calendar::Week;

constexpr int PointsPerWave = 100;  // and 1 for each point of life that the heroes have left

std::int64_t BestOf(const Profile& player) { return player.Notes.GauntletScore; }

// Villagers below the area's level have no result. Others survive one wave, and one more for each level
// above, but at most one more each day.
std::int64_t BestOf(const Person& villager, std::int64_t level, std::int64_t now) {
    const std::int64_t above = villager.Level - level, day = Week.Passed(now) / Day.Length;
    return above < 0 ? 0 : (std::min(above, day) + 1) * PointsPerWave + villager.Score % PointsPerWave;
}

void NotePrize(const World& world, Profile& player, std::int64_t when, int place) {
    const Json& area = world.Areas->Gauntlet().Authored;
    Debts::Note(player, when, area["name"].Text() + ": place " + std::to_string(place) + ".",
                Prizes::Of(area["prizes"], place));
}

}  // namespace

namespace Gauntlet {

Json Score(Request& request, const Fight& fight, const Veterans& veterans, bool isWon) {
    const Area& area = request.Game.Areas->Find(fight.Where().Area);
    // After a defeat, only the waves before this one count.
    const int wave = fight.Wave() - int(!isWon);
    if (!area.IsGauntlet || !request.Game.Areas->OpenTo(request.Player).contains(area.ID) || wave < 1)
        return {};
    const std::int64_t score = wave * PointsPerWave + veterans.LifeLeft();
    const std::int64_t best = std::max(BestOf(request.Player), score);
    request.Player.Notes.GauntletScore = best;
    request.Player.Notes.GauntletWeek = Week.NumberAt(request.Now);
    Rank(request);
    return {{"WV",
             {{"wave", wave},
              {"score", score},
              {"scoreb", best},
              {"rank", request.Player.Notes.GauntletRank},
              {"noReward", "The gauntlet pays at the end of the week."}}}};
}

Ranking RankingOf(const World& world, int area, std::int64_t now) {
    std::vector<Ranking::Row> rows;
    const Area& gauntlet = world.Areas->Find(area);
    if (!gauntlet.IsGauntlet) return Ranking(rows);
    for (const Person& person : People::All(world)) {
        const auto player = world.Profiles->All().find(person.UserID);
        const std::int64_t best = Villagers::IsOne(person.UserID) ? BestOf(person, gauntlet.Level, now)
                                  : player == world.Profiles->All().end() ? 0
                                                                          : BestOf(player->second);
        rows.push_back({person.UserID, person.Clan, best});
    }
    return Ranking(std::move(rows));
}

int PlaceOf(const Ranking& ranking, int userID, std::int64_t best) {
    int better = 0;
    bool isTied = false;
    for (const Ranking::Row& row : ranking.Rows()) {
        better += int(row.Score > best);
        isTied |= row.Score == best && row.UserID != userID;
    }
    return better + 1 + int(isTied);
}

void Rank(Request& request) {
    const std::int64_t best = BestOf(request.Player);
    if (best == 0) return;
    const int area = request.Game.Areas->Gauntlet().ID;
    request.Player.Notes.GauntletRank =
        PlaceOf(RankingOf(request.Game, area, request.Now), request.Player.UserID, best);
}

void EndRound(World& world, std::int64_t now) {
    const std::int64_t week = Week.NumberAt(now);
    const Ranking ranking = RankingOf(world, world.Areas->Gauntlet().ID, Week.StartOf(week) - 1);
    for (const Ranking::Row& row : ranking.Rows()) {
        auto player = world.Profiles->Find(row.UserID);
        if (!player || player->Notes.GauntletWeek >= week) continue;
        NotePrize(world, *player, Week.StartOf(player->Notes.GauntletWeek + 1),
                  PlaceOf(ranking, row.UserID, row.Score));
        player->Notes.GauntletScore = player->Notes.GauntletWeek = player->Notes.GauntletRank = 0;
        world.Profiles->Keep(std::move(*player));
    }
}

void Meet(Request& request) {
    const std::int64_t week = Week.NumberAt(request.Now);
    if (std::exchange(request.Player.Notes.GauntletTold, week) != week)
        request.Player.ChangedAreas.insert(request.Game.Areas->Gauntlet().ID);
    // Older servers have stored the player's place until he signed in.
    if (const int place = std::exchange(request.Player.Notes.GauntletPrize, 0); place > 0)
        NotePrize(request.Game, request.Player, Week.StartOf(week), place);
}

}  // namespace Gauntlet
