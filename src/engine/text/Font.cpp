#include "engine/text/Font.h"

#include "engine/core/Log.h"

#include <hb-ft.h>
#include <hb.h>

#include <cstdlib>
#include <filesystem>
#include <map>

namespace engine {
namespace {

constexpr int ShapingSize = 1000;  // pixels a unit: fine enough for positions that are scaled later

// Folders of fonts: the client's own, then the system's.
std::string FindFile(const std::string& name) {
    static const std::vector<std::string> roots = [] {
        std::vector<std::string> folders;
        if (const char* own = std::getenv("QUILLVANE_FONTS")) folders.emplace_back(own);
        for (const char* folder : {"assets/fonts", "/usr/share/fonts/truetype", "/usr/share/fonts/opentype"})
            folders.emplace_back(folder);
        return folders;
    }();
    for (const std::string& root : roots)
        if (const std::string path = root + "/" + name; std::filesystem::exists(path)) return path;
    return {};
}

std::shared_ptr<Face> FaceOf(const std::string& name, int index = 0) {
    static std::map<std::string, std::shared_ptr<Face>> faces;
    auto& face = faces[name];
    if (!face) face = std::make_shared<Face>(name, index);
    return face;
}

struct Family {
    std::string_view Name;
    std::string_view Regular, Bold;
};
constexpr Family Families[] = {
    {"Lato", "lato/Lato-Medium.ttf", "lato/Lato-Heavy.ttf"},
    {"Berenika", "klaudia-berenika/Berenika-Bold.ttf", "klaudia-berenika/Berenika-Bold.ttf"},
};

// Which file shows a script that the family's own face lacks.
struct Script {
    char32_t First, Last;
    const char* File;
};
constexpr Script Scripts[] = {
    {0x0530, 0x058F, "noto/NotoSansArmenian-Regular.ttf"},
    {0x0590, 0x05FF, "noto/NotoSansHebrew-Regular.ttf"},
    {0x0600, 0x06FF, "noto/NotoSansArabic-Regular.ttf"},
    {0x0750, 0x077F, "noto/NotoSansArabic-Regular.ttf"},
    {0x0900, 0x097F, "noto/NotoSansDevanagari-Regular.ttf"},
    {0x0980, 0x09FF, "noto/NotoSansBengali-Regular.ttf"},
    {0x0A00, 0x0A7F, "noto/NotoSansGurmukhi-Regular.ttf"},
    {0x0A80, 0x0AFF, "noto/NotoSansGujarati-Regular.ttf"},
    {0x0B80, 0x0BFF, "noto/NotoSansTamil-Regular.ttf"},
    {0x0C00, 0x0C7F, "noto/NotoSansTelugu-Regular.ttf"},
    {0x0C80, 0x0CFF, "noto/NotoSansKannada-Regular.ttf"},
    {0x0D00, 0x0D7F, "noto/NotoSansMalayalam-Regular.ttf"},
    {0x0D80, 0x0DFF, "noto/NotoSansSinhala-Regular.ttf"},
    {0x0E00, 0x0E7F, "noto/NotoSansThai-Regular.ttf"},
    {0x0E80, 0x0EFF, "noto/NotoSansLao-Regular.ttf"},
    {0x1000, 0x109F, "noto/NotoSansMyanmar-Regular.ttf"},
    {0x10A0, 0x10FF, "noto/NotoSansGeorgian-Regular.ttf"},
    {0x1200, 0x137F, "noto/NotoSansEthiopic-Regular.ttf"},
    {0x1780, 0x17FF, "noto/NotoSansKhmer-Regular.ttf"},
    {0xFB50, 0xFEFF, "noto/NotoSansArabic-Regular.ttf"},
};
constexpr const char* Everything[] = {"noto/NotoSans-Regular.ttf", "noto/NotoSansCJK-Regular.ttc",
                                      "ancient-scripts/Symbola_hint.ttf",
                                      "noto/NotoSansSymbols2-Regular.ttf"};

FT_Library Library() {
    static FT_Library library = [] {
        FT_Library made = nullptr;
        FT_Init_FreeType(&made);
        return made;
    }();
    return library;
}

}  // namespace

struct Face::Opened {
    FT_Face Type = nullptr;
    hb_font_t* Shaper = nullptr;
    hb_buffer_t* Buffer = nullptr;
    int Size = 0;

    void SetSize(int pixels) {
        if (pixels == Size) return;
        Size = pixels;
        FT_Set_Pixel_Sizes(Type, 0, static_cast<FT_UInt>(pixels));
    }
    ~Opened() {
        hb_buffer_destroy(Buffer);
        hb_font_destroy(Shaper);
        if (Type) FT_Done_Face(Type);
    }
};

Face::Face(std::string file, int index) : _file(std::move(file)), _index(index) {
    static uint32_t last = 0;
    _number = ++last;
}
Face::~Face() = default;

Face::Opened* Face::Open() const {
    if (_opened || _failed) return _opened.get();
    auto opened = std::make_unique<Opened>();
    const std::string path = FindFile(_file);
    if (path.empty() || FT_New_Face(Library(), path.c_str(), _index, &opened->Type) != 0) {
        _failed = true;
        opened->Type = nullptr;
        LogError("There is no font " + _file);
        return nullptr;
    }
    opened->SetSize(ShapingSize);
    opened->Shaper = hb_ft_font_create_referenced(opened->Type);
    hb_ft_font_set_load_flags(opened->Shaper, FT_LOAD_NO_HINTING);
    opened->Buffer = hb_buffer_create();
    _opened = std::move(opened);
    return _opened.get();
}

bool Face::Has(char32_t character) const {
    const Opened* opened = Open();
    return opened && FT_Get_Char_Index(opened->Type, character) != 0;
}

float Face::Ascent() const {
    const Opened* opened = Open();
    return opened ? static_cast<float>(opened->Type->ascender) / opened->Type->units_per_EM : 0.8f;
}
float Face::Descent() const {
    const Opened* opened = Open();
    return opened ? -static_cast<float>(opened->Type->descender) / opened->Type->units_per_EM : 0.2f;
}
float Face::LineHeight() const {
    const Opened* opened = Open();
    return opened ? static_cast<float>(opened->Type->height) / opened->Type->units_per_EM : 1.2f;
}
float Face::CapHeight() const {
    Opened* opened = Open();
    if (!opened) return 0.7f;
    opened->SetSize(ShapingSize);
    if (FT_Load_Char(opened->Type, 'H', FT_LOAD_NO_HINTING) != 0) return 0.7f;
    return static_cast<float>(opened->Type->glyph->metrics.horiBearingY) / 64 / ShapingSize;
}

std::vector<Face::Glyph> Face::Shape(std::u32string_view text, bool rightToLeft) const {
    Opened* opened = Open();
    if (!opened) return {};
    opened->SetSize(ShapingSize);
    hb_buffer_reset(opened->Buffer);
    hb_buffer_add_utf32(opened->Buffer, reinterpret_cast<const uint32_t*>(text.data()),
                        static_cast<int>(text.size()), 0, -1);
    hb_buffer_guess_segment_properties(opened->Buffer);
    hb_buffer_set_direction(opened->Buffer, rightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_shape(opened->Shaper, opened->Buffer, nullptr, 0);
    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(opened->Buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(opened->Buffer, &count);
    constexpr float Unit = 1.f / 64 / ShapingSize;
    std::vector<Glyph> glyphs;
    for (unsigned i = 0; i < count; ++i)
        glyphs.push_back(
            {infos[i].codepoint, infos[i].cluster, static_cast<float>(places[i].x_advance) * Unit,
             static_cast<float>(places[i].x_offset) * Unit, static_cast<float>(places[i].y_offset) * Unit});
    return glyphs;
}

Face::Picture Face::Draw(uint32_t glyph, int size) const {
    Opened* opened = Open();
    if (!opened) return {};
    opened->SetSize(size);
    if (FT_Load_Glyph(opened->Type, glyph, FT_LOAD_NO_HINTING | FT_LOAD_RENDER) != 0) return {};
    const FT_GlyphSlot slot = opened->Type->glyph;
    Picture picture{static_cast<int>(slot->bitmap.width),
                    static_cast<int>(slot->bitmap.rows),
                    slot->bitmap_left,
                    slot->bitmap_top,
                    {}};
    picture.Grey.reserve(static_cast<size_t>(picture.Width * picture.Height));
    for (int y = 0; y < picture.Height; ++y) {
        const uint8_t* row = slot->bitmap.buffer + y * slot->bitmap.pitch;
        picture.Grey.insert(picture.Grey.end(), row, row + picture.Width);
    }
    return picture;
}

std::shared_ptr<Font> Font::Load(std::string_view name) {
    static std::map<std::string, std::shared_ptr<Font>, std::less<>> fonts;
    if (const auto known = fonts.find(name); known != fonts.end()) return known->second;
    const Family* family = &Families[0];
    for (const Family& each : Families)
        if (each.Name == name) family = &each;
    if (family->Name != name) LogError("There is no type face " + std::string(name));
    auto font = std::make_shared<Font>();
    font->_name = std::string(name);
    font->_regular = {FaceOf(std::string(family->Regular)), FaceOf(std::string(Families[0].Regular))};
    font->_bold = {FaceOf(std::string(family->Bold)), FaceOf(std::string(Families[0].Bold))};
    fonts.emplace(std::string(name), font);
    return font;
}

const Face& Font::Main(bool bold) const { return *(bold ? _bold : _regular).front(); }

const Face& Font::For(char32_t character, bool bold) const {
    for (const auto& face : bold ? _bold : _regular)
        if (face->Has(character)) return *face;
    for (const Script& script : Scripts)
        if (character >= script.First && character <= script.Last)
            if (const auto face = FaceOf(script.File); face->Has(character)) return *face;
    for (const char* file : Everything)
        if (const auto face = FaceOf(file); face->Has(character)) return *face;
    return Main(bold);
}

}  // namespace engine
