/*
 * Turns words into placed glyphs with HarfBuzz and glyphs into grey pictures with FreeType. The
 * font file is opened at the first question and the result is remembered, also when it fails; a
 * missing font then gives boxes and typical measures instead of errors. Shaping and drawing share
 * one FreeType face with one current size, so each sets the size it needs before it works. Widths
 * and heights of text are parts of the font size, while pictures are in pixels.
 */
#include "engine/text/Face.h"

#include "engine/core/Log.h"
#include "engine/text/TextRules.h"

#include <hb-ft.h>
#include <hb.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <filesystem>
#include <unordered_map>

namespace engine {
namespace {

constexpr int ShapingSize = 1000;  // font size in pixels for measuring: fine enough for results to be scaled
// Counted for each direction of the text on its own.
constexpr size_t MostWords = 4096;

// Returns the first match, so the folder from the environment variable wins over the assets, and
// those over the system's fonts. The list is made once, and the result is empty if no folder has
// the file.
std::string FindFile(const std::string& name) {
    static const std::vector<std::string> folders = [] {
        std::vector<std::string> all;
        if (const char* own = std::getenv("QUILLVANE_FONTS")) all.emplace_back(own);
        for (const char* folder : {"assets/fonts", "/usr/share/fonts/truetype", "/usr/share/fonts/opentype"})
            all.emplace_back(folder);
        return all;
    }();
    for (const std::string& folder : folders)
        if (const auto path = std::filesystem::path(folder) / name; std::filesystem::exists(path))
            return path.string();
    return {};
}

FT_Library Library() {
    // One library for all faces. It is never released, so faces can still be closed late in the
    // program's end.
    static FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return library;
}

// is_transparent allows a search with a string_view, without building a string for each word that
// is already known.
struct WordHash {
    using is_transparent = void;
    size_t operator()(std::u32string_view text) const { return std::hash<std::u32string_view>()(text); }
};
using Words =
    std::unordered_map<std::u32string, std::shared_ptr<const Face::Word>, WordHash, std::equal_to<>>;

// The glyph that replaces the letters of a missing font.
constexpr uint32_t Box = 1;
constexpr float BoxAdvance = 0.6f;

Face::Word Boxes(std::u32string_view text, bool rightToLeft) {
    Face::Word word;
    for (size_t i = 0; i < text.size(); ++i) {
        // Glyphs are listed from left to right, so text that runs to the left is walked from its
        // end: three letters give the places 2, 1, 0.
        const size_t at = rightToLeft ? text.size() - 1 - i : i;
        if (IsUnseen(text[at])) continue;
        // Glyph 0 has a width but no picture, because Draw gives an empty one for it when the font
        // is missing.
        word.Glyphs.push_back({IsBlank(text[at]) ? 0 : Box, static_cast<uint32_t>(at), BoxAdvance});
        word.Width += BoxAdvance;
    }
    return word;
}

// Size 32 gives a frame 16 wide, 22 high and 2 thick, which starts 2 pixels to the right and
// stands on the baseline.
Face::Picture DrawBox(int size) {
    const int width = size / 2, height = size * 7 / 10, line = std::max(size / 16, 1);
    Face::Picture box{width, height, line, height, {}};
    // A pixel is part of the frame if its distance to the nearest edge is less than the line's
    // thickness. With a width of 16 and a line of 2 these are the columns 0, 1, 14 and 15, and
    // rows likewise.
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            box.Grey.push_back(std::min({x, y, width - 1 - x, height - 1 - y}) < line ? 255 : 0);
    return box;
}

}  // namespace

// What an open font needs. Size repeats the face's current size to save needless changes, so the
// face may be resized through SetSize alone.
struct Face::Opened {
    FT_Face Type = nullptr;
    hb_font_t* Shaper = nullptr;
    hb_buffer_t* Buffer = nullptr;
    int Size = 0;
    float CapHeight = 0;
    std::array<engine::Words, 2> Words{};  // shaped words, for each direction of the text

    void SetSize(int pixels) {
        if (pixels == Size) return;
        Size = pixels;
        FT_Set_Pixel_Sizes(Type, 0, static_cast<FT_UInt>(pixels));
    }
    // Fonts measure in their own units: 500 units of 1000 give 0.5. Open turns away fonts with 0
    // units, so the division holds.
    float PartOfSize(int units) const { return static_cast<float>(units) / Type->units_per_EM; }
    ~Opened() {
        // Also runs for a font that failed to open, when the shaper and buffer are still null. The
        // shaper has its own reference to the face and gives it back first.
        hb_buffer_destroy(Buffer);
        hb_font_destroy(Shaper);
        if (Type) FT_Done_Face(Type);
    }
};

Face::Face(std::string file) : _file(std::move(file)) {
    static uint32_t last = 0;
    _number = ++last;
}
Face::~Face() = default;

Face::Opened* Face::Open() const {
    // A failure is remembered, so a missing font is searched for and logged once.
    if (_opened || _failed) return _opened.get();
    auto opened = std::make_unique<Opened>();
    const std::string path = FindFile(_file);
    if (path.empty() || FT_New_Face(Library(), path.c_str(), 0, &opened->Type) != 0 ||
        opened->Type->units_per_EM == 0) {
        _failed = true;
        LogError("There is no font " + _file);
        return nullptr;
    }
    // The size has to be set before the shaper is made, which takes its scale from the face.
    opened->SetSize(ShapingSize);
    opened->Shaper = hb_ft_font_create_referenced(opened->Type);
    hb_ft_font_set_load_flags(opened->Shaper, FT_LOAD_NO_HINTING);
    opened->Buffer = hb_buffer_create();
    // FreeType measures in 64ths of a pixel: a bearing of 45824 is 716 pixels, or 0.716 of the
    // size.
    opened->CapHeight = FT_Load_Char(opened->Type, 'H', FT_LOAD_NO_HINTING) == 0
                            ? static_cast<float>(opened->Type->glyph->metrics.horiBearingY) / 64 / ShapingSize
                            : 0.7f;
    _opened = std::move(opened);
    return _opened.get();
}

bool Face::Has(char32_t character) const {
    const Opened* opened = Open();
    // Index 0 is the font's glyph for missing characters.
    return opened && FT_Get_Char_Index(opened->Type, character) != 0;
}

bool Face::IsItalic() const {
    const Opened* opened = Open();
    return opened && (opened->Type->style_flags & FT_STYLE_FLAG_ITALIC) != 0;
}
float Face::Ascent() const {
    const Opened* opened = Open();
    return opened ? opened->PartOfSize(opened->Type->ascender) : 0.8f;
}
float Face::Descent() const {
    const Opened* opened = Open();
    // The font gives depths below the baseline as negative numbers, and callers get a positive
    // one.
    return opened ? -opened->PartOfSize(opened->Type->descender) : 0.2f;
}
float Face::LineHeight() const {
    const Opened* opened = Open();
    return opened ? opened->PartOfSize(opened->Type->height) : 1.2f;
}
float Face::CapHeight() const {
    const Opened* opened = Open();
    return opened ? opened->CapHeight : 0.7f;
}

std::shared_ptr<const Face::Word> Face::Shape(std::u32string_view text, bool rightToLeft) const {
    Opened* opened = Open();
    if (!opened) return std::make_shared<const Word>(Boxes(text, rightToLeft));
    Words& words = opened->Words[rightToLeft ? 1 : 0];
    if (const auto known = words.find(text); known != words.end()) return known->second;

    // Draw may have left another size, and the shaper reads its advances from the shared face.
    opened->SetSize(ShapingSize);
    hb_buffer_reset(opened->Buffer);
    hb_buffer_add_utf32(opened->Buffer, reinterpret_cast<const uint32_t*>(text.data()),
                        static_cast<int>(text.size()), 0, -1);
    // Fills in script and language. The guessed direction is replaced by the caller's, since
    // digits or punctuation alone don't tell it.
    hb_buffer_guess_segment_properties(opened->Buffer);
    hb_buffer_set_direction(opened->Buffer, rightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_shape(opened->Shaper, opened->Buffer, nullptr, 0);
    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(opened->Buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(opened->Buffer, &count);
    // An advance of 32000 is 500 pixels at the shaping size, so it becomes 0.5.
    constexpr float unit = 1.f / 64 / ShapingSize;
    auto word = std::make_shared<Word>();
    for (unsigned i = 0; i < count; ++i) {
        const hb_glyph_position_t& place = places[i];
        word->Glyphs.push_back(
            {infos[i].codepoint, infos[i].cluster, static_cast<float>(place.x_advance) * unit,
             static_cast<float>(place.x_offset) * unit, static_cast<float>(place.y_offset) * unit});
        word->Width += word->Glyphs.back().Advance;
    }
    // A full store is emptied as a whole. Words still in use survive, as their users share
    // ownership.
    if (words.size() >= MostWords) words.clear();
    return words.emplace(text, std::move(word)).first->second;
}

Face::Picture Face::Draw(uint32_t glyph, int size) const {
    Opened* opened = Open();
    if (!opened) return glyph == Box ? DrawBox(size) : Picture{};
    opened->SetSize(size);
    if (FT_Load_Glyph(opened->Type, glyph, FT_LOAD_NO_HINTING | FT_LOAD_RENDER) != 0) return {};
    // The slot belongs to the face and the next glyph overwrites it, so its pixels are copied out.
    const FT_GlyphSlot slot = opened->Type->glyph;
    Picture picture{static_cast<int>(slot->bitmap.width),
                    static_cast<int>(slot->bitmap.rows),
                    slot->bitmap_left,
                    slot->bitmap_top,
                    {}};
    picture.Grey.reserve(static_cast<size_t>(picture.Width) * static_cast<size_t>(picture.Height));
    for (int y = 0; y < picture.Height; ++y) {
        // Rows in the library's buffer can be further apart than the picture is wide. Grey gets
        // them without the gaps.
        const uint8_t* row = slot->bitmap.buffer + static_cast<ptrdiff_t>(y) * slot->bitmap.pitch;
        picture.Grey.insert(picture.Grey.end(), row, row + picture.Width);
    }
    return picture;
}

}  // namespace engine
