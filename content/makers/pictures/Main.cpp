#include "common/Workshop.h"
#include "pictures/CardList.h"
#include "pictures/Gallery.h"
#include "pictures/Shapes.h"
#include "pictures/Sheet.h"
#include "pictures/parts/PartList.h"

#include <iostream>

namespace {

constexpr int CardPixels = 512;

void AddCards(art::Workshop& workshop, const Gallery& gallery, const Shapes& shapes,
              const std::filesystem::path& source, const std::filesystem::path& images) {
    std::map<std::string, std::string> folders;
    const std::vector<ListedCard> cards = ReadCardList(source / "cards/cards.json");
    for (const ListedCard& card : cards) {
        if (!gallery.Pictures().count(card.Image))
            throw std::runtime_error("no picture \"" + card.Image + "\" for the card " + card.Name);
        if (!folders.emplace(card.Image, card.Folder).second)
            throw std::runtime_error("two cards show the picture \"" + card.Image + "\"");
    }
    for (const ListedCard& card : cards)
        if (card.Pays)
            workshop.Add(images / "Icons" / (card.Image + ".png"), gallery.Recipe(card.Image),
                         [&gallery, &shapes, image = card.Image] {
                             return EncodePng(gallery.PaintIcon(image, shapes, 128));
                         });
    for (const auto& [name, picture] : gallery.Pictures()) {
        const std::string folder = picture.attribute("folder").as_string(folders[name].c_str());
        if (folder == "none") continue;
        if (folder.empty()) throw std::runtime_error("nothing uses the picture \"" + name + "\"");
        workshop.Add(
            images / folder / (name + ".png"), gallery.Recipe(name),
            [&gallery, &shapes, name = name] { return EncodePng(gallery.Paint(name, shapes, CardPixels)); });
    }
}

void DrawCardSheets(const Gallery& gallery, const Shapes& shapes, const std::filesystem::path& build) {
    Sheet large(8, {256, 256}, art::Colour(0.01f)), small(16, {60, 60}, art::Colour(0.01f));
    std::map<std::string, std::filesystem::path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(build / "bundles/images"))
        if (gallery.Pictures().count(entry.path().stem()) && entry.path().parent_path().filename() != "Icons")
            files[entry.path().stem()] = entry.path();
    for (const auto& [name, file] : files) {
        art::Canvas picture = art::ReadPng(file);
        small.Add("", picture);
        large.Add(name, std::move(picture));
    }
    art::WriteIfChanged(build / "sheets/cards.png", EncodePng(large.Draw(shapes)));
    art::WriteIfChanged(build / "sheets/cards_small.png", EncodePng(small.Draw(shapes)));
}

void AddParts(art::Workshop& workshop, const PartList& parts, const std::filesystem::path& build) {
    for (const PartList::Part& part : parts.Parts())
        workshop.Add(build / part.Folder / (part.Name + ".png"), parts.Recipe(part),
                     [&parts, &part] { return EncodePng(parts.Paint(part)); });
    workshop.Add(build / "shipped/ui/parts.xml", parts.Table(), [&parts] { return parts.Table(); });
}

void DrawPartSheets(const PartList& parts, const Shapes& shapes, const std::filesystem::path& build) {
    std::map<std::string, Sheet> sheets;
    for (const PartList::Part& part : parts.Parts()) {
        Sheet& sheet =
            sheets.try_emplace(part.Group, 10, glm::ivec2(132, 132), art::Colour(0.06f, 0.07f, 0.09f))
                .first->second;
        sheet.Add(part.Name, art::ReadPng(build / part.Folder / (part.Name + ".png")));
    }
    for (const auto& [group, sheet] : sheets)
        art::WriteIfChanged(build / "sheets" / (group + ".png"), EncodePng(sheet.Draw(shapes)));
}

int Make(const std::filesystem::path& maker, const std::filesystem::path& project,
         const std::filesystem::path& build, const std::filesystem::path& icons) {
    const std::filesystem::path source = project / "content";
    const Palette palette(project / "assets/styles/palette.xml");
    Shapes shapes(icons, build / "shapes");
    const Gallery gallery(source / "pictures/cards.xml", palette);
    gallery.AddShapesTo(shapes);
    art::Workshop workshop(build / "pictures.ledger", maker);
    AddCards(workshop, gallery, shapes, source, build / "bundles/images");
    const PartList parts(source / "pictures/interface.xml", palette, gallery, shapes);
    AddParts(workshop, parts, build);
    if (workshop.Run()) {
        DrawCardSheets(gallery, shapes, build);
        DrawPartSheets(parts, shapes, build);
    }
    workshop.SweepOld();
    return 0;
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 4) {
        std::cerr << "usage: make_pictures <project> <folder to write to> <folder of the icon package>\n";
        return 2;
    }
    try {
        return Make(arguments[0], arguments[1], arguments[2], arguments[3]);
    } catch (const std::exception& error) {
        std::cerr << "make_pictures: " << error.what() << "\n";
        return 1;
    }
}
