#include "state/hub/GameManager.h"

namespace Quillvane {

engine::Ref<GameManager> GameManager::Instance;

ServerRules* GameManager::Rules() { return Instance ? Instance->ServerRules.get() : nullptr; }
ServerRecipes* GameManager::Recipes() { return Instance ? Instance->ServerRecipes.get() : nullptr; }
ServerCampaign* GameManager::Campaign() { return Instance ? Instance->ServerCampaign.Get() : nullptr; }
ServerCrafting* GameManager::Crafting() { return Instance ? Instance->ServerCrafting.Get() : nullptr; }
ServerStore* GameManager::Store() { return Instance ? Instance->ServerStore.Get() : nullptr; }
ServerWar* GameManager::War() { return Instance ? Instance->ServerWar.Get() : nullptr; }
ServerQuests* GameManager::Quests() { return Instance ? Instance->ServerQuests.Get() : nullptr; }
ServerAds* GameManager::Ads() { return Instance ? Instance->ServerAds.Get() : nullptr; }
ServerFacebook* GameManager::Facebook() { return Instance ? Instance->ServerFacebook.Get() : nullptr; }

const XXHash& GameManager::Hash() {
    static const XXHash hash(3843240);
    return hash;
}

}  // namespace Quillvane
