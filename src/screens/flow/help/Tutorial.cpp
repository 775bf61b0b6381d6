/*
 * Queues helps as the game triggers them and shows them one at a time in a message box.
 * RegisterTrigger only adds to _tutorialQueue; ShowTutorial later picks one that suits the moment
 * and passes it to Show. From there _readings holds the open help at its front and those waiting
 * behind it, and EndFirst moves on when the box is closed. A help from the queue is marked as seen
 * only after it has been read.
 */
#include "screens/flow/help/Tutorial.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "engine/core/Surely.h"
#include "gui/boxes/MessageBoxInfo.h"
#include "net/reporting/ErrorReporter.h"
#include "screens/battle/panel/PanelInGame.h"
#include "screens/campaign/PanelStoreParent.h"
#include "screens/flow/tutorials/TutorialCardInfo.h"
#include "screens/social/clan/PanelClan.h"
#include "state/campaign/ServerCampaign.h"
#include "state/campaign/ServerDeck.h"
#include "state/hub/GameManager.h"
#include "state/player/GameUserData.h"

#include <algorithm>
#include <set>
#include <utility>

AUTHORED(Tutorial, Component, TutorialCardInfo, EnableTutorials);

engine::Ref<Tutorial> Tutorial::Instance;

void Tutorial::OnCreated() {
    // Sections are built only for the component that becomes the instance.
    if (engine::BecomeInstance(*this)) _tutorials = MakeSections();
}

namespace {

// Whether this is help on decks, which waits while the player is in a battle, the shop or the clan.
bool IsOfParties(HelpTrigger trigger) {
    using enum HelpTrigger;
    static const std::set OfParties{Cards, Cards0, Classes, DeckSize, Equipment, Equipment0};
    return OfParties.contains(trigger);
}

bool IsElsewhere() {
    const GUIScreen* screen = GUIScreen::CurrentActiveScreen();  // may be a page of the shop or the clan
    return (PanelInGame::Instance && PanelInGame::Instance->IsVisible()) ||
           (screen && (screen->Host().GetAbove<PanelStoreParent>() || screen->Host().GetAbove<PanelClan>()));
}

// Whether the help has become needless: a hero already wears both items.
bool IsDone(HelpTrigger trigger) {
    const auto campaign = Quillvane::GameManager::Campaign();
    // Applies to this one trigger; without a campaign nothing can be judged, so the help stays.
    if (trigger != HelpTrigger::Equipment || !campaign) return false;
    return std::ranges::any_of(campaign->Decks, [](const auto& deck) {
        for (int slot = 0; slot < ServerDeck::HeroSlots; ++slot)
            if (deck.second->GetHeroEquipmentID(slot, 0) > 0 && deck.second->GetHeroEquipmentID(slot, 1) > 0)
                return true;
        return false;
    });
}

}  // namespace

// ---- triggers ---------------------------------------------------------------------------------------------

void Tutorial::RegisterTrigger(Trigger trigger) {
    // Can be called at any time, even before an instance exists, in which case the trigger is
    // lost.
    if (Instance && trigger != Trigger::NA) Instance->DoRegisterTrigger(trigger);
}

bool Tutorial::HasSeenTutorial(Trigger trigger) {
    return GameUserData::Instance && GameUserData::Instance->HasSeendTutorialBefore(trigger);
}

void Tutorial::DoRegisterTrigger(Trigger trigger) {
    // An open help has left the queue but isn't marked as seen yet, so it must be looked for
    // separately or it could be queued twice.
    const bool isOpen = std::ranges::find(_readings, trigger, &Reading::What) != _readings.end();
    const bool isQueued = std::ranges::find(_tutorialQueue, trigger) != _tutorialQueue.end();
    if (!EnableTutorials || !_tutorials.contains(trigger) || isQueued || isOpen || HasSeenTutorial(trigger))
        return;
    _tutorialQueue.push_back(trigger);
}

// ---- showing the helps, one after the other ---------------------------------------------------------------

bool Tutorial::ShowTutorial(Callback done) {
    std::erase_if(_tutorialQueue, IsDone);
    const bool isElsewhere = IsElsewhere();
    // Takes the oldest help that fits. Those on decks are passed over while the player is
    // elsewhere, but keep their place in the queue.
    const auto next = std::ranges::find_if(
        _tutorialQueue, [&](Trigger trigger) { return !isElsewhere || !IsOfParties(trigger); });
    if (next == _tutorialQueue.end()) {
        // With nothing to show, done runs at once, so the caller's next step follows in either
        // case.
        if (done) done();
        return false;
    }
    const Trigger trigger = *next;
    _tutorialQueue.erase(next);
    ErrorReporter::SendLogAction("tut", "show", {{"trig", engine::EnumName(trigger)}});
    Show({trigger, [this, trigger, done = std::move(done)] { TutorialShown(trigger, done); }});
    return true;
}

// Goes round the queue and the test for seen helps, and with no callback it doesn't mark the help
// as seen.
void Tutorial::ForceShowTutorial(Trigger trigger) { Show({trigger, {}}); }

void Tutorial::TutorialShown(Trigger trigger, const Callback& done) {
    // Marked before done runs, since done may well ask for the next help.
    if (GameUserData::Instance) GameUserData::Instance->SetTutorialSeen(trigger);
    if (done) done();
}

void Tutorial::Show(Reading next) {
    _readings.push_back(std::move(next));
    // A longer list means that a box is already open, and EndFirst will come to this one.
    if (_readings.size() == 1) ShowFirst();
}

void Tutorial::ShowFirst() {
    RefreshDynamicTutorials();
    const TutorialSection& section = _tutorials.at(_readings.front().What);
    MessageBoxInfo::Instance->Show(section.Title, section.Pages.front(),
                                   engine::Surely(*this, [this] { EndFirst(); }));
}

void Tutorial::EndFirst() {
    // The finished help stays at the front while its callback runs. If that calls Show, the new
    // one is therefore queued behind it, and is opened once, by the last line here.
    const Callback read = _readings.front().Read;
    engine::Guard("what follows a help", [&] {
        if (read) read();
    });
    _readings.pop_front();
    if (!_readings.empty()) ShowFirst();
}
