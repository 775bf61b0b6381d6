#pragma once
#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "net/package/VanePackage.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

class ServerRules;
class ServerRecipes;
class ServerCampaign;
class ServerCrafting;
class ServerStore;
class ServerWar;
class ServerQuests;
class ServerAds;
class ServerFacebook;

// Where the records of the player's data find each other, and what they need from the hub, which lies above
// them. The static functions return null while there is no hub or it lacks that record: a test makes just the
// records that it needs. To use a record, a file has to include its header, which the build allows only from
// a higher folder.
class Records {
  public:
    static engine::Ref<Records> Instance;  // the hub; empty as soon as its scene ends
    static ::ServerRules* Rules();
    static ::ServerRecipes* Recipes();
    static ::ServerCampaign* Campaign();
    static ::ServerCrafting* Crafting();
    static ::ServerStore* Store();
    static ::ServerWar* War();
    static ::ServerQuests* Quests();
    static ::ServerAds* Ads();
    static ::ServerFacebook* Facebook();

    virtual ~Records() = default;

    // ---- records on or below the hub, set in the scene ----
    engine::Ref<::ServerCampaign> ServerCampaign{};
    engine::Ref<::ServerCrafting> ServerCrafting{};
    engine::Ref<::ServerStore> ServerStore{};
    engine::Ref<::ServerWar> ServerWar{};
    engine::Ref<::ServerQuests> ServerQuests{};
    engine::Ref<::ServerAds> ServerAds{};
    engine::Ref<::ServerFacebook> ServerFacebook{};

    // ---- records that the hub owns ----
    std::shared_ptr<::ServerRules> ServerRules{};
    std::shared_ptr<::ServerRecipes> ServerRecipes{};

    // ---- what has been loaded ----
    bool InfoLoaded = false, RulesLoaded = false, CraftLoaded = false;
    bool ReadyToPlay() const { return InfoLoaded && RulesLoaded && CraftLoaded; }
    engine::Event<> OnInfoLoaded{};  // new data have come, maybe not all: see ReadyToPlay
    int32_t LastRefresh = 0;         // time of the server up to which raids on the player are known

    // ---- orders to the hub ----
    struct Message {
        std::string Type{}, Title{}, Text{};
    };
    virtual void Tell(Message message) = 0;  // shows the message in the menu, even if the game is restarted
    virtual void SaveRecord() const = 0;     // stores up to which time the player has seen his attackers
    virtual void NoteSeen() = 0;  // the player has seen his latest rewards: don't announce them again

    // These four do what the functions of the same names do in Payments.
    virtual bool Send(const PackagePointer& package, const std::function<void()>& foresee = {}) = 0;
    virtual void ReloadInfo() = 0;
    virtual bool IsLoading() const = 0;
    virtual void ProveSession(std::function<void()> proven) = 0;

    // For records below the campaign and the store, which get these sections among their own data.
    virtual void HandOnRewards(const engine::Json& rewards) = 0;
    virtual void HandOnStock(const engine::Json& store) = 0;
};
