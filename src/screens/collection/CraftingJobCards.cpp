// How a place of the workshop shows the cards that go in, the card that comes out, and the labels on them.
#include "cards/widget/CardGlowManager.h"
#include "cards/widget/GUICard.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "foundation/look/CardConfig.h"
#include "foundation/text/Util.h"
#include "foundation/text/UtilString.h"
#include "gui/counters/GUICounter.h"
#include "screens/collection/CraftingJob.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/crafting/ServerRecipes.h"
#include "state/hub/GameManager.h"

#include <algorithm>

using Quillvane::GameManager;

namespace {

using Glow = CardGlowManager;
constexpr engine::Color UsedUp{0.3F, 0.3F, 0.3F};
constexpr size_t FewCards = 3;

void Shine(GUICard& card, Glow::GlowColorOption color, Glow::GlowAnimationOption speed, float opacity) {
    card.GlowManager->SetGlowStyle(color, speed, opacity);
    card.SetGlowing(true);
}

// Copies of the target that are not upgraded.
int32_t SpareOfTarget(const ServerCraftingJob& job) {
    // For example, 5 copies of which 3 count as upgraded leave 2. Without a target or a card
    // record the result is 0, and ShowInput then shades all places of an idle upgrade red.
    const auto card =
        job.TargetCard ? GameManager::Campaign()->GetCard(job.TargetCard->CardID, false) : nullptr;
    return card ? card->Number - card->NumberUpgraded : 0;
}

}  // namespace

void CraftingJob::RefreshCards() {
    TimerLabel->SetMargins({0, 0, 0, 0});
    LabelMassSelect->Host().Parent()->SetActive(false);
    const auto job = ServerCraftingJob();
    // This can be called before the server has sent the jobs or before MakeCards has run. There is
    // nothing to draw then.
    if (!job || _cardsIn.empty()) return;
    const int32_t spare = job->Type == JobType::Upgrade ? SpareOfTarget(*job) : 0;
    const bool isMade = job->ResultCard || job->TargetCard;
    for (size_t place = 0; place < _cardsIn.size(); ++place) {
        ShowInput(place, *job, spare);
        // Until a target or result is set, all places stay visible, empty ones included. After
        // that, places without a card disappear: with 5 places and a recipe of 2 cards, places 2
        // to 4 are hidden.
        AnchorPoints[place]->SetActive(!isMade || place < job->CardsIn.size());
    }
    // The loop above shows at most one card for each place, but a selection can be larger. The
    // label therefore gives the full count, such as "12 Cards".
    if (job->CardsIn.size() > FewCards) {
        LabelMassSelect->Host().Parent()->SetActive(true);
        LabelMassSelect->SetText("<size=+60>" + std::to_string(job->CardsIn.size()) + "</size>\nCards");
    }
    ShowResult(*job);
    EnableInCards(job->Status);
    ShowBanner(*job);
}

// The widget is reused for whatever card lies in this place, so shade and label are reset before
// the status adds its own. An empty place gets the shared placeholder and loses its glow.
void CraftingJob::ShowInput(size_t place, const Record& job, int32_t spare) {
    GUICard& shown = *_cardsIn[place];
    engine::Object& holder = *AnchorPointLabel[place]->Host().Parent();
    const auto card = place < job.CardsIn.size() ? job.CardsIn[place] : nullptr;
    shown.SetDisplayObject(card ? card : EmptySlotCard, static_cast<int>(place),
                           static_cast<int>(_cardsIn.size()));
    shown.SetShadeColor(engine::Color::White());
    holder.SetActive(false);
    if (!card) return shown.SetGlowing(false);
    if (job.Status == JobStatus::Working) {
        Shine(shown, Glow::GlowColorOption::Yellow, Glow::GlowAnimationOption::Slow, 1);
        shown.SetShadeColor(UsedUp);
    }
    const int32_t needed = card->NumberRequired;
    // Each place stands for one copy, counted from 0. With 2 spare copies, places 0 and 1 stay
    // white and place 2 turns red.
    if (job.Type == JobType::Upgrade && job.Status == JobStatus::Idle && static_cast<int32_t>(place) >= spare)
        shown.SetShadeColor(CardConfig::Instance->ShadeRedColor);
    if (job.Type != JobType::Craft) return;
    // The cards of a job that has begun are paid for: their labels show only the needed number, unless the
    // job can still make one more card.
    const bool works = job.Status == JobStatus::Working;
    // A finished job labels all its cards, a running one only the resources. A running job that
    // can still grow goes on to the label below, which compares what the player has with what is
    // needed.
    if (job.Status == JobStatus::Done || (works && !job.CanIncreaseTargetCardNumber())) {
        holder.SetActive(!works || card->MainType == CardMainType::Resource);
        AnchorPointLabel[place]->SetText("x " + Util::ToGUI(needed));
        return;
    }
    const int32_t has = job.Status == JobStatus::Idle
                            ? Record::OwnedOf(*card)
                            : GameManager::Campaign()->GetCardCount(card->CardID) - card->Number;
    // Only an idle job turns cards red that are too few. In a running job the shortage concerns
    // just a further copy, so the card keeps the dark shade from above.
    if (job.Status == JobStatus::Idle && has < needed)
        shown.SetShadeColor(CardConfig::Instance->ShadeRedColor);
    holder.SetActive(card->MainType == CardMainType::Resource);
    AnchorPointLabel[place]->SetText(UtilString::RequirementCounter(has, needed));
}

void CraftingJob::ShowResult(const Record& job) {
    GUICard& result = *_resultCard;
    const bool works = job.Status == JobStatus::Working, isDone = job.Status == JobStatus::Done;
    const auto show = [&](const std::shared_ptr<ServerCard>& card, bool isLit) {
        result.SetDisplayObject(card, 0, 1);
        result.SetShadeColor(engine::Color::White());
        result.CardGlowStatic->Host().SetActive(isLit);
    };
    // The first match wins: the result, then the card to be made, then the placeholder of the
    // slot. Only a dismantle job without either goes on to show its yield.
    if (job.ResultCard) {
        show(job.ResultCard, !isDone);
        if (isDone) Shine(result, Glow::GlowColorOption::Gold, Glow::GlowAnimationOption::Fast, 1);
        if (works) result.SetShadeColor(CardActiveColor);
    } else if (job.TargetCard) {
        show(job.TargetCard, false);
    } else if (job.Type != JobType::Dismantle) {
        show(ResultSlotCard, false);
    } else if (job.Status == JobStatus::Idle) {
        ShowYield(job);  // also visible while the job works, until the server tells the result
    }
    if (works) Shine(result, Glow::GlowColorOption::Yellow, Glow::GlowAnimationOption::Fast, 1);
    // The glow tells the state: slow and weaker yellow before the start, fast yellow during the
    // work, and fast gold, set above, for a finished result.
    if (job.Status == JobStatus::Idle)
        Shine(result, Glow::GlowColorOption::Yellow, Glow::GlowAnimationOption::Slow, 0.6F);
}

// Shows the dust that the chosen cards bring.
void CraftingJob::ShowYield(const Record& job) {
    const ServerRecipes& recipes = *GameManager::Recipes();
    int32_t dust = 0;
    for (const auto& card : job.CardsIn) dust += recipes.GetDismantleAmount(card.get());
    // Cards worth 5 and 10 dust would show 15 here. If the sum is 0 or the campaign has no such
    // card, the placeholder appears and the number is hidden.
    const auto yield = dust > 0 ? GameManager::Campaign()->GetCard(recipes.BaseCardAbility, false) : nullptr;
    _resultCard->SetDisplayObject(yield ? yield : ResultSlotCard, 0, 1);
    // Repeats the reset that `show` does in ShowResult, as the yield is drawn without it.
    // Otherwise the shade of an earlier state would remain.
    _resultCard->SetShadeColor(engine::Color::White());
    _resultCard->CardGlowStatic->Host().SetActive(false);
    ResultNumberLabel->Host().SetActive(yield != nullptr);
    if (yield) ResultNumberLabel->UpdateValue(dust, 0);
}

void CraftingJob::EnableInCards(JobStatus status) {
    // The cards of a craft or upgrade job follow from its target and are replaced together, so
    // single cards can be taken out only when dismantling. RefreshCards, the caller, has already
    // made sure that the job exists.
    const bool canTakeOut = status == JobStatus::Idle && ServerCraftingJob()->Type == JobType::Dismantle;
    for (const auto& card : _cardsIn) card->ButtonEnabled(canTakeOut && card->Card != EmptySlotCard);
    // These are the two states that ClickResultCard acts on; a tap during the work would have no
    // effect.
    _resultCard->ButtonEnabled(status == JobStatus::Idle || status == JobStatus::Done);
}

void CraftingJob::ShowBanner(const Record& job) {
    // A chosen card shows its craft time if the job can begin, or the warning colors and
    // "Components Missing" if not. In all other states the text is "Claim", but the banner is
    // visible then only for a finished job.
    const bool isChosen = job.Status == JobStatus::Idle && job.TargetCard, canBegin = job.ValidForSubmit();
    const bool isMissing = isChosen && !canBegin;
    Banner->Host().SetActive(isChosen || job.Status == JobStatus::Done);
    Banner->SetColor(isMissing ? BannerColorUnavailable : engine::Color::White());
    BannerLabel->SetColor(isMissing ? TextColorUnavailable : engine::Color::White());
    BannerBegin->SetActive(canBegin);
    // The banner now carries the time or the message, so the timer label gives way to it.
    if (isChosen) TimerLabel->Host().SetActive(false);
    BannerLabel->SetText(!isChosen  ? "Claim"
                         : canBegin ? "<size=-30>" +
                                          Util::SecondsToString(int64_t{job.CalcCraftTime()}, AllParts, ":",
                                                                Util::TimeStringUnit::None) +
                                          "</size>"
                                    : "Components\nMissing");
}
