/*
 * Chooses the file of a type face from which a letter is drawn. Load makes one Font for each name
 * and fills its four cuts from the table of families; For then asks the cut's own face first and
 * walks a list of fall-back files if that one lacks something. Fonts share their faces through one
 * map that keeps them until the program ends, so a plain pointer or reference to a face stays
 * good. The maps have no lock, so calls must not overlap between threads.
 */
#include "engine/text/Font.h"

#include "engine/core/Log.h"
#include "engine/text/TextRules.h"

#include <algorithm>
#include <map>

namespace engine {
namespace {

// Equal paths give the same Face, so comparing pointers compares files; Search tells by this that
// a family has no separate bold.
std::shared_ptr<Face> FaceOf(const std::string& file) {
    static std::map<std::string, std::shared_ptr<Face>> faces;
    auto& face = faces[file];
    if (!face) face = std::make_shared<Face>(file);
    return face;
}

struct Family {
    std::string_view Name;
    std::array<const char*, 4> Files;  // regular, bold, italic, bold and italic
};
constexpr Family Families[] = {
    {"Lato",
     {"lato/Lato-Medium.ttf", "lato/Lato-Heavy.ttf", "lato/Lato-MediumItalic.ttf",
      "lato/Lato-HeavyItalic.ttf"}},
    {"Berenika",
     {"klaudia-berenika/Berenika-Bold.ttf", "klaudia-berenika/Berenika-Bold.ttf",
      "klaudia-berenika/Berenika-BoldOblique.ttf", "klaudia-berenika/Berenika-BoldOblique.ttf"}},
};

// The face for a script that the family's own faces lack: noto/NotoSans<Name>-Regular.ttf and -Bold.ttf.
struct Script {
    char32_t First, Last;
    const char* Name;
};
constexpr Script Scripts[] = {
    {0x0530, 0x058F, "Armenian"}, {0x0590, 0x05FF, "Hebrew"},     {0x0600, 0x06FF, "Arabic"},
    {0x0750, 0x077F, "Arabic"},   {0x0900, 0x097F, "Devanagari"}, {0x0980, 0x09FF, "Bengali"},
    {0x0A00, 0x0A7F, "Gurmukhi"}, {0x0A80, 0x0AFF, "Gujarati"},   {0x0B80, 0x0BFF, "Tamil"},
    {0x0C00, 0x0C7F, "Telugu"},   {0x0C80, 0x0CFF, "Kannada"},    {0x0D00, 0x0D7F, "Malayalam"},
    {0x0D80, 0x0DFF, "Sinhala"},  {0x0E00, 0x0E7F, "Thai"},       {0x0E80, 0x0EFF, "Lao"},
    {0x1000, 0x109F, "Myanmar"},  {0x10A0, 0x10FF, "Georgian"},   {0x1200, 0x137F, "Ethiopic"},
    {0x1780, 0x17FF, "Khmer"},    {0xFB1D, 0xFB4F, "Hebrew"},     {0xFB50, 0xFEFF, "Arabic"},
};

// Unseen characters are not asked for, so a joiner inside a letter does not push it to another
// face.
bool HasAll(const Face& face, std::u32string_view letter) {
    return std::all_of(letter.begin(), letter.end(),
                       [&](char32_t character) { return IsUnseen(character) || face.Has(character); });
}

}  // namespace

std::shared_ptr<Font> Font::Load(std::string_view name) {
    static std::map<std::string, std::shared_ptr<Font>, std::less<>> fonts;
    if (const auto known = fonts.find(name); known != fonts.end()) return known->second;
    const auto* family = std::find_if(std::begin(Families), std::end(Families),
                                      [name](const Family& each) { return each.Name == name; });
    if (family == std::end(Families)) {
        LogError("There is no type face " + std::string(name));
        // The font is still kept under the name that was asked for, so a wrong name is logged once
        // and not at each call.
        family = &Families[0];
    }
    auto font = std::make_shared<Font>();
    font->_name = std::string(name);
    for (size_t i = 0; i < font->_faces.size(); ++i) font->_faces[i] = FaceOf(family->Files[i]);
    fonts.emplace(std::string(name), font);
    return font;
}

const Face& Font::For(std::u32string_view letter, FontCut cut) const {
    if (letter.size() != 1) return Search(letter, cut);
    // Only single characters are remembered, in one table per cut; a letter with marks is searched
    // anew each time. Search does not come back here for a single character, so it cannot call
    // itself without end.
    const Face*& known = _known[Index(cut)][letter[0]];
    if (!known) known = &Search(letter, cut);
    return *known;
}

const Face& Font::Search(std::u32string_view letter, FontCut cut) const {
    if (HasAll(Main(cut), letter)) return Main(cut);
    // A title face is bold already, so characters that it lacks are shown in bold, too.
    const bool isText = _faces[0] == _faces[1] ? false : !cut.Bold;
    // The order is the preference. For Lato in bold italic and U+05D0, the list begins with
    // Lato-HeavyItalic, NotoSansHebrew-Bold and NotoSansHebrew-Regular, and the general faces
    // follow.
    std::vector<std::string> files{Families[0].Files[Index({!isText, cut.Italic})]};
    const auto addCuts = [&](const std::string& name, const char* ending) {
        if (!isText) files.push_back(name + "-Bold" + ending);
        files.push_back(name + "-Regular" + ending);
    };
    for (const Script& script : Scripts)
        if (letter[0] >= script.First && letter[0] <= script.Last)
            addCuts(std::string("noto/NotoSans") + script.Name, ".ttf");
    addCuts("noto/NotoSans", ".ttf");
    addCuts("noto/NotoSansCJK", ".ttc");
    files.emplace_back("ancient-scripts/Symbola_hint.ttf");
    files.emplace_back("noto/NotoSansSymbols2-Regular.ttf");
    for (const std::string& file : files)
        if (const auto face = FaceOf(file); HasAll(*face, letter)) return *face;
    // If no face has both the letter and its mark, takes the face of the letter.
    return letter.size() > 1 ? For(letter[0], cut) : Main(cut);
}

}  // namespace engine
