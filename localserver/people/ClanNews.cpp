#include "people/ClanNews.h"

#include "frame/World.h"
#include "people/Records.h"

#include <set>
#include <string>

namespace ClanNews {

void Tell(World& world, std::int64_t now) {
    const std::set<int> changed = world.Clans.TakeChanges();
    if (changed.empty()) return;
    const Records records(world, now);
    for (const int id : changed) {
        const Clan* clan = world.Clans.Find(id);
        if (!clan) continue;
        for (const auto& [userID, member] : clan->Members) {
            if (Villagers::IsOne(userID)) continue;
            SetChannels(world, userID);
            if (world.Chat.IsConnected(userID)) world.Chat.Push(userID, "clan", records.Own(*clan, userID));
        }
    }
}

void TellOutcast(World& world, int userID) {
    SetChannels(world, userID);
    world.Chat.Push(userID, "clan", {{"leave", 1}});
}

void WriteTo(World& world, int userID, const std::string& text) {
    auto player = world.Profiles.Find(userID);
    if (!player) return;  // a villager
    player->Notes.Messages.Add({{"t", "clan"}, {"tl", "Clan"}, {"txt", text}});
    world.Profiles.Keep(std::move(*player));
}

void SetChannels(World& world, int userID) {
    std::set<std::string> channels;
    if (const Clan* clan = world.Clans.OfMember(userID)) {
        channels.insert("C" + std::to_string(clan->ID));
        if (world.Clans.May(userID, "officerChat")) channels.insert("CO" + std::to_string(clan->ID));
    }
    world.Chat.SetClanChannels(userID, std::move(channels));
}

}  // namespace ClanNews
