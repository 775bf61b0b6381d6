// What a card widget shows of its record: a finished face, or one that is built from its parts.
#include "cards/face/CardFace.h"
#include "cards/face/CardScreenGrabber.h"
#include "cards/widget/CardGlowManager.h"
#include "cards/widget/GUICard.h"
#include "engine/render/Sprite.h"
#include "state/cards/HeroCard.h"

namespace {

// These stay as they are for as long as the card does.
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

// The widget decides whether the upgraded face shows, so it asks with a copy.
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

void GUICard::ShowFace() {
    if (!Card || !CardBackground) return;
    CardFace face;
    face.Background = FinishedFace();
    const bool isFinished = face.Background != nullptr;
    if (engine::Object* parts = CardBackground->Host().Child(0)) parts->SetActive(!isFinished);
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
