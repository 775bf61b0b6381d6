/*
 * Looks up effects, pictures and music through EffectSource and decides what to return when a name
 * is unknown. Found logs missing effects, and attack effects then fall back to Default. In each
 * frame the component also passes a time to the shaders, which drives the glows.
 */
#include "foundation/look/EffectConfig.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/OneOnly.h"
#include "engine/render/Shader.h"
#include "engine/render/Sprite.h"
#include "engine/sound/Sound.h"
#include "foundation/look/EffectSource.h"

#include <cmath>
#include <numbers>

AUTHORED(EffectConfig, Component, DefaultEffectManager, PlayCardDefault, CounterGlow, CounterGlowSmall,
         CounterGlowLarge, KnockbackDust, TeleportEffect, BloodSprayNormal, BloodSprayGreen, Default,
         DefaultPlayCardOnTarget);

namespace {

// Shader time runs three times as fast as the clock, so the restart described below comes about
// every 209 seconds.
constexpr double EffectSpeed = 3;
// The time that drives the glows restarts at 0 after this value, since a float that grows for weeks becomes
// too imprecise. At 200 pi each pulse ends a whole wave if its speed has at most two decimals, so no glow
// jumps.
constexpr double EffectRound = 200 * std::numbers::pi;

// Passes the effect on unchanged, null included, so that callers can wrap it round a lookup.
engine::Object* Found(engine::Object* effect, std::string_view name) {
    if (!effect) engine::LogWarning("EFFECT NOT FOUND: " + std::string(name));
    return effect;
}

}  // namespace

engine::Ref<EffectConfig> EffectConfig::Instance;

void EffectConfig::OnCreated() { engine::BecomeInstance(*this); }

void EffectConfig::OnFrame() { MoveGlows(); }

void EffectConfig::MoveGlows() {
    // The remainder is taken in double and only the small result becomes a float, which keeps the
    // precision. After 300 seconds, 900 is reduced to about 271.7.
    const double time = std::fmod(engine::Clock::UnscaledTime() * EffectSpeed, EffectRound);
    engine::Shader::SetGlobal("_TimeUnscaled", static_cast<float>(time));
}

engine::Object* EffectConfig::GetPlayEffect(std::string_view name) const {
    return Found(EffectSource::Instance().PlayEffect(name), name);
}
engine::Object* EffectConfig::GetOngoingEffect(std::string_view name) const {
    return Found(EffectSource::Instance().OngoingEffect(name), name);
}
engine::Object* EffectConfig::GetAttackEffect(std::string_view name) const {
    engine::Object* effect = Found(EffectSource::Instance().AttackEffect(name), name);
    // The warning has been logged by now, even though the caller gets a usable default.
    return effect ? effect : Default.Get();
}

// Only the kind of blood decides; the kind of attack has no influence on the result.
engine::Object* EffectConfig::GetDamageEffect(BloodType blood, AttackType) const {
    return blood == BloodType::Normal  ? BloodSprayNormal.Get()
           : blood == BloodType::Green ? BloodSprayGreen.Get()
                                       : nullptr;
}

EffectConfig::SpritePointer EffectConfig::GetSprite(std::string_view name, std::string_view folder) {
    // The folder and the name form one path, such as CardImages/default. The result can still be
    // null if the default picture is not found either.
    auto sprite = EffectSource::Instance().Image(std::string(folder) + "/" + std::string(name));
    return sprite ? sprite : EffectSource::Instance().Image("CardImages/default");
}

EffectConfig::SpritePointer EffectConfig::GetSprite(
    std::string_view name, const std::map<std::string, SpritePointer, std::less<>>& sprites) {
    // The map's std::less<> allows a search by string_view without building a string first.
    const auto found = sprites.find(name);
    return found == sprites.end() ? nullptr : found->second;
}

std::shared_ptr<engine::Sound> EffectConfig::GetMusic(std::string_view name) {
    // The source gives the name of a file, not a sound. An empty name means that there is no such
    // music, and nothing is loaded.
    const std::string sound = EffectSource::Instance().Music(name);
    return sound.empty() ? nullptr : engine::Sound::Load(sound);
}
