#pragma once
#include "gui/screens/GUIScreen.h"
#include "screens/flow/story/StoryActor.h"

#include <functional>
#include <string>
#include <vector>

class ModelDisplay;
class StoryTextSequence;
class UIFader;

// The story before the first battle. After the last line it calls FinalCallback, or goes back without one; a
// player who leaves early only goes back.
class PanelStory : public GUIScreen {
  public:
    using Callback = std::function<void()>;
    static engine::Ref<PanelStory> Instance;
    static const std::vector<std::string> Lines;

    engine::Ref<StoryTextSequence> TextSequence{};
    engine::Ref<UIFader> BlackBack{};
    engine::Ref<engine::Animator> BackFlagAnimator{};
    std::vector<engine::Ref<engine::Animator>> Pictures{};  // get the number of the shown line as parameter
                                                            // "Line"; it is 0 before the first
    std::vector<StoryActor> Actors{};

    Callback FinalCallback{};  // cleared whenever the story closes

    void OnAwake() override;
    void OnShow(bool wasVisible) override;
    void OnHidePre() override;
    void OnLateFrame() override;

  private:
    void StartStory();
    void ShowLine(int line);
    void CallActors();
    void Enter(const StoryActor& actor, ModelDisplay& display) const;
    void LastLineStarted();
    void StoryDone();
    void GoOn();
    void ShowFlag(bool show);

    int _line = 0;
    std::vector<engine::Ref<ModelDisplay>> _models{};  // one for each actor
};
