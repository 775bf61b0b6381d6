// Offers, events and the player's progress.
#include "cards/hookins/HookIn.h"
#include "cards/widget/GUICard.h"
#include "engine/ui/Label.h"
#include "foundation/look/CardConfig.h"
#include "foundation/text/Util.h"
#include "screens/flow/event/GUIElementEvent.h"
#include "screens/flow/menu/PanelReady.h"
#include "screens/shared/Offers.h"
#include "state/campaign/ServerCampaign.h"
#include "state/hub/GameManager.h"
#include "state/player/ServerUser.h"
#include "state/quests/ServerQuests.h"
#include "state/store/ServerStore.h"

using Quillvane::GameManager;

namespace {

// Width given to the promotion card in RefreshPromotions, on whichever side it is placed.
constexpr float PromotionWidth = 450;
// Lowest campaign progress at which the next event is announced: a player at 1 sees nothing, one
// at 2 does.
constexpr int32_t ProgressForEvents = 2;
constexpr int32_t ExploredToShow = 5;  // per cent

// Walks over its own copy of the list, so destroying a card can't disturb the loop. An anchor
// without cards is left as it is.
void Clear(engine::Object& anchor) {
    const auto cards = anchor.Children();
    for (engine::Object* card : cards) engine::Destroy(*card);
}

// An empty text hides the label.
void ShowLine(engine::Label& label, const std::string& text) {
    label.SetText(text);
    label.Host().SetActive(!text.empty());
}

// The whole group around the label, its parent, is hidden when there is no timer or its time is
// up. The text is then left alone, as nobody sees it, so the label must sit in a parent that holds
// only this countdown.
void ShowCountdown(engine::Label& label, const Timer* timer) {
    const float left = timer ? timer->Remaining() : 0;
    if (left > 0) label.SetText(Util::SecondsToString(left, 10, ":", Util::TimeStringUnit::None));
    label.Host().Parent()->SetActive(left > 0);
}

}  // namespace

// ---- the promoted product ---------------------------------------------------------------------------------

void PanelReady::RefreshPromotions() {
    // Both sides are emptied first, because the new card may go to the other side than the last
    // one, depending on the event.
    Clear(*AnchorPromotionLeft);
    Clear(*AnchorPromotionRight);
    const auto product = PromotionPriceTag ? GameManager::Store()->GetFrontPromotionProduct() : nullptr;
    if (product) {
        // A running event takes the left side, so the card moves to the right. Without an event it
        // goes left, where the announcement of the next event would be, and that panel is hidden.
        // RefreshEvent should therefore have run before this.
        const bool hasEvent = CurrentEventElement && CurrentEventElement->Host().IsActive();
        GUICard* card = GUICard::InstantiateCardOnObjectAndInit(
            *CardConfig::Instance->CardTemplateBase, hasEvent ? *AnchorPromotionRight : *AnchorPromotionLeft,
            PromotionWidth, product, 0, [this](ListItem& item) { BuyIAPCardFunction(item); }, {});
        HookIn::AddToCard(PromotionPriceTag->Host(), *card);
        if (!hasEvent) PanelEventFuture->SetActive(false);
    }
    // Comes last because the progress panel shares the right side and shows only if no card was
    // put there.
    RefreshProgress();
}

// An item that is not a card, or a card that holds something other than a store product, is
// ignored.
void PanelReady::BuyIAPCardFunction(ListItem& item) {
    const auto* card = dynamic_cast<GUICard*>(&item);
    const auto product = card ? std::dynamic_pointer_cast<ServerIAPProduct>(card->Card) : nullptr;
    if (!product) return;
    // The purchase may end after the panel is gone, so the callback holds a reference that it
    // tests, not a bare pointer.
    const auto done = [self = engine::Ref(*this)] {
        if (self) self->BuyIAPDone();
    };
    if (product->IsInstantBuy())
        GameManager::Store()->PurchaseIAP(done, product->ProductID);
    else
        Offers::Instance().ShowProduct(product, done);
}

// Takes the bought product away without asking the store for another. The right side is then free,
// so the progress panel may come back.
void PanelReady::BuyIAPDone() {
    Clear(*AnchorPromotionLeft);
    Clear(*AnchorPromotionRight);
    RefreshProgress();
}

// ---- events -----------------------------------------------------------------------------------------------

void PanelReady::RefreshEvent() {
    // Show decides whether the element is active. Only then are the left card and the announcement
    // cleared away; with no event to show, both stay as they were.
    if (!CurrentEventElement) return;
    CurrentEventElement->Show(GameManager::Quests()->GetCurrentEvent());
    if (!CurrentEventElement->Host().IsActive()) return;
    Clear(*AnchorPromotionLeft);
    PanelEventFuture->SetActive(false);
}

// Announces the next event only while the left side has neither a current event nor a promotion,
// so it relies on RefreshEvent and RefreshPromotions having settled that side.
void PanelReady::RefreshFutureEvent() {
    const auto event = GameManager::Quests()->FirstFutureEvent;
    const float left = event ? event->Deadline->Remaining() : 0;
    const bool hasRoom = !(CurrentEventElement && CurrentEventElement->Host().IsActive()) &&
                         AnchorPromotionLeft->Children().empty();
    // The panel outlives the deadline by up to ten minutes. With 90 seconds left it shows the
    // time, from 5 seconds down to -599 it says that the event starts soon, and at -600 it goes.
    const bool shows =
        event && left > -600 && hasRoom && GameManager::Campaign()->CampaignProgress >= ProgressForEvents;
    PanelEventFuture->SetActive(shows);
    if (!shows) return;
    LabelEventFutureTitle->SetText("Next Event:\n\n\n\n<size=+30>" + event->Name);
    LabelEventFutureTimer->SetText(left > 5 ? Util::SecondsToCrudeString(left) : "Starting\nsoon...");
    LabelEventFutureTimerTitle->Host().SetActive(left > 5);
}

// ---- progress ---------------------------------------------------------------------------------------------

void PanelReady::RefreshProgress() {
    const auto war = GameManager::Quests()->WarEventUser;
    const ServerUser* player = GameManager::Instance->UserData.get();
    // -1 stands for no war entry. A score of 0 still opens the panel, while -1 leaves it to the
    // explored share: 5 per cent shows it, 4 does not.
    const int32_t rank = war ? war->RankShow : -1, score = war ? war->ScoreTotal : -1;
    const bool shows = (score >= 0 || (player && player->StatCompletion >= ExploredToShow)) &&
                       AnchorPromotionRight->Children().empty();
    PanelProgress->SetActive(shows);
    if (!shows) return;
    PanelProgressWarRank->SetText(rank < 0 ? "Not\nRanked" : "#" + Util::ToGUI(rank));
    // A player with a rank but a score of 0 gets the rank alone; the score's line is hidden.
    ShowLine(*PanelProgressWarScore,
             rank < 0 || score < 1 ? "" : "<sprite name=\"war\" color=#FFD636FF>" + Util::ToGUI(score));
    PanelProgressExplore->SetText(player ? std::to_string(player->StatCompletion) + "%" : "?");
    ShowLine(*PanelProgressExploreRank, player && player->StatCompletionRank >= 0
                                            ? "Rank: #" + Util::ToGUI(player->StatCompletionRank)
                                            : "");
}

// ---- countdowns -------------------------------------------------------------------------------------------

void PanelReady::RefreshShopTimer() { ShowCountdown(*TimerShop, GameManager::Store()->LowestTimer().get()); }

// A war ID of 0 or less means that none runs. The timer is then passed as null, which hides the
// countdown even if an old expiry is still stored.
void PanelReady::RefreshWarTimer() {
    const ServerCampaign& campaign = *GameManager::Campaign();
    const bool runs = campaign.CurrentGameWarID() > 0;  // not every raid has a timer
    ShowCountdown(*TimerWar, runs ? campaign.CurrentGameWarExpire.get() : nullptr);
    (runs ? StarWar : ResumeWar)->SetActive(false);
}
