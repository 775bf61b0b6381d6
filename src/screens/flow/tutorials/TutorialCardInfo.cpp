#include "screens/flow/tutorials/TutorialCardInfo.h"

#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/core/Part.h"
#include "engine/ui/Label.h"
#include "foundation/look/ColorHSL.h"
#include "foundation/look/GameConfig.h"
#include "gui/elements/ColorGroup.h"
#include "gui/follow/GUIFollowTarget.h"
#include "state/cards/ServerCard.h"

#include <algorithm>

using ColorExtentions::Hex, ColorExtentions::Lighten;

AUTHORED(TutorialCardInfo, Component, HintCardMana, HintCardAttackDamage, HintCardAttackType, HintCardColor);

namespace {

engine::Label& TextOf(const TutorialCardInfo::Hint& hint) {
    return engine::Part<engine::Label>(hint->Host());
}

}  // namespace

void TutorialCardInfo::OnStarted() {
    HideAllHints();
    Host().SetActive(false);
}

void TutorialCardInfo::OnFrame() {
    if (!_currentCard || !_currentCard->Host().IsActiveInTree()) {
        HideAllHints();
        EnableAllHints();
        _currentCard = nullptr;
        Host().SetActive(false);
    } else if (_currentCard->Card != _currentServerCard) {
        ShowTutorialOnCard(*_currentCard);  // the widget shows another card now
    }
}

void TutorialCardInfo::ShowTutorialOnCard(GUICard& card) {
    _currentCard = card;
    _currentServerCard = card.Card;
    Refresh();
    Host().SetActive(true);
}

void TutorialCardInfo::EnableHint(const Hint& hint) {
    if (_onlyShowHints) _onlyShowHints->push_back(hint);
}

void TutorialCardInfo::HideAllHints() {
    for (const Hint& hint : {HintCardMana, HintCardAttackDamage, HintCardAttackType, HintCardColor})
        hint->Host().SetActive(false);
}

void TutorialCardInfo::Refresh() {
    HideAllHints();
    if (!_currentServerCard) return;
    HintCardMana->Host().Parent()->SetActive(true);
    if (_currentServerCard->Power >= 0 && _currentServerCard->MainType != CardMainType::Consumable)
        Show(HintCardMana, _currentCard->AnchorMana);
    if (_currentServerCard->Attack != ServerCard::AttackType::No) ShowAttack(*_currentServerCard);
    ShowColor(*_currentServerCard);
}

void TutorialCardInfo::Show(const Hint& hint, const engine::Ref<engine::Object>& over) {
    if (_onlyShowHints && std::ranges::find(*_onlyShowHints, hint) == _onlyShowHints->end()) return;
    hint->TargetRect = over;
    hint->Host().SetActive(true);
}

void TutorialCardInfo::ShowAttack(const ServerCard& card) {
    const bool isMelee =
        card.Attack == ServerCard::AttackType::Melee || card.Attack == ServerCard::AttackType::MeleeAll;
    TextOf(HintCardAttackType)
        .SetText(std::string("<smallcaps><b>Attack Type:</b></smallcaps>\n") +
                 (isMelee ? "Melee" : "Ranged"));
    Show(HintCardAttackDamage, _currentCard->AnchorAttackDamage);
    Show(HintCardAttackType, _currentCard->AnchorAttackType);
}

void TutorialCardInfo::ShowColor(const ServerCard& card) {
    engine::Label& text = TextOf(HintCardColor);
    auto* colors = text.Host().Get<ColorGroup>();
    const std::string title = "<smallcaps><b>Class Color:</b></smallcaps>\n";
    if (card.Class == HeroClass::All) {
        text.SetText(title + "All classes");
        colors->SetColor(0);
    } else {
        const engine::Color color = GameConfig::Instance->GetClassColor(card.Class, false);
        text.SetText("<#" + Hex(Lighten(color, 0.2F)) + ">" + title + engine::EnumName(card.Class) + " only");
        colors->SetColor(Lighten(color, -0.1F));
    }
    Show(HintCardColor, _currentCard->AnchorColor);
}
