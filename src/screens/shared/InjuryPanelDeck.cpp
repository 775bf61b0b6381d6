/*
 * Marks the places of a deck whose heroes have to rest and counts down for the hero that
 * Resting::Last picks. SetDeck comes first, as it stores the deck and subscribes to hero updates.
 * An update for a hero of the deck, or the end of the countdown, redraws this panel and the deck
 * entry given with it.
 */
#include "screens/shared/InjuryPanelDeck.h"

#include "engine/authored/Registry.h"
#include "screens/shared/DeckSelectItem.h"
#include "screens/shared/Resting.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/Injuries.h"
#include "state/cards/ServerHero.h"
#include "state/hub/GameManager.h"

#include <utility>

AUTHORED(InjuryPanelDeck, InjuryMarks);

// Subscribes here, as DoStart is not called: the entry is a copy, made after the root has listed its widgets.
void InjuryPanelDeck::SetDeck(DeckSelectItem& item, std::shared_ptr<ServerDeck> deck) {
    _deckSelectItem = item;
    _deck = std::move(deck);
    ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    // The exchange runs only with a campaign, so a call without one leaves the flag false and a
    // later call can still subscribe. Once it is true, giving the entry another deck adds no
    // second handler.
    if (campaign && !std::exchange(_hearsOfHeroes, true))
        campaign->ServerHeroUpdated.Add(this, [this](ServerHero& hero) { HeroUpdated(hero); });
    Refresh();
}

void InjuryPanelDeck::HeroUpdated(const ServerHero& hero) {
    if (_deck && _deck->GetDisplayVersion().HasHero(hero.HeroID)) RefreshAll();
}

void InjuryPanelDeck::RefreshAll() {
    Refresh();
    if (_deckSelectItem) _deckSelectItem->Refresh();
}

void InjuryPanelDeck::Refresh() {
    _lastCooldownHero = _deck ? Resting::Last(*_deck) : nullptr;
    // Here a scar stands for a place in the deck, not for one injury: a resting hero in slot 2
    // lights Scars[2]. Slots beyond the scars of the layout are skipped.
    std::vector<bool> resting(Scars.size());
    if (_deck)
        for (const auto& [slot, hero] : _deck->GetDisplayVersion().Heroes)
            if (const auto place = static_cast<size_t>(slot); place < resting.size())
                resting[place] = HasToRest(hero->Injuries);
    ShowScars(resting, _lastCooldownHero != nullptr);
}

void InjuryPanelDeck::OnFrame() {
    if (!_lastCooldownHero) return;
    // Refresh then picks the next hero to wait for, or null, which ends the countdown.
    if (_lastCooldownHero->Injuries == 0) return RefreshAll();
    ShowTime(_lastCooldownHero->InjuryTime());
}
