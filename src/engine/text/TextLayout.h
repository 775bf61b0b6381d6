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
};  // Midline: the letters' own middle, without room for tails
ENUM_NAMES(TextDown, Top, Middle, Bottom, Midline)

struct TextFormat {
    std::shared_ptr<engine::Font> Font{};
    float Size = 32;
    bool AutoSize = false;   // as large as fits without cutting a word, between the two
    bool CutsWords = false;  // ... or with long ones cut
    float SizeMin = 12, SizeMax = 72;
    bool Bold = false, SmallCaps = false;
    bool Markup = true, Wrap = true;
    TextAcross Across = TextAcross::Left;
    TextDown Down = TextDown::Top;
    float LineSpacing = 0, ParagraphSpacing = 0, CharacterSpacing = 0;  // in hundredths of the font size
    glm::vec4 Margins{0, 0, 0, 0};                                      // left, top, right, bottom
    bool HasGradient = false;                                           // of each character
    std::array<engine::Color, 4> Gradient{};  // corners: bottom left, top left, top right, bottom right
    friend bool operator==(const TextFormat&, const TextFormat&) = default;
};

// A character as it is drawn. Its corners may be changed before that: each layout starts flat.
struct TextCharacter {
    char32_t Character = 0;
    bool Visible = false;
    int Level = 0;  // how deep its direction lies in others: odd ones run from right to left
    int Line = 0;
    float Baseline = 0;
    std::array<glm::vec2, 4> Corners{};  // bottom left, top left, top right, bottom right
    std::array<engine::Color, 4> Colors{};
    bool OwnColor = false;  // from a tag, or that of a picture: it takes the place of the text's
    std::shared_ptr<engine::Texture> Picture{};
    bool IsSprite = false;
    glm::vec2 UvMin{0, 0}, UvMax{0, 0};
    int Link = -1;
    Rect Space{};  // what it takes up in its line

    bool IsRightToLeft() const { return Level % 2 != 0; }
};

struct TextLine {
    int First = 0, Count = 0;
    float Baseline = 0, Left = 0, Width = 0, Top = 0, Bottom = 0;
    bool StartsAtRight = false;
    float Start = 0, End = 0;  // where reading does, with the blanks that hang over
};

// A text laid out in a box whose lower left corner is (0, 0).
class TextLayout {
  public:
    void Arrange(std::string_view text, const TextFormat& format, glm::vec2 box);

    // In the order of the text, `Length` of them. What some of them need beside their own picture, such as a
    // mark above, follows.
    std::vector<TextCharacter> Characters{};
    int Length = 0;
    std::vector<TextLine> Lines{};
    std::vector<std::string> Links{};  // their ids
    float Size = 0;                    // the font size that was used
    glm::vec2 Extent{0, 0};            // of the text, without margins

    int LinkAt(glm::vec2 point) const;  // -1 for none
    std::string LinkText(int link) const;

    // Gaps between characters are numbered from 0, before the first, to Length. A caret's rectangle has no
    // width; it stands where a letter of the paragraph's direction would come.
    Rect CaretAt(int gap) const;
    int GapAt(glm::vec2 point) const;
    const TextLine& LineOf(int gap) const;  // the later one of two; there is one as soon as it is arranged

    // What a text asks for, margins included; in lines of this width, or in one.
    static glm::vec2 Measure(std::string_view text, const TextFormat& format, float width);
};

}  // namespace engine
