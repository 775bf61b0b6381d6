/*
 * Stands in as the battle's board, so that effects can ask it for heroes and for their parent
 * object. OnStart puts the figures on their stands, and a figure's index is also its HeroID. Hero
 * 0 attacks, and heroes 1 to _targets are hit, so three targets need four figures.
 */
#include "screens/flow/gallery/GalleryEffects.h"

#include "battle/figures/effects/BaseEffectAttack.h"
#include "battle/figures/effects/BaseEffectOngoing.h"
#include "battle/figures/effects/BaseEffectPlay.h"
#include "battle/figures/units/GameHero.h"
#include "engine/authored/Registry.h"
#include "engine/ui/Label.h"
#include "foundation/look/EffectConfig.h"

#include <algorithm>

AUTHORED(GalleryEffects, GUIScreen, Figures, Stands, Place, Targets, Told, SwitchTargets, Attack, Play, Lay);

void GalleryEffects::OnStart() {
    BattleBoard::Use(this);
    // The shorter list decides, so a figure without a stand is left out.
    for (size_t i = 0; i < std::min(Figures.size(), Stands.size()); ++i) {
        auto& hero = *engine::Copy(*GameHero::GetHeroTemplate(Figures[i]), Stands[i].Get()).Get<GameHero>();
        hero.HeroID = static_cast<int32_t>(i);
        _heroes.emplace_back(hero);
    }
}

GameHero* GalleryEffects::GetHero(int32_t heroID) const {
    // A negative ID becomes a huge index, so -1 fails the test below and gives null.
    const auto index = static_cast<size_t>(heroID);
    return index < _heroes.size() ? _heroes[index].Get() : nullptr;
}

void GalleryEffects::SwitchTargets() {
    _targets = _targets == 1 ? 3 : 1;
    Targets->SetText(_targets == 1 ? "One target" : "Three targets");
}

std::function<void()> GalleryEffects::Tell(const std::string& name) const {
    Told->SetText(name + " ...");
    // Holds its own reference to the label and tests it, as an effect may end after the label is
    // gone.
    return [told = Told, name] {
        if (told) told->SetText(name + ": done");
    };
}

// ---- effects ----------------------------------------------------------------------------------------------

void GalleryEffects::Attack(const std::string& name) {
    // One record carries all the targets: with three, their IDs are 1, 2 and 3.
    const auto attack = std::make_shared<AttackRecord>();
    for (size_t i = 1; i <= _targets; ++i) {
        const auto& entry =
            attack->TargetAttacks.emplace_back(std::make_shared<AttackRecord::TargetAttack>());
        entry->TargetID = static_cast<int32_t>(i);
    }
    if (const engine::Object* effect = EffectConfig::Instance->GetAttackEffect(name))
        BaseEffectAttack::Instantiate(*effect, *_heroes[0], attack, Tell(name));
}

void GalleryEffects::Play(const std::string& name) {
    const engine::Object* effect = EffectConfig::Instance->GetPlayEffect(name);
    // Each target gets its own effect and callback, so the first to end already writes "done".
    for (size_t i = 1; effect && i <= _targets; ++i)
        BaseEffectPlay::InstantiatePlayEffect(*effect, *_heroes[i], Tell(name));
}

void GalleryEffects::Lay(const std::string& name) {
    const engine::Object* effect = EffectConfig::Instance->GetOngoingEffect(name);
    for (size_t i = 1; effect && i <= _targets; ++i) {
        engine::Object& anchor = _heroes[i]->GetAnchor();
        // Finds a running effect by its template's name, for each target by itself. If it was laid
        // on one target, a press with three removes it there and adds it to the other two.
        const engine::Object* shown = anchor.Find(effect->Name());
        if (shown)
            shown->Get<BaseEffectOngoing>()->Disable();
        else
            BaseEffectOngoing::Instantiate(*effect, anchor);
    }
}
