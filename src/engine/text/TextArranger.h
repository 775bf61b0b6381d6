#pragma once
#include "engine/text/Font.h"
#include "engine/text/TextLayout.h"
#include "engine/text/TextRules.h"
#include "engine/text/TextTags.h"

#include <memory>
#include <vector>

namespace engine {

// Characters that stand together: of one look, one face and one direction. Lines break between pieces only.
struct TextPiece {
    int First = 0, Count = 0;
    const TextLook* Look = nullptr;
    FontCut Cut{};
    const Face* Letters = nullptr;  // none for a picture or the end of a paragraph
    std::shared_ptr<const Face::Word> Word{};
    std::shared_ptr<const Sprite> Picture{};
    const TextSprite* PictureNote = nullptr;
    bool Small = false;  // capitals in place of small letters
    bool Blank = false, NewLine = false, BreakAfter = false;
    uint8_t Level = 0, Paragraph = 0;
    float Size = 0, Width = 0, Spacing = 0;
    float Gap = 0;  // empty width before the piece, up to where an indent begins
};

// Cuts a text into pieces and puts them into lines.
class TextArranger {
  public:
    TextArranger(const TaggedText& text, const TextFormat& format);

    // The tags "indent", "line-indent" and "width" give parts of `width`. Without `wrap`, lines may be longer
    // than `width`.
    void Run(float size, float width, bool wrap);

    struct Line {
        int First = 0, Count = 0;      // first piece and number of pieces
        float Width = 0, Hanging = 0;  // width of the visible part, and of the blanks behind it
        float Indent = 0;
        float Ascent = 0, Descent = 0, Height = 0;
        bool EndsParagraph = false;
    };
    std::vector<TextPiece> Pieces{};
    std::vector<Line> Lines{};
    glm::vec2 Extent{0, 0};
    bool HasCutWords = false;  // a word was too long for its line

  private:
    const TextLook& LookAt(size_t i) const { return _text.Looks[_text.LookOf[i]]; }
    bool IsSmall(size_t i) const;
    size_t EndOfLetter(size_t i) const;
    void Cut();
    void CutWord(TextPiece& piece);
    void Shape(TextPiece& piece) const;
    void Resize(TextPiece& piece) const;
    void SplitLong(size_t at, float room);

    void FillLines(float width, bool wrap);
    size_t EndOfLine(size_t start, float width, float indent, float room);
    void Measure(Line& line);

    const TaggedText& _text;
    const TextFormat& _format;
    std::vector<bool> _breaks;
    TextDirections _directions;
    float _size = 0;
};

}  // namespace engine
