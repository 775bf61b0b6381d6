// What a card widget shows of its record: a finished face, or one that is built from its parts.
#include "cards/face/CardFace.h"
#include "cards/face/CardScreenGrabber.h"
#include "cards/hookins/HookIn.h"
#include "cards/widget/CardGlowManager.h"
#include "cards/widget/GUICard.h"
#include "engine/render/Sprite.h"
#include "foundation/look/CardConfig.h"
#include "state/cards/HeroCard.h"

namespace {

// Whether the card has one picture for its whole life, which can be drawn once and kept.
bool HasFinishedFace(const ServerCard& card) {
    using enum ServerCard::CardType;
    switch (card.Type) {
        case IAP:
            return true;
        case AbilityUpgrade:
        case EquipmentEmpty:
        case Text:
        case Gems:
        case Gold:
        case GoldCounter:
        case Merchant:
        case Pack:
        case WarToken:
        case NA:
            return false;
        default:
            return card.CardID >= 0;
    }
}

}  // namespace

bool GUICard::IsUpgraded() const {
    if (!Card) return false;
    return Card->IsUpgrade || (ShowUpgradedIfAny && Card->NumberUpgraded > 0) || ForceShowUpgradedIfAny;
}

// Asks the grabber for the face with a copy of the record, which also has this widget's ShowUpgradedIfAny.
std::shared_ptr<engine::Sprite> GUICard::FinishedFace() {
    CardScreenGrabber* faces = CardScreenGrabber::Instance.Get();
    if (!faces || !HasFinishedFace(*Card)) return nullptr;
    if (Card->Type == ServerCard::CardType::IAP) return faces->GetCardSprite(*Card);
    const auto ask = [&](ServerCard& copy) {
        ForceShowUpgradedIfAny = Card->ShowUpgradedIfAny;
        copy.Number = Card->Number;
        copy.NumberUpgraded = ForceShowUpgradedIfAny ? 1 : Card->NumberUpgraded;
        copy.ShowUpgradedIfAny = ShowUpgradedIfAny || ForceShowUpgradedIfAny;
        return faces->GetCardSprite(copy);
    };
    if (Card->Type == ServerCard::CardType::Hero) {
        HeroCard copy(*Card);
        return ask(copy);
    }
    ServerCard copy(*Card, false);
    return ask(copy);
}

// Hides the parts that screens fill in for each card.
void GUICard::HideExtras() {
    for (const ImagePart& part : {CostCustomContainer, IconUpgradeNumber, StarImage, PlusImage})
        if (part) part->Host().SetActive(false);
    for (const Part& part : {InfoButton, NumberArrowsPanel, NumberDeckShadow})
        if (part) part->SetActive(false);
    if (NumberDeck) NumberDeck->Host().SetActive(false);
    UpdateCardNumber(false, true);
}

void GUICard::RefreshDisplayObject() {
    HideExtras();
    if (Card) {
        ShowFace();
        using enum ServerCard::CardType;
        if (InfoButton) InfoButton->SetActive(!HideInfoButton && (Card->Type == Crate || Card->Type == Hero));
        AddOwnHookIns();
    }
    RefreshDynamicValues();
}

// Adds the hook-ins that a card has on every screen. They lie behind all others.
void GUICard::AddOwnHookIns() {
    const CardConfig* config = CardConfig::Instance.Get();
    if (!config || !PanelHookIn) return;
    const auto add = [&](const CardConfig::Template& source) {
        if (!source || GetHookIn(source->Name())) return;
        engine::Object& panel = HookIn::AddToCard(*source, *this)->Host();
        panel.Transform().SetLocalAngles({0, 0, 0});
        panel.MoveToFirst();
    };
    if (Card->Type == ServerCard::CardType::Hero) add(config->HeroHookInTemplate);
    if (Card->MainType == CardMainType::Consumable && Card->SubType == CardSubType::Misc)
        add(config->ConsumableHookInTemplate);
}

void GUICard::ShowFace() {
    if (!CardBackground) return;
    CardFace face;
    face.Background = FinishedFace();
    const bool isFinished = face.Background != nullptr;
    ShadeParts(engine::Color::White());
    if (engine::Object* parts = CardBackground->Host().Child(0)) parts->SetActive(!isFinished);
    CardBackground->SetMaterial(isFinished ? FaceMaterial : nullptr);
    if (isFinished) {
        CardBackground->SetSprite(face.Background);
        CardBackground->SetColor(engine::Color::White());
        CardBackground->Host().Transform().SetLocalScale(1);
    } else {
        face = CardFace::Of(*Card, CardFace::For::Widget, IsUpgraded());
        face.PutOn(*this);
    }
    if (face.Glows) SetGlowing(true);
    if (GlowManager) GlowManager->EnableParticles(face.HasGlow);
    if (Card->Type == ServerCard::CardType::Text) ButtonEnabled(false);
}
