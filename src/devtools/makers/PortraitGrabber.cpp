/*
 * Brings a unit into a still pose and draws it into a square target of its own. MakeReady lets the
 * holder follow its unit, hides parts, sets particles and stops the animation at a chosen moment.
 * A frame later Grab adjusts grey ramp and projection, renders, applies the mask and returns a
 * texture. ClickGrab runs both steps for one camera, while PortraitGenerator calls them itself and
 * writes the result.
 */
#include "devtools/makers/PortraitGrabber.h"

#include "battle/figures/animators/SimpleAnimator.h"
#include "battle/figures/looks/ParticleFreeze.h"
#include "battle/figures/looks/PortraitDisable.h"
#include "battle/figures/units/GameHero.h"
#include "devtools/makers/CamFollowHead.h"
#include "engine/animation/Animator.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/authored/Registry.h"
#include "engine/core/Log.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/scene/Camera.h"
#include "engine/scene/ParticlePlayer.h"
#include "engine/ui/Image.h"

AUTHORED(PortraitGrabber, Component, Cam, ResultDisplay, Test, ImageAlphaMask, Stretch, FileNamePostFix,
         ClickGrab);

namespace {

constexpr float UsualRamp = 0.1f;

// Units are animated in one of two ways. With both a SimpleAnimator and a ClipPlayer the idle clip
// is stopped directly; otherwise an Animator is steered by its parameters. A unit with neither
// stays as it is.
void Freeze(const engine::Object& model, float moment) {
    const auto* animator = model.GetBelow<SimpleAnimator>();
    auto* clips = animator ? model.GetBelow<engine::ClipPlayer>() : nullptr;
    if (clips) {
        engine::LogInfo("PAUSE ANIM");
        clips->Play(animator->IdleAnimation);
        // At speed 0 the clip stays in play but does not move on, so `moment` still shows when the
        // picture is taken a frame later.
        clips->SetSpeed(animator->IdleAnimation, 0);
        clips->SetNormalisedTime(animator->IdleAnimation, moment);
    } else if (auto* states = model.GetBelow<engine::Animator>()) {
        states->SetBool("Portrait", true);
        states->SetFloat("IdleSpeed", 0);
        states->SetFloat("IdleNormalized", moment);
    }
}

}  // namespace

void PortraitGrabber::OnCreated() {
    // Kept here as well as given to the camera, because Grab reads the pixels back from it.
    _renderTex = std::make_shared<engine::RenderTarget>(Pixels, Pixels);
    Cam->SetTarget(_renderTex);
}

// Callers need not test the holder for null, but they must test its HeroModel and CamPos.
CamFollowHead& PortraitGrabber::Holder() const {
    auto* holder = Host().GetAbove<CamFollowHead>();
    engine::Check(holder != nullptr, "Nobody holds the portrait camera " + Host().Path());
    return *holder;
}

// Does nothing while the generator has switched this camera off.
void PortraitGrabber::ClickGrab() {
    if (Host().IsActiveInTree()) StartRoutine(GrabSoon());
}

engine::Routine PortraitGrabber::GrabSoon() {
    MakeReady();
    co_await engine::NextFrame();
    // The returned texture is dropped, so the picture is seen only in ResultDisplay, if that is
    // set.
    Grab();
}

void PortraitGrabber::MakeReady() {
    CamFollowHead& holder = Holder();
    holder.Follow();  // the unit may have come in this frame
    // Without a unit nothing is posed, yet Grab can still take a picture.
    if (!holder.HeroModel()) return;
    const engine::Object& model = holder.HeroModel()->Host();
    // These parts stay off after the picture; nothing here switches them on again.
    for (const PortraitDisable* part : model.GetAllBelow<PortraitDisable>())
        for (const auto& object : part->DisableObjects)
            if (object) object->SetActive(false);
    for (const ParticleFreeze* freeze : model.GetAllBelow<ParticleFreeze>()) {
        engine::LogInfo("PARTICLE TIME: " + Host().Name());
        if (auto* particles = freeze->Host().Get<engine::ParticlePlayer>())
            particles->Simulate(freeze->Time, false);
    }
    Freeze(model, holder.CamPos() ? holder.CamPos()->AnimationPosition : 0);
}

std::shared_ptr<engine::Texture> PortraitGrabber::Grab() {
    const PortraitCamPos* place = Holder().CamPos();
    // A ramp of 0 counts as not set: a place with 0.3 gives 0.3, while one with 0, or no place at
    // all, gives 0.1.
    if (Cam->Grey) Cam->GreyRamp = place && place->GrayscaleRamp != 0 ? place->GrayscaleRamp : UsualRamp;
    // Each picture starts from the camera's own projection. Otherwise Stretch would pile up: 1.2
    // would have become 1.44 at the second picture.
    Cam->ResetProjection();
    glm::mat4 projection = Cam->Projection();
    // These two entries scale the picture across and upwards: a Stretch.x of 2 makes the unit
    // twice as wide.
    projection[0][0] *= Stretch.x;
    projection[1][1] *= Stretch.y;
    Cam->SetProjection(projection);
    Cam->Render();
    auto portrait =
        ApplyAlphaMask(std::make_shared<engine::Texture>(_renderTex->Read(), engine::TextureFilter::Smooth));
    if (ResultDisplay) ResultDisplay->SetSprite(engine::Sprite::Of(portrait));
    return portrait;
}

bool PortraitGrabber::HasUsableMask() const {
    return !ImageAlphaMask || (ImageAlphaMask->Width() >= Pixels && ImageAlphaMask->Height() >= Pixels);
}

std::shared_ptr<engine::Texture> PortraitGrabber::ApplyAlphaMask(
    std::shared_ptr<engine::Texture> portrait) const {
    if (!ImageAlphaMask) return portrait;
    // PortraitGenerator has tested this before its run, but ClickGrab has not. A smaller mask
    // would be read beyond its end below.
    engine::Check(HasUsableMask(), "The mask of " + Host().Path() + " is smaller than a portrait");
    engine::Bitmap picture = portrait->ToBitmap();
    const engine::Bitmap mask = ImageAlphaMask->ToBitmap();
    // Replaces the fourth byte of each pixel, its alpha, and leaves the colours. The mask is not
    // scaled: of one 1024 wide, the first 512 columns count.
    for (int y = 0; y < picture.Height(); ++y)
        for (int x = 0; x < picture.Width(); ++x) picture.Row(y)[4 * x + 3] = mask.Row(y)[4 * x + 3];
    return std::make_shared<engine::Texture>(picture, engine::TextureFilter::Smooth);
}
