/*
 * Builds rich text for cards and labels: it colours, enlarges, breaks and strips texts by means of
 * the patterns at the top. CardText reads two colours that SetScopeColors replaces for all later
 * calls, so the order of those calls matters. BreakText looks for a break in the text without tags
 * and has PlaceWithTags convert the place back before it cuts.
 */
#include "foundation/text/UtilString.h"

#include "engine/data/Unicode.h"
#include "foundation/text/Util.h"

namespace UtilStringHelper {

using engine::Pattern;

// Matches from one "<" past the next one to a ">", so the words between an opening and a closing
// tag go too: "<b>big</b> red" leaves " red".
const Pattern RX_StripTags("<[^<]*<[^<]*>|\\n");
const Pattern RX_SplitByPeriod("[.!:;]\\s");
const Pattern RX_SplitByComma("[,]\\s");
const Pattern RX_SplitBySpace("\\s");
// Matches a blank only if at least four characters stand before it.
const Pattern RX_SplitBySpaces("(?<=.{4})\\s");
const Pattern RX_FirstLetters("(^|\\n)(\\W?\\w)");
const Pattern RX_SmallWords("(^|\\s)(\\w{1,4})(\\s|$)");
const Pattern RX_Price("(\\d)([a-zA-Z])");
const Pattern RX_AlphaNumSpace("^[ a-zA-Z0-9]+$");
// Matches a plus as well as a minus before a digit. The part at the end refuses a match inside a
// tag, where a ">" follows before any "<", so "<size=+20>" stays whole.
const Pattern RX_NegModifier("[-\\+]\\d(?![^<]*>)");
const Pattern RX_FindVariables("\\$[A-Z0-9]*");
const Pattern RX_CardTextLineBreak(" (\\S+ (<.+>)?\\S{1,7}(<.+>)?\\.)");
const Pattern RX_Armor("([-\\+]\\d+) (\\w+ )?armor");
const Pattern RX_Damage("([-\\+]\\d+) (.*?)damage");
const Pattern RX_TakeDamage("(akes|ake) (.*?)damage");
const Pattern RX_Heal("(eals|eal) (\\d+) life");
const Pattern RX_FirstLineNoDot("(^[-\\+]\\d.*?<sprite[^<]*?>)\\.");
const Pattern RX_SpriteModifier("([-\\+]?\\d ?<sprite[^<]*?>)");
const Pattern RX_Ally_Flavor("(\"(.|\\n)+?\")\\s*(.*)");

}  // namespace UtilStringHelper

namespace {

using namespace UtilStringHelper;

// Hexadecimal colours without "#", which CardText puts in front.
std::string negativeColor = "DB1616", positiveColor = "42B23E";

// Goes on behind each replacement, so inserted text is not searched again. `what` must not be
// empty, or the loop would never move forward.
std::string Replaced(std::string_view text, std::string_view what, std::string_view with) {
    std::string result;
    for (size_t start = 0;;) {
        const size_t found = text.find(what, start);
        result += text.substr(start, found - start);
        if (found == std::string_view::npos) return result;
        result += with;
        start = found + what.size();
    }
}

// Converts a position in the text without tags to the position in the text with tags; both count characters.
size_t PlaceWithTags(std::string_view text, size_t place) {
    size_t at = 0;
    bool inTag = false;
    while (!text.empty() && at < place) {
        const char32_t character = engine::TakeCharacter(text);
        if (character == '<') inTag = true;
        // Each character of a tag moves the goal one further. In "<b>ab c", place 2 is the blank;
        // the three characters of the tag raise it to 5. A tag that begins right at the goal stays
        // behind the cut.
        if (inTag) ++place;
        if (character == '>') inTag = false;
        ++at;
    }
    return at;
}

}  // namespace

namespace UtilString {

void SetScopeColors(std::string negative, std::string positive) {
    negativeColor = std::move(negative);
    positiveColor = std::move(positive);
}

std::string Plural(std::string_view text, int value) { return std::string(text) + (value == 1 ? "" : "s"); }

std::string AddPossesiveS(std::string_view text) {
    return std::string(text) + (text.ends_with('s') || text.ends_with('S') ? "'" : "'s");
}

// The colours are fixed here and do not follow SetScopeColors. Having exactly as much as needed
// counts as enough.
std::string RequirementCounter(int has, int need) {
    return std::string(has < need ? "<#DB1616FF>" : "<#42B23EFF>") + Util::ToGUI(has) + "</color> / " +
           Util::ToGUI(need);
}

std::string FormatPrice(std::string_view text) {
    return text.empty() ? "?" : RX_Price.Replace(text, "$1 $2");
}

std::vector<std::string> SplitBy(std::string_view text, int chunkLength) {
    std::vector<std::string> pieces;
    // Lengths count characters, so no character is cut in two. A chunk length below 1 counts as 1,
    // as the loop would not end otherwise.
    for (size_t start = 0, length = engine::TextLength(text); start < length;
         start += static_cast<size_t>(std::max(chunkLength, 1)))
        pieces.push_back(engine::Substring(text, start, static_cast<size_t>(std::max(chunkLength, 1))));
    return pieces;
}

std::string InsertTextInString(std::string_view text, std::string_view insert) {
    const auto matches = RX_SplitBySpaces.FindAll(text);
    if (matches.empty()) return std::string(text);
    // Takes the middle match, or the earlier of two: of four matches, the second. The insert
    // replaces that blank.
    const auto& middle = matches[(matches.size() - 1) / 2];
    return std::string(text.substr(0, middle.Start())) + std::string(insert) +
           std::string(text.substr(middle.End()));
}

// Splits in two at the blank nearest to the wanted line length, then treats both halves the same
// way. Breaks already in the text are kept and split first. The limit grows by 3 with each level,
// so the halves may be a little longer than the first limit.
std::string BreakText(std::string_view text, int maxLineLength, int minSizeFirst, int minSizeLast,
                      bool spacesOnly) {
    static const engine::Pattern Tags("<[^<]+>");
    const auto both = [&](std::string_view first, std::string_view rest) {
        return BreakText(first, maxLineLength + 3, minSizeFirst, minSizeLast, spacesOnly) + "\n" +
               BreakText(rest, maxLineLength + 3, minSizeFirst, minSizeLast, spacesOnly);
    };
    if (const size_t line = text.find('\n'); line != std::string_view::npos)
        return both(text.substr(0, line), text.substr(line + 1));
    // Tags take no room on the screen, so only the plain text is measured.
    const std::string plain = Tags.Replace(text, "");
    const int length = static_cast<int>(engine::TextLength(plain));
    if (length <= maxLineLength || maxLineLength <= 0) return std::string(text);
    // A length of 50 with a limit of 20 gives 3 lines, so the blank nearest to 50 / 3 = 16 is
    // chosen.
    const int lines = length / maxLineLength + 1;
    const int place = Util::ClosestMatchIndex(RX_SplitBySpace, plain, length / lines);
    // `place` is -1 if the text has no blank. A break at 0 would only put an empty line before the text.
    if (place <= std::max(minSizeFirst, 0) || place >= length - minSizeLast) return std::string(text);
    const size_t cut =
        plain == text ? static_cast<size_t>(place) : PlaceWithTags(text, static_cast<size_t>(place));
    return both(engine::Substring(text, 0, cut), engine::Substring(text, cut));
}

std::string CapitalParagraphs(std::string_view text, int size, int sizeLater) {
    bool first = true;
    return RX_FirstLetters.Replace(text, [&](const engine::PatternMatch& match) {
        // The first letter gets `size`. Later paragraphs get `sizeLater`, or `size` again if that
        // is below 1.
        const int used = std::exchange(first, false) || sizeLater < 1 ? size : sizeLater;
        return std::string(match[1]) + "<size=+" + std::to_string(used) + ">" + std::string(match[2]) +
               "</size>";
    });
}

std::string MarkSmallWords(std::string_view text) {
    return RX_SmallWords.Replace(text, "$1<size=+20>$2</size>$3");
}

std::string WithLineBreaks(std::string_view text) { return Replaced(text, "\\n", "\n"); }

std::string StripTags(std::string_view text) {
    const std::string stripped = RX_StripTags.Replace(Replaced(text, "\n", " "), "");
    const size_t start = stripped.find_first_not_of(" \t\r\n"), end = stripped.find_last_not_of(" \t\r\n");
    return start == std::string::npos ? "" : stripped.substr(start, end - start + 1);
}

std::string CardText(std::string_view text) {
    const std::string down = Replaced(text, " NEG ", " <sprite name=\"down\" color=#" + negativeColor + "> ");
    // The signs are wrapped last, and the pattern passes over those inside tags. The nobr tag
    // keeps a sign and its digit on one line.
    return RX_NegModifier.Replace(
        Replaced(down, " POS ", " <sprite name=\"up\" color=#" + positiveColor + "> "), "<nobr>$0</nobr>");
}

std::string AllyCardText(std::string_view text) {
    std::string marked = RX_Ally_Flavor.Replace(
        text, "<size=-10><line-height=115%><i>$1</i>\n</line-height></size><#1D1816>$3");
    // "RDam " must come before "Dam ", which would otherwise match inside it and leave an "R" in
    // front of the wrong sprite.
    for (const auto& [word, sprite] :
         {std::pair("HP ", "heart"), {"Armor ", "shield"}, {"RDam ", "ranged"}, {"Dam ", "melee"}})
        marked = Replaced(marked, word, "<sprite name=\"" + std::string(sprite) + "\" color=#DBC8BD>");
    return marked;
}

// Mixes the UTF-16 units at even places into one number and those at odd places into another, then
// joins the two. Unsigned arithmetic wraps around by definition, so the same text gives the same
// result on every run, which std::hash does not promise.
int32_t GetStableHashCode(std::string_view text) {
    const std::u16string units = engine::ToUtf16(text);
    uint32_t first = 352654597, second = first;
    for (size_t i = 0; i < units.size(); i += 2) {
        first = first * 33 ^ units[i];
        // With an odd count the last unit has no partner, and `second` stays as it is.
        if (i + 1 == units.size()) break;
        second = second * 33 ^ units[i + 1];
    }
    return static_cast<int32_t>(first + second * 1566083941u);
}

}  // namespace UtilString
