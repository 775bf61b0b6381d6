#include "battle/figures/effects/BaseEffectOngoing.h"

#include "engine/authored/Registry.h"
#include "engine/core/Surely.h"
#include "state/cards/ServerCard.h"

AUTHORED(BaseEffectOngoing, Component, ChildEffects);

BaseEffectOngoing* BaseEffectOngoing::Instantiate(const engine::Object& source, engine::Object& parent) {
    engine::Object& object = engine::Copy(source, &parent);
    auto* effect = object.Get<BaseEffectOngoing>();
    if (!effect) return nullptr;
    effect->EffectName = source.Name();
    effect->OnEffectStart();
    return effect;
}

void BaseEffectOngoing::SetCard(const std::shared_ptr<ServerCard>& card) {
    _card = card;
    for (const auto& part : ChildEffects)
        if (part) part->SetCard(card);
}

void BaseEffectOngoing::Disable() {
    OnEffectEnd();
    engine::Destroy(Host());
}

// The end comes when its last copy is called or gone: that of the slowest part.
void BaseEffectOngoing::CardTriggered(std::string_view type, Callback done) {
    OnCardTriggered(type, engine::Surely(*this, std::move(done)));
}

void BaseEffectOngoing::OnStarted() {}
void BaseEffectOngoing::OnEnabled() {}
