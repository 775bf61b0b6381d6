#include "battle/actions/orders/ActionPlayCard.h"

#include "battle/actions/log/LogActionCombat.h"
#include "battle/actions/orders/CardIDs.h"
#include "battle/actions/orders/DeedMarks.h"
#include "battle/actions/reading/ActionTable.h"
#include "battle/figures/units/GameHero.h"
#include "battle/scene/LevelManager.h"
#include "cards/widget/GUICard.h"
#include "net/session/VaneNetwork.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"

BATTLE_ACTION("plc", ActionPlayCard);

using Attacks = ServerCard::AttackType;
using Targets = ServerCard::TargetType;

ActionPlayCard* ActionPlayCard::Create(const GameHero& hero, const std::shared_ptr<ServerCard>& card) {
    auto& order = CreateAction<ActionPlayCard>();
    order._play->HeroID = hero.HeroID;
    order._play->Card = card;
    order.Parameters = {{"t", "plc"},
                        {"hid", std::to_string(hero.HeroID)},
                        {"cid", std::to_string(card->CardID)},
                        {"ct", fmt::format("{}", card->Type)}};
    return &order;
}

GameHero* ActionPlayCard::Hero() const { return BattleBoard::Instance().GetHero(_play->HeroID); }

bool ActionPlayCard::IsAttack() const { return _play->Card && _play->Card->Attack != Attacks::No; }

bool ActionPlayCard::HideTiles() const {
    return IsAttack() || (_play->Card && _play->Card->Target != Targets::Self);
}

bool ActionPlayCard::MayBeRefused() const {
    const GameHero* hero = Hero();
    return hero && _play->Card && !GUICard::WhyInVain(*_play->Card, *hero).empty();
}

// ---- choices that the card still needs --------------------------------------------------------------------

bool ActionPlayCard::PlayDiscardOk() const {
    const int32_t number = _play->Card->PlayDiscard;
    if (number == 0) return true;
    return _reqDiscard && (number < 0 || _reqDiscard->size() == static_cast<size_t>(number));
}

bool ActionPlayCard::PlayTargetHeroOk() const {
    const ServerCard& card = *_play->Card;
    const GameHero* hero = _reqTargetHero.Get();
    if (card.Attack == Attacks::Melee || card.Attack == Attacks::Range || card.Target == Targets::Enemy)
        return hero && hero->IsEnemy();
    if (card.Target == Targets::Ally) return hero && !hero->IsEnemy();
    return hero || (card.Target != Targets::Any && card.Target != Targets::AnyAdjacent);
}

bool ActionPlayCard::PlayTargetTileOk() const {
    const ServerCard& card = *_play->Card;
    return _reqTargetTile || (card.Attack != Attacks::RangeTile && card.Target != Targets::Tile);
}

void ActionPlayCard::SetReqDiscard(const std::optional<RecordList<ServerCard>>& cards) {
    _reqDiscard = cards;
    if (cards)
        Parameters.Set("dc", CardIDs(*cards));
    else
        Parameters.Remove("dc");
}

void ActionPlayCard::SetReqTargetHero(GameHero* hero) {
    _reqTargetHero = hero;
    if (!hero) {
        Parameters.Remove("tid");
        Parameters.Remove("tpos");
        return;
    }
    Parameters.Set("tid", std::to_string(hero->HeroID));
    if (hero->TmpPos) Parameters.Set("tpos", hero->TmpPos->ToString());
}

void ActionPlayCard::SetReqTargetTile(const std::optional<Coordinate>& tile) {
    _reqTargetTile = tile;
    if (tile)
        Parameters.Set("tpos", tile->ToString());
    else
        Parameters.Remove("tpos");
}

// ---- the server's answer ----------------------------------------------------------------------------------

void ActionPlayCard::DoReadJSON(const engine::Json& element) {
    if (element.Has("hid")) _play->HeroID = element["hid"].Int();
    _play->TargetHeroID = element.Has("thid") ? element["thid"].Int() : -1;
    _play->Instant = element["i"].Int() == 1;
    _play->HeroPower = element["hp"].Int();
    _ownedCardID = element["cid"].Int();
    if (element.Has("c")) _play->Card = std::make_shared<ServerCard>(element["c"]);
    _play->Discards = JSONSerializable::ListFromJSON<ServerCard>(element["dcc"]);
}

bool ActionPlayCard::OnActionRejected() {
    StopParticles();
    return true;
}

// ---- applying lasting effects -----------------------------------------------------------------------------

void ActionPlayCard::OnEnded() {
    _showing.Stop();
    StopParticles();
    HideCard();
    DeedMarks::End();
    if (!ValidFromServer || !_play->Card) return;
    Pay();
    PutIntoPlay();
}

// For cards of other players RemoveCardFromHand does nothing.
void ActionPlayCard::Pay() {
    if (std::exchange(_isPaid, true)) return;
    if (GameHero* hero = Hero()) hero->UpdateStat(Stat::Power, _play->HeroPower);
    CardTable::Instance().RemoveCardFromHand(_play->Card->CardID);
    for (const auto& card : _play->Discards) CardTable::Instance().RemoveCardFromHand(card->CardID);
    if (!TurnReplay) UseUpConsumable();
}

void ActionPlayCard::UseUpConsumable() const {
    const ServerCard& card = *_play->Card;
    if (card.Type != ServerCard::CardType::Consumable || card.OwnerUserID != VaneNetwork::GetUserID()) return;
    const ServerCampaign* campaign = Quillvane::GameManager::Campaign();
    const auto owned = campaign ? campaign->GetCard(_ownedCardID, true) : nullptr;
    if (owned && owned->Number > 0) --owned->Number;
}

void ActionPlayCard::PutIntoPlay() const {
    const auto& card = _play->Card;
    LevelManager* board = LevelManager::Instance.Get();
    if (!board || _play->Instant || card->InPlayTargetID < 0) return;
    board->Table.AddCardToPlay(card, IsAttack() && card->InPlayTargetID != _play->HeroID);
}

void ActionPlayCard::LogAction() {
    if (_play->Card && !IsAttack()) LogActionCombat::RecordPlayCard(*_play);
}
