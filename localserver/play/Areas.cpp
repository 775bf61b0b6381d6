/*
 * Reads the campaign's areas once, in their authored order, and answers from that list how far a
 * player has come. The order matters: OpenTo and NextOf follow the main areas from first to last,
 * and a main area that is not done stops the road. The progress itself stays in the profile; the
 * methods here only read it.
 */
#include "play/Areas.h"

#include "base/authored/Authored.h"
#include "battle/story/LevelID.h"
#include "state/Profile.h"

#include <algorithm>

namespace {

// Any other type, also a missing one, makes a main area, which then has to be completed before the
// road goes on.
Area::Kind KindOf(const std::string& type) {
    return type == "Side"         ? Area::Kind::Side
           : type == "Expedition" ? Area::Kind::Expedition
           : type == "Clan"       ? Area::Kind::Clan
                                  : Area::Kind::Main;
}

Area Read(const Json& authored, int order, int lastMain) {
    Area area;
    area.ID = int(authored["id"].Int());
    area.Order = order;
    area.Parent = int(authored["parent"].Int(lastMain));
    area.Is = KindOf(authored["type"].Text());
    area.IsGauntlet = authored["properties"].Text() == "gauntlet";
    area.HasBattles = authored["levels"].Int() > 0;
    // At least 1, so that an area without battles also has a step to complete; HasBattles keeps
    // the difference.
    area.Levels = std::max(int(authored["levels"].Int()), 1);
    area.Level = int(authored["level"].Int(1));
    area.Life = int(authored["life"].Int());
    area.Attacks = int(authored["attacks"].Int());
    area.Toll = int(authored["toll"].Int());
    // Left unset without the key, since an authored 0 is not the same as no limit.
    if (authored.Has("triesOfDay")) area.Tries = int(authored["triesOfDay"].Int());
    area.Hero = int(authored["hero"].Int());
    area.Card = int(authored["needs"].Int());
    area.Days = authored["days"].Int();
    area.Authored = authored;
    return area;
}

// Gives the first area that fits, or a shared empty one with the id 0. That one is static, so the
// reference stays valid after the return.
template <class Rule>
const Area& First(const std::vector<Area>& areas, const Rule& rule) {
    static const Area None{};
    const auto found = std::ranges::find_if(areas, rule);
    return found == areas.end() ? None : *found;
}

bool IsDone(const Profile& profile, const Area& area) { return profile.ProgressIn(area.ID).IsDone; }

// Whether the area counts when players are told how much they have explored.
bool IsExplored(const Area& area) { return area.HasBattles && area.Is != Area::Kind::Clan; }

}  // namespace

std::vector<std::string> Area::Challenges() const {
    if (IsAside()) return {};
    return {"swift", "unhurt", "alone"};
}

Areas::Areas(const std::filesystem::path& world) {
    int lastMain = 0;
    const Json authored = ReadAuthored(world / "areas.json");
    for (const Json& area : authored.AsItems()) {
        _all.push_back(Read(area, int(_all.size()) + 1, lastMain));
        // Updated after Read, so that a main area without an authored parent gets the main area
        // before it, not itself.
        if (!_all.back().IsAside()) lastMain = _all.back().ID;
    }
}

const Area& Areas::Find(int id) const {
    return First(_all, [id](const Area& area) { return area.ID == id; });
}

const Area& Areas::OfClans() const {
    return First(_all, [](const Area& area) { return area.Is == Area::Kind::Clan; });
}

const Area& Areas::Gauntlet() const {
    return First(_all, [](const Area& area) { return area.IsGauntlet; });
}

// With main 1 done, side 2, main 3 not done and side 4, the areas 1, 2 and 3 are open. Area 4
// needs IsOpen in the progress. The clan area depends on membership alone.
std::set<int> Areas::OpenTo(const Profile& profile) const {
    std::set<int> open;
    bool leadsOn = true;
    for (const Area& area : _all) {
        const bool isOfClans = area.Is == Area::Kind::Clan;
        if (isOfClans ? profile.Clan != 0 : leadsOn || profile.ProgressIn(area.ID).IsOpen)
            open.insert(area.ID);
        // Changed after the check above, so the first main area that is not done is itself still
        // open.
        leadsOn = leadsOn && (area.IsAside() || IsDone(profile, area));
    }
    return open;
}

std::int64_t Areas::CompletedBy(const Profile& profile) const {
    return std::ranges::count_if(_all,
                                 [&](const Area& area) { return IsExplored(area) && IsDone(profile, area); });
}

int Areas::ExploredBy(const Profile& profile) const {
    const auto areas = std::ranges::count_if(_all, IsExplored);
    // Rounds down: 2 of 3 areas give 66. The 1 avoids a division by zero when no area counts.
    return int(CompletedBy(profile) * 100 / std::max<std::int64_t>(areas, 1));
}

const Area& Areas::NextOf(const Profile& profile) const {
    // Clients offer the next battle in this area, also in a side quest.
    const Area& last = Find(profile.Notes.Area);
    // Compares the levels won, not IsDone, so a completed area that was begun anew is offered
    // again.
    if (last.ID != 0 && last.Is != Area::Kind::Clan && profile.ProgressIn(last.ID).LevelsWon() < last.Levels)
        return last;
    return First(_all, [&](const Area& area) { return !area.IsAside() && !IsDone(profile, area); });
}

// With 2 of 5 levels won the search starts behind level 2; with all 5 won it starts from 0 again.
int Areas::NextLevel(const Profile& profile, const Area& area) {
    const int won = profile.ProgressIn(area.ID).LevelsWon();
    return LevelAfter(profile, area.ID, won < area.Levels ? won : 0);
}

// Steps at least once, then past each skipped level: after 2, with level 3 skipped, comes 4.
int Areas::LevelAfter(const Profile& profile, int area, int level) {
    do ++level;
    while (profile.Notes.SkippedLevels.contains(LevelID(area, level).Name()));
    return level;
}

// With 3 of 5 won, level 4 lies ahead and level 3 does not. With all 5 won both do, as the area
// begins anew.
bool Areas::LiesAhead(const Profile& profile, const std::string& level) const {
    const LevelID id(level);
    const int won = profile.ProgressIn(id.Area).LevelsWon();
    return !profile.Notes.SkippedLevels.contains(level) && (won < id.Number || won >= Find(id.Area).Levels);
}
