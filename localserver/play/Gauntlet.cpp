#include "play/Gauntlet.h"

#include "battle/told/Fight.h"
#include "frame/World.h"
#include "play/Company.h"
#include "play/Request.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int PointsPerWave = 100;  // and one for each life that is left

std::int64_t BestOf(const Profile& player) { return player.Notes["gauntlet"].Int(); }

}  // namespace

namespace Gauntlet {

Json Score(Request& request, const Fight& fight, const Company& company) {
    const Json* area = request.Game.Campaign.FindArea(request.Player, fight.Where().Area);
    const int wave = fight.Wave();
    if (!area || (*area)["properties"].Text() != "gauntlet" || wave == 0) return {};
    const std::int64_t score = wave * PointsPerWave + company.LifeLeft();
    const std::int64_t best = std::max(BestOf(request.Player), score);
    request.Player.Notes["gauntlet"] = best;
    Rank(request);
    const Json& rank = request.Player.Notes["gauntletRank"];
    return {{"WV", {{"wave", wave}, {"score", score}, {"scoreb", best}, {"rank", rank}}}};
}

void Rank(Request& request) {
    const std::int64_t best = BestOf(request.Player);
    if (best == 0) return;
    const auto isAhead = [&](const auto& other) {
        return other.first != request.Player.UserID && BestOf(other.second) > best;
    };
    request.Player.Notes["gauntletRank"] = std::ranges::count_if(request.Game.Profiles.All(), isAhead) + 1;
}

}  // namespace Gauntlet
