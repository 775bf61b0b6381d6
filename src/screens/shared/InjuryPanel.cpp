#include "screens/shared/InjuryPanel.h"

#include "engine/authored/Registry.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "state/campaign/ServerCampaign.h"
#include "state/heroes/ServerHero.h"
#include "state/hub/GameManager.h"

AUTHORED(InjuryPanel, GUIElement, Scars, CounterContainer, Counter, AutoUpdate);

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
    const auto injuries = static_cast<size_t>(std::max(_hero->Injuries, 0));
    Host().SetActive(injuries > 0);
    for (size_t i = 0; i < Scars.size(); ++i) Scars[i]->SetActive(i < injuries);
    CounterContainer->SetActive(injuries > 2);
}

void InjuryPanel::OnFrame() {
    if (!_hero) return;
    if (_hero->Injuries == 0) Host().SetActive(false);
    if (_hero->Injuries <= 2) return;
    const float seconds = _hero->InjuryTime();
    Counter->SetText(seconds > 0 ? Util::SecondsToString(seconds, 10, ":", Util::TimeStringUnit::None) : "");
}
