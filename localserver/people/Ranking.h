#pragma once
#include "base/Json.h"

#include <cstdint>
#include <string>
#include <vector>

struct Call;
struct World;

// Who is how good at something, the best first.
class Ranking {
  public:
    struct Row {
        int UserID = 0;  // 0: the row stands for a clan
        int Clan = 0;
        std::int64_t Score = 0;
    };
    // Those without points take no part.
    explicit Ranking(std::vector<Row> rows);

    const std::vector<Row>& Rows() const { return _rows; }
    int PlaceOf(int userID) const;        // from 1 on; 0 for who takes no part
    int SharedPlaceOf(int userID) const;  // the best one of all who have the same score

    static Ranking OfWar(const World& world);
    static Ranking OfClans(const World& world);

  private:
    std::vector<Row> _rows;
};

// The page "rankList": some rows of the war's ranking, of players "wu" or clans "wc", of an event, or of the
// best in an area, "AR" and its number.
Json AnswerRankList(const World& world, int userID, const Call& call, std::int64_t now);
