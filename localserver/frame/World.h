#pragma once
#include "accounts/Accounts.h"
#include "base/Clock.h"
#include "base/authored/Authored.h"
#include "base/vault/Vault.h"
#include "battle/cards/CardList.h"
#include "battle/rules/Battle.h"
#include "battle/rules/Rulebook.h"
#include "battle/story/Levels.h"
#include "battle/story/Traveller.h"
#include "battle/story/WorldProof.h"
#include "chat/Chat.h"
#include "chat/Messages.h"
#include "frame/DataPages.h"
#include "frame/Journal.h"
#include "frame/OldFolder.h"
#include "frame/Settings.h"
#include "people/Clans.h"
#include "people/Villagers.h"
#include "play/Campaign.h"
#include "play/News.h"
#include "play/OtherDevices.h"
#include "play/Parties.h"
#include "play/Profile.h"
#include "play/Store.h"
#include "play/Workshop.h"
#include "war/Keeps.h"

// Everything that the pages work on. One lock guards it whole.
struct World {
    explicit World(const Settings& settings)
        : IsRepeatable(settings.IsRepeatable),
          Clock(settings.Time),
          Vault(settings.Data, ReadOldFolder),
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
          Events(ReadAuthored(settings.World / "events.json")),
          Profiles(Vault) {
        if (!settings.Cards.empty())
            ProveWorld(settings.World, settings.Pages, settings.Cards, Rulebook, Levels);
        DataPages.Load(settings.Pages);
        DataPages.Set("craftcards.json", Cards.CraftPage());
        if (const ::DataPages::Page* rules = DataPages.Find("rules.json")) Rules = Json::Parse(rules->Body);
        Rules["cards_std"] = Cards.Catalogue();
        Rules["mana_max"] = Battle::MostPower;
        DataPages.Set("rules.json", Rules);
        Accounts.Reserve(Villagers::FirstID, Villagers::Number);
        AvoidStrangers();
        Vault.Transact([] {});  // the first clans
    }

    const bool IsRepeatable;
    ::Clock Clock;
    ::Journal Journal{};
    ::News News{};
    ::OtherDevices OtherDevices{};
    Outcome NextEnd = Outcome::None;  // a test decides so how the next turn of a player ends his battle
    ::DataPages DataPages{};
    Json Rules = Json::Object();  // what clients get as the page "rules"
    std::int64_t WarWeek = 0;     // whose places are still open
    std::int64_t LastEvent = -1;  // whose places are decided
    ::Vault Vault;
    ::Accounts Accounts;
    ::Chat Chat;
    ::Villagers Villagers;
    ::Clans Clans;
    ::Messages Messages;
    CardList Cards;
    ::Keeps Keeps;
    ::Campaign Campaign;
    ::Store Store;
    ::Workshop Workshop;
    ::Rulebook Rulebook;
    ::Levels Levels;
    const Json Events;  // what players compete in, one after the other
    ::Profiles Profiles;

  private:
    // A player who has lost his account leaves traces, which must not become a new player's.
    void AvoidStrangers() {
        std::set<int> people = Messages.People();
        for (const auto& [userID, profile] : Profiles.All()) people.insert(userID);
        for (const auto& [id, clan] : Clans.All()) {
            for (const auto& [userID, member] : clan.Members) people.insert(userID);
            for (const auto& [userID, since] : clan.Applicants) people.insert(userID);
        }
        for (const int userID : people)
            if (!Villagers::IsOne(userID)) Accounts.Avoid(userID);
    }
};
