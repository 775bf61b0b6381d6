#pragma once
#include "engine/core/Color.h"
#include "engine/core/RectTransform.h"
#include "engine/data/EnumNames.h"

#include <array>
#include <glm/vec2.hpp>
#include <glm/vec4.hpp>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Font;
class Sprite;
class Texture;

enum class TextAcross { Left, Center, Right };
ENUM_NAMES(TextAcross, Left, Center, Right)
enum class TextDown {
    Top,
    Middle,
    Bottom,
    Midline
};  // Midline: centres the part from the top of the capitals to the last baseline
ENUM_NAMES(TextDown, Top, Middle, Bottom, Midline)

struct TextFormat {
    std::shared_ptr<engine::Font> Font{};
    float Size = 32;
    bool AutoSize = false;   // as large as fits without cutting a word, from SizeMin to SizeMax
    bool CutsWords = false;  // AutoSize may cut words that are longer than a line
    float SizeMin = 12, SizeMax = 72;
    bool Bold = false, SmallCaps = false;
    bool Markup = true, Wrap = true;
    TextAcross Across = TextAcross::Left;
    TextDown Down = TextDown::Top;
    float LineSpacing = 0, ParagraphSpacing = 0, CharacterSpacing = 0;  // in hundredths of the font size
    glm::vec4 Margins{0, 0, 0, 0};                                      // left, top, right, bottom
    bool HasGradient = false;                 // each character shows the whole gradient
    std::array<engine::Color, 4> Gradient{};  // corners: bottom left, top left, top right, bottom right
    friend bool operator==(const TextFormat&, const TextFormat&) = default;
};

// A laid out character. Its corners may be moved before it is drawn; a new layout puts them back.
struct TextCharacter {
    char32_t Character = 0;
    bool Visible = false;
    int Level = 0;  // nesting of text directions: characters of odd levels run from right to left
    int Line = 0;
    float Baseline = 0;
    std::array<glm::vec2, 4> Corners{};  // bottom left, top left, top right, bottom right
    std::array<engine::Color, 4> Colors{};
    bool OwnColor = false;  // the colour is from a tag or a picture, and replaces that of the text
    std::shared_ptr<engine::Texture> Picture{};
    bool IsSprite = false;
    glm::vec2 UvMin{0, 0}, UvMax{0, 0};
    int Link = -1;
    Rect Space{};  // the area that the character takes up in its line

    bool IsRightToLeft() const { return Level % 2 != 0; }
};

struct TextLine {
    int First = 0, Count = 0;
    float Baseline = 0, Left = 0, Width = 0, Top = 0, Bottom = 0;
    bool StartsAtRight = false;
    float Start = 0, End = 0;  // where reading starts and ends, with the blanks that hang over
};

// A text laid out in a box whose lower left corner is (0, 0).
class TextLayout {
  public:
    // With AutoSize and Wrap, lines that have no room even at the smallest size are left out.
    void Arrange(std::string_view text, const TextFormat& format, glm::vec2 box);

    // The first `Length` entries are the characters of the text, in its order. Further glyphs of a character,
    // such as a mark above it, follow.
    std::vector<TextCharacter> Characters{};
    int Length = 0;
    std::vector<TextLine> Lines{};
    std::vector<std::string> Links{};  // ids of the links
    float Size = 0;                    // the font size that was used
    glm::vec2 Extent{0, 0};            // size of the text, without margins

    int LinkAt(glm::vec2 point) const;  // -1 for none
    std::string LinkText(int link) const;

    // Gaps between characters are numbered from 0, before the first, to Length. A caret's rectangle has no
    // width, and the height of its line.
    Rect CaretAt(int gap) const;
    int GapAt(glm::vec2 point) const;
    const TextLine& LineOf(int gap) const;  // a gap at a line's end belongs to the next line

    // The size of a text with its margins, in lines of `width`; 0: lines end only at line breaks.
    // AutoSize counts as SizeMax.
    static glm::vec2 Measure(std::string_view text, const TextFormat& format, float width);
};

}  // namespace engine
