#pragma once
#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "state/codes/HelpTrigger.h"

#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

class TutorialCardInfo;

// Explains each rule in a box when the player first meets it, once per account. A screen registers the
// trigger of a rule, and calls ShowTutorial when a box may cover it.
class Tutorial : public engine::Component {
  public:
    using Trigger = HelpTrigger;
    using Callback = std::function<void()>;
    static engine::Ref<Tutorial> Instance;

    // ---- set in the layout ----
    engine::Ref<::TutorialCardInfo> TutorialCardInfo{};  // for lessons in battles
    bool EnableTutorials = false;                        // off: help only shows when the player asks for it

    static void RegisterTrigger(Trigger trigger);
    static bool HasSeenTutorial(Trigger trigger);

    void DoRegisterTrigger(Trigger trigger);
    // Shows the next help that fits the open screen. If another help is open, the next one waits until the
    // player has closed it. `done` is called once the player has read the next help. If no help fits, `done`
    // is called immediately, and the result is false.
    bool ShowTutorial(Callback done);
    void ForceShowTutorial(Trigger trigger);  // also shows a help seen before; does not mark it as seen
    void TutorialShown(Trigger trigger, const Callback& done);
    void RefreshDynamicTutorials();  // rewrites texts that name rules or options

    void OnCreated() override;

  private:
    struct TutorialSection {
        std::string Title{};
        std::vector<std::string> Pages{};  // the box shows the first page
    };
    struct Reading {
        Trigger What = Trigger::NA;
        Callback Read{};
    };
    void Show(Reading next);
    void ShowFirst();
    void EndFirst();

    static std::map<Trigger, TutorialSection> MakeSections();  // TutorialTexts.cpp

    std::map<Trigger, TutorialSection> _tutorials{};
    std::deque<Trigger> _tutorialQueue{};
    std::deque<Reading> _readings{};  // the first one is on the screen
};
