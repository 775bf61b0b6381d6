/*
 * Hands the hero of the host's card to the injury panel on each refresh, and hides the host when
 * the card has no hero.
 */
#include "screens/shared/HookInInjuries.h"

#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "screens/shared/InjuryPanel.h"
#include "state/cards/HeroCard.h"
#include "state/cards/ServerHero.h"

AUTHORED(HookInInjuries, HookIn, Panel);

void HookInInjuries::Refresh() {
    // The cast gives null both without a card and for a card of another kind, so one test covers
    // both.
    const auto card = std::dynamic_pointer_cast<HeroCard>(_card ? _card->Card : nullptr);
    Host().SetActive(card && card->Hero);
    if (card && card->Hero) Panel->SetHero(card->Hero);
}
