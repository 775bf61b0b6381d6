#pragma once
#include "base/Json.h"

#include <cstdint>
#include <string>
#include <vector>

struct Call;
struct World;

// Players or clans with their scores, the best first.
class Ranking {
  public:
    struct Row {
        int UserID = 0;  // 0: the row stands for a clan
        int Clan = 0;
        std::int64_t Score = 0;
    };
    // Rows without points are left out.
    explicit Ranking(std::vector<Row> rows);

    const std::vector<Row>& Rows() const { return _rows; }
    int PlaceOf(int userID) const;        // from 1 on; 0 if the player is not in the ranking
    int SharedPlaceOf(int userID) const;  // players with the same score share the best of their places

    static Ranking OfWar(const World& world);
    static Ranking OfClans(const World& world);

  private:
    std::vector<Row> _rows;
};

// The page "rankList": 25 rows of a ranking. "list" is "wu" for players and "wc" for clans in the war, "AR"
// with the number of an area, or the id of an event.
Json AnswerRankList(const World& world, int userID, const Call& call, std::int64_t now);
