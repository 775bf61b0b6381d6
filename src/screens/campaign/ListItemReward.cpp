/*
 * Shows a reward with its cards and claims them one by one through payment packages. ClickCard
 * builds the package and passes it to ClaimPack for a pack, or else to ClaimCard, whose callbacks
 * bring the reward up to date or deal with a refusal. _animationsPlaying and _claimingPack keep
 * the row open meanwhile. ClaimItemDone is called whenever one of these may have ended, and hides
 * the row once the reward is claimed and nothing is pending. HideAnimationComplete then makes the
 * panel show its first reward.
 */
#include "screens/campaign/ListItemReward.h"

#include "cards/hookins/HookInCardOnTop.h"
#include "cards/lists/GUICardList.h"
#include "cards/widget/CardExtraEffect.h"
#include "cards/widget/CardGlowManager.h"
#include "cards/widget/GUICard.h"
#include "engine/animation/Animator.h"
#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/data/Random.h"
#include "engine/ui/Label.h"
#include "foundation/look/CardConfig.h"
#include "foundation/sound/AudioUtil.h"
#include "foundation/text/Util.h"
#include "net/connector/VaneConnector.h"
#include "screens/campaign/PanelRewards.h"
#include "screens/shared/CardAmount.h"
#include "screens/shared/PackCards.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerReward.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"
#include "state/upward/CurrencyBar.h"

#include <algorithm>

AUTHORED(ListItemReward, Component, Content, TitleLabel, TimeLabel, Blood, CardList, SoundShow, SoundHide,
         PlaySoundShow, PlaySoundHide);

namespace {

constexpr const char* Refused = "Reward Claim Failed";
constexpr float ReplacementSeconds = 2;  // seconds for which the card shows what the player gets instead

// Entering the animator state that carries this notice ends the hiding that ClaimItemDone began
// with its "Hide" trigger.
struct RewardListItemHidden : engine::StateNotice {
    void OnEnter(engine::Animator& animator) override {
        if (auto* item = animator.Host().Get<ListItemReward>()) item->HideAnimationComplete();
    }
};
STATE_NOTICE(RewardListItemHidden);

// TimeAdded counts on the same unscaled clock: added at 100 and read at 160, the reward is 60
// seconds old. A time that is not yet past gives "Now" instead of a negative age.
std::string Age(const ServerReward& reward) {
    const float seconds = static_cast<float>(engine::Clock::UnscaledTime()) - reward.TimeAdded;
    return seconds <= 0 ? "Now" : Util::SecondsToString(seconds, 1, "", Util::TimeStringUnit::Long) + " ago";
}

// A refused reward may have been taken on another device: it counts as taken until the player's data are
// loaded again, so that the next reward can be shown.
void Doubt(ServerReward& reward, const VanePackage& refused) {
    // Other errors leave the reward as it is, so its cards can still be claimed.
    if (Payments::IsRefused(refused)) reward.Claimed = true;
}

// If the answer does not tell what is left of the reward, the claimed card counts as taken.
void Read(const engine::Json& told, ServerReward& reward, ServerCard& claimed) {
    if (told) return reward.UpdateFromJSON(told);
    // Set to 0 before the search, or the claimed card itself would keep the reward open. Amounts
    // of 2, 0 and 1 become 0, 0 and 1 after a claim of the first, so the reward stays unclaimed.
    claimed.Number = 0;
    reward.Claimed =
        std::ranges::none_of(reward.Cards, [](const auto& card) { return card && card->Number > 0; });
}

}  // namespace

// ---- what it shows ----------------------------------------------------------------------------------------

void ListItemReward::DoSetDisplayObject(const ListObject& object, int) {
    _reward = object.As<::ServerReward>();
    Blood->Transform().SetLocalAngles({0, 0, engine::Random::Int(0, 359)});
    WidgetRoot::Instance().RegisterGUIElement(*CardList);  // the list was made just now
    // Both hooks are set before RefreshDisplayObject, at the end of this method, fills the list.
    CardList->ClickCallback = [this](ListItem& item) { ClickCard(item); };
    CardList->UpdateCardInfo = &ListItemReward::UpdateCardInfo;
    // After a claim without an answer, the player's data tell whether he has the reward.
    Quillvane::GameManager::Instance->OnInfoLoaded.Remove(this);
    // The Remove before this keeps a row that is given a second reward from being registered
    // twice.
    Quillvane::GameManager::Instance->OnInfoLoaded.Add(this, [this] {
        // AnimationEnded and the closing of the pack call ClaimItemDone themselves, so a reward
        // found claimed now is still hidden later.
        if (_animationsPlaying > 0 || _claimingPack) return;
        CardList->RefreshAll();
        ClaimItemDone();
    });
    RefreshDisplayObject();
}

void ListItemReward::RefreshDisplayObject() {
    if (!_reward) return;
    TitleLabel->SetText(_reward->Text);
    TimeLabel->SetText(Age(*_reward));
    // The order of the cards matters: ClickCard sends an item's index as the slot of the reward.
    CardList->SetList(MakeListObjects(_reward->Cards));
}

// Static, so that it can serve as the list's hook and also redraw a single card after FlareUp. A
// widget without a card counts as amount 0: disabled and without glow.
void ListItemReward::UpdateCardInfo(GUICard& card) {
    const int32_t amount = card.Card ? card.Card->Number : 0;
    ShowCardAmount(card, amount);
    card.SetEnabled(amount > 0);
    // Glows like the cards of a pack, since a tap claims the reward.
    using Glow = CardGlowManager;
    card.GlowManager->SetGlowStyle(Glow::GlowColorOption::Gold, Glow::GlowAnimationOption::Fast, 1);
    card.SetGlowing(amount > 0);
}

void ListItemReward::PlaySoundShow() { AudioUtil::PlayClip2D(SoundShow, 1); }
void ListItemReward::PlaySoundHide() { AudioUtil::PlayClip2D(SoundHide, 1); }

// ---- a claim ----------------------------------------------------------------------------------------------

void ListItemReward::ClickCard(ListItem& item) {
    auto* widget = dynamic_cast<GUICard*>(&item);
    // Cards with nothing left, and items that are not cards, ignore the tap.
    if (!_reward || !widget || !widget->Card || widget->Card->Number < 1) return;
    // Reward 7 with item index 2 gives the lock key "reward_7_2", so each card of a reward has a
    // key of its own.
    const std::string id = std::to_string(_reward->ID), slot = std::to_string(item.ItemIndex);
    const PackagePointer package = VanePackage::Make("play", OrderKind::Payment);
    package->AddValue("a", "claim");
    package->AddValue("t", "reward");
    package->AddValue("rid", id);
    package->AddValue("rslot", slot);
    package->SyncLockKey = "reward_" + id + "_" + slot;
    // The amount is noted before anything is sent, since the award in ClaimCard may change it.
    // Reward and card are held by shared pointers, so the callbacks can use them even if the row
    // is gone.
    const Claimed claimed{_reward, widget->Card, *widget, widget->Card->Number};
    if (widget->Card->MainType == CardMainType::Pack)
        ClaimPack(package, claimed);
    else
        ClaimCard(package, claimed);
}

void ListItemReward::ClaimCard(const PackagePointer& package, const Claimed& claimed) {
    package->CallbackSuccess = [self = engine::Ref(*this), claimed](VanePackage& reply) {
        const engine::Json action = reply.ResponseJSON["rewardaction"];
        // Comes before ClaimItemDone, which looks at the reward's Claimed flag.
        Read(action["rw"], *claimed.Reward, *claimed.Card);
        if (action.Has("rCard")) {
            claimed.Card->ReplaceCard = std::make_shared<ServerCard>(action["rCard"]);
            // Raises _animationsPlaying before ClaimItemDone is reached, so the row stays until
            // the replacement has been seen.
            if (self && claimed.Widget) self->ShowReplacement(*claimed.Widget);
        }
        // This may be another row than self; it checks its own reward before it hides.
        if (ListItemReward* item = Shown()) item->ClaimItemDone();
    };
    package->CallbackError = [claimed](VanePackage& refused) {
        VaneConnector::ShowRefusal(refused, Refused);
        refused.DoRollback();
        engine::LogInfo("CARD CLAIM ERROR: " + std::to_string(claimed.Amount));
        // Restored before RefreshAll, so that the cards are redrawn with the old amount.
        claimed.Card->Number = claimed.Amount;
        Doubt(*claimed.Reward, refused);
        if (const ListItemReward* item = Shown()) item->CardList->RefreshAll();
        CurrencyBar::Instance().RefreshCurrencies();
    };
    // Captures by reference, so it may run only until Send returns.
    const auto foresee = [&] {
        Quillvane::GameManager::Campaign()->AwardRewardCard(*claimed.Card, package.get());
    };
    if (Quillvane::GameManager::Instance->Payments.Send(package, foresee)) FlareUp(*claimed.Widget);
}

// Looked up anew: the player may have left the page and come back since his tap.
ListItemReward* ListItemReward::Shown() {
    const PanelRewards* panel = PanelRewards::Instance.Get();
    return panel ? panel->RewardListContainer->GetBelow<ListItemReward>(engine::Parts::All) : nullptr;
}

// Counts as an animation even if the hook-in is of another kind: the row waits ReplacementSeconds
// in either case.
void ListItemReward::ShowReplacement(GUICard& card) {
    HookIn* panel = HookIn::AddToCard(*CardConfig::Instance->CardReplacedHookInTemplate, card);
    if (auto* onTop = dynamic_cast<HookInCardOnTop*>(panel)) {
        onTop->ParentCardShade = engine::Color::White();
        onTop->ShowCard();
    }
    ++_animationsPlaying;
    CallLater(ReplacementSeconds, [this] { AnimationEnded(); });
}

void ListItemReward::AnimationEnded() {
    // Each increase of the counter needs exactly one call of this method. One call too few, and
    // the row would never hide.
    --_animationsPlaying;
    ClaimItemDone();
}

void ListItemReward::FlareUp(GUICard& card) {
    ++_animationsPlaying;
    CardExtraEffect::AddToCard(*CardConfig::Instance->GlowExtraEffectHookIn, card)
        ->PlayFlareUp({}, [self = engine::Ref(*this), widget = engine::Ref(card)] {
            // The card is redrawn first, as AnimationEnded may hide the row. Either of them may be
            // gone when the flare ends, hence the two tests.
            if (widget) UpdateCardInfo(*widget);
            if (self) self->AnimationEnded();
        });
}

// Unlike ClaimCard, awards nothing ahead of the reply, so a refusal has no amount to restore. Only
// one pack at a time can be claimed in a row.
void ListItemReward::ClaimPack(const PackagePointer& package, const Claimed& claimed) {
    if (_claimingPack) return;
    package->BringsPack = true;
    package->ShowsPack = "rewardaction/ris";
    package->CallbackSuccess = [self = engine::Ref(*this), claimed](VanePackage& reply) {
        const engine::Json action = reply.ResponseJSON["rewardaction"];
        Read(action["rw"], *claimed.Reward, *claimed.Card);
        // Started before the cards are shown: if the box closes at once, the running flare still
        // keeps the row open.
        if (self && claimed.Widget) self->FlareUp(*claimed.Widget);
        // A pack without cards closes the box at once.
        PackCards::Instance->ShowCards(ServerCard::CreateCardsFromRewards(action["ris"]), [self] {
            if (!self) return;
            // Cleared first, because ClaimItemDone returns early while it is set.
            self->_claimingPack = false;
            self->ClaimItemDone();
        });
    };
    package->CallbackError = [self = engine::Ref(*this), claimed](VanePackage& refused) {
        VaneConnector::ShowRefusal(refused, Refused);
        Doubt(*claimed.Reward, refused);
        if (self) self->_claimingPack = false;
        // Ends the loading display that was started when the package was sent.
        PackCards::Instance->StopLoading();
    };
    _claimingPack = Quillvane::GameManager::Instance->Payments.Send(package);
    if (_claimingPack) PackCards::Instance->ShowLoading(claimed.Widget.Get());
}

// ---- its end ----------------------------------------------------------------------------------------------

void ListItemReward::ClaimItemDone() {
    // May be called at any time and repeatedly: the call that finds all conditions met starts the
    // hiding. With two animations running, the end of the first returns here and the end of the
    // second goes on.
    if (!_reward || !_reward->Claimed || _animationsPlaying > 0 || _claimingPack) return;
    if (auto* animator = Host().Get<engine::Animator>()) return animator->SetTrigger("Hide");
    // Without an animator no state notice will come, so the end of the hiding is reported
    // directly.
    Host().SetActive(false);
    HideAnimationComplete();
}

void ListItemReward::HideAnimationComplete() {
    if (auto* panel = Host().GetAbove<PanelRewards>()) panel->ShowFirstReward();
}
