/*
 * Keeps the scars of one hero current. SetHero stores the hero and redraws, an update from the
 * campaign replaces him with the player's record, and the frame step renews the countdown or hides
 * the panel once he has no injuries.
 */
#include "screens/shared/InjuryPanel.h"

#include "engine/authored/Registry.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/Injuries.h"
#include "state/cards/ServerHero.h"
#include "state/hub/GameManager.h"

AUTHORED(InjuryPanel, InjuryMarks, AutoUpdate);

void InjuryPanel::DoStart() {
    if (ServerCampaign* campaign = Quillvane::GameManager::Campaign())
        campaign->ServerHeroUpdated.Add(this, [this](ServerHero& hero) { HeroUpdated(hero); });
}

void InjuryPanel::SetHero(const ShownHero& hero) {
    _hero = hero;
    Refresh();
}

void InjuryPanel::HeroUpdated(const ServerHero& hero) {
    if (!AutoUpdate || !_hero || _hero->ServerHeroID() != hero.HeroID) return;
    SetHero(Quillvane::GameManager::Campaign()->GetServerHero(hero.HeroID));
}

void InjuryPanel::Refresh() {
    if (!_hero) return;
    // The number of injuries becomes a list of as many true entries, so 2 injuries show the first
    // two scars. A negative number is raised to 0 first, as the cast would turn it into a huge
    // length.
    ShowScars(std::vector<bool>(static_cast<size_t>(std::max(_hero->Injuries, 0)), true),
              HasToRest(_hero->Injuries));
}

void InjuryPanel::OnFrame() {
    if (!_hero) return;
    if (_hero->Injuries == 0) Host().SetActive(false);
    if (HasToRest(_hero->Injuries)) ShowTime(_hero->InjuryTime());
}
