#include "play/Gauntlet.h"

#include "battle/told/Fight.h"
#include "frame/World.h"
#include "people/People.h"
#include "play/Request.h"
#include "play/Veterans.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int PointsPerWave = 100;  // and one for each life that is left

std::int64_t BestOf(const Profile& player) { return player.Notes["gauntlet"].Int(); }

// Villagers who have come as far as the arena stand a wave more with each level.
std::int64_t BestOf(const Person& villager, std::int64_t level) {
    const std::int64_t above = villager.Level - level;
    return above < 0 ? 0 : (above + 1) * PointsPerWave + villager.Score % PointsPerWave;
}

}  // namespace

namespace Gauntlet {

Json Score(Request& request, const Fight& fight, const Veterans& veterans) {
    const Json* area = request.Game.Campaign.FindArea(request.Player, fight.Where().Area);
    const int wave = fight.Wave();
    if (!area || (*area)["properties"].Text() != "gauntlet" || wave == 0) return {};
    const std::int64_t score = wave * PointsPerWave + veterans.LifeLeft();
    const std::int64_t best = std::max(BestOf(request.Player), score);
    request.Player.Notes["gauntlet"] = best;
    Rank(request);
    const Json& rank = request.Player.Notes["gauntletRank"];
    return {{"WV", {{"wave", wave}, {"score", score}, {"scoreb", best}, {"rank", rank}}}};
}

Ranking RankingOf(const World& world, int area) {
    std::vector<Ranking::Row> rows;
    const Json* authored = world.Campaign.Find(area);
    if (!authored || (*authored)["properties"].Text() != "gauntlet") return Ranking(rows);
    for (const Person& person : People::All(world)) {
        const auto player = world.Profiles.All().find(person.UserID);
        const std::int64_t best = Villagers::IsOne(person.UserID) ? BestOf(person, (*authored)["level"].Int())
                                  : player == world.Profiles.All().end() ? 0
                                                                         : BestOf(player->second);
        rows.push_back({person.UserID, person.Clan, best});
    }
    return Ranking(std::move(rows));
}

void Rank(Request& request) {
    const std::int64_t best = BestOf(request.Player);
    if (best == 0) return;
    const auto isAhead = [&](const Ranking::Row& other) {
        return other.UserID != request.Player.UserID && other.Score > best;
    };
    const Ranking ranking = RankingOf(request.Game, request.Game.Campaign.Gauntlet());
    request.Player.Notes["gauntletRank"] = std::ranges::count_if(ranking.Rows(), isAhead) + 1;
}

}  // namespace Gauntlet
