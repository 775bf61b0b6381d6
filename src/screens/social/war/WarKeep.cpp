#include "screens/social/war/WarKeep.h"

#include "cards/filter/ModalCardList.h"
#include "cards/hookins/HookInWarCard.h"
#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/data/Preferences.h"
#include "engine/ui/Label.h"
#include "foundation/device/SaveObject.h"
#include "foundation/look/CardConfig.h"
#include "foundation/records/HashFunction.h"
#include "foundation/sound/SoundConfig.h"
#include "net/connector/VaneConnector.h"
#include "net/session/VaneNetwork.h"
#include "screens/shared/DeckSelectItem.h"
#include "screens/shared/PanelRewardOverlay.h"
#include "screens/social/war/WarRequest.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"
#include "state/war/ServerWar.h"

#include <algorithm>

using Quillvane::GameManager;
using enum DetailedCardType;

namespace {

constexpr float LevelWidth = 440, ModWidth = 360;
constexpr int32_t TiltSeed = 85456;  // tilts the deck as the list of decks does

ServerWarDefense& Keep() { return GameManager::War()->DefenseTemp; }

struct Words {
    const char* Title = "";
    const char* Text = "";
};
Words WordsFor(DetailedCardType place) {
    switch (place) {
        case WarLandmark:
            return {
                "Landmark",
                "The land itself aids you against intruders, providing ingenious traps or old, deep magic "
                "to hinder attackers."};
        case WarBanner:
            return {"War Banner",
                    "The War Banner is the center of your defense, and will bolster the fighting prowess of "
                    "your troops as long as it stands."};
        case WarAlly:
            return {"Allies",
                    "Allies will join your heroes in defense of your battleground, bringing their strengths "
                    "and abilities to bear against any attackers."};
        default:
            return {};
    }
}

void AddWarPanel(GUICard& widget, const std::function<void(HookIn&)>& change = {}) {
    HookIn* panel = HookIn::AddToCard(*CardConfig::Instance->WarCardHookInTemplate, widget, change);
    panel->Host().Transform().SetAngles({0, 0, 0});
}

// Offers the player's cards of one type, sorted by name.
ModalCardList::Offer OfferCards(DetailedCardType type) {
    ModalCardList::Offer offer{.Note = "More cards: Shop, War"};
    for (const auto& [id, card] : GameManager::Campaign()->Cards)
        if (card->Type == type && card->Number > 0) offer.Cards.push_back(card);
    std::ranges::stable_sort(offer.Cards, {}, [](const auto& card) { return card->Name; });
    offer.InitializeCard = [](ListItem& item) {
        if (auto* widget = dynamic_cast<GUICard*>(&item)) AddWarPanel(*widget);
    };
    return offer;
}

// The cards that last defended each battlefield, by the battlefield's id.
SaveObject DefendersLeft() {
    const std::string key = "defenders" + std::to_string(VaneNetwork::GetUserID());
    return SaveObject::Load(key).value_or(SaveObject(key));
}

// Puts back the cards that defended this battlefield last, if the player still has them.
void CallBackDefenders(ServerWarDefense& keep) {
    const auto left = DefendersLeft().GetList<int32_t>(std::to_string(keep.DefenseLevelCard()));
    keep.ClearModCards();
    for (size_t place = 0; place < std::min(left.size(), keep.DefenseModTypes.size()); ++place) {
        const auto card = GameManager::Campaign()->Cards.Get(left[place]);
        if (card && card->Type == keep.DefenseModTypes[place] &&
            card->Number > std::ranges::count(keep.DefenseModCards, card->CardID))
            keep.DefenseModCards[place] = card->CardID;
    }
}

}  // namespace

// ---- how the keep looks -----------------------------------------------------------------------------------

void WarKeep::Show() {
    if (!_level) MakeWidgets();
    Refresh();
}

void WarKeep::Refresh() {
    if (!_level) return;
    RefreshDefenseDeck();
    RefreshDefenseCards(false);
}

void WarKeep::MakeWidgets() {
    for (const DetailedCardType type : {WarAlly, WarBanner, WarLandmark, WarLevel})
        _emptyCards[type] = std::make_shared<ServerCard>(type);
    const engine::Object& source = *CardConfig::Instance->CardTemplateBase;
    _level = GUICard::InstantiateCardOnObjectAndInit(source, *_screen.AnchorWarCardLevel, LevelWidth,
                                                     _emptyCards[WarLevel], 0,
                                                     [this](ListItem&) { ClickCardWarLevel(); }, {});
    for (const auto& anchor : _screen.AnchorWarCardMods) {
        const int slot = static_cast<int>(_mods.size());
        _mods.emplace_back(
            GUICard::InstantiateCardOnObjectAndInit(source, *anchor, ModWidth, _emptyCards[WarAlly], 0,
                                                    [this, slot](ListItem&) { ClickCardWarMod(slot); }, {}));
    }
}

void WarKeep::RefreshDefenseDeck() {
    if (!_deck) {
        engine::Object& made = engine::Copy(_screen.DefenseDeckTemplate->Host(),
                                            _screen.DefenseDeckAnchor.Get(), engine::Keep::Local);
        made.Transform().SetLocalPosition({0, 0, 0});
        made.Transform().SetLocalScale(1);
        _deck = made.Get<DeckSelectItem>();
    }
    const int32_t deckID = Keep().DefenseDeck;
    _deck->Active = true;
    _deck->Init(XXHash(TiltSeed), deckID, [this](DeckSelectItem&) { _screen.ClickDefenseDeck(); });
    _deck->SetDeck(GameManager::Campaign()->Decks.Get(deckID), deckID, false);
}

WarKeep::CardPointer WarKeep::CardOrEmpty(int32_t cardID, DetailedCardType type) const {
    const CardPointer card = cardID > 0 ? GameManager::Campaign()->GetCard(cardID, false) : nullptr;
    return card ? card : _emptyCards.at(type);
}

void WarKeep::RefreshDefenseCards(bool animate) {
    const ServerWarDefense& keep = Keep();
    bool hasNew = ShowDefenseCard(*_level, CardOrEmpty(keep.DefenseLevelCard(), WarLevel), 0, animate);
    for (size_t slot = 0; slot < _mods.size(); ++slot) {
        const bool isPlace = slot < keep.DefenseModTypes.size();
        _screen.AnchorWarCardMods[slot]->SetActive(isPlace);
        if (isPlace)
            hasNew |= ShowDefenseCard(*_mods[slot],
                                      CardOrEmpty(keep.DefenseModCards[slot], keep.DefenseModTypes[slot]),
                                      static_cast<int>(slot), animate);
    }
    _screen.ShadowBottom->SetActive(keep.DefenseModTypes.size() > 1);
    if (hasNew) SoundConfig::Play(&SoundConfig::CardClick);
}

// Shows the card in its place. Returns whether it is a new card, which pops in.
bool WarKeep::ShowDefenseCard(GUICard& widget, const CardPointer& card, int slot, bool animate) const {
    const int32_t before = widget.Card ? widget.Card->CardID : 0;
    widget.SetDisplayObject(card, slot, 0);
    AddWarPanel(widget, [](HookIn& panel) { dynamic_cast<HookInWarCard&>(panel).IsOnFrontpageCard = true; });
    const bool isNew = animate && card->CardID > 0 && card->CardID != before;
    if (isNew) widget.CardAnimator->PlayPopIn();
    return isNew;
}

// ---- the battlefield and its defending cards --------------------------------------------------------------

void WarKeep::ClickCardWarLevel() {
    if (TryClaimDefenseBonus(*_level)) return;
    ModalCardList::Offer offer = OfferCards(WarLevel);
    offer.Title = "Battlefield";
    offer.Text =
        "The field of battle is everything. This is the ground your heroes defend to the last and it decides "
        "which Allies and Landmarks you can deploy.";
    offer.CardSelected = [this](const GUICard* card) {
        if (card) SelectNewWarLevel(*card);
    };
    SoundConfig::Play(&SoundConfig::ButtonClick);
    ModalCardList::Instance->ShowSelectSingleCard(offer);
}

void WarKeep::SelectNewWarLevel(const GUICard& card) {
    ServerWarDefense& keep = Keep();
    const int32_t before = keep.DefenseLevelCard();
    const std::vector<int32_t> defenders = keep.DefenseModCards;
    keep.SetDefenseLevelCard(card.Card->CardID);
    if (before == card.Card->CardID) return;
    SaveObject left = DefendersLeft();
    left.Set(std::to_string(before), defenders);
    left.Save();
    engine::DevicePreferences().Save();
    CallBackDefenders(keep);
    GameManager::War()->SaveDefenseSetup();
    RefreshDefenseCards(true);
}

void WarKeep::ClickCardWarMod(int slot) {
    const auto& places = Keep().DefenseModTypes;
    if (slot < 0 || slot >= static_cast<int>(places.size()))
        return engine::LogInfo("INVALID WAR MOD " + std::to_string(slot));
    const auto place = static_cast<size_t>(slot);
    if (TryClaimDefenseBonus(*_mods[place])) return;
    ModalCardList::Offer offer = OfferCards(places[place]);
    const Words words = WordsFor(places[place]);
    offer.Title = words.Title;
    offer.Text = words.Text;
    offer.CardSelected = [this, slot](const GUICard* card) {
        if (card) SelectNewWarMod(slot, *card);
    };
    offer.RefreshCard = [slot](ListItem& item) { UpdateWarModCardInfo(slot, item); };
    SoundConfig::Play(&SoundConfig::ButtonClick);
    ModalCardList::Instance->ShowSelectSingleCard(offer);
}

// A card can stand in as many places as the player has copies.
void WarKeep::UpdateWarModCardInfo(int slot, ListItem& item) {
    const auto* widget = dynamic_cast<GUICard*>(&item);
    if (!widget || !widget->Card) return;
    const auto& cards = Keep().DefenseModCards;
    int32_t free = widget->Card->Number;
    for (size_t place = 0; place < cards.size(); ++place)
        if (static_cast<int>(place) != slot && cards[place] == widget->Card->CardID) --free;
    item.SetEnabled(free > 0);
}

void WarKeep::SelectNewWarMod(int slot, const GUICard& card) {
    engine::LogInfo(fmt::format("SELECT WAR MOD {} : {}", slot, card.Card->Name));
    ServerWarDefense& keep = Keep();
    const auto place = static_cast<size_t>(slot);
    // The server may have sent another battlefield while the player was choosing.
    if (place >= keep.DefenseModTypes.size() || keep.DefenseModTypes[place] != card.Card->Type) return;
    keep.DefenseModCards[place] = card.Card->CardID;
    GameManager::War()->SaveDefenseSetup();
    RefreshDefenseCards(true);
}

// ---- what the keep earns ----------------------------------------------------------------------------------

// Claims the reward of a defending card. Returns false if there is none to claim.
bool WarKeep::TryClaimDefenseBonus(GUICard& defenseCard) {
    const auto timer = GameManager::War()->WarCardTimers.Get(defenseCard.Card->CardID);
    if (!timer || !timer->CanClaim()) return false;
    engine::LogInfo("CAN CLAIM LEVEL BONUS");
    const PackagePointer package = WarRequest("claimDefCardTimer", OrderKind::Payment);
    package->AddValue("claimCardID", defenseCard.Card->CardID);
    package->SyncLockKey = "claimDefBonus";
    std::shared_ptr<ServerCard> reward;
    if (timer->RewardCard) {
        reward = std::make_shared<ServerCard>(*timer->RewardCard, true);
        reward->Number = timer->RewardNumber;
    }
    // The reward is shown after the answer: the player may have claimed it on another device.
    package->CallbackSuccess = [this, screen = engine::Ref(_screen), card = engine::Ref(defenseCard),
                                reward](VanePackage&) {
        const auto* panel = card ? card->GetHookIn<HookInWarCard>() : nullptr;
        if (panel && card->Host().IsActiveInTree())
            PanelRewardOverlay::Instance->ShowCards({reward}, *panel->AnchorClaimPopup);
        if (screen) RefreshDefenseCards(true);
    };
    package->CallbackError = [](VanePackage& refused) {
        if (Payments::HasNewPrice(refused)) return VaneConnector::ShowRefusal(refused, "Too late");
        VaneConnector::ShowError(refused);
    };
    GameManager::Instance->Payments.Send(package);
    return true;
}
