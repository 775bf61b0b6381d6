/*
 * Picks each day's quests, counts the player's deeds towards them and towards lasting
 * achievements, and hands out the rewards. Nothing but the day, the streak and the progress is
 * stored; the day's quests are worked out again from the day's number whenever they are needed.
 * Most calls go through Open first, which starts a new day and clears the daily progress.
 * TakeUnclaimed therefore has to run before them, or the rewards left from the old day are lost.
 * Claims of daily quests feed the summary quest, and the third one lengthens the streak.
 */
#include "state/Quests.h"

#include "base/Calendar.h"
#include "base/Call.h"
#include "battle/Reward.h"
#include "battle/cards/CardList.h"
#include "state/Stored.h"

#include <algorithm>
#include <stdexcept>
#include <utility>
#include <vector>

// Stored as [count, taken].
template <>
struct Stored::Kind<QuestProgress> {
    static void Read(QuestProgress& progress, const Json& kept) {
        progress = {int(kept.At(0).Int()), int(kept.At(1).Int())};
    }
    static Json Write(const QuestProgress& progress) { return Json::List({progress.Count, progress.Taken}); }
};

template <>
constexpr auto Stored::Fields<QuestRecord> = std::tuple(Field{"day", &QuestRecord::Day},
                                                        Field{"streak", &QuestRecord::Streak},
                                                        Field{"renewed", &QuestRecord::IsRenewed},
                                                        Field{"raids", &QuestRecord::HasRaids},
                                                        Field{"daily", &QuestRecord::Daily},
                                                        Field{"lasting", &QuestRecord::Lasting});

// Progress is stored by ID alone. Quests in the pool have none, and get "1" to "3" from their
// place in the day. Tiers must rise, since Completed searches them by bisection.
struct Quest {
    std::string ID{}, Deed{}, Title{}, Text{};
    std::vector<int> Tiers{};
    Reward::Kind Pays = Reward::Kind::Gold;  // gold, gems, a card or a pack
    // Gold or gems for the first tier; the second brings twice as much, and so on. For cards: which one.
    int Prize = 0;
    const char* Category = "";
};

namespace {

using Calendar::Day;
using enum Reward::Kind;

constexpr int QuestsOfDay = 3, DaysOfStreak = 5;
// This quest has no deed: its count grows in Take, by one for each other daily quest that is
// claimed.
constexpr const char* Summary = "0";
constexpr const char* PackOfAbilities = "cp2";
constexpr int LessonPotion = 306, WakingShard = 422;

// The reward is one card for each day of the player's streak, but at most 5.
const Quest DayIsDone{Summary,       "",   "Day's Work", "Claim all three daily quests.",
                      {QuestsOfDay}, Card, WakingShard};

// A day's quests are found by their position here, and progress is stored only by "1" to "3".
// Reordering, adding or removing entries can thus change the quests of a running day under the
// counts already stored. At least three different deeds besides "raid" are needed, or the search
// in OfDay would not end.
const std::vector<Quest> Pool{
    {"", "win", "Victor", "Win 3 battles.", {3}, Gold, 100},
    {"", "area", "Wayfarer", "Complete an area.", {1}, Gold, 120},
    {"", "craft", "Artisan", "Craft a card.", {1}, Gold, 80},
    {"", "raid", "Raider", "Win a raid.", {1}, Gold, 100},
    {"", "potion", "Alchemist", "Use 2 potions.", {2}, Gold, 60},
    {"", "win", "Champion", "Win 5 battles.", {5}, Gems, 10},
    {"", "craft", "Workshop", "Craft 3 cards.", {3}, Gold, 160},
};

const std::vector<Quest> Achievements{
    {"1", "win", "Battle-Hardened", "Win battles.", {10, 50, 250}, Gems, 10},
    {"2", "area", "Cartographer", "Complete areas.", {5, 15, 40}, Pack},
    {"3", "craft", "Master of the Craft", "Craft cards.", {10, 50, 200}, Gems, 5},
    {"4", "raid", "Scourge of the Keeps", "Win raids.", {5, 25, 100}, Card, LessonPotion},
    {"5", "gauntlet", "The Crowd Remembers", "Win battles in a gauntlet.", {1, 10, 50}, Gems, 10, "gnt"},
};

// The quests of a day. No two count the same deed, and players who cannot raid get none for raids: the next
// fitting one of the pool takes the place. All else is the same for all players.
std::vector<Quest> OfDay(std::int64_t day, bool hasRaids) {
    std::vector<Quest> quests{DayIsDone};
    const auto inPool = [&](int place) {
        return Pool[static_cast<std::size_t>(day * QuestsOfDay + place) % Pool.size()];
    };
    const auto fits = [&](const Quest& quest) {
        return (hasRaids || quest.Deed != "raid") &&
               std::ranges::find(quests, quest.Deed, &Quest::Deed) == quests.end();
    };
    // Each day moves on by three places in the pool of seven. Day 10 starts at 30 % 7 = 2 and
    // gives craft, raid and potion. Without raids, the second place goes to the entry at 33 % 7 =
    // 5, which is "Champion". Day 4 would give win, craft and win, so its last place goes to the
    // area quest at 15 % 7 = 1.
    for (int i = 0, next = QuestsOfDay; i < QuestsOfDay; ++i) {
        Quest quest = inPool(i);
        while (!fits(quest)) quest = inPool(next++);
        quest.ID = std::to_string(i + 1);
        quests.push_back(std::move(quest));
    }
    return quests;
}

// Counts the tiers that are not above `count`: for tiers of 10, 50 and 250, a count of 49
// completes one and 50 completes two.
int Completed(const Quest& quest, int count) {
    return static_cast<int>(std::upper_bound(quest.Tiers.begin(), quest.Tiers.end(), count) -
                            quest.Tiers.begin());
}

// The reward of a tier, in the form of the world's files.
Json RewardOfTier(const Quest& quest, int tier) {
    // Tiers count from 0 here, so the third tier of a quest with a prize of 10 gems pays 10 * 3 =
    // 30. A pack is the same for each tier, and its quest needs no prize.
    const char* kind = CodeOf(quest.Pays);
    switch (quest.Pays) {
        case Card:
            return {{"t", kind}, {"id", quest.Prize}, {"n", tier + 1}, {"a", tier + 1}};
        case Pack:
            return {{"t", kind}, {"tt", PackOfAbilities}, {"a", 1}};
        case Gold:
        case Gems:
        case WarTokens:
            return {{"t", kind}, {"v", quest.Prize * (tier + 1)}, {"a", 1}};
        case Hero:
        case Crate:
        case None:
            break;
    }
    throw std::logic_error("no quest can pay this");
}

const Quest* Find(const std::vector<Quest>& quests, const std::string& id) {
    const auto quest = std::ranges::find(quests, id, &Quest::ID);
    return quest == quests.end() ? nullptr : &*quest;
}

}  // namespace

// Shows the first tier not yet reached, but the reward of the first one not yet claimed. With
// tiers of 10, 50 and 250 that pay 10 gems, a count of 60 and one claim, the target is 250, two of
// three tiers are completed, one can be claimed, and the reward is 20 gems.
Json Quests::Entry(const Quest& quest, const QuestProgress& progress) const {
    const auto [count, taken] = progress;
    const int tiers = static_cast<int>(quest.Tiers.size()), completed = Completed(quest, count);
    const int target = quest.Tiers[static_cast<std::size_t>(std::min(completed, tiers - 1))];
    Json entry{{"ID", quest.ID},
               {"tt", quest.Title},
               {"tx", quest.Text},
               {"cat", quest.Category},
               {"t", target},
               {"p", std::min(count, target)},
               {"co", Json::List({completed, tiers})},
               {"cl", completed - taken}};
    // Once all tiers are claimed there is no next reward, and RewardOf would work out one for a
    // tier that does not exist.
    if (taken == tiers) return entry;
    Json reward = RewardOf(quest, taken);
    if (Cards && reward.Has("id")) reward["d"] = Cards->Record(quest.Prize);
    entry["rw"] = reward;
    return entry;
}

Quests::Quests(const Json& saved) { Stored::ReadFields(_own, saved); }

Json Quests::Save() const { return Stored::WriteFields(_own); }

// The stored day may be tomorrow's if the clock was set back since: it goes on. If it lies farther ahead, it
// was stored under a wrong clock, and is over.
bool Quests::IsOver(std::int64_t today) const { return _own.Day < today || _own.Day > today + 1; }

// Tells which day Open would settle on, without starting it.
std::int64_t Quests::DayAt(std::int64_t now) const {
    const std::int64_t today = Day.NumberAt(now);
    return IsOver(today) ? today : _own.Day;
}

void Quests::Open(std::int64_t now) {
    const std::int64_t today = Day.NumberAt(now);
    if (!IsOver(today)) return;
    // The streak survives only if the stored day was yesterday and all three quests were claimed
    // on it. This must be read before the day is replaced and the daily progress is cleared.
    const bool goesOn = _own.Day == today - 1 && _own.Daily[Summary].Count == QuestsOfDay;
    if (!goesOn) _own.Streak = 0;
    // Day 0 means that no day was opened yet, so a player's very first quests do not count as
    // renewed.
    _own.IsRenewed = _own.Day != 0;
    _own.Day = today;
    // Fixed for the whole day: if the player becomes able to raid at noon, his quests and the
    // progress stored under their IDs still belong together.
    _own.HasRaids = MayRaid;
    _own.Daily.clear();
}

Json Quests::RewardOf(const Quest& quest, int taken) const {
    if (quest.ID != Summary) return RewardOfTier(quest, taken);
    const auto done = _own.Daily.find(Summary);
    // The streak grows with the third claim, so until then today has to be added. With a streak of
    // 2 from earlier days, the summary offers 3 cards before the third claim and still 3 after it,
    // when the streak itself is 3.
    const bool isDone = done != _own.Daily.end() && done->second.Count == QuestsOfDay;
    return RewardOfTier(quest, std::min(_own.Streak + int(!isDone), DaysOfStreak) - 1);
}

Json Quests::Section(std::int64_t now) {
    Open(now);
    Json daily = Json::List(), lasting = Json::List();
    for (const Quest& quest : OfDay(_own.Day, _own.HasRaids)) daily.Add(Entry(quest, _own.Daily[quest.ID]));
    for (const Quest& quest : Achievements) lasting.Add(Entry(quest, _own.Lasting[quest.ID]));
    // The mark for renewed quests is cleared as it is read, so that one section alone reports it.
    return {{"dt", Day.Left(now)},
            {"ds", _own.Streak},
            {"dn", int(std::exchange(_own.IsRenewed, false))},
            {"qs", {{"d", daily}, {"a", lasting}}}};
}

// Returns the entries that have moved, or a null value if none has. Counts stop at the last tier:
// 4 more wins after 2 of 3 give 3. Quests that are already full are left out.
Json Quests::Count(const std::string& deed, int times, std::int64_t now) {
    Open(now);
    Json changed;
    const auto count = [&](const std::vector<Quest>& quests, auto& table, const char* kind) {
        for (const Quest& quest : quests) {
            QuestProgress& progress = table[quest.ID];
            if (quest.Deed != deed || progress.Count >= quest.Tiers.back()) continue;
            progress.Count = std::min(progress.Count + times, quest.Tiers.back());
            if (!changed["qs"].Has(kind)) changed["qs"][kind] = Json::List();
            changed["qs"][kind].Add(Entry(quest, progress));
        }
    };
    count(OfDay(_own.Day, _own.HasRaids), _own.Daily, "d");
    count(Achievements, _own.Lasting, "a");
    return changed;
}

// Counts nothing, but gives the present entries of all quests for these deeds, full ones included.
Json Quests::CountOf(const std::vector<std::string>& deeds, std::int64_t now) {
    Open(now);
    Json told = Json::Object();
    const auto add = [&](const std::vector<Quest>& quests, auto& table, const char* kind) {
        for (const Quest& quest : quests)
            if (std::ranges::find(deeds, quest.Deed) != deeds.end())
                told["qs"][kind].Add(Entry(quest, table[quest.ID]));
    };
    add(OfDay(_own.Day, _own.HasRaids), _own.Daily, "d");
    add(Achievements, _own.Lasting, "a");
    return told;
}

// Pays one tier for each call, so a player who has passed two unclaimed tiers has to claim twice.
// As Open comes first, a late claim is checked against the new day's quests.
Json Quests::Claim(const std::string& kind, const std::string& id, std::int64_t now) {
    Open(now);
    const bool isDaily = kind == "d";
    const std::vector<Quest> quests = isDaily ? OfDay(_own.Day, _own.HasRaids) : Achievements;
    const Quest* quest = isDaily || kind == "a" ? Find(quests, id) : nullptr;
    if (!quest) throw Refusal("QUEST", "There is no such quest any more.");
    QuestProgress& progress = (isDaily ? _own.Daily : _own.Lasting)[id];
    if (Completed(*quest, progress.Count) <= progress.Taken)
        throw Refusal("QUEST", "This quest has no reward to claim.");
    return Take(*quest, progress, isDaily);
}

// The caller must have checked that a completed tier is unclaimed. The reward belongs to the old
// value of Taken, and the number is raised in the same step so that the tier cannot be paid again.
Json Quests::Take(const Quest& quest, QuestProgress& progress, bool isDaily) {
    Json reward = RewardOf(quest, progress.Taken++);
    if (isDaily && quest.ID != Summary && ++_own.Daily[Summary].Count == QuestsOfDay) ++_own.Streak;
    return reward;
}

// Works only on a day that is over, and leaves it stored for Open to replace. If the claims made
// here bring the summary to three, the streak grows, and Open can carry it on the next day.
Json Quests::TakeUnclaimed(std::int64_t now) {
    Json rewards = Json::List();
    if (_own.Day == 0 || !IsOver(Day.NumberAt(now))) return rewards;
    std::vector<Quest> quests = OfDay(_own.Day, _own.HasRaids);
    // With one quest claimed and two completed but unclaimed, the loop takes those two, which
    // raises the summary from 1 to 3, and then finds the summary itself completed.
    std::ranges::rotate(quests, quests.begin() + 1);  // the quest that counts the others comes last
    for (const Quest& quest : quests)
        if (QuestProgress& progress = _own.Daily[quest.ID]; Completed(quest, progress.Count) > progress.Taken)
            rewards.Add(Take(quest, progress, true));
    return rewards;
}

std::int64_t Quests::EndOfDay() const { return Day.StartOf(_own.Day + 1); }

// Does not open a new day, so it describes the day on which Claim has just worked. A daily claim
// also changes the summary, so that is sent along; no achievement has its ID.
Json Quests::AfterClaim(const std::string& kind, const std::string& id) {
    const bool isDaily = kind == "d";
    const std::vector<Quest> quests = isDaily ? OfDay(_own.Day, _own.HasRaids) : Achievements;
    Json changed = Json::List();
    for (const Quest& quest : quests)
        if (quest.ID == id || quest.ID == Summary)
            changed.Add(Entry(quest, (isDaily ? _own.Daily : _own.Lasting)[quest.ID]));
    return {{"ds", _own.Streak}, {"qs", {{kind, changed}}}};
}
