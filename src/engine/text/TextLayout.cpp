#include "engine/text/TextLayout.h"

#include "engine/data/Unicode.h"
#include "engine/render/Sprite.h"
#include "engine/text/Font.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/text/TextTags.h"

#include <fribidi.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <unordered_map>

namespace engine {
namespace {

constexpr float SmallCapsScale = 0.8f;
constexpr float SpriteHeight = 1.1f;  // of the font size
constexpr float Slant = 0.2f;
constexpr size_t MostWords = 4096;  // that stay shaped
constexpr char32_t Picture = 0xFFFC;

bool IsBlank(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000; }
bool IsBetweenAnything(char32_t c) {  // lines may break before and after
    return (c >= 0x2E80 && c < 0xA4D0) || (c >= 0xAC00 && c < 0xD7B0) || (c >= 0xF900 && c < 0xFB00) ||
           (c >= 0xFF00 && c < 0xFFF0);
}
bool ClosesSentence(char32_t c) {
    return std::u32string_view(U"、。，．：；！？）」』】〉》").find(c) != std::u32string_view::npos;
}

// Shaped words, in parts of the font size: the same words come again and again.
struct Word {
    const engine::Face* Face = nullptr;
    std::vector<engine::Face::Glyph> Glyphs{};
    float Advance = 0;
};
const Word& Shaped(const Face& face, std::u32string_view text, bool rightToLeft) {
    static std::unordered_map<std::u32string, Word> words;
    std::u32string key(text);
    key += static_cast<char32_t>(face.Number() * 2 + (rightToLeft ? 1 : 0));
    if (const auto known = words.find(key); known != words.end()) return known->second;
    if (words.size() >= MostWords) words.clear();
    Word word{&face, face.Shape(text, rightToLeft), 0};
    for (const Face::Glyph& glyph : word.Glyphs) word.Advance += glyph.Advance;
    return words.emplace(std::move(key), std::move(word)).first->second;
}

// Characters that stand together: of one look, one face and one direction. Lines break between pieces only.
struct Piece {
    int First = 0, Count = 0;
    engine::Word Shape{};
    const TextLook* Look = nullptr;
    const engine::Sprite* Sprite = nullptr;
    const TextSprite* SpriteNote = nullptr;
    float Size = 0, Width = 0;
    bool Blank = false, BreakAfter = false, NewLine = false;
    uint8_t Level = 0;  // odd: right to left
};

const std::shared_ptr<Sprite>& InlineSprite(const std::string& name) {
    static std::unordered_map<std::string, std::shared_ptr<Sprite>> sprites;
    auto& sprite = sprites[name];
    if (!sprite) sprite = Sprite::Load("ui/sprite_" + name);
    return sprite;
}

std::vector<uint8_t> Levels(const std::u32string& text) {
    // Only texts with such letters need the order of mixed directions.
    if (std::none_of(text.begin(), text.end(),
                     [](char32_t c) { return c >= 0x0590 && (c < 0x0900 || (c >= 0xFB1D && c < 0xFF00)); }))
        return {};
    const auto length = static_cast<FriBidiStrIndex>(text.size());
    std::vector<FriBidiChar> characters(text.begin(), text.end());
    std::vector<FriBidiLevel> levels(text.size());
    FriBidiParType direction = FRIBIDI_PAR_ON;
    if (fribidi_log2vis(characters.data(), length, &direction, nullptr, nullptr, nullptr, levels.data()) == 0)
        return {};
    return {levels.begin(), levels.end()};
}

class Arranger {
  public:
    Arranger(const TaggedText& text, const TextFormat& format)
        : _text(text), _format(format), _levels(Levels(text.Characters)) {}

    struct Line {
        int First = 0, Count = 0;  // pieces
        float Width = 0, Ascent = 0, Descent = 0, Height = 0, Indent = 0, Room = 0;
        bool EndsParagraph = false;
    };
    std::vector<Piece> Pieces{};
    std::vector<Line> Lines{};
    glm::vec2 Extent{0, 0};

    void Run(float size, float width) {
        _size = size;
        Cut();
        Wrap(width);
        Extent = {0, 0};
        for (const Line& line : Lines) {
            Extent.x = std::max(Extent.x, line.Width + line.Indent);
            Extent.y += line.Height;
        }
        // The last line needs no room below its letters but their tails.
        if (!Lines.empty()) Extent.y += Lines.back().Ascent + Lines.back().Descent - Lines.back().Height;
    }

  private:
    float SizeOf(const TextLook& look) const { return std::max(1.f, _size + look.SizeChange); }
    const TextLook& LookAt(size_t i) const { return _text.Looks[_text.LookOf[i]]; }
    bool IsSmall(size_t i) const {
        return (_format.SmallCaps || LookAt(i).SmallCaps) &&
               ToUpper(_text.Characters[i]) != _text.Characters[i];
    }

    void Cut() {
        Pieces.clear();
        const std::u32string& all = _text.Characters;
        size_t sprite = 0;
        for (size_t i = 0; i < all.size();) {
            Piece piece;
            piece.First = static_cast<int>(i);
            piece.Look = &LookAt(i);
            piece.Size = SizeOf(*piece.Look);
            piece.Level = _levels.empty() ? 0 : _levels[i];
            if (all[i] == '\n') {
                piece.Count = 1;
                piece.NewLine = true;
            } else if (all[i] == Picture) {
                piece.Count = 1;
                piece.SpriteNote = &_text.Sprites[sprite++];
                piece.Sprite = InlineSprite(piece.SpriteNote->Name).get();
                const glm::vec2 shape = piece.Sprite->Size();
                piece.Width = piece.Size * SpriteHeight * (shape.y > 0 ? shape.x / shape.y : 1);
            } else {
                CutWord(piece, i);
            }
            i += static_cast<size_t>(piece.Count);
            Pieces.push_back(std::move(piece));
        }
    }

    void CutWord(Piece& piece, size_t i) {
        const std::u32string& all = _text.Characters;
        const bool bold = _format.Bold || piece.Look->Bold, small = IsSmall(i);
        const Font& font = *_format.Font;
        const Face& face = font.For(all[i], bold);
        piece.Blank = IsBlank(all[i]);
        std::u32string word;
        size_t end = i;
        for (; end < all.size(); ++end) {
            const char32_t c = all[end];
            if (c == '\n' || c == Picture || IsBlank(c) != piece.Blank ||
                _text.LookOf[end] != _text.LookOf[i] || IsSmall(end) != small)
                break;
            if (!_levels.empty() && _levels[end] != piece.Level) break;
            if (end > i && &font.For(c, bold) != &face && !(c >= 0x0300 && c < 0x0370)) break;
            if (end > i && (IsBetweenAnything(c) || IsBetweenAnything(all[end - 1])) && !ClosesSentence(c))
                break;
            word += small ? ToUpper(c) : c == '\t' ? U' ' : c;
        }
        piece.Count = static_cast<int>(end - i);
        piece.BreakAfter =
            !piece.Look->NoBreak &&
            (piece.Blank || all[end - 1] == '-' ||
             (end < all.size() && (IsBetweenAnything(all[end - 1]) || IsBetweenAnything(all[end])) &&
              !ClosesSentence(all[end])));
        if (small) piece.Size *= SmallCapsScale;
        piece.Shape = Shaped(face, word, piece.Level % 2 != 0);
        piece.Width = piece.Shape.Advance * piece.Size + SpacingOf(piece) * static_cast<float>(piece.Count);
    }

    float SpacingOf(const Piece& piece) const {
        return (piece.Look->Spacing + _format.CharacterSpacing / 100) * piece.Size;
    }

    // Splits a piece that is wider than a line by itself.
    void SplitLong(size_t at, float room) {
        Piece& whole = Pieces[at];
        const std::u32string_view all = _text.Characters;
        float width = 0;
        int fits = 0;
        for (const Face::Glyph& glyph : whole.Shape.Glyphs) {
            width += glyph.Advance * whole.Size + SpacingOf(whole);
            if (width > room && fits > 0) break;
            ++fits;
        }
        fits = std::clamp(fits, 1, whole.Count - 1);
        Piece rest = whole;
        const auto shape = [&](Piece& piece, int first, int count) {
            piece.First = first;
            piece.Count = count;
            std::u32string word;
            for (int i = first; i < first + count; ++i)
                word += IsSmall(static_cast<size_t>(i)) ? ToUpper(all[static_cast<size_t>(i)])
                                                        : all[static_cast<size_t>(i)];
            piece.Shape = Shaped(*piece.Shape.Face, word, piece.Level % 2 != 0);
            piece.Width = piece.Shape.Advance * piece.Size + SpacingOf(piece) * static_cast<float>(count);
        };
        shape(rest, whole.First + fits, whole.Count - fits);
        shape(whole, whole.First, fits);
        whole.BreakAfter = true;
        Pieces.insert(Pieces.begin() + static_cast<ptrdiff_t>(at) + 1, std::move(rest));
    }

    void Wrap(float width) {
        Lines.clear();
        size_t start = 0;
        bool newParagraph = true;
        do {
            Line line;
            line.First = static_cast<int>(start);
            if (start < Pieces.size() && std::isfinite(width)) {
                const TextLook& look = *Pieces[start].Look;
                line.Indent = (look.Indent + (newParagraph ? look.LineIndent : 0)) * width;
                line.Room = look.Width.value_or(1) * width;
            } else {
                line.Room = width;
            }
            const size_t end = EndOfLine(start, line.Room - line.Indent);
            newParagraph = end > start && Pieces[end - 1].NewLine;
            line.Count = static_cast<int>(end - start);
            line.EndsParagraph = newParagraph || end == Pieces.size();
            size_t shown = end;
            while (shown > start && (Pieces[shown - 1].Blank || Pieces[shown - 1].NewLine)) --shown;
            for (size_t i = start; i < shown; ++i) line.Width += Pieces[i].Width;
            Measure(line);
            Lines.push_back(line);
            start = end;
        } while (start < Pieces.size() || newParagraph);
    }

    size_t EndOfLine(size_t start, float room) {
        float width = 0;
        size_t breakAt = start;
        for (size_t i = start; i < Pieces.size(); ++i) {
            if (Pieces[i].NewLine) return i + 1;
            if (!Pieces[i].Blank && width + Pieces[i].Width > room + 0.01f) {
                if (breakAt > start) return breakAt;
                if (i > start) return i;
                if (Pieces[i].Count > 1) {
                    SplitLong(i, room);
                    return i + 1;
                }
            }
            width += Pieces[i].Width;
            if (Pieces[i].BreakAfter) breakAt = i + 1;
        }
        return Pieces.size();
    }

    void Measure(Line& line) {
        const Face& face = _format.Font->Main(_format.Bold);
        float natural = 0, units = 0, factor = 0;
        for (int i = line.First; i < line.First + line.Count; ++i) {
            const Piece& piece = Pieces[static_cast<size_t>(i)];
            line.Ascent = std::max(line.Ascent, face.Ascent() * piece.Size);
            line.Descent = std::max(line.Descent, face.Descent() * piece.Size);
            natural = std::max(natural, face.LineHeight() * piece.Size);
            units = std::max(units, piece.Look->LineUnits);
            factor = std::max(factor, piece.Look->LineHeight);
        }
        if (line.Count == 0) {
            line.Ascent = face.Ascent() * _size;
            line.Descent = face.Descent() * _size;
            natural = face.LineHeight() * _size;
            factor = 1;
        }
        line.Height = units > 0 ? units : natural * factor + _format.LineSpacing / 100 * _size;
        if (line.EndsParagraph) line.Height += _format.ParagraphSpacing / 100 * _size;
    }

    const TaggedText& _text;
    const TextFormat& _format;
    std::vector<uint8_t> _levels;
    float _size = 0;
};

const TaggedText& Tagged(std::string_view text, bool markup) {
    // Measuring and laying out ask for the same text in turn.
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

const TextFormat& Checked(const TextFormat& format, TextFormat& copy) {
    if (format.Font) return format;
    copy = format;
    copy.Font = Font::Load("Lato");
    return copy;
}

// The largest size at which the text fits.
float FitSize(Arranger& arranger, const TextFormat& format, glm::vec2 room) {
    float low = format.SizeMin, high = format.SizeMax;
    const auto fits = [&](float size) {
        arranger.Run(size, format.Wrap ? room.x : std::numeric_limits<float>::infinity());
        return arranger.Extent.x <= room.x + 0.01f && arranger.Extent.y <= room.y + 0.01f;
    };
    if (fits(high)) return high;
    while (high - low > 0.5f) {
        const float middle = (low + high) / 2;
        (fits(middle) ? low : high) = middle;
    }
    return low;
}

}  // namespace

glm::vec2 TextLayout::Measure(std::string_view text, const TextFormat& given, float width) {
    TextFormat copy;
    const TextFormat& format = Checked(given, copy);
    const glm::vec2 margins(format.Margins.x + format.Margins.z, format.Margins.y + format.Margins.w);
    Arranger arranger(Tagged(text, format.Markup), format);
    arranger.Run(
        format.AutoSize ? format.SizeMax : format.Size,
        format.Wrap && width > 0 ? std::max(width - margins.x, 1.f) : std::numeric_limits<float>::infinity());
    return text.empty() ? margins + glm::vec2(0, arranger.Extent.y) : arranger.Extent + margins;
}

void TextLayout::Arrange(std::string_view text, const TextFormat& given, glm::vec2 box) {
    TextFormat copy;
    const TextFormat& format = Checked(given, copy);
    const TaggedText& tagged = Tagged(text, format.Markup);
    const glm::vec2 room =
        glm::max(box - glm::vec2(format.Margins.x + format.Margins.z, format.Margins.y + format.Margins.w),
                 glm::vec2(1));
    Arranger arranger(tagged, format);
    Size = format.AutoSize ? FitSize(arranger, format, room) : format.Size;
    arranger.Run(Size, format.Wrap ? room.x : std::numeric_limits<float>::infinity());
    Extent = arranger.Extent;
    Links = tagged.Links;
    Lines.clear();
    Characters.assign(tagged.Characters.size(), {});
    for (size_t i = 0; i < Characters.size(); ++i) Characters[i].Character = tagged.Characters[i];

    float top = box.y - format.Margins.y;
    if (format.Down == TextDown::Middle) top -= (room.y - Extent.y) / 2;
    if (format.Down == TextDown::Bottom) top -= room.y - Extent.y;
    if (format.Down == TextDown::Midline && !arranger.Lines.empty()) {
        // From the top of the first line's capitals to the last baseline.
        const float caps = format.Font->Main(format.Bold).CapHeight() * Size;
        const float shown = Extent.y - arranger.Lines.front().Ascent + caps - arranger.Lines.back().Descent;
        top -= (room.y - shown) / 2 - (arranger.Lines.front().Ascent - caps);
    }

    for (size_t number = 0; number < arranger.Lines.size(); ++number) {
        const auto& line = arranger.Lines[number];
        const float free = room.x - line.Indent - line.Width;
        float x = format.Margins.x + line.Indent +
                  (format.Across == TextAcross::Center  ? free / 2
                   : format.Across == TextAcross::Right ? free
                                                        : 0);
        const float baseline = top - line.Ascent;
        int first = static_cast<int>(Characters.size()), last = -1;
        std::vector<const Piece*> order;
        for (int i = line.First; i < line.First + line.Count; ++i)
            order.push_back(&arranger.Pieces[static_cast<size_t>(i)]);
        // Runs of right-to-left pieces stand the other way round, the deepest first.
        uint8_t deepest = 0;
        for (const Piece* piece : order) deepest = std::max(deepest, piece->Level);
        for (uint8_t level = deepest; level > 0; --level)
            for (size_t start = 0; start < order.size();) {
                size_t end = start;
                while (end < order.size() && order[end]->Level >= level) ++end;
                std::reverse(order.begin() + static_cast<ptrdiff_t>(start),
                             order.begin() + static_cast<ptrdiff_t>(end));
                start = end + 1;
            }
        for (const Piece* piece : order) {
            first = std::min(first, piece->First);
            last = std::max(last, piece->First + piece->Count - 1);
            const auto begin = [&](TextCharacter& character, float width) {
                character.Line = static_cast<int>(number);
                character.Baseline = baseline;
                character.Link = piece->Look->Link;
                const Color color = piece->Look->Color.value_or(Color::White());
                character.OwnColor = piece->Look->Color.has_value();
                character.Colors.fill(color);
                character.Space = {{x, baseline - line.Descent}, {width, line.Ascent + line.Descent}};
            };
            if (piece->Sprite) {
                TextCharacter& character = Characters[static_cast<size_t>(piece->First)];
                begin(character, piece->Width);
                const float height = piece->Size * SpriteHeight, low = baseline - piece->Size * 0.2f;
                character.Corners = {glm::vec2(x, low),
                                     {x, low + height},
                                     {x + piece->Width, low + height},
                                     {x + piece->Width, low}};
                character.Picture = piece->Sprite->Picture;
                character.UvMin = piece->Sprite->UvMin();
                character.UvMax = piece->Sprite->UvMax();
                character.IsSprite = character.Visible = true;
                character.OwnColor = !piece->SpriteNote->Tinted;
                character.Colors.fill(piece->SpriteNote->Color.value_or(
                    piece->SpriteNote->Tinted ? piece->Look->Color.value_or(Color::White())
                                              : Color::White()));
                x += piece->Width;
                continue;
            }
            const float spacing = (piece->Look->Spacing + format.CharacterSpacing / 100) * piece->Size;
            for (const Face::Glyph& glyph : piece->Shape.Glyphs) {
                size_t index = static_cast<size_t>(piece->First) +
                               std::min<size_t>(glyph.Character, static_cast<size_t>(piece->Count) - 1);
                const float advance = glyph.Advance * piece->Size;
                const GlyphAtlas::Place& place =
                    GlyphAtlas::Instance().Find(*piece->Shape.Face, glyph.Number, piece->Size);
                if (Characters[index].Visible && place.Page) {
                    // A second glyph for one character, such as the mark on a letter, stands at the end of
                    // the list.
                    index = Characters.size();
                    Characters.emplace_back().Character =
                        Characters[static_cast<size_t>(piece->First)].Character;
                }
                TextCharacter& drawn = Characters[index];
                begin(drawn, advance);
                if (place.Page) {
                    const glm::vec2 origin(x + glyph.X * piece->Size, baseline + glyph.Y * piece->Size);
                    const glm::vec2 low = origin + place.Min * piece->Size,
                                    high = origin + place.Max * piece->Size;
                    drawn.Corners = {low, {low.x, high.y}, high, {high.x, low.y}};
                    if (piece->Look->Italic)
                        for (glm::vec2& corner : drawn.Corners) corner.x += (corner.y - baseline) * Slant;
                    drawn.Picture = place.Page;
                    drawn.UvMin = place.UvMin;
                    drawn.UvMax = place.UvMax;
                    drawn.Visible = true;
                    if (format.Gradient)
                        for (size_t c = 0; c < 4; ++c)
                            drawn.Colors[c] = drawn.Colors[c] * (*format.Gradient)[c];
                }
                x += advance + spacing;
            }
        }
        Lines.push_back({first, last - first + 1, baseline, line.Width, top, baseline - line.Descent});
        top -= line.Height;
    }
}

int TextLayout::LinkAt(glm::vec2 point) const {
    for (const TextCharacter& character : Characters)
        if (character.Link >= 0 && character.Space.Contains(point)) return character.Link;
    return -1;
}

}  // namespace engine
