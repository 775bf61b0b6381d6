/*
 * Loads the XML file of scenes and pictures and paints a picture by merging the two: the scene
 * gives the surroundings and the first choice of light, the picture its subject and changes to
 * that light. The constructor indexes the nodes by name, and the other methods work from these
 * indexes. Folders checks the pictures against the card list, and the recipe methods give the text
 * from which a caller can tell that a result is out of date.
 */
#include "pictures/Gallery.h"

#include "common/Cutout.h"
#include "common/Noise.h"
#include "pictures/Brushes.h"
#include "pictures/Shapes.h"
#include "pictures/Stage.h"
#include "pictures/Words.h"

#include <sstream>
#include <stdexcept>

namespace {

// Settings that the words leave out stay as they are, so a second call refines the first.
// Brightness multiplies: 0.5 in the scene and 1.2 in the picture give 0.6, unless the picture
// names a light colour, which replaces the scene's product before its own brightness applies.
void SetLight(Stage& stage, const Words& words) {
    stage.Light = words.Pair("light", stage.Light);
    stage.LightColour = words.Colour("light-colour", stage.LightColour) * words.Number("brightness", 1);
    stage.Shade = words.Colour("shade", stage.Shade);
    stage.Haze = words.Colour("haze", stage.Haze);
    // Adds to the seed instead of replacing it, so the hash of the name still counts: a seed of 2
    // moves it by 15838.
    stage.Seed += uint32_t(words.Number("seed", 0)) * 7919;
}

}  // namespace

// The maps hold light handles into _document, which owns the nodes, so the document must stay
// loaded and in place as long as they are used. The palette is held by reference and must outlive
// the gallery.
Gallery::Gallery(const std::filesystem::path& file, const Palette& palette, std::filesystem::path cutouts)
    : _palette(palette), _cutouts(std::move(cutouts)) {
    const pugi::xml_parse_result read = _document.load_file(file.c_str());
    if (!read) throw std::runtime_error(file.string() + ": " + read.description());
    // A later scene replaces an earlier one of the same name, while pictures must have different
    // names.
    for (const pugi::xml_node scene : _document.document_element().children("scene"))
        _scenes[scene.attribute("name").value()] = scene;
    for (const pugi::xml_node picture : _document.document_element().children("picture"))
        if (!_pictures.emplace(picture.attribute("name").value(), picture).second)
            throw std::runtime_error(std::string("two pictures are named ") +
                                     picture.attribute("name").value());
}

// A missing attribute reads as an empty name, so a picture without a scene normally ends in the
// exception too.
pugi::xml_node Gallery::SceneOf(pugi::xml_node picture) const {
    const auto found = _scenes.find(picture.attribute("scene").value());
    if (found == _scenes.end())
        throw std::runtime_error(std::string("no scene \"") + picture.attribute("scene").value() + "\"");
    return found->second;
}

// Cards enter their pictures first; the second loop then finds pictures that are left over or
// claimed twice.
std::map<std::string, std::string> Gallery::Folders(const std::vector<ListedCard>& cards) const {
    std::map<std::string, std::string> result;
    for (const ListedCard& card : cards) {
        if (!_pictures.count(card.Image))
            throw std::runtime_error("no picture \"" + card.Image + "\" for the card " + card.Name);
        if (!result.emplace(card.Image, card.Folder).second)
            throw std::runtime_error("two cards show the picture \"" + card.Image + "\"");
    }
    for (const auto& [name, picture] : _pictures) {
        const std::string own = picture.attribute("folder").value();
        if (own.empty() && !result.count(name))
            throw std::runtime_error("nothing uses the picture \"" + name + "\"");
        // "none" is stored as an empty folder, which AddCards in Main.cpp takes as a sign to make
        // no file. The emplace fails if a card has already entered the picture.
        if (!own.empty() && !result.emplace(name, own == "none" ? "" : own).second)
            throw std::runtime_error("a card's picture has a folder of its own: \"" + name + "\"");
    }
    return result;
}

void Gallery::AddShapesTo(Shapes& shapes) const {
    for (const pugi::xml_node shape : _document.document_element().children("shape")) {
        std::ostringstream body;
        // The raw format prints the children without indents or line breaks, so the body is just
        // their markup.
        for (const pugi::xml_node path : shape.children()) path.print(body, "", pugi::format_raw);
        shapes.AddShape(shape.attribute("name").value(), body.str());
    }
}

std::string Gallery::ShapeRecipe() const {
    std::ostringstream text;
    for (const pugi::xml_node shape : _document.document_element().children("shape")) shape.print(text);
    return text.str();
}

// An unknown name throws from at(). The contents of the cutout files go in as well, because a
// model can change while the XML stays the same.
std::string Gallery::Recipe(const std::string& name) const {
    std::ostringstream text;
    const pugi::xml_node picture = _pictures.at(name);
    picture.print(text);
    SceneOf(picture).print(text);
    for (const pugi::xpath_node& person : picture.select_nodes(".//figure[@model]"))
        text << art::ReadWhole(_cutouts / art::Cutout(person.node()).FileName());
    return text.str();
}

art::Canvas Gallery::Paint(const std::string& name, const Shapes& shapes, int pixels) const {
    const pugi::xml_node picture = _pictures.at(name), scene = SceneOf(picture);
    Stage stage{
        .Paint = art::Canvas(pixels, pixels, {0, 0, 0, 1}), .Silhouettes = shapes, .Cutouts = _cutouts};
    // The seed must be set before SetLight, which adds to it. The scene's light comes before the
    // picture's, so that the picture has the last word.
    stage.Seed = art::Hash(std::string_view(name));
    SetLight(stage, Words(scene, _palette));
    SetLight(stage, Words(picture, _palette));
    // Without a <subject/> in the scene, the picture's own elements are not painted.
    for (const pugi::xml_node element : scene.children()) {
        // The picture's own elements take the place of <subject/>: they cover what the scene lists before it,
        // and are covered by what it lists after it.
        if (std::string(element.name()) == "subject") {
            for (const pugi::xml_node own : picture.children())
                PaintElement(stage, own.name(), Words(own, _palette));
        } else {
            PaintElement(stage, element.name(), Words(element, _palette));
        }
    }
    FinishPicture(stage);
    // A member of a local object is not moved by itself on return; without the move the whole
    // canvas would be copied.
    return std::move(stage.Paint);
}

// Paints at twice the size and shrinks the result, which smooths the edges: an icon of 128 pixels
// starts as 256. The light is fixed here and the scene's is not read, so icons match each other
// when they stand side by side.
art::Canvas Gallery::PaintIcon(const std::string& name, const Shapes& shapes, int pixels) const {
    Stage stage{.Paint = art::Canvas(pixels * 2, pixels * 2), .Silhouettes = shapes, .Cutouts = _cutouts};
    stage.Seed = art::Hash(std::string_view(name));
    stage.Light = {90, 40};
    stage.LightColour = art::Light(1, 0.93f, 0.8f) * 1.3f;
    stage.Haze = {0.22f, 0.28f, 0.38f};
    for (const pugi::xml_node figure : _pictures.at(name).children("figure")) {
        // Leaves out figures in the background (depth 0.2 or more): they belong to the scene.
        const Words words(figure, _palette);
        // A figure that gives no depth counts as 0 and is painted.
        if (words.Number("depth", 0) < 0.2f) PaintFigure(stage, words);
    }
    return stage.Paint.Shrunk(pixels, pixels);
}
