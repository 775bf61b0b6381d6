#include "people/Village.h"

#include "base/Calendar.h"
#include "base/vault/Vault.h"
#include "chat/Chat.h"
#include "chat/Messages.h"
#include "people/ClanNews.h"
#include "play/Debts.h"
#include "play/World.h"
#include "state/Clans.h"
#include "state/Villagers.h"

#include <algorithm>
#include <utility>

namespace {

constexpr std::int64_t Minute = 60;

// A number below `count` that looks random, but is always the same for the same `from`.
std::size_t Choose(std::int64_t from, std::size_t count) {
    return count == 0 ? 0 : std::size_t(std::uint64_t(from) * 0x9E3779B97F4A7C15U >> 33) % count;
}

void Talk(World& world, std::int64_t now) {
    const Json& lines = world.Villagers->Lines();
    if (lines.Size() == 0 || !world.Chat->HasListeners(Chat::Public)) return;
    std::int64_t& last = world.Villagers->LastLine;
    if (last == 0) last = world.Chat->TimeOfLast(Chat::Public);  // the server has just been started
    // `last` may lie ahead, after a wrong clock was set back.
    if (now >= last && now < last + Minute) return;
    last = now;
    const int speaker = Villagers::FirstID + int(Choose(now / Minute, Villagers::Number));
    world.Chat->Add({speaker, world.Villagers->NameOf(speaker)}, Chat::Public,
                    lines.At(std::size_t(now / Minute) % lines.Size()).Text(), now);
}

// Accepts applicants after two minutes, in clans that a villager leads.
void ReadApplications(World& world, std::int64_t now) {
    constexpr std::int64_t Patience = 2 * Minute;
    const auto most = std::size_t(world.Rules["clan_max_members"].Int());
    for (const auto& [id, clan] : world.Clans->All()) {
        if (clan.Applicants.empty() || !Villagers::IsOne(clan.Leader())) continue;
        const auto applicants = clan.Applicants;
        for (const auto& [userID, since] : applicants) {
            if ((since <= now && since + Patience > now) || clan.Members.size() >= most) continue;
            ClanNews::TakeIn(world, *world.Clans->Find(id), userID, now);
        }
    }
}

// Makes recruits members after a week, in clans that a villager leads.
void PromoteRecruits(World& world, std::int64_t now) {
    constexpr std::int64_t Probation = Calendar::Week.Length;
    for (const auto& [id, clan] : world.Clans->All()) {
        if (!Villagers::IsOne(clan.Leader())) continue;
        const auto members = clan.Members;
        for (const auto& [userID, member] : members)
            if (!Villagers::IsOne(userID) && member.Rank == "recruit" && member.Since + Probation <= now)
                ClanNews::GiveRank(world, *world.Clans->Find(id), userID, "member");
    }
}

}  // namespace

namespace Village {

void Wake(World& world) {
    const std::int64_t now = world.Clock.Now();
    world.Vault->Transact([&] {
        Debts::Decide(world, now);
        Talk(world, now);
        world.Messages->AnswerForVillagers(now);
        // Only once a second, as there may be many clans.
        if (std::exchange(world.Villagers->LastLook, now) != now) {
            ReadApplications(world, now);
            PromoteRecruits(world, now);
        }
        ClanNews::Tell(world, now);
    });
}

}  // namespace Village
