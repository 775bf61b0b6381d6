/*
 * Runs the workshop screen: it picks the mode, finds a free place for tapped cards, slides the row
 * of places aside, and keeps the dust counter and the working sound up to date. ClickMainType sets
 * `_currentType`, and from then on that mode decides which cards are offered and what a tap on one
 * does. A tap goes through SwitchToFirstEmptyJob, which sets CurrentJob and moves the container;
 * if no place is free, CurrentJob stays as it was. OnShow resets the mode, so a choice made before
 * Show has to wait in a flag until OnShow's end.
 */
#include "screens/collection/PanelCrafting.h"

#include "cards/filter/ScrollListFilter.h"
#include "cards/widget/GUICard.h"
#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/core/RectTransform.h"
#include "engine/core/Screen.h"
#include "engine/core/Tween.h"
#include "engine/ui/Label.h"
#include "foundation/look/EffectConfig.h"
#include "foundation/sound/AudioUtil.h"
#include "foundation/sound/SoundConfig.h"
#include "gui/boxes/MessageBox.h"
#include "gui/counters/GUICounter.h"
#include "gui/lists/ScrollInfinite.h"
#include "gui/models/ModelDisplay.h"
#include "gui/models/ModelDisplayer.h"
#include "gui/screens/GUIRoot.h"
#include "gui/text/TextTemplate.h"
#include "screens/collection/CraftingJob.h"
#include "screens/collection/MarkerCardType.h"
#include "state/campaign/ServerCampaign.h"
#include "state/crafting/ServerCrafting.h"
#include "state/crafting/ServerRecipes.h"
#include "state/hub/GameManager.h"

#include <algorithm>
#include <cmath>
#include <set>

AUTHORED(PanelCrafting, GUIScreen, TitleLabel, LabelMessage, WorkingSound, ScreenMainSelect, ScreenSubSelect,
         ScreenCardList, CardList, CraftingJobsContainer, CraftingJobs, CreateTypeSelect,
         ButtonDismantleSelectAuto, CounterDust, ShowPotions, ClickMainType, ClickSubType,
         ClickCraftType_Upgrade, ClickCraftSubType_Ability, ClickCraftSubType_Potion, ClickCraftSubType_Gear,
         ClickCraftSubType_Misc, ClickDismantleSelectAuto);

using Quillvane::GameManager;

engine::Ref<PanelCrafting> PanelCrafting::Instance;

namespace {

using CardType = ServerCard::CardType;
// ClickMainType switches each type button on or off by these two sets. Consumables and quest
// resources can be made but not dismantled, so their buttons vanish in that mode.
const std::set<CardType> _cardTypesCraft{CardType::Ability, CardType::Consumable, CardType::EquipmentWeapon,
                                         CardType::EquipmentArmor, CardType::ResourceQuest};
const std::set<CardType> _cardTypesDismantle{CardType::Ability, CardType::EquipmentWeapon,
                                             CardType::EquipmentArmor};

constexpr float SlotInMiddle = 490;  // the container's x that centres one of two places
constexpr float WidthOfChatTab = 68;
constexpr float SlideToSlot = 1.3F, SlideBack = 1;
constexpr float CountDelay = 0.6F, CountSoundDelay = 0.3F;
// A rise of 1 to 49 gets the small glow, 50 to 250 the middle one, and 251 or more the large one.
constexpr int SmallRise = 49, LargeRise = 251;
constexpr float WorkVolume = 0.5F, WorkFade = 2;

}  // namespace

void PanelCrafting::OnAwake() { engine::BecomeInstance(*this); }

void PanelCrafting::OnStart() {
    // Both handlers read `_currentType` when they are called, so a change of mode needs no new
    // handlers.
    CardList->RefreshItemHandler = [this](ListItem& item) { UpdateCardInfo(item); };
    CardList->ScrollListItemClicked.Add(this, [this](ListItem& item) { ClickCard(item); });
    CardList->AdjustItemFunction = &GUICard::Adjust_LongList;
    Filter().OnShowStateChanged.Add(this, &PanelCrafting::RefreshTitle);
    Filter().OnFilterChanged.Add(this, &PanelCrafting::RefreshCraftJobsOnFilterChange);
    ScreenCardList->OnHideScreen.Add(this, [this](bool) { OnHideCardScreen(); });
}

// ---- opening and closing ----------------------------------------------------------------------------------

void PanelCrafting::ShowPotions() {
    GUIScreen* current = CurrentActiveScreen();
    // If the active screen already lies below this panel, the workshop is open and needs no second
    // OnShow; the way back then stays as it is.
    if (current && current->IsBelow(*this)) return OpenPotions();
    _opensWithPotions = true;  // OnShow resets the mode, so it is chosen after that
    _openedFrom = current;
    Show();
}

// Does what three taps would do, in the same order. The mode must come first, because
// ClickCraftSubType_Potion offers nothing unless it is Craft. The category is stored so that
// UpdateCardList can build the same list again.
void PanelCrafting::OpenPotions() {
    ClickMainType(static_cast<int>(JobType::Craft));
    ClickSubType("consumable");
    ClickCraftSubType_Potion();
}

void PanelCrafting::OnShow(bool) {
    _currentType = JobType::None;
    CanCraftMultipleType = false;
    // The sound starts silent and plays on without a stop; RefreshAudio only fades its volume.
    WorkingSound->Volume = 0;
    WorkingSound->Play();
    LabelMessage->Host().SetActive(false);
    for (const auto& job : CraftingJobs) job->OnShow();
    CounterDust->SetValue(GameManager::Campaign()->GetCardCount(GameManager::Recipes()->BaseCardAbility));
    Filter().ShowFilter(false);
    OfferSpares(false);
    RefreshTitle();
    // A slide still running from the last visit would overwrite the position set on the next line,
    // so it is stopped first.
    engine::Tweens::Stop(Host(), "jobs");
    MoveCraftJobContainer(0);
    OnTimerEachSecond();
    // The flag is read and cleared in one step, so the next ordinary opening starts at the main
    // choice again.
    if (!std::exchange(_opensWithPotions, false)) return;
    OpenPotions();
    ScreenCardList->BackTo = std::exchange(_openedFrom, nullptr);
}

void PanelCrafting::OnHide(bool) {
    if (ModelDisplayer::Instance) ModelDisplayer::Instance->Disable(this);
}

void PanelCrafting::OnChildShow(GUIScreen& child) {
    // ClickCraftSubType_Potion sets this flag. It holds until the main choice shows again or the
    // whole panel is reopened.
    if (ScreenMainSelect == &child) CanCraftMultipleType = false;
}

// The player may have used up listed cards on another device.
void PanelCrafting::OnNews() {
    RefreshCards();
    // With false the counter still takes the new value, but no sound or glow plays.
    RefreshCounters(false);
    RefreshCardCounts();
}

void PanelCrafting::OnTimerEachSecond() {
    for (const auto& job : CraftingJobs) job->RefreshTimers();
}

// Called when the card list has faded out: by then the player may have opened one again.
void PanelCrafting::OnHideCardScreen() {
    const GUIScreen* current = CurrentActiveScreen();
    if (!(ScreenCardList == current)) LabelMessage->Host().SetActive(false);
    OfferSpares(false);
    Filter().ShowFilter(false);
    RefreshCraftJobs();
    // The type choice and the card list both depend on the mode, so it is dropped only when
    // neither of them is the active screen.
    if (!(ScreenSubSelect == current) && !(ScreenCardList == current)) _currentType = JobType::None;
    SlideJobs(0, SlideBack);
}

void PanelCrafting::RefreshTitle() {
    // The ribbon gives way to the class buttons: it shows only while they are hidden.
    if (TitleLabel) TitleLabel->Host().Parent()->SetActive(!Filter().ClassFilterButtonBox->IsActive());
}

// ---- what the player wants to do --------------------------------------------------------------------------

void PanelCrafting::ClickMainType(int type) {
    OfferSpares(false);
    _currentType = static_cast<JobType>(type);
    // Upgrading has no card types to choose from, so it skips ScreenSubSelect and goes straight to
    // its list. `type` has to be the number of a JobType.
    if (_currentType != JobType::Craft && _currentType != JobType::Dismantle) return ClickCraftType_Upgrade();
    const bool crafts = _currentType == JobType::Craft;
    const std::set<CardType>& types = crafts ? _cardTypesCraft : _cardTypesDismantle;
    // A button hidden for one mode has to be found again for the next, so the search covers all
    // parts.
    for (MarkerCardType* marker : CreateTypeSelect->GetAllBelow<MarkerCardType>(engine::Parts::All)) {
        marker->Host().SetActive(types.contains(marker->CardType));
        for (TextTemplate* caption : marker->Host().GetAllBelow<TextTemplate>(engine::Parts::All))
            caption->ApplySingle(crafts ? "Create" : "Dismantle");
    }
    ScreenSubSelect->Show();
}

// The place learns its type before it picks the cards. RefreshCards then counts what is left and
// hides the button once no spare copy remains.
void PanelCrafting::ClickDismantleSelectAuto() {
    if (!SwitchToFirstEmptyJob()) return;
    CurrentJob->SetCraftType(_currentType);
    CurrentJob->DismantleSelectAuto();
    RefreshCards();
}

// ---- the jobs ---------------------------------------------------------------------------------------------

void PanelCrafting::CraftTypeChanged() {
    for (const auto& job : CraftingJobs) job->RefreshOnMainScreenChange();
}

void PanelCrafting::RefreshCraftJobs() {
    for (const auto& job : CraftingJobs) {
        // A working place is left alone. One without a record, or with a record in any other
        // state, goes through OnShow again.
        const auto record = job->ServerCraftingJob();
        if (!record || record->Status != ServerCraftingJob::JobStatus::Working) job->OnShow();
    }
}

void PanelCrafting::RefreshCraftJobsOnFilterChange() {
    // While dismantling, a new filter leaves the places as they are.
    if (_currentType != JobType::Dismantle) RefreshCraftJobs();
}

bool PanelCrafting::SwitchToFirstEmptyJob() {
    const auto free = std::ranges::find_if(CraftingJobs, [](const auto& job) { return job->IsFree(); });
    // No free place and no record for place 0 means that the jobs have not arrived yet, not that
    // the workshop is full. So the jobs are requested again, and the player is asked to wait.
    if (free == CraftingJobs.end() && !GameManager::Crafting()->JobIn(0)) {
        GameManager::Crafting()->RefreshCrafting();
        GUIRoot::Instance->ShowConnectionError("The workshop has not answered yet. One moment...");
        return false;
    }
    if (free == CraftingJobs.end()) {
        // One finished job is enough to change the advice: the player can then free a place
        // himself instead of waiting.
        const bool isOneDone = std::ranges::any_of(GameManager::Crafting()->Jobs, [](const auto& job) {
            return job.second->Status == ServerCraftingJob::JobStatus::Done;
        });
        MessageBox::Instance->Show(
            "Workshop Busy",
            isOneDone ? "All places are in use. Claim a finished job to free one."
                      : "All places are in use until a job is finished.\nHold a card to see what it needs.",
            true);
        return false;
    }
    CurrentJob = *free;
    const float way = std::min(SlotInMiddle, RoomBesideJobs());
    // The first place lies on the left, so the row moves right to bring it to the middle; for any
    // other place it moves left.
    SlideJobs(free == CraftingJobs.begin() ? way : -way, SlideToSlot);
    return true;
}

// On a narrow screen the places move less, so that the outer ones stay visible beside the chat's tab.
float PanelCrafting::RoomBesideJobs() const {
    float end = 0;
    for (const auto& job : CraftingJobs) {
        const engine::RectTransform& place = *job->Host().Rect();
        end = std::max(end, std::abs(place.LocalPosition().x) + place.Size().x / 2);
    }
    const float half = engine::Screen::Size().x / 2 - WidthOfChatTab * Host().Transform().Scale().x;
    // The division turns screen units into the container's own units, in which `end` was measured.
    return std::max(0.F, half / CraftingJobsContainer->Transform().Scale().x - end);
}

// While a place is still free the row stays aside, ready for the next card.
void PanelCrafting::ShowJobs() {
    if (std::ranges::none_of(CraftingJobs, [](const auto& job) { return job->IsFree(); }))
        SlideJobs(0, SlideBack);
}

void PanelCrafting::SlideJobs(float x, float seconds) {
    // The slide starts from where the container is now, so one that begins during another doesn't
    // jump. ElasticOut swings past `x` before it settles there.
    engine::Tweens::Value(*this, "jobs", CraftingJobsContainer->Transform().LocalPosition().x, x, seconds,
                          [this](float step) { MoveCraftJobContainer(step); },
                          {.Curve = engine::Ease::ElasticOut});
}

void PanelCrafting::MoveCraftJobContainer(float x) {
    CraftingJobsContainer->Transform().SetLocalPosition({x, 0, 0});
}

// ---- dust and noise ---------------------------------------------------------------------------------------

void PanelCrafting::RefreshCounters(bool animate) {
    const int32_t dust = GameManager::Campaign()->GetCardCount(GameManager::Recipes()->BaseCardAbility);
    const int rise = CounterDust->UpdateValue(dust, CountDelay);
    // The counter has been updated by now; a loss, no change or a quiet refresh ends here.
    if (rise <= 0 || !animate) return;
    engine::LogInfo("DUST: " + std::to_string(rise));
    AudioUtil::PlayClipAt(SoundConfig::Instance->CounterDustUp, {0, 0, 0}, 1, CountSoundDelay);
    const EffectConfig& effects = *EffectConfig::Instance;
    const engine::Ref<engine::Object>& glow = rise <= SmallRise   ? effects.CounterGlowSmall
                                              : rise >= LargeRise ? effects.CounterGlowLarge
                                                                  : effects.CounterGlow;
    if (!glow || !ModelDisplayer::Instance) return;
    ModelDisplay& shown = ModelDisplayer::Instance->AddObject(*glow, CounterDust->Host(), true, false);
    // CurrentJob is none until cards have gone to a place; the glow then shows without being
    // turned towards a result card.
    if (CurrentJob)
        shown.SetLookAtScreenPoint(glm::vec2(CurrentJob->AnchorResultCard->Transform().Position()));
}

// Fades from the present volume to 0.5 if at least one job is working, however many there are, and
// to 0 otherwise.
void PanelCrafting::RefreshAudio() {
    const bool works = std::ranges::any_of(GameManager::Crafting()->Jobs, [](const auto& job) {
        return job.second->Status == ServerCraftingJob::JobStatus::Working;
    });
    WorkingSound->Pitch = 1;
    engine::Tweens::Value(*this, "noise", WorkingSound->Volume, works ? WorkVolume : 0, WorkFade,
                          [this](float volume) { WorkingSound->Volume = volume; });
}
