#pragma once
#include "engine/core/Color.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The look of a stretch of characters, from the tags around it.
struct TextLook {
    bool Bold = false, Italic = false, SmallCaps = false, NoBreak = false;
    std::optional<engine::Color> Color{};
    float SizeChange = 0;              // added to the font size; makes no text smaller than 16
    std::optional<float> Width{};      // the width of the lines, as a part of the box's
    float Indent = 0, LineIndent = 0;  // parts of the box's width: for all lines, for a paragraph's first
    float LineHeight = 1;              // a factor of the font's own line height
    float LineUnits = 0;               // above 0: the line height itself, in units
    float Spacing = 0;                 // between characters, in em
    int Link = -1;                     // number of the link that it belongs to
    friend bool operator==(const TextLook&, const TextLook&) = default;
};

struct TextSprite {
    static constexpr char32_t Mark = 0xFFFC;  // stands for the sprite in the text
    static constexpr float Height = 1.1f;     // height of a sprite, as a part of the font size

    std::string Name{};
    std::optional<engine::Color> Color{};
    bool Tinted = false;  // takes the colour of the text
};

// A text without its tags: a look for each character. Each TextSprite::Mark is an inline picture, in the
// order of Sprites.
struct TaggedText {
    std::u32string Characters{};
    std::vector<uint16_t> LookOf{};
    std::vector<TextLook> Looks{};
    std::vector<TextSprite> Sprites{};
    std::vector<std::string> Links{};  // ids of the links
};

// False for a carriage return and for TextSprite::Mark: ReadTags drops them from a given text. Text fields
// refuse them too, so that the caret's place is the same in the typed text and in the shown text.
bool IsShown(char32_t character);

// Tags: b i smallcaps nobr color size width indent line-indent line-height cspace sprite link, <#RGB> and
// longer, and their closing tags. An open tag holds to the end; what is no tag is shown as it stands.
TaggedText ReadTags(std::string_view text, bool markup = true);

}  // namespace engine
