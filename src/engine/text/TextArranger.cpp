/*
 * Breaks a tagged text into lines for a font size and a width. The constructor cuts the text into
 * pieces and shapes them once, in parts of the font size; Run can then be called again with other
 * sizes, and only scales the pieces, fills the lines and measures them. The text and the format
 * are held by reference and the pieces point into the text's looks, so both must outlive the
 * arranger.
 */
#include "engine/text/TextArranger.h"

#include "engine/data/Unicode.h"
#include "engine/render/Sprite.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

namespace engine {
namespace {

constexpr float SmallCapsScale = 0.8f;
constexpr float LeastReduced = 16;  // the tag "size" makes no text smaller than this font size
constexpr float LeastGap = 0.25f;   // least space between a letter and an <indent> after it, in font sizes
constexpr char32_t WordJoiner = 0x2060;  // shows nothing in any face
constexpr int LongestPiece = 128;        // characters: cutting a text without blanks stays quick

}  // namespace

TextArranger::TextArranger(const TaggedText& text, const TextFormat& format)
    : _text(text),
      _format(format),
      _breaks(FindBreaks(text.Characters)),
      _directions(FindDirections(text.Characters)) {
    Cut();
}

void TextArranger::Run(float size, float width, bool wrap) {
    _size = size;
    // SplitLong leaves pieces that suit only the last width, so they are cut afresh. Afterwards
    // the flag speaks of this run alone.
    if (std::exchange(HasCutWords, false)) Cut();
    for (TextPiece& piece : Pieces) Resize(piece);
    FillLines(width, wrap);
    Extent = {0, 0};
    for (const Line& line : Lines) {
        Extent.x = std::max(Extent.x, line.Width + line.Indent);
        // The last line's height is swapped for its ascent and descent below: two lines of height
        // 30 with 18 and 5 give 60 + 23 - 30 = 53.
        Extent.y += line.Height;
    }
    // Below the last line, only the tails of its letters need room.
    Extent.y += Lines.back().Ascent + Lines.back().Descent - Lines.back().Height;
}

// ---- cutting the text into pieces

bool TextArranger::IsSmall(size_t i) const {
    // A character that is its own capital, such as a digit, is not small and keeps its full size.
    return (_format.SmallCaps || LookAt(i).SmallCaps) && ToUpper(_text.Characters[i]) != _text.Characters[i];
}

// Returns at least i + 1, so loops that step by letters always move on. `i` must lie inside the
// text.
size_t TextArranger::EndOfLetter(size_t i) const {
    const std::u32string& all = _text.Characters;
    size_t end = i + 1;
    while (end < all.size() && JoinsPrevious(all[end], all[end - 1])) ++end;
    return end;
}

void TextArranger::Cut() {
    Pieces.clear();
    const std::u32string& all = _text.Characters;
    size_t picture = 0;
    // Each piece covers at least one character, and the next begins where it ends, so the pieces
    // cover the text without gaps.
    for (size_t i = 0; i < all.size(); i += static_cast<size_t>(Pieces.back().Count)) {
        TextPiece& piece = Pieces.emplace_back();
        piece.First = static_cast<int>(i);
        piece.Count = 1;
        piece.Look = &LookAt(i);
        // Without levels, the text runs from left to right and both stay 0.
        if (!_directions.Levels.empty()) {
            piece.Level = _directions.Levels[i];
            piece.Paragraph = _directions.Paragraphs[i];
        }
        if (all[i] == '\n') {
            piece.NewLine = true;
        } else if (all[i] == TextSprite::Mark) {
            // Pictures are matched to their marks by order alone, so the text needs one entry in
            // Sprites for each mark.
            piece.PictureNote = &_text.Sprites[picture++];
            piece.Picture = Sprite::Load("ui/sprite_" + piece.PictureNote->Name);
        } else {
            CutWord(piece);
        }
        const auto last = static_cast<size_t>(piece.First + piece.Count) - 1;
        // A break is held back only if the characters on both sides forbid it, or the text ends
        // here. Between a held part and ordinary text, the line may still break.
        const bool isHeld = piece.Look->NoBreak && (last + 1 == all.size() || LookAt(last + 1).NoBreak);
        piece.BreakAfter = _breaks[last] && !isHeld;
    }
}

// Takes letters as long as look, face, direction, blankness and small capitals stay the same and
// no break is allowed in between. "red fox" in one look and face becomes "red", " " and "fox".
void TextArranger::CutWord(TextPiece& piece) {
    const std::u32string& all = _text.Characters;
    const auto start = static_cast<size_t>(piece.First);
    const auto faceOf = [&](size_t i, size_t end) {
        const char32_t shown = piece.Small ? ToUpper(all[i]) : all[i];
        return end == i + 1 ? &_format.Font->For(shown, piece.Cut)
                            : &_format.Font->For(std::u32string_view(all).substr(i, end - i), piece.Cut);
    };
    // The cut and the small capitals must be set before the first call of faceOf, which reads
    // both.
    piece.Cut = {_format.Bold || piece.Look->Bold, piece.Look->Italic};
    piece.Small = IsSmall(start);
    piece.Blank = IsBlank(all[start]);
    size_t end = EndOfLetter(start);
    piece.Letters = faceOf(start, end);
    while (end < all.size() && !_breaks[end - 1] && end - start < LongestPiece) {
        if (all[end] == '\n' || all[end] == TextSprite::Mark || IsBlank(all[end]) != piece.Blank) break;
        if (_text.LookOf[end] != _text.LookOf[start] || IsSmall(end) != piece.Small) break;
        if (!_directions.Levels.empty() && _directions.Levels[end] != piece.Level) break;
        const size_t next = EndOfLetter(end);
        // Letters are taken whole, so a mark is never parted from its base, even where that passes
        // the longest length by a little.
        if (faceOf(end, next) != piece.Letters) break;
        end = next;
    }
    piece.Count = static_cast<int>(end - start);
    Shape(piece);
}

// Each character is replaced by exactly one other, so a glyph's character index still fits the
// text; SplitLong depends on this. An odd level means right to left.
void TextArranger::Shape(TextPiece& piece) const {
    std::u32string word =
        _text.Characters.substr(static_cast<size_t>(piece.First), static_cast<size_t>(piece.Count));
    for (char32_t& character : word) {
        if (piece.Small) character = ToUpper(character);
        if (character == '\t') character = ' ';
        if (IsUnseen(character) && character > 0xFFFF) character = WordJoiner;
    }
    piece.Word = piece.Letters->Shape(word, piece.Level % 2 != 0);
}

void TextArranger::Resize(TextPiece& piece) const {
    // The floor never enlarges a text that is small already. At size 24, a change of -12 gives 16;
    // at size 12, a change of -4 leaves 12. Small capitals are scaled after this, so they may come
    // out smaller.
    const float least = std::max(1.f, std::min(_size, LeastReduced));
    piece.Size = std::max(least, _size + piece.Look->SizeChange) * (piece.Small ? SmallCapsScale : 1);
    if (piece.NewLine) return;
    piece.Spacing = (piece.Look->Spacing + _format.CharacterSpacing / 100) * piece.Size;
    // A picture at the end of the text, or before text with other spacing, gets no spacing: negative spacing
    // would pull that text over the picture.
    const auto next = static_cast<size_t>(piece.First + piece.Count);
    if (piece.Picture && (next == _text.Characters.size() || LookAt(next).Spacing != piece.Look->Spacing))
        piece.Spacing = 0;
    // Spacing is counted by characters, not glyphs, as in SplitLong, where the widths must add up
    // to the same sum.
    piece.Width = piece.Spacing * static_cast<float>(piece.Count);
    if (piece.Letters) piece.Width += piece.Word->Width * piece.Size;
    if (piece.Picture) {
        const glm::vec2 shape = piece.Picture->Size();
        piece.Width += piece.Size * TextSprite::Height * (shape.y > 0 ? shape.x / shape.y : 1);
    }
}

// Splits a piece that is wider than a line by itself, between two letters.
void TextArranger::SplitLong(size_t at, float room) {
    TextPiece& whole = Pieces[at];
    // A glyph that stands for several characters gives its whole advance to the first of them.
    std::vector<float> widths(static_cast<size_t>(whole.Count), whole.Spacing);
    for (const Face::Glyph& glyph : whole.Word->Glyphs) widths[glyph.Character] += glyph.Advance * whole.Size;
    const auto first = static_cast<size_t>(whole.First), count = static_cast<size_t>(whole.Count);
    size_t fits = 0;
    float width = 0;
    for (size_t next = 0; next < count;) {
        const size_t end = std::min(EndOfLetter(first + next) - first, count);
        for (; next < end; ++next) width += widths[next];
        // The first letter is taken even if it is too wide, or the line would stay empty and
        // filling would never end. With a room of 50 and letters of 20, two letters fit.
        if (width > room && fits > 0) break;
        fits = end;
    }
    HasCutWords = true;
    // The piece is one letter with its marks, which cannot be parted, so it sticks out of the
    // line.
    if (fits == count) return;
    TextPiece rest = whole;
    rest.First += static_cast<int>(fits);
    rest.Count -= static_cast<int>(fits);
    whole.Count = static_cast<int>(fits);
    whole.BreakAfter = true;
    // Both parts are shaped again, because letters may have joined or changed form across the cut.
    for (TextPiece* piece : {&whole, &rest}) {
        Shape(*piece);
        Resize(*piece);
    }
    // This may move the pieces in memory, so references to them are void afterwards; EndOfLine
    // returns at once for that reason.
    Pieces.insert(Pieces.begin() + static_cast<ptrdiff_t>(at) + 1, std::move(rest));
}

// ---- putting pieces into lines

void TextArranger::FillLines(float width, bool wrap) {
    Lines.clear();
    size_t start = 0;
    bool isNewParagraph = true;
    // Runs at least once, so an empty text has one line, and a text that ends with a line break
    // gets an empty last line. Run relies on there being a last line.
    do {
        Line line;
        line.First = static_cast<int>(start);
        float room = width;
        if (start < Pieces.size()) {
            const TextLook& look = *Pieces[start].Look;
            line.Indent = (look.Indent + (isNewParagraph ? look.LineIndent : 0)) * width;
            room = look.Width.value_or(1) * width;
        }
        // With endless room, only the line breaks in the text end a line.
        const size_t end = EndOfLine(start, width, line.Indent,
                                     wrap ? room - line.Indent : std::numeric_limits<float>::infinity());
        isNewParagraph = end > start && Pieces[end - 1].NewLine;
        line.Count = static_cast<int>(end - start);
        line.EndsParagraph = isNewParagraph || end == Pieces.size();
        size_t seen = end;
        // Blanks at the end hang over: they do not count as width, which would push centred or
        // right-aligned text aside. They take the paragraph's level, as the Unicode rules for
        // direction ask, so they stand at the paragraph's end.
        for (; seen > start && (Pieces[seen - 1].Blank || Pieces[seen - 1].NewLine); --seen) {
            TextPiece& blank = Pieces[seen - 1];
            blank.Level = blank.Paragraph;
            line.Hanging += blank.Gap + blank.Width;
        }
        for (size_t i = start; i < seen; ++i) line.Width += Pieces[i].Gap + Pieces[i].Width;
        Measure(line);
        Lines.push_back(line);
        start = end;
    } while (start < Pieces.size() || isNewParagraph);
}

// Returns the index behind the line's last piece, which is beyond `start` as long as pieces are
// left. `breakAt` equal to `start` means that no place to break was found yet.
size_t TextArranger::EndOfLine(size_t start, float width, float indent, float room) {
    float x = 0;
    size_t breakAt = start;
    for (size_t i = start; i < Pieces.size(); ++i) {
        TextPiece& piece = Pieces[i];
        piece.Gap = 0;
        if (piece.NewLine) return i + 1;
        // A deeper indent within a line, as after a bullet, works like a tab stop. With width 400,
        // indent 0.1 and x = 10, the gap is 30. Text that has already reached the stop gets only
        // the least gap.
        if (i > start && piece.Look->Indent > Pieces[i - 1].Look->Indent) {
            const float least = Pieces[i - 1].Blank ? 0 : LeastGap * piece.Size;
            piece.Gap = std::max(piece.Look->Indent * width - indent - x, least);
        }
        // Blanks never start a new line. The hundredth absorbs rounding, so text measured to fit
        // exactly does not wrap.
        if (!piece.Blank && x + piece.Gap + piece.Width > room + 0.01f) {
            // In order of preference: the last allowed break, then the border before this piece,
            // then a cut within it. A single character that is too wide stays and sticks out.
            if (breakAt > start) return breakAt;
            if (i > start) {
                HasCutWords = true;
                return i;
            }
            if (piece.Count > 1) {
                SplitLong(i, room);
                return i + 1;
            }
        }
        x += piece.Gap + piece.Width;
        if (piece.BreakAfter) breakAt = i + 1;
    }
    return Pieces.size();
}

void TextArranger::Measure(Line& line) {
    // Heights come from the main face even where letters use a fall-back face, so a foreign letter
    // does not push lines apart.
    const Face& face = _format.Font->Main({.Bold = _format.Bold});
    float natural = 0, units = 0, factor = 0;
    const auto add = [&](const TextLook& look, float size) {
        line.Ascent = std::max(line.Ascent, face.Ascent() * size);
        line.Descent = std::max(line.Descent, face.Descent() * size);
        natural = std::max(natural, face.LineHeight() * size);
        units = std::max(units, look.LineUnits);
        factor = std::max(factor, look.LineHeight);
    };
    for (int i = line.First; i < line.First + line.Count; ++i) {
        const TextPiece& piece = Pieces[static_cast<size_t>(i)];
        // Small capitals count with their full size, so they leave the line as high as ordinary
        // letters would.
        add(*piece.Look, piece.Small ? piece.Size / SmallCapsScale : piece.Size);
    }
    // An empty line has no piece to measure and takes the look of the text's last one.
    if (line.Count == 0) add(Pieces.empty() ? TextLook() : *Pieces.back().Look, _size);
    // A height given in units replaces the natural one and the line spacing. Otherwise, a natural
    // height of 24, factor 1, line spacing 10 and size 20 give 24 + 2 = 26.
    line.Height = units > 0 ? units : natural * factor + _format.LineSpacing / 100 * _size;
    if (line.EndsParagraph) line.Height += _format.ParagraphSpacing / 100 * _size;
}

}  // namespace engine
