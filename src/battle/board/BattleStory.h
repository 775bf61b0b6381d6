#pragma once
#include "engine/core/Object.h"
#include "engine/core/Upward.h"
#include "engine/data/Json.h"

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

// Shows the story of a battle. Without a screen, each part is over in the next frame, and a question gets its
// first open answer.
class BattleStory : public engine::Upward<BattleStory> {
  public:
    using Callback = std::function<void()>;
    using Choice = std::function<void(int32_t option)>;

    virtual ~BattleStory() = default;

    // ---- over the board ----
    struct Bubble {
        engine::Ref<engine::Object> Speaker{};
        std::string Text{};
        std::string Style{};  // empty: the usual style
        float Seconds = 0;    // of game time; 0: until it is cleared
    };
    virtual void ShowBubble(const Bubble&) {}
    static float SecondsToRead(std::string_view text);  // time to find the speaker and read the text
    virtual void ClearBubbles(bool /*force*/) {}        // force: also bubbles whose time still runs
    virtual bool IsSpeaking(const engine::Object& /*speaker*/) const { return false; }

    // ---- over the screen ----
    virtual void ShowTextBox(const std::string& /*text*/) {}  // adds a text box to those that show
    virtual void ClearTextBox() {}
    struct Note {
        std::string Title{};
        std::vector<std::string> Pages{};
        std::string Style{}, Align{};
    };
    virtual void ShowNote(const Note&, Callback closed);
    virtual void HideNote() {}
    virtual void ShowTimer(const std::string& /*title*/, const std::string& /*text*/, float /*seconds*/) {}
    virtual void HideTimer() {}

    // ---- the black screen ----
    // Fades to black; after `seconds` or a tap the black fades away, and `done` is called. Below 0 seconds it
    // calls `done` once all is black, and stays black.
    virtual void ShowBlack(float seconds, const std::string& text, Callback done);
    virtual void ShowBlackInstant() { _black = true; }
    virtual void HideBlack() { _black = false; }
    virtual bool IsBlack() const { return _black; }  // true even while the black fades

    // ---- questions; `options` is the server's list ----
    virtual void ShowDialogue(const std::string& lastText, const engine::Json& options, int32_t forcedOption,
                              Choice chosen);
    virtual void ShowHeading(const std::string& /*heading*/) {}  // shows a heading above the open question
    virtual void ShowDialogueInitiate(const engine::Json& options, Choice chosen);
    virtual void ShowDialogueNextLevel(const engine::Json& options, Choice chosen);
    virtual void HideDialogue() {}  // closes whichever question is open

  private:
    bool _black = false;
};
