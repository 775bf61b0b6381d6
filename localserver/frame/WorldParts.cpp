#include "frame/WorldParts.h"

#include "base/authored/Authored.h"
#include "battle/rules/Battle.h"
#include "battle/story/WorldProof.h"
#include "frame/OldFolder.h"
#include "frame/Settings.h"
#include "play/Parties.h"

#include <set>

WorldParts::WorldParts(const Settings& settings)
    : Vault(settings.Data, ReadOldFolder),
      Accounts(Vault),
      Chat(Vault),
      Villagers(ReadAuthored(settings.World / "villagers.json")),
      Clans(Vault, ReadAuthored(settings.World / "clans.json")),
      Messages(Vault, Accounts, Villagers, Chat),
      Cards(settings.Cards),
      Keeps(settings.World, Cards),
      Campaign(settings.World, Cards, Keeps),
      Store(settings.World, Cards),
      Workshop(Cards),
      Rulebook(Parties::ReadRules(settings.World, Cards)),
      Levels(settings.World),
      Profiles(Vault),
      World{.IsRepeatable = settings.IsRepeatable,
            .Clock = Clock(settings.Time),
            .Events = ReadAuthored(settings.World / "events.json"),
            .Vault = Vault,
            .Accounts = Accounts,
            .Profiles = Profiles,
            .Clans = Clans,
            .Villagers = Villagers,
            .Chat = Chat,
            .Messages = Messages,
            .Cards = Cards,
            .Rulebook = Rulebook,
            .Levels = Levels,
            .Campaign = Campaign,
            .Store = Store,
            .Workshop = Workshop,
            .Keeps = Keeps,
            .Journal = Journal,
            .News = News,
            .OtherDevices = OtherDevices} {
    if (!settings.Cards.empty()) ProveWorld(settings.World, settings.Pages, settings.Cards, Rulebook, Levels);
    DataPages.Load(settings.Pages);
    DataPages.Set("craftcards.json", Cards.CraftPage());
    if (const ::DataPages::Page* rules = DataPages.Find("rules.json")) World.Rules = Json::Parse(rules->Body);
    World.Rules["cards_std"] = Cards.Catalogue();
    World.Rules["mana_max"] = Battle::MostPower;
    DataPages.Set("rules.json", World.Rules);
    Accounts.Reserve(Villagers::FirstID, Villagers::Number);
    AvoidStrangers();
    Vault.Transact([] {});  // the first clans
}

// A player who has lost his account leaves traces, which must not become a new player's.
void WorldParts::AvoidStrangers() {
    std::set<int> people = Messages.People();
    for (const auto& [userID, profile] : Profiles.All()) people.insert(userID);
    for (const auto& [id, clan] : Clans.All()) {
        for (const auto& [userID, member] : clan.Members) people.insert(userID);
        for (const auto& [userID, since] : clan.Applicants) people.insert(userID);
    }
    for (const int userID : people)
        if (!::Villagers::IsOne(userID)) Accounts.Avoid(userID);
}
