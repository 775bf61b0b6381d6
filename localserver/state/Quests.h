#pragma once
#include "base/Json.h"
#include "state/NewerKeys.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

class CardList;
struct Quest;

// What the quests of one player have counted: three a day and one for all of them, and achievements that
// last.
class Quests {
  public:
    Quests() = default;
    explicit Quests(const Json& saved);
    Json Save() const;

    std::int64_t DayAt(std::int64_t now) const;  // whose quests are open then, by its number
    // Everything, as the client asks for it when a day has ended.
    Json Section(std::int64_t now);
    // The player has done what quests count: "win", "area", "craft", "raid", "potion", "gauntlet". Returns
    // what has changed, for the key "qUpd"; null when nothing has.
    Json Count(const std::string& deed, int times, std::int64_t now);
    // How all quests stand that count one of these: "qUpd".
    Json CountOf(const std::vector<std::string>& deeds, std::int64_t now);
    // The reward of a daily quest ("d") or achievement ("a") as it is authored, once. Refuses when none is
    // waiting.
    Json Claim(const std::string& kind, const std::string& id, std::int64_t now);
    // The rewards of all that the player had done, and not claimed, when his last day ended.
    Json TakeUnclaimed(std::int64_t now);
    std::int64_t EndOfDay() const;
    // How the quest stands now, and the one that counts the others: "qUpd".
    Json AfterClaim(const std::string& kind, const std::string& id);

    // Known while the player is answered.
    const CardList* Cards = nullptr;  // rewards show them
    bool MayRaid = true;              // else a new day wants no raid of the player

  private:
    struct Progress {
        int Count = 0;
        int Taken = 0;  // rewards
    };
    using Table = std::map<std::string, Progress>;

    bool IsOver(std::int64_t today) const;
    void Open(std::int64_t now);
    Json Take(const Quest& quest, Progress& progress, bool isDaily);
    Json Entry(const Quest& quest, const Progress& progress) const;
    Json RewardOf(const Quest& quest, int taken) const;  // the next one

    std::int64_t _day = 0;
    int _streak = 0;          // days in a row with all quests done
    bool _isRenewed = false;  // a new day has come that the client has not been told of
    bool _hasRaids = true;    // today
    Table _daily{}, _lasting{};
    NewerKeys _newer{};
};
