#pragma once
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/data/EnumNames.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class GUIFollowTarget;
class GUIScreen;

// Leads a new player through a screen, after or in battles that carry its tag. It has no fixed order: after
// each change it looks at the screen and points to what the player can do next. Its object lies beside the
// screen's content and is active while it leads.
//
// In the late step of a frame DoRefresh sets _newState. In the next frame the old hints are hidden, and
// ShowState shows those of the new state. To show the same state again, call ShowAnew.
//
// Notes and signs only explain: show them with ShowHint. Pointers ask for a tap: show them with Ask, which
// hides them whenever the tap would do something else.
class TutorialController : public engine::Component {
  public:
    using Part = engine::Ref<engine::Object>;
    using Hint = engine::Ref<GUIFollowTarget>;  // a pointer or a note; authored inactive
    using Tutorials = std::vector<TutorialController*>;

    // ---- set in the layout ----
    std::string Index{};                   // the battle's tag
    engine::Ref<GUIScreen> UseOnScreen{};  // the tutorial runs only while this screen shows; none: never

    // The tutorials that would be active if the screen were shown now; none for a screen without tutorials.
    static std::optional<Tutorials> GetTutorialsToActivateOnScreen(const GUIScreen& screen);

    // All active pointers and notes, except those of TutorialCardInfo. Spare pointers without room are
    // listed, too, though they are out of sight.
    static std::vector<engine::Object*> GetShownHints();

    // The player has tapped this note. It stays away until a tutorial begins again.
    static void PutAway(engine::Object& note);

    void TryActivate();
    void Deactivate(bool wasVisible);
    void Refresh() { _refreshThisFrame = true; }
    void Close() { HideAll(); }

    // `now`: true while the screen opens; false when asked in advance, before it opens.
    virtual bool CanActivate(bool /*now*/) const { return false; }
    virtual void DoActivate() {}
    virtual void DoDeactivate() {}
    virtual void DoRefresh() {}
    virtual void HideAll();  // hides all hints that ShowHint has shown

    void OnStarted() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDestroyed() override;

  protected:
    // A value of the tutorial's own enumeration, where 0 shows nothing.
    class AnyState {
      public:
        AnyState() = default;
        template <engine::NamedEnum Enum>
        AnyState(Enum value) : _value(static_cast<int>(value)), _name(engine::EnumName(value)) {}
        template <engine::NamedEnum Enum>
        Enum As() const {
            return static_cast<Enum>(_value);
        }
        const std::string& Name() const { return _name; }
        bool operator==(const AnyState& other) const { return _value == other._value; }
        bool operator>(const AnyState& other) const { return _value > other._value; }

      private:
        int _value = 0;
        std::string _name = "None";
    };

    bool IsToRefresh() const { return _refreshThisFrame; }
    void ShowAnew() { _showsAnew = true; }  // the state is the same, but its target has changed
    virtual void ShowState() {}
    // the tutorial's name in the statistics on new players' first steps; empty: not counted there
    virtual std::string_view ProgressName() const { return {}; }

    void ShowHint(engine::Object& hint, const std::string& text = {});  // shows it at its authored place
    // Shows the hint over a widget or a thing on the board. Does nothing if `over` is null or destroyed.
    void ShowHint(const Hint& hint, const Part& over, const std::string& text = {});

    // What a pointer says now: none while no tap on its target does what it asks for. An empty text stands
    // for the authored one.
    using Words = std::function<std::optional<std::string>()>;
    void Ask(const Hint& pointer, const Part& over, Words words);
    // Asks for a tap on a button, or on a card that can be tapped. `over` may be a part of it.
    void AskForButton(const Hint& pointer, const Part& over, const std::string& text = {});
    // For a pointer whose words also name something else than the tap on its target.
    static void OfferChoice(const Hint& pointer);
    static bool TakesTaps(const engine::Object& widget);
    void Withdraw(const Hint& pointer);

    AnyState _currentState{};  // the state whose hints are shown
    AnyState _newState{};      // the state that DoRefresh found last

  private:
    struct Request {
        Hint Pointer{};
        Words Says{};
    };
    void Renew(const Request& request) const;
    // True while another tutorial of this screen, authored before this one, asks for a tap: the player sees
    // one pointer at a time.
    bool GivesWay() const;
    void LogProgress();

    static std::map<const GUIScreen*, Tutorials> _tutorialsByScreen;
    static std::vector<Part> _putAway;

    bool _refreshThisFrame = false, _showsAnew = false;
    AnyState _maxState{};
    std::vector<Part> _shownHints{};
    std::vector<Request> _requests{};
};
