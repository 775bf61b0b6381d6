/*
 * Puts finished parts and pictures together as the game would show them: whole cards in Face, a
 * screen of the interface in Box. Both build up a canvas from back to front, so the order of the
 * calls decides what covers what. Part reads a PNG from the build folder and stretches it if
 * asked, and Write sets text on top by way of SVG. The files must therefore have been made before.
 */
#include "pictures/Samples.h"

#include "pictures/Palette.h"
#include "pictures/Shapes.h"
#include "pictures/parts/PartList.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

namespace {

// Corners keep their size, edges stretch along one side, the middle along both.
art::Canvas Stretched(const art::Canvas& part, glm::ivec4 border, glm::ivec2 size) {
    // Finds the source pixel for a target position along one axis. With a part 40 long, borders of
    // 10 and a target of 100, position 5 stays 5, 95 becomes 35, counted from the far end, and 50
    // becomes 10 + 40 * 20 / 80 = 20. The border holds left, top, right and bottom in x, y, z and
    // w.
    const auto from = [](int at, int whole, int length, int low, int high) {
        if (at < low) return at;
        if (at >= whole - high) return length - (whole - at);
        return low + (at - low) * (length - low - high) / std::max(1, whole - low - high);
    };
    art::Canvas result(size.x, size.y);
    for (int y = 0; y < size.y; ++y)
        for (int x = 0; x < size.x; ++x)
            result.At(x, y) = part.At(from(x, size.x, part.Width, border.x, border.z),
                                      from(y, size.y, part.Height, border.y, border.w));
    return result;
}

// Multiplies, so white takes on the colour, black stays black, and the factor 1 leaves alpha
// alone.
void Tint(art::Canvas& canvas, art::Light colour) {
    for (glm::vec4& pixel : canvas.Pixels) pixel *= glm::vec4(colour, 1);
}

// Compares first letters only, which differ among the five names. An empty text matches none,
// since its character 0 is the null character.
std::string ClassName(const std::string& letter) {
    for (const char* name : {"archer", "fighter", "mage", "priest", "rogue"})
        if (letter[0] == name[0]) return name;
    return "";
}

// Gives names of palette colours, to be looked up by the caller; a card without a known class gets
// "mist".
std::string ClassColour(const std::string& letter) {
    const std::string name = ClassName(letter);
    return name == "archer"    ? "leaf"
           : name == "fighter" ? "ember"
           : name == "mage"    ? "azure"
           : name == "priest"  ? "brass"
           : name == "rogue"   ? "violet"
                               : "mist";
}

// Fills each line with words until the next would make it too long. With a limit of 6, "Deal 3
// damage" becomes "Deal 3" and "damage". Empty text gives one empty line.
std::vector<std::string> Lines(const std::string& text, size_t longest) {
    std::vector<std::string> lines(1);
    for (size_t start = 0; start < text.size();) {
        // After the last space find returns the largest size_t; the minimum turns it into the end
        // of the text, and the loop then stops.
        const size_t end = std::min(text.find(' ', start), text.size());
        if (lines.back().size() + end - start > longest) lines.emplace_back();
        if (!lines.back().empty()) lines.back() += ' ';
        lines.back() += text.substr(start, end - start);
        start = end + 1;
    }
    return lines;
}

}  // namespace

// Reads the file anew on each call. A width of 0 or less returns the part in its own size.
art::Canvas Samples::Part(const std::string& name, glm::ivec2 size) const {
    for (const PartList::Part& part : _parts.Parts())
        if (part.Name == name) {
            const art::Canvas canvas = art::ReadPng(_build / part.Folder / (name + ".png"));
            return size.x > 0 ? Stretched(canvas, part.Border, size) : canvas;
        }
    throw std::runtime_error("no part " + name);
}

// `at` is the middle of the text across and its baseline down, in pixels of the canvas.
void Samples::Write(art::Canvas& canvas, const std::string& text, glm::vec2 at, const std::string& font,
                    int size, const std::string& colour) const {
    std::string safe;
    // These two characters would otherwise be read as markup inside the SVG.
    for (const char c : text) safe += c == '&' ? "&amp;" : c == '<' ? "&lt;" : std::string(1, c);
    // The plane is as large as the canvas, so both share coordinates, and its values serve as the
    // opacity of the colour below.
    const art::Plane ink = _shapes.DrawSvg(
        fmt::format(
            R"svg(<text x="{}" y="{}" font-family="{}" font-size="{}" text-anchor="middle" fill="white">{}</text>)svg",
            at.x, at.y, font, size, safe),
        canvas.Width, canvas.Height);
    const art::Light paint = _palette.Find(colour);
    for (int y = 0; y < canvas.Height; ++y)
        for (int x = 0; x < canvas.Width; ++x) canvas.Over(x, y, paint, ink.At(x, y));
}

art::Canvas Samples::Face(const ListedCard& card) const {
    // The font is pasted into an attribute as it is. The quote after the family's name closes
    // font-family, and the rest opens font-weight, which the template's own quote closes.
    const std::string title = "Berenika\" font-weight=\"bold", rarity = std::to_string(card.Rarity);
    const art::Light own = _palette.Find(ClassColour(card.Class));
    art::Canvas face(500, 715);
    const art::Canvas picture = art::ReadPng(_build / "bundles/images" / card.Folder / (card.Image + ".png"));
    // Lies below the frame, which is put on later; 32 on either side centres 436 in 500.
    face.Put(picture.Shrunk(436, 436), 32, 22);
    // Each folder other than the general one counts as gear here, so allies and landmarks do too.
    const bool gear = card.Folder != "CardImages";
    art::Canvas frame = Part((gear ? "card_frame_upgraded_" : "card_frame_") + rarity);
    Tint(frame, art::Mix(own, art::Light(0.2f), 0.15f));
    face.Put(frame, 0, 0);
    // Gear is decorated at any rarity, other cards only from 3 up.
    if (gear || card.Rarity > 2)
        face.Put(Part((card.Type == "c" ? "card_deco_potion_"
                       : gear           ? "card_deco_equipment_"
                                        : "card_deco_ability_") +
                      rarity),
                 0, 0);
    art::Canvas text = Part("card_text", {444, 216});
    Tint(text, art::Mix(own, art::Light(1, 0.95f, 0.85f), 0.72f));
    face.Put(text, 28, 446);
    face.Put(Part("card_title", {456, 66}), 22, 398);
    // Long names get smaller letters: 14 characters still have size 44, 20 have 31. The name must
    // not be empty, as its length is the divisor.
    Write(face, card.Name, {250, 444}, title, std::min(44, 620 / int(card.Name.size())), "ink");
    const std::vector<std::string> lines = Lines(card.Text, 22);
    // Centres the block of lines: three have their baselines at 525, 565 and 605, a single one at
    // 565. The casts to float keep the difference from wrapping around below zero.
    for (size_t i = 0; i < lines.size(); ++i)
        Write(face, lines[i], {250, 585 + 40 * (float(i) - float(lines.size()) / 2)}, "Lato", 38, "ink");
    if (card.Type == "a") {
        face.Put(Part("card_cost"), -2, -2);
        Write(face, std::to_string(card.Power), {54, 74}, title, 62, "parchment");
    }
    if (!ClassName(card.Class).empty()) face.Put(Part("class_badge_" + ClassName(card.Class)), 414, 6);
    // Shows one star more than the rarity, spread evenly about one point: rarity 2 puts them at
    // 186, 226 and 266.
    for (int i = 0; i <= card.Rarity; ++i) face.Put(Part("star"), 226 - 20 * card.Rarity + 40 * i, 654);
    return face;
}

art::Canvas Samples::Box() const {
    const std::string title = "Berenika\" font-weight=\"bold";
    art::Canvas box(1280, 720);
    // Has to be at least 512 wide and 388 high, because the loop below reads columns 0 to 511 and
    // rows 100 to 387. That strip of 512 by 288 has the shape of the screen.
    const art::Canvas back = art::ReadPng(_build / "bundles/images/CardImages/default.png");
    for (int y = 0; y < box.Height; ++y)
        for (int x = 0; x < box.Width; ++x)
            box.At(x, y) = back.At(x * 511 / 1279, 100 + y * 287 / 719) * glm::vec4(0.4f, 0.4f, 0.4f, 1);
    box.Put(Part("bar", {1280, 88}), 0, 0);
    box.Put(Part("button_round"), 14, 0);
    box.Put(Part("icon_back"), 26, 12);
    // The icon juts out 16 pixels to the left of its panel, so the text is centred at 92 instead
    // of the panel's middle, 75.
    for (const auto& [name, text, x] :
         {std::tuple{"gold", "12,450", 780}, {"gems", "320", 950}, {"war_tokens", "18", 1110}}) {
        box.Put(Part("panel_inner", {150, 44}), x, 14);
        box.Put(Part(name), x - 16, 4);
        Write(box, text, {float(x) + 92, 44}, "Lato", 24, "parchment");
    }
    // Panel, title and divider share the middle of the screen, 640: 210 + 860 / 2, 410 + 460 / 2
    // and 260 + 760 / 2.
    box.Put(Part("panel", {860, 540}), 210, 130);
    box.Put(Part("title", {460, 72}), 410, 104);
    Write(box, "The Road North", {640, 144}, title, 34, "parchment");
    box.Put(Part("panel_parchment", {380, 240}), 250, 210);
    Write(box, "Somebody has moved", {440, 290}, "Lato", 25, "ink");
    Write(box, "the bridge again.", {440, 324}, "Lato", 25, "ink");
    Write(box, "Find out who.", {440, 380}, title, 30, "rose");
    // Rows are 70 high and 80 apart, which leaves gaps of 10; the middle one shows the selected
    // state.
    for (int i = 0; i < 3; ++i) {
        box.Put(Part(i == 1 ? "row_selected" : "row", {380, 70}), 655, 210 + 80 * i);
        box.Put(Part(i == 0 ? "icon_quests" : i == 1 ? "icon_war" : "icon_rewards"), 662, 213 + 80 * i);
        Write(box,
              i == 0   ? "Talk to the miller"
              : i == 1 ? "Win three battles"
                       : "Open the chest",
              {850, 252 + 80 * float(i)}, "Lato", 23, "parchment");
    }
    box.Put(Part("divider", {760, 12}), 260, 464);
    box.Put(Part("divider_stud"), 628, 458);
    box.Put(Part("input", {300, 56}), 260, 490);
    Write(box, "Your name", {340, 526}, "Lato", 22, "mist");
    box.Put(Part("progress_back", {300, 32}), 600, 502);
    // Starts at the same corner as its background and covers 190 of its 300 pixels.
    box.Put(Part("progress_fill", {190, 32}), 600, 502);
    box.Put(Part("check_box"), 930, 492);
    box.Put(Part("check_mark"), 930, 490);
    const std::tuple<const char*, const char*, int, const char*> buttons[] = {
        {"button", "Later", 260, "parchment"},
        {"button_primary", "Fight", 510, "ink"},
        {"button_danger", "Leave", 760, "parchment"}};
    // Each label is centred at 115, half the button's width of 230; starting 250 apart, the
    // buttons leave gaps of 20.
    for (const auto& [part, text, x, colour] : buttons) {
        box.Put(Part(part, {230, 76}), x, 568);
        Write(box, text, {float(x) + 115, 616}, title, 32, colour);
    }
    box.Put(Part("tooltip", {170, 56}), 1085, 250);
    Write(box, "Next: 4 stars", {1170, 285}, "Lato", 20, "parchment");
    box.Put(Part("badge"), 1020, 120);
    Write(box, "3", {1044, 152}, "Lato", 22, "parchment");
    return box;
}
