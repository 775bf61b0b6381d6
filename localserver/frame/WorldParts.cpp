#include "frame/WorldParts.h"

#include "base/authored/Authored.h"
#include "battle/rules/Battle.h"
#include "battle/story/WorldProof.h"
#include "frame/OldFolder.h"
#include "frame/Settings.h"
#include "play/Parties.h"

#include <set>

namespace {

// The authored rules with what the server adds to them. The pages get them, too.
Json PrepareRules(DataPages& pages, const CardList& cards) {
    Json rules = Json::Object();
    if (const DataPages::Page* page = pages.Find("rules.json")) rules = Json::Parse(page->Body);
    rules["cards_std"] = cards.Catalogue();
    rules["mana_max"] = Battle::MostPower;
    pages.Set("rules.json", rules);
    return rules;
}

}  // namespace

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
      DataPages(settings.Pages),
      World{.IsRepeatable = settings.IsRepeatable,
            .Clock = Clock(settings.Time),
            .Rules = PrepareRules(DataPages, Cards),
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
    DataPages.Set("craftcards.json", Cards.CraftPage());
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
