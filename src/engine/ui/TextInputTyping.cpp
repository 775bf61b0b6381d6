// Handles keys and typed text in a text field.
#include "engine/core/Object.h"
#include "engine/input/Keyboard.h"
#include "engine/text/TextRules.h"
#include "engine/text/TextTags.h"
#include "engine/ui/TextInput.h"

#include <algorithm>
#include <limits>

namespace engine {
namespace {

bool EndsLine(char32_t c) { return (c >= '\n' && c <= '\r') || c == 0x85 || c == 0x2028 || c == 0x2029; }

// Tabs become blanks. In a field of one line, breaks also become blanks, and tabs and breaks at the start and
// the end of the text are left out.
std::u32string WithLines(std::u32string_view text, bool multiLine) {
    const auto parts = [](char32_t c) { return EndsLine(c) || c == '\t'; };
    while (!multiLine && !text.empty() && parts(text.front())) text.remove_prefix(1);
    while (!multiLine && !text.empty() && parts(text.back())) text.remove_suffix(1);
    std::u32string result;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '\n' && i > 0 && text[i - 1] == '\r') continue;
        result += !parts(text[i]) ? text[i] : multiLine && text[i] != '\t' ? U'\n' : U' ';
    }
    return result;
}

}  // namespace

// ---- places -----------------------------------------------------------------------------------------------

int TextInput::Before(int place) const {
    const std::vector<bool> ends = FindLetters(_text);
    do --place;
    while (place > 0 && !ends[static_cast<size_t>(place) - 1]);
    return std::max(place, 0);
}

int TextInput::After(int place) const {
    const std::vector<bool> ends = FindLetters(_text);
    const int length = static_cast<int>(_text.size());
    do ++place;
    while (place < length && !ends[static_cast<size_t>(place) - 1]);
    return std::min(place, length);
}

int TextInput::Nearest(int place) const {
    if (place <= 0) return 0;
    const int end = After(place - 1), start = Before(end);
    return place - start < end - place ? start : end;
}

void TextInput::GoToLine(int down) {
    if (!MultiLine || !Shown) return;
    const TextLayout& laid = Shown->Laid();
    if (_column.Caret != _caret) _column.X = laid.CaretAt(_caret).Min.x;
    const auto line = &laid.LineOf(_caret) - laid.Lines.data() + down;
    if (line < 0) {
        _caret = 0;
    } else if (line >= static_cast<ptrdiff_t>(laid.Lines.size())) {
        _caret = static_cast<int>(_text.size());
    } else {
        const TextLine& next = laid.Lines[static_cast<size_t>(line)];
        _caret = Nearest(laid.GapAt({_column.X, (next.Top + next.Bottom) / 2}));
        // The gap at the end of a line that breaks within a word belongs to the line below.
        if (&laid.LineOf(_caret) != &next) _caret = Before(_caret);
    }
    _column.Caret = _caret;
}

// Moves the caret to the next gap on the right or on the left, whichever way the letters run. From the end of
// a line the caret goes to the next line, from the start to the line before. If all text is selected, it goes
// to the end of the text on that side.
void TextInput::GoToSide(bool right) {
    if (!Shown) return;
    const TextLayout& laid = Shown->Laid();
    const TextLine& line = laid.LineOf(_caret);
    const bool isForward = right != line.StartsAtRight;
    const int length = static_cast<int>(_text.size()), end = std::min(line.First + line.Count, length);
    if (_allSelected) {
        _caret = isForward ? length : 0;
        return;
    }
    int next = isForward ? end : Before(line.First);
    const std::vector<bool> ends = FindLetters(_text);
    const float from = laid.CaretAt(_caret).Min.x;
    float least = std::numeric_limits<float>::max();
    for (int gap = line.First; gap <= end; ++gap) {
        if ((gap > 0 && !ends[static_cast<size_t>(gap) - 1]) || &laid.LineOf(gap) != &line) continue;
        const float way = laid.CaretAt(gap).Min.x - from, away = right ? way : -way;
        if (away < 0.01f || away >= least) continue;
        least = away;
        next = gap;
    }
    _caret = next;
}

// ---- changes ----------------------------------------------------------------------------------------------

void TextInput::Type(char32_t character) {
    if ((character < ' ' && character != '\n') || !IsShown(character)) return;
    for (const Validator& validator : Validators) {
        character = validator(_text, _caret, character);
        if (character == 0) return;
    }
    _text.insert(_text.begin() + _caret, character);
    ++_caret;
}

void TextInput::Erase(int from, int to) {
    from = std::max(from, 0);
    to = std::min(to, static_cast<int>(_text.size()));
    if (from >= to) return;
    _text.erase(static_cast<size_t>(from), static_cast<size_t>(to - from));
    _caret = from;
}

void TextInput::EraseSelection() {
    if (!std::exchange(_allSelected, false)) return;
    Erase(0, static_cast<int>(_text.size()));
    PlaceHighlight();
}

void TextInput::Insert(std::u32string_view characters) {
    if (characters.empty()) return;
    EraseSelection();
    const int start = _caret;
    for (const char32_t character : WithLines(characters, MultiLine)) Type(character);
    if (CharacterLimit <= 0) return;
    // Whole letters go in, as many as there is room for.
    const std::vector<bool> ends = FindLetters(_text);
    int end = _caret;
    for (auto over = std::count(ends.begin(), ends.end(), true) - CharacterLimit; over > 0 && end > start;
         --over)
        do --end;
        while (end > start && !ends[static_cast<size_t>(end) - 1]);
    Erase(end, _caret);
}

void TextInput::Compose(std::u32string text) {
    if (text == _composed) return;
    if (!text.empty()) EraseSelection();
    _composed = std::move(text);
    Show();
}

// Inserts the letters that the keyboard is still composing, as they stand.
void TextInput::TakeComposed() {
    Keyboard::EndComposing();
    if (_composed.empty()) return;
    Insert(std::exchange(_composed, {}));
    Show();
}

void TextInput::Take(const InputEvent& event) {
    if (event.What != InputEvent::Kind::KeyDown) {
        if (!event.Control) Insert(ToCharacters(event.Text));
    } else if (event.Control) {
        PressWithControl(event.Key);
    } else {
        Press(event.Key);
    }
}

void TextInput::PressWithControl(Key key) {
    // A masked text is never copied, and an empty field leaves the clipboard as it is.
    if ((key == Key::C || key == Key::X) && !Masked && !_text.empty()) Keyboard::SetClipboard(Text());
    if (key == Key::A || (key == Key::X && !Masked)) _allSelected = true;
    if (key == Key::X && !Masked) EraseSelection();
    if (key == Key::V) Insert(ToCharacters(Keyboard::Clipboard()));
    Show();
}

void TextInput::Press(Key key) {
    const int length = static_cast<int>(_text.size());
    const bool all = _allSelected;
    ShowText();  // updates the label first: arrows use its layout, which may lack the last typed letter
    switch (key) {
        case Key::Backspace:
            all ? EraseSelection() : Erase(Before(_caret), _caret);
            break;
        case Key::Delete:
            all ? EraseSelection() : Erase(_caret, After(_caret));
            break;
        case Key::Left:
        case Key::Right:
            GoToSide(key == Key::Right);
            break;
        case Key::Up:
        case Key::Down:
            GoToLine(key == Key::Up ? -1 : 1);
            break;
        case Key::Home:
            _caret = 0;
            break;
        case Key::End:
            _caret = length;
            break;
        case Key::Enter:
            if (MultiLine)
                Insert(U"\n");
            else
                Unfocus();
            return;
        case Key::Tab:
            GoToNextField();
            return;
        default:
            return;  // the key of a letter also sends a text, which then replaces the selection
    }
    _allSelected = false;
    Show();
}

// Selects the next field in the order of the tree; the first field follows the last. Leaves out fields that a
// finger could not reach, such as one that a box covers.
void TextInput::GoToNextField() const {
    const Object* top = &Host();
    while (top->Parent()) top = top->Parent();
    std::vector<TextInput*> fields = top->GetAllBelow<TextInput>();
    std::rotate(fields.begin(), std::find(fields.begin(), fields.end(), this), fields.end());
    for (TextInput* field : fields) {
        const RectTransform* place = field->Host().Rect();
        if (field == this || !place || !field->IsWorking() || !field->IsInteractable()) continue;
        const Object* hit = Pointer::Hit(glm::vec2(place->ToWorld({place->Local().Center(), 0})));
        if (hit && hit->IsBelow(field->Host())) return field->Focus();
    }
}

}  // namespace engine
