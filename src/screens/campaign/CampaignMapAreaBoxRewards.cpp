// The rewards in the area box.
#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/look/CardConfig.h"
#include "foundation/look/EffectConfig.h"
#include "screens/campaign/CampaignMapAreaBox.h"
#include "screens/shared/CardAmount.h"
#include "screens/shared/ModalCardDisplay.h"
#include "state/campaign/ServerArea.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"
#include "state/rules/ChallengeMode.h"
#include "state/rules/ServerRules.h"

#include <algorithm>

using Quillvane::GameManager;
using AreaType = ServerArea::AreaType;

namespace {

constexpr float RewardWidth = 380;

// Cards of money and materials have little text, and are shown smaller.
float ScaleOf(const ServerCard& card) {
    using enum ServerCard::CardType;
    const bool isPlain =
        card.Type == Gold || card.Type == Gems || card.Type == Merchant || card.Type == ResourceCraft;
    return isPlain ? 0.85F : 1;
}

// An ID for which no card is found shows nothing.
void ShowLarge(int32_t cardID) {
    if (const auto card = GameManager::Campaign()->GetCard(cardID, false))
        ModalCardDisplay::Instance->Show(card);
}

}  // namespace

// A selected challenge replaces the area's rewards with its own single one, or with none once it
// is completed.
RecordList<ServerCard> CampaignMapAreaBox::Rewards() const {
    if (_selectedChallenge) {
        const auto reward = _selectedChallenge->Completed ? nullptr : Area->ChallengeReward();
        return reward ? RecordList<ServerCard>{reward} : RecordList<ServerCard>{};
    }
    // Rewards vanish once the area is completed or paid, except in clan areas, which go on listing
    // them. An expedition never lists any.
    const bool isSpent = (Area->HasCompleted || Area->HasPaid) && Area->Type != AreaType::Clan;
    return isSpent || Area->Type == AreaType::Expedition ? RecordList<ServerCard>{} : Area->Rewards;
}

void CampaignMapAreaBox::ShowRewards() {
    const auto rewards = Rewards();
    RewardPanel->SetActive(!rewards.empty());
    RewardsClaimed->SetActive(Area->HasCompleted || Area->HasPaid);  // rewards still to be won cover it
    // Cards made earlier keep their slots for reuse, and new slots start empty. The size has to
    // match the anchors before ShowRewardCard indexes by place.
    RewardCards.resize(RewardCardAnchors.size());
    for (size_t i = 0; i < RewardCardAnchors.size(); ++i) {
        const bool isGiven = i < rewards.size();
        RewardCardAnchors[i]->Parent()->SetActive(isGiven);
        if (isGiven) ShowRewardCard(i, rewards[i], static_cast<int>(rewards.size()));
    }
    // The sizes are unsigned, so the smaller one is subtracted to avoid wrapping below 0. Five
    // rewards on three anchors leave 2, and two rewards leave 0.
    const size_t others = rewards.size() - std::min(rewards.size(), RewardCardAnchors.size());
    LabelOtherRewards->Host().SetActive(others > 0);
    LabelOtherRewards->SetText("and " + std::to_string(others) + " more");
    // Class rewards take the room only when there are no other rewards to show.
    RewardClassPanel->SetActive(rewards.empty() && !Area->ClassRewardIDs.empty());
    if (RewardClassPanel->IsActive()) ShowClassRewards();

    // Relics appear only if the area is completed, has a text about them, and the player owns at
    // least one relic card.
    RelicPanel->SetActive(Area->HasCompleted && !Area->Relics.empty() &&
                          GameManager::Campaign()->GetCardCount(GameManager::Rules()->CardID_Relic) > 0);
    RelicLabel->SetText(Area->Relics);
}

void CampaignMapAreaBox::ShowRewardCard(size_t place, const std::shared_ptr<ServerCard>& card, int total) {
    engine::Object& anchor = *RewardCardAnchors[place];
    const int index = static_cast<int>(place);
    // A widget is made once for each place and then given new cards. Its old hook-ins are cleared
    // before the next card is set, so they don't carry over.
    if (RewardCards[place]) {
        RewardCards[place]->ClearHookIns();
        RewardCards[place]->SetDisplayObject(card, index, total);
    } else {
        GUICard& made =
            *GUICard::InstantiateCardOnObject(*CardConfig::Instance->CardTemplateBase, anchor, RewardWidth);
        made.Init(nullptr, card, index, total, {}, [this](ListItem& item) { ClickRewardCard(item); }, {});
        if (made.CardAnimator) made.CardAnimator->Remove();
        made.Host().SetName("RewardCard " + std::to_string(index));
        RewardCards[place] = made;
    }
    // Set at every showing, because a reused place may change between a smaller plain card and one
    // of full size.
    anchor.Parent()->Transform().SetLocalScale(ScaleOf(*card));
    ShowCardAmount(*RewardCards[place], card->Number);
}

// Children and IDs are matched by position. A child without an ID, or whose ID yields no card, is
// hidden.
void CampaignMapAreaBox::ShowClassRewards() {
    size_t place = 0;
    for (engine::Object* child : RewardClassPanel->Children()) {
        const auto card = place < Area->ClassRewardIDs.size()
                              ? GameManager::Campaign()->GetCard(Area->ClassRewardIDs[place], false)
                              : nullptr;
        child->SetActive(card != nullptr);
        if (card) child->Get<engine::Image>()->SetSprite(EffectConfig::GetEquipmentSprite(card->Image));
        // Counts hidden children too, so that a child's position stays equal to the index that
        // ClickClassReward uses.
        ++place;
    }
}

void CampaignMapAreaBox::ClickRewardCard(ListItem& item) {
    auto* widget = dynamic_cast<GUICard*>(&item);
    // The widget gets the click first, and the large card opens only if TryClickInfo returns
    // false.
    if (widget && !widget->TryClickInfo()) ModalCardDisplay::Instance->Show(widget->Card);
}

void CampaignMapAreaBox::ClickClassReward(int place) {
    // The place comes from the layout, and at() throws if it lies outside the list of IDs.
    ShowLarge(Area->ClassRewardIDs.at(static_cast<size_t>(place)));
}

void CampaignMapAreaBox::ClickRelicReward() { ShowLarge(GameManager::Rules()->CardID_Relic); }
