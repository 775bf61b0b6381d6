/*
 * Shows an editable text, gives it focus and scrolls it, and passes typed events on to the typing
 * methods. The text is kept as characters; the label lays them out, and the caret, highlight and
 * underline are placed from that layout. A change of the text or caret therefore goes through
 * Show, which updates label, scroll position and parts in this order. Being selected or deselected
 * starts and ends editing. While the field is edited, OnFrame takes the input and compares the
 * text with the one last reported, to raise Changed.
 */
#include "engine/ui/TextInput.h"

#include "engine/authored/Registry.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/input/Input.h"
#include "engine/input/Keyboard.h"
#include "engine/text/TextRules.h"
#include "engine/text/TextTags.h"

#include <fmt/format.h>

#include <algorithm>

namespace engine {

AUTHORED(TextInput, Control, Shown, Placeholder, Caret, Marker, Highlight, Underline, Counter, CharacterLimit,
         MultiLine, Masked, SelectsAll, Changed, EndEdit, Focus)
    .Property("Text", &TextInput::Text, &TextInput::SetText);

namespace {

constexpr char32_t Dot = 0x2022;
constexpr double BlinkTime = 0.5;
constexpr float UnderlineHeight = 3;

}  // namespace

std::string TextInput::Text() const { return ToText(_text); }

void TextInput::SetText(std::string_view text) {
    std::u32string characters = ToCharacters(text);
    // Filtering comes before the comparison, so a text that differs only in characters that can't
    // be shown raises nothing.
    std::erase_if(characters, [](char32_t character) { return !IsShown(character); });
    if (characters == _text) return;
    _text = std::move(characters);
    _caret = static_cast<int>(_text.size());
    _allSelected = false;
    Told();
}

int TextInput::Length() const {
    // FindLetters marks the last character of each letter, so a letter made of two characters
    // counts once.
    const std::vector<bool> ends = FindLetters(_text);
    return static_cast<int>(std::count(ends.begin(), ends.end(), true));
}

void TextInput::Told() {
    // Set before the handlers run, so that OnFrame does not report the same text again.
    _told = _text;
    Show();
    Changed.Raise(Text());
}

// ---- showing ----------------------------------------------------------------------------------------------

void TextInput::Show() {
    // The caret's place comes from the layout of the new text, and scrolling moves the text under
    // the parts, so they are placed last.
    ShowText();
    ScrollToCaret();
    ShowParts();
}

void TextInput::ShowText() {
    if (Shown) {
        std::u32string seen = _text;
        // Letters being composed go only into this copy; _text gets them in TakeComposed.
        seen.insert(static_cast<size_t>(_caret), _composed);
        Shown->SetWrap(MultiLine);
        // One dot for each character, not for each letter, keeps the places in the label equal to
        // those in _text.
        Shown->SetText(ToText(Masked ? std::u32string(seen.size(), Dot) : seen));
    }
    if (Placeholder) Placeholder->SetActive(_text.empty() && !_focused);
    if (Marker) Marker->SetActive(_focused);
    const bool counts = _focused && !_text.empty() && CharacterLimit > 0;
    if (Counter) Counter->SetText(counts ? fmt::format("{} / {}", Length(), CharacterLimit) : "");
    // Restarts the blinking, so that the caret is lit right after a change.
    _blinkStart = Clock::UnscaledTime();
}

void TextInput::ShowParts() {
    _caretSeen = PlaceCaret();
    if (Caret) Caret->SetActive(_caretSeen);
    PlaceHighlight();
    PlaceUnderline();
}

// The size of the visible text area, without what the label has grown by scrolling.
glm::vec2 TextInput::Room() const {
    const RectTransform* text = Shown ? Shown->Host().Rect() : nullptr;
    // Scrolling enlarges the label by _scrolled: a label of 350 that is scrolled by 50 has a room
    // of 300.
    return text ? text->Size() - _scrolled : glm::vec2(0);
}

void TextInput::ScrollTo(glm::vec2 place) {
    // The text begins at the label's left and top edges: moving these edges outwards scrolls the text.
    const glm::vec2 more = place - std::exchange(_scrolled, place);
    if (more == glm::vec2(0)) return;
    RectTransform& text = *Shown->Host().Rect();
    // Scrolling from 20 to 50 moves the left edge out by 30, and the text that begins there moves
    // along.
    text.SetOffsets(text.OffsetMin() - glm::vec2(more.x, 0), text.OffsetMax() + glm::vec2(0, more.y));
}

void TextInput::ScrollToCaret() {
    const RectTransform* text = Shown ? Shown->Host().Rect() : nullptr;
    if (!text) return;
    glm::vec2 place{0, 0};
    // A field that is not edited shows the beginning of its text, which may lie at the right.
    if (_focused || !_text.empty()) {
        const glm::vec2 room = Room();
        // The caret stands behind the letters being composed.
        const int gap = _focused ? _caret + static_cast<int>(_composed.size()) : 0;
        const Rect caret = Shown->Laid().CaretAt(gap);
        const glm::vec2 most = glm::max(Shown->Laid().Extent - room, glm::vec2(0));
        if (MultiLine) {
            const float top = text->Size().y - caret.Max().y;  // distance of the caret from the text's top
            place.y = std::max(std::min({_scrolled.y, most.y, top}), top + caret.Size.y - room.y);
        } else {
            // Scrolls no further than needed. With a room of 100 and an extent of 135, a caret at
            // 130 moves the scroll position from 0 to 30; going back to 10 then moves it to 10.
            // The first part keeps the caret from leaving at the left, the second at the right.
            place.x = std::max(std::min({_scrolled.x, most.x, caret.Min.x}), caret.Min.x - room.x);
        }
    }
    ScrollTo(place);
}

bool TextInput::PlaceCaret() {
    if (!Shown || !Shown->Host().Rect() || !Host().Rect() || !_focused) return false;
    const RectTransform& text = *Shown->Host().Rect();
    const Rect place = Shown->Laid().CaretAt(_caret + static_cast<int>(_composed.size()));
    const glm::vec2 center = place.Center(), room = Room();
    // The label grows to the left and upwards, so the visible part starts at _scrolled.x on one
    // axis and at 0 on the other. The spare unit on each side keeps a caret on the very edge
    // visible.
    const bool isSeen = center.x > _scrolled.x - 1 && center.x < _scrolled.x + room.x + 1 && center.y > 0 &&
                        center.y < room.y;
    const auto toWorld = [&](glm::vec2 point) { return text.ToWorld({text.Local().Min + point, 0}); };
    if (Caret && Caret->Rect()) Caret->Rect()->SetPosition(toWorld(center));
    // A phone's keyboard must not cover any part of a field of one line.
    const RectTransform& field = *Host().Rect();
    const glm::vec3 low = field.ToWorld({field.Local().Min, 0}),
                    high = field.ToWorld({field.Local().Max(), 0});
    const float left = toWorld(center).x, bottom = MultiLine ? toWorld(place.Min).y : low.y;
    const float top = MultiLine ? toWorld(place.Max()).y : high.y;
    if (isSeen) Keyboard::SetPlace({{left, bottom}, {std::max(high.x - left, 1.f), top - bottom}});
    return isSeen;
}

// `place` is measured from the lower left corner of the label's rectangle, as in the layout.
void TextInput::Cover(const Ref<Object>& part, const Rect& place) const {
    const RectTransform& text = *Shown->Host().Rect();
    part->Rect()->SetSize(place.Size);
    part->Rect()->SetPosition(text.ToWorld({text.Local().Min + place.Center(), 0}));
}

void TextInput::PlaceHighlight() {
    if (!Highlight) return;
    const bool shows = _allSelected && !_text.empty() && Shown && !Shown->Laid().Lines.empty();
    Highlight->SetActive(shows);
    if (!shows || !Highlight->Rect()) return;
    const std::vector<TextLine>& lines = Shown->Laid().Lines;
    // One rectangle spans all lines, from the top of the first to the bottom of the last, and from
    // the leftmost start to the rightmost end.
    glm::vec2 min{lines.front().Left, lines.back().Bottom}, max{0, lines.front().Top};
    for (const TextLine& line : lines) {
        min.x = std::min(min.x, line.Left);
        max.x = std::max(max.x, line.Left + line.Width);
    }
    Cover(Highlight, {min, max - min});
}

void TextInput::PlaceUnderline() {
    if (!Underline) return;
    const bool shows = !_composed.empty() && Shown && Shown->Laid().Length > 0;
    Underline->SetActive(shows);
    if (!shows || !Underline->Rect()) return;
    const TextLayout& laid = Shown->Laid();
    // The layout may hold fewer characters than expected. Both values are at least 1 here, so end
    // - 1 is a valid index.
    const size_t end = std::min(_caret + _composed.size(), static_cast<size_t>(laid.Length));
    const TextCharacter& last = laid.Characters[end - 1];
    glm::vec2 low = last.Space.Min, high = last.Space.Max();
    // If the letters reach into a further line, only those in the last line are underlined.
    for (size_t i = static_cast<size_t>(_caret); i < end; ++i) {
        const TextCharacter& character = laid.Characters[i];
        if (character.Line != last.Line) continue;
        low.x = std::min(low.x, character.Space.Min.x);
        high.x = std::max(high.x, character.Space.Max().x);
    }
    Cover(Underline, {low, {high.x - low.x, UnderlineHeight}});
}

void TextInput::OnFieldsWritten() {
    Control::OnFieldsWritten();
    // Tags that the player types stay plain characters.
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
    // Another control that has been selected meanwhile keeps its selection.
    if (Selection::Current() == &Host()) Selection::Set(nullptr);
}

void TextInput::OnSelected() {
    // Being selected again during editing changes neither caret nor selection.
    if (!IsInteractable() || std::exchange(_focused, true)) return;
    _caret = static_cast<int>(_text.size());
    _allSelected = _justEntered = SelectsAll;
    ShowText();
    // A tap that selects the field also places the caret: the text must not scroll away under the finger.
    if (Input::TouchCount() == 0 || Input::FirstTouch().Phase != TouchPhase::Began) ScrollToCaret();
    ShowParts();
    Keyboard::Show(true);
}

void TextInput::OnDeselected() {
    if (!_focused) return;
    // Comes first, so that half-composed letters are part of the text that Changed and EndEdit
    // report.
    TakeComposed();
    _focused = false;
    _allSelected = false;
    Keyboard::Show(false);
    Show();
    // Typing since the last frame is reported before EndEdit.
    if (_text != _told) Told();
    EndEdit.Raise(Text());
}

void TextInput::OnDisabled() {
    Control::OnDisabled();
    Unfocus();
}

void TextInput::OnPointerClick(const PointerEvent& event) {
    // The label also shows the composed letters. Once they belong to _text, a place found in the
    // layout is valid there too.
    TakeComposed();
    if (!Shown || !Shown->Host().Rect()) return Focus();
    // The place of the tap is found before Focus() scrolls the text.
    const RectTransform& rect = *Shown->Host().Rect();
    const glm::vec2 point = glm::vec2(rect.ToLocal({event.Position, rect.Position().z})) - rect.Local().Min;
    const int place = Shown->Laid().GapAt(point);
    Focus();
    // The tap that entered the field keeps the whole text selected; the flag is used up, so the
    // next tap places the caret.
    if (std::exchange(_justEntered, false) && _allSelected) return;
    if (!_focused) return;
    // The layout may name a gap inside a letter of several characters.
    _caret = Nearest(place);
    _allSelected = false;
    Show();
}

bool TextInput::TakesDrags() const {
    if (!Shown) return false;
    const glm::vec2 hidden = Shown->Laid().Extent - Room();
    return (MultiLine ? hidden.y : hidden.x) > 0;
}

void TextInput::OnDragBegin(const PointerEvent&) {
    // OnDrag measures from the press and adds this start, so pulling past an end and back leaves
    // no error behind.
    _grabbed = _scrolled;
    _justEntered = false;
    Pointer::DropClick();
}

void TextInput::OnDrag(const PointerEvent& event) {
    const glm::vec2 scale = Host().Transform().Scale();
    if (!Shown || scale.x == 0 || scale.y == 0) return;
    const glm::vec2 way = (event.Position - event.Pressed) / scale;
    const glm::vec2 most = glm::max(Shown->Laid().Extent - Room(), glm::vec2(0));
    // At a scale of 2, a finger that goes 40 to the left scrolls by 20.
    const glm::vec2 place = glm::clamp(_grabbed + glm::vec2(-way.x, way.y), glm::vec2(0), most);
    ScrollTo(MultiLine ? glm::vec2(0, place.y) : glm::vec2(place.x, 0));
    // Show would scroll back to the caret and undo the drag.
    ShowParts();
}

void TextInput::OnFrame() {
    if (_focused && !IsInteractable()) Unfocus();
    if (!_focused) return;
    for (const InputEvent& event : Input::TakeTyping()) {
        // A Tab key may have selected another field, which takes the remaining events.
        Object* selected = Selection::Current();
        if (auto* field = selected ? selected->Get<TextInput>() : nullptr) field->Take(event);
    }
    // A key such as Enter may have ended the editing.
    if (!_focused) return;
    Compose(ToCharacters(Keyboard::Composed()));
    // Several letters typed in one frame raise Changed once.
    if (_text != _told) Told();
    // Lit for the first half of each second since _blinkStart: at 0.7 the caret is dark, at 1.2
    // lit again.
    const bool isLit = std::fmod(Clock::UnscaledTime() - _blinkStart, 2 * BlinkTime) < BlinkTime;
    if (Caret) Caret->SetActive(_caretSeen && isLit);
}

}  // namespace engine
