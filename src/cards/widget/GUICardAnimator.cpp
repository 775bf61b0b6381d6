/*
 * Runs the movements of a card: playing, casting, shattering, flipping, floating and leaving a
 * list. Each movement with an end goes through Play, which hands a trigger and a callback to _end;
 * AnimationDoneByState reports the end to it. Widgets are pooled, so _use counts their uses and a
 * callback from an earlier use gets null instead of the card. Init has to run once after each time
 * the object was disabled, to pick the idle float anew.
 */
#include "cards/widget/GUICardAnimator.h"

#include "cards/widget/GUICard.h"
#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/core/Tween.h"
#include "engine/data/Random.h"
#include "engine/scene/Camera.h"
#include "engine/ui/Image.h"
#include "engine/ui/Layout.h"
#include "foundation/sound/AudioUtil.h"
#include "gui/models/ModelDisplay.h"
#include "gui/models/ModelDisplayer.h"

#include <utility>

AUTHORED(GUICardAnimator, Component, ParentTransform, PlayCardSound, CastCardSound, CastCardShortSound,
         RevealCardSound, CardToHandSound, CardShatterSound, CardShatter2Sound, CardPlaceSound,
         CardShatterEndEffect, CardShatterBlueEndEffect, CardPlaceEndEffect, CastGlow, CastGlowBaseGlow,
         FrontSide, ResetTransforms, ResetCanvasGroups, AnimationDone, RevealDone, TriggerShatterSound,
         TriggerShatterSound2, MakeCardShatterEndEffect, MakeCardShatterBlueEndEffect,
         MakeCardPlaceEndEffect);

namespace {

constexpr float RemovalTime = 0.5f;
constexpr float PaintedWidth = 500;  // the width of a card at which effects have their authored size

GUICardAnimator::SoundPointer OneOf(const std::vector<GUICardAnimator::SoundPointer>& sounds) {
    // No sounds give null, which callers have to expect. The index relies on Random::Int leaving
    // out its upper bound, so three sounds give 0, 1 or 2.
    if (sounds.empty()) return nullptr;
    return sounds[static_cast<size_t>(engine::Random::Int(0, static_cast<int>(sounds.size())))];
}

}  // namespace

// ---- sounds and effects ----

void GUICardAnimator::PlayAtCamera(const SoundPointer& sound, float volume) const {
    if (!SoundEnabled) return;
    const engine::Camera* camera = engine::Camera::Main();
    // Without a main camera the sound plays at the origin.
    AudioUtil::PlayClipAtPoint(sound, camera ? camera->Host().Transform().Position() : glm::vec3(0), volume);
}
void GUICardAnimator::TriggerShatterSound() { PlayAtCamera(CardShatterSound, 0.5f); }
void GUICardAnimator::TriggerShatterSound2() { PlayAtCamera(CardShatter2Sound, 1); }

void GUICardAnimator::ShowEndEffect(engine::Object* source) {
    if (!source || !FrontSide || !ModelDisplayer::Instance) return;
    ModelDisplay& shown = ModelDisplayer::Instance->AddObject(*source, *FrontSide, false, true);
    // Effects are scaled with the card: at a width of 250 the scale is 250 / 500 = 0.5.
    if (ParentTransform && ParentTransform->Rect())
        shown.Host().Transform().SetLocalScale(ParentTransform->Rect()->Size().x / PaintedWidth);
}
void GUICardAnimator::MakeCardShatterEndEffect() { ShowEndEffect(CardShatterEndEffect.Get()); }
void GUICardAnimator::MakeCardShatterBlueEndEffect() { ShowEndEffect(CardShatterBlueEndEffect.Get()); }
void GUICardAnimator::MakeCardPlaceEndEffect() {
    if (SoundEnabled && CardPlaceSound) AudioUtil::PlayClipAt(CardPlaceSound, {0, 0, 0}, 1);
    if (!CardPlaceEndEffect || !ModelDisplayer::Instance) return;
    // Unlike the shatter effects, this one hangs on the host and not on the front side, and takes
    // the scale that PlayPlace stored.
    ModelDisplay& shown = ModelDisplayer::Instance->AddObject(*CardPlaceEndEffect, Host(), true, false);
    shown.Host().Transform().SetLocalScale(_effectScale);
}

// ---- movements ----

void GUICardAnimator::Play(std::string_view trigger, Callback done) {
    // Stays empty without a callback, so _end has nothing to call.
    MovementEnd::Call end;
    if (done)
        end = [done = std::move(done), self = engine::Ref<GUICardAnimator>(this), use = _use] {
            // The callback still runs if the card has been destroyed or pooled, but with null, so
            // it must check its argument. A movement begun at use 4 finds _use at 5 once the card
            // was taken back.
            done(self && self->_use == use ? self.Get() : nullptr);
        };
    // A trigger left over from PlayFadeOut could otherwise cut into the new movement.
    if (_animator) _animator->ResetTrigger("FadeOut");
    _end.Begin(_animator.Get(), trigger, std::move(end));
}
void GUICardAnimator::PlayPlayCard(Callback done) {
    Play("Play", std::move(done));
    if (const SoundPointer sound = OneOf(PlayCardSound); sound && SoundEnabled)
        AudioUtil::PlayClip2D(sound, 0.5f);
}
// Computes where the "Play" clip leaves the card, without playing it, from the clip's last
// position and scale. Without that clip the card is taken to stay where it is.
engine::Rect GUICardAnimator::PlaceOfPlayed(engine::Rect atRest) const {
    const auto controller = _animator ? _animator->Controller() : nullptr;
    const engine::Clip* clip = controller ? controller->FindClip("Play") : nullptr;
    if (!clip) return atRest;
    const glm::vec2 way(clip->EndOf("pos", 0).value_or(0), clip->EndOf("pos", 1).value_or(0));
    const glm::vec2 size = atRest.Size * clip->EndOf("scale").value_or(1);
    // The clip's offset is meant for a card 500 wide and shrinks with it, and the card grows
    // around its centre. For a card of 250 x 350 at (0, 0), an end offset of (100, 40) and scale
    // 2, the centre moves from (125, 175) to (175, 195), and the result is 500 x 700 at (-75,
    // -155).
    return {atRest.Center() + way * (atRest.Size.x / PaintedWidth) - size * 0.5F, size};
}
void GUICardAnimator::PlayCastCard(Callback done) {
    // Each cast starts from the base colour, whatever the last one left.
    ResetCastGlow();
    Play("Cast", std::move(done));
    PlayAtCamera(OneOf(CastCardSound), 1);
}
void GUICardAnimator::PlayCastCardShort(bool realCastSound, Callback done) {
    ResetCastGlow();
    Play("CastShort", std::move(done));
    PlayAtCamera(realCastSound ? OneOf(CastCardSound) : CastCardShortSound, 0.5f);
}
void GUICardAnimator::PlayPopIn(Callback done) { Play("PopIn", std::move(done)); }
void GUICardAnimator::PlayPopOut(Callback done) { Play("PopOut", std::move(done)); }
void GUICardAnimator::PlayFadeOut() {
    if (_animator) _animator->SetTrigger("FadeOut");
}
void GUICardAnimator::PlaySlideFromRight(Callback done) { Play("SlideFromRight", std::move(done)); }
void GUICardAnimator::PlayPlace(float effectScale, Callback done) {
    // Kept for MakeCardPlaceEndEffect, which takes no argument.
    _effectScale = effectScale;
    Play("Place", std::move(done));
}
void GUICardAnimator::PlayShatter(Callback done, bool blue) {
    Play(blue ? "ShatterBlue" : "Shatter", std::move(done));
}
void GUICardAnimator::PlayShatter2(Callback done) { Play("Shatter2", std::move(done)); }
void GUICardAnimator::PlayToHand(Callback done) {
    Play("ToHand", std::move(done));
    PlayAtCamera(CardToHandSound, 0.7f);
}

void GUICardAnimator::AnimationDoneByState() {
    // Done before the end is reported, so that it can't disturb a movement which the callback
    // starts.
    ResetCastGlow();
    _end.Come();
}
void GUICardAnimator::ResetCastGlow() {
    if (CastGlow) CastGlow->SetColor(CastGlowBaseGlow);
}

// ---- the card's side, size and place ----

bool GUICardAnimator::ShowsFace() const {
    // The animator's parameter decides where it exists; IsFaceUp stands in for it otherwise.
    return _animator && _animator->HasParameter("Faceup") ? _animator->GetBool("Faceup") : IsFaceUp;
}
void GUICardAnimator::ShowFaceUp(bool faceUp) {
    // Worked out before the parameter is written, since ShowsFace would then already give the new
    // side and the reveal sound would never play.
    const bool turnsUp = faceUp && !ShowsFace();
    IsFaceUp = faceUp;
    if (_animator) _animator->SetBool("Faceup", faceUp);
    if (turnsUp) PlayAtCamera(RevealCardSound, 0.7f);
}
void GUICardAnimator::FlipCard() { ShowFaceUp(!ShowsFace()); }
void GUICardAnimator::Enlarge(bool enlarge) {
    if (_animator) _animator->SetBool("Enlarged", enlarge);
}
void GUICardAnimator::ToggleEnlarge() { Enlarge(_animator && !_animator->GetBool("Enlarged")); }

void GUICardAnimator::MoveCardBy(glm::vec2 moveBy, float time) {
    if (!ParentTransform || !ParentTransform->Rect()) return;
    const glm::vec2 from = ParentTransform->Rect()->AnchoredPosition();
    // Each step sets the start plus a share of the way, so rounding doesn't add up: halfway
    // through a move by 100 the card is 50 from its start. The object is captured, not this
    // animator.
    const auto step = [card = ParentTransform, from, moveBy](float t) {
        card->Rect()->SetAnchoredPosition(from + moveBy * t);
    };
    engine::Tweens::Value(*ParentTransform, "card position", 0, 1, time, step,
                          {.Curve = engine::Ease::CubicOut});
}

// Hides the card at once, then narrows its place in the layout until the gap has closed, and
// returns it to the pool.
void GUICardAnimator::AnimateRemoval() {
    // _removed also marks a removal under way, so a second call does nothing until OnTakenBack
    // clears it.
    if (!ParentTransform || _removed) return;
    auto* element = ParentTransform->Get<engine::LayoutElement>();
    if (!element) element = &ParentTransform->Add<engine::LayoutElement>();
    _removed = element;
    // May hold no value; it is kept in that form so that OnTakenBack can restore exactly this.
    _removedWidth = element->PreferredWidth;
    if (engine::Object* shown = Host().Child(0)) shown->SetActive(false);

    const float from = _removedWidth.value_or(ParentTransform->Rect()->Size().x);
    // The layout still adds its spacing for the narrowed card. With a spacing of 10 the width ends
    // at -10, the two cancel out, and the neighbours don't jump when the card goes.
    const float to = ParentListLayout ? -ParentListLayout->Spacing() : 0;
    const auto step = [removed = _removed](float width) {
        // The layout element may be gone before the tween ends.
        if (removed) removed->SetPreferredWidth(width);
    };
    const auto done = [card = ParentTransform] { engine::Pool::Return(*card); };
    engine::Tweens::Value(*ParentTransform, "removal", from, to, RemovalTime, step,
                          {.Curve = engine::Ease::CubicOut, .Done = done});
}

void GUICardAnimator::Reset() {
    if (!_animator) return;
    // The movement is cut short here, so its end must not be awaited any longer.
    _end.Abort();
    _animator->Play("Default");
    // The animator is off while the place is written, and is on afterwards even if it was off
    // before.
    _animator->SetOn(false);
    if (engine::RectTransform* place = Host().Rect()) {
        place->SetAnchoredPosition({0, 0});
        place->SetSizeDelta({0, 0});
    }
    _animator->SetOn(true);
}

// ---- speeds and the idle float ----

void GUICardAnimator::SetSpeed(float speed) {
    if (_animator) _animator->Speed = speed;
}
void GUICardAnimator::SetAnimParamFloat(std::string_view name, float value) {
    // A value for an inactive object is dropped, not kept for later; OnEnabled writes the usual
    // ones again.
    if (_animator && Host().IsActiveInTree()) _animator->SetFloat(name, value);
}

void GUICardAnimator::Init() {
    // Repeated calls change nothing until OnDisabled clears the flag.
    if (_initialized || !_animator) return;
    _animator->SetOn(true);
    ResetCastGlow();
    // Random speed and offset keep neighbouring cards from floating in step.
    _floatSpeed = engine::Random::Float(0.8f, 1);
    if (_floatEnabled) {
        _animator->SetFloat("FloatSpeed", _floatSpeed);
        _animator->SetFloat("FloatOffset", engine::Random::Float(0, 7));
    }
    _initialized = true;
}
void GUICardAnimator::Init(std::shared_ptr<engine::Controller> controller) {
    // Setting the same controller again must not abort a running movement.
    if (!_animator || controller == _animator->Controller()) return;
    _end.Abort();
    _animator->SetController(std::move(controller));
}
void GUICardAnimator::FloatEnable(bool enable) {
    _floatEnabled = enable;
    // Before Init only the wish is stored, and Init reads it. Afterwards the parameter is changed
    // at once, back to the card's own speed or to 0.
    if (_initialized) AdjustFloatSpeed(1);
}
void GUICardAnimator::AdjustFloatSpeed(float speed) {
    // The factor scales the card's own random speed: 0.9 at a factor of 0.5 gives 0.45.
    if (_animator) _animator->SetFloat("FloatSpeed", _floatEnabled ? _floatSpeed * speed : 0);
}
void GUICardAnimator::SetAnimateLevel(AnimateLevel level) {
    if (_animator) _animator->SetOn(level != AnimateLevel::None);
    // Only the highest level floats; the levels between keep the animator on without it.
    FloatEnable(level == AnimateLevel::All);
    _end.Look();
}
void GUICardAnimator::Enable(bool enable) {
    // Looked up again, as the animator may have been added or removed since OnCreated.
    _animator = Host().Get<engine::Animator>();
    if (_animator) _animator->SetOn(enable);
    _end.Look();
}
void GUICardAnimator::Remove() {
    if (_animator) engine::Destroy(*_animator);
    engine::Destroy(*this);
}
GUICard* GUICardAnimator::ParentGUICard() {
    // Looked up on first use and then kept.
    if (!_parentGUICard) _parentGUICard = Host().GetAbove<GUICard>();
    return _parentGUICard.Get();
}

// ---- start and end ----

void GUICardAnimator::OnCreated() {
    _animator = Host().Get<engine::Animator>();
    if (_animator) _animator->KeepState = true;
}
void GUICardAnimator::OnEnabled() {
    if (!_floatEnabled) SetAnimParamFloat("FloatSpeed", 0);
    for (const char* speed : {"SpeedFaceup", "SpeedPlay", "SpeedShatter", "SpeedToHand"})
        SetAnimParamFloat(speed, 1);
}
void GUICardAnimator::OnDisabled() {
    // The next Init picks a new speed and offset.
    _initialized = false;
    _end.Look();
}

void GUICardAnimator::OnTakenBack() {
    _end.Release();
    // From here on, callbacks of earlier Play calls get null.
    ++_use;
    if (_animator) {
        _animator->Reset();
        _animator->SetOn(true);
    }
    IsFaceUp = true;
    if (CastGlow) CastGlow->Host().SetActive(false);
    // Lists may have moved the pivot to turn the content; the next user expects it in the middle.
    if (GUICard* card = ParentGUICard(); card && card->Content) card->Content->Rect()->SetPivot({0.5f, 0.5f});
    for (const auto& part : ResetTransforms) {
        if (!part) continue;
        part->Transform().SetLocalScale(1);
        part->Transform().SetLocalPosition({0, 0, 0});
        // The identity rotation, with w first.
        part->Transform().SetLocalRotation({1, 0, 0, 0});
        part->SetActive(true);
    }
    for (const auto& group : ResetCanvasGroups)
        if (group) group->SetAlpha(1);
    if (_removed) {
        // Written directly, since the stored width may be empty, so OnFieldsWritten has to
        // announce the change. Without this the next user would get a card with the narrowed
        // width.
        _removed->PreferredWidth = _removedWidth;
        _removed->OnFieldsWritten();
        _removed = {};
    }
}
