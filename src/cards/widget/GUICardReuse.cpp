// How one widget serves many cards: lists and the pool take it back and hand it out again.
#include "cards/widget/CardGlowManager.h"
#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "foundation/records/HashFunction.h"
#include "gui/buttons/GUIButton.h"
#include "state/cards/ServerCard.h"

namespace {

// The angle is drawn from a hash of the item's ID and its index, not from a random number. The
// same item at the same index therefore gets the same tilt whenever the list adjusts it again.
void TiltContent(const ListItem& item, int itemIndex, const std::array<int, 6>& angles) {
    static const XXHash hash(923623);
    const int which = hash.RangeInt(0, static_cast<int>(angles.size()), item.GetID() + itemIndex * 10);
    if (item.Content)
        item.Content->Transform().SetAngles({0, 0, static_cast<float>(angles[static_cast<size_t>(which)])});
}

}  // namespace

// The angles lie evenly on both sides of zero, so neighbours lean either way.
void GUICard::Adjust_Minimal(ListItem& item, int itemIndex, int) {
    TiltContent(item, itemIndex, {-4, -3, -1, 1, 3, 4});
}
// Here all angles are negative: the items lean to the same side, by 1 to 9 degrees.
void GUICard::Adjust_LongList(ListItem& item, int itemIndex, int) {
    TiltContent(item, itemIndex, {-9, -5, -3, -4, -2, -1});
}

// Undoes what a list or an earlier use may have changed: scale, width, button, shade, timer and
// the pose that animations left. The glow manager, which MakeFresh switches off, is switched on
// again here.
void GUICard::OnSpawned() {
    Host().Transform().SetLocalScale(1);
    if (auto* element = Host().Get<engine::LayoutElement>()) {
        element->PreferredWidth.reset();  // the last list has set this width
        element->OnFieldsWritten();
    }
    if (GlowManager) GlowManager->SetOn(true);
    ButtonEnabled(true);
    if (Button) Button->SetInteractable(true);
    if (CardShade) CardShade->Host().SetActive(false);
    if (engine::Object* timer = TimerFrame()) timer->SetActive(false);
    if (CardAnimator) CardAnimator->Reset();
}

// Removes all that the last card and the code that used the widget have left on it.
void GUICard::MakeFresh() {
    if (GlowManager) {
        GlowManager->EnableGlow(false);
        GlowManager->SetOn(false);
    }
    _glowing = _glowingChanged = false;
    _longPress = -1;
    SetSelected(false);
    ButtonEnabled(true);
    if (Button) Button->SetInteractable(true);
    if (CardBackground) CardBackground->SetSprite(nullptr);
    ClearHookIns();
    // Whatever still hangs under the panel after ClearHookIns is destroyed too, so the next card
    // does not inherit it.
    if (PanelHookIn)
        for (engine::Object* flare : PanelHookIn->Children()) engine::Destroy(*flare);
    for (const Part& part : DespawnDisable)
        if (part) part->SetActive(false);
    // Fades of the last card may have left these groups transparent or without input.
    for (const auto& group : DespawnCanvasGroups)
        if (group) {
            group->SetInteractable(true);
            group->SetAlpha(1);
        }
    ForgetFunctions();
}

// Differs from OnDespawned in the anchors: the content is stretched across the widget here, and
// tied to its centre there.
void GUICard::ResetOnSpawn() {
    Host().Transform().SetLocalScale(1);
    MakeFresh();
    if (!Content) return;
    engine::RectTransform& place = *Content->Rect();
    place.SetPivot({0.5f, 0.5f});
    place.SetAnchors({0, 0.5f}, {1, 0.5f});  // makes the content as wide as the widget
    place.SetLocalAngles({0, 0, 0});
}
void GUICard::OnDespawned() {
    MakeFresh();
    if (CardShade) CardShade->Host().SetActive(false);
    if (engine::Object* timer = TimerFrame()) timer->SetActive(false);
    if (!Content) return;
    engine::RectTransform& place = *Content->Rect();
    place.SetPivot({0.5f, 0.5f});
    // With both anchors on one point, the size of the content no longer follows the width of the
    // widget.
    place.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    place.SetLocalAngles({0, 0, 0});
}
// Milder than MakeFresh: selection, glow, picture and functions of the current card are kept.
void GUICard::ResetToStartState() {
    if (CardAnimator) CardAnimator->Reset();
    ClearHookIns();
}
// With an animator the other cards close the gap before the widget goes; without one the list
// item's own removal has to do.
void GUICard::Remove() { CardAnimator ? CardAnimator->AnimateRemoval() : ListItem::Remove(); }

void GUICard::SetController(std::shared_ptr<engine::Controller> controller) {
    if (CardAnimator) CardAnimator->Init(std::move(controller));
}
void GUICard::ResetSlide() {
    if (CardAnimator) CardAnimator->Reset();
}
void GUICard::SlideIn(std::function<void()> done) {
    // The animator passes null if the card was pooled or destroyed meanwhile. The wrapper ignores
    // that argument, so `done` runs in this case too.
    if (CardAnimator)
        CardAnimator->PlaySlideFromRight([done = std::move(done)](GUICardAnimator*) {
            if (done) done();
        });
}
