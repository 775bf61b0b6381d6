#include "engine/text/TextLayout.h"

#include "engine/data/Unicode.h"
#include "engine/render/Sprite.h"
#include "engine/text/Font.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/text/TextArranger.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

constexpr float Slant = 0.2f;          // how far letters lean in faces without an italic cut
constexpr float SpriteDescent = 0.2f;  // how far pictures reach below the baseline, in font sizes

const TaggedText& Tagged(std::string_view text, bool markup) {
    // Keeps the last text, since measuring and laying out ask for the same one in turn.
    static std::string last;
    static bool lastMarkup = false;
    static TaggedText tagged;
    if (last != text || lastMarkup != markup || tagged.Looks.empty()) {
        tagged = ReadTags(text, markup);
        last = text;
        lastMarkup = markup;
    }
    return tagged;
}

const TextFormat& WithFont(const TextFormat& format, TextFormat& copy) {
    if (format.Font) return format;
    copy = format;
    copy.Font = Font::Load("Lato");
    return copy;
}

glm::vec2 MarginsOf(const TextFormat& format) {
    return {format.Margins.x + format.Margins.z, format.Margins.y + format.Margins.w};
}

// The largest size at which the text fits, less half a unit at most; SizeMin if it never fits.
float FitSize(TextArranger& arranger, const TextFormat& format, glm::vec2 room) {
    float low = format.SizeMin, high = format.SizeMax;
    const auto fits = [&](float size) {
        arranger.Run(size, room.x, format.Wrap);
        return arranger.Extent.x <= room.x + 0.01f && arranger.Extent.y <= room.y + 0.01f &&
               (format.CutsWords || !arranger.HasCutWords);
    };
    if (fits(high)) return high;
    while (high - low > 0.5f) {
        const float middle = (low + high) / 2;
        (fits(middle) ? low : high) = middle;
    }
    return low;
}

// Leaves out the last lines of a text that is too high even at the smallest size. Up to half of the last line
// that stays may lie outside the box.
void CutOff(TextArranger& arranger, float room) {
    std::vector<TextArranger::Line>& lines = arranger.Lines;
    while (lines.size() > 1 && arranger.Extent.y > room + lines.back().Height / 2) {
        arranger.Extent.y -= lines.back().Height;
        lines.pop_back();
    }
}

// Puts arranged lines into their box, character by character.
class Placer {
  public:
    Placer(TextLayout& layout, const TextArranger& arranger, const TextFormat& format, glm::vec2 room)
        : _layout(layout), _arranger(arranger), _format(format), _room(room) {}

    void Run(float top) {
        for (const TextArranger::Line& line : _arranger.Lines) {
            PlaceLine(line, top);
            top -= line.Height;
        }
    }

  private:
    void PlaceLine(const TextArranger::Line& line, float top) {
        _baseline = top - line.Ascent;
        _bottom = _baseline - line.Descent;
        _height = line.Ascent + line.Descent;
        const std::vector<const TextPiece*> pieces = InOrderOfSight(line);
        // A blank line has the direction of the one above it.
        if (line.Count > 0 && !PieceAt(line.First).NewLine)
            _startsAtRight = PieceAt(line.First).Paragraph % 2 != 0;
        const float left = _format.Margins.x + LeftOf(line);
        _x = left;
        // Blanks at the end of a line hang over its edge: on the left if it is read from the right.
        if (_startsAtRight) _x -= line.Hanging;

        int first = _layout.Length, end = 0;
        for (const TextPiece* piece : pieces) {
            first = std::min(first, piece->First);
            end = std::max(end, piece->First + piece->Count);
            PlacePiece(*piece);
        }
        const float right = left + line.Width;
        _layout.Lines.push_back({.First = first,
                                 .Count = std::max(end - first, 0),
                                 .Baseline = _baseline,
                                 .Left = left,
                                 .Width = line.Width,
                                 .Top = top,
                                 .Bottom = _bottom,
                                 .StartsAtRight = _startsAtRight,
                                 .Start = _startsAtRight ? right : left,
                                 .End = _startsAtRight ? left - line.Hanging : right + line.Hanging});
    }

    const TextPiece& PieceAt(int i) const { return _arranger.Pieces[static_cast<size_t>(i)]; }

    // The left edge of a line. Left-aligned text that is read from right to left begins at the right; a line
    // that is too wide stays at the left.
    float LeftOf(const TextArranger::Line& line) const {
        const float free = _room.x - line.Indent - line.Width;
        if (_format.Across == TextAcross::Left) return _startsAtRight ? std::max(free, 0.f) : line.Indent;
        return line.Indent + (_format.Across == TextAcross::Center ? free / 2 : free);
    }

    // The pieces as they stand from left to right: runs that are read from the right are turned round, the
    // deepest first.
    std::vector<const TextPiece*> InOrderOfSight(const TextArranger::Line& line) const {
        std::vector<const TextPiece*> pieces;
        uint8_t deepest = 0;
        for (int i = line.First; i < line.First + line.Count; ++i) {
            pieces.push_back(&PieceAt(i));
            deepest = std::max(deepest, pieces.back()->Level);
        }
        for (uint8_t level = deepest; level > 0; --level) {
            const auto isOutside = [level](const TextPiece* piece) { return piece->Level < level; };
            for (auto start = pieces.begin(); start != pieces.end();) {
                const auto end = std::find_if(start, pieces.end(), isOutside);
                std::reverse(start, end);
                start = std::find_if_not(end, pieces.end(), isOutside);
            }
        }
        return pieces;
    }

    void PlacePiece(const TextPiece& piece) {
        _x += piece.Gap;
        if (piece.Letters)
            PlaceWord(piece);
        else if (piece.Picture)
            PlacePicture(piece);
        else
            Begin(piece, piece.First, 0);
    }

    // Gives a character its colours and its space in the line, which starts at `_x`.
    TextCharacter& Begin(const TextPiece& piece, int index, float width) {
        TextCharacter& character = _layout.Characters[static_cast<size_t>(index)];
        character.Line = static_cast<int>(_layout.Lines.size());
        character.Baseline = _baseline;
        character.Link = piece.Look->Link;
        character.Level = piece.Level;
        character.OwnColor = piece.Look->Color.has_value();
        character.Colors.fill(piece.Look->Color.value_or(Color::White()));
        if (_format.HasGradient && !piece.Picture)
            for (size_t i = 0; i < 4; ++i) character.Colors[i] = character.Colors[i] * _format.Gradient[i];
        character.Space = {{_x, _bottom}, {width, _height}};
        return character;
    }

    void PlacePicture(const TextPiece& piece) {
        TextCharacter& character = Begin(piece, piece.First, piece.Width);
        const TextSprite& note = *piece.PictureNote;
        if (note.Color)
            character.Colors.fill(*note.Color);
        else if (!note.Tinted)
            character.Colors.fill(Color::White());
        character.OwnColor = character.OwnColor || note.Color || !note.Tinted;
        const float low = _baseline - piece.Size * SpriteDescent;
        SetCorners(character, {_x, low},
                   {_x + piece.Width - piece.Spacing, low + piece.Size * TextSprite::Height});
        character.Picture = piece.Picture->Picture;
        character.UvMin = piece.Picture->UvMin();
        character.UvMax = piece.Picture->UvMax();
        character.IsSprite = character.Visible = true;
        _x += piece.Width;
    }

    void PlaceWord(const TextPiece& piece) {
        const std::vector<Face::Glyph>& glyphs = piece.Word->Glyphs;
        for (size_t i = 0; i < glyphs.size();) {
            // Glyphs with the same `Character` form a group. They stand for all characters from that index up
            // to the next index that a glyph has.
            size_t end = i;
            float width = 0;
            for (; end < glyphs.size() && glyphs[end].Character == glyphs[i].Character; ++end)
                width += glyphs[end].Advance * piece.Size;
            const int first = static_cast<int>(glyphs[i].Character), next = EndOfGroup(piece, i, end);
            width += piece.Spacing * static_cast<float>(next - first);
            ShareSpace(piece, first, next, width);
            float pen = _x;
            int index = piece.First + first;
            for (; i < end; ++i) {
                if (PlaceGlyph(piece, glyphs[i], pen, index)) index = -1;
                pen += glyphs[i].Advance * piece.Size;
            }
            _x += width;
        }
    }

    static int EndOfGroup(const TextPiece& piece, size_t i, size_t end) {
        const std::vector<Face::Glyph>& glyphs = piece.Word->Glyphs;
        if (piece.Level % 2 != 0) return i > 0 ? static_cast<int>(glyphs[i - 1].Character) : piece.Count;
        return end < glyphs.size() ? static_cast<int>(glyphs[end].Character) : piece.Count;
    }

    // Letters drawn as one glyph get equal parts of its width, so that a caret can stand between them.
    void ShareSpace(const TextPiece& piece, int first, int next, float width) {
        const float start = _x, part = width / static_cast<float>(std::max(next - first, 1));
        for (int i = first; i < next; ++i) {
            const int place = piece.Level % 2 != 0 ? next - 1 - i : i - first;
            _x = start + part * static_cast<float>(place);
            Begin(piece, piece.First + i, part);
        }
        _x = start;
    }

    // False for a glyph that shows nothing. `index` below 0: its character has a picture already, so the
    // glyph gets an entry at the end.
    bool PlaceGlyph(const TextPiece& piece, const Face::Glyph& glyph, float pen, int index) {
        const GlyphAtlas::Place& place =
            GlyphAtlas::Instance().Find(*piece.Letters, glyph.Number, piece.Size);
        if (!place.Page) return false;
        if (index < 0) {
            index = static_cast<int>(_layout.Characters.size());
            const auto of = static_cast<size_t>(piece.First) + glyph.Character;
            _layout.Characters.push_back(_layout.Characters[of]);
        }
        TextCharacter& drawn = _layout.Characters[static_cast<size_t>(index)];
        const glm::vec2 origin(pen + glyph.X * piece.Size, _baseline + glyph.Y * piece.Size);
        SetCorners(drawn, origin + place.Min * piece.Size, origin + place.Max * piece.Size);
        if (piece.Cut.Italic && !piece.Letters->IsItalic())
            for (glm::vec2& corner : drawn.Corners) corner.x += (corner.y - _baseline) * Slant;
        drawn.Picture = place.Page;
        drawn.UvMin = place.UvMin;
        drawn.UvMax = place.UvMax;
        drawn.Visible = true;
        return true;
    }

    static void SetCorners(TextCharacter& character, glm::vec2 low, glm::vec2 high) {
        character.Corners = {low, {low.x, high.y}, high, {high.x, low.y}};
    }

    TextLayout& _layout;
    const TextArranger& _arranger;
    const TextFormat& _format;
    glm::vec2 _room;
    bool _startsAtRight = false;
    float _x = 0, _baseline = 0, _bottom = 0, _height = 0;
};

}  // namespace

glm::vec2 TextLayout::Measure(std::string_view text, const TextFormat& given, float width) {
    TextFormat copy;
    const TextFormat& format = WithFont(given, copy);
    const glm::vec2 margins = MarginsOf(format);
    TextArranger arranger(Tagged(text, format.Markup), format);
    const bool wraps = format.Wrap && width > 0;
    arranger.Run(format.AutoSize ? format.SizeMax : format.Size, wraps ? std::max(width - margins.x, 1.f) : 0,
                 wraps);
    return arranger.Extent + margins;
}

void TextLayout::Arrange(std::string_view text, const TextFormat& given, glm::vec2 box) {
    TextFormat copy;
    const TextFormat& format = WithFont(given, copy);
    const TaggedText& tagged = Tagged(text, format.Markup);
    const glm::vec2 room = glm::max(box - MarginsOf(format), glm::vec2(1));
    TextArranger arranger(tagged, format);
    Size = format.AutoSize ? FitSize(arranger, format, room) : format.Size;
    arranger.Run(Size, room.x, format.Wrap);
    if (format.AutoSize && format.Wrap) CutOff(arranger, room.y);
    Extent = arranger.Extent;
    Links = tagged.Links;
    Lines.clear();
    Length = static_cast<int>(tagged.Characters.size());
    Characters.assign(tagged.Characters.size(), {});
    for (size_t i = 0; i < Characters.size(); ++i) Characters[i].Character = tagged.Characters[i];

    float top = box.y - format.Margins.y;
    if (format.Down == TextDown::Middle) top -= (room.y - Extent.y) / 2;
    if (format.Down == TextDown::Bottom) top -= room.y - Extent.y;
    if (format.Down == TextDown::Midline) {
        // Centres the part from the top of the first line's capitals to the last baseline.
        const float caps = format.Font->Main({.Bold = format.Bold}).CapHeight() * Size;
        const float above = arranger.Lines.front().Ascent - caps;
        top -= (room.y - (Extent.y - above - arranger.Lines.back().Descent)) / 2 - above;
    }
    Placer(*this, arranger, format, room).Run(top);
}

int TextLayout::LinkAt(glm::vec2 point) const {
    for (const TextCharacter& character : Characters)
        if (character.Link >= 0 && character.Space.Contains(point)) return character.Link;
    return -1;
}

std::string TextLayout::LinkText(int link) const {
    std::string text;
    for (int i = 0; i < Length; ++i)
        if (const TextCharacter& character = Characters[static_cast<size_t>(i)]; character.Link == link)
            AppendCharacter(text, character.Character);
    return text;
}

const TextLine& TextLayout::LineOf(int gap) const {
    if (gap >= Length) return Lines.back();
    return Lines[static_cast<size_t>(Characters[static_cast<size_t>(std::max(gap, 0))].Line)];
}

Rect TextLayout::CaretAt(int gap) const {
    if (Lines.empty()) return {};
    const TextLine& line = LineOf(gap);
    const auto at = [&line](float x) { return Rect{{x, line.Bottom}, {0, line.Top - line.Bottom}}; };
    if (gap <= line.First) return at(line.Start);
    if (gap >= Length) return at(line.End);
    const TextCharacter& before = Characters[static_cast<size_t>(gap) - 1];
    const TextCharacter& after = Characters[static_cast<size_t>(gap)];
    // Where directions meet, the caret stands beside the character with the lower Level, so that no two gaps
    // have the same place.
    if (before.Level < after.Level)
        return at(before.IsRightToLeft() ? before.Space.Min.x : before.Space.Max().x);
    return at(after.IsRightToLeft() ? after.Space.Max().x : after.Space.Min.x);
}

int TextLayout::GapAt(glm::vec2 point) const {
    if (Lines.empty()) return 0;
    // First the nearest line, then the nearest gap in it.
    const auto away = [&](const TextLine& line) { return std::abs((line.Top + line.Bottom) / 2 - point.y); };
    const TextLine& line = *std::ranges::min_element(Lines, {}, away);
    const int end = line.First + line.Count;
    int nearest = line.First;
    for (int gap = line.First; gap < end; ++gap)
        if (std::abs(CaretAt(gap).Min.x - point.x) < std::abs(CaretAt(nearest).Min.x - point.x))
            nearest = gap;
    // The gap after a blank or break at the end of a line belongs to the next line.
    const char32_t last = line.Count > 0 ? Characters[static_cast<size_t>(end) - 1].Character : 0;
    if (&line != &Lines.back() && (IsBlank(last) || last == '\n')) return nearest;
    return std::abs(line.End - point.x) < std::abs(CaretAt(nearest).Min.x - point.x) ? end : nearest;
}

}  // namespace engine
