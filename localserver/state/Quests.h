#pragma once
#include "base/Json.h"
#include "state/NewerKeys.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

class CardList;
struct Quest;

struct QuestProgress {
    int Count = 0;
    int Taken = 0;  // rewards that the player has claimed
};

// What is stored about a player's quests: the progress of each by its id.
struct QuestRecord {
    std::int64_t Day = 0;
    int Streak = 0;          // days in a row with all quests done
    bool IsRenewed = false;  // a new day has begun, and the client does not know yet
    bool HasRaids = true;    // whether today's quests may ask for raids
    std::map<std::string, QuestProgress> Daily{}, Lasting{};
    NewerKeys Newer{};
};

// A player's quests: three each day and one that counts them, and achievements, which have no time limit.
class Quests {
  public:
    Quests() = default;
    explicit Quests(const Json& saved);
    Json Save() const;

    std::int64_t DayAt(std::int64_t now) const;  // the number of the day whose quests are open at this time
    // All quests; the client asks for them when a day has ended.
    Json Section(std::int64_t now);
    // Counts a deed of the player: "win", "area", "craft", "raid", "potion", "gauntlet". Returns the changed
    // quests for the key "qUpd"; null without any.
    Json Count(const std::string& deed, int times, std::int64_t now);
    // The present state of all quests that count one of these deeds: "qUpd".
    Json CountOf(const std::vector<std::string>& deeds, std::int64_t now);
    // Returns the next reward of a daily quest ("d") or an achievement ("a"), in the form of the world's
    // files, and counts it as claimed. Refuses when none is waiting.
    Json Claim(const std::string& kind, const std::string& id, std::int64_t now);
    // When the player's last day has ended: the rewards that he had earned on it, but not claimed.
    Json TakeUnclaimed(std::int64_t now);
    std::int64_t EndOfDay() const;
    // The present state of the claimed quest, and of the one that counts the others: "qUpd".
    Json AfterClaim(const std::string& kind, const std::string& id);

    // Only set during a request.
    const CardList* Cards = nullptr;  // for the records of cards that are rewards
    bool MayRaid = true;              // a new day has quests for raids only if the player can raid

  private:
    bool IsOver(std::int64_t today) const;
    void Open(std::int64_t now);
    Json Take(const Quest& quest, QuestProgress& progress, bool isDaily);
    Json Entry(const Quest& quest, const QuestProgress& progress) const;
    Json RewardOf(const Quest& quest, int taken) const;  // the next reward of the quest

    QuestRecord _own{};
};
