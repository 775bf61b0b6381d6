// What the display shows beside its cards: title, messages, tool tips, banners, and lines to a unit on the
// board.
#include "cards/hand/GUICardListDisplay.h"
#include "cards/widget/GUICard.h"
#include "engine/core/Screen.h"
#include "engine/scene/Camera.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/sound/AudioUtil.h"
#include "gui/boxes/PopupAnimText.h"
#include "gui/follow/GUILookAndStretch.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"

#include <algorithm>

namespace {

// An empty text switches the strip off, so callers need no separate call to hide it. Without
// either the strip or its label nothing changes.
void ShowStrip(engine::Image* back, engine::Label* label, const std::string& text, engine::Color textColor,
               engine::Color backColor) {
    if (!back || !label) return;
    back->Host().SetActive(!text.empty());
    back->SetColor(backColor);
    label->SetColor(textColor);
    label->SetText(text);
}

void ShowBanner(engine::Object* banner, const std::shared_ptr<engine::Sound>& sound) {
    if (banner) {
        banner->SetActive(false);  // switched off first, to restart the banner's animation
        banner->SetActive(true);
    }
    // The sound does not depend on the banner: it plays even if the scene has none.
    if (sound) AudioUtil::PlayClip2D(sound, 1);
}

}  // namespace

void GUICardListDisplay::ShowTitle(const std::string& text) {
    ShowStrip(TitleBack.Get(), TitleText.Get(), text, TextColorMessage, BackColorMessage);
}
// Hides only the title; a message under the cards stays until the next Show.
void GUICardListDisplay::HideText() {
    if (TitleBack) TitleBack->Host().SetActive(false);
}
void GUICardListDisplay::ShowMessage(const std::string& text) {
    ShowStrip(CardLabelBack.Get(), CardLabel.Get(), text, TextColorError, BackColorWarning);
}

// ---- tool tips: terms in the rules of a single card that is to be played ----

void GUICardListDisplay::HideTooltips() {
    if (!TooltipContainer) return;
    // The container holds the copies that ShowTooltips makes, so emptying it keeps the tips of one
    // card from staying beside the next.
    for (engine::Object* tip : TooltipContainer->Children()) engine::Destroy(*tip);
}

void GUICardListDisplay::ShowTooltips() {
    const std::vector<GUICard*> cards = GetCards();
    const ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    // Tips are shown for a single card only, and need the campaign, which holds the cards that
    // explain the terms.
    if (cards.size() != 1 || !cards[0]->Card || !campaign || !TooltipContainer || !TooltipTemplate) return;
    for (const int32_t id : cards[0]->Card->PlayToolTips) {
        const std::shared_ptr<ServerCard> card = campaign->GetCard(id, false);
        // An id that the campaign does not know is skipped; the other tips still appear.
        if (!card) continue;
        engine::Object& tip = engine::Copy(*TooltipTemplate, TooltipContainer.Get());
        tip.Transform().SetLocalScale(1);
        if (auto* text = tip.Get<PopupAnimText>()) text->Init(card->Name, card->Text);
    }
}

// ---- banners ----

void GUICardListDisplay::HideBanners() {
    // Show calls this, so that a banner of an earlier showing does not stay over the new cards.
    for (const auto& banner : {MessageKillTrigger, MessageCardActive, MessageDeathCondition})
        if (banner) banner->SetActive(false);
}
void GUICardListDisplay::PlayKillTrigger() { ShowBanner(MessageKillTrigger.Get(), SoundKillTrigger); }
void GUICardListDisplay::PlayCardActive() { ShowBanner(MessageCardActive.Get(), SoundCardActive); }
void GUICardListDisplay::PlayDeathCondition() {
    ShowBanner(MessageDeathCondition.Get(), SoundDeathCondition);
}

// ---- the unit on the board ----

void GUICardListDisplay::MoveToShowTarget(const engine::Object* target) {
    engine::RectTransform& place = *Host().Rect();
    const engine::Camera* camera = engine::Camera::Main();
    if (!target || !camera) return place.SetAnchoredPosition({0, 0});
    const auto width = static_cast<float>(engine::Screen::Size().x);
    // The target's place is kept between a tenth and nine tenths of the screen width. On a screen
    // 1000 wide, a target at 950 counts as 900.
    const float at =
        std::clamp(camera->WorldToScreen(target->Transform().Position()).x, width / 10, width * 0.9f);
    // The distance is scaled like the display itself: 300 at a scale of 0.5 makes 150 pixels.
    const float beside = AvoidHeroCardDistance * place.Scale().x;  // in pixels
    const glm::vec3 old = place.Position();
    // The display goes to the side with more room. With 150 pixels on a screen 1000 wide, a target
    // at 200 puts it at 350, and one at 900 at 750. Height and depth stay as they were.
    place.SetPosition({at < width / 2 ? at + beside : at - beside, old.y, old.z});
}

// The way counts from the middle, not from the present place, so repeated calls do not add up.
void GUICardListDisplay::StepAside(float way) { Host().Rect()->SetAnchoredPosition({way, 0}); }

void GUICardListDisplay::DisplayGlowLines(engine::Object* target, const std::string& color) {
    // Done before the check below, so the display moves even if the scene has no lines.
    MoveToShowTarget(target);
    if (!GlowLines) return;
    // A colour that cannot be parsed gives white lines.
    const engine::Color shown = engine::Color::Parse(color).value_or(engine::Color::White());
    for (auto* line : GlowLines->Host().GetAllBelow<engine::Image>()) line->SetColor(shown);
    // The target is set before the lines are switched on, so they do not appear with the one from
    // last time.
    GlowLines->FollowTarget = target;
    GlowLines->Host().SetActive(true);
    if (SoundGlowLine) AudioUtil::PlayClip2D(SoundGlowLine, 1);
}
void GUICardListDisplay::HideGlowLines() {
    if (GlowLines) GlowLines->Host().SetActive(false);
}
