/*
 * Carries out one order on one villager: a new name, a change of clan, lines in the chat and
 * letters. ChangeVillager renames him first, so that he already speaks under the new name, and
 * hands the clan wishes to ChangeClan. ClanNews::Tell runs after these changes and before he says
 * or writes anything.
 */
#include "people/VillagerControl.h"

#include "chat/Chat.h"
#include "chat/Messages.h"
#include "people/ClanNews.h"
#include "play/World.h"
#include "state/Clans.h"
#include "state/Villagers.h"

namespace {

void ChangeClan(World& world, int villager, const Json& wish, std::int64_t now) {
    if (wish.Has("clan")) {
        // Touched before Leave, since OfMember no longer finds this clan afterwards.
        if (const Clan* last = world.Clans->OfMember(villager)) world.Clans->Touch(last->ID);
        world.Clans->Leave(villager);
        // No clan is found for 0, so he leaves without joining another.
        if (Clan* next = world.Clans->Find(int(wish["clan"].Int()))) world.Clans->Join(*next, villager, now);
    }
    if (Clan* wanted = world.Clans->Find(int(wish["applies"].Int()))) {
        // An earlier application keeps its time, since try_emplace does not overwrite it.
        wanted->Applicants.try_emplace(villager, now);
        world.Clans->Touch(wanted->ID);
    }
    // Looked up after the move, so the new name and text go to the clan he has just joined.
    Clan* clan = world.Clans->OfMember(villager);
    if (!clan) return;
    if (wish.Has("clanName")) clan->Name = wish["clanName"].Text();
    if (wish.Has("text")) clan->Message = clan->Description = wish["text"].Text();
    world.Clans->Touch(clan->ID);
}

}  // namespace

void ChangeVillager(World& world, const Json& wish) {
    const int villager = int(wish["id"].Int()), times = int(wish["times"].Int(1));
    const std::int64_t now = world.Clock.Now();
    if (wish.Has("name")) world.Villagers->Rename(villager, wish["name"].Text());
    ChangeClan(world, villager, wish, now);
    ClanNews::Tell(world, now);
    const std::string channel = wish.Has("channel") ? wish["channel"].Text() : Chat::Public;
    if (wish.Has("line"))
        for (int said = 0; said < times; ++said)
            world.Chat->Add({villager, world.Villagers->NameOf(villager)}, channel, wish["line"].Text(), now);
    if (wish.Has("letter"))
        world.Messages->Write(villager, int(wish["to"].Int()), wish["letter"].Text(), times, now);
}
