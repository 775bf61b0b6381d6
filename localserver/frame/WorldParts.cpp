/*
 * Builds the parts of the game's world from the settings and joins them in the `World` through
 * which the pages reach them. The constructor then completes the data pages and sets aside the
 * player numbers that newcomers must not get. It has to finish before the first request, since
 * sign-ups rely on those numbers.
 */
#include "frame/WorldParts.h"

#include "base/authored/Authored.h"
#include "battle/rules/Battle.h"
#include "battle/story/WorldProof.h"
#include "frame/OldFolder.h"
#include "frame/Settings.h"
#include "play/Parties.h"

#include <set>

namespace {

// Adds the cards and the server's own values to the page of rules. Returns the rules.
Json PrepareRules(DataPages& pages, const CardList& cards) {
    Json rules = Json::Object();
    // Without an authored page the rules start empty. The values set below replace authored ones
    // of the same name.
    if (const DataPages::Page* page = pages.Find("rules.json")) rules = Json::Parse(page->Body);
    rules["cards_std"] = cards.Catalogue();
    rules["mana_max"] = Battle::MostPower;
    // The page and the returned value are the same rules, so that clients and the server's own
    // code agree.
    pages.Set("rules.json", rules);
    return rules;
}

}  // namespace

// Many parts take earlier ones as arguments: Clans needs the vault, Campaign the cards, heroes,
// areas and keeps. The order of declaration in the class decides, not this list, so a part must be
// declared after those it uses, and `World` after all that it is given.
WorldParts::WorldParts(const Settings& settings)
    : Vault(settings.Data, ReadOldFolder),
      Accounts(Vault),
      Chat(Vault),
      Villagers(ReadAuthored(settings.World / "villagers.json")),
      Clans(Vault, ReadAuthored(settings.World / "clans.json")),
      Messages(Vault, Accounts, Villagers, Chat),
      Cards(settings.Cards),
      Keeps(settings.World, Cards),
      Heroes(settings.World, Cards),
      Areas(settings.World),
      Campaign(settings.World, Cards, Heroes, Areas, Keeps),
      Store(settings.World, Cards),
      Workshop(Cards),
      Rulebook(Parties::ReadRules(settings.World, Cards)),
      Levels(settings.World),
      Profiles(Vault),
      DataPages(settings.Pages),
      World{.IsPlain = settings.IsPlain,
            .IsRepeatable = settings.IsRepeatable,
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
            .Heroes = Heroes,
            .Areas = Areas,
            .Campaign = Campaign,
            .Store = Store,
            .Workshop = Workshop,
            .Keeps = Keeps,
            .Journal = Journal,
            .News = News,
            .OtherDevices = OtherDevices} {
    // Left out when the settings name no card list.
    if (!settings.Cards.empty()) ProveWorld(settings.World, settings.Pages, settings.Cards, Rulebook, Levels);
    DataPages.Set("craftcards.json", Cards.CraftPage());
    // The villagers' numbers are set aside as one block, which AvoidStrangers relies on when it
    // skips them.
    Accounts.Reserve(Villagers::FirstID, Villagers::Number);
    AvoidStrangers();
    Vault.Transact([] {});  // stores the clans that the first start has made
}

// Ids of players who have no account any more may still stand in messages, clans and profiles: new players
// get higher ones.
void WorldParts::AvoidStrangers() {
    // A set, since the same player may stand in messages, a clan and a profile; he is then avoided
    // once.
    std::set<int> people = Messages.People();
    for (const auto& [userID, profile] : Profiles.All()) people.insert(userID);
    for (const auto& [id, clan] : Clans.All()) {
        for (const auto& [userID, member] : clan.Members) people.insert(userID);
        for (const auto& [userID, since] : clan.Applicants) people.insert(userID);
    }
    for (const int userID : people)
        if (!::Villagers::IsOne(userID)) Accounts.Avoid(userID);
}
