/*
 * Plays the opening story: lines of text, with pictures and figures that follow them. OnShow sets
 * the callbacks of the text sequence before StartStory hands it the lines. The shared state is
 * _line: ShowLine passes it to the picture animators, and OnLateFrame compares it with each
 * actor's range to show or hide him. After the last line the screen fades, and GoOn runs
 * FinalCallback or goes back.
 */
#include "screens/flow/story/PanelStory.h"

#include "battle/figures/animators/HeroAnimator.h"
#include "engine/authored/Registry.h"
#include "engine/core/OneOnly.h"
#include "foundation/sound/MusicManager.h"
#include "gui/elements/UIFader.h"
#include "gui/models/ModelDisplay.h"
#include "gui/models/ModelDisplayer.h"
#include "gui/screens/GUIRoot.h"
#include "screens/flow/story/StoryTextSequence.h"

#include <cmath>
#include <utility>

AUTHORED_RECORD(StoryActor, Place, Model, Size, Turn, RunsFrom, FirstLine, LastLine);
AUTHORED(PanelStory, GUIScreen, TextSequence, BlackBack, BackFlagAnimator, Pictures, Actors);

engine::Ref<PanelStory> PanelStory::Instance;

const std::vector<std::string> PanelStory::Lines{
    "Whatever stands in the Book of Underquill is there: the road, the well, your uncle.",
    "Lord Fairhand, its steward, is making a fair copy. He leaves out whatever would spoil the page.",
    "One morning there was a goblin at the toll gate, with a list and a new price.",
    "\"Two coins for the road. Or your name.\"",
    "\"I am the guard. Eleven years, and nobody has paid me yet.\""};

void PanelStory::OnAwake() {
    if (engine::BecomeInstance(*this)) ShowFlag(false);
}

void PanelStory::ShowFlag(bool show) { BackFlagAnimator->Host().SetActive(show); }

void PanelStory::OnShow(bool) {
    BlackBack->SetOpacity(0);
    TextSequence->CallbackLineStarted = [this] { ShowLine(_line + 1); };
    TextSequence->CallbackLastLineStarted = [this] { LastLineStarted(); };
    TextSequence->CallbackDone = [this] { StoryDone(); };
    ShowFlag(true);
    BackFlagAnimator->SetTrigger("Show");
    CallActors();
    ShowLine(0);
    CallLater(3, &PanelStory::StartStory);
}

void PanelStory::StartStory() { TextSequence->Init(Lines); }

// ---- pictures and figures ---------------------------------------------------------------------------------

void PanelStory::ShowLine(int line) {
    _line = line;
    for (const engine::Ref<engine::Animator>& picture : Pictures) picture->SetInt("Line", line);
}

void PanelStory::CallActors() {
    _models.clear();
    if (!ModelDisplayer::Instance) return;
    // Adds one display for each actor, in the same order, because OnLateFrame finds the actor of
    // _models[i] at Actors[i].
    for (const StoryActor& actor : Actors) {
        ModelDisplay& display = ModelDisplayer::Instance->AddHeroModel(actor.Model, *actor.Place);
        const float turn = glm::radians(actor.Turn);
        // Turn is in degrees. 0 looks along negative z and 90 along positive x, to a point at the
        // distance DistToCam.
        display.LookAt = display.Host().Transform().Position() +
                         glm::vec3(std::sin(turn), 0, -std::cos(turn)) * display.DistToCam;
        display.Show(false);
        _models.emplace_back(display);
    }
}

void PanelStory::Enter(const StoryActor& actor, ModelDisplay& display) const {
    if (actor.RunsFrom <= 0 || !display.Model) return;
    engine::Transform& model = display.Model->Transform();
    const glm::vec3 place = model.Position();
    // The figure starts beside his place and runs back to it: with RunsFrom 3 he begins 3 units
    // further along x.
    model.SetPosition(place + glm::vec3(actor.RunsFrom, 0, 0));
    // The picture may have moved before the actor arrives.
    const auto stand = [who = engine::Ref(*display.Model)] {
        if (who) who->Transform().SetLocalPosition({0, 0, 0});
    };
    if (auto* animator = display.Model->GetBelow<HeroAnimator>()) animator->Move({place}, stand);
}

// Keeps each actor at the size of his place, which moves with the picture, and shows him only from FirstLine
// to LastLine.
void PanelStory::OnLateFrame() {
    for (size_t i = 0; i < _models.size(); ++i) {
        if (!_models[i]) continue;
        const StoryActor& actor = Actors[i];
        // Dividing by the screen's own scale takes it out of the result: Size 2, a place scaled
        // 0.5 and a screen scaled 0.25 give 2 * 0.5 / 0.25 = 4.
        _models[i]->Host().Transform().SetLocalScale(actor.Size * actor.Place->Transform().Scale().x /
                                                     Host().Transform().Scale().x);
        const bool isThere = _line >= actor.FirstLine && _line <= actor.LastLine;
        const bool comes = isThere && !_models[i]->Host().IsActive();
        _models[i]->Show(isThere);
        if (comes) Enter(actor, *_models[i]);
    }
}

// ---- the end of the story ---------------------------------------------------------------------------------

void PanelStory::LastLineStarted() {
    BlackBack->Fade(3, 4, 0, 1, true, [this] {
        // Tested when the callback runs, so the music is left alone if the player has gone by
        // then.
        if (IsActive() && MusicManager::Instance) MusicManager::Instance->FadeOut(4);
    });
}

void PanelStory::StoryDone() { CallLater(1, &PanelStory::GoOn); }

void PanelStory::GoOn() {
    ShowFlag(false);
    // Takes the callback out of the member before anything else happens, so it can't run twice,
    // and clearing FinalCallback on hide doesn't affect this copy.
    const Callback next = std::exchange(FinalCallback, nullptr);
    if (!next) return ClickBack();
    ::GUIRoot::Instance->SetSceneToBlack();
    next();
}

// If the player leaves the story early, FinalCallback must not begin the battle.
void PanelStory::OnHidePre() {
    FinalCallback = nullptr;
    TextSequence->Stop();
    // Dropping the references stops OnLateFrame from scaling or showing the displays after they
    // are disabled.
    _models.clear();
    if (ModelDisplayer::Instance) ModelDisplayer::Instance->Disable(this);
}
