/*
 * When the component is created, it hands MessageBoxPay a function that builds a glowing card
 * widget under a given anchor. The box can show such cards only after that.
 */
#include "cards/widget/ShownPayCards.h"

#include "cards/widget/CardGlowManager.h"
#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "foundation/look/CardConfig.h"
#include "gui/boxes/MessageBoxPay.h"

AUTHORED(ShownPayCards, Component);

namespace {

constexpr float CardWidth = 330;

void ShowCard(engine::Object& anchor, const std::shared_ptr<ServerCard>& card, std::function<void()> tapped) {
    using Glow = CardGlowManager;
    // The setup function shows the number of copies even if it is zero. The tap function drops the
    // list item, as the caller's function takes no argument.
    GUICard& widget = *GUICard::InstantiateCardOnObjectAndInit(
        *CardConfig::Instance->CardTemplateBase, anchor, CardWidth, card, 0,
        [tapped = std::move(tapped)](ListItem&) { tapped(); },
        [](ListItem& item) { dynamic_cast<GUICard&>(item).UpdateCardNumber(true, true); });
    widget.GlowManager->SetGlowStyle(Glow::GlowColorOption::Gold, Glow::GlowAnimationOption::Slow, 1);
    widget.SetGlowing(true);
}

}  // namespace

void ShownPayCards::OnCreated() { MessageBoxPay::ShowCard = ShowCard; }
