// The part of the loot that needs no tap: money, resources, and the rewards of an area or a raid.
#include "cards/widget/CardGlowManager.h"
#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/core/Tween.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "foundation/sound/SoundConfig.h"
#include "gui/counters/InfoBarCampaign.h"
#include "gui/models/ModelDisplayer.h"
#include "screens/battle/rewards/PanelLoot.h"
#include "screens/battle/rewards/RewardParts.h"
#include "screens/battle/rewards/WarCounter.h"
#include "state/battles/ServerGame.h"
#include "state/cards/ServerCard.h"

#include <glm/common.hpp>

namespace {

constexpr float ResourceWidth = 320;
constexpr float CountSeconds = 2;
constexpr float Margin = 62;  // beside a row, where the chat has its button
// For two rows: their scale, and their distance from the middle.
constexpr float Shrunk = 0.52F, RowDistance = 162;
constexpr float SingleCardShift = 62;

}  // namespace

// ---- money ------------------------------------------------------------------------------------------------

void PanelLoot::ShowMoney() {
    using enum ServerCard::CardType;
    const auto record = std::make_shared<ServerCard>(_isRaid ? WarToken : GoldCounter);
    GUICard& card = RewardParts::AddCard(*AnchorGold, record);
    _goldCard = card;
    if (GoldHeap && !_isRaid && card.CardAnimator && card.CardAnimator->FrontSide)
        engine::Copy(*GoldHeap, card.CardAnimator->FrontSide.Get());
    if (CardGlow && ModelDisplayer::Instance)
        ModelDisplayer::Instance->AddObject(*CardGlow, *AnchorGold, true, false);
    if (card.CardAnimator)
        card.CardAnimator->PlayPlayCard([self = engine::Ref(*this)](GUICardAnimator*) {
            if (self) self->CountMoney();
        });
}

void PanelLoot::CountMoney() {
    RewardParts::PlayAtCamera(&SoundConfig::LootCoinsSound);
    if (InfoBarCampaign* bar = InfoBarCampaign::Instance.Get()) {
        if (_isRaid)
            bar->CountLoot({.WarTokens = _mainReward});
        else
            bar->CountLoot({.Gold = _mainReward});
    }
    const GUICardTextContent* texts = _goldCard ? _goldCard->CurrentTextContent() : nullptr;
    const engine::Ref<engine::Label> amount = !texts    ? engine::Ref<engine::Label>()
                                              : _isRaid ? texts->Text
                                                        : texts->Title;
    if (amount) RewardParts::Count(*amount, _mainReward, CountSeconds);
}

// ---- rows -------------------------------------------------------------------------------------------------

// The scale at which the row fits into the screen's width, `largest` at most.
float PanelLoot::FittingScale(const engine::LayoutGroup& row, float largest) const {
    const float room = Host().Rect()->Size().x - 2 * Margin;
    return std::min(largest, room / std::max(row.PreferredWidth(), 1.0F));
}

void PanelLoot::CenterLootRow() {
    engine::Tweens::Stop(LootRow->Host(), "place");
    LootRow->Host().Transform().SetLocalScale(FittingScale(*LootRow, 1));
    LootRow->Host().Rect()->SetAnchoredPosition({0, 0});
}

// The loot shrinks and moves up to make room for a second row, unless there is no loot.
void PanelLoot::MakeRoomForArea() {
    const bool alone = _mainReward <= 0 && _rewardCardsData.empty() && _resourceCardsData.empty();
    engine::Object& area = AreaRow->Host();
    area.Transform().SetLocalScale(FittingScale(*AreaRow, alone ? 1 : Shrunk));
    area.Rect()->SetAnchoredPosition({0, alone ? 0 : -RowDistance});
    if (alone) return;
    engine::Object& loot = LootRow->Host();
    const auto move = [&loot, from = loot.Transform().LocalScale().x,
                       to = FittingScale(*LootRow, Shrunk)](float part) {
        loot.Transform().SetLocalScale(glm::mix(from, to, part));
        loot.Rect()->SetAnchoredPosition({0, RowDistance * part});
    };
    engine::Tweens::Value(loot, "place", 0, 1, 0.5F, move, {.Curve = engine::Ease::CubicOut});
}

engine::Routine PanelLoot::ShowResources() {
    const size_t count = _resourceCardsData.size();
    for (size_t i = 0; i < count; ++i) {
        co_await engine::Seconds(ResourceCardInterval);
        GUICard& card = RewardParts::PutCard(*AnchorRewards2[count == 1 ? AnchorRewards2.size() - 1 : i],
                                             _resourceCardsData[i], ResourceWidth);
        if (card.CardAnimator) card.CardAnimator->PlayPopIn();
        RewardParts::ShowNumber(card);
        if (card.Card->Rarity <= static_cast<int32_t>(RarityType::Uncommon) || !card.GlowManager) continue;
        card.GlowManager->SetGlowStyle(CardGlowManager::GlowColorOption::Yellow,
                                       CardGlowManager::GlowAnimationOption::Slow, 1);
        card.SetGlowing(true);
    }
}

// ---- a raid -----------------------------------------------------------------------------------------------

engine::Routine PanelLoot::ShowWarCounters() {
    co_await engine::Seconds(0.5);
    WarCounterOwn->ShowScore = true;
    WarCounterOwn->Show(RewardJSON["war"]["me"]);
    co_await engine::Seconds(1);
    WarCounterOpponent->ShowScore = false;
    WarCounterOpponent->Show(RewardJSON["war"]["op"]);
}

// ---- rewards for the area ---------------------------------------------------------------------------------

engine::Routine PanelLoot::ShowAreaRewards() {
    if (!_areaCardsData.empty()) {
        co_await engine::Seconds(1);
        AnnounceArea();
        for (size_t i = 0; i < _areaCardsData.size(); ++i) {
            co_await engine::Seconds(i == 0 ? 1 : 0.6);
            ShowAreaCard(i);
        }
    }
    PanelScreenClick->SetActive(false);
    Complete();
}

void PanelLoot::AnnounceArea() {
    RewardParts::PlayMusicOnce(AreaRewardFanfare);
    RewardParts::PopUp(PopupTemplate, *PopupPlace,
                       Game->Type == GameType::Duel ? "Spoils\nof War!" : "Area Completion\nRewards!", 160);
    if (_goldCard) _goldCard->ButtonEnabled(false);
    for (const Part& place : AnchorRewards2)
        if (auto* card = place->GetBelow<GUICard>()) card->ButtonEnabled(false);
    AreaRow->SetMargins(_areaCardsData.size() == 1 ? SingleCardShift : 0, 0);
    for (size_t i = 0; i < _areaCardsData.size(); ++i) AnchorAreaRewards[i]->Parent()->SetActive(true);
    MakeRoomForArea();
}

void PanelLoot::ShowAreaCard(size_t index) {
    GUICard& card = RewardParts::PutCard(*AnchorAreaRewards[index], _areaCardsData[index]);
    if (card.CardAnimator) {
        card.CardAnimator->SoundEnabled = false;
        card.CardAnimator->PlayPlace();
    }
    card.SetGlowing(true);
    card.AwardAsReward(DelayCardCounter);
    RewardParts::ShowNumber(card);
    RewardParts::PlayAtCamera(AreaRewardRevealSound);
}
