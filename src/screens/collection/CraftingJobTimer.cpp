// The remaining time of a job, its ring and its fire.
#include "engine/core/Clock.h"
#include "engine/scene/ParticlePlayer.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/text/Util.h"
#include "gui/buttons/GUIButton.h"
#include "gui/models/ModelDisplay.h"
#include "gui/models/ModelDisplayer.h"
#include "screens/collection/CraftingJob.h"
#include "screens/collection/PanelCrafting.h"
#include "state/cards/ServerCard.h"
#include "state/hub/GameManager.h"
#include "state/rules/ServerRules.h"

#include <algorithm>
#include <cmath>

namespace {

// Seconds. If a job has less time left when the screen opens or the job changes, it gets no skip button.
constexpr float WorthSkipping = 15;
constexpr float RunsDownIn = 2;  // seconds in which the time of a skipped job counts down
constexpr double ShortWait = 1;  // seconds without an answer until the label "Preparing recipe" shows
constexpr float FullBurn = 10;   // seconds after which a fire is at its largest

// Gives the share of a skipped job's remaining time that is still shown. It falls from 1 at the
// skip to 0 after RunsDownIn: half a second in, it is 1 - 0.5 / 2 = 0.75. The clamp holds it at 0
// from then on.
float SkipFactor(const ServerCraftingJob& job) {
    const double passed = engine::Clock::UnscaledTime() - double{job.SkippingStarted};
    return std::clamp(1 - static_cast<float>(passed) / RunsDownIn, 0.0F, 1.0F);
}

// Whether the server has not confirmed the start yet.
bool AwaitsStart(const ServerCraftingJob& job) {
    // A rollback version that was already working means that some later change is pending, not the
    // start. A skipped job is left out too, so that its countdown runs.
    return job.RollbackVersion && job.RollbackVersion->Status != ServerCraftingJob::JobStatus::Working &&
           job.SkippingStarted <= 0;
}

}  // namespace

// Both extras are hidden first, so the early return without a job leaves neither showing.
void CraftingJob::RefreshResultCardExtras() {
    TimerNumberLabel->Host().SetActive(false);
    AddButton->Host().SetActive(false);
    const auto job = ServerCraftingJob();
    if (!job) return;
    const bool works = job->Status == JobStatus::Working;
    const bool canBeMore = works && job->CanModifyNumber;
    const bool shows = canBeMore ? job->CanIncreaseTargetCardNumber()
                                 : IsIdle() && PanelCrafting::Instance->CanCraftMultipleType;
    AddButton->Host().SetActive(shows);
    // On an idle slot the button may show but can't be pressed; only a working job whose number
    // can be modified enables it.
    AddButton->SetInteractable(shows && canBeMore);
    if (works && job->Type != JobType::Dismantle && job->ResultCard && job->ResultCard->Number > 1) {
        TimerNumberLabel->Host().SetActive(true);
        TimerNumberLabel->SetText("x " + Util::ToGUI(job->ResultCard->Number));
    }
}

void CraftingJob::ShowSkip(const Record& job) {
    // Any unconfirmed change, not just an unconfirmed start, hides the button. Exactly 15 seconds
    // left is already too few.
    SkipButton->Host().Parent()->SetActive(job.Status == JobStatus::Working && !job.RollbackVersion &&
                                           job.SkippingStarted <= 0 &&
                                           job.JobTimer->Remaining() > WorthSkipping);
}

void CraftingJob::RefreshTimers() {
    const auto job = ServerCraftingJob();
    if (!job || job->Status != JobStatus::Working) return;
    const bool skips = job->SkippingStarted > 0;
    // A skip scales the real remaining time: with 40 seconds left, one second after the skip gives
    // 40 * 0.5 = 20.
    const float left = job->JobTimer->Remaining() * (skips ? SkipFactor(*job) : 1);
    if (left > 0 && AwaitsStart(*job)) {
        TimerLabel->SetText("<size=-20><#988160>Preparing\nrecipe");
        // The label stays hidden until ShortWait has passed since the last user action, so a quick
        // answer doesn't make the text flash up.
        TimerLabel->Host().SetActive(engine::Clock::UnscaledTime() > _lastUserAction + ShortWait);
    } else if (left > 0) {
        TimerLabel->SetText(Util::SecondsToString(left, AllParts, ":", Util::TimeStringUnit::None));
        TimerLabel->Host().SetActive(true);
    } else {
        // When time runs out without a skip, the label disappears; after a skip it says that the
        // job is finishing.
        TimerLabel->Host().SetActive(skips);
        if (skips) TimerLabel->SetText("<size=-20><#988160>Finishing\ncrafting");
    }
    // The cost must not follow the scaled time of a running skip, so it keeps its last value.
    if (skips) return;
    // Part of a second counts as a whole one: 12.2 seconds left are priced as 13.
    _skipCost = Quillvane::GameManager::Rules()->GemCostToSkipCraft(std::ceil(left));
    if (_skipCost > 0) SkipGemCostLabel->SetText(Util::ToGUI(_skipCost));
}

void CraftingJob::OnFrame() {
    if (const auto job = ServerCraftingJob(); job && job->Status == JobStatus::Working) RefreshRing(*job);
}

void CraftingJob::RefreshRing(const Record& job) {
    SkipButton->SetInteractable(AllowSkip());
    float ratio = job.JobTimer->RemainingRatio();
    if (job.SkippingStarted > 0) {
        ratio *= SkipFactor(job);
        // The rundown takes only two seconds, so the label is refreshed together with the ring to
        // keep in step.
        RefreshTimers();
    } else if (AwaitsStart(job)) {
        ratio = 1;
    }
    // The extra 0.01 leaves a sliver of ring visible at the very start, and the clamp stops it
    // from passing full at the end. A ratio of 0.25 gives 0.76, which turns the spark to -273.6
    // degrees.
    const float done = std::clamp(1.01F - ratio, 0.0F, 1.0F);
    TimerImage->SetFillAmount(done);
    TimerSpark->Transform().SetLocalAngles({0, 0, -360 * done});
}

// ---- the fire ---------------------------------------------------------------------------------------------

void CraftingJob::AddFire() {
    // Without an effect or a displayer no particles are set, and RefreshEffects then skips the
    // fire.
    if (!FireEffect || !ModelDisplayer::Instance) return;
    _fireEffect = ModelDisplayer::Instance->AddObject(*FireEffect, *FireEffectAnchor, true, false);
    if (ReverseFireEffect) _fireEffect->Host().Transform().SetLocalAngles({0, 180, 0});
    _fireEffectParticles = _fireEffect->Host().GetBelow<engine::ParticlePlayer>(engine::Parts::All);
}

void CraftingJob::RefreshEffects(bool instant) {
    const auto job = ServerCraftingJob();
    const bool burns = job && job->Status == JobStatus::Working;
    if (engine::ParticlePlayer* fire = _fireEffectParticles.Get()) {
        // A fire that is already playing is left alone, so repeated calls don't restart it. With
        // instant, it is simulated ahead to full size.
        if (burns && (instant || !fire->IsPlaying())) {
            if (instant) fire->Simulate(FullBurn);
            fire->Play();
        } else if (!burns) {
            // Particles already in the air may burn out, unless instant clears them at once.
            fire->StopEmitting();
            if (instant) fire->Clear();
        }
    }
    PanelCrafting::Instance->RefreshAudio();
}
