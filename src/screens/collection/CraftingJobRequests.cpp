// Beginning, claiming, skipping, and making more of the same: the player's records change at once, and back
// if the server refuses.
#include "cards/widget/CardExtraEffect.h"
#include "cards/widget/GUICard.h"
#include "engine/core/Clock.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/look/CardConfig.h"
#include "foundation/sound/AudioUtil.h"
#include "foundation/sound/SoundConfig.h"
#include "gui/boxes/MessageBox.h"
#include "gui/counters/GUICounter.h"
#include "gui/lists/ScrollInfinite.h"
#include "net/connector/VaneConnector.h"
#include "screens/collection/CraftingJob.h"
#include "screens/collection/PanelCrafting.h"
#include "screens/shared/Offers.h"
#include "state/campaign/ServerArea.h"
#include "state/campaign/ServerCampaign.h"
#include "state/cards/ServerCard.h"
#include "state/crafting/ServerCrafting.h"
#include "state/hub/GameManager.h"
#include "state/upward/CurrencyBar.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <map>

using Quillvane::GameManager;

namespace {

constexpr int32_t NoBattle = -1;
constexpr float PauseOfTaps = 5;     // seconds from the last tap on "more" until all are sent
// Used twice: ClickAdd derives the latest moment for sending from it, and SendRaises checks it
// again, since a batch may have waited longer for another request.
constexpr float TooLateForMore = 5;  // seconds before the job ends

// These IDs go into the request, and LossBy counts them. A job with a target names just that one
// card, even if an upgrade has three copies in its places. Without a target each chosen card is
// named, so two copies of a card appear twice.
std::vector<int32_t> CardsOf(const ServerCraftingJob& job) {
    if (job.TargetCard) return {job.TargetCard->CardID};
    std::vector<int32_t> cards;
    for (const auto& card : job.CardsIn)
        if (card) cards.push_back(card->CardID);
    return cards;
}

// The warning that the job takes cards out of a deck, or the last copy of a card that opens an area. Empty if
// it does neither.
std::string LossBy(const ServerCraftingJob& job) {
    // When crafting, TargetCard is the card to be made, not one that is used up.
    if (job.Type == ServerCraftingJob::JobType::Craft) return {};
    // Copies lost for each card ID. Dismantling the cards 7, 7 and 9 gives 2 for card 7 and 1 for
    // card 9.
    std::map<int32_t, int32_t> taken;
    for (const int32_t card : CardsOf(job)) ++taken[card];
    // An upgrade uses up 3 copies and gives one back, so the loss is 2 and not the single copy
    // counted from CardsOf.
    if (job.Type == ServerCraftingJob::JobType::Upgrade)
        taken[job.TargetCard->CardID] = CraftingJob::CopiesToUpgrade - 1;
    const ServerCampaign& campaign = *GameManager::Campaign();
    std::string names, closed;
    for (const auto& [id, copies] : taken) {
        const auto card = campaign.GetCard(id, true);
        if (!card) continue;
        // With 4 copies and 3 of them in decks, an upgrade leaves 4 - 2 = 2, which is too few, so
        // the card is named. With 5 copies 3 are left, and there is no warning.
        if (card->Number - copies < card->UsedInDecks) names += (names.empty() ? "" : ", ") + card->Name;
        // Areas only matter if no copy remains: 3 copies with 2 taken still leave one to enter
        // with.
        if (card->Number > copies) continue;
        for (const auto& [number, area] : campaign.Areas)
            if (area->RequiredCards && area->RequiredCards->CardID == id)
                closed += fmt::format("{}You have no other {}. You need one to enter {}.",
                                      closed.empty() ? "" : "\n", card->Name, area->Name);
    }
    if (names.empty()) return closed;
    return "Your parties use " + names + " and will lose copies." + (closed.empty() ? "" : "\n" + closed);
}

}  // namespace

// Builds the request that starting, claiming, skipping and making more have in common. Its lock
// key names the slot, so IsSyncLocked can tell whether this slot is still waiting for an answer.
// The answer may arrive after this element is gone, so both callbacks test their reference first.
// A refusal must be rolled back even then, or the player's records would keep a change that the
// server has not accepted.
PackagePointer CraftingJob::MakeRequest(const char* action, void (CraftingJob::*received)(VanePackage&)) {
    PackagePointer package = VanePackage::Make("play", OrderKind::Payment);
    package->AddValue("a", "crafting");
    package->AddValue("action", action);
    package->AddValue("slot", Slot);
    package->SyncLockKey = LockKey();
    package->Shows.emplace_back(Payments::Job);
    package->CallbackSuccess = [self = engine::Ref(*this), received](VanePackage& reply) {
        if (self) (*self.*received)(reply);
    };
    package->CallbackError = [self = engine::Ref(*this)](VanePackage& refused) {
        if (self)
            self->CraftingReceivedError(refused);
        else
            refused.DoRollback();
    };
    return package;
}

// Refreshes the rest of the screen after the player's cards have changed.
void CraftingJob::RefreshScreen(bool animate) {
    PanelCrafting& screen = *PanelCrafting::Instance;
    screen.RefreshCards();
    screen.RefreshCounters(animate);
    screen.RefreshCardCounts();
}

// ---- starting a job ---------------------------------------------------------------------------------------

void CraftingJob::StartCrafting(bool skipConfirm) {
    // The checks go from the slot to the cards and then to the player's consent; the request is
    // sent only after them.
    if (IsLocked()) {
        Offers::Instance().ShowPremium(NoBattle, [self = engine::Ref(*this)] {
            if (self) self->OnNews();
        });
        return;
    }
    if (VanePackage::IsSyncLocked(LockKey())) return engine::LogInfo("SLOT IS BUSY!!");
    // Another slot may have written its own recipe numbers into the shared ingredients since the
    // choice was made, and WhatIsMissing depends on them.
    TakeRecipe();
    const auto job = ServerCraftingJob();
    if (!job) return;
    if (const std::string missing = job->WhatIsMissing(); !missing.empty()) {
        // The display may be older than the numbers just read, so the missing cards are shaded
        // anew behind the message.
        RefreshCards();
        return MessageBox::Instance->Show("Components Missing", missing, true);
    }
    if (!job->ValidForSubmit()) return;
    if (UsesWhatIsUpgraded(*job))
        return MessageBox::Instance->Show("Crafting Problem",
                                          "One of the cards selected as crafting material is currently being "
                                          "upgraded. You need to obtain at "
                                          "least one more copy to be able to upgrade.",
                                          true);
    // A confirmation runs the whole method again, so lock, recipe and missing cards are checked
    // once more: the player's cards may have changed while the box was open. Only the questions
    // are left out the second time.
    const auto start = [self = engine::Ref(*this)] {
        if (self) self->StartCrafting(true);
    };
    const std::string question = skipConfirm ? "" : job->NeedConfirm();
    const std::string loss = skipConfirm ? "" : LossBy(*job);
    // A question from NeedConfirm asks for a long press and takes the warning about losses along.
    // A warning on its own needs just a plain OK.
    if (!question.empty())
        return MessageBox::Instance->Show("Confirm", loss.empty() ? question : question + "\n" + loss, true,
                                          start, {}, {.RequireOKLongPress = true});
    if (!loss.empty()) return MessageBox::Instance->Show("Confirm", loss, true, start);

    const PackagePointer package = MakeRequest("craft", &CraftingJob::StartCraftingReceived);
    package->AddValue("type", engine::EnumName(job->Type));
    package->AddValue("cards", fmt::format("{}", fmt::join(CardsOf(*job), ",")));
    _lastUserAction = engine::Clock::UnscaledTime();
    // ClientStartCrafting changes the records without waiting for the answer. It gets the package
    // because a refusal is undone through that package's DoRollback. UpdateClientJob follows, so
    // that it works on the job as changed.
    GameManager::Instance->Payments.Send(package, [&] { job->ClientStartCrafting(*package); });
    GameManager::Crafting()->UpdateClientJob(Slot, *job);
    AudioUtil::PlayClipAt(StartCraftingSound, {0, 0, 0}, 1);
    RefreshScreen(true);
    PanelCrafting::Instance->ShowJobs();
}

// Whether the upgrade needs a copy that another place is upgrading already.
bool CraftingJob::UsesWhatIsUpgraded(const Record& job) const {
    if (job.Type != JobType::Upgrade) return false;
    const int32_t id = job.TargetCard->CardID;
    const auto card = GameManager::Campaign()->GetCard(id, true);
    if (!card) return false;
    const int32_t spare = card->Number - card->NumberUpgraded;
    engine::LogInfo(
        fmt::format("CARD UPGRADE - available: {} - {} = {}", card->Number, card->NumberUpgraded, spare));
    if (spare != CopiesToUpgrade) return false;
    for (const auto& [slot, other] : GameManager::Crafting()->Jobs)
        if (slot != Slot)
            return other->Type == JobType::Upgrade && other->ResultCard && other->ResultCard->CardID == id;
    return false;
}

// If the answer doesn't contain the job, its record has been loaded again before this is called.
void CraftingJob::ReadJob(const VanePackage& reply) const {
    const engine::Json action = reply.ResponseJSON["craftaction"];
    ServerCrafting& crafting = *GameManager::Crafting();
    // An answer can name the slot it belongs to in "s"; without that, the job is taken to be the
    // one of this slot.
    if (action.Has("cj"))
        crafting.UpdateJobFromJSON(action.Has("s") ? action["s"].Int() : Slot, action["cj"]);
    else if (const auto job = ServerCraftingJob())
        crafting.UpdateClientJob(Slot, *job);
}

void CraftingJob::StartCraftingReceived(VanePackage& reply) {
    const engine::Json action = reply.ResponseJSON["craftaction"];
    // Comes first, because the loop at the end goes through the cards of the job as it stands
    // after the answer.
    ReadJob(reply);
    RefreshScreen(true);
    ServerCampaign& campaign = *GameManager::Campaign();
    // If the answer brings "dcs", the decks are updated from it and nothing is worked out here.
    // Otherwise the decks are fitted for each card the job used, as they may hold more copies than
    // the player has left.
    if (action.Has("dcs")) return campaign.UpdateDeckCardsShort(action["dcs"]);
    if (const auto job = ServerCraftingJob())
        for (const auto& used : job->CardsIn)
            if (used) campaign.FitDecks(used->CardID);
}

bool CraftingJob::IsLocked() const { return Slot > 0 && !GameManager::Campaign()->IsPremium; }

void CraftingJob::OnNews() {
    // Slot 0 is never locked, so its image is left as the layout has it.
    if (Slot > 0 && ImageLock) ImageLock->SetActive(IsLocked());
    RefreshChoice();
}

// ---- claiming ---------------------------------------------------------------------------------------------

void CraftingJob::ClickClaim() {
    const auto job = ServerCraftingJob();
    if (!job || job->Status != JobStatus::Done) return;
    // Read before Send, because the claim works on this same record and the flare is chosen only
    // afterwards.
    const bool isDust = job->Type == JobType::Dismantle;
    const PackagePointer package = MakeRequest("claim", &CraftingJob::ClaimReceived);
    // If Send returns false, the method ends before the display changes, and the result still
    // looks unclaimed.
    if (!GameManager::Instance->Payments.Send(package, [&] { job->ClientClaim(*package); })) return;

    Banner->Host().SetActive(false);
    ResultNumberLabel->Host().SetActive(false);
    _resultCard->SetGlowing(false);
    _lastUserAction = engine::Clock::UnscaledTime();
    // The flare and the request now run side by side, and either can end first. The flag stays set
    // until the flare is over and tells ClaimReceived whether a refresh is still to come from
    // there.
    _claimShines = true;
    const auto done = [self = engine::Ref(*this)] {
        if (self) self->ClaimReceivedDone();
    };
    CardExtraEffect* flare =
        CardExtraEffect::AddToCard(*CardConfig::Instance->GlowExtraEffectHookIn, *_resultCard);
    if (isDust)
        flare->PlayGoldFlare({}, done);
    else
        flare->PlayFlareUp({}, done);
    // Only the counters change now. The slot and the card list wait for ClaimReceivedDone, so that
    // the claimed card stays visible during the flare.
    PanelCrafting::Instance->RefreshCounters(true);
    PanelCrafting::Instance->RefreshCardCounts();
}

void CraftingJob::ClaimReceived(VanePackage& reply) {
    const engine::Json told = reply.ResponseJSON["craftaction"]["cj"];
    const auto job = ServerCraftingJob();
    // Written straight into the job and not through ServerCrafting, as ReadJob does it;
    // ClaimReceivedDone passes the job on once the flare is over. An answer without a job confirms
    // the record as it stands.
    if (job && told)
        job->UpdateFromJSON(told);
    else if (job)
        job->Confirm();
    if (!_claimShines) ClaimReceivedDone();  // the claimed card has faded already
}

// Runs when the flare ends, and once more if the answer comes later than that. It must therefore
// bear being called twice for one claim.
void CraftingJob::ClaimReceivedDone() {
    _claimShines = false;
    if (const auto job = ServerCraftingJob()) GameManager::Crafting()->UpdateClientJob(Slot, *job);
    RefreshCards();
    PanelCrafting::Instance->RefreshCards();
}

// ---- skipping ---------------------------------------------------------------------------------------------

bool CraftingJob::AllowSkip() const {
    // Taps on "more" that still wait block the skip, since SendRaises takes them back as soon as
    // the job no longer works.
    return !VanePackage::IsSyncLocked(LockKey()) && !_increaseTargetNumberPackage;
}

void CraftingJob::ClickSkip() {
    const auto job = ServerCraftingJob();
    // The price is the one last shown to the player, not a newly calculated one. It is -1 at
    // first, which ends the method here.
    if (!AllowSkip() || !job || job->Status != JobStatus::Working || _skipCost < 1) return;
    if (GameManager::Campaign()->Gold2 < _skipCost) {
        Offers::Instance().ShowMissingMoney(MoneyType::Gem, _skipCost);
        return;
    }
    _lastUserAction = engine::Clock::UnscaledTime();
    const PackagePointer package = MakeRequest("skip", &CraftingJob::SkipReceived);
    package->AddShownPrice(_skipCost);
    GameManager::Instance->Payments.Send(package, [&] { job->ClientStartSkipping(*package); });
    GameManager::Crafting()->UpdateClientJob(Slot, *job);
    AudioUtil::PlayClip2D(SoundConfig::Instance->SkipGears, 1);
    CurrencyBar::Instance().RefreshCurrencies();
}

void CraftingJob::SkipReceived(VanePackage& reply) {
    ReadJob(reply);
    CurrencyBar::Instance().RefreshCurrencies();
}

// ---- more copies of the same card -------------------------------------------------------------------------

void CraftingJob::ClickAdd() {
    const auto job = ServerCraftingJob();
    if (!job || job->Status != JobStatus::Working || !job->CanIncreaseTargetCardNumber()) return;
    const double now = engine::Clock::UnscaledTime();
    if (!_increaseTargetNumberPackage) {
        // Fixed by the first tap of a batch: at time 100 with 60 seconds left, it is 100 + 60 - 5
        // = 155.
        _latestRaise = now + double{job->JobTimer->Remaining()} - TooLateForMore;
        _increaseTargetNumberPackage = MakeRequest("incr", &CraftingJob::IncreaseReceived);
        GameManager::Instance->Payments.Gather(_increaseTargetNumberPackage);
    }
    // All taps of a batch go into the same package, so that one rollback takes them back together.
    job->IncreaseTargetCardNumber(*_increaseTargetNumberPackage);
    // Each tap starts the pause again, but not past the latest moment. With a limit of 155, a tap
    // at 120 waits 5 seconds and one at 152 only 3. At 0 or less, the routine acts without a
    // pause.
    _addNumberTimer = std::min(PauseOfTaps, static_cast<float>(_latestRaise - now));
    RefreshResultCardExtras();
    RefreshCards();
    RefreshTimers();
    PanelCrafting::Instance->RefreshCounters(true);
    // Runs on when the player leaves the screen, as he has paid.
    if (!_addingNumber.IsRunning()) _addingNumber = engine::StartRoutineFor(*this, DoIncreaseTargetNumber());
}

// Counts the pause down and then calls SendRaises in each frame until the package is sent or taken
// back. The repetition matters while the slot is locked, because SendRaises then leaves the
// package where it is. ClickAdd starts this only if it isn't running, as two routines would count
// down the same timer twice as fast.
engine::Routine CraftingJob::DoIncreaseTargetNumber() {
    while (_increaseTargetNumberPackage) {
        _addNumberTimer -= engine::Clock::UnscaledDelta();
        if (_addNumberTimer <= 0) SendRaises();
        co_await engine::NextFrame();
    }
}

// Waits while another request of this place is under way.
void CraftingJob::SendRaises() {
    // A locked slot keeps the package for a later try. Only after the lock is gone does the test
    // below decide whether there is still time to send it.
    if (!_increaseTargetNumberPackage || VanePackage::IsSyncLocked(LockKey())) return;
    const auto job = ServerCraftingJob();
    if (!job || job->Status != JobStatus::Working || job->JobTimer->Remaining() < TooLateForMore)
        return TakeBackRaises();
    // The field is emptied before sending, so a later tap begins a new batch, and the routine
    // stops if none comes. The request carries the new total of the result card, not the number of
    // taps.
    const PackagePointer package = std::exchange(_increaseTargetNumberPackage, nullptr);
    package->AddValue("newNumber", job->ResultCard->Number);
    GameManager::Instance->Payments.Send(package);
}

void CraftingJob::TakeBackRaises() {
    // Emptied first, so that a call arriving during the rollback finds nothing left to undo.
    // Without waiting taps the method does nothing, which lets error handling and replaced jobs
    // call it without a test.
    const PackagePointer package = std::exchange(_increaseTargetNumberPackage, nullptr);
    if (!package) return;
    package->DoRollback();
    if (const auto job = ServerCraftingJob()) GameManager::Crafting()->RollbackClientJob(Slot, *job);
    RefreshScreen(false);
    RefreshCards();
}

void CraftingJob::IncreaseReceived(VanePackage& reply) {
    ReadJob(reply);
    RefreshCards();
    PanelCrafting::Instance->RefreshCounters(true);
}

// ---- refusals ---------------------------------------------------------------------------------------------

void CraftingJob::CraftingReceivedError(VanePackage& package) {
    TakeBackRaises();  // the taps on "more" were based on the refused order
    VaneConnector::ShowRefusal(package, "Crafting Failed");
    package.DoRollback();
    const auto job = ServerCraftingJob();
    // Follows DoRollback, so that it works on the restored record; the redraw comes last and shows
    // the state before the refused request.
    if (job) GameManager::Crafting()->RollbackClientJob(Slot, *job);
    engine::LogInfo(fmt::format("ROLLBACK skip: {}", job ? job->SkippingStarted : 0));
    RefreshScreen(false);
    RefreshCards();
}
