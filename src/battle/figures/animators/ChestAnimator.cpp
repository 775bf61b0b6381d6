/*
 * Plays a chest's opening and its removal. OnFrame turns the lid while the state is Opening, so
 * Open on the board and OpenAsReward on screens set that state and add sounds or particles around
 * it. An ordinary Die runs Open as a timed routine that leads to the looted text and the help,
 * while an instant one jumps to the open pose. Destroy ends in Vanish, with or without the
 * implosion before it.
 */
#include "battle/figures/animators/ChestAnimator.h"

#include "battle/board/BattleBoard.h"
#include "battle/board/BattlePanel.h"
#include "battle/figures/units/GameHero.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Surely.h"
#include "engine/scene/ParticlePlayer.h"
#include "foundation/sound/AudioUtil.h"
#include "gui/boxes/PopupAnimText.h"
#include "state/upward/GameView.h"

#include <utility>

AUTHORED(ChestAnimator, HeroAnimator, lid, lidOpen, lidClose, openSpeed, openSparkDelay, GroundParticles,
         OpenParticles, OpenSparks, OpenSounds, PopupTextTemplate, ImplodeEffectTemplate, ImplodeSound,
         ImplodeSoundDelay, ImplodeHideDelay, InitAsReward, OpenAsReward, Close);

namespace {

using Particles = engine::Ref<engine::ParticlePlayer>;

void Show(const Particles& particles) {
    if (!particles) return;
    particles->Host().SetActive(true);
    particles->Play();
}
// Hide switches the whole object off, whereas Stop only ends the emission and leaves the object
// on.
void Hide(const Particles& particles) {
    if (particles) particles->Host().SetActive(false);
}
void Stop(const Particles& particles) {
    if (particles) particles->StopEmitting();
}

}  // namespace

void ChestAnimator::OnCreated() { Hide(OpenSparks); }

void ChestAnimator::OnStarted() { ShowHelp(HelpTrigger::ChestFound); }

// The help speaks of a treasure that enemies guard, so it shows only for an enemy's chest.
void ChestAnimator::ShowHelp(HelpTrigger help) const {
    // The cast gives null if there is no unit or it is not a GameHero, and then no help is
    // registered.
    const auto* chest = dynamic_cast<const GameHero*>(GameUnit.Get());
    if (chest && chest->IsEnemy()) GameView::Instance().RegisterHelpTrigger(help);
}

void ChestAnimator::PlaySounds() const {
    for (const auto& sound : OpenSounds)
        if (sound) AudioUtil::PlayClip2D(sound, 1);
}

void ChestAnimator::OnFrame() {
    if (_state != OpenState::Opening) return;
    // Without a lid or an open pose there is nothing to turn, and the chest counts as open in this
    // frame.
    if (lid && lidOpen) {
        const glm::quat goal = lidOpen->Transform().Rotation();
        engine::Transform& place = lid->Transform();
        // Each frame covers a share of the angle that is left: with openSpeed 5 and a frame of
        // 0.02 seconds, a tenth of it. The steps shrink, so the end is found by IsSame.
        place.SetRotation(engine::Lerp(place.Rotation(), goal, engine::Clock::Delta() * openSpeed));
        if (!engine::IsSame(place.Rotation(), goal)) return;
    }
    Stop(GroundParticles);
    _state = OpenState::Open;
    if (!_isReward) Show(OpenParticles);
}

void ChestAnimator::Close() {
    _state = OpenState::Closed;
    if (lid && lidClose) lid->Transform().SetRotation(lidClose->Transform().Rotation());
    Hide(OpenParticles);
    Show(GroundParticles);
}

// ---- on screens -------------------------------------------------------------------------------------------

void ChestAnimator::InitAsReward() {
    _isReward = true;
    Hide(GroundParticles);
}

void ChestAnimator::OpenAsReward(bool playSound) {
    // OnFrame does the rest from here: it turns the lid and then sets the state to Open.
    _state = OpenState::Opening;
    if (playSound) PlaySounds();
    Hide(GroundParticles);
    Hide(OpenParticles);
}

// ---- on the board -----------------------------------------------------------------------------------------

void ChestAnimator::Die(Callback done, bool instant) {
    if (!instant && !IsOff()) {
        engine::LogInfo("CHEST ANIM: Die");
        engine::StartRoutineFor(*this, Open(0.3F, std::move(done)));
        return;
    }
    // The instant way sets directly what the routine and OnFrame would reach in time, and answers
    // before it returns.
    _state = OpenState::Open;
    if (lid && lidOpen) lid->Transform().SetRotation(lidOpen->Transform().Rotation());
    Stop(GroundParticles);
    Hide(GroundParticles);
    Show(OpenParticles);
    if (done) done();
}

engine::Routine ChestAnimator::Open(float delay, Callback done) {
    // With a delay of 0.3 and openSparkDelay 0, the sounds and sparks come at about 0.3 seconds,
    // the looted text at 1.3 and done at 3.3.
    co_await engine::Seconds(delay);
    _state = OpenState::Opening;
    Stop(GroundParticles);
    Show(OpenSparks);
    PlaySounds();
    co_await engine::Seconds(openSparkDelay);
    Show(OpenParticles);
    co_await engine::Seconds(1);
    // ShowLooted may return without showing a text and drop the callback. Surely has the help
    // explained in that case too.
    ShowLooted(engine::Surely(*this, [this] { ExplainOpen(); }));
    // The last two seconds only hold back the caller, so without a callback the routine ends here.
    if (!done) co_return;
    co_await engine::Seconds(2);
    done();
}

void ChestAnimator::ExplainOpen() const {
    ShowHelp(HelpTrigger::ChestOpen);
    // If no action plays any more, nothing else would show the help in time.
    if (!BattleBoard::Instance().PerformingActions()) GameView::Instance().ShowNextHelp({});
}

void ChestAnimator::ShowLooted(Callback read) const {
    engine::Object* place = BattlePanel::Instance().PopupPlace();
    if (!place || !PopupTextTemplate) return;
    engine::Object& shown = engine::Copy(*PopupTextTemplate, place);
    shown.Transform().SetLocalScale(1);
    if (shown.Rect()) shown.Rect()->SetAnchoredPosition({0, 250});
    auto* text = shown.Get<PopupAnimText>();
    if (!text) return;
    text->DoneCallback = std::move(read);
    text->Init("Chest\nLooted!", "");
}

void ChestAnimator::Destroy(bool instant, Callback done) {
    if (instant || IsOff())
        Vanish(done);
    else
        engine::StartRoutineFor(*this, Implode(std::move(done)));
}

engine::Routine ChestAnimator::Implode(Callback done) {
    // The effect starts at once while the chest is still visible; ImplodeHideDelay sets how long
    // it stays so.
    ShowEffect(ImplodeEffectTemplate, Host().Transform().Position());
    if (ImplodeSound) AudioUtil::PlayClip2D(ImplodeSound, 1, ImplodeSoundDelay);
    co_await engine::Seconds(ImplodeHideDelay);
    Vanish(done);
}

void ChestAnimator::Vanish(const Callback& done) {
    // The callback runs when the figure is hidden but before RemoveUnit, which must stay last.
    Anchor().SetActive(false);
    if (done) done();
    RemoveUnit();
}
