#include "engine/ui/TextInput.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/data/Unicode.h"
#include "engine/input/Input.h"

#include <SDL.h>

#include <algorithm>

namespace engine {

AUTHORED(TextInput, Control, Shown, Placeholder, Caret, Marker, Highlight, CharacterLimit, MultiLine, Masked,
         SelectsAll, Changed, EndEdit, Focus)
    .Property("Text", &TextInput::Text, &TextInput::SetText);

namespace {

constexpr char32_t Dot = 0x2022;
constexpr double BlinkTime = 0.5;

std::u32string Decoded(std::string_view text) {
    std::u32string characters;
    while (!text.empty()) characters += TakeCharacter(text);
    return characters;
}

std::string Encoded(std::u32string_view characters) {
    std::string text;
    for (const char32_t character : characters) AppendCharacter(text, character);
    return text;
}

}  // namespace

void Keyboard::Show(bool show) {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
    if (show)
        SDL_StartTextInput();
    else
        SDL_StopTextInput();
}

std::string Keyboard::Clipboard() {
    char* text = SDL_WasInit(SDL_INIT_VIDEO) ? SDL_GetClipboardText() : nullptr;
    std::string copied = text ? text : "";
    SDL_free(text);
    return copied;
}

void Keyboard::SetClipboard(const std::string& text) {
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
}

std::string TextInput::Text() const { return Encoded(_text); }

void TextInput::SetText(std::string_view text) {
    std::u32string characters = Decoded(text);
    if (CharacterLimit > 0)
        characters.resize(std::min(characters.size(), static_cast<size_t>(CharacterLimit)));
    if (characters == _text) return;
    _text = std::move(characters);
    _caret = static_cast<int>(_text.size());
    _allSelected = false;
    Told();
}

void TextInput::Told() {
    _told = _text;
    Show();
    Changed.Raise(Text());
}

void TextInput::Show() {
    if (Shown) {
        Shown->SetWrap(MultiLine);
        Shown->SetText(Masked ? Encoded(std::u32string(_text.size(), Dot)) : Text());
    }
    if (Placeholder) Placeholder->SetActive(_text.empty() && !_focused);
    if (Caret) Caret->SetActive(_focused);
    if (Marker) Marker->SetActive(_focused);
    _blinkStart = Clock::UnscaledTime();
    ScrollToCaret();
    PlaceCaret();
    PlaceHighlight();
}

void TextInput::ScrollToCaret() {
    RectTransform* text = Shown ? Shown->Host().Rect() : nullptr;
    if (!text) return;
    const glm::vec2 before = _scrolled;
    _scrolled = {0, 0};
    if (_focused) {
        const glm::vec2 window = text->Size() - before;
        const Rect caret = Shown->Laid().CaretAt(_caret);
        const glm::vec2 most = glm::max(Shown->Laid().Extent - window, glm::vec2(0));
        if (MultiLine) {
            const float top = text->Size().y - caret.Max().y;  // from the first line
            _scrolled.y = std::max(std::min({before.y, most.y, top}), top + caret.Size.y - window.y);
        } else {
            _scrolled.x = std::max(std::min({before.x, most.x, caret.Min.x}), caret.Min.x - window.x);
        }
    }
    // It grows to the left and to the top, where the text begins.
    const glm::vec2 more = _scrolled - before;
    if (more != glm::vec2(0))
        text->SetOffsets(text->OffsetMin() - glm::vec2(more.x, 0), text->OffsetMax() + glm::vec2(0, more.y));
}

void TextInput::PlaceCaret() {
    RectTransform* caret = Caret ? Caret->Rect() : nullptr;
    if (!caret || !Shown || !_focused) return;
    const RectTransform& text = *Shown->Host().Rect();
    caret->SetPosition(text.ToWorld({text.Local().Min + Shown->Laid().CaretAt(_caret).Center(), 0}));
}

void TextInput::PlaceHighlight() {
    if (!Highlight) return;
    const bool shows = _allSelected && !_text.empty() && Shown && !Shown->Laid().Lines.empty();
    Highlight->SetActive(shows);
    if (!shows || !Highlight->Rect()) return;
    const std::vector<TextLine>& lines = Shown->Laid().Lines;
    glm::vec2 min{lines.front().Left, lines.back().Bottom}, max{0, lines.front().Top};
    for (const TextLine& line : lines) {
        min.x = std::min(min.x, line.Left);
        max.x = std::max(max.x, line.Left + line.Width);
    }
    const RectTransform& text = *Shown->Host().Rect();
    Highlight->Rect()->SetSize(max - min);
    Highlight->Rect()->SetPosition(text.ToWorld({text.Local().Min + (min + max) / 2.f, 0}));
}

void TextInput::OnFieldsWritten() {
    Control::OnFieldsWritten();
    if (Shown) Shown->SetMarkup(false);
    Show();
}

void TextInput::ChangeLook(Look look, bool instant) {
    Control::ChangeLook(look, instant);
    if (Shown && Mode == LookMode::Tint) Shown->FadeTint(Colors().Of(look), instant ? 0 : Colors().FadeTime);
}

// ---- focus ------------------------------------------------------------------------------------------------

void TextInput::Focus() {
    if (IsInteractable()) Selection::Set(&Host());
}

void TextInput::Unfocus() {
    if (Selection::Current() == &Host()) Selection::Set(nullptr);
}

void TextInput::OnSelected() {
    if (!IsInteractable() || std::exchange(_focused, true)) return;
    _caret = static_cast<int>(_text.size());
    _allSelected = _justEntered = SelectsAll;
    Keyboard::Show(true);
    Show();
}

void TextInput::OnDeselected() {
    if (!std::exchange(_focused, false)) return;
    _allSelected = false;
    Keyboard::Show(false);
    Show();
    if (_text != _told) Told();
    EndEdit.Raise(Text());
}

void TextInput::OnDisabled() {
    Control::OnDisabled();
    Unfocus();
}

void TextInput::OnPointerClick(const PointerEvent& event) {
    Focus();
    if (std::exchange(_justEntered, false) && _allSelected) return;
    if (!_focused || !Shown || !Shown->Host().Rect()) return;
    // The caret goes to the nearest gap between two characters.
    const RectTransform& rect = *Shown->Host().Rect();
    const glm::vec2 point = glm::vec2(rect.ToLocal({event.Position, rect.Position().z})) - rect.Local().Min;
    _caret = std::min(Shown->Laid().GapAt(point), static_cast<int>(_text.size()));
    _allSelected = false;
    Show();
}

// ---- typing -----------------------------------------------------------------------------------------------

void TextInput::OnFrame() {
    if (_focused && !IsInteractable()) Unfocus();
    if (!_focused) return;
    for (const InputEvent& event : Input::TakeTyping()) {
        // A key may have led on to another field: that one types the rest.
        Object* selected = Selection::Current();
        if (auto* field = selected ? selected->Get<TextInput>() : nullptr) field->Take(event);
    }
    if (!_focused) return;
    if (_text != _told) Told();
    if (Caret) Caret->SetActive(std::fmod(Clock::UnscaledTime() - _blinkStart, 2 * BlinkTime) < BlinkTime);
}

void TextInput::Type(char32_t character) {
    if (character == '\r' || (character == '\n' && !MultiLine) || (character < ' ' && character != '\n'))
        return;
    if (CharacterLimit > 0 && static_cast<int>(_text.size()) >= CharacterLimit) return;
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
    for (const char32_t character : characters) Type(character);
}

void TextInput::Take(const InputEvent& event) {
    if (event.What != InputEvent::Kind::KeyDown) {
        if (!event.Control) Insert(Decoded(event.Text));
    } else if (event.Control) {
        PressWithControl(event.Key);
    } else {
        Press(event.Key);
    }
}

void TextInput::PressWithControl(Key key) {
    // What is masked stays where it is.
    if ((key == Key::C || key == Key::X) && !Masked) Keyboard::SetClipboard(Text());
    if (key == Key::A || (key == Key::X && !Masked)) _allSelected = true;
    if (key == Key::X && !Masked) EraseSelection();
    if (key == Key::V) Insert(Decoded(Keyboard::Clipboard()));
    Show();
}

void TextInput::Press(Key key) {
    const int length = static_cast<int>(_text.size());
    const bool all = _allSelected;
    switch (key) {
        case Key::Backspace:
            all ? EraseSelection() : Erase(_caret - 1, _caret);
            break;
        case Key::Delete:
            all ? EraseSelection() : Erase(_caret, _caret + 1);
            break;
        case Key::Left:
            _caret = all ? 0 : std::max(0, _caret - 1);
            break;
        case Key::Right:
            _caret = all ? length : std::min(length, _caret + 1);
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
            return;  // a letter comes as a text too: what is selected waits for that
    }
    _allSelected = false;
    Show();
}

// In the order of the tree, and round. A field that no finger would reach, such as one below a box, is none.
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
