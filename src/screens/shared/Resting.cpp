/*
 * Finds the heroes of a deck whose injuries force them to rest, and keeps the deck from a battle
 * while one does. Holds only answers the question; Stops asks Holds first and then builds the box
 * for the player. Both rest on Last, which picks the hero with the longest time left.
 */
#include "screens/shared/Resting.h"

#include "foundation/text/Util.h"
#include "gui/boxes/MessageBox.h"
#include "state/campaign/ServerArea.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/campaign/ServerReward.h"
#include "state/cards/Injuries.h"
#include "state/cards/ServerCard.h"
#include "state/cards/ServerHero.h"
#include "state/crafting/ServerRecipes.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"

#include <algorithm>

using Quillvane::GameManager;

namespace {

// Names the place of a potion that heals the hero at once; empty if the player has none.
std::string TellPotion() {
    const ServerCampaign* campaign = GameManager::Campaign();
    const ServerRecipes* recipes = GameManager::Recipes();
    const auto potion = campaign && recipes ? campaign->GetCard(recipes->BaseCardPotionHeal, false) : nullptr;
    if (!potion) return {};
    const auto holdsIt = [&](const auto& reward) {
        return std::ranges::any_of(reward.second->Cards, [&](const auto& card) {
            return card && card->CardID == potion->CardID && card->Number > 0;
        });
    };
    // The inventory goes first: a player with the potion in both places is told only of the
    // inventory.
    const char* place = campaign->GetCardCount(potion->CardID) > 0        ? "inventory"
                        : std::ranges::any_of(campaign->Rewards, holdsIt) ? "rewards"
                                                                          : nullptr;
    // Starts with a space because it is appended to the advice.
    return place ? " " + potion->Name + " in your " + place + " heals him at once." : "";
}

std::shared_ptr<ServerHero> RestingHero(const ServerDeck& deck, int32_t id) {
    // Finds a hero only if he himself must rest and has time left. For a healthy hero or an ID
    // that is not in the deck, Stops falls back to Last.
    for (const auto& [slot, hero] : deck.GetDisplayVersion().Heroes)
        if (hero->HeroID == id && HasToRest(hero->Injuries) && hero->InjuryTime() > 0) return hero;
    return nullptr;
}

}  // namespace

std::shared_ptr<ServerHero> Resting::Last(const ServerDeck& deck) {
    std::shared_ptr<ServerHero> last;
    // With 40 and 90 seconds left, the hero with 90 is returned. A hero whose time has run down to
    // 0 can be returned too, so Holds tests the time again.
    for (const auto& [slot, hero] : deck.GetDisplayVersion().Heroes)
        if (HasToRest(hero->Injuries) && (!last || hero->InjuryTime() > last->InjuryTime())) last = hero;
    return last;
}

bool Resting::Holds(const ServerDeck& deck) {
    const ServerRules* rules = GameManager::Rules();
    const auto hero = Last(deck);
    return rules && rules->WoundedStayAtHome && hero && hero->InjuryTime() > 0;
}

bool Resting::Stops(const ServerDeck* deck, const ServerArea* area, const Place& place) {
    if (!deck || !Holds(*deck)) return false;
    const auto wanted = area ? RestingHero(*deck, area->RequiredHeroID) : nullptr;
    // Not null here: Holds was true, so Last has found a hero.
    const auto hero = wanted ? wanted : Last(*deck);
    const std::string advice = wanted                 ? "You need " + hero->Name + " to enter this area."
                               : place.Advice.empty() ? "Choose another party, or another hero for this one."
                                                      : place.Advice;
    MessageBox::Look look;
    // Without LeaveFor there is nothing to choose, and the box keeps its usual button.
    if (place.LeaveFor) {
        look.ShowCancelButton = true;
        look.OKButtonLabel = "To the map";
    }
    MessageBox::Instance->Show(
        "A hero must rest",
        hero->Name + " has three wounds and needs " +
            Util::SecondsToString(hero->InjuryTime(), 2, " ", Util::TimeStringUnit::Short) + " of rest. " +
            advice + TellPotion(),
        true, place.LeaveFor, {}, look);
    return true;
}
