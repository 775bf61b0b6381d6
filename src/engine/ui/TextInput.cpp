#include "engine/ui/TextInput.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/data/Unicode.h"
#include "engine/input/Input.h"

#include <SDL.h>

#include <algorithm>

namespace engine {

AUTHORED(TextInput, Control, Shown, Placeholder, Caret, Marker, CharacterLimit, MultiLine, Masked, Changed,
         EndEdit, Focus)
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
    if (!_focused || !Shown || !Shown->Host().Rect()) return;
    // The caret goes to the nearest gap between two characters.
    const RectTransform& rect = *Shown->Host().Rect();
    const glm::vec2 point = glm::vec2(rect.ToLocal({event.Position, rect.Position().z})) - rect.Local().Min;
    _caret = std::min(Shown->Laid().GapAt(point), static_cast<int>(_text.size()));
    Show();
}

// ---- typing -----------------------------------------------------------------------------------------------

void TextInput::OnFrame() {
    if (_focused && !IsInteractable()) Unfocus();
    if (!_focused) return;
    for (const InputEvent& event : Input::Typing()) {
        if (event.What == InputEvent::Kind::KeyDown) {
            Press(event.Key);
        } else if (!Input::IsHeld(Key::LeftControl)) {
            if (std::exchange(_allSelected, false)) Erase(0, static_cast<int>(_text.size()));
            for (const char32_t character : Decoded(event.Text)) Type(character);
        }
        if (!_focused) return;
    }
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

void TextInput::Press(Key key) {
    const int length = static_cast<int>(_text.size());
    const bool all = std::exchange(_allSelected, false);
    if (Input::IsHeld(Key::LeftControl)) {
        if (key == Key::A) _allSelected = true;
        // What is masked stays where it is.
        if ((key == Key::C || key == Key::X) && !Masked) Keyboard::SetClipboard(Text());
        if (key == Key::X && !Masked) Erase(0, length);
        if (key == Key::V) {
            if (all) Erase(0, length);
            for (const char32_t character : Decoded(Keyboard::Clipboard())) Type(character);
        }
        return;
    }
    switch (key) {
        case Key::Backspace:
            all ? Erase(0, length) : Erase(_caret - 1, _caret);
            break;
        case Key::Delete:
            all ? Erase(0, length) : Erase(_caret, _caret + 1);
            break;
        case Key::Left:
            _caret = std::max(0, _caret - 1);
            break;
        case Key::Right:
            _caret = std::min(length, _caret + 1);
            break;
        case Key::Home:
            _caret = 0;
            break;
        case Key::End:
            _caret = length;
            break;
        case Key::Enter:
            if (MultiLine)
                Type('\n');
            else
                Unfocus();
            return;
        default:
            return;
    }
    Show();
}

}  // namespace engine
