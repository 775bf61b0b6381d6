/*
 * Looks up each record through the hub at the time of the call. The result is a raw pointer that
 * keeps nothing alive, not even the rules and recipes, which the hub holds by shared pointer, so
 * ask again rather than store it.
 */
#include "state/upward/Records.h"

engine::Ref<Records> Records::Instance;

ServerRules* Records::Rules() { return Instance ? Instance->ServerRules.get() : nullptr; }
ServerRecipes* Records::Recipes() { return Instance ? Instance->ServerRecipes.get() : nullptr; }
ServerCampaign* Records::Campaign() { return Instance ? Instance->ServerCampaign.Get() : nullptr; }
ServerCrafting* Records::Crafting() { return Instance ? Instance->ServerCrafting.Get() : nullptr; }
ServerStore* Records::Store() { return Instance ? Instance->ServerStore.Get() : nullptr; }
ServerWar* Records::War() { return Instance ? Instance->ServerWar.Get() : nullptr; }
ServerQuests* Records::Quests() { return Instance ? Instance->ServerQuests.Get() : nullptr; }
ServerAds* Records::Ads() { return Instance ? Instance->ServerAds.Get() : nullptr; }
ServerFacebook* Records::Facebook() { return Instance ? Instance->ServerFacebook.Get() : nullptr; }
