#pragma once
#include "engine/input/Input.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"

#include <functional>
#include <string>
#include <vector>

namespace engine {

// A text that the player types. It is edited while it is the selected control; lengths count characters.
class TextInput : public Control, public HearsClick, public ShowsText {
  public:
    Ref<Label> Shown{};         // the typed text; a longer one moves, so that the caret stays in its place
    Ref<Object> Placeholder{};  // shown while there is none
    Ref<Object> Caret{};
    Ref<Object> Marker{};     // shown while it is edited
    Ref<Object> Highlight{};  // covers the text while all of it is selected
    int CharacterLimit = 0;   // 0: none
    bool MultiLine = false;
    bool Masked = false;
    bool SelectsAll = false;  // whoever comes to it replaces the whole text by typing; a further tap edits it
    Event<std::string> Changed{};
    Event<std::string> EndEdit{};

    // Each sees a typed or pasted character before it goes in at `place` of the text, and may give another
    // one; the null character refuses it.
    using Validator = std::function<char32_t(const std::u32string& text, int place, char32_t character)>;
    std::vector<Validator> Validators{};

    std::string Text() const;
    void SetText(std::string_view text);  // raises Changed when it differs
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

  protected:
    void ChangeLook(Look look, bool instant) override;

  private:
    void Take(const InputEvent& event);
    void Press(Key key);
    void PressWithControl(Key key);
    void Insert(std::u32string_view characters);  // in place of what is selected
    void Type(char32_t character);
    void Erase(int from, int to);
    void EraseSelection();
    void GoToNextField() const;
    void Told();
    void Show();
    void ScrollToCaret();
    void PlaceCaret();
    void PlaceHighlight();

    std::u32string _text{}, _told{};  // as it is, and as Changed has told it
    int _caret = 0;
    bool _focused = false, _allSelected = false;
    bool _justEntered = false;  // the tap that has led here places no caret
    double _blinkStart = 0;
    glm::vec2 _scrolled{0, 0};  // how far the text has moved to the left and up
};

// The device's keyboard and clipboard; a desk has them always, a phone shows its keyboard while a text is
// typed.
namespace Keyboard {
void Show(bool show);
std::string Clipboard();
void SetClipboard(const std::string& text);
}  // namespace Keyboard

}  // namespace engine
