/*
 * Takes a slot of the workshop from the choice of cards to the tap on the result. The job record
 * is not stored here but looked up by Slot at each use, and it may be null. DoStart makes the
 * placeholder cards; the first OnShow builds the card widgets and subscribes to the events of
 * ServerCrafting. Taps change the record first and then redraw from it through RefreshCards, while
 * a tap on the result leads to StartCrafting or ClickClaim, depending on the job's status.
 */
#include "screens/collection/CraftingJob.h"

#include "cards/hookins/HookIn.h"
#include "cards/widget/GUICard.h"
#include "cards/widget/GUICardAnimator.h"
#include "engine/authored/Registry.h"
#include "engine/core/Untold.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/sound/AudioUtil.h"
#include "gui/buttons/GUIButton.h"
#include "gui/counters/GUICounter.h"
#include "gui/elements/UIFader.h"
#include "gui/lists/ScrollInfinite.h"
#include "gui/models/ModelDisplay.h"
#include "screens/collection/PanelCrafting.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/crafting/ServerCrafting.h"
#include "state/crafting/ServerRecipes.h"
#include "state/hub/GameManager.h"
#include "state/upward/CurrencyBar.h"

#include <algorithm>

AUTHORED(CraftingJob, GUIElement, Slot, CardTemplate, NameTemplate, AnchorPoints, AnchorPointLabel,
         AnchorResultCard, LabelMassSelect, Banner, BannerLabel, BannerBegin, BannerColorUnavailable,
         TextColorUnavailable, CardActiveColor, TimerLabel, TimerNumberLabel, TimerCircle, TimerImage,
         TimerSpark, SkipButton, AddButton, SkipGemCostLabel, ResultNumberLabel, ImageLock, FireEffect,
         FireEffectAnchor, ReverseFireEffect, AddCardSound, RemoveCardSound, StartCraftingSound,
         DoneCraftingSound, ClickSkip, ClickAdd, ClickResultCard);

using Quillvane::GameManager;

// One placeholder serves all slots. EnableInCards compares with this very object to tell an empty
// place from one with a card.
std::shared_ptr<ServerCard> CraftingJob::EmptySlotCard;

namespace {

constexpr float InputWidth = 300, ResultWidth = 400, FloatSpeed = 0.1F, BannerScale = 1.23F;
constexpr float RingAppears = 0.3F, RingGoes = 1;

std::shared_ptr<ServerCard> MakePlaceholder(const std::string& text) {
    auto card = std::make_shared<ServerCard>(ServerCard::CardType::EquipmentEmpty);
    card->Name = "Card";
    card->Text = text;
    card->Number = 1;
    return card;
}

void Play(const CraftingJob::Clip& clip) { AudioUtil::PlayClipAt(clip, {0, 0, 0}, 1); }

void RestartGlow(const engine::Object* place) {
    engine::Object* glow = place ? place->Find("CardAnimGlow") : nullptr;
    if (!glow) return;
    // The glow may still be active from an earlier card, so it is switched off and on again to
    // start over.
    glow->SetActive(false);
    glow->SetActive(true);
}

}  // namespace

// Looked up at each call, since the server's data can replace the record. Callers that keep the
// pointer for longer may hold an old job.
std::shared_ptr<CraftingJob::Record> CraftingJob::ServerCraftingJob() const {
    return GameManager::Crafting() ? GameManager::Crafting()->JobIn(Slot) : nullptr;
}

// A result of true also proves that the job exists, so callers can then use ServerCraftingJob()
// without another null check.
bool CraftingJob::IsIdle() const {
    const auto job = ServerCraftingJob();
    return job && job->Status == JobStatus::Idle;
}

// ---- opening and refreshing -------------------------------------------------------------------------------

void CraftingJob::DoStart() {
    if (!EmptySlotCard) EmptySlotCard = MakePlaceholder("<size=+25>Craft\nComponent</size>");
    // Slots count from 0 but are shown from 1: Slot 0 reads "Slot 1".
    ResultSlotCard = MakePlaceholder("<size=+70>Slot</size>\n<size=+150>" + std::to_string(Slot + 1));
    TimerLabel->SetText("");
}

// Runs once, from the first OnShow. Other methods take an empty _cardsIn as the sign that there
// are no widgets yet, and a second run would add further widgets and listeners to the first ones.
void CraftingJob::MakeCards() {
    const auto make = [this](engine::Object& place, float width, const char* name) {
        GUICard* card = GUICard::InstantiateCardOnObject(*CardTemplate, place, width);
        card->Host().SetName(name);
        card->CardAnimator->Init();
        card->CardAnimator->AdjustFloatSpeed(FloatSpeed);
        return card;
    };
    const int places = static_cast<int>(AnchorPoints.size());
    for (int place = 0; place < places; ++place) {
        GUICard* card = make(*AnchorPoints[static_cast<size_t>(place)], InputWidth, "CraftCard");
        // The tap handler keeps its place number, which ClickInCard passes on to RemoveCard.
        card->Init(nullptr, EmptySlotCard, place, places, {},
                   [this, place](ListItem&) { ClickInCard(place); }, {});
        HookIn::AddToCard(*NameTemplate, *card);
        // Stays off until EnableInCards finds a card here that can be taken out.
        card->ButtonEnabled(false);
        card->Host().MoveToFirst();
        _cardsIn.emplace_back(card);
    }
    _resultCard = make(*AnchorResultCard, ResultWidth, "ResultCard");
    _resultCard->ShowUpgradedIfAny = true;
    _resultCard->Init(nullptr, ResultSlotCard, 0, 1, {}, [this](ListItem&) { ClickResultCard(); }, {});
    // As a child of the result card's panel, the banner moves along with the floating card. Its
    // local scale is set afterwards, because keeping the world placement can change it.
    Banner->Host().SetParent(_resultCard->PanelHookIn.Get(), engine::Keep::World);
    Banner->Host().Transform().SetLocalScale(BannerScale);
    engine::Untold::Keep(*this, [this] { SendRaises(); });
    if (ServerCrafting* crafting = GameManager::Crafting()) {
        crafting->CraftingJobUpdated.Add(
            this, [this](Record& job, int32_t slot, JobStatus before, bool changed, bool first) {
                CraftingJobUpdated(job, slot, before, changed, first);
            });
        // Before the server's data replace the job: sends the taps on "more", and takes back those that could
        // not be sent.
        crafting->CraftingUpdating.Add(this, &CraftingJob::SendRaises);
        crafting->JobReplacing.Add(this, [this](int32_t slot) {
            if (slot == Slot) TakeBackRaises();
        });
    }
}

void CraftingJob::OnShow() {
    // The widgets must exist before OnNews, which redraws through RefreshCards; that does nothing
    // while _cardsIn is empty.
    if (_cardsIn.empty()) MakeCards();
    OnNews();
    ResultNumberLabel->Host().SetActive(false);
    LabelMassSelect->Host().Parent()->SetActive(false);
    TimerNumberLabel->Host().SetActive(false);
    AddButton->Host().SetActive(false);
    const auto job = ServerCraftingJob();
    if (!job) return;

    const bool works = job->Status == JobStatus::Working;
    TimerLabel->Host().SetActive(works);
    TimerCircle->SetOpacity(works ? 1 : 0);
    ShowSkip(*job);
    if (works) {
        TimerLabel->SetText("");
        TimerImage->SetFillAmount(0);
        RefreshResultCardExtras();
    } else if (job->Status == JobStatus::Done) {
        if (job->ResultCard && job->ResultCard->Number > 1) {
            ResultNumberLabel->Host().SetActive(true);
            ResultNumberLabel->SetValue(job->ResultCard->Number);
        }
    } else {
        // Must happen before RefreshCards below, which would otherwise still show the choice of
        // the last visit.
        job->Type = JobType::None;
        job->RemoveAllCards();
    }
    RefreshCards();
    if (!_fireEffect) AddFire();
    RefreshEffects(true);
}

void CraftingJob::CraftingJobUpdated(Record& job, int32_t slot, JobStatus before, bool changed, bool first) {
    // The event carries a slot number, and those of other slots are ignored. A hidden element can
    // skip its own too, as OnShow reads the whole state again.
    if (slot != Slot || !Host().IsActiveInTree()) return;
    // Needed even if `changed` is false; the ring, the sound and the card display below follow
    // only a real change.
    RefreshResultCardExtras();
    if (!changed) return;
    ResultNumberLabel->Host().SetActive(false);
    const bool works = job.Status == JobStatus::Working;
    TimerLabel->Host().SetActive(works);
    ShowSkip(job);
    if (works) {
        TimerLabel->SetText("");
        TimerCircle->Fade(0, RingAppears, 1, true);
        TimerImage->SetFillAmount(0);
        if (before == JobStatus::Idle) CurrencyBar::Instance().RefreshCurrencies();
    } else {
        TimerCircle->Fade(0, RingGoes, 0, true);
    }
    if (job.Status == JobStatus::Done && !first) {
        if (before != JobStatus::Done) Play(DoneCraftingSound);
        if (job.ResultCard && job.ResultCard->Number > 1) {
            ResultNumberLabel->Host().SetActive(true);
            // Sets the counter back to 0, so that UpdateValue has a way to go up to the number
            // made. OnShow sets the final number directly.
            ResultNumberLabel->SetValue(0);
            ResultNumberLabel->UpdateValue(job.ResultCard->Number, 0);
        }
    }
    RefreshCards();
    RefreshTimers();
    RefreshEffects(false);
}

// ---- adding and removing cards ----------------------------------------------------------------------------

void CraftingJob::SetCraftType(JobType type) {
    // A job that is working or done keeps its type.
    if (!IsIdle()) return;
    ServerCraftingJob()->Type = type;
    RefreshCards();
}

int32_t CraftingJob::GetCardsUsed(int32_t id) const {
    const auto job = ServerCraftingJob();
    return job ? job->CountInCards(id) : 0;
}

void CraftingJob::ClickListCard(ListItem& item) {
    const auto* tapped = dynamic_cast<GUICard*>(&item);
    if (!IsIdle() || !tapped || !tapped->Card) return;
    if (_cardsIn.empty()) return;  // the list can be tapped before MakeCards has run
    const std::shared_ptr<ServerCard> card = tapped->Card;
    const auto job = ServerCraftingJob();
    // When dismantling, or while no type is chosen, each tap adds to the selection, and the sound
    // plays only if the card was taken. Crafting and upgrading instead replace the whole choice
    // with each tap.
    if (job->Type != JobType::Craft && job->Type != JobType::Upgrade) {
        if (job->Type == JobType::Dismantle) card->NumberRequired = 1;
        const bool taken = job->SelectInCard(card);
        RefreshCards();
        if (taken) Play(AddCardSound);
        return;
    }
    job->RemoveAllCards();
    // A copy, because the numbers and the upgrade mark set below describe the wanted card and must
    // not get into the player's own record.
    job->TargetCard = std::make_shared<ServerCard>(*card, false);
    job->TargetCard->Number = 1;
    size_t places = _cardsIn.size();
    if (job->Type == JobType::Upgrade) {
        job->TargetCard->IsUpgrade = true;
        job->TargetCard->NumberUpgraded = 1;
        // 0, as the slots only show the card: ClientStartCrafting subtracts the copies that are used up.
        card->NumberRequired = 0;
        for (int copy = 0; copy < CopiesToUpgrade; ++copy) job->SelectInCard(card);
    } else {
        TakeRecipe();
        // PopIn uses this as an index limit for _cardsIn. With 4 places, a recipe of 2 cards makes
        // 2 pop in, and a recipe of 6 only 4.
        places = std::min(places, job->CardsIn.size());
    }
    RefreshCards();
    PopIn(places);
    Play(AddCardSound);
}

// The ingredients are the player's own card records, shared by all recipes, and each recipe writes its own
// numbers into them. So the recipe is read again before its numbers count.
void CraftingJob::TakeRecipe() {
    const auto job = ServerCraftingJob();
    const ServerRecipes* recipes = GameManager::Recipes();
    if (!job || job->Status != JobStatus::Idle || job->Type != JobType::Craft || !job->TargetCard || !recipes)
        return;
    // This also runs again for an unchanged target, when the ingredients would otherwise be added
    // a second time. Only CardsIn is cleared, as TargetCard is still needed for the recipe.
    job->CardsIn.clear();
    for (const auto& part : recipes->GetCardRecipe(*job->TargetCard)) job->SelectInCard(part);
}

void CraftingJob::RefreshChoice() {
    if (!IsIdle()) return;
    // Returns at once unless a card to craft is chosen; for the other types only the redraw below
    // checks the cards against the new counts.
    TakeRecipe();
    RefreshCards();
}

void CraftingJob::PopIn(size_t places) {
    for (size_t place = 0; place < places; ++place) {
        _cardsIn[place]->CardAnimator->PlayPopIn();
        RestartGlow(AnchorPoints[place].Get());
    }
    _resultCard->CardAnimator->PlayPopIn();
    RestartGlow(AnchorResultCard->Parent());
}

void CraftingJob::DismantleSelectAuto() {
    if (const auto job = ServerCraftingJob()) job->SelectDismantleAuto();
    RefreshCards();
}

void CraftingJob::ClickInCard(int place) {
    const auto job = ServerCraftingJob();
    if (job && job->RemoveCard(place)) Play(RemoveCardSound);
    RefreshCards();
    // The screen's list is redrawn too, as GetCardsUsed gives another number once a card is taken
    // out.
    PanelCrafting::Instance->RefreshCards();
}

void CraftingJob::ClickResultCard() {
    const auto job = ServerCraftingJob();
    if (!job) return;
    // StartCrafting makes its own checks for a locked slot and missing cards; false lets it ask
    // the player for confirmation.
    if (job->Status == JobStatus::Idle) StartCrafting(false);
    if (job->Status == JobStatus::Done) ClickClaim();
}
