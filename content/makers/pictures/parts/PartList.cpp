/*
 * Reads the parts of the interface from XML and paints them layer by layer. The constructor turns
 * a part that names a set into one copy for each member, and Add checks the result and stores it.
 * Recipe and Paint go back to the stored nodes, which are mere handles into the two documents, so
 * those have to live as long as the parts. Paint works on an enlarged canvas, hands it to one
 * painter after the other and shrinks it at the end. Table lists sizes and borders without
 * painting anything.
 */
#include "pictures/parts/PartList.h"

#include "pictures/Brushes.h"
#include "pictures/Gallery.h"
#include "pictures/Shapes.h"
#include "pictures/Stage.h"
#include "pictures/Words.h"
#include "pictures/parts/Plate.h"

#include <fmt/format.h>

#include <cstdio>
#include <sstream>
#include <stdexcept>

namespace {

// Paint enlarges the canvas by this factor and PaintView divides by it again: a part of 64 by 64
// pixels is painted at 128 by 128.
constexpr int Larger = 2;

// Replaces each "$key" by the value that one member of a set has for it.
void Resolve(pugi::xml_node node, const pugi::xml_node& member) {
    // Keys are found as plain text, anywhere in a value and in the order of the member's
    // attributes. With a member that has tone="3", the value "x$tone" becomes "x3".
    for (pugi::xml_attribute attribute : node.attributes()) {
        std::string value = attribute.value();
        for (const pugi::xml_attribute known : member.attributes()) {
            const std::string key = std::string("$") + known.name();
            for (size_t at = value.find(key); at != std::string::npos; at = value.find(key, at))
                value.replace(at, key.size(), known.value());
        }
        // A "$" that is still there matched no attribute of the member. Stopping here keeps a
        // misspelt key from being painted as plain text, but also means that a copied part can't
        // contain a literal "$".
        if (value.find('$') != std::string::npos) throw std::runtime_error("nothing is known as " + value);
        attribute.set_value(value.c_str());
    }
    // The layers of a part are its children, so they see the same member as the part itself.
    for (const pugi::xml_node child : node.children()) Resolve(child, member);
}

// Paints a <figure> as the pictures of cards do, but without a scene behind it.
void PaintLoneFigure(Piece& piece, const Words& words) {
    if (piece.Paint.Width != piece.Paint.Height) throw std::runtime_error("a figure needs a square part");
    // The figure gets a canvas of its own, because the outline is derived from the finished figure
    // and yet has to lie beneath it.
    Stage stage{.Paint = art::Canvas(piece.Paint.Width, piece.Paint.Height),
                .Silhouettes = piece.Silhouettes};
    stage.Light = {90, 40};
    stage.LightColour = art::Light(1, 0.93f, 0.8f) * 1.35f;
    stage.Shade = {0.05f, 0.06f, 0.1f};
    stage.Haze = {0.22f, 0.28f, 0.38f};
    PaintFigure(stage, words);
    // The dark outline that all parts have.
    art::Plane mask(stage.Paint.Width, stage.Paint.Height);
    // The alpha of the painted pixels is the mask, so the outline follows whatever PaintFigure has
    // drawn.
    for (size_t i = 0; i < mask.Values.size(); ++i) mask.Values[i] = stage.Paint.Pixels[i].w;
    const art::Plane border = art::Distance(mask);
    // Distances are in enlarged pixels, negative outside the figure. An outline of 2 becomes 4 at
    // scale 2: a pixel 3 outside gets 1, one 4 outside gets 0. The inside is filled too, but the
    // figure covers it.
    const float line = words.Number("outline", 2) * piece.Scale;
    for (int y = 0; y < mask.Height; ++y)
        for (int x = 0; x < mask.Width; ++x)
            piece.Paint.Over(x, y, art::Light(0.004f, 0.005f, 0.008f),
                             glm::clamp(border.At(x, y) + line, 0.0f, 1.0f));
    piece.Paint.Put(stage.Paint, 0, 0);
}

// A painting of the gallery, seen through a form.
void PaintView(Piece& piece, const Words& words, const Gallery& gallery) {
    // The view is a square as wide as the longer side, painted at the resolution of the finished
    // part. A part of 100 by 60 has a canvas of 200 by 120, so `wide` is 200 and the gallery is
    // asked for 100.
    const int wide = std::max(piece.Paint.Width, piece.Paint.Height);
    const art::Canvas view = gallery.Paint(words.Text("of"), piece.Silhouettes, wide / Larger);
    const glm::vec2 shift = words.Pair("shift", {0, 0}) * piece.Scale;
    // The path is written in pixels of the finished part and scaled here. By the even-odd rule, a
    // shape inside another one cuts a hole.
    const art::Plane form = piece.Silhouettes.DrawSvg(
        fmt::format(R"svg(<path transform="scale({})" fill="white" fill-rule="evenodd" d="{}"/>)svg",
                    piece.Scale, words.Text("path")),
        piece.Paint.Width, piece.Paint.Height);
    for (int y = 0; y < piece.Paint.Height; ++y)
        for (int x = 0; x < piece.Paint.Width; ++x) {
            // Centres the canvas in the square: for 200 by 120, row 0 reads v = 40, which is row
            // 20 of the view. The shift is subtracted, so a positive one moves the painting right
            // and down, and the clamp repeats the painting's edge where the shift leaves it.
            const int u = glm::clamp(x + (wide - piece.Paint.Width) / 2 - int(shift.x), 0, wide - 1);
            const int v = glm::clamp(y + (wide - piece.Paint.Height) / 2 - int(shift.y), 0, wide - 1);
            piece.Paint.Over(x, y, art::Light(view.At(u / Larger, v / Larger)) * words.Number("tone", 1),
                             form.At(x, y));
        }
}

}  // namespace

// The palette, gallery and shapes are kept as references and used again by Paint, so they must
// outlive the list.
PartList::PartList(const std::filesystem::path& file, const Palette& palette, const Gallery& gallery,
                   const Shapes& shapes)
    : _palette(palette), _gallery(gallery), _shapes(shapes) {
    const pugi::xml_parse_result read = _document.load_file(file.c_str());
    if (!read) throw std::runtime_error(file.string() + ": " + read.description());
    const pugi::xml_node root = _document.document_element();
    for (const pugi::xml_node part : root.children("part")) {
        const pugi::xml_node set =
            root.find_child_by_attribute("set", "name", part.attribute("each").value());
        // A missing set is an error only if the part asks for one. Without "each" the part is
        // added once, as it stands.
        if (part.attribute("each") && !set)
            throw std::runtime_error(std::string("no set ") + part.attribute("each").value());
        if (!set) Add(part);
        for (const pugi::xml_node member : set.children()) {
            // Resolve overwrites attributes in place, so it works on a copy. On the part itself,
            // the first member would use up the keys and leave none for the second.
            const pugi::xml_node copy = _resolved.append_copy(part);
            Resolve(copy, member);
            Add(copy);
        }
    }
}

void PartList::Add(const pugi::xml_node& node) {
    const Words words(node, _palette);
    // The default folder is the one that Table looks for, so a part that names no folder is listed
    // there. Both places have to change together.
    Part part{.Name = words.Text("name"),
              .Folder = words.Text("folder", "shipped/ui"),
              .Group = words.Text("group", "interface"),
              .Node = node};
    part.Size = glm::ivec2(words.Pair("size", {64, 64}));
    const std::string border = words.Text("border", "0");
    // One number counts for all four sides. Otherwise, sides without a number stay 0: "12 8" gives
    // 12 at the left, 8 at the top and nothing at the right and bottom.
    const int read = std::sscanf(border.c_str(), "%d %d %d %d", &part.Border.x, &part.Border.y,
                                 &part.Border.z, &part.Border.w);
    if (read == 1) part.Border = glm::ivec4(part.Border.x);
    // At least one pixel has to remain between opposite borders. With a width of 64, borders of 31
    // leave two columns to stretch, while borders of 32 leave none and are refused.
    if (part.Border.x + part.Border.z >= part.Size.x || part.Border.y + part.Border.w >= part.Size.y)
        throw std::runtime_error("nothing of the part " + part.Name + " can stretch");
    _parts.push_back(std::move(part));
}

// The text changes with the part's own description, after its keys are replaced, and also with the
// recipe of each gallery painting that it views.
std::string PartList::Recipe(const Part& part) const {
    std::ostringstream text;
    part.Node.print(text);
    for (const pugi::xml_node view : part.Node.children("view"))
        text << _gallery.Recipe(view.attribute("of").value());
    return text.str();
}

art::Canvas PartList::Paint(const Part& part) const {
    const Words all(part.Node, _palette);
    Piece piece{.Paint = art::Canvas(part.Size.x * Larger, part.Size.y * Larger), .Silhouettes = _shapes};
    // The painters multiply the lengths of a description by this scale, so it has to match the
    // enlarged canvas above.
    piece.Scale = Larger;
    piece.Tone = all.Number("tone", 1);
    piece.Faded = all.Number("faded", 0);
    piece.Pushed = all.Text("pushed") == "yes";
    // Layers are painted in the order of the document, so a later one covers those before it. An
    // unknown name throws, so that a misspelt layer isn't silently left out.
    for (const pugi::xml_node layer : part.Node.children()) {
        const Words words(layer, _palette);
        const std::string kind = layer.name();
        if (kind == "plate")
            PaintPlate(piece, words);
        else if (kind == "fade")
            PaintFade(piece, words);
        else if (kind == "figure")
            PaintLoneFigure(piece, words);
        else if (kind == "view")
            PaintView(piece, words, _gallery);
        else
            throw std::runtime_error("no layer <" + kind + ">");
    }
    return piece.Paint.Shrunk(part.Size.x, part.Size.y);
}

std::string PartList::Table() const {
    std::string text = "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<parts>\n";
    for (const Part& part : _parts)
        if (part.Folder == "shipped/ui")
            text += fmt::format(
                "  <part name=\"{}\" width=\"{}\" height=\"{}\" left=\"{}\" top=\"{}\" right=\"{}\" "
                "bottom=\"{}\"/>\n",
                part.Name, part.Size.x, part.Size.y, part.Border.x, part.Border.y, part.Border.z,
                part.Border.w);
    return text + "</parts>\n";
}
