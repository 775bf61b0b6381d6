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

// Explains each rule in a box when the player first meets it, once for his account. The screen that shows it
// to him registers its trigger, and asks for the next help when a box may cover it.
class Tutorial : public engine::Component {
  public:
    using Trigger = HelpTrigger;
    using Callback = std::function<void()>;
    static engine::Ref<Tutorial> Instance;

    // ---- set in the layout ----
    engine::Ref<::TutorialCardInfo> TutorialCardInfo{};  // for lessons in battles
    bool EnableTutorials = false;                        // off: no help comes by itself

    static void RegisterTrigger(Trigger trigger);
    static bool HasSeenTutorial(Trigger trigger);

    void DoRegisterTrigger(Trigger trigger);
    // The next help, once the one before has been read. Calls back when this one has been read too, or at
    // once when there is none: then it is false.
    bool ShowTutorial(Callback done);
    void ForceShowTutorial(Trigger trigger);  // also if the player has seen it, which it does not count as
    void TutorialShown(Trigger trigger, const Callback& done);
    void RefreshDynamicTutorials();  // the texts that name numbers of the rules, or the player's options

    void OnCreated() override;

  private:
    struct TutorialSection {
        std::string Title{};
        std::vector<std::string> Pages{};  // the first one is shown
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
