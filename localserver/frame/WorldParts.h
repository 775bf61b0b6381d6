#pragma once
#include "accounts/Accounts.h"
#include "base/vault/Vault.h"
#include "battle/cards/CardList.h"
#include "battle/rules/Rulebook.h"
#include "battle/story/Levels.h"
#include "chat/Chat.h"
#include "chat/Messages.h"
#include "frame/DataPages.h"
#include "play/Areas.h"
#include "play/Campaign.h"
#include "play/HeroList.h"
#include "play/Journal.h"
#include "play/News.h"
#include "play/OtherDevices.h"
#include "play/Store.h"
#include "play/Workshop.h"
#include "play/World.h"
#include "state/Clans.h"
#include "state/Profile.h"
#include "state/Villagers.h"
#include "war/Keeps.h"

struct Settings;

// Owns the parts of the World. Each part comes after those that it needs.
struct WorldParts {
    // Reads the world's files and all stored data.
    explicit WorldParts(const Settings& settings);

    ::Vault Vault;
    ::Accounts Accounts;
    ::Chat Chat;
    ::Villagers Villagers;
    ::Clans Clans;
    ::Messages Messages;
    CardList Cards;
    ::Keeps Keeps;
    HeroList Heroes;
    ::Areas Areas;
    ::Campaign Campaign;
    ::Store Store;
    ::Workshop Workshop;
    ::Rulebook Rulebook;
    ::Levels Levels;
    ::Profiles Profiles;
    ::DataPages DataPages;
    ::Journal Journal{};
    ::News News{};
    ::OtherDevices OtherDevices{};
    ::World World;

  private:
    void AvoidStrangers();
};
