/*
 * Brings changes in a clan to the players concerned, in two ways. Code that alters a clan marks it
 * with Touch; Tell later takes the changed ids, renews the members' chat channels and pushes the
 * clan to those who are connected. Letters go into the messages of a player's profile instead, so
 * they can wait for one who is away. Changes of rank and of the leader are made here too, which
 * keeps the change, the mark and the letter together.
 */
#include "people/ClanNews.h"

#include "chat/Chat.h"
#include "people/PeopleRecords.h"
#include "play/World.h"
#include "state/Clans.h"
#include "state/Profile.h"
#include "state/Villagers.h"

#include <algorithm>
#include <set>
#include <string>
#include <utility>

namespace {

// Tell ends channels by the same names that SetChannels gives out, so both take them from here.
// For clan 7 they are "C7" and "CO7".
std::string Channel(int clan) { return "C" + std::to_string(clan); }
std::string ChannelOfOfficers(int clan) { return "CO" + std::to_string(clan); }

}  // namespace

namespace ClanNews {

void Tell(World& world, std::int64_t now) {
    const std::set<int> changed = world.Clans->TakeChanges();
    if (changed.empty()) return;
    const PeopleRecords records(world, now);
    for (const int id : changed) {
        const Clan* clan = world.Clans->Find(id);
        if (!clan) {  // the clan has ended, and so do its channels
            for (const std::string& channel : {Channel(id), ChannelOfOfficers(id)}) world.Chat->End(channel);
            continue;
        }
        for (const auto& [userID, member] : clan->Members) {
            if (Villagers::IsOne(userID)) continue;
            // Comes before the test of the connection, so the channels of a member who is offline
            // are renewed as well.
            SetChannels(world, userID);
            if (world.Chat->IsConnected(userID)) world.Chat->Push(userID, "clan", records.Own(*clan, userID));
        }
    }
}

// To be called after the player has left: OfMember then finds no clan, and his set of channels
// becomes empty. Tell would miss him, since it goes through present members.
void TellOutcast(World& world, int userID) {
    SetChannels(world, userID);
    world.Chat->Push(userID, "clan", {{"leave", 1}});
}

void WriteTo(World& world, int userID, const std::string& text, const std::string& subject) {
    auto player = world.Profiles->Find(userID);
    if (!player) return;  // villagers have no stored profile
    WriteTo(*player, text, subject);
    world.Profiles->Keep(std::move(*player));
}

void WriteTo(Profile& player, const std::string& text, const std::string& subject) {
    constexpr int MostWaiting = 20;
    Json::Items letters = std::as_const(player.Notes.Messages).AsItems();
    const auto isOfClan = [](const Json& letter) { return letter["t"].Text() == Letter; };
    // Without a subject the whole text serves as the prefix. Letters of other kinds are neither
    // removed here nor counted below.
    std::erase_if(letters, [&](const Json& letter) {
        return isOfClan(letter) && letter["txt"].Text().starts_with(subject.empty() ? text : subject);
    });
    // New letters are appended, so the first one found is the oldest. With 20 waiting, one goes
    // and the new one makes 20 again.
    if (std::ranges::count_if(letters, isOfClan) >= MostWaiting)
        letters.erase(std::ranges::find_if(letters, isOfClan));
    letters.push_back({{"t", Letter}, {"tl", "Clan"}, {"txt", text}});
    player.Notes.Messages = std::move(letters);
}

std::string WordsOfLeader(const Clan& clan) { return "You lead " + clan.Name + " now."; }

void TakeIn(World& world, Clan& clan, int userID, std::int64_t now) {
    world.Clans->Join(clan, userID, now);
    world.Clans->Touch(clan.ID);
    WriteTo(world, userID, "You are now a member of " + clan.Name + ".");
}

void GiveRank(World& world, Clan& clan, int userID, const std::string& rank) {
    // The exchange stores the new rank and returns the old one; if they are equal, there is
    // nothing to tell. The player must be a member already, because operator[] would add an entry
    // for a stranger.
    if (std::exchange(clan.Members[userID].Rank, rank) == rank) return;
    world.Clans->Touch(clan.ID);
    const std::string subject = "You have a new rank in " + clan.Name + ": ";
    WriteTo(world, userID, rank == Clans::Leader ? WordsOfLeader(clan) : subject + rank + ".", subject);
}

bool Succeed(World& world, int id, int member, std::int64_t now) {
    constexpr std::int64_t Hour = 3600, Patience = std::int64_t{28} * 24;
    // Visits are compared in hours, while `now` is in seconds. Patience is 672 hours, so a player
    // last seen in hour 1000 counts as there through hour 1672. A missing profile gives hour 1 and
    // thus counts as away, unlike a noted 0.
    const auto isThere = [&](int userID) {
        if (Villagers::IsOne(userID)) return true;
        const auto player = world.Profiles->All().find(userID);
        const std::int64_t seen = player == world.Profiles->All().end()
                                      ? 1
                                      : std::max(player->second.Notes.Seen, player->second.Notes.There);
        return seen == 0 || seen + Patience >= now / Hour;  // 0: no visit is noted yet
    };
    const int leader = std::as_const(*world.Clans).Find(id)->Leader();
    const std::int64_t missed = std::as_const(*world.Clans).Find(id)->LeaderMissed;
    if (leader == member || isThere(leader)) {
        if (missed != 0) world.Clans->Find(id)->LeaderMissed = 0;
        return false;
    }
    // A leader who is away keeps his rank for two more weeks, counted from the first request of a member that
    // finds him away. If the whole clan had paused, he may be about to return like the others.
    constexpr std::int64_t Grace = 14 * 24 * Hour;
    if (missed == 0) world.Clans->Find(id)->LeaderMissed = now;
    if (missed == 0 || now - missed < Grace) return false;
    Clan& clan = *world.Clans->Find(id);
    clan.LeaderMissed = 0;
    // The new leader has the highest rank of all who play; among equals he has been a member for the longest
    // time.
    const auto place = [&](int userID) {
        return std::pair(world.Clans->PlaceOf(clan.Members.at(userID).Rank), clan.Members.at(userID).Since);
    };
    // The member who asks is taken without a test of his visits, so there is always a successor.
    // The old leader cannot be chosen, as isThere has just failed for him.
    int next = member;
    for (const auto& [userID, other] : clan.Members)
        if (!Villagers::IsOne(userID) && isThere(userID) && place(userID) < place(next)) next = userID;
    clan.Members[leader].Rank = Clans::Officer;
    clan.Members[next].Rank = Clans::Leader;
    world.Clans->Touch(clan.ID);
    WriteTo(world, leader,
            "You were away for long: " + People::NameOf(world, next) + " leads " + clan.Name + " now.");
    // The member who asks gets no letter here; the caller learns of his new rank from the result.
    if (next != member) WriteTo(world, next, WordsOfLeader(clan));
    return next == member;
}

void SetChannels(World& world, int userID) {
    std::set<std::string> channels;
    if (const Clan* clan = world.Clans->OfMember(userID)) {
        channels.insert(Channel(clan->ID));
        if (world.Clans->May(userID, "officerChat")) channels.insert(ChannelOfOfficers(clan->ID));
    }
    world.Chat->SetClanChannels(userID, std::move(channels));
}

}  // namespace ClanNews
