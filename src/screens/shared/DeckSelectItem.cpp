#include "screens/shared/DeckSelectItem.h"

#include "content/AssetBundleManager.h"
#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/data/Unicode.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/look/ColorHSL.h"
#include "foundation/look/GameConfig.h"
#include "foundation/records/HashFunction.h"
#include "foundation/text/Util.h"
#include "gui/buttons/GUIButton.h"
#include "gui/elements/ColorGroup.h"
#include "gui/elements/Switch.h"
#include "screens/shared/DeckSelector.h"
#include "screens/shared/InjuryPanelDeck.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerHero.h"
#include "state/hub/GameManager.h"
#include "state/player/GameOptions.h"
#include "state/war/ServerWar.h"

AUTHORED(DeckSelectItem, Component, Content, DeckLabel, LevelLabel, StarsLabel, LockedIcon, CardAnchors,
         CardImages, HeroImages, InjuryPanelDeck, Glow, StarImage, Warning, IconDefenseDeck, IconNA, Button,
         DeleteButton, CardNeutralColor, Click, OnPressDown, OnPointerEnter, OnPointerLeave, OnBeginDrag,
         OnEndDrag, OnClickDelete);

namespace {

constexpr float InactiveShade = -0.2F, FadeTime = 0.5F;
constexpr double SelectTime = 0.5;  // seconds that the animation "Select" gets
constexpr size_t NameLengthMin = 3;
constexpr float BigSelectScale = 0.8F;
constexpr const char* Star = "<sprite name=\"cstar\" tint>";

std::string Stars(int32_t rarity) { return std::to_string(rarity + 1) + Star; }

}  // namespace

void DeckSelectItem::Init(const HashFunction& hash, int32_t deckID, Callback clickDeck) {
    if (_cardAngles.empty())
        for (const Part& card : CardAnchors) _cardAngles.push_back(card->Transform().LocalAngles());
    DeckID = deckID;
    _clickDeckCallback = std::move(clickDeck);
    DeckLabel->SetText(std::to_string(deckID));
    Switch(Glow, false);

    // The outer cards lean rather towards the middle one.
    constexpr std::array<std::pair<float, float>, ServerDeck::HeroSlots> tilts{
        {{-20.F, 10.F}, {-10.F, 10.F}, {-10.F, 20.F}}};
    for (size_t slot = 0; slot < CardAnchors.size(); ++slot) {
        const auto [least, most] = tilts.at(slot);
        const float tilt = hash.Range(least, most, 30 * deckID + static_cast<int32_t>(slot));
        CardAnchors[slot]->Transform().SetLocalAngles(_cardAngles[slot] + glm::vec3(0, 0, tilt));
    }
}

void DeckSelectItem::FormatForBigSelect() { Content->Transform().SetLocalScale(BigSelectScale); }

// Drops a tap that was meant for the deck that this entry showed before.
void DeckSelectItem::SetDeck(std::shared_ptr<ServerDeck> deck, int32_t deckID, bool locked) {
    if (DeckID != deckID) CancelCalls();
    Deck = std::move(deck);
    DeckID = deckID;
    Locked = locked;
    if (InjuryPanelDeck) InjuryPanelDeck->SetDeck(*this, Deck);
    Refresh();
}

bool DeckSelectItem::IsSaving() const { return Deck && Deck->Saving; }
bool DeckSelectItem::ShowsInjuries() const { return InjuryPanelDeck && InjuryPanelDeck->Host().IsActive(); }

// ---- the look ---------------------------------------------------------------------------------------------

void DeckSelectItem::Refresh() {
    const ServerDeck* shown = Deck ? &Deck->GetDisplayVersion() : nullptr;
    Button->SetInteractable(Active);
    LockedIcon->SetActive(Locked);
    DeckLabel->Host().SetActive(!Locked);
    LevelLabel->Host().SetActive(false);
    StarsLabel->Host().SetActive(false);
    ShowSigns();
    ShowCards(shown);
    if (shown)
        ShowWords(*shown);
    else
        DeckLabel->SetText(std::to_string(DeckID));

    if (auto* animator = Host().Get<engine::Animator>(); animator && animator->IsReady())
        animator->Play("Default");
    if (auto* colors = Host().Get<ColorGroup>())
        colors->SetCrossfadeColor(IsSaving() ? 1 : Active ? 0 : 2, FadeTime);
}

void DeckSelectItem::ShowSigns() {
    const ServerWar* war = Quillvane::GameManager::War();
    Switch(IconDefenseDeck, Deck && war && war->DefenseTemp.DefenseDeck == DeckID);
    Switch(Glow, Active);
    const ServerDeck* shown = Deck && ParentDeckSelector ? &Deck->GetDisplayVersion() : nullptr;
    const bool hasNews = shown && (shown->NewCards || shown->NewEquipment);
    Switch(StarImage, hasNews);
    Switch(Warning, shown && !hasNews && (shown->EmptyCards || shown->EmptyEquipment));
    Switch(IconNA,
           ShowIconNA && !Active && Deck && Deck->GetDisplayVersion().Heroes.size() == CardImages.size());
}

void DeckSelectItem::ShowWords(const ServerDeck& shown) {
    const bool hasName = engine::TextLength(shown.Name) >= NameLengthMin;
    DeckLabel->SetText(IsSaving() ? "Saving..."
                       : hasName  ? Util::Foreign(shown.Name)
                                  : std::to_string(DeckID));
    DeckLabel->Host().SetActive(IsSaving() || (hasName && !ShowsInjuries()));
    if (shown.Heroes.size() == CardImages.size()) {
        LevelLabel->SetText("Lvl " + Util::ToGUI(shown.HeroReqLevel()));
        LevelLabel->Host().SetActive(true);
    }
    if (HeroImages.empty() || shown.Heroes.empty() || shown.RarityMax < shown.RarityMin) return;
    StarsLabel->SetText(shown.RarityMin < shown.RarityMax
                            ? Stars(shown.RarityMin) + "  - " + Stars(shown.RarityMax)
                            : Stars(shown.RarityMin));
    StarsLabel->Host().SetActive(true);
}

void DeckSelectItem::ShowCards(const ServerDeck* shown) {
    const GameConfig& look = *GameConfig::Instance;
    for (size_t slot = 0; slot < CardImages.size(); ++slot) {
        const auto hero = shown ? shown->Heroes.Get(static_cast<int>(slot)) : nullptr;
        CardImages[slot]->SetColor(
            hero ? look.GetClassColor(hero->Class, !Active || ShowsInjuries())
                 : ColorExtentions::Lighten(CardNeutralColor, Active ? 0 : InactiveShade));
        if (slot >= HeroImages.size()) continue;
        HeroImages[slot]->Host().SetActive(static_cast<bool>(hero));
        if (!hero) continue;
        HeroImages[slot]->SetSprite(AssetBundleManager::GetPortraitHero(hero->Model + "_crd"));
        HeroImages[slot]->SetColor(look.GetClassColorPortrait(hero->Class));
    }
}

bool DeckSelectItem::CanBeCleared() const {
    return Deck && !Locked && !IsSaving() && !ServerWar::IsDefenseDeck(DeckID) &&
           !Deck->GetDisplayVersion().IsEmpty();
}

void DeckSelectItem::EnableDeleteMode(bool on) {
    if (auto* animator = Host().Get<engine::Animator>())
        animator->SetBool("ShowDelete", on && CanBeCleared());
    if (DeleteButton) DeleteButton->SetInteractable(CanBeCleared());
}

// ---- taps, long presses and drags -------------------------------------------------------------------------

void DeckSelectItem::OnPressDown() {
    _allowClick = true;
    // If the selector does nothing at a long press on this deck, the press counts as a tap.
    if (ParentDeckSelector && ParentDeckSelector->HearsHold(*this))
        _pressDownTimer = GameOptions::LongPressSeconds();
}

void DeckSelectItem::OnFrame() {
    if (_pressDownTimer <= 0) return;
    _pressDownTimer -= engine::Clock::UnscaledDelta();
    if (_pressDownTimer > 0) return;
    _allowClick = false;
    if (ParentDeckSelector) ParentDeckSelector->OnItemLongPress(*this);
}

void DeckSelectItem::Click() {
    _pressDownTimer = -1;
    if (!_allowClick) return;
    engine::LogInfo("CLICK DECK " + std::to_string(DeckID));
    if (DeleteButton && DeleteButton->Host().IsActive()) {
        if (ParentDeckSelector) ParentDeckSelector->OnClickDeleteEnabled(*this);
        return;
    }
    if (auto* animator = Host().Get<engine::Animator>()) animator->SetTrigger("Select");
    // After several quick taps only the last one counts.
    if (ParentDeckSelector)
        for (const auto& entry : ParentDeckSelector->Decks) entry->CancelCalls();
    CancelCalls();
    CallLater(SelectTime, [this] {
        if (_clickDeckCallback) _clickDeckCallback(*this);
    });
}

// Drops a tap that still waits to be counted, as the player is leaving the screen.
void DeckSelectItem::DropTap() {
    _allowClick = false;
    _pressDownTimer = -1;
    CancelCalls();
}

void DeckSelectItem::OnPointerEnter() {
    if (ParentDeckSelector) ParentDeckSelector->OnPointerEnterItem(*this);
}

void DeckSelectItem::OnPointerLeave() {
    _allowClick = false;
    _pressDownTimer = -1;
    if (ParentDeckSelector) ParentDeckSelector->OnPointerLeaveItem(*this);
}

// Where decks can be dragged, a drag is no tap, even if it ends on the same deck. Elsewhere the finger may
// slip.
void DeckSelectItem::OnBeginDrag() {
    _pressDownTimer = -1;
    if (!ParentDeckSelector || !ParentDeckSelector->ManageEnabled) return;
    _allowClick = false;
    ParentDeckSelector->OnBeginDragitem(*this);
}

void DeckSelectItem::OnEndDrag() {
    if (ParentDeckSelector) ParentDeckSelector->OnEndDragItem(*this);
}

void DeckSelectItem::OnClickDelete() {
    if (ParentDeckSelector) ParentDeckSelector->OnClickDelete(*this);
}
