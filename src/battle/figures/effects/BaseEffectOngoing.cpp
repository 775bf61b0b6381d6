/*
 * Copies an ongoing effect from its template onto a parent object, starts it, hands card triggers
 * to it and its parts, and ends it. Instantiate runs OnEffectStart before the caller can call
 * SetCard, so Card() is still empty there. Disable runs OnEffectEnd before the object is
 * destroyed, so an override can still find the unit above it.
 */
#include "battle/figures/effects/BaseEffectOngoing.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Surely.h"
#include "engine/scene/ParticlePlayer.h"
#include "foundation/sound/MusicManager.h"
#include "state/cards/ServerCard.h"

#include <cmath>

AUTHORED(BaseEffectOngoing, Component, ChildEffects);

BaseEffectOngoing* BaseEffectOngoing::Instantiate(const engine::Object& source, engine::Object& parent) {
    if (!source.Get<BaseEffectOngoing>()) {
        engine::LogError("NO ONGOING EFFECT: " + source.Name());
        return nullptr;
    }
    engine::Object& object = engine::Copy(source, &parent);
    object.SetName(source.Name());
    // Place, turn and size are reset, so the effect lies exactly on its parent wherever its
    // template stood.
    object.Transform().SetLocalPosition({0, 0, 0});
    object.Transform().SetLocalRotation({1, 0, 0, 0});
    object.Transform().SetLocalScale(1);
    auto* effect = object.Get<BaseEffectOngoing>();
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

void BaseEffectOngoing::CardTriggered(std::string_view type, Callback done) {
    // The effect itself comes first, then its parts: with two parts the count below starts at 3.
    // Parts get OnCardTriggered, not CardTriggered, so their own ChildEffects are not asked.
    std::vector<engine::Ref<BaseEffectOngoing>> parts{engine::Ref(*this)};
    for (const auto& part : ChildEffects)
        if (part) parts.push_back(part);
    // The count is shared, because each copy of this callback must lower the same number.
    const Callback partDone = [active = std::make_shared<size_t>(parts.size()), done = std::move(done)] {
        if (--*active == 0 && done) done();
    };
    for (const auto& part : parts) {
        // Wrapped before the part is tested, so that a part which an earlier reaction destroyed
        // still counts as done.
        const Callback once = engine::Surely(*this, partDone);
        if (part) part->OnCardTriggered(type, once);
    }
}

void BaseEffectOngoing::OnStarted() {
    if (MusicManager::Instance) MusicManager::Instance->AddToSoundEffectGroup(Host());
}

// Sets the particles' time a frame later: particles that are switched on after this component begin at 0.
void BaseEffectOngoing::OnEnabled() { CallLater(0, &BaseEffectOngoing::JoinPhase); }

void BaseEffectOngoing::JoinPhase() {
    for (auto* particles : Host().GetAllBelow<engine::ParticlePlayer>()) {
        if (particles->Duration <= 0) continue;
        // The phase depends on the clock alone: at 7.5 seconds, particles with a Duration of 2 are
        // set to 1.5, whenever they were switched on.
        particles->Simulate(static_cast<float>(std::fmod(engine::Clock::Time(), particles->Duration)));
        particles->Play();
    }
}
