// Money cards that are won: the amount counts up on the currency bar.
#include "cards/widget/GUICard.h"
#include "engine/core/Surely.h"
#include "engine/core/Tween.h"
#include "engine/scene/Camera.h"
#include "foundation/sound/AudioUtil.h"
#include "foundation/sound/SoundConfig.h"
#include "foundation/text/Util.h"
#include "gui/counters/InfoBarCampaign.h"
#include "state/cards/ServerCard.h"

namespace {

constexpr float CountSeconds = 2;

}  // namespace

// Gems and war tokens reach the bar at once; only gold waits for `delay` and counts up on the
// card.
void GUICard::AwardAsReward(float delay) {
    if (!Card) return;
    using enum ServerCard::CardType;
    const int amount = Card->TextNumberValue;
    InfoBarCampaign* bar = InfoBarCampaign::Instance.Get();
    if (Card->Type == Gems && bar) bar->CountLoot({.Gems = amount});
    if (Card->Type == WarToken && bar) bar->CountLoot({.WarTokens = amount});
    if (Card->Type != Gold) return;

    // Shows zero during the delay, so that the full amount is not seen before the count begins.
    UpdateCounter(0);
    // The bar gets the gold even if the card is destroyed before.
    std::function<void()> pay = [] {};
    // Without a bar `pay` stays the empty function, so the later call needs no check.
    if (bar) pay = engine::Surely(*bar, [bar, amount] { bar->CountLoot({.Gold = amount}); });
    // Paying comes first and does not depend on the widget. The count runs only if the widget
    // still shows the same card, since it may have been reused during the delay.
    CallLater(delay, [this, pay, card = Card] {
        pay();
        if (Card == card) DoAnimateCounterFromZero();
    });
}

void GUICard::DoAnimateCounterFromZero() {
    const engine::Camera* camera = engine::Camera::Main();
    if (const SoundConfig* sounds = SoundConfig::Instance.Get())
        AudioUtil::PlayClipAtPoint(sounds->LootCoinsSound,
                                   camera ? camera->Host().Transform().Position() : glm::vec3(0), 0.8f);
    // Asks again at each step, because the widget can change its card while the count runs.
    const auto step = [this, card = Card](float gold) {
        if (Card == card) UpdateCounter(static_cast<int>(std::lround(gold)));
    };
    // The curve is fast at first and slow at the end: of 800 gold, 700 are shown after one of the
    // two seconds.
    engine::Tweens::Value(*this, "gold", 0, static_cast<float>(Card->TextNumberValue), CountSeconds, step,
                          {.Curve = engine::Ease::CubicOut});
}

void GUICard::UpdateCounter(int gold) {
    const GUICardTextContent* texts = CurrentTextContent();
    if (texts && texts->Text) texts->Text->SetText(Util::ToGUI(gold));
}
