/*
 * Sorts scores into rankings and serves them to clients page by page. The constructor sets the
 * order on which the place lookups rely: only rows with points, the highest score first. The war's
 * rankings are computed from People::All on demand, while areas and events supply their own.
 */
#include "people/Ranking.h"

#include "base/Call.h"
#include "people/People.h"
#include "play/Events.h"
#include "play/Gauntlet.h"
#include "play/World.h"
#include "state/Clans.h"

#include <algorithm>
#include <map>
#include <string_view>

namespace {

constexpr std::size_t RowsOfPage = 25;
constexpr std::string_view AreaList = "AR";  // followed by the number of the area

Ranking Find(const World& world, const std::string& list, std::int64_t now) {
    if (list == "wu") return Ranking::OfWar(world);
    if (list == "wc") return Ranking::OfClans(world);
    // "AR12" means area 12. The prefix is tested before events, so a list that begins with "AR"
    // never reaches them.
    if (list.starts_with(AreaList))
        return Gauntlet::RankingOf(world, int(Json(list.substr(AreaList.size())).Int()), now);
    return Events::RankingOf(world, list, now);
}

Json Print(const World& world, const Ranking::Row& row) {
    Json printed{
        {"s", row.Score}, {"uid", row.UserID}, {"un", People::NameOf(world, row.UserID)}, {"cid", 0}};
    if (const Clan* clan = world.Clans->Find(row.Clan))
        printed.Merge({{"cid", clan->ID}, {"cn", clan->Name}});
    return printed;
}

}  // namespace

Ranking::Ranking(std::vector<Row> rows) : _rows(std::move(rows)) {
    std::erase_if(_rows, [](const Row& row) { return row.Score < 1; });
    // The stable sort keeps equal scores in the order in which they came, so ties do not change
    // places from one request to the next. In the war this puts players before villagers.
    std::ranges::stable_sort(_rows, std::greater(), &Row::Score);
}

int Ranking::PlaceOf(int userID) const {
    const auto own = std::ranges::find(_rows, userID, &Row::UserID);
    return own == _rows.end() ? 0 : int(own - _rows.begin()) + 1;
}

int Ranking::SharedPlaceOf(int userID) const {
    const auto own = std::ranges::find(_rows, userID, &Row::UserID);
    if (own == _rows.end()) return 0;
    // The binary search needs the descending order. With scores 90, 70, 70, 50, both 70s find
    // index 1 and get place 2; the 50 gets place 4.
    return int(std::ranges::lower_bound(_rows, own->Score, std::greater(), &Row::Score) - _rows.begin()) + 1;
}

Ranking Ranking::OfWar(const World& world) {
    std::vector<Row> rows;
    for (const Person& person : People::All(world))
        rows.push_back({person.UserID, person.Clan, person.Score});
    return Ranking(std::move(rows));
}

Ranking Ranking::OfClans(const World& world) {
    std::map<int, Row> clans;
    // Sets the clan's id in each row, as the loop below adds only scores. Clans whose sum stays 0
    // are dropped by the constructor.
    for (const auto& [id, clan] : world.Clans->All()) clans[id].Clan = id;
    for (const Person& person : People::All(world))
        if (person.Clan != 0) clans[person.Clan].Score += person.Score;
    std::vector<Row> rows;
    for (const auto& [id, row] : clans) rows.push_back(row);
    return Ranking(std::move(rows));
}

Json AnswerRankList(const World& world, int userID, const Call& call, std::int64_t now) {
    const std::string list = call.Text("list");
    const Ranking ranking = Find(world, list, now);
    const auto& rows = ranking.Rows();
    // A negative start becomes 0, and one beyond the end becomes the number of rows, which gives
    // an empty page.
    const auto first = std::min(std::size_t(std::max(call.Int("r"), 0)), rows.size());
    // Equal scores share a place, except in the war, where all screens show the row's own place.
    const bool sharesPlaces = list != "wu" && list != "wc";
    const auto shown = [&](const Ranking::Row& row) {
        return list.starts_with(AreaList) ? Gauntlet::PlaceOf(ranking, row.UserID, row.Score)
                                          : ranking.SharedPlaceOf(row.UserID);
    };
    Json reply{{"data", Json::List()}, {"rows", rows.size()}};
    // With 60 rows and a start of 50, the page ends at min(75, 60) and shows the places 51 to 60.
    for (std::size_t i = first; i < std::min(first + RowsOfPage, rows.size()); ++i) {
        Json row = Print(world, rows[i]);
        row["r"] = i + 1;
        if (sharesPlaces) row["rs"] = shown(rows[i]);
        reply["data"].Add(std::move(row));
    }
    const Clan* clan = world.Clans->OfMember(userID);
    const auto isOwn = [&](const Ranking::Row& row) {
        // The test for 0 restricts the comparison of clans to rows that stand for clans. Without
        // it, a clan mate's row in the war could pass for the player's own.
        return row.UserID == userID || (row.UserID == 0 && clan && row.Clan == clan->ID);
    };
    if (const auto own = std::ranges::find_if(rows, isOwn); own != rows.end()) {
        // An index from 0 on, whereas "r" in the rows counts from 1. Both keys are absent if the
        // player or his clan has no row.
        reply["userRank"] = own - rows.begin();
        if (sharesPlaces) reply["userRankShow"] = shown(*own);
    }
    return reply;
}
