#include "screens/flow/story/PanelStory.h"

#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "foundation/sound/MusicManager.h"
#include "gui/elements/UIFader.h"
#include "gui/screens/GUIRoot.h"
#include "screens/flow/story/StoryTextSequence.h"

#include <utility>

AUTHORED(PanelStory, GUIScreen, TextSequence, BlackBack, BackFlagAnimator);

engine::Ref<PanelStory> PanelStory::Instance;

const std::vector<std::string> PanelStory::Lines{
    "Whatever stands in the Book of Underquill is there: the road, the well, your uncle.",
    "The Book is old, so the steward is making a fair copy. He leaves out whatever would spoil the page.",
    "One morning there was a goblin at the toll gate, with a list and a new price.",
    "\"Two coins for the road. Or your name.\"",
    "\"I am the guard. Eleven years, and nobody has paid me yet.\""};

void PanelStory::OnAwake() {
    if (engine::BecomeInstance(*this)) ShowFlag(false);
}

void PanelStory::ShowFlag(bool show) { BackFlagAnimator->Host().SetActive(show); }

void PanelStory::OnShow(bool) {
    BlackBack->SetOpacity(0);
    TextSequence->CallbackLastLineStarted = [this] { LastLineStarted(); };
    TextSequence->CallbackDone = [this] { StoryDone(); };
    ShowFlag(true);
    BackFlagAnimator->SetTrigger("Show");
    CallLater(3, &PanelStory::StartStory);
}

void PanelStory::StartStory() { TextSequence->Init(Lines); }

void PanelStory::LastLineStarted() {
    BlackBack->Fade(3, 4, 0, 1, true, [this] {
        if (IsActive() && MusicManager::Instance) MusicManager::Instance->FadeOut(4);
    });
}

void PanelStory::StoryDone() { CallLater(1, &PanelStory::GoOn); }

void PanelStory::GoOn() {
    ShowFlag(false);
    const Callback next = std::exchange(FinalCallback, nullptr);
    if (!next) return ClickBack();
    ::GUIRoot::Instance->SetSceneToBlack();
    next();
}

// Left early, it must not begin a battle afterwards.
void PanelStory::OnHidePre() {
    CancelCalls();
    FinalCallback = nullptr;
    TextSequence->Stop();
}
