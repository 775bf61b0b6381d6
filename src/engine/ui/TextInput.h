#pragma once
#include "engine/input/Input.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"

#include <functional>
#include <string>

namespace engine {

// A text that the player types. It is edited while it is the selected control. The caret, erasing and the
// limit count letters as the player sees them, even if a letter consists of several characters.
class TextInput : public Control, public HearsClick, public HearsDrag, public ShowsText {
  public:
    Ref<Label> Shown{};         // the typed text; one that is too long scrolls with the caret
    Ref<Object> Placeholder{};  // shown while the field is empty and not edited
    Ref<Object> Caret{};
    Ref<Object> Marker{};     // shown while the field is edited
    Ref<Object> Highlight{};  // covers the text while all of it is selected
    Ref<Object> Underline{};  // below the letters that are still being composed
    Ref<Label> Counter{};     // shows "3 / 20", the letters and their limit, while a text is edited
    int CharacterLimit = 0;   // most letters that can be typed; SetText may set more; 0: no limit
    bool MultiLine = false;
    bool Masked = false;
    // The first tap selects the whole text, so that typing replaces it; a further tap places the caret.
    bool SelectsAll = false;
    Event<std::string> Changed{};
    Event<std::string> EndEdit{};

    // Called for each typed or pasted character before it is inserted at `place`. Returns the character to
    // insert, or 0 to refuse it.
    using Validator = std::function<char32_t(const std::u32string& text, int place, char32_t character)>;
    std::vector<Validator> Validators{};

    std::string Text() const;
    void SetText(std::string_view text);  // raises Changed if the text changes
    int Length() const;                   // number of letters, as the limit counts them
    void Focus();
    void Unfocus();
    bool IsFocused() const { return _focused; }

    std::string ShownText() const override { return Masked ? std::string(_text.size(), '*') : Text(); }
    void OnSelected() override;
    void OnDeselected() override;
    void OnDisabled() override;
    void OnFrame() override;
    void OnFieldsWritten() override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnDragBegin(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    bool TakesDrags() const override;  // true while the text is larger than the field

  protected:
    void ChangeLook(Look look, bool instant) override;

  private:
    // ---- showing
    void Told();
    void Show();
    void ShowText();
    void ShowParts();  // places caret, highlight and underline over the text
    glm::vec2 Room() const;
    void ScrollTo(glm::vec2 place);
    void ScrollToCaret();
    bool PlaceCaret();  // false: the caret is not visible
    void PlaceHighlight();
    void PlaceUnderline();
    void Cover(const Ref<Object>& part, const Rect& place) const;  // puts `part` over a rectangle of the text

    // ---- typing
    void Take(const InputEvent& event);
    void Press(Key key);
    void PressWithControl(Key key);
    void Insert(std::u32string_view characters);  // replaces the selection
    void Type(char32_t character);
    void Compose(std::u32string text);
    void TakeComposed();
    void Erase(int from, int to);
    void EraseSelection();
    int Before(int place) const;  // the start of the letter before `place`
    int After(int place) const;
    int Nearest(int place) const;  // the gap between letters that is closest
    void GoToLine(int down);
    void GoToSide(bool right);
    void GoToNextField() const;

    std::u32string _text{}, _told{};  // the current text, and the text of the last Changed event
    std::u32string _composed{};       // shown at the caret, but not a part of the text yet
    int _caret = 0;
    struct {
        int Caret = -1;
        float X = 0;
    } _column{};  // X: where Up and Down put the caret in each line; valid while _caret is still Caret
    bool _focused = false, _allSelected = false;
    bool _justEntered = false;  // the tap that has selected the field places no caret
    bool _caretSeen = false;
    double _blinkStart = 0;
    glm::vec2 _scrolled{0, 0}, _grabbed{0, 0};  // scroll position now, and when the drag began
};

}  // namespace engine
