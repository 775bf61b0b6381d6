#pragma once
#include "engine/core/Component.h"
#include "foundation/records/HashFunction.h"

class ServerRules;
class ServerRecipes;
class ServerCampaign;
class ServerCrafting;
class ServerStore;
class ServerWar;
class ServerQuests;
class ServerAds;
class ServerFacebook;
class ServerUser;

namespace Quillvane {

// The hub of the player's data. Records reach each other only through these accessors, each of which gives
// none while there is no hub or it lacks that record: a test makes just the records that it needs.
class GameManager : public engine::Component {
  public:
    static engine::Ref<GameManager> Instance;
    static ::ServerRules* Rules();
    static ::ServerRecipes* Recipes();
    static ::ServerCampaign* Campaign();
    static ::ServerCrafting* Crafting();
    static ::ServerStore* Store();
    static ::ServerWar* War();
    static ::ServerQuests* Quests();
    static ::ServerAds* Ads();
    static ::ServerFacebook* Facebook();
    static const XXHash& Hash();

    // ---- set in the scene: the records on or below the hub ----
    engine::Ref<::ServerCampaign> ServerCampaign{};
    engine::Ref<::ServerCrafting> ServerCrafting{};
    engine::Ref<::ServerStore> ServerStore{};
    engine::Ref<::ServerWar> ServerWar{};
    engine::Ref<::ServerQuests> ServerQuests{};
    engine::Ref<::ServerAds> ServerAds{};
    engine::Ref<::ServerFacebook> ServerFacebook{};

    // ---- owned; made with the hub ----
    std::shared_ptr<::ServerRules> ServerRules{};
    std::shared_ptr<::ServerRecipes> ServerRecipes{};
    std::shared_ptr<ServerUser> UserData{};  // the player's own profile, from the first reply that has it
    int32_t LastRefresh = 0;                 // the server's time of the last full info
};

}  // namespace Quillvane
