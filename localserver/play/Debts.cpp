/*
 * Collects rewards as debts in the profile and later turns them into gifts. Decide settles what
 * has ended in the whole world, EndOwn what concerns one player; Pay has to run after them to
 * deliver what they noted.
 */
#include "play/Debts.h"

#include "people/ClanQuest.h"
#include "play/Events.h"
#include "play/Gifts.h"
#include "play/Request.h"
#include "play/World.h"
#include "war/Keeps.h"
#include "war/Prizes.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace Debts {

void Decide(World& world, std::int64_t now) {
    if (world.WarWeek == 0) ClanQuest::TakeOver(world);  // the server has just been started
    ClanQuest::Decide(world, now);
    Events::Decide(world, now);
    Prizes::Decide(world, now);
}

void Note(Profile& player, std::int64_t when, const std::string& text, const Json& rewards) {
    if (rewards.Size() > 0) player.Notes.Debts.push_back({when, text, rewards});
}

void EndOwn(Request& request) {
    Profile& player = request.Player;
    // Dated to the end of the quest day, not to now, so that Pay sorts it correctly.
    Note(player, player.Quests.EndOfDay(), "Unclaimed rewards of your daily quests.",
         player.Quests.TakeUnclaimed(request.Now));
    request.Game.Keeps->Begin(player, request.Now);
}

void Pay(Request& request) {
    // The list is emptied first, so that a second call does not pay the same debts again.
    std::vector<Debt> debts = std::exchange(request.Player.Notes.Debts, {});
    std::ranges::stable_sort(debts, {}, &Debt::At);
    for (const Debt& debt : debts) Gifts::Add(request, debt.Text, debt.Rewards, debt.At);
}

}  // namespace Debts
