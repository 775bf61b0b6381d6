#pragma once
#include "base/Json.h"
#include "play/AttackPoints.h"

#include <cstdint>

struct Profile;
struct Request;
struct World;

// A player's score, gold and reports in the war, from his own raids and those on his keep. The data is in
// WarRecord.
namespace Standing {

inline constexpr int FirstScore = 1000;
inline constexpr AttackPoints Raids{.Kind = "war"};  // the raids that a player can still begin

// Whether the player takes part in the war, which needs three heroes of level 4.
bool MayRaid(const Profile& player);
// Whether the player's keep cannot be raided now, because there are at least three raids on it that are still
// running, that the player does not know yet, or that he has lost within the last day.
bool IsLeftInPeace(const Profile& player, std::int64_t now);
// Whether the player takes part in the war, his keep is defended, and it has not just been raided too often.
bool MayBeRaided(const World& world, const Profile& player, std::int64_t now);
int ScoreOf(const Profile& player);
int StashOf(const Profile& player);  // the gold in the player's keep
// The player's place in the ranking, from 1 on. The scores of `player` and `other` are taken from these
// profiles, which may not be stored yet.
int PlaceOf(const World& world, const Profile& player, const Profile* other = nullptr);
// Finds the player's place in the ranking, if he has ever taken part in the war. Clients show the place with
// its prize: so he gets a prize at the end of this week, even if he does not raid again.
void Rank(Request& request);
// The keys of "campaign" about the war.
Json Section(const Profile& player, std::int64_t now);

// Called when a raid on the player's keep begins: takes the "gold" at stake out of the keep until the raid is
// over, and notes in "aside" how much was there. The raider can win all the "gold", even if less was there.
void LayAside(Profile& player, Json& stakes);
// Notes the running raid of this attacker. If he does not end it within a day, TakeBack gives the player his
// gold back; the attacker can still win the whole stake.
void Await(Profile& player, int attacker, const Json& stakes, std::int64_t now);
void TakeBack(Profile& player, std::int64_t now);
// Called when the raid is over. Returns the gold that is still laid aside for it.
std::int64_t EndStakes(Profile& player, int attacker, const Json& stakes);
// Counts a raid by the player.
void Attack(Profile& player, bool isWon, std::int64_t score);
// Counts a raid on the player's keep.
void Defend(Profile& player, bool isHeld, std::int64_t score, std::int64_t gold);

// Adds the report of a raid, in the form that clients read: user "u" has raided the player in his battle "b".
void AddReport(Profile& player, Json report);
Json FindReport(const Profile& player, int attacker, int battle);  // null without such a report
bool HasHeldToday(const Profile& player, int attacker, std::int64_t now);
// All reports of raids that have changed something, and the player's present score, place and gold.
Json Defences(const Profile& player, std::int64_t now);
// Adds Defences() to the reply, and "lr", the time up to which the player knows all raids.
void Tell(Request& request, Json& reply);
bool HasNews(const Profile& player);  // whether there is a raid that the player does not know yet

void TakeStash(Request& request);  // gives the player all gold of his keep
// Gives the player all his raids back for gems, at most five times a day.
void Refill(Request& request);
// The refills that are left today, for the section "tr" of the campaign, where the attack points are.
Json Refills(const Profile& player, std::int64_t now);

}  // namespace Standing
