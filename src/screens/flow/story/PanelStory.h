#pragma once
#include "gui/screens/GUIScreen.h"

#include <functional>
#include <string>
#include <vector>

class StoryTextSequence;
class UIFader;

// What the player is told before his first battle. Then it goes on with FinalCallback, or back where it has
// none; a player who leaves early only goes back.
class PanelStory : public GUIScreen {
  public:
    using Callback = std::function<void()>;
    static engine::Ref<PanelStory> Instance;
    static const std::vector<std::string> Lines;

    engine::Ref<StoryTextSequence> TextSequence{};
    engine::Ref<UIFader> BlackBack{};
    engine::Ref<engine::Animator> BackFlagAnimator{};

    Callback FinalCallback{};  // set before each show

    void OnAwake() override;
    void OnShow(bool wasVisible) override;
    void OnHidePre() override;

  private:
    void StartStory();
    void LastLineStarted();
    void StoryDone();
    void GoOn();
    void ShowFlag(bool show);
};
